// Fetches a picture twice, by waiting and by a callback. The second time it comes from the cache.
#include "engine/io/WebRequest.h"
#include "engine/ui/RawImage.h"
#include "game/assets/files/WWWRequest.h"
#include "game/net/web/ServerConst.h"

class WWWCacheSample : public Component {
public:
    void Start() override {
        HOOK(this);
        if (url.starts_with('/')) url = ServerConst::BootstrapHost() + url;
        StartRoutine(Both());
    }

    Routine SampleCoroutine() {
        HOOK_ROUTINE(this);
        const Ref<WWWRequest> request = &WWWRequest::Make(url, true);
        co_await request->WaitWWWFinished();
        Show(*request);
    }

    void SampleCallback() {
        HOOK(this);
        WWWRequest::Make(url, true).OnComplete.Add({this, [this](WWWRequest& request) {
                                                        engine::LogInfo("Finish");
                                                        Show(request);
                                                    }});
    }

    std::string url; // a path alone is fetched from the game's content server
    Ref<engine::RawImage> ri;

private:
    Routine Both() {
        co_await SampleCoroutine();
        SampleCallback();
    }
    void Show(const WWWRequest& request) {
        if (ri && request.status == WWWRequest::Status::SUCCESS)
            ri->SetTexture(engine::Texture::Decode(request.www->Reply()));
    }
};
CLASS(WWWCacheSample, Base<Component>, Member<&WWWCacheSample::url>, Member<&WWWCacheSample::ri>);
