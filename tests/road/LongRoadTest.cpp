// A new player goes from an empty device to the end of the third chapter, by presses alone. The server gives them
// nothing that they haven't earned; only its clock moves on overnight. SEED=7 plays with another player's luck, on
// another day.
#include "tests/road/StoryJourney.h"

#include "app/CheckedIn.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/HeroInfo.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/campaign/Chapters.h"
#include "game/screens/equip/Gear.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/widgets/UIData.h"

using namespace Tolvan::W5::Common;

namespace {

enum { Collect = 80110021, TenDraws = 81620002 }; // ids of texts
enum { TheGuidesDraw = 58000062, FirstBook = 43200000, Books = 4, PriceOfTen = 450 };
constexpr float TopSpeed = 2;
enum { HauntedMission = 21000040, UninvitedGuest = 54000031 }; // a quest that brings an intruder to that mission
enum { LastMission = 21000250, Ivo = 10000005, IvosWeapon = 40000005 };
constexpr int FirstFour[] = {10000001, 10000002, 10000003, 10000004};
constexpr const char* Ok = "TipsTextPanel/btn_ok";

// The screens that open by themselves, and what a player presses there to go on.
constexpr std::pair<const char*, const char*> WaysOn[] = {
    {"DialogPanel", ""},
    {"ChapterDescPanel", ""},
    {"TutorialPanel", "btn_nextguide"},
    {"TutorialPanel", "btn_close"},
    {"CheckInPanel", "obj_click"},
    {"CheckInPanel", "btn_closecheckin"},
    {"rewardPanel", "obj_tapHere"},
    {"RoleLvUpPanel", "btn_mask"},
    {"WeaponLvUpPanel", "btn_mask"},
    {"UserLevelUpPanel", ""},
    {"UnPackPanel", "btn_fingermark"},
    {"ItemAppearPanel", "btn_nextshow"},
    {"WeaponDevAniPanel", "obj_deveffect_ray"},
    {"CallPanel", "btn_mask"},
    {"BoxResultPanel", "btn_ok"},
};

struct LongRoad : StoryJourney {
    int days = 1, battles = 0, defeats = 0;
    double secondsPlayed = 0;

    LongRoad() {
        CountAsCheckedIn(false);
        if (const char* chosen = std::getenv("SEED")) seed = uint64_t(engine::ToInt(chosen));
    }

    static int Has(int id) { return Data().GetXCount(id, false); }
    static HeroInfo& Hero(int id) { return *Data().Heros.at(id); }
    template <class Row> static Row& RowOf(int id) { return *Tol::inst().GetExcelData<Row>(id); }

    // ---- going on. Whatever the player wants, they first deal with what the game puts in front of them.

    // False if nothing asks for attention.
    bool Attend() {
        if (GuideWaits()) {
            const int step = Step();
            Obey();
            if (step == TheGuidesDraw) Tap(Ok);
            Wait(0.5f);
            return true;
        }
        if (std::ranges::none_of(WaysOn, [](auto& way) { return IsOpen(way.first); })) return false;
        Wait(1.5f); // for a look
        if (IsOpen("DialogPanel") || IsOpen("ChapterDescPanel")) Wait(1.5f), Shot("line");
        for (auto& [screen, button] : WaysOn)
            if (const std::string way = *button ? Format("{0}/{1}", screen, button) : screen; player.Reachable(way))
                return Tap(way), true;
        return true;
    }
    void GoOnUntil(const std::function<bool()>& test, float seconds = 180, Here here = Here::current()) {
        for (const double end = engine::Time::RealNow() + seconds; engine::Time::RealNow() < end;)
            if (Attend())
                continue;
            else if (test())
                return;
            else
                Wait(0.5f);
        Until(test, 0, here);
    }
    void GoOnTo(const Widget& widget, Here here = Here::current()) {
        GoOnUntil([&] { return player.Reachable(widget); }, 180, here);
    }
    void Press(const Widget& widget, Here here = Here::current()) {
        GoOnTo(widget, here);
        Tap(widget, here);
    }
    void GoHome(Here here = Here::current()) {
        GoOnUntil(
            [&] {
                if (player.Reachable("MenuPanel/btn_back")) GoBack();
                return Step() == 0 && player.Reachable("HomePanel/btn_fight");
            },
            180, here);
    }
    void Visit(const std::string& entry, const std::string& screen, Here here = Here::current()) {
        GoHome(here);
        Tap("HomePanel/" + entry, here);
        Sees(screen, here);
        GoOnTo("MenuPanel/btn_back", here);
    }

