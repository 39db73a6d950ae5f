#include "engine/gui/Gui.h"

#include "engine/content/Assets.h"
#include "engine/input/Handlers.h"
#include "engine/input/Input.h"
#include "engine/object/Class.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Mask.h"
#include "engine/ui/SizeFitter.h"
#include "engine/ui/Taps.h"
#include "engine/ui/widgets/ScrollView.h"
#include "engine/ui/widgets/Slider.h"

namespace engine {

namespace {
constexpr Color Frame{0.38f, 0.33f, 0.5f, 0.95f}, Chosen{0.25f, 0.56f, 0.55f, 1}, Sheet{0, 0, 0, 0.55f};
constexpr float Line = 28, Margin = 10;

enum class Kind { Text, Slider, Space, Row, Scroll };

struct GuiWidget : Component, ClickHandler {
    Kind kind = Kind::Text;
    bool clicked = false;
    Vector2 told; // the value or scroll position in the last pass, to detect changes since then
    void OnPointerClick(PointerEvent&) override { clicked = true; }
};
CLASS(GuiWidget, Base<Component>, Implements<ClickHandler>);

struct GuiSurface : Component {
    struct Open { // a parent, and how many of its children this pass has used so far
        SceneObject* parent;
        int used = 0;
    };
    Signal<> pass;
    Open placed{};
    std::vector<Open> open;

