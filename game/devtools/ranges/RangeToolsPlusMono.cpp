// Draws a skill's range on a grid whose extent can be changed.
#include "engine/picture/Sprite.h"
#include "engine/text/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/widgets/InputField.h"
#include "game/devtools/ranges/RangeText.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

using engine::Image;

class RangeToolsPlusMono : public Component {
public:
    void Start() override {
        HOOK(this);
        Bind<&RangeToolsPlusMono::OnClickHorizontal_up>(*btn_horizontal_up);
        Bind<&RangeToolsPlusMono::OnClickHorizontal_down>(*btn_horizontal_down);
        Bind<&RangeToolsPlusMono::OnClickVertical_up>(*btn_vertical_up);
        Bind<&RangeToolsPlusMono::OnClickVertical_down>(*btn_vertical_down);
        Bind<&RangeToolsPlusMono::OnClickOut>(*btn_out);
        Bind<&RangeToolsPlusMono::OnClickIn>(*btn_in);
        Bind<&RangeToolsPlusMono::OnClickReset>(*btn_reset);
        RefreshRange();
    }

    void RefreshRange() {
        HOOK(this);
        lbl_horizontalMax->SetText(std::to_string(MaxX));
        lbl_verticalMax->SetText(std::to_string(MaxY));
        const Vector2 size = Vector2(float(2 * MaxX + 1), float(2 * MaxY + 1)) * 100;
        Grid->Get<engine::GridLayout>()->SetConstraint(engine::GridConstraint::FixedColumnCount, 2 * MaxX + 1);
        Grid->Rect()->SetSize(size);
        float scale = 1;
        while (size.x * scale > 1000 || size.y * scale > 600) scale -= 0.05f;
        Grid->GetTransform().SetLocalScale(Vector3(1, 1, 1) * scale);

        for (int i = 0; i < Grid->ChildCount(); ++i) Grid->Child(i).SetActive(false);
        int index = 0;
        for (int y = -MaxY; y <= MaxY; ++y)
            for (int x = -MaxX; x <= MaxX; ++x) ShowCell(index++, x, y);
    }

    void OnClickItem(SceneObject& _go) {
        HOOK(this, _go);
        if (auto* image = _go.Get<Image>()) image->SetSprite(image->sprite == ActiveImg ? NormalImg : ActiveImg);
    }
    void OnClickOut(SceneObject& _go) {
        HOOK(this, _go);
        input->SetText(OutputVector());
    }
    void OnClickIn(SceneObject& _go) {
        HOOK(this, _go);
        if (!input->text.empty()) ShowVector(input->text);
    }
    void OnClickReset(SceneObject& _go) {
        HOOK(this, _go);
        input->SetText("");
        RefreshRange();
    }
    void OnClickHorizontal_up(SceneObject& _go) {
        HOOK(this, _go);
        Extend(MaxX, 1);
    }
    void OnClickHorizontal_down(SceneObject& _go) {
        HOOK(this, _go);
        Extend(MaxX, -1);
    }
    void OnClickVertical_up(SceneObject& _go) {
        HOOK(this, _go);
        Extend(MaxY, 1);
    }
    void OnClickVertical_down(SceneObject& _go) {
        HOOK(this, _go);
        Extend(MaxY, -1);
    }

    void ShowVector(const std::string& _vectorstr) {
        HOOK(this, _vectorstr);
        const auto range = TolvanExtensions::StrToHashSetRangeV2(_vectorstr, true);
        size_t lit = 0;
        for (UIData* cell : Grid->GetAllInChildren<UIData>(false)) {
            const bool inRange = range.contains(OffsetOf(*cell));
            cell->Owner().Get<Image>()->SetSprite(inRange ? ActiveImg : NormalImg);
            lit += inRange;
        }
        if (lit < range.size()) engine::LogError("范围没有显示全！！！检查范围界限！！！");
    }

    std::string OutputVector() {
        HOOK_RETURN(this);
        std::vector<Vector2> offsets;
        for (UIData* cell : Grid->GetAllInChildren<UIData>(false))
            if (cell->Owner().Get<Image>()->sprite == ActiveImg) offsets.push_back(OffsetOf(*cell));
        return range_text::Write(offsets);
    }

    Ref<SceneObject> Grid;
    Held<engine::Font> Font;
    Held<engine::Sprite> NormalImg, ActiveImg;
    int MaxX = 7, MaxY = 4;
    Ref<SceneObject> btn_horizontal_up, btn_horizontal_down, btn_vertical_up, btn_vertical_down, btn_out, btn_in,
        btn_reset;
    Ref<engine::TextGraphic> lbl_horizontalMax, lbl_verticalMax;
    Ref<engine::InputField> input;

private:
    template <auto Method> void Bind(SceneObject& widget) {
        UIEventListener::Get(widget).onClick = Action<SceneObject&>::Of<Method>(this);
    }
    static Vector2 OffsetOf(const UIData& cell) { return {float(cell.m_int_1), float(cell.m_int_2)}; }

    void Extend(int& extent, int by) {
        if (extent + by < 1) return;
        extent += by;
        RefreshRange();
    }

    void ShowCell(int index, int x, int y) {
        if (index == Grid->ChildCount()) SceneObject::MakeUI("label", &SceneObject::MakeUI("cell", Grid.get()));
        SceneObject& cell = Grid->Child(index);
        cell.SetName(Format("{0}*{1}", x, y));
        for (SceneObject* one : cell.Tree()) one->SetLayer(Grid->Layer());
        cell.SetActive(true);
        cell.GetOrAdd<Image>().SetSprite(NormalImg);
        auto& data = cell.GetOrAdd<UIData>();
        data.m_int_1 = x;
        data.m_int_2 = y;
        Bind<&RangeToolsPlusMono::OnClickItem>(cell);
        auto& label = cell.Child(0).GetOrAdd<engine::Text>();
        label.SetText(cell.Name());
        label.SetColor({0.29f, 0.18f, 0.23f, 1});
        label.SetFont(Font);
        label.SetSize(20);
        label.SetAlignment(engine::TextAlignment::Center);
    }
};
using Plus = RangeToolsPlusMono;
CLASS(RangeToolsPlusMono, Base<Component>, Member<&Plus::Grid>, Member<&Plus::Font>, Member<&Plus::NormalImg>,
      Member<&Plus::ActiveImg>, Member<&Plus::MaxX>, Member<&Plus::MaxY>, Member<&Plus::btn_horizontal_up>,
      Member<&Plus::btn_horizontal_down>, Member<&Plus::btn_vertical_up>, Member<&Plus::btn_vertical_down>,
      Member<&Plus::btn_out>, Member<&Plus::btn_in>, Member<&Plus::btn_reset>, Member<&Plus::lbl_horizontalMax>,
      Member<&Plus::lbl_verticalMax>, Member<&Plus::input>, Call<&Plus::ShowVector>, Call<&Plus::OutputVector>,
      Call<&range_text::CompareV2>);
