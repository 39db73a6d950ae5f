#include "game/shelf/RareUtils.h"

#include "engine/base/Random.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/picture/Renderer.h"
#include "game/framework/utils/Pools.h"

namespace TolvanEngine::Utils {

// ---- objects

Ref<SceneObject> TransformUtils::Instantiate(Ref<SceneObject> templateObject, Ref<SceneObject> parent, bool linkParent,
                                             bool pooled) {
    if (!templateObject) return nullptr;
    Vector3 position;
    engine::Quaternion rotation;
    if (parent) {
        position = parent->GetTransform().ToWorld(templateObject->GetTransform().LocalPosition());
        rotation = parent->GetTransform().Rotation() * templateObject->GetTransform().LocalRotation();
    }
    auto copy = pooled ? Unitilities::Pools::Spawn(templateObject, {position, rotation})
                       : Ref<SceneObject>(&templateObject->CopyAt(position, rotation));
    if (linkParent) copy->GetTransform().SetParent(parent ? &parent->GetTransform() : nullptr);
    return copy;
}

Transform& TransformUtils::CreateChild(const std::string& name, Transform& parent) {
    return SceneObject::Make(name, &parent.Owner()).GetTransform();
}
std::string TransformUtils::GetPath(const Transform& transform) { return Extensions::GetFullName(transform).substr(1); }
Transform& TransformUtils::GetRoot(Transform& transform) {
    Transform* root = &transform;
    while (root->Parent()) root = root->Parent();
    return *root;
}
void TransformUtils::AccumulateBounds(const Transform& transform, engine::Box& bounds) {
    for (auto* renderer : transform.Owner().GetAllInChildren<engine::Renderer>(true))
        if (auto box = Extensions::BoundsOf(*renderer)) bounds = bounds.Merged(*box);
}
void TransformUtils::SendMessageRecursively(Transform& transform, std::string_view method) {
    const auto tree = transform.Owner().Tree();
    for (auto& object : std::vector<Ref<SceneObject>>(tree.begin(), tree.end())) // some may be destroyed meanwhile
        if (object) object->Send(method);
}
void TransformUtils::MoveChildren(Transform& parent, Vector3 offset) {
    for (Transform* child : parent.Children()) child->SetPosition(child->Position() + offset);
}

// ---- numbers

float MathUtils::ReduceDecimals(float value, int power) {
    const float factor = std::pow(10.0f, float(power));
    return std::nearbyint(value * factor) / factor;
}

engine::Rect SplitScreenHelper::GetCameraViewportRect(int playerId, int playerCount) {
    if (playerId >= playerCount) throw std::invalid_argument("There is no such player");
    if (playerCount == 1) return {0, 0, 1, 1};
    return {float(playerId % 2) / 2, 0.5f - float(playerId / 2) / 2, 0.5f, 0.5f};
}

Gaussian::Gaussian(engine::Random* random) : _random(random ? *random : engine::effectRandom) {}

double Gaussian::NextGaussian(double mu, double sigma) {
    if (!(sigma > 0)) throw std::out_of_range("sigma: Must be greater than zero.");
    if (_storedDeviate) return *std::exchange(_storedDeviate, {}) * sigma + mu;
    double u = 0, v = 0, s = 0;
    while (!(s > 0 && s < 1)) {
        u = double(_random.Float(-1, 1));
        v = double(_random.Float(-1, 1));
        s = u * u + v * v;
    }
    const double factor = std::sqrt(-2 * std::log(s) / s);
    _storedDeviate = v * factor;
    return u * factor * sigma + mu;
}

// ---- the application

const std::string& SysInfo::path() { return engine::GetFolders().builtIn; }
const std::string& SysInfo::appVersion() { return engine::ThisDevice().applicationVersion; }
const std::string& SysInfo::appName() { return engine::ThisDevice().packageId; }

} // namespace TolvanEngine::Utils
