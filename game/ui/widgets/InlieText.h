// A text with pictures and links in it:
//
//   You need <quad name=coin size=30 width=1 /> 50. <a href=shop>To the shop</a>
//
// The pictures come from the sheet of a SpriteGraphic that the template has below the text, in the same place. If
// several sprites of the sheet have names that contain the tag's, they are the frames of an animation, ten per second.
#pragma once
#include "engine/base/Fields.h"
#include "engine/base/Rect.h"
#include "engine/content/DataAsset.h"
#include "engine/input/Handlers.h"
#include "engine/picture/Sprite.h"
#include "engine/text/Text.h"
#include "game/Common.h"

struct SpriteInfor {
    int ID = 0;
    std::string name;
    Vector2 pivot;
    engine::Rect rect; // in the texture's pixels, from its bottom-left corner
    Held<engine::Sprite> sprite;
    struct Members;
};
struct SpriteInfor::Members : MEMBERS(SpriteInfor, ID, name, pivot, rect, sprite) {};

class SpriteAsset : public engine::DataAsset {
public:
    Held<engine::Texture> texSource;
    std::vector<SpriteInfor> listSpriteInfor;
};

class SpriteGraphic : public engine::Graphic { // draws what its text puts into it
public:
    Held<SpriteAsset> m_spriteAsset;
    engine::Mesh mesh;

    void UpdateMaterial() { SetDirty(); }
    engine::Texture* MainTexture() const override;
    void BuildMesh(engine::Mesh& to) override { to = mesh; }
};

struct SpriteTagInfor { // a picture's tag, or one frame of it
    std::string name;   // of the sprite
    int index = 0;      // where the tag begins, in UTF-16 units
    Vector2 size;
    int Length = 0;
};
struct InlineSpriteInfor { // a picture at its place
    Vector3 textpos;       // for scripts
    Vector3 vertices[4];
    Vector2 uv[4];
};
struct HrefInfo {
    int startIndex = 0, endIndex = 0; // the label's first and last corner in the text's mesh
    std::string name;                 // the target
    std::vector<engine::Rect> boxes;  // one for each line it stands on
};

class InlieText : public engine::Text, public engine::ClickHandler {
public:
    static constexpr int AnimNum = 8;
    Signal<std::string> onHrefClick; // the target

    Ref<SpriteGraphic> m_spriteGraphic;
    std::string m_OutputText;                                      // as it is laid out
    std::vector<std::vector<SpriteTagInfor>> m_AnimSpiteTag;       // the frames of each picture
    std::vector<std::vector<InlineSpriteInfor>> m_AnimSpriteInfor; // these frames at their places in the text
    std::vector<InlineSpriteInfor> listSprite;                     // the frame that each picture shows now
    std::vector<HrefInfo> m_HrefInfos;
    int iIndex = 0;
    float fTime = 0;

    void SetVerticesDirty(); // reads its links and pictures anew
    void VerticesChanged() override { SetVerticesDirty(); }
    void BuildMesh(engine::Mesh& mesh) override;
    void OnPointerClick(engine::PointerEvent& event) override;
    void OnEnable() override;
    void Update() override;

protected:
    std::string_view Shown() const override { return m_OutputText; }

private:
    void GetOutputText();
    void FindPictures();
    InlineSpriteInfor CalcQuadTag(const SpriteTagInfor& tag, const engine::Mesh& mesh) const;
    void FindLinkBoxes(const engine::Mesh& mesh);
    void ShowFrame(size_t frame); // pictures with fewer frames show their first
    void DrawSprite();
};
