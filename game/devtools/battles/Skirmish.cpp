#include "game/devtools/battles/Skirmish.h"

#include "engine/base/Random.h"
#include "engine/object/Game.h"
#include "engine/object/Scene.h"
#include "engine/object/SceneBook.h"
#include "game/battle/Battle.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/devtools/battles/BattleInvariants.h"
#include "game/devtools/battles/BattleJournal.h"
#include "game/devtools/battles/RandomPlayer.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/StartTestData.h"
#include "game/net/Request.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/platform/start/EntryPoint.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <algorithm>

using namespace Tolvan::W5::Common;

namespace {
constexpr float Patience = 180; // seconds without a new turn, after which a battle counts as stuck

Ptr<HeroInfo> Raise(const Skirmish::Hero& wanted) {
    if (wanted.ready || !wanted.id) return wanted.ready;
    auto hero = engine::New(HeroInfo(Tol::inst().GetExcelData<ActorData>(wanted.id)));
    const int weaponId = wanted.weapon ? wanted.weapon : hero->Weapon;
    hero->InitHero(engine::New<ProtoHero>({.Id = wanted.id,
                                           .Level = wanted.level,
                                           .Star = wanted.star ? wanted.star : hero->Star,
                                           .Weapon = weaponId,
                                           .FashionId = hero->FashionId}));
    auto& row = Tol::inst().GetExcelData<WeaponData>(weaponId);
    const WeaponDic weapons{{weaponId, engine::New(WeaponInfo(row, wanted.weaponLevel, wanted.skillLevel))}};
    weapons.at(weaponId)->IsLocked = false;
    hero->FinalUpgradeHero(nullptr, &weapons);
    hero->UpdateAIStrategy(0); // as an opponent it plays by its own plans
    return hero;
}

std::array<Ptr<HeroInfo>, 4> Raise(const std::vector<Skirmish::Hero>& wanted) {
    std::array<Ptr<HeroInfo>, 4> team;
    for (size_t slot = 0; slot < wanted.size(); ++slot) team.at(slot) = Raise(wanted[slot]);
    return team;
}

// Sets the session up as the screens before a battle do.
void FillSession(const Skirmish::Plan& plan) {
    Tol& tol = Tol::inst();
    DataCache& session = *tol.dataCache;
    session.missionID = plan.mission;
    session.chaosId = plan.chaosId;
    session.m_myTeam = Raise(plan.team);
    session.m_enemyTeam = Raise(plan.enemies);
    auto idAt = [&](size_t slot) { return session.m_myTeam[slot] ? session.m_myTeam[slot]->Id : 0; };
    session.m_protoTeam =
        engine::New<ProtoTeam>({.Hero1 = idAt(0), .Hero2 = idAt(1), .Hero3 = idAt(2), .Hero4 = idAt(3)});

    auto trials = engine::New<StartTestData>();
    auto trial = std::ranges::find(trials->m_missionIds, plan.mission);
    tol.testIndex = int(trial - trials->m_missionIds.begin());
    tol.m_StartTestData = trial == trials->m_missionIds.end() ? nullptr : trials;

    // Outside the trials the player has seen everything, so that no button is locked.
    auto& cleared = DataCenter::Instance()->sectionSnapshot;
    cleared.clear();
    if (!tol.m_StartTestData)
        for (auto& [id, _] : *tol.GetExcelDic<MissionData>()) cleared[id] = 1;
    // Nobody is there to be guided, so every group of the guide is done.
    if (auto steps = tol.dataManager.TryGetAll<GuidenoviceData>())
        for (auto& [_, step] : *steps) DataCenter::Instance()->GuideNoviceCache[step->group] = 1;
}
} // namespace

std::vector<Skirmish::Hero> Skirmish::FirstHeroes(int level) {
    std::vector<Hero> team;
    for (auto& [id, _] : DataCenter::Instance()->Heros)
        if (team.size() < 4) team.push_back({.id = id, .level = level, .weaponLevel = level});
    return team;
}

