// Plays the cutscene of a weapon or a piece in a window, over and over. The caller names it as soon as the popup is
// loaded.
#pragma once
#include "game/ui/kit/Screen.h"

namespace engine {
class Texture;
}

WIDGET_MAP(SkillpreviewpanelNode, "SkillPreviewPanel", raw_cutscene, btn_close, obj_mask, spr_promotionalPic, frame,
           spr_video_mask);

class SkillPreviewPanel : public Screen<SkillPreviewPanel, SkillpreviewpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "SkillPreviewPanel", .layer = GUILayerType::Top};

    void ShowCutscene(const std::string& name); // replaces the one that is playing
    void DestoryCutscene();
    Held<engine::Texture> m_CutsceneRT(); // what the window shows

    void Start() override;
    void OnClosing() override;
    void OnDestroy() override;

    std::string m_promotionalVideo; // a template; "" plays nothing
    Ref<SceneObject> m_cutscene_Obj;

private:
    void Play(SceneObject& cutscene);

    bool closing_ = false;
};
