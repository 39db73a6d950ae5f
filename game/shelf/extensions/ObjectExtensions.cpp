#include "game/shelf/extensions/ObjectExtensions.h"

#include "engine/base/Random.h"
#include "engine/input/BoxCollider.h"
#include "engine/input/BoxCollider2D.h"
#include "engine/object/Type.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/skeleton/FigureRenderer.h"

namespace TolvanEngine::Extensions {

using engine::Box;

// ---- components

void SyncComponent(Component* target, Component* source, const engine::ClassInfo& type, bool syncPrivateMembers) {
    if (!target || !source) return;
    for (auto* setting : type.AllSettings())
        if (syncPrivateMembers || !(setting->name.starts_with("_") || setting->name.starts_with("p_")))
            setting->type->assign(setting->at(*target), setting->at(*source));
    target->OnSettings();
}

float RandomBetween(float minimum, float maximum) { return engine::effectRandom.Float(minimum, maximum); }

// ---- the tree

void DestroyChildren(ObjectOf object) {
    DestroyChildren(object, [](Transform&) { return true; });
}
void DestroyChildren(ObjectOf object, const std::function<bool(Transform&)>& condition) {
    auto& children = object.Place()->Children();
    std::vector<Ref<Transform>> all(children.rbegin(), children.rend()); // destroying one may destroy others
    for (auto& child : all)
        if (child && condition(*child)) engine::DestroyNow(&child->Owner());
}

Ref<SceneObject> FindChildRecursively(Transform& target, std::string_view childName) {
    return target.Owner().FindInTree(childName);
}
Ref<SceneObject> FindChild(ObjectOf object, std::string_view childName, bool recursive) {
    return recursive ? object->FindInTree(childName) : object->Find(childName);
}

std::string GetFullName(ObjectOf object) {
    std::string name;
    for (SceneObject* at = &*object; at; at = at->Parent()) name = "/" + at->Name() + name;
    return name;
}

void SetCollisionRecursively(ObjectOf object, bool tf) {
    for (auto* one : object->GetAllInChildren<engine::BoxCollider2D>()) one->SetEnabled(tf);
    for (auto* one : object->GetAllInChildren<engine::BoxCollider>()) one->SetEnabled(tf);
}

int GetCollisionMask(ObjectOf object, int layer) {
    if (layer == -1) layer = object->Layer();
    uint32_t mask = 0;
    for (int other = 0; other < 32; ++other) mask |= uint32_t(engine::LayersCollide(layer, other)) << other;
    return int(mask);
}
void SetVisualRecursively(ObjectOf object, bool tf) {
    for (auto* one : object->GetAllInChildren<engine::Renderer>()) one->SetEnabled(tf);
}
void SetLayerRecursively(ObjectOf object, int layer) {
    for (SceneObject* one : object->Tree()) one->SetLayer(layer);
}
void SetHideFlagsRecursively(ObjectOf object, engine::HideFlags flags) {
    for (SceneObject* one : object->Tree()) one->GetOrAdd<engine::ObjectFlags>().hideFlags = flags;
}
void SetStaticRecursively(ObjectOf object, bool isStatic) {
    for (SceneObject* one : object->Tree()) one->GetOrAdd<engine::ObjectFlags>().isStatic = isStatic;
}

void Reparent(ObjectOf object, ObjectOf newParent, ReparentingMode mode) {
    if (!engine::IsListed<ReparentingMode>(int(mode))) return;
    object.Place()->SetParent(newParent.Place(), mode != ReparentingMode::KeepLocal);
    if (mode == ReparentingMode::ResetLocal) ResetLocal(*object.Place());
}
void ReparentChilds(ObjectOf source, ObjectOf newParent, ReparentingMode mode) {
    for (Transform* child : std::vector(source.Place()->Children())) Reparent(child, newParent, mode);
}

// ---- positions

void SetX(ObjectOf object, float value) { SetPosition(object, WithX(object.Place()->Position(), value)); }
void SetY(ObjectOf object, float value) { SetPosition(object, WithY(object.Place()->Position(), value)); }
void SetZ(ObjectOf object, float value) { SetPosition(object, WithZ(object.Place()->Position(), value)); }
void AddX(ObjectOf object, float value) { SetPosition(object, object.Place()->Position() + Vector3(value, 0)); }
void AddY(ObjectOf object, float value) { SetPosition(object, object.Place()->Position() + Vector3(0, value)); }
void AddZ(ObjectOf object, float value) { SetPosition(object, object.Place()->Position() + Vector3(0, 0, value)); }

static void Merge(std::optional<Box>& box, const std::optional<Box>& more) {
    if (more) box = box ? box->Merged(*more) : *more;
}
static std::optional<Box> WorldBox(const Transform& place, std::initializer_list<Vector3> points) {
    std::optional<Box> box;
    for (Vector3 point : points) Merge(box, Box{place.ToWorld(point), {}});
    return box;
}
static std::optional<Box> WorldBox(const Transform& place, Vector2 low, Vector2 high) {
    return WorldBox(place, {low, {low.x, high.y}, high, {high.x, low.y}});
}

std::optional<Box> BoundsOf(engine::Renderer& renderer) {
    const Transform& place = renderer.GetTransform();
    std::optional<Box> box;
    if (auto* shown = engine::As<engine::SpriteRenderer>(&renderer); shown && shown->sprite) {
        const Vector2 size = shown->sprite->Size() / shown->sprite->pixelsPerUnit, low = -(shown->sprite->pivot * size);
        box = WorldBox(place, low, low + size);
    } else if (auto* figure = engine::As<engine::FigureRenderer>(&renderer); figure && figure->Ready()) {
        for (auto& vertex : figure->BuildMesh().vertices) Merge(box, WorldBox(place, {vertex.position}));
    } else if (auto* shape = engine::As<engine::MeshRenderer>(&renderer); shape && shape->mesh) {
        for (auto& vertex : shape->mesh->vertices) Merge(box, WorldBox(place, {vertex.position}));
    }
    return box;
}

std::optional<Box> CalcBounds(ObjectOf object, bool byColliders, std::string_view ignoreTag) {
    if (!ignoreTag.empty() && engine::HasTag(*object, ignoreTag)) return {};
    std::optional<Box> box;
    if (byColliders) {
        for (auto* one : object->GetAll<engine::BoxCollider>())
            if (one->Enabled()) Merge(box, one->Bounds());
        for (auto* one : object->GetAll<engine::BoxCollider2D>())
            if (one->Enabled())
                Merge(box, WorldBox(one->GetTransform(), one->offset - one->size / 2, one->offset + one->size / 2));
    } else if (auto* renderer = object->Get<engine::Renderer>(); renderer && renderer->Enabled())
        box = BoundsOf(*renderer);
    for (Transform* child : object.Place()->Children())
        if (child->Owner().Active()) Merge(box, CalcBounds(child, byColliders, ignoreTag));
    return box;
}

// ---- copies

SceneObject& Clone(SceneObject& source, const CloneSettings& settings) {
    const Transform& place = source.GetTransform();
    SceneObject& copy =
        source.CopyAt(settings.position.value_or(place.Position()), settings.rotation.value_or(place.Rotation()));
    SceneObject* parent = settings.parent.value_or(source.Parent());
    copy.GetTransform().SetParent(parent ? &parent->GetTransform() : nullptr, settings.worldPositionStays);
    copy.SetName(settings.name.value_or(source.Name()));
    return copy;
}

SceneObject& Instantiate(const SceneObject& obj) { return obj.Copy(); }
SceneObject& Instantiate(const SceneObject& obj, Vector3 position, Quaternion rotation) {
    return obj.CopyAt(position, rotation);
}
SceneObject& Instantiate(const SceneObject& obj, ObjectOf root) { return Instantiate(obj, root, {}, {}); }
SceneObject& Instantiate(const SceneObject& obj, ObjectOf root, Vector3 localPosition, Quaternion localRotation) {
    SceneObject& copy = obj.Copy(&*root);
    Transform& place = copy.GetTransform();
    place.SetLocalPosition(localPosition);
    place.SetLocalRotation(localRotation);
    ResetScale(place);
    return copy;
}

Component& TwinIn(SceneObject& copy, const Component& original) {
    const auto all = original.Owner().Components();
    return *copy.Components()[size_t(std::ranges::find(all, &original) - all.begin())];
}

} // namespace TolvanEngine::Extensions
