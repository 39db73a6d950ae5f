// One request for an asset: who asks, what to do when it is loaded, and the asset.
//
//   auto event = engine::New<LoadEvent>({{scale}});
//   event->ParamSet([](Ptr<LoadEvent> event) { ... }, image, whenShown, true);
//   Tol::inst().resManager->LoadRes(name, event, LoadingPriority::MIDDLE);
#pragma once
#include "game/Common.h"

class AssetHolder;

class LoadEvent : public std::enable_shared_from_this<LoadEvent> {
public:
    using LoadDelegate = Action<Ref<SceneObject>, const Value::List&>;

    LoadEvent(Value::List param = {}) : m_param(std::move(param)) {}

    // With `isUseLast`, only the latest such request of the component runs its end action.
    void ParamSet(Action<Ptr<LoadEvent>> loadEndAct, const engine::Object* component, LoadDelegate loadDelegate = {},
                  bool isUseLast = false);
    void LoadEnd(Ptr<AssetHolder> holder);         // called when the asset is here, or when there is none
    void Complete(const Ref<SceneObject>& object); // calls the delegates, unless there is no object

    // The object that asked, if it still exists and is exactly a T.
    template <class T> Ref<T> GetInst() const {
        auto* inst = m_component.get();
        return inst && typeid(*inst) == typeid(T) ? static_cast<T*>(const_cast<engine::Object*>(inst)) : nullptr;
    }

    Value::List m_param;
    int m_wordId = 0; // for a request for a text's font
    std::string m_content;
    int createTime = 0;
    bool m_isUseLast = false;
    Ref<const engine::Object> m_component;
    int64_t m_executeIndex = 0;
    Action<Ptr<LoadEvent>> m_loadEndAct;
    Ptr<AssetHolder> m_AssetHolder;
    Signal<Ref<SceneObject>, const Value::List&> execute;

private:
    bool isFinal() const;
};
