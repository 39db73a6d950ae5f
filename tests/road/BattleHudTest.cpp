// What the HUD and the panels of a battle show.
#include "engine/object/Time.h"
#include "engine/picture/Display.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/hud/BattleHitNum.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/hud/BattleUIMono.h"
#include "game/battle/hud/PassiveSkillMono.h"
#include "game/battle/units/PartNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/utils/TemplatePools.h"
#include "game/net/wire/CampaignRecords.h"
#include "tests/road/BattleJourney.h"

#include <ranges>

struct BattleHud : BattleJourney {
    enum { BelfryMission = 21000250, Burn = 32000001, Tea = 24000001 };

    void Fight(int mission = KettleMission) {
        AtHome();
        Enter(mission);
        ASSERT_TRUE(UntilTurn());
    }
    void SelectBoth() {
        TapCell(Foes().front()->m_place);
        TapCell(Team().front()->m_place);
    }
    static BattlePanelMono& Panel() { return *Tol::inst().battleCenter->m_battlePanelMono; }

    static engine::Rect AreaOf(const Widget& widget) {
        Vector3 corners[4];
        const UIRect& rect = *engine::Hand().Find(widget)->Rect();
        rect.WorldCorners(corners);
        const Vector2 a = engine::Canvas::WorldToScreen(rect, corners[0]),
                      b = engine::Canvas::WorldToScreen(rect, corners[2]);
        return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
    }

    std::string Digits(BattleHitNum& number, const char* grid) {
        std::string digits;
        if (SceneObject* row = player.Find({number.Owner(), grid}))
            for (int i = 0; i < row->ChildCount() && row->Child(i).Active(); ++i)
                digits += player.Sprite(row->Child(i)).back();
        return digits;
    }
};

struct BattleHudOnScreens : BattleHud, testing::WithParamInterface<std::pair<int, int>> {};
INSTANTIATE_TEST_SUITE_P(FromHalfAScreenUpTo21To9, BattleHudOnScreens,
                         testing::Values(std::pair(667, 750), std::pair(1000, 750), std::pair(1334, 750),
                                         std::pair(1750, 750)));

TEST_P(BattleHudOnScreens, CoversNoCell) {
    std::tie(client.options.width, client.options.height) = GetParam();
    Fight();
    ASSERT_EQ(engine::Display::Size().x, float(GetParam().first));
    SelectBoth();
    for (int i = 0; i < 3; ++i) player.Find(Format("breakValue_dic_{0}", i), true)->SetActive(true);
    Wait(1);
    Shot("whole");
    const Vector2 low = OnScreen({-0.5f, -0.5f}), high = OnScreen({7.5f, 3.5f});
    for (auto* graphic : Hud().Owner().GetAllInChildren<engine::Graphic>()) {
        if (graphic->Name() == "ui_eff_turn") continue; // shows nothing between banners
        const engine::Rect area = AreaOf(graphic->Owner());
        EXPECT_TRUE(area.x >= high.x || area.x + area.width <= low.x || area.y >= high.y ||
                    area.y + area.height <= low.y)
            << graphic->Name() << " in " << graphic->Owner().Parent()->Name();
    }
}

TEST_F(BattleHud, DarkenedUnitsDoNotFlickerBetweenTwoEffects) {
    Fight();
    Tap("btn_auto");
    std::map<int, int> brightFor; // frames, by unit
    std::set<int> pauses;         // the frames for which somebody was bright before an effect darkened them
    for (int frame = 0; frame < 1800 && Tol::inst().isInBattle(); ++frame, Wait(1 / 60.0f))
        for (auto& [id, unit] : Director().roleDic) {
            const auto& view = unit->m_roleMono;
            if (int& bright = brightFor[id]; !view || !view->cacheColor)
                ++bright;
            else if (bright > 0)
                pauses.insert(std::exchange(bright, 0));
        }
    ASSERT_FALSE(pauses.empty());
    EXPECT_GT(*pauses.begin(), 5);
}

