// One load in progress, and who waits for it. A routine can wait too: `co_await Until([=] { return load->isDone(); })`.
#pragma once
#include "game/assets/loading/AssetLocation.h"
#include "game/framework/core/IProgressable.h"

class AssetHolder;

class AssetLoadingContext final : public IProgressable {
public:
    using Callback = Action<Ptr<AssetHolder>>;
    struct Observation {
        Callback callback;
        std::string label;
        double startAt;
        int timeout; // seconds, only while downloading; below 1 means none
    };

    AssetLoadingContext(AssetLocation location, std::string_view label) : location(std::move(location)), label(label) {}
    static const Ptr<AssetLoadingContext>& nullContext(); // for what needs no load; already done

    void AddObserver(Callback callback, int timeout, std::string_view label);
    void ProcessTimeouts();
    void Finish(Ptr<AssetHolder> holder);       // acquires it for each observer
    void InvokeFinish(Ptr<AssetHolder> holder); // calls each observer back, once
    bool isDone() const { return m_progress == 1; }
    float value() const override { return m_progress; }
    void SetdownloadProgress(float part) { m_downloadProgress = part; }

    AssetLocation location;
    std::string label;
    float LoadingProgress = 0, m_downloadProgress = 0, m_progress = 0;

private:
    std::vector<Observation> m_observers;
};
