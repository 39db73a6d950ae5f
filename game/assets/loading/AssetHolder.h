// One loaded asset and its users. It has two counts: the loads and tables that hold it (`Acquire` and `Release`), which
// decide whether the loader may unload it, and the components that show it (`RefUp` and `RefDown`). Soon after the last
// of these is gone, the resource manager releases its own hold.
//
//   event->m_AssetHolder->RefUp(this);   ...   holder->RefDown(this);
#pragma once
#include "game/Common.h"

class AssetLoadingContext;
class AssetLocation;

class AssetHolder : public std::enable_shared_from_this<AssetHolder> {
public:
    using OutlivesRoutines = void; // the routine that loads it keeps it alive

    static Ptr<AssetHolder> Create(const AssetLocation& location, std::string_view label); // null for an unknown kind
    // Delivered when there is no asset. Everybody shares it, so it counts no users.
    static const Ptr<AssetHolder>& NULL_();
    static bool IsEmpty(const AssetHolder* holder) { return !holder || holder == NULL_().get(); }
    static bool& AutoUnloader(); // unload assets as soon as nothing holds them

    virtual ~AssetHolder() = default;
    virtual Routine Load(Ptr<AssetLoadingContext> context) = 0;
    virtual void LoadImmediate(const AssetLocation& location) = 0;
    virtual void Unload();

    void Acquire(std::string_view label);
    void Release(std::string_view label);
    void RequestRelease(std::string_view label); // in the loader's next frame, so that others can acquire it first
    int RefCount() const { return m_refCount; }

    void RefUp(const Component* obj); // a component may use it several times
    void RefDown(const Component* obj);
    int m_refRealCount(); // the users that still exist

    void OnLoadFailed(const std::string& reason);
    void OnLoadSuccessed(); // does nothing; a script can hook it to see every load
    void SetHash(std::string value);

    // Labels only appear in ToString. Those of Acquire and Release aren't among them.
    void AddLabel(std::string label);
    void RemoveLabel(const std::string& label);
    std::string ToString() const;

    Held<engine::Asset> asset;
    std::string hash, AssetName, error;
    Signal<> OnUnload;
    RoutineHandle m_waitUnload; // its pending release
    std::vector<Ref<const Component>> m_refList;
    using Members = MEMBERS(AssetHolder, asset, hash, AssetName, error, OnUnload, m_waitUnload);

private:
    int m_refCount = 1; // the load's own hold
    std::vector<std::string> m_labels;
};