TEST_F(BattleHud, AUnitThatFallsIsNoLongerDarkened) {
    Fight();
    const std::vector<int> nobody;
    Director().SetDarker(&nobody);
    Director().SetDarker(nullptr);
    RoleNews& foe = *Foes().front();
    ASSERT_TRUE(foe.m_roleMono->cacheColor);
    foe.GotoDead(false);
    Wait(0.2f);
    EXPECT_FALSE(foe.m_roleMono->cacheColor);
}

TEST_F(BattleHud, CardsFollowHealthShieldAndBuffs) {
    Fight();
    SelectBoth();
    RoleNews& unit = *Team().front();
    EXPECT_FALSE(player.Visible("spr_shield_bg_my"));
    unit.HPChange(-unit.Hp() / 2, true);
    EXPECT_NEAR(player.Fill("spr_hp_my"), 0.5f, 0.01f);
    EXPECT_EQ(player.Fill("spr_hp_down_my"), 1);
    unit.ShieldChange(unit.HpMax() * 2, 0);
    unit.AcceptBuff(Burn, 2, nullptr);
    Wait(0.4f);
    Shot("battlePanel");
    Wait(1);
    EXPECT_EQ(player.Fill("spr_hp_down_my"), player.Fill("spr_hp_my"));
    EXPECT_EQ(player.Fill("spr_Shield_my"), 1);
    EXPECT_EQ(player.Text("lbl_ShieldNum_my"), std::to_string(unit.ShieldValue()));
    const Ref<SceneObject> icon = player.WithSprite("spr_buff_icon", unit.GetBaseBuff(Burn)->m_skillBuff->buffIcon);
    EXPECT_EQ(player.Text(icon), "2");

    unit.RemoveEffect(EFFECT::DOT);
    unit.ShieldChange(-unit.ShieldValue(), 0);
    Wait(1);
    EXPECT_FALSE(player.Visible("spr_shield_bg_my"));
    EXPECT_TRUE(icon && !icon->Active()) << "the icon stays for the next buff";
}

TEST_F(BattleHud, ACardGetsAlongWithoutWeaponSkillOrUnit) {
    Fight();
    Hud().PowerClose(true);
    EXPECT_FALSE(player.Visible("skillBtnGroup"));
    RoleNews& unit = *Team().front();
    unit.weapon = nullptr;
    unit.uniqueSkill = nullptr;
    for (Value stranger : {Value(7), Value(&Director())}) Tol::inst().Notify(NotifyConst::CLICK_ROLE, {stranger});
    EXPECT_FALSE(player.Visible("spr_battle_myBg"));
    Tol::inst().Notify(NotifyConst::CLICK_ROLE, {&unit});
    EXPECT_EQ(player.Text("lbl_heroName"), unit.actor->NameByWord());
    EXPECT_FALSE(player.Visible("spr_destroypart_my") || player.Visible("skillBtnGroup"));
}

TEST_F(BattleHud, EachCardOpensThePageOfItsUnit) {
    Fight();
    SelectBoth();
    for (auto [button, unit] : {std::pair("btn_MyHeroInfo", Team().front()), {"btn_EnemyHeroInfo", Foes().front()}}) {
        Tap(button);
        Sees("HeroInfoPanel");
        EXPECT_EQ(player.Text("HeroInfoPanel/lbl_name"), unit->actor->NameByWord());
        EXPECT_EQ(player.Text("lbl_propertyValue_2"), std::to_string(unit->Hp()));
        Tap("HeroInfoPanel/btn_close");
    }
}

TEST_F(BattleHud, AnIntrudersWaveBeginsAfterItsBanner) {
    AtHome();
    const auto waves = engine::Split(Tol::inst().GetExcelData<MissionData>(KettleMission)->tollgateId, "|");
    Tol::inst().GetExcelData<TollgateData>(engine::ToInt(waves.front()))->terrianType = 2;
    Enter(KettleMission);
    Until([&] { return player.Visible("ui_eff_intrusion"); });
    Wait(0.9f);
    Shot("intrusion");
    EXPECT_TRUE(UntilTurn());
    EXPECT_FALSE(player.Visible("ui_eff_intrusion"));
}

