#include "game/story/movie/VideoPlayerPanelMono.h"

#include "engine/sound/SoundSource.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/RawImage.h"
#include "engine/video/FilmPlayer.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/story/sound/SoundManager.h"

using engine::FilmPlayer;

SCREEN(VideoPlayerPanelMono, KEEPS(VideoPlayerPanelMono, OnExit, m_vp, m_RawImage));

static constexpr int Music = 3;            // its channel
static constexpr float SkipSeconds = 0.8f; // until it can be skipped: the film fades in from black first

void VideoPlayerPanelMono::Start() {
    using Self = VideoPlayerPanelMono;
    using Event = Action<FilmPlayer&>;
    SceneObject& sheet = *n.Video_Raw_Image.SceneObject();
    m_vp = &sheet.GetOrAdd<FilmPlayer>();
    m_RawImage = &sheet.GetOrAdd<engine::RawImage>();
    m_RawImage->SetEnabled(false);
    m_vp->playOnLoad = false;
    m_vp->ended.Add(Event::Of<&Self::PlayOpeningEnd>(this));
    m_vp->started.Add(Event::Of<&Self::OnPlayStarted>(this));
    m_vp->prepared.Add(Event::Of<&Self::OnPrepareCompleted>(this));
    m_vp->failed.Add({this, [this](FilmPlayer&, std::string why) { Failed(why); }});
    n.btn_skip.click([this] { OnClickSkip(); });
    n.btn_skip.hide();

    auto event = engine::New<LoadEvent>();
    event->ParamSet(Action<Ptr<LoadEvent>>::Of<&Self::LoadVideoClipEnd>(this), this);
    Tol::inst().resManager->LoadRes(TolvanExtensions::ResNameByLanguage(movie), event, LoadingPriority::HIGH);
}

void VideoPlayerPanelMono::LoadVideoClipEnd(Ptr<LoadEvent> event) {
    if (leaving_) return;
    auto& holder = event->m_AssetHolder;
    m_vp->film = holder ? dynamic_cast<engine::Film*>(holder->asset.get()) : nullptr;
    if (!m_vp->film) return Failed(TolvanExtensions::ResNameByLanguage(movie));
    m_vp->Prepare();
    if (auto sounds = Tol::inst().soundManager) sounds->BGMMute();
}

void VideoPlayerPanelMono::Failed(const std::string& why) {
    engine::LogError("Vedioplayer 加载视频文件失败： {0}", why);
    Exit();
}

void VideoPlayerPanelMono::OnPrepareCompleted(FilmPlayer& player) {
    m_ReadyComplete = true;
    engine::LogInfo("OnPrepareCompleted");
    player.Play();
}

void VideoPlayerPanelMono::OnPlayStarted(FilmPlayer& player) {
    engine::LogInfo("OnPlayStarted");
    m_RawImage->SetEnabled(true);
    CallAfter(SkipSeconds, {this, [this] { n.btn_skip.show(); }});
    auto sounds = Tol::inst().soundManager;
    if (auto* own = player.Owner().Get<engine::SoundSource>(); own && sounds) own->mute = sounds->IsMute(Music);
}

void VideoPlayerPanelMono::PlayOpeningEnd(FilmPlayer&) {
    engine::LogInfo("PlayOpeningEnd");
    Exit();
}

void VideoPlayerPanelMono::OnOpened() {
    Screen::OnOpened();
    stands_ = true;
    if (std::exchange(leaving_, false)) Exit();
}

// Before the screen is open it can't be closed, and its caller may not have set `OnExit`. OnOpened calls this then.
void VideoPlayerPanelMono::Exit() {
    if (std::exchange(leaving_, true)) return;
    if (m_vp) m_vp->Stop(); // no event follows
    m_ReadyComplete = true;
    if (!stands_) return;
    if (auto sounds = Tol::inst().soundManager) {
        sounds->BGM_No_Mute();
        sounds->ReplayBGM();
    }
    LeavePicture();
    CloseThis();
    std::exchange(OnExit, {})();
}

// What follows takes a moment to open. The last picture stays until then, and fades away over it.
void VideoPlayerPanelMono::LeavePicture() {
    if (!m_RawImage) return;
    SceneObject& sheet = m_RawImage->Owner();
    sheet.GetTransform().SetParent(GetTransform().Parent());
    sheet.GetOrAdd<engine::Group>().SetBlocksTaps(false);
    const auto fade = engine::Tween::Alpha(*sheet.Get<engine::Group>(), 0, 0.5f).Delay(0.3f);
    fade.OnComplete({&*m_RawImage, [&sheet] { Destroy(&sheet); }});
}
