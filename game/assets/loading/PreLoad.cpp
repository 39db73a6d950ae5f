#include "game/assets/loading/PreLoad.h"

#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"

void PreLoad::AddPreLoadName(const std::string& name) {
    HOOK(this, name);
    if (name.empty() || !m_preLoadAssetDic.try_emplace(name, 0).second) return;
    unstarted_.push_back(name);
    ++preLoadNum;
}

void PreLoad::StartPerLoad(Action<> action) {
    HOOK(this, action);
    m_action = std::move(action);
    if (preLoadNum == 0) return FinalLoadEnd();
    for (auto& name : std::exchange(unstarted_, {})) {
        auto event = engine::New<LoadEvent>();
        event->ParamSet(Action<Ptr<LoadEvent>>::Of<&PreLoad::LoadEnd>(this), nullptr);
        Tol::inst().resManager->LoadRes(name, event, LoadingPriority::MIDDLE);
    }
}

void PreLoad::LoadEnd(Ptr<LoadEvent> event) {
    HOOK(this, event);
    // An asset that was released while still loading isn't used any more.
    if (m_preLoadAssetDic.contains(event->m_AssetHolder->AssetName)) Use(event->m_AssetHolder);
    if (--preLoadNum < 1) FinalLoadEnd();
}

void PreLoad::FinalLoadEnd() {
    HOOK(this);
    std::exchange(m_action, {})();
}

void PreLoad::Use(const Ptr<AssetHolder>& holder) {
    if (std::ranges::count(used_, holder)) return;
    holder->RefUp(m_refMono.get());
    used_.push_back(holder);
}

void PreLoad::Unload() {
    HOOK(this);
    for (auto& holder : std::exchange(used_, {})) holder->RefDown(m_refMono.get());
    m_preLoadAssetDic.clear();
    preLoadNum -= int(std::exchange(unstarted_, {}).size());
}

void PreLoad::MergePreload(const std::vector<std::string>& names, const Component* component) {
    HOOK(this, names, component);
    for (auto& name : names) {
        Ptr<AssetHolder> holder = GetAssetHolder(name);
        m_preLoadAssetDic.try_emplace(name, 1);
        if (!holder) continue;
        if (m_refMono != component) {
            Use(holder);
            holder->RefDown(component);
        } else if (!std::ranges::count(used_, holder)) {
            used_.push_back(holder); // the other PreLoad has already counted this use
        }
    }
}

Ptr<AssetHolder> PreLoad::GetAssetHolder(const std::string& name) const {
    HOOK_RETURN(this, name);
    return Tol::inst().resManager->GetLoadedAssetHolder(name);
}

const Component* PreLoad::GetRefMono() const {
    HOOK_RETURN(this);
    return m_refMono.get();
}

std::vector<std::string> PreLoad::GetPreloadNames() const {
    HOOK_RETURN(this);
    std::vector<std::string> names;
    for (auto& [name, _] : m_preLoadAssetDic) names.push_back(name);
    return names;
}
