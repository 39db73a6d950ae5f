// The draw calls of the screens that are looked at longest. `./run bench FramesOf` counts those of every frame.
#include "engine/picture/Graphics.h"
#include "tests/road/CampaignJourney.h"

namespace {
constexpr int LastBoss = 21000250;

struct DrawCallsRoad : CampaignJourney {
    DrawCallsRoad() { client.options.offscreen = true; }

    // Looks at a few frames per second, since drawing is slow without a graphics card.
    int MostCalls(int seconds) {
        int most = 0;
        for (int look = 0; look < seconds * 3; ++look) {
            Wait(1 / 3.0f);
            engine::Graphics::Spoil(); // or only what has changed would count
            engine::Graphics::DrawFrame();
            most = std::max(most, engine::Graphics::LastFrame().drawCalls);
        }
        EXPECT_GT(most, 0);
        return most;
    }
};

TEST_F(DrawCallsRoad, HomeAndTheHeroScreenTakeSixtyAtMost) {
    AtHome();
    EXPECT_LE(MostCalls(2), 60);
    Tap("HomePanel/btn_hero");
    Sees("HeroPanel");
    for (const char* tab : {"btn_equip", "btn_skill", "btn_property", "btn_level", "btn_mark", "btn_fashion"}) {
        Tap(tab);
        EXPECT_LE(MostCalls(1), 60) << tab;
    }
}

TEST_F(DrawCallsRoad, ABossFightTakesAHundredAtMost) {
    AtHome(Who::Seasoned, [](auto&, server::Player& its) { its.state.DictI32[LastBoss] = 0; });
    ReadyFor(LastBoss);
    SetOut("btn_startbattle");
    UntilTurn();
    Tap("btn_auto");
    Until([] { return Director().isFinalWave(); }, 600);
    EXPECT_LE(MostCalls(25), 100);
    EXPECT_TRUE(Tol::inst().isInBattle());
}

} // namespace
