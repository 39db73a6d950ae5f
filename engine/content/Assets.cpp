#include "engine/content/Assets.h"

#include "engine/base/Log.h"
#include "engine/content/Bundle.h"
#include "engine/content/FolderSource.h"
#include "engine/content/Template.h"
#include "engine/io/Files.h"
#include "engine/io/MainQueue.h"
#include "engine/object/Game.h"
#include "engine/object/PerGame.h"
#include "engine/object/Time.h"
#include "engine/skeleton/Skeleton.h"

#include <algorithm>

namespace engine {

namespace {
std::string WithoutSlash(std::string folder) {
    while (folder.ends_with('/')) folder.pop_back();
    return folder;
}
Held<Template> (*makeStandIn)(std::string_view templateName) = nullptr;
Held<Bundle> HomeOf(std::string_view name) { return Bundle::HomeFinder() ? Bundle::HomeFinder()(name) : nullptr; }
} // namespace

struct Assets::Store {
    std::unique_ptr<FolderSource> folder;
    std::vector<const AssetSource*> more;
    std::unordered_map<std::string, Held<Template>> standIns;
    std::vector<std::shared_ptr<Loading::State>> loads;
    double frameBudget = 0;

    const FolderSource& BuiltIn() {
        const std::string path = WithoutSlash(GetFolders().builtIn);
        if (!folder || folder->Path() != path) folder = std::make_unique<FolderSource>(path);
        return *folder;
    }
};

template <class T> static PerGame<T> theOne;

Assets::Store& Assets::Inst() { return *theOne<Store>; }

// ---- synchronous loads
Held<Asset> Assets::Load(std::string_view name, const std::type_info& type, const AssetSource* near) {
    NeedMainThread();
    if (name.empty()) return nullptr;
    Store& store = Inst();
    const bool nearIsBuiltIn = near == &store.BuiltIn(); // then downloaded content comes first
    if (near && !nearIsBuiltIn)
        if (auto found = near->Load(name, type)) return found;
    if (auto home = HomeOf(name))
        if (auto found = home->AssetSource::Load(name, type)) return found;
    if (nearIsBuiltIn)
        if (auto found = near->Load(name, type)) return found;
    for (size_t i = store.more.size(); i-- > 0;)
        if (i < store.more.size() && store.more[i] != near)
            if (auto found = store.more[i]->Load(name, type)) return found;
    if (const AssetSource& builtIn = store.BuiltIn(); &builtIn != near)
        if (auto found = builtIn.Load(name, type)) return found;
    if (type != typeid(Template)) return nullptr;
    auto known = store.standIns.find(std::string(name));
    if (known != store.standIns.end() && known->second) return known->second;
    auto standIn = Template::Of(Load(name, typeid(Skeleton), near).get());
    if (!standIn) standIn = makeStandIn ? makeStandIn(name) : nullptr;
    if (standIn) store.standIns[std::string(name)] = standIn;
    return standIn;
}

bool Assets::Has(std::string_view name) {
    Store& store = Inst();
    return store.BuiltIn().Has(name) || std::ranges::any_of(store.more, [&](auto* one) { return one->Has(name); }) ||
           HomeOf(name);
}

const AssetSource& Assets::BuiltIn() { return Inst().BuiltIn(); }
void Assets::AddSource(const AssetSource& source) { Inst().more.push_back(&source); }
bool Assets::SetStandIns(Held<Template> (*make)(std::string_view templateName)) {
    makeStandIn = make;
    return true;
}

// A pending load may release the last reference to a bundle when the game ends. That must not create the store again.
void Assets::RemoveSource(const AssetSource& source) {
    if (theOne<Store>.Exists()) std::erase(Inst().more, &source);
}

// ---- loads in later frames
Loading Assets::Later(std::string what, std::function<Held<Asset>()> work, Action<Held<Asset>> whenDone) {
    Loading loading;
    loading.state_ = std::make_shared<Loading::State>();
    loading.state_->what = std::move(what);
    loading.state_->work = std::move(work);
    loading.state_->whenDone = std::move(whenDone);
    Inst().loads.push_back(loading.state_);
    Game::SetPhase(Phase::Loads, Deliver);
    Game::AddWaiting(TellWaiting);
    return loading;
}
Loading Assets::LoadAsync(std::string_view name, const std::type_info& type, Action<Held<Asset>> whenDone) {
    return Later(
        std::string(name), [name = std::string(name), &type] { return Load(name, type); }, std::move(whenDone));
}

void Loading::Hold() {
    if (state_ && !state_->done) state_->held = true;
}
void Loading::Release() {
    if (state_) state_->held = false;
}

void Assets::Deliver() {
    Store& store = Inst();
    if (store.loads.empty()) return;
    Stopwatch watch;
    auto loads = std::exchange(store.loads, {}); // loads that they start wait for the next frame
    std::vector<std::shared_ptr<Loading::State>> left;
    for (auto& load : loads) {
        if (!load->loaded && store.frameBudget > 0 && watch.Seconds() > store.frameBudget) {
            left.push_back(load);
            continue;
        }
        if (!load->loaded) {
            load->loaded = true;
            load->progress = 0.9f;
            try {
                load->result = load->work();
            } catch (...) { LogException("loading " + load->what); }
            load->work = nullptr;
        }
        if (load->held) {
            left.push_back(load);
            continue;
        }
        load->progress = 1;
        load->done = true;
        try {
            std::exchange(load->whenDone, {})(load->result);
        } catch (...) { LogException("the end of loading " + load->what); }
    }
    store.loads.insert(store.loads.begin(), left.begin(), left.end());
}

void Assets::TellWaiting(std::vector<std::string>& lines) {
    for (auto& load : Inst().loads) lines.push_back("loading " + load->what + (load->loaded ? ", held back" : ""));
}

// ---- housekeeping
size_t Assets::UnloadUnused() {
    Store& store = Inst();
    size_t all = std::erase_if(store.standIns, [](auto& one) { return one.second.Share().use_count() <= 1; });
    auto sources = store.more;
    sources.push_back(&store.BuiltIn());
    for (size_t dropped = 1; dropped; all += dropped) { // one source's assets may hold another's
        dropped = 0;
        for (auto* source : sources) dropped += source->DropUnused();
    }
    return all;
}
size_t Assets::LoadedCount() {
    Store& store = Inst();
    size_t all = store.BuiltIn().LoadedCount();
    for (auto* source : store.more) all += source->LoadedCount();
    return all;
}
void Assets::SetFrameBudget(double seconds) { Inst().frameBudget = seconds; }

} // namespace engine
