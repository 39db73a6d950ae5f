// A figure as data: bones, the slots in which its parts are shown, skins and animations. Its file is JSON beside a
// drawing of the whole figure, see docs/art.md. A game without graphics never renders the drawing.
//
//   Held<Skeleton> hero = Assets::Load<Skeleton>("hero");
//   float seconds = hero->FindAnimation("run1")->duration;
#pragma once
#include "engine/base/Curve.h"
#include "engine/base/Ptr.h"
#include "engine/base/Rect.h"
#include "engine/content/Asset.h"
#include "engine/object/ClassInfo.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Pose;
class Sprite;
class Texture;

struct Attachment { // a part of the drawing, fixed to the bone of one slot
    std::string part;
    int index = 0; // the part's index
    Vector2 joint; // of its bone at rest, in the figure's space
};

// Maps slots and names to attachments. What a skin lacks comes from the default skin.
struct Skin {
    struct Entry {
        int slot = 0;
        std::string name;
        Ptr<const Attachment> attachment;
    };
    std::string name;
    std::vector<Entry> entries;

    Ptr<const Attachment> Find(int slot, std::string_view attachment) const;
    void Set(int slot, std::string_view attachment, Ptr<const Attachment> value); // adds or replaces it
};

struct AnimationEvent {
    float time = 0;
    std::string name;
    struct Members;
};

struct Animation {
    enum Property : uint8_t { Turn, MoveX, MoveY, ScaleX, ScaleY, Alpha };
    struct Channel { // how one property of a bone or, with Alpha, of a slot changes
        Property property;
        int target;
        Curve curve;
    };
    struct Showing { // which attachment a slot shows from which time on; "" is none
        int slot;
        std::vector<AnimationEvent> changes;
    };
    std::string name;
    float duration = 0; // seconds
    std::vector<AnimationEvent> events;
    std::vector<Channel> channels;
    std::vector<Showing> showings;
    struct Members;
};

struct Anatomy {
    static constexpr float pixelsPerUnit = 100; // of its drawings

    struct Bone {
        std::string name;
        int parent = -1; // always an earlier one
        Vector2 joint;   // at rest, in the figure's space: units, from the first bone's joint, y up
        Vector2 offset;  // from the parent's joint, as built: a variant may be taller than its drawing
        Vector2 scale{1, 1};
    };
    struct Slot {
        std::string name;
        int bone = 0;
        std::string attachment; // what it shows at rest, by name; "" is nothing
        bool glows = false;     // adds its light to what is behind it
    };
    struct Part {
        std::string name;
        std::string sprite; // a separate picture instead of one in the drawing
        Vector2 at;         // where that picture's pivot is
        Rect area;          // in the figure's space; empty until the picture is made
        Rect cut;           // on the sheet, in pixels; empty until the picture is made
        Rect uv;            // on the sheet's texture; empty until the picture is made
        // A large part that is mostly transparent, such as rain, is drawn as these triangles. Their corners are from 0
        // to 1 of its area. Other parts have none and are drawn whole.
        std::vector<Vector2> corners;
        std::vector<uint32_t> triangles;
    };
    struct Paint { // a colour of the drawing by name, and its replacement
        std::string name, drawn, used;
    };
    std::vector<Bone> bones;
    std::vector<Slot> slots; // from back to front
    std::vector<Ptr<const Skin>> skins;
    std::vector<Animation> animations; // in the order of the file
    std::vector<Part> parts;
    std::vector<Paint> palette;
    std::vector<std::string> drawings; // SVG texts; parts of later ones replace those of earlier ones
    std::string sheet;                 // all parts as one PNG; in bundles, which have no drawings
    Vector2 origin;                    // the first bone's joint in the drawing
    float sharpness = 2;               // how many times as large as drawn it is rendered
    float blend = 0;                   // seconds in which an animation takes over from the previous pose
    bool inInterface = false;          // its template has a FigureGraphic, not a FigureRenderer
    std::string plays;                 // its template starts with this animation, looping
};

class Skeleton : public Asset, public Anatomy {
public:
    int FindBone(std::string_view name) const; // -1 for none
    int FindSlot(std::string_view name) const;
    const Animation* FindAnimation(std::string_view name) const;
    Ptr<const Skin> FindSkin(std::string_view name) const;
    const Ptr<const Skin>& DefaultSkin() const { return skins.front(); }

    // All parts on one texture, created on first use. From then on the areas of the parts are set.
    const Held<Sprite>& Picture();
    // The texture of Picture(). If the figure is drawn so small that its lines would be ragged, it is at half its size.
    Texture* TextureFor(float pixelsPerUnit);

    // A copy of this skeleton with `skin` added, and only that skin's parts in its picture. Null if they don't fit on a
    // texture of that size.
    Held<Skeleton> Repacked(Ptr<const Skin> skin, int largest, int gap);

    Held<Texture> DrawSheet(); // all parts on one texture; null if there are none, or too many
    // A picture of a pose: `area` of the drawing (from the top left), `width` pixels wide, turned by `turn` degrees.
    Held<Texture> DrawStill(Pose& pose, const Rect& area, float width, float turn) const;

private:
    Held<Sprite> picture_;
    Held<Texture> half_; // of the picture, see TextureFor
};

} // namespace engine
