// The HUD in the battles that take buttons away, and a wave whose banner is broken.
#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/input/Hand.h"
#include "engine/skeleton/FigureGraphic.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/view/BattleCenter.h"
#include "game/data/DataCenter.h"
#include "game/facade/StartTestData.h"
#include "tests/game/battle/Battles.h"

struct Hud : Battles {
    enum { ExamMission = 21600010 };
    engine::Hand player;

    void UntilTheFirstBanner() {
        ASSERT_TRUE(skirmish.Until([&] { return player.Visible("leftRound"); })) << Faults();
    }
};

TEST_F(Hud, AnExamLocksAutoPlayOnAndKeepsThePlayersChoice) {
    RowOf<ChapterData>(RowOf<MissionData>(ExamMission).chapter).chapterType = 100;
    const auto team = Skirmish::FirstHeroes(5);
    skirmish.Begin({.mission = ExamMission, .team = team, .enemies = team});
    Tol::inst().m_battleConfigExtra().Setm_auto(false);
    UntilTheFirstBanner();
    EXPECT_TRUE(player.Visible("obj_lock"));
    EXPECT_FALSE(player.Tap("btn_auto"));
    EXPECT_TRUE(Tol::inst().isAIEnable(RoleNews::PlayerSide));
    EXPECT_FALSE(Tol::inst().m_battleConfigExtra().m_auto());
}

TEST_F(Hud, ATrialHasNoMenuSpeedOrAutoPlay) {
    skirmish.Begin({.mission = StartTestData().m_missionIds[0], .players = {Skirmish::Hand, Skirmish::Hand}});
    DataCenter::Instance()->GuideNoviceCache.clear(); // a player past the guide is past the trials
    UntilTheFirstBanner();
    for (auto* button : {"btn_menu", "btn_speed", "btn_auto"}) EXPECT_FALSE(player.Visible(button)) << button;
}

TEST_F(Hud, TheWaveBeginsAlsoIfItsBannerCannotBePlayed) {
    const auto banner = engine::Assets::Load<engine::Template>("ui_eff_intrusion");
    banner->Root().Get<engine::FigureGraphic>()->skeleton = nullptr;
    TollgateData wave = Wave({{Ink, 6, 1}});
    wave.terrianType = 2;
    LayWaves({wave});
    BeginByHand();
    EXPECT_TRUE(Complains("ui_eff_intrusion"));
}

// Auto play may be switched off in the middle of its cast, which leaves the buttons free.
TEST_F(Hud, NoSkillIsAimedDuringACastOrAutoPlay) {
    LayWaves({Wave({{Moss, 2, 0}, {Moss, 2, 1}})});
    BeginByHand();
    BattleMainMono& hud = *Tol::inst().battleCenter->m_battlePanelMono->battleMainMono;
    for (int hero : {1, 2}) Unit(hero).SetcdTime(99);
    ASSERT_EQ(Unit(1).UseSkillAndPlayAni(RoleNews::UniqueSkillId), 1);
    hud.ClickRole({&Unit(2)});
    hud.OnClickSkill();
    EXPECT_FALSE(BattleCache::Inst().IsReadyUniqueSkill);
    ASSERT_TRUE(skirmish.UntilTurn());
    hud.AutoExecute(true);
    hud.OnClickSkill();
    EXPECT_FALSE(BattleCache::Inst().IsReadyUniqueSkill);
    hud.AutoExecute(false);
    hud.OnClickSkill();
    EXPECT_TRUE(BattleCache::Inst().IsReadyUniqueSkill);
}