Skirmish::Skirmish(std::function<void(float)> step) : step_(std::move(step)) {
    Enter(this);
    EntryPoint::DefineScenes();
    auto started = std::make_shared<bool>(false);
    Tol::inst().Init([started] { *started = true; });
    Settle([&] { return *started; });
    DataCenter::Instance()->InitDataCenter();
    DataCenter::Instance()->User = engine::New<UserInfo>(); // speed and auto play are saved for this player
    DataCenter::Instance()->User->Level = 99;
    for (const char* screen : {"waitPanel", "UIFeedBackPanel", "TipsTextPanel"}) GUIScreenManager::ShowScreen(screen);
    Settle([] { return !GUIScreenManager::isLoadingScreen(); });
    Listen(true);
}

Skirmish::~Skirmish() {
    Listen(false);
    Enter(nullptr);
}

void Skirmish::Listen(bool listens) {
    using Listener = Tol::NotifyDelegate;
    const std::pair<const char*, Listener> listeners[] = {
        {NotifyConst::TURN_ROUND, Listener::Of<&Skirmish::OnTurnBanner>(this)},
        {NotifyConst::ROUND_START, Listener::Of<&Skirmish::OnTurn>(this)},
        {NotifyConst::BattleEndNext, Listener::Of<&Skirmish::OnWaveEnd>(this)}};
    for (auto& [key, listener] : listeners) {
        if (listens)
            Tol::inst().AddNotifyListener(key, listener);
        else
            Tol::inst().RemoveNotifyListener(key, listener);
    }
    const auto onLog = Action<std::string, std::string, int>::Of<&Skirmish::OnLog>(this);
    if (listens)
        engine::Game::LogWritten().Add(onLog);
    else
        engine::Game::LogWritten().Remove(onLog);
}

