#include "engine/input/Hand.h"

#include "engine/base/Format.h"
#include "engine/content/Asset.h"
#include "engine/input/BoxCollider2D.h"
#include "engine/input/Input.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/Scene.h"
#include "engine/object/SceneBook.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/widgets/ScrollView.h"

#include <ranges>

namespace engine {

namespace {
std::string_view PlainName(std::string_view name) {
    while (name.ends_with("(Clone)")) name.remove_suffix(7);
    return name;
}
bool Named(const SceneObject& object, std::string_view name) {
    return object.Name() == name || PlainName(object.Name()) == name;
}

std::vector<SceneObject*> Roots() {
    SceneBook& book = SceneBook::Inst();
    std::vector<SceneObject*> roots = book.scene.Roots();
    roots.insert(roots.end(), book.kept.Roots().begin(), book.kept.Roots().end());
    return roots;
}

void Collect(const std::vector<SceneObject*>& tree, std::string_view path, bool hiddenToo,
             std::vector<SceneObject*>& found) {
    const auto first = path.substr(0, path.find('/'));
    const auto rest = path.substr(std::min(path.size(), first.size() + 1));
    for (SceneObject* object : tree) {
        if (!Named(*object, first)) continue;
        if (rest.empty()) {
            if (std::ranges::find(found, object) == found.end()) found.push_back(object);
            continue;
        }
        auto below = object->Tree(hiddenToo);
        below.erase(below.begin());
        Collect(below, rest, hiddenToo, found);
    }
}

std::vector<SceneObject*> Matching(const Widget& widget, bool hiddenToo) {
    if (widget.byObject && (!widget.object || !(hiddenToo || widget.object->ActiveInHierarchy()))) return {};
    if (widget.byObject && widget.path.empty()) return {widget.object.get()};
    std::vector<SceneObject*> all, found;
    for (SceneObject* root : widget.byObject ? std::vector{widget.object.get()} : Roots()) {
        auto tree = root->Tree(hiddenToo);
        all.insert(all.end(), tree.begin(), tree.end());
    }
    Collect(all, widget.path, hiddenToo, found);
    return found;
}

std::string PathOf(const SceneObject& object) {
    const std::string name(PlainName(object.Name()));
    return object.Parent() ? PathOf(*object.Parent()) + "/" + name : name;
}

// Where a point of the object is on the screen; `part` goes from 0 to 1 across its rectangle or collider.
Vector2 OnScreen(SceneObject& object, Vector2 part) {
    if (const UIRect* rect = object.Rect()) {
        Vector3 corners[4];
        rect->WorldCorners(corners);
        return Canvas::WorldToScreen(*rect, corners[0] + (corners[3] - corners[0]) * part.x +
                                                (corners[1] - corners[0]) * part.y);
    }
    Vector3 point = object.GetTransform().Position();
    if (const auto* box = object.Get<BoxCollider2D>()) {
        const Vector3 scale = object.GetTransform().WorldScale();
        point.x += (box->offset.x + (part.x - 0.5f) * box->size.x) * scale.x;
        point.y += (box->offset.y + (part.y - 0.5f) * box->size.y) * scale.y;
    }
    const auto& cameras = Camera::All();
    const auto seeing =
        std::ranges::find_if(cameras, [&](auto* one) { return one->Sees(object.Layer()) && !one->target; });
    if (seeing != cameras.end()) point = (*seeing)->WorldToScreen(point);
    return {point.x, point.y};
}

// The points at which to try pressing a widget, the centre first. One that fills most of the screen is also tried at
// its edges, beside its contents.
std::vector<Vector2> PlacesOn(SceneObject& object) {
    const Vector2 size = OnScreen(object, {1, 1}) - OnScreen(object, {0, 0}), screen = Display::Size();
    std::vector<float> parts{0.5f, 0.25f, 0.75f};
    if (size.x * size.y > screen.x * screen.y / 2) parts.insert(parts.end(), {0.04f, 0.96f});
    std::vector<Vector2> places;
    for (float y : parts)
        for (float x : parts) places.push_back(OnScreen(object, {x, y}));
    return places;
}

bool IsWithin(const SceneObject* object, const SceneObject& outer) {
    return object && object->GetTransform().IsBelow(outer.GetTransform());
}

// Why a press on `under` isn't one on the object.
std::string WhyMissed(const SceneObject& object, const SceneObject* under, bool listens) {
    if (!under) return "nothing there takes a press";
    if (IsWithin(under, object) && !listens) return "nothing there listens";
    return "the press would go to " + PathOf(*under);
}

struct Found {
    Component* component = nullptr;
    const Setting* setting = nullptr;
};
Found FindSetting(SceneObject* object, std::string_view name) {
    if (object)
        for (SceneObject* one : object->Tree())
            for (Component* component : one->Components())
                if (const Setting* setting = component->Class().FindMember(name)) return {component, setting};
    return {};
}

SceneObject* LastShowing(const std::vector<SceneObject*>& all, const std::function<bool(SceneObject&)>& shows) {
    for (SceneObject* one : all | std::views::reverse)
        if (std::ranges::any_of(one->Tree(false), [&](SceneObject* part) { return shows(*part); })) return one;
    return nullptr;
}
} // namespace

std::string Widget::Describe() const {
    if (!byObject) return path;
    return (object ? PathOf(*object) : "an object that is gone") + (path.empty() ? "" : "/" + path);
}

// ---- looking
SceneObject* Hand::Find(const Widget& widget, bool hiddenToo) const {
    const auto all = Matching(widget, hiddenToo);
    return all.empty() ? nullptr : all.back();
}
std::vector<SceneObject*> Hand::FindAll(const Widget& widget) const { return Matching(widget, false); }

SceneObject* Hand::WithText(const Widget& widget, std::string_view text) const {
    return LastShowing(FindAll(widget), [&](SceneObject& part) { return Text(part) == text; });
}
SceneObject* Hand::WithSprite(const Widget& widget, std::string_view sprite) const {
    return LastShowing(FindAll(widget), [&](SceneObject& part) { return Sprite(part) == sprite; });
}

Vector2 Hand::Place(const Widget& widget) const { return OnScreen(*Checked(Find(widget)), {0.5f, 0.5f}); }

Value Hand::Get(const Widget& widget, std::string_view setting) const {
    auto [component, found] = FindSetting(Find(widget), setting);
    return found ? found->type->get(found->at(*component)) : Value();
}
bool Hand::Set(const Widget& widget, std::string_view setting, const Value& value) const {
    auto [component, found] = FindSetting(Find(widget), setting);
    if (!found) return false;
    found->type->set(found->at(*component), value);
    component->OnSettings();
    return true;
}

std::string Hand::Text(const Widget& widget) const {
    Value text = Get(widget, "text");
    return text ? text.To<std::string>() : "";
}
std::string Hand::Sprite(const Widget& widget) const {
    Value sprite = Get(widget, "sprite");
    return sprite ? sprite.To<Asset*>()->name : "";
}
float Hand::Fill(const Widget& widget) const {
    Value fill = Get(widget, "fill");
    return fill ? fill.To<float>() : 0;
}
bool Hand::On(const Widget& widget) const {
    Value on = Get(widget, "on");
    return on && on.To<bool>();
}

std::vector<std::string> Hand::All(std::string_view className) const {
    std::vector<std::string> names;
    for (SceneObject* root : Roots())
        for (SceneObject* object : root->Tree(false))
            if (object->Get(className)) names.emplace_back(PlainName(object->Name()));
    return names;
}

// ---- doing
std::optional<Vector2> Hand::Aim(const Widget& widget, bool toDrag) const {
    SceneObject* object = Find(widget);
    if (!object) {
        why_ = Format("\"{0}\" {1}", widget.Describe(), Find(widget, true) ? "is hidden" : "isn't there");
        return {};
    }
    why_.clear();
    SceneObject* own = Input::Listener(object);
    for (const Vector2 point : PlacesOn(*object)) {
        const bool seen = point.x >= 0 && point.y >= 0 && point.x < Display::Size().x && point.y < Display::Size().y;
        SceneObject *under = seen ? Input::Under(point) : nullptr, *listener = Input::Listener(under);
        const bool its = listener && (listener == own || (own != object && IsWithin(listener, *object)));
        if (its || (toDrag && IsWithin(under, *object))) return point;
        if (!why_.empty()) continue;
        why_ = Format("\"{0}\" at {1:0}, {2:0}: {3}", widget.Describe(), point.x, point.y,
                      seen ? WhyMissed(*object, under, listener) : "that is off the screen");
    }
    return {};
}

bool Hand::Reachable(const Widget& widget) const { return Aim(widget, false).has_value(); }

bool Hand::Hold(const Widget& widget, float seconds) const {
    const auto point = Aim(widget, false);
    if (point) TapAt(*point, seconds);
    return point.has_value();
}

bool Hand::Drag(const Widget& from, const Widget& to) const {
    if (!Find(to)) return Reachable(to);
    const auto point = Aim(from, true);
    if (point) DragAlong({*point, Place(to)});
    return point.has_value();
}

bool Hand::DragBy(const Widget& widget, Vector2 pixels) const {
    const auto point = Aim(widget, true);
    if (point) DragAlong({*point, *point + pixels});
    return point.has_value();
}

static void Strike(Key key) {
    Input::KeyDown(key);
    Input::KeyUp(key);
}

bool Hand::Type(const Widget& field, const std::string& text) const {
    if (!Tap(field)) return false;
    if (!Input::Focus()) {
        why_ = Format("\"{0}\" takes no typing", field.Describe());
        return false;
    }
    Strike(Key::End);
    for (size_t left = Text(field).size(); left > 0; --left) Strike(Key::Backspace);
    Input::Type(text);
    Frame();
    return true;
}

void Hand::Back() const {
    Input::KeyDown(Key::Escape);
    Frame();
    Input::KeyUp(Key::Escape);
    Frame();
}

bool Hand::ScrollTo(const Widget& list, const Widget& widget) const {
    return ScrollTo(list, std::function<SceneObject*()>([&] { return Find(widget); }));
}

bool Hand::ScrollTo(const Widget& list, const std::function<SceneObject*()>& find) const {
    Ref<ScrollView> view;
    if (SceneObject* object = Find(list))
        for (SceneObject* one : object->Tree(false))
            if (!view) view = one->Get<ScrollView>();
    if (!view || !view->content) {
        why_ = Format("\"{0}\" is not a list", list.Describe());
        return false;
    }

    SceneObject& window = view->Viewport().Owner();
    const Vector2 size = OnScreen(window, {1, 1}) - OnScreen(window, {0, 0});
    const Vector2 onward = view->vertical ? Vector2(0, size.y / 3) : Vector2(-size.x / 3, 0);
    for (const Vector2 way : {onward, -onward})
        for (int drags = 0; drags < 1000; ++drags) {
            if (SceneObject* found = find(); found && Reachable(found)) return true;
            const Vector2 before = view->content->AnchoredPosition();
            if (!DragBy(view->Owner(), way)) return false;
            Wait(0.6f); // a list dragged past its end springs back
            if (Distance(view->content->AnchoredPosition(), before) < 2) break;
        }
    SceneObject* found = find();
    if (!found) why_ = Format("\"{0}\" doesn't hold what is looked for", list.Describe());
    return found && Reachable(found);
}

void Hand::TapAt(Vector2 point, float seconds) const {
    Input::Press(point);
    Wait(seconds);
    Input::Release();
    Frame();
}

void Hand::DragAlong(const std::vector<Vector2>& points) const {
    constexpr int stepsOfALeg = 6;
    Input::Press(points.at(0));
    Frame();
    for (size_t leg = 1; leg < points.size(); ++leg)
        for (int step = 1; step <= stepsOfALeg; ++step) {
            Input::Move(points[leg - 1] + (points[leg] - points[leg - 1]) * (float(step) / stepsOfALeg));
            Frame();
        }
    Wait(0.4f);
    Input::Release();
    Frame();
}

// ---- waiting
void Hand::Frame() const {
    if (frame)
        frame();
    else
        Game::Current().Step(1 / 60.0f);
}

void Hand::Wait(float seconds) const {
    const double end = Time::RealNow() + seconds - 1e-4;
    do Frame();
    while (Time::RealNow() < end);
}

bool Hand::WaitUntil(const std::function<bool()>& test, float seconds) const {
    for (const double end = Time::RealNow() + seconds; !test(); Frame())
        if (Time::RealNow() >= end) return false;
    return true;
}

bool Hand::WaitFor(const Widget& widget, float seconds) const {
    return WaitUntil([&] { return Visible(widget); }, seconds) || Reachable(widget);
}

} // namespace engine
