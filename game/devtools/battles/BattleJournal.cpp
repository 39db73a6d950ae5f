#include "game/devtools/battles/BattleJournal.h"

#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/director/WaveLayout.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/devtools/battles/Happenings.h"
#include "game/net/wire/BattleRecords.h"

#include <algorithm>

using namespace happening;
using Args = const Value::List&;

namespace {
BattleManager& Director() { return *Tol::inst().battleManager; }
RoleNews& Unit(const Value& value) { return *value.To<Ref<RoleNews>>(); }
std::string Cell(Vector2 place) { return Format("{0},{1}", place.x, place.y); }

std::string Source(const BaseSkillEff& effect) {
    if (effect.m_raiderRole) return BattleJournal::Name(*effect.m_raiderRole);
    if (effect.m_raiderProp) return "the prop at " + Cell(effect.m_raiderPlace);
    return effect.m_raiderTerrain ? "the ground at " + Cell(effect.m_raiderPlace) : "the battle";
}

// Whether terrain lies between the user and a cell of its range that the shot doesn't reach.
bool IsStoppedByTerrain(const BaseSkillEff& effect) {
    if (!effect.m_raiderRole) return false;
    const float from = effect.m_raiderRole->m_place.x;
    for (auto& [place, reached] : effect.rangeState)
        for (float x = std::min(from, place.x) + 1; !reached && x < std::max(from, place.x); ++x)
            if (auto ground = Director().GetTerrain({x, place.y})->m_terrainData(); ground && ground->shoot)
                return true;
    return false;
}

const char* WayOf(const TerrainData& ground) {
    if (ground.type == 0) return TerrainOnEntry;
    return ground.trigger == 0 ? TerrainUnder : ground.trigger == 1 ? TerrainEmpty : TerrainAlways;
}
} // namespace

BattleJournal::BattleJournal() {
    WatchUnits();
    WatchEffects();
    WatchBoard();
    WatchWaves();
}

BattleJournal::~BattleJournal() {
    for (const char* method : watched_) engine::hook::Restore(method);
}

void BattleJournal::Watch(const char* method, std::function<void(Args)> before) {
    if (!engine::hook::Exists(method)) engine::LogError("the journal can't watch {0}: it has no hook", method);
    watched_.push_back(method);
    engine::hook::Replace(method, [before = std::move(before)](const std::shared_ptr<engine::hook::Call>& call) {
        before(call->args);
        call->ownBody = true;
        return Value();
    });
}

// Writes nothing after the battle is decided, because what happens then depends on how soon the scene is left.
void BattleJournal::Write(std::string line) {
    if (!BattleCache::Inst().IsBattleEnd) lines.push_back(std::move(line));
}

std::string BattleJournal::Name(const RoleNews& unit) { return Format("{0}:{1}", unit.newsID(), unit.FirstActorID()); }

void BattleJournal::WatchUnits() {
    Watch("RoleNews::HPChange", [this](Args args) {
        const int value = args[1].To<int>();
        if (args[2].To<bool>())
            Write(Format("    {0} {1} {2}", Name(Unit(args[0])), value < 0 ? "loses" : "regains", std::abs(value)));
    });
    Watch("RoleNews::ShieldChange", [this](Args args) {
        if (const int value = args[1].To<int>()) Write(Format("    {0} shield {1}", Name(Unit(args[0])), value));
    });
    Watch("RoleNews::AcceptBuff", [this](Args args) {
        Write(Format("    {0} buff {1} x{2}", Name(Unit(args[0])), args[1].To<int>(), args[2].To<int>()));
    });
    Watch("BattleStatistics::SkillEffAccept", [this](Args args) {
        const int type = args[2].To<BaseBuff*>()->m_skillBuff->type;
        happened.insert(Buff(type));
        if (type >= int(PROPERTY::HP) && type <= int(PROPERTY::SHIELD)) happened.insert(PropertyBuff);
    });
    Watch("RoleNews::SkillEffFight", [this](Args args) {
        for (auto& [_, buff] : Unit(args[0]).dic_buffEffect)
            if ((args[1].To<bool>() ? buff->m_skillBuff->parameterE : buff->m_skillBuff->parameterF) < 0)
                happened.insert(StacksWearOff);
    });
    Watch("RoleNews::PlaceTo",
          [this](Args args) { Write(Format("  {0} to {1}", Name(Unit(args[0])), Cell(args[1].To<Vector2>()))); });
    Watch("BattleStatistics::BossBreak", [this](Args args) {
        Write(Format("    the part {0} breaks", args[1].To<int>()));
        happened.insert(BrokenPart);
    });
    Watch("BattleManager::RoleGoToDead", [this](Args args) {
        auto live = Director().roleDic.find(args[1].To<int>());
        if (live != Director().roleDic.end()) Write(Format("    {0} is worn out", Name(*live->second)));
    });
}

void BattleJournal::WatchEffects() {
    Watch("BattleManager::PlaySkillShowGoon", [this](Args args) {
        const BaseSkillEff& effect = *args[1].To<SkillEffPlay*>()->m_seInfo;
        const int trigger = effect.m_skillEff()->trigger;
        Write(Format("  {0} plays {1}{2}", Source(effect), effect.m_skillEffID,
                     trigger > 0 ? Format(" at {0}", TRIGGER(trigger)) : ""));
        if (effect.m_skillShow()->speedId > 0 && effect.m_skillShow()->specialEff > 0) happened.insert(CloseUp);
        if (IsStoppedByTerrain(effect)) happened.insert(TerrainStopsShot);
    });
    Watch("BaseSkillEff::ExecuteAll", [this](Args args) {
        auto& effect = *args[0].To<BaseSkillEff*>();
        // A plain attack acts at the hits of its show and at its special event; all others at that event only.
        const int event = args[1].To<int>();
        const bool acts = event == SkillShowEvent::Special || (event == SkillShowEvent::Hit && effect.m_skillAttak);
        if (acts && !effect.m_targetList.empty()) NoteEffect(effect);
    });
    Watch("BaseSkillEff::ExecuteResult", [this](Args args) {
        if (auto& attack = args[0].To<BaseSkillEff*>()->m_skillAttak) happened.insert(Attack(attack->type));
    });
}

