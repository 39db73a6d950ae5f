#include "engine/cutscene/OverlayText.h"

#include "engine/content/Assets.h"
#include "engine/object/Class.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/text/Font.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Scaler.h"

#include <vector>

namespace engine {

namespace {
class OverlayTexts : public Component {
public:
    std::vector<TextMesh*> texts; // one on each child object
    size_t shown = 0;             // how many of them are shown in this frame

    TextMesh& Next() {
        if (shown == texts.size()) {
            auto& object = SceneObject::MakeUI("text", &Owner());
            object.Rect()->Stretch();
            texts.push_back(&object.Add<TextMesh>());
            texts.back()->takesTaps = false;
        }
        return *texts[shown++];
    }
    void LateUpdate() override {
        for (size_t i = 0; i < texts.size(); ++i) texts[i]->Owner().SetActive(i < shown);
        shown = 0;
    }
};
CLASS(OverlayTexts, Base<Component>);

struct State {
    Ref<OverlayTexts> texts;
    std::string font = "commonFont_SDF__cn";
};
PerGame<State> state;
} // namespace

void OverlayText::SetFont(std::string name) { state->font = std::move(name); }

void OverlayText::Show(std::string text, Color color, float size, TextAlignment anchor, Vector2 offset) {
    if (!state->texts) {
        auto& object = SceneObject::MakeUI("overlay texts");
        object.KeepOverScenes();
        object.Add<Canvas>().SetOrder(Canvas::AboveMovieOrder);
        object.Add<Scaler>();
        state->texts = &object.Add<OverlayTexts>();
    }
    TextMesh& one = state->texts->Next();
    one.SetFont(Assets::Load<Font>(state->font));
    one.SetText(std::move(text));
    one.SetColor(color);
    one.SetSize(size);
    one.SetAlignment(anchor);
    one.Rect().SetAnchoredPosition(offset);
}

} // namespace engine
