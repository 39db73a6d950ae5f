// Assets loaded together in advance, and kept for one component.
//
//   preload->AddPreLoadName("Fireball");
//   preload->StartPerLoad([this] { Begin(); });
//   ...
//   preload->Unload();
#pragma once
#include "game/Common.h"

class AssetHolder;
class LoadEvent;

class PreLoad : public engine::Object {
public:
    explicit PreLoad(const Component* refMono) : m_refMono(refMono) {}

    void AddPreLoadName(const std::string& name);
    void StartPerLoad(Action<> action); // called once all are loaded; at once if nothing is left to load
    void Unload();                      // releases all of them
    // Adds the assets that were kept for `component` until now.
    void MergePreload(const std::vector<std::string>& names, const Component* component);

    Ptr<AssetHolder> GetAssetHolder(const std::string& name) const; // null if there is none
    std::vector<std::string> GetPreloadNames() const;
    const Component* GetRefMono() const; // the component for which they are kept

    Action<> m_action;
    Ref<const Component> m_refMono;
    OrderedMap<std::string, int> m_preLoadAssetDic; // 1 for one that was taken over
    int preLoadNum = 0;                             // still to load

private:
    void LoadEnd(Ptr<LoadEvent> event);
    void FinalLoadEnd();
    void Use(const Ptr<AssetHolder>& holder);

    std::vector<std::string> unstarted_;
    std::vector<Ptr<AssetHolder>> used_; // each use is released once
};