    // ---- coming and going

    void LetDaysPass(uint64_t count) {
        client.server.With([=](server::GameServer& game) { game.world.clock.Advance(double(count) * 24 * 60 * 60); });
    }
    void SignUp() {
        Start();
        LetDaysPass(seed - 1);
        Tap("VideoPlayerPanel/btn_skip");
        for (const char* button : {"btn_touchtostart", "ServiceSheet/btn_yes", "btn_google"}) Tap(button);
        Type("inp_name", "Robin");
        Tap("btn_submit");
    }
    // Ends the program with its server, and starts both again. The player must not lose anything by that.
    void ComeBack(int nights) {
        GoHome();
        const auto had = Belongings();
        secondsPlayed += engine::Time::RealNow();
        days += nights;
        RestartServer();
        LetDaysPass(uint64_t(nights));
        RestartClient();
        Tap("btn_touchtostart");
        Until([] { return Data().User && Data().User->Level > 0; });
        EXPECT_EQ(Belongings(), had);
        GoHome();
    }
    static std::map<int, int> Belongings() {
        std::map<int, int> all{{0, Data().User->Level}, {server::CrystalID, Has(server::CrystalID)}};
        for (auto& [id, hero] : Data().Heros) all[id] = int((*hero)[::PROPERTY::ATKSHOW]);
        for (auto& [id, piece] : Data().Equips) ++all[piece->EquipmentId];
        for (auto& [id, chapter] : Data().Chapters) all[id] = chapter->Progress;
        return all;
    }

    // ---- battles

    // Lets the computer play at the top speed, and taps through the result up to its buttons. True for a victory.
    bool Fight(const Widget& wayOut) {
        auto& settings = Tol::inst().m_battleConfigExtra();
        int wave = 0;
        GoOnUntil(
            [&] {
                if (Step() == 0 && player.Reachable("btn_speed")) {
                    if (settings.GetCurrentSpeed() < TopSpeed)
                        player.Tap("btn_speed");
                    else if (!settings.m_auto())
                        player.Tap("btn_auto");
                }
                if (Tol::inst().battleManager && State().m_halfRound > 1 && Director().m_tollgate->id != wave) {
                    wave = Director().m_tollgate->id;
                    Wait(1); // for the banner to pass
                    Shot(Format("wave-{0}", wave));
                }
                return IsOpen("BattleEndWinPanel") || IsOpen("BattleEndFailPanel");
            },
            900);
        const bool won = IsOpen("BattleEndWinPanel");
        ++battles, defeats += !won;
        GoOnUntil([&] {
            if (player.Visible("BattleEndWinPanel/stl_str_80968043")) player.TapAt({40, 300}); // "tap to go on"
            return player.Reachable(wayOut);
        });
        Wait(1.5f);
        Shot(won ? "won" : "lost");
        Tap(wayOut);
        return won;
    }

    // ---- the story

    void OpenChapter(int chapter) {
        if (IsOpen("BattleSectionPanel") && Session().LastChapter == chapter) return;
        Visit("btn_fight", "BattleChapterPanel");
        Press(Cell(chapter));
    }
    bool Play(const MissionData& mission) {
        if (Has(server::EnergyId) < mission.consume) ComeBack(1);
        OpenChapter(mission.chapter);
        GoOnTo("obj_stageboxwig");
        Tap(Cell(mission.id));
        SetOut("btn_startbattle");
        const bool won = Fight("btn_backMission");
        printf("%s %s at level %d\n", mission.subtitleId.c_str(), won ? "won" : "lost", Hero(FirstFour[0]).Level);
        GoOnTo("obj_stageboxwig");
        return won;
    }
    // The player leaves the heroes alone until a defeat, and then spends everything. After a second defeat they first
    // earn more in the mission before.
    void PlayThrough(int chapter) {
        for (auto& mission : chapters::Missions(chapter))
            for (int tries = 1; !Data().IsSectionClear(mission->id) && !Play(*mission); ++tries) {
                ASSERT_LT(tries, 5) << "a wall at " << mission->subtitleId;
                if (tries > 1) Play(Mission(mission->lastCombat));
                GrowStronger(chapter);
            }
    }
    void GrowStronger(int chapter) {
        OpenStarBoxes(chapter);
        ClaimQuests();
        ReadBooks();
        Dress();
    }

    // ---- rewards

