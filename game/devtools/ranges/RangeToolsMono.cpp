// Draws a skill's range on prepared cells. Each child of its object is one, named and labelled like its offset.
#include "engine/base/Strings.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "game/devtools/ranges/RangeText.h"
#include "game/ui/kit/UIEventListener.h"

class RangeToolsMono : public BaseMono {
public:
    void Start() override {
        HOOK(this);
        Init();
    }

    void Init() {
        HOOK(this);
        list.clear();
        Bind<&RangeToolsMono::OnClickOk>(Owner().Parent()->Find("Button"));
        Bind<&RangeToolsMono::OnClickShow>(Owner().Parent()->Find("Button_show"));
        SceneObject* field = engine::FindActive("InputField");
        Bind<&RangeToolsMono::OnInputTextClick>(field);
        InputText = field->Get<engine::InputField>();
        for (int i = 0; i < Owner().ChildCount(); ++i) {
            Bind<&RangeToolsMono::OnClick>(&Owner().Child(i));
            showDic[Owner().Child(i).Name()] = &Owner().Child(i);
        }
    }

    void OnClick(SceneObject& obj) {
        HOOK(this, obj);
        const bool chosen = std::erase(list, &obj) == 0;
        if (chosen) list.push_back(&obj);
        obj.Get<engine::Image>()->SetSprite(chosen ? red : blue);
    }
    void OnClickOk(SceneObject& btn) {
        HOOK(this, btn);
        InputText->SetText(OutputVector());
    }
    void OnClickShow(SceneObject& btn) {
        HOOK(this, btn);
        ShowVector(InputText->text);
    }
    void OnInputTextClick(SceneObject& btn) { HOOK(this, btn); }

    void ShowVector(const std::string& _vectorstr) {
        HOOK(this, _vectorstr);
        vector2S = engine::Replace(engine::Replace(_vectorstr, "\r\n", ""), "\n", "");
        while (!list.empty()) OnClick(*list.front());
        for (const std::string& piece : engine::Split(vector2S, "|"))
            if (const auto cell = showDic.find(piece); cell != showDic.end()) OnClick(*cell->second);
    }

    std::string OutputVector() {
        HOOK_RETURN(this);
        std::vector<Vector2> offsets;
        for (auto& cell : list) {
            const auto numbers = engine::Split(cell->GetInChildren<engine::TextGraphic>()->text, "*");
            offsets.push_back({engine::ToFloat(numbers.at(0)), engine::ToFloat(numbers.at(1))});
        }
        vector2S = range_text::Write(offsets);
        return vector2S;
    }

    std::vector<Ref<SceneObject>> list; // the chosen cells
    OrderedMap<std::string, Ref<SceneObject>> showDic;
    Held<engine::Sprite> blue, red; // of a cell that isn't chosen, and of one that is
    Ref<engine::InputField> InputText;
    std::string vector2S; // the last text that was written or read

private:
    template <auto Method> void Bind(SceneObject* widget) {
        UIEventListener::Get(*engine::Checked(widget), false).onClick = Action<SceneObject&>::Of<Method>(this);
    }
};
CLASS(RangeToolsMono, Base<BaseMono>, KEEPS(RangeToolsMono, showDic, InputText, vector2S),
      Member<&RangeToolsMono::blue>, Member<&RangeToolsMono::red>, Call<&RangeToolsMono::ShowVector>,
      Call<&RangeToolsMono::OutputVector>, Call<&range_text::CompareV2>);