TEST_F(BattleHud, SpeedAndAutoPlay) {
    Fight();
    for (auto [label, scale] : {std::pair("X1.5", 1.5f), {"X2", 2}, {"X1", 1}}) {
        Tap("btn_speed");
        EXPECT_EQ(player.Text("lbl_speedValue"), label);
        EXPECT_EQ(engine::Time::Scale(), scale);
        EXPECT_EQ(player.Visible("ui_eff_onclicklight_speed"), scale != 1);
    }
    EXPECT_EQ(State().AutoType, 1);
    RoleNews& unit = *Team().front();
    unit.SetcdTime(unit.uniqueSkill->CD);
    TapCell(unit.m_place);
    Tap("btn_skill_ready");
    ASSERT_TRUE(player.Tap("btn_auto"));
    EXPECT_EQ(State().AutoType, 3);
    EXPECT_FALSE(State().IsReadyUniqueSkill) << "the computer doesn't inherit the player's aim";
    EXPECT_TRUE(player.Visible("btn_action_no"));
    EXPECT_TRUE(player.Visible("btn_skill_no")); // charged, but it is the computer's now
    EXPECT_FALSE(player.Visible("ui_eff_skill"));
    Until([] { return State().actGroup() == RoleNews::EnemySide; });
}

TEST_F(BattleHud, TheBannerEndsAlsoWhileTheHudIsHidden) {
    Fight();
    ASSERT_TRUE(player.Tap("btn_action"));
    Until([&] { return player.Visible("rightRound"); });
    Wait(0.45f);
    Shot("their_turn");
    EXPECT_EQ(player.Sprite("spr_rrNum0") + player.Sprite("spr_rrNum1"), "rrNum_0rrNum_1");
    Tol::inst().Notify(NotifyConst::BATTLE_MAIN_SHOW, {false});
    Until([] { return State().Round() == 2; });
    Tol::inst().Notify(NotifyConst::BATTLE_MAIN_SHOW, {true});
    Wait(0.45f);
    Shot("our_turn");
    EXPECT_TRUE(UntilTurn());
}

TEST_F(BattleHud, HitNumbers) {
    Fight();
    const struct {
        VALUETYPE kind;
        EFFECT effect;
        std::vector<std::pair<int, int>> hits;
        std::string value, absorbed, word;
        const char* mark;
    } cases[] = {
        {VALUETYPE::NORMAL, EFFECT::PHYSICALDAMAGE, {{-120, 0}, {-80, 0}, {-100, 0}}, "300", "", "", nullptr},
        {VALUETYPE::CRIT, EFFECT::MAGICDAMAGE, {{-1987, 0}}, "1987", "", "", "spr_crit"},
        {VALUETYPE::CRIT, EFFECT::TRUEDAMAGE, {{-50, -30}}, "50", "30", "", "spr_crit2"},
        {VALUETYPE::ABSORPTION, EFFECT::PHYSICALDAMAGE, {{0, -40}}, "", "40", "", nullptr},
        {VALUETYPE::HELP, EFFECT::HELPONE, {{64, 0}}, "64", "", "", "spr_valueType"},
        {VALUETYPE::NORMAL, EFFECT::DOT, {{-25, 0}}, "25", "", "", "spr_valueType"},
        {VALUETYPE::NORMAL, EFFECT::NONE, {{0, 0}}, "", "", "", nullptr},
        {VALUETYPE::DODGE, EFFECT::NONE, {{0, 0}}, "", "", Word(80200000), "lbl_efflabel"},
        {VALUETYPE::BUFF, EFFECT::DOT, {{0, 0}}, "", "", "", nullptr},
    };
    std::vector<Ref<BattleHitNum>> numbers;
    for (auto& one : cases) {
        const Ref<BattleHitNum> number = numbers.emplace_back(State().GetBattleHitNum());
        number->Init(one.kind, Team().front(), one.effect);
        number->GetTransform().SetLocalPosition({float(numbers.size()) * 130 - 620, 0, 0});
        for (auto [value, absorbed] : one.hits)
            number->ShowHitNum(value, absorbed, Tol::inst().GetExcelData<SkillbuffData>(Burn).get());
    }
    Wait(0.6f);
    Shot("numbers");
    for (size_t i = 0; i < numbers.size(); ++i) {
        SCOPED_TRACE(i);
        SceneObject& widget = numbers[i]->Owner();
        EXPECT_EQ(Digits(*numbers[i], "valueGrid"), cases[i].value);
        EXPECT_EQ(Digits(*numbers[i], "valueGrid2"), cases[i].absorbed);
        for (std::string mark : {"spr_crit", "spr_crit2", "spr_valueType", "lbl_efflabel"})
            EXPECT_EQ(player.Visible({widget, mark}), cases[i].mark && mark == cases[i].mark) << mark;
        if (!cases[i].word.empty()) EXPECT_EQ(player.Text({widget, "lbl_efflabel"}), cases[i].word);
    }

    numbers[0]->HitEnd();
    numbers[0]->HitEnd();
    Wait(6); // the others end by themselves
    EXPECT_EQ(SG::PoolTools::Instance().poolDict.at("HitNum")->objectsInUse, 0);
}

