// How long each screen takes to open for the first time, from the press to the first full picture: the slowest may take
// five times the median one. docs/testing.md says what exactly is timed.
#include "bench/TimedGame.h"
#include "game/config/rows/MissionRows.h"
#include "game/facade/Tol.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <benchmark/benchmark.h>
#include <map>

namespace {

constexpr double Limit = 5;
constexpr int QuietFrames = 3; // one load may start the next a frame later
constexpr int ServicesTab = 80250042, AccountTab = 80250045, CornerShop = 81600001, DrawTen = 81620002,
              KiteRace = 81800005, Book = 81200013;

// Used in place of a widget: the screen opens by itself, or it is opened as by a link.
constexpr std::string_view Comes = "(comes)", Link = "(link)";

struct Step {
    std::string_view press;
    std::string opens; // empty: only a step on the way
    int word = 0;      // of several such widgets, the one that shows this
};
using Way = std::vector<Step>;

const Step toHeroes{"HomePanel/btn_hero", "HeroPanel"}, toSettings{"MenuPanel/btn_setting", "SysSettingPanel"},
    toServices{"LeftBtnGroupItem", "", ServicesTab}, toSupply{"btn_supply", "BoxShopPanel"},
    toExam{"btn_pvp", "ExamPanel"}, toChapters{"HomePanel/btn_fight", "BattleChapterPanel"},
    toMissions{"20001000", "BattleSectionPanel"}, toMission{"21000020", "ReadyPanel"},
    toBattle{"btn_startbattle", "battlePanel"}, toWarehouse{"btn_wareHouse", "WarehousePanel"};

// Each begins at home, in a game that has just been started. A screen is timed where it first occurs.
const Way Ways[] = {
    {toHeroes, {"btn_detail", "HeroDetailPanel"}},
    {toHeroes, {"btn_ai_setting", "AISettingPanel"}},
    {toHeroes, {"btn_equip"}, {"Hero_EquipPart/weapon", "WeaponPanel"}, {"btn_remake", "WeaponUpgradePanel"}},
    {toHeroes, {"btn_equip"}, {"btn_equip1", "EquipPanel"}, {"btn_filter", "FilterPanel"}},
    {toHeroes, {"btn_equip"}, {"btn_equip1", "EquipPanel"}, {"btn_equipUp", "EquipUpPanel"}},
    {toHeroes, {"btn_mark"}, {"btn_mark_0", "ChangeStigmaPanel"}},
    {toHeroes, {"btn_mark"}, {"btn_suitstigma", "WearStiChainPanel"}, {"StiMarkItem", "StiMarkDetailsPanel"}},
    {toHeroes, {"btn_level"}, {"equipItemParent_1"}, {"btn_right_double"}, {"Hero_UpPart/btn_ok", "RoleLvUpPanel"}},
    {{"btn_develop", "EquipDevPanel"}},
    {{"btn_markdev", "StiMarkDevPanel"}},
    {toWarehouse, {"WarehousePanel/EquipItem", "TipsNormalPanel"}},
    {toWarehouse, {Link, "SplitModelPanel"}},
    {{"btn_mail", "MailPanel"}},
    {{"btn_friend", "friendPanel"}},
    {{"btn_checkIn", "CheckInPanel"}},
    {{"btn_activity", "ActiveShowPanel"}},
    {{"btn_camp", "TrainingCampPanel"}, {"campTaskItem/spr_taskBg", "TaskDetailPanel"}},
    {{"btn_task", "TaskNewPanel"}},
    {{"btn_user", "UserInfoPanel"}},
    {{"btn_menuBg_1", "BuyEnergyPanel"}},
    {{"HomePanel/btn_shop", "ShopNewPanel"},
     {"LeftBtnGroupItem", "", CornerShop},
     {"ShopItem", "ShopConfirmTips", Book}},
    {toHeroes,
     {"btn_equip"},
     {"Hero_EquipPart/weapon"},
     {"WeaponPanel/btn_right"},
     {"btn_dev", "WeaponDevAniPanel"},
     {"obj_deveffect_ray", "CallPanel"}},
    {{"HomePanel/btn_support", "SupportPanel"}, {"btn_supportTotal", "SupportTotalPanel"}},
    {{"HomePanel/btn_explore", "ExploreMainPanel"}},
    {toSupply, {"btn_detail", "BoxPrePanel"}},
    {toSupply,
     {"spr_btn_bg", "", DrawTen},
     {"TipsTextPanel/btn_ok", "UnPackPanel"},
     {"btn_fingermark"},
     {"btn_fingermark"},
     {Comes, "ItemAppearPanel"},
     {Comes, "BoxResultPanel"}},
    {toSupply, {"btn_openBox", "OpenBoxPanel"}},
    {toExam, {"btn_join", "ExamLoadingPanel"}},
    {toChapters, toMissions, toMission, {"btn_achievementDetail", "BattleChallengePanel"}},
    {toChapters, {"20003000", "ChapterDescPanel"}},
    {toExam, {"btn_ranking", "RankCVCPanel"}},
    {toSettings, toServices, {"btn_type4", "LanguagePanel"}},
    {toSettings, toServices, {"btn_type9", "CVPanel"}},
    {toSettings, toServices, {"btn_type2", "QuestionPanel"}},
    {toSettings, toServices, {"btn_type6", "GiftCardPanel"}},
    {toSettings, toServices, {"btn_type3", "ExchangePanel"}},
    {toSettings, {"LeftBtnGroupItem", "", AccountTab}, {"btn_delAccount", "DelAccountPanel_kr"}},
    {toChapters, toMissions, {"obj_stageboxwig", "ChapBoxRwdPanel"}},
    {toChapters, toMissions, toMission, {"btn_teamConfig", "LineUpPanel"}},
    {toChapters,
     toMissions,
     toMission,
     toBattle,
     {"btn_menu", "BattleMenuPanel"},
     {"BattleMenuPanel/btn_giveup"},
     {"TipsTextPanel/btn_ok"},
     {Comes, "BattleEndFailPanel"}},
    {toChapters, toMissions, toMission, toBattle, {"btn_auto"}, {Comes, "BattleEndWinPanel"}},
    {toHeroes, {"MenuPanel/btn_help", "TutorialPanel"}},
    {toSupply, {"btn_openBox"}, {"btn_openFive", "OpenBoxShowPanel"}},
    {{"btn_activity"}, {"btn_active_left", "rewardPanel"}},
    {{"btn_activity"}, {"ActiveLeftBtnGroupItem", "", KiteRace}, {"spr_nationalflag", "ChoosCountryPanel"}},
    {{Link, "ReviewPanel"}},
    {{Link, "RefundTreatyPanel"}},
};

struct Opening {
    double work = 0;   // the game's own time in all its frames
    double waited = 0; // like `work`, but no frame counts as shorter than the display's
};
using Openings = std::map<std::string, Opening>;

// Runs until the game asks for the screen. Taps away what a draw reveals before that.
void AwaitCall(TimedGame& game, const std::string& screen) {
    const auto isCalled = [&] {
        for (const char* widget : {"btn_nextshow", "obj_deveffect_ray", "CallPanel/btn_mask"}) game.hand.Tap(widget);
        return std::ranges::any_of(GUIScreenManager::Instance()->m_PrepList,
                                   [&](auto& entry) { return entry->AssetName == screen; });
    };
    game.Until(isCalled, screen, 300);
}

void AwaitPicture(TimedGame& game, const std::string& screen) {
    int quiet = 0;
    const auto stands = [&] {
        return Client::IsOpen(screen) && !game.IsLoading() && !game.hand.Visible("waitPanel/spr_loading");
    };
    const auto rests = [&] {
        quiet = stands() ? quiet + 1 : 0;
        return quiet == QuietFrames;
    };
    game.Until(rests, screen);
}

Opening CostOf(const std::vector<TimedGame::Frame>& frames) {
    Opening cost;
    for (auto& frame : frames) {
        cost.work += frame.seconds;
        cost.waited += std::max<double>(frame.seconds, TimedGame::FrameTime);
    }
    return cost;
}

Opening FromTheGate(TimedGame& game) {
    game.WatchFromLastFrame();
    AwaitPicture(game, "HomePanel");
    game.LookAway();
    return CostOf(game.frames);
}

void Take(TimedGame& game, const Step& step, Openings& openings) {
    const bool timed = !step.opens.empty() && !openings.contains(step.opens);
    if (step.press != Comes) game.Rest();
    const engine::Widget widget =
        step.word ? engine::Widget(game.hand.WithText(step.press, Tol::inst().Word(step.word))) : step.press;
    if (step.press == Comes)
        AwaitCall(game, step.opens);
    else if (step.press != Link)
        game.Reach(widget);

    if (timed && step.press == Comes)
        game.WatchFromLastFrame();
    else if (timed)
        game.Watch();
    if (step.press == Link)
        screen_words::Open(step.opens, "");
    else if (step.press != Comes)
        game.hand.Tap(widget);
    if (!step.opens.empty()) AwaitPicture(game, step.opens);
    if (timed) openings[step.opens] = CostOf(game.frames);
    game.LookAway();
}

// Prints the ten slowest, and returns how many times the median the slowest takes.
double Report(const Openings& openings, const char* title, double Opening::* measure) {
    std::vector<std::pair<double, std::string>> order;
    for (auto& [screen, cost] : openings) order.emplace_back(cost.*measure, screen);
    std::ranges::sort(order, std::greater());
    const double median = order[order.size() / 2].first;
    std::printf("%s: the median of %zu screens is %.1f ms\n", title, order.size(), median * 1000);
    for (size_t i = 0; i < std::min<size_t>(order.size(), 10); ++i)
        std::printf("  %-20s %7.1f ms %5.1f times\n", order[i].second.c_str(), order[i].first * 1000,
                    order[i].first / median);
    return order.front().first / median;
}

// The program draws its large pictures ahead, on another thread in its first seconds. Without `drawsAhead` this
// measures a player who opens each screen before its pictures are drawn.
void ScreenOpenings(benchmark::State& state, bool drawsAhead) {
    const auto pictures = drawsAhead ? TimedGame::DrawAhead() : nullptr;
    for (auto _ : state) {
        Openings openings;
        std::string faults;
        for (const Way& way : Ways) try {
                TimedGame game;
                if (!openings.contains("HomePanel")) openings["HomePanel"] = FromTheGate(game);
                game.ComeHome();
                for (const Step& step : way) Take(game, step, openings);
            } catch (const std::runtime_error& fault) { faults += "\n" + way.back().opens + ": " + fault.what(); }
        if (!openings.empty()) {
            state.counters["waited ratio"] = Report(openings, "Waited", &Opening::waited);
            state.counters["work ratio"] = Report(openings, "Work", &Opening::work);
            if (std::max<double>(state.counters["waited ratio"], state.counters["work ratio"]) > Limit)
                state.SetLabel("MISSED");
        }
        std::printf("Not timed:");
        for (const char* screen : TolvanEngine::GUIScreenLoaderW5::AssetNames())
            if (!openings.contains(screen)) std::printf(" %s", screen);
        std::puts("");
        if (!faults.empty()) return state.SkipWithError(faults.c_str());
    }
}
BENCHMARK_CAPTURE(ScreenOpenings, Usual, true)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(ScreenOpenings, NothingDrawnAhead, false)->Iterations(1)->Unit(benchmark::kSecond);

} // namespace
