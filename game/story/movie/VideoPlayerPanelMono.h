// The opening movie, over everything else. The music is silent meanwhile. It opens once the movie is prepared; without
// one it still opens and closes at once, since other screens wait for it.
#pragma once
#include "game/ui/kit/Screen.h"

namespace engine {
class FilmPlayer;
class RawImage;
} // namespace engine

WIDGET_MAP(VideoplayerpanelNode, "VideoPlayerPanel", Video_Raw_Image, btn_skip, obj_mask);

class VideoPlayerPanelMono : public Screen<VideoPlayerPanelMono, VideoplayerpanelNode> {
public:
    static constexpr ScreenInfo Info{
        .asset = "VideoPlayerPanel", .layer = GUILayerType::Overlay, .background = "BACKGROUND_NONE"};

    bool ManualReady() const override { return true; }
    void Start() override;
    void LoadVideoClipEnd(Ptr<LoadEvent> event);
    void OnPrepareCompleted(engine::FilmPlayer& player);
    void OnPlayStarted(engine::FilmPlayer& player);
    void PlayOpeningEnd(engine::FilmPlayer& player);
    void OnOpened() override;
    void OnClickSkip() { Exit(); }
    void Exit();

    std::string movie = "GameOpenning__cn";
    Action<> OnExit; // the movie has ended, or the player has skipped it
    Ref<engine::FilmPlayer> m_vp;
    Ref<engine::RawImage> m_RawImage;

private:
    void Failed(const std::string& why);
    void LeavePicture();

    bool stands_ = false, leaving_ = false;
};