TEST_F(BattleHud, TheNameOfEachStateFitsOverACell) {
    ExpectError("lbl_buff is left blank"); // some states have none
    Fight();
    for (auto& [id, state] : *Tol::inst().GetExcelDic<SkillbuffData>()) {
        const Ref<BattleHitNum> number = State().GetBattleHitNum();
        number->Init(VALUETYPE::BUFF, Team().front(), EFFECT::NONE);
        number->ShowHitNum(0, 0, state.get());
    }
    Wait(1); // the journey reads them meanwhile
}

TEST_F(BattleHud, PassiveBannersOfOneRowWaitForEachOther) {
    Fight();
    Wait(2); // until the team's own banners have gone
    const auto announce = [](RoleNews* unit) {
        BaseSkillEff* effect = unit->GetBaseSkillEff(unit->normalSkill->mainSkillEff);
        effect->m_skillEff()->nameId = unit->normalSkill->nameId;
        effect->skillSource = 1;
        Panel().m_passiveSkillMono->PlaySkillUI(effect);
    };
    for (RoleNews* unit : {Team()[1], Team()[2], Team()[2], Foes()[0]}) announce(unit);
    const auto shown = [&](const char* side) { return player.FindAll(Format("PassiveName/{0}", side)).size(); };
    Wait(0.5f);
    Shot("passives");
    EXPECT_EQ(shown("left"), 2u);
    EXPECT_EQ(shown("right"), 1u);
    Wait(1.5f);
    EXPECT_EQ(shown("left"), 1u);
    Wait(1.5f);
    EXPECT_EQ(shown("left") + shown("right"), 0u);
}

TEST_F(BattleHud, TheMenuWordsTheConditionsAndGivesUp) {
    Fight();
    const ActorData &one = *Team()[0]->actor, &two = *Team()[1]->actor;
    const std::string names = one.NameByWord() + "," + two.NameByWord();
    const std::string cases[][3] = {
        {"", Word(80140001), Word(80140035)},
        {"2|5", Word(80140001), Word(80140035)},
        {"4|10", Word(80140063, 10), Word(80140064, 10)},
        {Format("3|{0}*{1}", one.id, two.id), Word(80140002, names), Word(80140036, names)},
        {"1", Word(80140061), Word(80140062)},
    };
    for (auto& [condition, win, fail] : cases) {
        Director().m_tollgate->victoryCondition = Director().m_tollgate->fail = condition;
        Tap("btn_menu");
        EXPECT_EQ(player.Text("lbl_winCondition"), win);
        EXPECT_EQ(player.Text("lbl_failCondition"), fail);
        Tap("btn_goon");
    }
    enum { HoldOut = 80965022 };
    Director().m_tollgate->roundResults = 1; // whoever lasts until the limit of rounds wins
    Tap("btn_menu");
    EXPECT_EQ(player.Text("lbl_winCondition"), Word(HoldOut, Director().m_tollgate->round));
    EXPECT_FALSE(player.Visible("lbl_orRound"));
    Shot("hold out");
    Tap("btn_goon");
    auto& mission = *Director().m_mission();
    const auto drops = std::exchange(mission.preview, "");
    mission.partPreview = "";
    Tap("btn_menu");
    Shot("no_drops");
    EXPECT_FALSE(player.Visible("stl_str_80965012"));
    Tap("btn_goon");
    mission.preview = drops;
    Director().m_mission()->partPreview = "43200000|43300001|43300002|43300003|43310001";
    Tap("btn_menu");
    Shot("many_drops");
    EXPECT_TRUE(player.Get("ScrollView_2", "horizontal").To<bool>());
    Tap("btn_giveup");
    Tap("btn_cancel");
    EXPECT_FALSE(IsOpen("BattleMenuPanel") || State().IsBattleEnd);
    Tap("btn_menu");
    Tap("btn_giveup");
    ASSERT_TRUE(player.Tap("btn_ok"));
    EXPECT_TRUE(State().IsBattleEnd);
}

