// A game with its resource manager and a few assets to load.
#pragma once
#include "game/assets/bundles/AssetDownloader.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"
#include "tests/engine/content/Fixture.h"

#include <algorithm>

struct Loads : ContentTest {
    Loads() {
        for (const char* name : {"star", "moon", "sun"}) Write(std::string("texts/") + name + ".txt", name);
        Write("broken.xml", "<object");
        Tol::inst().CreateManagers();
        manager = Tol::inst().resManager;
    }

    // Loads the asset, and writes into the diary what happens.
    Ptr<LoadEvent> Ask(const std::string& name, const engine::Object* target = nullptr, std::string sign = "") {
        auto event = engine::New<LoadEvent>();
        event->ParamSet(
            [this, name, sign](Ptr<LoadEvent> ended) {
                diary += name + sign + (ended->m_AssetHolder->asset ? " " : ": none ");
            },
            target, {}, target);
        manager->LoadRes(name, event, LoadingPriority::MIDDLE);
        return event;
    }
    Ptr<AssetHolder> Load(const std::string& name) {
        auto event = Ask(name);
        Settle();
        return event->m_AssetHolder;
    }
    void Settle() {
        for (int i = 0; i < 20 && Tol::inst().num > 0; ++i) game.Step(0.01f);
        game.Step(0.01f);
    }

    Ref<ResManager> manager;
    std::string diary;
};

// Serves the built-in files as if they had to be downloaded first, each when the test says so.
struct SlowHost {
    struct Fetch {
        std::string name;
        Ptr<AssetDownloadingContext> download;
        Action<bool> whenDone;
    };

    SlowHost() {
        using engine::hook::Replace;
        Replace("AssetBundleManager::HasValidAssetBundle", [](auto& call) { return Value(call->args[1] == "listed"); });
        Replace("AssetDownloader::IsCached", [](auto&) { return Value(false); });
        Replace("AssetDownloader::RequestDownload", [this](const std::shared_ptr<engine::hook::Call>& call) {
            const std::string name = call->args[1].To<AssetLocation>().baseName();
            fetches.push_back({name, std::make_shared<AssetDownloadingContext>(), call->args[2].To<Action<bool>>()});
            return Value(fetches.back().download);
        });
    }
    ~SlowHost() { engine::hook::RestoreAll(); }

    void Bring(const std::string& name, std::string error = "") {
        auto fetch = std::ranges::find(fetches, name, &Fetch::name);
        ASSERT_NE(fetch, fetches.end()) << name;
        fetch->whenDone(error.empty());
        fetch->download->error = error;
        fetch->download->finished = true;
        fetches.erase(fetch);
    }
    std::vector<Fetch> fetches;
};