    // Presses every "Collect" on the page.
    void CollectAll(const Widget& whenDone) {
        while (GoOnTo(whenDone), player.WithText("btn_action", Word(Collect)))
            Tap(player.WithText("btn_action", Word(Collect)));
    }
    void OpenStarBoxes(int chapter) {
        OpenChapter(chapter);
        Press("obj_stageboxwig");
        CollectAll("btn_closechapbox");
        Tap("btn_closechapbox");
    }
    void ClaimQuests() {
        Visit("btn_task", "TaskNewPanel");
        for (size_t tab = 0; tab < player.FindAll("LeftBtnGroupItem").size(); ++tab) {
            Tap(player.FindAll("LeftBtnGroupItem")[tab]);
            CollectAll("MenuPanel/btn_back");
        }
        GoHome();
        EXPECT_FALSE(player.Visible("point_task"));
    }
    void ReadMail() {
        Visit("btn_mail", "MailPanel");
        Tap("btn_getallmail");
        GoHome();
        EXPECT_FALSE(player.Visible("point_mail"));
    }
    void DrawTen() {
        const int crystals = Has(server::CrystalID);
        Visit("btn_supply", "BoxShopPanel");
        Tap(player.WithText("spr_btn_bg", Word(TenDraws)));
        Tap(Ok);
        GoHome();
        EXPECT_EQ(Has(server::CrystalID), crystals - PriceOfTen);
    }

    // ---- heroes

    void Choose(int hero, const char* tab) {
        GoOnTo(tab);
        for (SceneObject* head : player.FindAll("DownHeroItem"))
            if (BaseMono::GetUIData(*head).m_int_1 == hero) ScrollTo("DownHeroScrollView", head), Tap(head);
        Tap(tab);
    }
    // The books are shared out from the thickest down, each to whoever has learned the least so far.
    void ReadBooks() {
        std::map<int, int> learned;
        std::map<int, std::map<int, int>> shares;
        for (int hero : FirstFour) {
            Ptr<ExpData> below;
            BaseMono::GetLvExpdata(Hero(hero).Level - 1, below);
            learned[hero] = Hero(hero).Exp + (below ? below->heroGeneralExp : 0);
        }
        for (int book = Books - 1; book >= 0; --book)
            for (int left = Has(FirstBook + book); left > 0; --left) {
                auto& [hero, exp] = *std::ranges::min_element(learned, {}, [](auto& one) { return one.second; });
                exp += RowOf<ItemData>(FirstBook + book).parameter;
                ++shares[hero][book];
            }

        Visit("btn_hero", "HeroPanel");
        for (auto& [hero, books] : shares) {
            Choose(hero, "btn_level");
            for (auto [book, count] : books) {
                Press(Format("equipItemParent_{0}", book));
                while (count--) player.Tap("Hero_UpPart/btn_right");
                if (player.Text("lbl_propNum") != "0") Tap("Hero_UpPart/btn_ok"); // otherwise the hero is at the cap
            }
        }
    }

    // The row of the best unworn piece of that kind, if it is better than the hero's own; else 0.
    static int BetterPiece(const HeroInfo& hero, int kind) {
        const EquipInfo* best = nullptr;
        const auto worth = [](const EquipInfo& piece) {
            return std::pair(RowOf<EquipmentData>(piece.EquipmentId).star, piece.HeroId != 0);
        };
        for (auto& [id, piece] : Data().Equips) {
            const auto& row = RowOf<EquipmentData>(piece->EquipmentId);
            if (row.type != kind || row.demandLevel > hero.Level || (piece->HeroId && piece->HeroId != hero.Id))
                continue;
            if (!best || worth(*piece) > worth(*best)) best = piece.get();
        }
        return best && !best->HeroId ? best->EquipmentId : 0;
    }
    void Dress() {
        Visit("btn_hero", "HeroPanel");
        for (int hero : FirstFour)
            for (int kind = 0; kind < 3; ++kind) {
                const int piece = BetterPiece(Hero(hero), kind);
                if (!piece) continue;
                Choose(hero, "btn_equip");
                Tap(Format("btn_equip{0}", kind + 1));
                Sees("EquipPanel");
                SceneObject* free = nullptr; // the list has them after those that are worn
                for (auto* icon : player.Find("obj_equipgrid")->GetAllInChildren<EquipItemMono>())
                    if (icon->m_id == piece) free = &icon->Owner();
                Tap(free);
                Tap("btn_changetheequip");
                GoBack();
                EXPECT_EQ(BetterPiece(Hero(hero), kind), 0);
            }
    }
    void Forge(int recipe) {
        const auto& row = RowOf<ForginglistData>(recipe);
        const size_t pieces = Data().Equips.size();
        Visit("btn_develop", "EquipDevPanel");
        Tap(player.WithText("LeftBtnGroupItem", Word(row.groupNameId)));
        Tap(player.WithText("EquipDevItem", gear::NameOf(row.equipmentId)));
        Tap("btn_dev");
        Tap(Ok);
        GoHome();
        EXPECT_EQ(Data().Equips.size(), pieces + 1);
    }
    // From the splinters that the three bosses have dropped, unless a draw has brought it.
    void ForgeIvosWeapon() {
        if (Hero(Ivo).State == HeroState::Opened) return;
        OpenChapter(Belfry);
        Press(Cell(LastMission, "btn_turnWeapon"));
        Press("btn_dev");
        GoHome();
    }

