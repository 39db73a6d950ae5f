#include "game/framework/utils/Utils.h"

#include "game/assets/loading/AssetLoader.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"
#include "game/framework/utils/Pools.h"

#include "engine/base/Random.h"
#include "engine/content/Assets.h"
#include "engine/content/Memory.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/picture/Renderer.h"
#include "game/platform/AndroidUtils.h"
#include "game/platform/GameSetting.h"

namespace TolvanEngine::Utils {

// ---- the application

const std::string& ApplicationUtils::Identifier() { return engine::ThisDevice().packageId; }
bool ApplicationUtils::IsStandAlone() {
    const auto setting = GameSetting::Instance();
    return setting && setting->isDesktop;
}

void ApplicationUtils::ApplicationQuit() {
    engine::LogWarning("ApplicationQuit");
    if (!AndroidUtils::GetGameActivity()) return engine::Game::Quit();
    AndroidUtils::AndroidFinish();
    AndroidUtils::AndroidQuit();
}

const std::string& SysInfo::path() { return engine::GetFolders().builtIn; }
const std::string& SysInfo::appVersion() { return engine::ThisDevice().applicationVersion; }
const std::string& SysInfo::appName() { return engine::ThisDevice().packageId; }

// ---- dates

int64_t DateTimeUtils::ConvertToUnixTimestamp(DateTime local) {
    return (local.ToUtc().ticks - epoch.ticks) / DateTime::TicksPerSecond;
}
DateTime DateTimeUtils::ConvertFromUnixTimestamp(int64_t seconds) {
    return {epoch.ticks + seconds * DateTime::TicksPerSecond};
}
DateTime DateTimeUtils::FromUnixTimeStamp(double seconds) {
    return {epoch.ticks + int64_t(std::round(seconds * 1000)) * DateTime::TicksPerMillisecond};
}
DateTime DateTimeUtils::GetNextWeekday(DateTime start, int day) {
    return {start.ticks + (day - start.DayOfWeek() + 7) % 7 * DateTime::TicksPerDay};
}

// ---- sizes and memory

std::string SizeUtils::GetMemSize(int64_t len, std::string_view format) {
    constexpr const char* units[] = {"B", "KB", "MB", "GB"};
    int64_t divisor = 1;
    size_t unit = 0;
    while (len / divisor >= 1024 && unit + 1 < std::size(units)) {
        divisor *= 1024;
        ++unit;
    }
    return Format(format, float(len) / float(divisor), units[unit]);
}
std::string SizeUtils::GetFileSize(const std::string& path) {
    if (!engine::FileExists(path)) throw std::invalid_argument("There is no file " + path);
    return GetMemSize(engine::FileSize(path), "{0:0.##} {1}");
}
std::string SizeUtils::GetMemoryMB(int64_t bytes) { return Format("{0:0.00} MB", float(bytes) / MEMORY_DIVIDER); }

void MemoryUtils::CleanupMemory() { engine::Assets::UnloadUnused(); }
void MemoryUtils::AssetCleanupMemory() {
    if (Tol::inst().resManager) AssetLoader::Instance()->UnloadUnusedAssets();
    engine::LogInfo("AssetCleanupMemory");
    CleanupMemory();
}
void MemoryUtils::CheckProfilerMemory() {
    const auto use = engine::MeasureMemory();
    for (auto [label, bytes] : {std::pair("systemMemorySize: ", use.device),
                                {"TotalReserved: ", use.reserved},
                                {"TotalAllocated: ", use.allocated},
                                {"TotalUnusedReserved: ", use.unused},
                                {"HeapUsed: ", use.heapUsed},
                                {"HeapSize: ", use.heap},
                                {"usedHeapSize: ", use.resident},
                                {"GCTotalMemory: ", use.allocated}})
        engine::LogWarning("{0}{1}", label, SizeUtils::GetMemoryMB(bytes));
}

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
    for (auto& object : std::vector<Ref<SceneObject>>(tree.begin(), tree.end())) // some may end meanwhile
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

} // namespace TolvanEngine::Utils
