// Only what has changed is drawn, and yet every frame is exactly, to the bit, what drawing it from scratch would give:
// while a monkey walks through the screens, and in battles.
#include "app/Monkey.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"
#include "game/battle/units/RoleNews.h"
#include "tests/road/CampaignJourney.h"

#include <filesystem>

namespace {

using engine::Display;
using engine::Graphics;

constexpr int Width = 667, Height = 375; // half of the normal size, to save time

struct Compared {
    int frames = 0, partly = 0; // all frames, and those that were drawn only in part

    void Look() {
        const int triangles = Graphics::DrawFrame() ? Graphics::LastFrame().triangles : 0;
        const auto shown = Graphics::Read();
        Graphics::Spoil();
        Graphics::DrawFrame();
        const auto whole = Graphics::Read();
        ++frames, partly += triangles < Graphics::LastFrame().triangles;
        const auto [at, there] = std::ranges::mismatch(shown, whole);
        if (at == shown.end()) return;
        const int width = int(Display::Size().x), place = int(at - shown.begin());
        ADD_FAILURE() << "frame " << frames << " differs from " << place % width << ", " << place / width << " on, on "
                      << GUIScreenManager::CurrentScreen()->Name();
    }
    void Expect(int some) const {
        EXPECT_GT(frames, some);
        EXPECT_GT(partly, frames / 3);
    }
};

struct FramesOfWalk : testing::TestWithParam<int> {
    static inline Compared compared;

    static void Frame() {
        static int frame = 0;
        if (++frame % 8 == 0) compared.Look();
    }
};

struct FramesOfBattle : CampaignJourney, testing::WithParamInterface<int> {
    FramesOfBattle() { client.options.offscreen = true, client.options.width = Width, client.options.height = Height; }
};

TEST_P(FramesOfWalk, DrawnInPartAreWhole) {
    Options options;
    options.headless = options.offscreen = true;
    options.width = Width, options.height = Height;
    options.content = SOURCE_DIR "/content";
    options.data = std::filesystem::absolute(SCRATCH_DIR "/walk").string();
    compared = {};
    {
        Monkey monkey(options, GetParam(), [](std::string_view, const std::string&) {});
        for (monkey.Start(); monkey.Seconds() < 60 && !HasFailure(); monkey.Act())
            engine::Game::SetPhase(engine::Phase::Draw, Frame); // the monkey may have begun another game
    }
    engine::SetFolders({});
    engine::DeleteFolder(options.data);
    compared.Expect(100);
}
INSTANTIATE_TEST_SUITE_P(, FramesOfWalk, testing::Values(1, 2), testing::PrintToStringParamName());

TEST_P(FramesOfBattle, DrawnInPartAreWhole) {
    AtHome(Who::Seasoned, [](auto&, server::Player& its) { its.state.DictI32[GetParam()] = 0; });
    ReadyFor(GetParam());
    SetOut("btn_startbattle");
    Compared compared;
    for (int look = 0; look < 250 && !HasFailure(); ++look) {
        if (player.Reachable("btn_auto") && !Tol::inst().isAIEnable(RoleNews::PlayerSide)) Tap("btn_auto");
        Wait(0.13f);
        compared.Look();
    }
    compared.Expect(100);
}
INSTANTIATE_TEST_SUITE_P(, FramesOfBattle, testing::Values(21000050, 21000140), testing::PrintToStringParamName());

} // namespace