    // ---- the other modes

    void AnswerACall() {
        Visit("btn_support", "SupportPanel");
        Wait(3);
        Tap(player.FindAll("SupportPanel/obj_click").at(0));
        SetOut("btn_startbattle");
        Fight("btn_left");
    }
    void TakeTheExam() {
        Visit("btn_pvp", "ExamPanel");
        Tap("btn_join");
        Fight("btn_left");
        GoOnTo("btn_join");
        EXPECT_NE(player.Text("lbl_score"), "0");
    }
    // Always through the first door, as deep as the team gets.
    void Explore() {
        Visit("btn_explore", "ExploreMainPanel");
        Press("ExploreMainPanel/btn_ok");
        Tap(Ok);
        while (Data().exploreFloor->Status != ExploreFloorState::Reward) {
            while (Data().exploreFloor->Status == ExploreFloorState::Selection) {
                GoOnTo("btn_confirm");
                Tap("spr_click_0");
                Tap("btn_confirm");
            }
            GoOnTo("btn_GoToBattle");
            SetOut("btn_GoToBattle");
            Fight("btn_right");
            Sees("ExploreMainPanel");
        }
        const int gold = Has(server::GoldId);
        Press("btn_rewardBox");
        GoOnUntil([&] { return player.TapAt({40, 300}), player.Reachable("ExploreMainPanel/btn_ok"); });
        EXPECT_GT(Has(server::GoldId), gold);
    }
};

TEST_F(LongRoad, FromTheFirstStartToTheEndOfTheThirdChapter) {
    enum { CanvasBelt = 46000001, CanvasCoat, TinBadge, BrassBelt, BrassCoat, BrassBadge }; // recipes

    // The guide leads through the trials and into the first mission, and afterwards to a level and a draw.
    SignUp();
    GoOnUntil([] { return Tol::inst().isInBattle() && Session().missionID == FirstMission; }, 300);
    ASSERT_TRUE(Fight("btn_backHome"));
    ReadMail();
    ASSERT_NO_FATAL_FAILURE(PlayThrough(LampsOut));
    Play(Mission(HauntedMission));
    for (int recipe : {CanvasBelt, CanvasCoat, TinBadge}) Forge(recipe);
    OpenStarBoxes(LampsOut);
    ClaimQuests();
    DrawTen();
    AnswerACall();

    ComeBack(0);
    ASSERT_NO_FATAL_FAILURE(PlayThrough(Corridor));
    TakeTheExam();
    Forge(BrassBelt);
    OpenStarBoxes(Corridor);
    ClaimQuests();

    ComeBack(1);
    ReadMail(); // with the exam's reward
    ASSERT_NO_FATAL_FAILURE(PlayThrough(Belfry));
    GrowStronger(Belfry);
    ForgeIvosWeapon();
    Explore();

    ComeBack(0);
    EXPECT_TRUE(Data().IsSectionClear(LastMission));
    EXPECT_EQ(Hero(Ivo).State, HeroState::Opened);
    EXPECT_EQ(Data().Quest.at(UninvitedGuest)->State, QuestState::Received);
    EXPECT_GE(Data().User->SignInDays, days); // midnight may have come meanwhile
    EXPECT_LE(Data().User->SignInDays, days + 1);
    for (int hero : FirstFour) EXPECT_GE(Hero(hero).Level, 10);
    for (auto& [id, step] : *Tol::inst().GetExcelDic<GuidenoviceData>())
        if (step->succ)
            EXPECT_TRUE(Data().GuideNoviceCache.contains(step->group)) << "the guide never showed " << step->group;
    EXPECT_LE(days, 3);
    printf("%d days, %d battles, %d defeats, %.0f minutes of play\n", days, battles, defeats, secondsPlayed / 60);
}

} // namespace
