#include "engine/ui/Taps.h"

#include "engine/base/Action.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasPicture.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Group.h"
#include "engine/ui/Mask.h"

#include <algorithm>

namespace engine {

namespace {
struct Surface { // a canvas with its place among all
    Canvas* canvas;
    Ray ray; // through the point
    float depth, distance;
};

// Which of two places in the tree comes first; parents come before what is below them.
bool Before(const Transform& a, const Transform& b) {
    auto path = [](const Transform* at) {
        std::vector<const Transform*> path;
        for (; at; at = at->Parent()) path.push_back(at);
        std::ranges::reverse(path);
        return path;
    };
    const auto first = path(&a), second = path(&b);
    auto [x, y] = std::ranges::mismatch(first, second);
    if (x == first.end() || y == second.end()) return x == first.end() && y != second.end();
    return (*x)->SiblingIndex() < (*y)->SiblingIndex();
}

bool Covers(const Surface& a, const Surface& b) { // `a` is drawn later
    if (a.depth != b.depth) return a.depth > b.depth;
    if (a.canvas->drawLayer != b.canvas->drawLayer) return a.canvas->drawLayer > b.canvas->drawLayer;
    if (a.canvas->order != b.canvas->order) return a.canvas->order > b.canvas->order;
    if (a.distance != b.distance) return a.distance < b.distance;
    return Before(b.canvas->GetTransform(), a.canvas->GetTransform());
}

bool Agrees(const TapFilter& filter, Vector2 point) {
    try {
        return filter.TakesTap(point);
    } catch (...) { LogException("a tap filter"); }
    return true;
}

bool LetThrough(const Graphic& graphic, const Ray& ray, Vector2 point) {
    bool masks = true, groups = true; // whether those further up still apply
    for (const SceneObject* at = &graphic.Owner(); at; at = at->Parent()) {
        for (Component* component : at->Components()) {
            if (!component->Enabled()) continue;
            const Group* group = As<Group>(component);
            if (group && groups) {
                if (!group->blocksTaps) return false;
                groups = !group->ignoresAbove;
            }
            Vector2 local;
            if (masks && As<Mask>(component) && at->Rect() &&
                !(Canvas::RayToLocal(*at->Rect(), ray, local) && at->Rect()->Area().Contains(local)))
                return false;
            if (const TapFilter* filter = As<TapFilter>(component); filter && !Agrees(*filter, point)) return false;
        }
        const Canvas* canvas = at->Get<Canvas>();
        masks = masks && !(canvas && canvas->overrideSorting); // it isn't clipped by the masks above it
    }
    return true;
}

std::vector<Graphic*> Find(Vector2 point, bool all) {
    std::vector<Surface> surfaces;
    for (Canvas* canvas : Canvas::All()) {
        if (!canvas->DrawsItself()) continue;
        const Camera* view = canvas->ViewCamera();
        Surface surface{canvas, {Vector3(point), Vector3::Forward}, INFINITY, 0}; // overlays cover all cameras
        if (view) {
            surface.ray = view->ScreenRay(point);
            surface.depth = view->depth;
            surface.distance = Dot(canvas->GetTransform().Position() - surface.ray.origin,
                                   view->GetTransform().Rotation() * Vector3::Forward);
        } else if (!canvas->IsOverlay())
            continue; // no camera shows it
        surfaces.push_back(surface);
    }
    std::ranges::sort(surfaces, Covers);

    std::vector<Graphic*> found;
    for (const Surface& surface : surfaces) {
        const auto& items = surface.canvas->Picture().Items();
        for (size_t i = items.size(); i-- > 0;) {
            const CanvasPicture::Item& item = items[i];
            if (!item.takesTaps || !item.graphic->takesTaps) continue;
            Vector2 local;
            if (!Canvas::RayToLocal(*item.rect, surface.ray, local) || !item.rect->Area().Contains(local)) continue;
            const TapTester* tester = item.canvas->Owner().Get<TapTester>();
            if (!tester || !tester->Enabled() || !item.graphic->HitBy(local)) continue;
            if (!LetThrough(*item.graphic, surface.ray, point)) continue;
            found.push_back(item.graphic);
            if (!all) return found;
        }
    }
    return found;
}
} // namespace

std::vector<Graphic*> GraphicsAt(Vector2 screenPoint) { return Find(screenPoint, true); }
Graphic* GraphicAt(Vector2 screenPoint) {
    auto found = Find(screenPoint, false);
    return found.empty() ? nullptr : found.front();
}

CLASS(TapTester, Base<Component>);

} // namespace engine
