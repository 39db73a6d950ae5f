// Small helpers: objects, numbers, programs, the application's names, split screens.
#pragma once
#include "game/shelf/extensions/ObjectExtensions.h"

namespace engine {
class Random;
}

namespace TolvanEngine::Utils {

struct TransformUtils {
    // A copy, placed relative to `parent` as the template is to its own parent. Null without a template.
    static Ref<SceneObject> Instantiate(Ref<SceneObject> templateObject, Ref<SceneObject> parent,
                                        bool linkParent = true, bool pooled = false);
    template <std::derived_from<Component> T>
    static Ref<T> Instantiate(Ref<T> templateComponent, Ref<SceneObject> parent, bool linkParent = true,
                              bool pooled = false) {
        if (!templateComponent) return nullptr;
        auto copy = Instantiate(Ref<SceneObject>(&templateComponent->Owner()), parent, linkParent, pooled);
        return static_cast<T*>(&Extensions::TwinIn(*copy, *templateComponent));
    }
    static Transform& CreateChild(const std::string& name, Transform& parent);
    static std::string GetPath(const Transform& transform); // "Root/Panel/Button"
    static Transform& GetRoot(Transform& transform);
    static void SetLayerRecursively(Transform& transform, int layer) {
        Extensions::SetLayerRecursively(transform, layer);
    }
    static void SetHideFlagsRecursively(Transform& transform, engine::HideFlags flags) {
        Extensions::SetHideFlagsRecursively(transform, flags);
    }
    static void SetStaticRecursively(Transform& transform, bool isStatic) {
        Extensions::SetStaticRecursively(transform, isStatic);
    }
    static void AccumulateBounds(const Transform& transform, engine::Box& bounds); // expands it to all that is drawn
    static void SendMessageRecursively(Transform& transform, std::string_view method);
    static void MoveChildren(Transform& parent, Vector3 offset); // in world space; the parent doesn't move
};

struct MathUtils {
    template <class T> static T InterpolateSpline(T p1, T t1, T p2, T t2, float ratio) { // points and their tangents
        const float r = ratio, r2 = r * r, r3 = r2 * r;
        return p1 * (2 * r3 - 3 * r2 + 1) + t1 * (r3 - 2 * r2 + r) + p2 * (3 * r2 - 2 * r3) + t2 * (r3 - r2);
    }
    static float ReduceDecimals(float value, int power); // rounds to so many decimals, halves to even
    static bool IsOdd(int value) { return value & 1; }
};

struct ShellUtils { // does nothing: programs are only run on development machines
    static void Execute(std::string_view filepath, std::string_view arguments) { ExecuteCommand(filepath, arguments); }
    static void ExecuteCommand(std::string_view /*filepath*/, std::string_view /*arguments*/) {}
};

struct SysInfo {
    static const std::string& path(); // the folder of the application's own files
    static const std::string& appVersion();
    static const std::string& appName();
    // The version and the name of the module that contains these helpers, which is the program itself.
    static const std::string& coreVersion() { return appVersion(); }
    static const std::string& coreName() { return appName(); }
};

struct SplitScreenHelper {                                                    // up to four players
    static engine::Rect GetCameraViewportRect(int playerId, int playerCount); // as fractions of the screen
    static float GetScaleFactor(int /*playerId*/, int /*playerCount*/) { return 1; }
    static int GetTargetDisplay(int /*playerId*/, int /*playerCount*/) { return 0; }
};

class Gaussian { // random numbers with a normal distribution
public:
    explicit Gaussian(engine::Random* random = nullptr); // `random` must outlive this object
    double NextGaussian(double mu = 0, double sigma = 1);

private:
    engine::Random& _random;
    std::optional<double> _storedDeviate; // each draw yields two
};

} // namespace TolvanEngine::Utils
