#include "game/assets/loading/LoadEvent.h"

#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"

void LoadEvent::ParamSet(Action<Ptr<LoadEvent>> loadEndAct, const engine::Object* component, LoadDelegate loadDelegate,
                         bool isUseLast) {
    HOOK(this, loadEndAct, component, loadDelegate, isUseLast);
    m_loadEndAct = std::move(loadEndAct);
    m_component = component;
    m_isUseLast = isUseLast;
    if (loadDelegate) execute.Add(std::move(loadDelegate));
    if (isUseLast)
        createTime = Tol::inst().resManager->lastTimeDic[m_component.Identity()] = ++Tol::inst().resManager->lastTime_;
}

bool LoadEvent::isFinal() const {
    HOOK_RETURN(this);
    if (!m_isUseLast) return true;
    if (!Tol::inst().resManager) return false;
    auto& latest = Tol::inst().resManager->lastTimeDic;
    auto found = latest.find(m_component.Identity());
    if (found == latest.end() || found->second != createTime) return false;
    latest.erase(found);
    return true;
}

void LoadEvent::LoadEnd(Ptr<AssetHolder> holder) {
    HOOK(this, holder);
    m_AssetHolder = std::move(holder);
    try {
        if (!AssetHolder::IsEmpty(m_AssetHolder.get()) && !m_AssetHolder->asset)
            engine::LogError("{0} >>> m_AssetHolder.asset == null。。。", m_AssetHolder->hash);
        if (isFinal()) m_loadEndAct(shared_from_this());
    } catch (...) { engine::LogException("the end of loading " + m_AssetHolder->AssetName); }
    Tol::inst().LoadDown();
}

void LoadEvent::Complete(const Ref<SceneObject>& object) {
    HOOK(this, object);
    if (object) execute(object, m_param);
}