void Skirmish::Settle(const std::function<bool()>& done) {
    for (int frame = 0; frame == 0 || !done(); ++frame) {
        if (frame == 100'000)
            throw std::runtime_error("the game waits for " + engine::Join(engine::Game::Waiting(), ", "));
        step_(plan_.frame);
    }
}

// ---- a battle

Skirmish::Outcome Skirmish::Play(const Plan& plan) {
    Begin(plan);
    return Finish();
}

void Skirmish::Begin(const Plan& plan) {
    plan_ = plan;
    outcome_ = {};
    sidesSet_ = stuck_ = false;
    lastProgress_ = 0;
    journal_.reset();
    if (plan.watched) journal_ = std::make_unique<BattleJournal>();
    randomPlayer_ = std::make_unique<RandomPlayer>(plan.seed);

    FillSession(plan);
    Tol::inst().m_battleConfigExtra().Setm_speedIndex(plan.speedIndex);
    Tol::inst().m_battleConfigExtra().Setm_auto(plan.players[0] == Computer);
    engine::ruleRandom.Seed(plan.seed);
    engine::effectRandom.Seed(plan.effectSeed);
    auto opened = [](Ref<GUIScreen> hud) {
        if (!hud) return engine::Scene::Load(Tol::BattleSence);
        hud->Opening = [](Ref<GUIScreen>) { engine::Scene::Load(Tol::BattleSence); };
    };
    GUIScreenManager::ShowScreen("battlePanel", opened, nullptr, true);
}

bool Skirmish::Until(const std::function<bool()>& test) {
    while (!test()) {
        if (IsOver() || stuck_) return false;
        step_(plan_.frame);
        outcome_.seconds += plan_.frame;
        if (outcome_.seconds - lastProgress_ > Patience) TellStandstill();
    }
    return true;
}

bool Skirmish::WaitsForHand() const {
    const BattleCache& state = BattleCache::Inst();
    return Tol::inst().battleManager && sidesSet_ && plan_.players[size_t(state.actGroup())] == Hand &&
           !state.isActing() && !state.IsSkillTime && !state.m_checkBattleEndResult &&
           !Tol::inst().isAIEnable(state.actGroup());
}

bool Skirmish::UntilTurn() {
    lastProgress_ = outcome_.seconds;
    return Until([&] { return WaitsForHand(); });
}

void Skirmish::EndTurn() { Tol::inst().Notify(NotifyConst::ROUND_CLEAR); }

Skirmish::Outcome Skirmish::Finish() {
    while (UntilTurn()) EndTurn();
    const int due = outcome_.sentHome || Tol::inst().m_StartTestData ? 0 : 1;
    if (IsOver() && outcome_.resultsSent != due)
        outcome_.faults.push_back(Format("it has sent {0} results in place of {1}", outcome_.resultsSent, due));
    if (IsOver() && journal_ && outcome_.result) journal_->NoteResult(*outcome_.result);
    Leave();
    return outcome_;
}

void Skirmish::Leave() {
    SoFar();
    journal_.reset();
    GUIScreenManager::CloseAllScreen();
    engine::Scene::Load(Tol::UISence);
    Settle([] { return battle.ObjectCount() == 0 && !GUIScreenManager::isLoadingScreen(); });
}

const Skirmish::Outcome& Skirmish::SoFar() {
    if (journal_) {
        outcome_.log = journal_->lines;
        outcome_.happened = journal_->happened;
    }
    return outcome_;
}

BattleManager& Skirmish::Director() const { return *Tol::inst().battleManager; }

std::string Skirmish::Leftovers() {
    size_t objects = battle.ObjectCount(), listeners = 0;
    engine::SceneBook::Inst().ForAll([&](Component&) { ++objects; });
    for (auto& [_, event] : Tol::inst().notifyDic) listeners += event.execute.Count();
    for (auto& [_, event] : Tol::inst().netDic) listeners += event.execute.Count();
    return Format("{0} objects, {1} listeners, {2} routines", objects, listeners, engine::Game::Waiting().size());
}

void Skirmish::TellStandstill() {
    stuck_ = true;
    std::string where = "before the director came";
    if (auto director = Tol::inst().battleManager)
        where = Format("in the half-round {0} of wave {1}, after the step \"{2}\"", director->m_halfRound(),
                       director->m_wave(), director->m_skillPlayEndName);
    if (journal_ && !journal_->lines.empty()) where += " and \"" + journal_->lines.back() + "\"";
    outcome_.faults.push_back("it stands still " + where + "; waiting: " + engine::Join(engine::Game::Waiting(), ", "));
}

// ---- what the battle tells

void Skirmish::OnTurnBanner(const Value::List&) {
    lastProgress_ = outcome_.seconds;
    if (std::exchange(sidesSet_, true)) return;
    for (int side : {0, 1}) // even where the HUD offers no choice
        Director().AIManager().SetAIEnable(side, plan_.players[size_t(side)] == Computer);
}

void Skirmish::OnTurn(const Value::List& args) {
    if (journal_) {
        journal_->NoteTurn();
        for (auto& fault : BrokenInvariants(Director()))
            outcome_.faults.push_back(Format("half-round {0}: {1}", Director().m_halfRound(), fault));
    }
    const int side = args.at(0).To<int>();
    if (plan_.players[size_t(side)] == Random) Director().StartRoutine(randomPlayer_->PlayTurn(side));
}

void Skirmish::OnWaveEnd(const Value::List& args) {
    lastProgress_ = outcome_.seconds;
    outcome_.won = args.at(0).To<int>() == 0;
    outcome_.gaveUp = randomPlayer_->gaveUp;
    outcome_.byRoundLimit = !outcome_.won && Director().Round() > Director().m_tollgate->round;
}

void Skirmish::OnLog(std::string text, std::string stack, int level) {
    if (level >= int(engine::LogLevel::Error)) outcome_.faults.push_back(engine::Trim(text + " " + stack));
}

bool Skirmish::CloseBattle(const Ptr<ProtoBattleResult>& result) {
    ++outcome_.resultsSent;
    outcome_.result = result;
    const auto record = engine::New<OpInfo>({.OpCode = OperationCode::CloseBattle, .BattleReslut = result});
    const auto request = std::make_shared<Tolvan::W5::Net::Request>(Commands::CmdNOP, record);
    request->SetResponse(Commands::CmdNOP, record);
    Director().Invoke([request] { Tol::inst().DataProccessCallBack(request); }, 0);
    return true;
}
