// Everything loaded from content, by name.
//
//   Held<Sprite> star = Assets::Load<Sprite>("star");
//   Assets::LoadAsync<Template>("ShopPanel", {this, [this](Held<Template> panel) { Open(panel); }});
//   auto loading = Assets::LoadAsync<Font>("commonFont_SDF__cn");
//   co_await loading;
//
// An asset stays loaded until UnloadUnused finds that nothing holds it. If no file describes a template, the skeleton
// of that name serves as one; failing that, the game can create one, see `SetStandIns`.
#pragma once
#include "engine/base/Action.h"
#include "engine/content/AssetSource.h"

#include <functional>

namespace engine {

class Template;

// One pending load. Copies refer to the same one. It always ends, at the start of a frame and only once, with null if
// there is no such asset.
class Loading {
public:
    Loading() = default; // no load, which counts as done
    bool Done() const { return !state_ || state_->done; }
    bool KeepWaiting() const { return !Done(); }
    float Progress() const { return state_ ? state_->progress : 1; }
    Held<Asset> Get() const { return state_ ? state_->result : nullptr; }
    template <class T> Held<T> Get() const { return dynamic_cast<T*>(Get().get()); }

    void Hold(); // call it before the next frame: the load stops at a progress of 0.9 until Release
    void Release();

private:
    friend class Assets;
    struct State {
        std::string what;
        std::function<Held<Asset>()> work;
        Action<Held<Asset>> whenDone;
        Held<Asset> result;
        float progress = 0;
        bool held = false, loaded = false, done = false;
    };
    std::shared_ptr<State> state_;
};

class Assets {
public:
    template <class T> static Held<T> Load(std::string_view name) {
        return dynamic_cast<T*>(Load(name, typeid(T)).get());
    }
    template <class T> static Loading LoadAsync(std::string_view name, Action<Held<T>> whenDone = {}) {
        Action<Held<Asset>> done;
        if (whenDone) done = [whenDone](Held<Asset> asset) { whenDone(dynamic_cast<T*>(asset.get())); };
        return LoadAsync(name, typeid(T), std::move(done));
    }
    // For types known only at run time. `near` is searched first.
    static Held<Asset> Load(std::string_view name, const std::type_info& type, const AssetSource* near = nullptr);
    static Loading LoadAsync(std::string_view name, const std::type_info& type, Action<Held<Asset>> whenDone = {});
    static bool Has(std::string_view name); // whether there is a file for it
    static const AssetSource& BuiltIn();    // the content folder

    // Runs `work` at the start of the next frame, in order with all other loads.
    static Loading Later(std::string what, std::function<Held<Asset>()> work, Action<Held<Asset>> whenDone = {});

    // Also searches this source, such as an open bundle, until it is removed. The latest comes first.
    static void AddSource(const AssetSource& source);
    static void RemoveSource(const AssetSource& source);
    // `make` creates templates without a file, or returns null. Set it at program start, for all games in the process.
    static bool SetStandIns(Held<Template> (*make)(std::string_view templateName));

    static size_t UnloadUnused(); // returns how many
    static size_t LoadedCount();
    // How long the loads of one frame may take, in real seconds; the rest wait for the next frame. Without a limit, the
    // default, every load takes exactly one frame.
    static void SetFrameBudget(double seconds);

private:
    static void Deliver();
    static void TellWaiting(std::vector<std::string>& lines);
    struct Store;
    static Store& Inst();
};

} // namespace engine