TEST_F(BattleHud, TheMenuTellsTheWaveThatIsFoughtBehindIt) {
    Fight();
    Tap("btn_auto");
    Tap("btn_menu");
    EXPECT_EQ(player.Text("BattleMenuPanel/lbl_round"), "1/2");
    Until([] { return Director().m_wave() == 2; }, 300);
    Wait(0.1f);
    EXPECT_EQ(player.Text("BattleMenuPanel/lbl_round"), "2/2");
}

TEST_F(BattleHud, ChallengesBeforeAndInABattle) {
    AtHome();
    auto& tol = Tol::inst();
    const auto ids = engine::Split(tol.GetExcelData<MissionData>(KettleMission)->challengeIds, "|");
    const auto challenge = [&](int star, int type, int display, const char* condition) {
        ChallengeData& row = *tol.GetExcelData<ChallengeData>(engine::ToInt(ids.at(size_t(star))));
        row.type = type, row.display = display, row.condition = condition;
    };
    challenge(1, 17, 1, "0|3");
    challenge(2, 1, 0, "0.9");
    DataCenter::Instance()->Sections.at(KettleMission)->StarStatus = Tolvan::W5::Common::StarState(1);

    Open("BattleChallengePanel", std::to_string(KettleMission));
    EXPECT_EQ(player.Text("lbl_num_0"), Word(80140040));
    EXPECT_EQ(player.Sprite("img_icon_1"), "common_spr_medaldark");
    EXPECT_FALSE(player.Visible("lbl_num_1") || player.Visible("item_challenge_3") || player.Visible("btn_giveup"));
    Tap("BattleChallengePanel/btn_close");

    Enter(KettleMission);
    ASSERT_TRUE(UntilTurn());
    Team().front()->HPChange(-Team().front()->Hp() / 2, true);
    Tap("btn_battle_challenge");
    Shot("in_battle");
    EXPECT_EQ(player.Text("lbl_num_1"), "(0/3)");
    EXPECT_EQ(player.Sprite("img_icon_1"), "common_spr_medallight");
    EXPECT_EQ(player.Sprite("img_icon_2"), "common_spr_medaldark");
    Tap("btn_goon");
}

TEST_F(BattleHud, TheMarksOfACellAreRightAtOnce) {
    Fight();
    TerrainMono& cell = *State().GetTerrainMono({3, 0});
    const auto sprite = [](const Ref<SceneObject>& mark) { return mark->Get<engine::SpriteRenderer>()->sprite->name; };
    for (int action : {0, 1, 2}) {
        cell.ShowSkillTip(true, action);
        EXPECT_EQ(sprite(cell.attackTip), Format("skillTip_{0}", action));
    }
    cell.ShowPoint({{2, 0}, {3, 0}, {3, 1}}, true);
    EXPECT_EQ(sprite(cell.pointShow), "moveTips3");
}

TEST_F(BattleHud, CellTipsStayOnTheScreenBesideTheirCell) {
    Fight();
    for (bool prop : {false, true})
        for (Vector2 cell : {Vector2(3, 0), Vector2(0, 3), Vector2(7, 0), Vector2(4, 3)}) {
            if (prop) Director().CreatProp(Tea, cell, 2);
            TapCell(cell, Tol::inst().m_longClickTime() + 0.2f);
            if (cell.x == 3) Shot("BattleTipsPanel");
            EXPECT_EQ(player.Visible("propTips"), bool(State().GetTerrainNews(cell)->m_propNews));
            const engine::Rect boxes = AreaOf("tipsGroup");
            EXPECT_TRUE(boxes.y >= 0 && boxes.y + boxes.height <= engine::Display::Size().y);
            EXPECT_EQ(boxes.x > OnScreen(cell).x, cell.x < 4);
            TapCell(cell);
            EXPECT_FALSE(player.Visible("tipsGroup"));
        }
}

