#include "engine/ui/Layout.h"

#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutBook.h"
#include "engine/ui/LayoutGroup.h"

#include <algorithm>

namespace engine {

LayoutBook& LayoutBook::Inst() {
    static PerGame<LayoutBook> one;
    return *one;
}

// ---- sizes
namespace {
float Asked(const UIRect& rect, float (Measured::*question)(Axis) const, Axis axis) {
    float answer = 0;
    int priority = INT_MIN;
    for (Component* component : rect.Owner().Components()) {
        const Measured* one = As<Measured>(component);
        if (!one || !component->Enabled() || one->Priority() < priority) continue;
        float size = (one->*question)(axis);
        if (size < 0) continue;
        answer = one->Priority() > priority ? size : std::max(answer, size);
        priority = one->Priority();
    }
    return answer;
}
} // namespace

float MinimumSize(const UIRect& rect, Axis axis) { return Asked(rect, &Measured::Minimum, axis); }
float PreferredSize(const UIRect& rect, Axis axis) {
    return std::max(Asked(rect, &Measured::Preferred, axis), MinimumSize(rect, axis));
}
float FlexibleSize(const UIRect& rect, Axis axis) { return Asked(rect, &Measured::Flexible, axis); }

// ---- parts
UIRect& LayoutPart::Rect() const {
    if (UIRect* rect = Owner().Rect()) return *rect;
    throw std::logic_error("\"" + Name() + "\" has no rectangle for its " + Class().name);
}

void LayoutPart::SetChanged() {
    if (UIRect* rect = ActiveAndEnabled() ? Owner().Rect() : nullptr) Layout::Mark(*rect);
}

void LayoutPart::OnEnable() {
    Rect(); // throws if the object has no rectangle to lay out
    LayoutBook::Inst().parts.push_back(this);
    SetChanged();
}
void LayoutPart::OnDisable() { std::erase(LayoutBook::Inst().parts, this); }

LayoutPart::Seen LayoutPart::See(const UIRect& rect, Axis axis) {
    Vector2 size = rect.Size();
    return {rect.InstanceId(), axis == Horizontal ? size.x : size.y};
}
void LayoutPart::Watch(Axis axis, std::vector<Seen>& sizes) const { sizes.push_back(See(Rect(), axis)); }

// ---- the layout of the frame
void Layout::Mark(UIRect& rect) {
    Game::SetPhase(Phase::Layout, All);
    LayoutBook::Inst().marked.emplace_back(&rect);
}

void Layout::Now(UIRect& rect) {
    Mark(rect);
    All();
}

namespace {
// A change affects the chain of groups above that ask their children. Others notice changed sizes by themselves.
UIRect& Outermost(UIRect& rect) {
    UIRect* top = &rect;
    while (Transform* parent = top->Parent()) {
        UIRect* rect = As<UIRect>(parent);
        LayoutGroup* group = parent->Owner().Get<LayoutGroup>();
        if (!rect || !group || !group->ActiveAndEnabled() || !group->AsksChildren()) break;
        top = rect;
    }
    return *top;
}
} // namespace

struct LayoutRun {
    static bool Changed(const LayoutPart& part, std::vector<LayoutPart::Seen>& sizes) {
        for (Axis axis : {Horizontal, Vertical}) {
            sizes.clear();
            part.Watch(axis, sizes);
            if (sizes != part.seen_[axis]) return true;
        }
        return false;
    }

    static void Apply(LayoutPart& part, Axis axis) {
        try {
            part.Apply(axis);
        } catch (...) { LogException("layout"); }
        part.seen_[axis].clear();
        part.Watch(axis, part.seen_[axis]);
        Layout::counts.layouts += axis == Vertical;
    }

    // Stops at rectangles without a layout part; groups below those notice changes of their size by themselves.
    static void Apply(UIRect& rect, Axis axis) {
        bool any = false;
        for (bool groups : {false, true}) // a rectangle gets its own size before its children get theirs
            for (Component* component : rect.Owner().Components()) {
                LayoutPart* part = As<LayoutPart>(component);
                if (!part || !part->ActiveAndEnabled()) continue;
                any = true;
                if (groups == bool(As<LayoutGroup>(component))) Apply(*part, axis);
            }
        if (!any) return;
        for (size_t i = 0; i < rect.Children().size(); ++i)
            if (UIRect* child = As<UIRect>(rect.Children()[i]); child && child->Owner().Active()) Apply(*child, axis);
    }
};

void Layout::All() {
    LayoutBook& book = LayoutBook::Inst();
    if (book.running) return; // called from within a layout
    struct Work {
        bool& running;
        ~Work() { running = false; }
    } work{book.running};
    book.running = true;
    for (Canvas* canvas : Canvas::All()) canvas->Fit();

    std::vector<LayoutPart::Seen> sizes;
    std::vector<UIRect*> tops;
    for (int round = 0; round < 20; ++round) { // one per level whose size depends on the one below; usually two
        if (book.changes != UIRect::changes) {
            book.changes = UIRect::changes;
            for (LayoutPart* part : book.parts)
                if (LayoutRun::Changed(*part, sizes)) book.marked.emplace_back(&part->Rect());
        }
        if (book.marked.empty()) break;
        tops.clear();
        for (auto& rect : std::exchange(book.marked, {}))
            if (rect && rect->Owner().ActiveInHierarchy())
                if (UIRect* top = &Outermost(*rect); std::ranges::find(tops, top) == tops.end()) tops.push_back(top);
        for (UIRect* top : tops)
            for (Axis axis : {Horizontal, Vertical}) {
                ++book.pass;
                LayoutRun::Apply(*top, axis);
            }
    }
}

CLASS(LayoutPart, Base<Component>);

} // namespace engine