    void LateUpdate() override;
};
CLASS(GuiSurface, Base<Component>);

SceneObject& Stretched(const char* name, SceneObject& parent) {
    SceneObject& object = SceneObject::MakeUI(name, &parent);
    object.Rect()->Stretch();
    return object;
}

template <class Layout> void LineUp(SceneObject& object, float padding) {
    auto& layout = object.Add<Layout>();
    layout.spacing = 4;
    layout.padding = {padding, padding, padding, padding};
    layout.controlWidth = layout.controlHeight = true;
    layout.expandWidth = layout.expandHeight = false;
}

GuiSurface& Surface() {
    static PerGame<Ref<GuiSurface>> surface;
    if (*surface) return **surface;
    SceneObject& root = SceneObject::MakeUI("Gui");
    root.KeepOverScenes();
    root.Add<Canvas>().SetOrder(Canvas::AboveMovieOrder);
    root.Add<TapTester>();
    LineUp<VerticalLayout>(Stretched("column", root), Margin);
    Stretched("placed", root);
    *surface = &root.Add<GuiSurface>();
    return **surface;
}

void Close(const GuiSurface::Open& open) {
    while (open.parent->ChildCount() > open.used) DestroyNow(&open.parent->Child(open.used));
}

void GuiSurface::LateUpdate() {
    open = {{Owner().Find("column")}};
    placed = {Owner().Find("placed")};
    pass.Guarded("the pass of immediate drawing");
    for (auto& one : open) Close(one);
    Close(placed);
    open.clear();
    Gui::color = Gui::background = Color::White;
}

void Build(SceneObject& object, Kind kind) {
    if (kind == Kind::Row) LineUp<HorizontalLayout>(object, 0);
    if (kind == Kind::Text) {
        object.Add<Image>();
        auto& text = Stretched("text", object).Add<TextMesh>();
        text.SetFont(Assets::Load<Font>("guiFont"));
        text.SetSize(13);
        text.SetWrap(false);
        text.SetTakesTaps(false);
    } else if (kind == Kind::Slider) {
        object.Add<Image>().SetColor(Frame);
        SceneObject& fill = Stretched("fill", object);
        fill.Add<Image>().SetColor(Chosen);
        object.Add<Slider>().fill = fill.Rect();
    } else if (kind == Kind::Scroll) {
        object.Add<Image>().SetColor(Sheet);
        object.Add<Mask>();
        SceneObject& content = SceneObject::MakeUI("content", &object);
        content.Rect()->SetAnchors({0, 1}, {1, 1});
        content.Rect()->SetPivot({0, 1});
        content.Rect()->SetSizeDelta({});
        LineUp<VerticalLayout>(content, 4);
        content.Add<SizeFitter>().vertical = Fit::Preferred;
        auto& view = object.Add<ScrollView>();
        view.content = content.Rect();
        view.horizontal = false;
        view.movement = ScrollMovement::Clamped;
    }
}

// The next widget of the pass, reused from the last pass if it is of the same kind. `needs` is its default size.
GuiWidget& Next(Kind kind, const GuiPlace& place, Vector2 needs = {-1, -1}, Vector2 flexible = {-1, -1}) {
    GuiSurface& surface = Surface();
    if (surface.open.empty()) throw std::logic_error("immediate drawing outside its pass");
    GuiSurface::Open& in = place.area ? surface.placed : surface.open.back();
    if (in.used < in.parent->ChildCount() && in.parent->Child(in.used).Get<GuiWidget>()->kind != kind) Close(in);
    if (in.used == in.parent->ChildCount()) {
        SceneObject& made = SceneObject::MakeUI("widget", in.parent);
        made.Add<GuiWidget>().kind = kind;
        made.Add<LayoutElement>();
        Build(made, kind);
    }
    SceneObject& object = in.parent->Child(in.used++);
    if (place.area) {
        UIRect& rect = *object.Rect();
        rect.SetAnchors({0, 1}, {0, 1});
        rect.SetPivot({0, 1});
        rect.SetAnchoredPosition({place.area->x, -place.area->y});
        rect.SetSizeDelta(place.area->Size());
    } else {
        auto& element = *object.Get<LayoutElement>();
        element.SetPreferredWidth(place.width < 0 ? needs.x : place.width);
        element.SetMinHeight(place.height < 0 ? needs.y : place.height);
        element.SetPreferredHeight(element.minHeight);
        element.flexibleWidth = flexible.x;
        element.flexibleHeight = flexible.y;
    }
    return *object.Get<GuiWidget>();
}

bool Caption(const std::string& caption, const GuiPlace& place, const GuiStyle& style, Color frame, bool takesTaps) {
    const float lines = float(std::ranges::count(caption, '\n') + 1);
    GuiWidget& widget = Next(Kind::Text, place, {-1, Line + (lines - 1) * 16});
    SceneObject& object = widget.Owner();
    auto& image = *object.Get<Image>();
    auto& text = *object.Child(0).Get<TextMesh>();
    object.SetName(caption);
    image.SetTakesTaps(takesTaps);
    image.SetColor(style.framed ? frame * Gui::background : Color(0, 0, 0, 0));
    text.SetText(caption);
    text.SetAlignment(style.alignment);
    text.SetColor((Input::Under(Input::Position()) == &object ? style.hoverText : style.text) * Gui::color);
    if (place.width < 0) object.Get<LayoutElement>()->SetPreferredWidth(text.PreferredWidth() + 2 * Margin);
    return std::exchange(widget.clicked, false);
}
} // namespace

Signal<>& Gui::Pass() { return Surface().pass; }

void Gui::Label(const std::string& text, const GuiPlace& place) { Caption(text, place, GuiStyle::Label(), {}, false); }

bool Gui::Button(const std::string& text, const GuiPlace& place, const GuiStyle& style) {
    return Caption(text, place, style, Frame, true);
}

bool Gui::Toggle(bool on, const std::string& text, const GuiPlace& place) {
    return on != Caption(text, place, GuiStyle::Button(), on ? Chosen : Frame, true);
}

float Gui::Slider(float value, float minimum, float maximum, const GuiPlace& place) {
    GuiWidget& widget = Next(Kind::Slider, place, {200, Line});
    auto& slider = *widget.Owner().Get<engine::Slider>();
    widget.Owner().SetName("slider");
    const bool dragged = slider.value != widget.told.x;
    if (dragged) value = slider.value;
    slider.SetMaximum(maximum);
    slider.SetMinimum(minimum);
    slider.SetValue(value);
    widget.told.x = slider.value;
    return slider.value;
}

void Gui::FlexibleSpace() { Next(Kind::Space, {}, {0, 0}, {1, -1}); }

void Gui::BeginRow() { Surface().open.push_back({&Next(Kind::Row, {}, {-1, -1}, {1, -1}).Owner()}); }

Vector2 Gui::BeginScrollView(Vector2 scroll, float height) {
    GuiWidget& widget = Next(Kind::Scroll, {-1, height}, {0, 0}, {1, height < 0 ? 1.0f : 0.0f});
    SceneObject& content = widget.Owner().Child(0);
    if (!scroll.SameKey(widget.told)) content.Rect()->SetAnchoredPosition(scroll);
    Surface().open.push_back({&content});
    widget.told = content.Rect()->AnchoredPosition();
    return widget.told;
}

void Gui::End() {
    auto& open = Surface().open;
    if (open.size() < 2) throw std::logic_error("no row or scroll view is open");
    Close(open.back());
    open.pop_back();
}

} // namespace engine