void BattleJournal::NoteEffect(BaseSkillEff& effect) {
    const SkilleffData& row = *effect.m_skillEff();
    auto note = [&](bool occurs, const char* what) {
        if (occurs) happened.insert(what);
    };
    happened.insert(Effect(row.type));
    if (row.trigger > 0) happened.insert(Trigger(row.trigger));
    const SkillEffPlay* play = Director().m_currentPlay;
    note(!row.backRange.empty() && play && play->m_seInfo == &effect && play->m_playNum > 0, BackRange);
    note(effect.extractType == 1, RandomTarget);
    note(!effect.m_compareGroups.empty(), HealthCondition);
    note(row.probability > 0 && row.probability < 1, Chance);
    note(effect.m_raiderRole && effect.m_raiderRole == Director().m_sceneMonitor, Monitor);
    note(!effect.m_raider, BattleBuff);
    if (effect.m_raiderProp)
        happened.insert(effect.m_raiderProp->m_propData()->actionType ? PropByTime : PropByStanding);
    if (auto ground = effect.m_raiderTerrain ? effect.m_raiderTerrain->m_terrainData() : nullptr)
        happened.insert(WayOf(*ground));
}

void BattleJournal::WatchBoard() {
    Watch("BattleManager::CreatProp", [this](Args args) {
        if (args[2].To<Vector2>() == Vector2{-1, -1}) happened.insert(PropAnywhere);
    });
    Watch("PropNews::CreateProp", [this](Args args) {
        const PropNews& prop = *args[0].To<PropNews*>();
        Write(Format("    the prop {0} comes at {1}", prop.CurrentID(), Cell(prop.m_place())));
    });
    Watch("TerrainNews::UpdateTerrain", [this](Args args) {
        const TerrainNews& cell = *args[0].To<TerrainNews*>();
        const bool stays = cell.m_terrainData() && cell.m_terrainData()->change == 0;
        Write(Format("    the ground at {0} {1}", Cell(cell.m_place()), stays ? "stays" : "changes"));
        if (stays) happened.insert(TerrainStays);
    });
}

void BattleJournal::WatchWaves() {
    Watch("BattleManager::InitTollgate", [this](Args) {
        Write(Format("wave {0}: {1}", Director().m_wave(), Director().m_tollgateId));
        if (Director().m_tollgate->terrianType == 2) happened.insert(Intrusion);
    });
    Watch("BattleManager::BattleEndCheck", [this](Args) {
        foesAtCheck_ = int(Director().GetGroupRoleNews(RoleNews::EnemySide).size());
        teamAtCheck_ = int(Director().GetGroupRoleNews(RoleNews::PlayerSide).size());
    });
    Watch("BattleManager::BattleEnd", [this](Args args) {
        const BattleCache& state = BattleCache::Inst();
        if (state.IsBattleEnd) return;
        const TollgateData& wave = *Director().m_tollgate;
        const bool won = args[1].To<int>() == RoleNews::PlayerSide, timeUp = state.Round() > wave.round;
        const bool givenUp = !state.m_checkBattleEndResult;
        Write(won ? "won" : givenUp ? "given up" : "lost");
        // If no foe was left, the plain rule has won the wave, even if the wave names certain foes or a number of
        // kills.
        const int type = WaveCondition(won ? wave.victoryCondition : wave.fail).type;
        if (won && timeUp && foesAtCheck_ > 0)
            happened.insert(HeldOut);
        else if (won && (type <= WaveCondition::WipeOut || foesAtCheck_ > 0))
            happened.insert(WonBy(type));
        else if (!won && !givenUp && !timeUp && type == WaveCondition::Actors && teamAtCheck_ > 0)
            happened.insert(LostByActors);
    });
}

void BattleJournal::NoteTurn() {
    std::string line = Format("half-round {0}:", Director().m_halfRound());
    for (auto& [_, unit] : Director().roleDic) {
        line += Format("  {0} {1}{2} {3}", unit->newsID(), Cell(unit->m_place), unit->currentToRight() ? ">" : "<",
                       unit->Hp());
        happened.insert(Location(unit->actor->location));
        if (unit->group() == RoleNews::NeutralSide) happened.insert(Neutral);
        if (unit->isBoss()) happened.insert(Boss(Director().m_mission()->id));
        TerrainNews* cell = Director().GetTerrain(unit->m_place);
        if (auto ground = cell ? cell->m_terrainData() : nullptr) {
            if (ground->stay) happened.insert(TerrainForFliers);
            if (ground->isStop && !ground->stay) happened.insert(TerrainEndsWalk);
        }
    }
    Write(std::move(line));
}

void BattleJournal::NoteResult(const Tolvan::W5::Common::ProtoBattleResult& result) {
    std::string line = Format("result: {0} rounds, stars", result.RoundCount);
    for (int id : result.ChallengeIdList) {
        line += Format(" {0}", id);
        happened.insert(Star(Director().m_mission()->id, id));
        happened.insert(Challenge(Tol::inst().GetExcelData<ChallengeData>(id)->type));
    }
    lines.push_back(std::move(line));
}
