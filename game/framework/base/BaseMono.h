// The base of the game's components. What it registers with the facade is taken off again when it is destroyed, and its
// routines can also run while its object is inactive.
//
//   AddNotifyListener(NotifyConst::HP_CHANGE, [this](const Value::List& args) { Show(args[0].To<int>()); });
//   RegisterDataProccessCallBack(OperationCode::HeroLevelUp,
//   Tol::OnProccessRequestFinish::Of<&HeroPanel::OnLevelUp>(this));
//
// A class with an end of its own overrides OnDestroyBefore or OnDestroyAfter; one that overrides OnDestroy calls the
// base's.
#pragma once
#include "game/facade/Tol.h"

class BaseMono : public Component {
public:
    static constexpr float SmoothMoveDuration = 0.2f;

    BaseMono();
    ~BaseMono() override;

    // ---- notifications
    void AddNotifyListener(std::string_view key, Tol::NotifyDelegate listener); // a second one for a key stays too
    static void Notify(std::string_view key, const Value::List& arguments = {});
    void RemoveAllNotify();

    // ---- answers of the game server and of the web. The first callback for a code counts until it is unregistered.
    void RegisterDataProccessCallBack(Tolvan::W5::Common::OperationCode code, Tol::OnProccessRequestFinish callback);
    void UnRegisterDataProccessCallBack(Tolvan::W5::Common::OperationCode code);
    void RegisterHttpRequestCallBack(std::string_view name, Tol::OnHttpRequestFinish callback);
    void UnRegisterHttpRequestCallBack(std::string_view name);
    void RemoveAllNetCache();
    void RemoveAllHttpCache();

    // ---- routines. On an inactive object, or if forced, they run on the resource manager and still end with this
    // component.
    RoutineHandle StartRoutineSafeExt(Routine routine, bool forceSafe = false);
    void StopAllResRoutine();
    void Invoke(Action<> action, float seconds);
    Routine YieldWaitExecute(Action<> action, float seconds);
    Routine BlockClickEvent(float seconds); // clicks are ignored while it runs

    // ---- finding by exact name, the object itself first, inactive ones too
    static Ref<SceneObject> GetChildByName(SceneObject& parent, std::string_view name);
    Ref<SceneObject> GetSelfChild(std::string_view name);
    template <class T> static Ref<T> GetSafeComponent(SceneObject& object) { // logs an error if there is none
        T* found = object.Get<T>();
        if (!found) ReportNoComponent(object, typeid(T));
        return found;
    }
    template <class T> static Ref<T> GetChildComponentByName(SceneObject& parent, std::string_view name) {
        auto child = GetChildByName(parent, name);
        return child ? GetSafeComponent<T>(*child) : nullptr;
    }
    template <class T> Ref<T> GetSelfChildComponent(std::string_view name) {
        return GetChildComponentByName<T>(Owner(), name);
    }

    void OnDestroy() override;
    virtual void OnDestroyBefore() {} // its callbacks are still registered
    virtual void OnDestroyAfter() {}  // nothing of it runs any more

    std::vector<std::pair<std::string, Tol::NotifyDelegate>> notifyCache;
    std::vector<std::pair<Tolvan::W5::Common::OperationCode, Tol::OnProccessRequestFinish>> netCache;
    std::vector<std::pair<std::string, Tol::OnHttpRequestFinish>> httpCache;
    std::vector<RoutineHandle> ResRoutine;

private:
    static void ReportNoComponent(const SceneObject& object, const std::type_info& type);
};