TEST_F(BattleHud, TheBattleWaitsForTheLessonAfterAFirstBreak) {
    constexpr int lesson = 58000091;
    AtHome();
    DataCenter::Instance()->GuideNoviceCache.erase(lesson);
    MissionData& mission = *Tol::inst().GetExcelData<MissionData>(KettleMission);
    mission.tollgateId = engine::Split(Tol::inst().GetExcelData<MissionData>(BelfryMission)->tollgateId, "|").back();
    Enter(KettleMission);
    ASSERT_TRUE(UntilTurn());
    RoleNews& boss = **std::ranges::find_if(Director().roleDic | std::views::values, &RoleNews::HaveBreakPart);
    int wentOn = 0;
    const auto breakOff = [&](PartNews& part) {
        part.AttackPart(part.m_bossPart->breakpart, -part.m_maxBreakValue, *part.partPositions().begin());
        boss.m_roleMono->Ani_BreakPart([&] { ++wentOn; });
    };
    breakOff(*boss.GetPartNewsALL().front());
    Sees("TutorialPanel");
    Shot("lesson");
    Back(); // it has a second page
    EXPECT_EQ(wentOn, 0);
    Tap("btn_nextguide");
    Back();
    EXPECT_EQ(wentOn, 1);

    breakOff(*boss.GetPartNewsALL().back());
    Until([&] { return wentOn == 2; });
    EXPECT_FALSE(IsOpen("TutorialPanel"));
}

TEST_F(BattleHud, ABossIsAnnouncedNamedAndShowsItsParts) {
    AtHome();
    MissionData& mission = *Tol::inst().GetExcelData<MissionData>(KettleMission);
    mission.tollgateId = engine::Split(Tol::inst().GetExcelData<MissionData>(BelfryMission)->tollgateId, "|").back();
    mission.backGround = "map_roofs";
    Enter(KettleMission);
    Until([&] { return player.Visible("ui_eff_waring"); });
    Wait(0.9f);
    Shot("warning");
    Until([&] { return player.Visible("lbl_bossName"); });
    EXPECT_FALSE(player.Visible("ui_eff_waring"));
    Wait(0.6f);
    Shot("plate");
    ASSERT_TRUE(UntilTurn());
    EXPECT_FALSE(player.Visible("bossName"));

    RoleNews& boss = **std::ranges::find_if(Director().roleDic | std::views::values, &RoleNews::HaveBreakPart);
    player.TapAt(OnScreen(boss.m_place));
    Until([&] { return player.Visible("spr_breakValue_dic_0"); });
    EXPECT_EQ(player.Sprite("spr_breakValue_dic_0"), "breakValue2"); // from its first frame
    EXPECT_EQ(player.FindAll("spr_breakValue_dic_1").size(), 1u);
    EXPECT_FALSE(player.Visible("breakValue_dic_2"));
    PartNews& top =
        *std::ranges::max(boss.GetPartNewsALL(), {}, [](PartNews* part) { return part->m_bossPart->partSort; });
    top.AttackPart(top.m_bossPart->breakpart, -top.m_maxBreakValue / 2, *top.partPositions().begin());
    Panel().battleUIMono->CreateSkillLabel(boss.uniqueSkill->NameByWord(),
                                           State().GetTerrain(boss.m_place)->GetTransform().Position());
    Wait(1);
    Shot("parts");
    EXPECT_NEAR(player.Fill("spr_breakValue_dic_0"), 0.5f, 0.01f);
    EXPECT_EQ(player.Text("lbl_sklab"), boss.uniqueSkill->NameByWord());
    Panel().battleUIMono->KillSkillLab();

    Open("BossTipsUI");
    EXPECT_EQ(player.Text("BossTipsUI/lbl_name"), boss.actor->NameByWord());
    Tap("BossTipsUI/btn_close");
    EXPECT_FALSE(IsOpen("BossTipsUI") || player.Visible("lbl_sklab"));
}
