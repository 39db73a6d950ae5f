// A game with its screen manager, and screens to try it with.
#pragma once
#include "engine/content/Template.h"
#include "engine/input/Hand.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/facade/Tol.h"
#include "game/ui/kit/BaseNode.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <gtest/gtest.h>

WIDGET_MAP(SamplepanelNode, "SamplePanel", btn_close, btn_next, lbl_title, spr_icon);

// A screen that writes into its diary what happens to it.
class SamplePanelMono : public GUIScreen {
public:
    static constexpr ScreenInfo Info{.asset = "SamplePanel"};
    std::string diary, param;
    float openSeconds = 0, closeSeconds = 0;
    bool slow = false; // somebody else says when it is ready

    void Start() override;
    static Routine Forever();
    void DemandOpen(const std::string& value) override { param = value; }
    float OpenTransitionDuration() const override { return openSeconds; }
    float CloseTransitionDuration() const override { return closeSeconds; }
    bool ManualReady() const override { return slow; }
    void Ready() { m_ReadyComplete = true; }

    void Preload() override { Note("preload"), GUIScreen::Preload(); }
    void OnOpening() override { GUIScreen::OnOpening(), Note("opening"); }
    void OnOpened() override { GUIScreen::OnOpened(), Note("opened"); }
    void OnBeingStacked() override { Note("stacked"); }
    void OnRegainedTop() override { Note("top"); }
    void OnClosing() override { GUIScreen::OnClosing(), Note("closing"); }
    void OnClosed() override { GUIScreen::OnClosed(), Note("closed"); }
    void OnHiding() override { GUIScreen::OnHiding(), Note("hiding"); }

private:
    void Note(const char* what) { diary += diary.empty() ? what : std::string(" ") + what; }
};

struct Screens : testing::Test {
    Screens() {
        engine::SetFolders({.builtIn = SOURCE_DIR "/content"});
        engine::Assets::Load<engine::Template>("GUIScreenManager")->Copy();
        manager = GUIScreenManager::Instance();
    }
    ~Screens() override { engine::SetFolders({}); }

    // Steps until the queue has nothing left to do, but at most `most` times. Returns how many frames it took.
    int Settle(int most = 60) {
        int frames = 0;
        while (frames++ < most && manager->HasPrep()) game.Step(1 / 60.0f);
        return frames;
    }
    template <class T = GUIScreen> Ref<T> Open(const std::string& name) {
        GUIScreenManager::ShowScreen(name);
        Settle();
        auto screen = GUIScreenManager::GetScreenFromName(name);
        EXPECT_TRUE(screen) << name;
        return dynamic_cast<T*>(screen.get());
    }
    static std::string Stack() { // from the bottom up
        std::string names;
        for (auto& screen : GUIScreenManager::Instance()->m_screenStack) names += screen->Name() + " ";
        return names;
    }

    engine::Game game;
    engine::Hand player;
    Ref<GUIScreenManager> manager;
};
