#include "game/battle/effects/SkillTools.h"

#include "engine/script/HookKept.h"
#include "game/battle/Battle.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/TextList.h"
#include "game/config/rows/MissionRows.h"

// What stops a shot, by the `speciality1` of its row.
enum { StoppedByAll = 0, StoppedByTerrain = 1, NeverStopped = 2, StoppedByUnits = 3 };

SkillTools& SkillTools::inst() {
    HOOK_RETURN_KEPT(SkillTools);
    static SkillTools tools;
    return tools;
}

std::vector<int> SkillTools::SeffStrToList(const std::string& _seIdsStr) const {
    HOOK_RETURN(this, _seIdsStr);
    return Strict::Numbers(_seIdsStr);
}

std::vector<int> SkillTools::EffectIds(const std::string& text) const {
    try {
        return SeffStrToList(text);
    } catch (...) {
        engine::LogException(Format("the skill effects \"{0}\"", text));
        return {};
    }
}

std::vector<BaseSkillEff*> SkillTools::GetSkillEffs(engine::Object* _raider, const std::vector<int>& _seIds) const {
    HOOK_RETURN(this, _raider, _seIds);
    std::vector<BaseSkillEff*> effects;
    for (int id : _seIds)
        if (auto* effect = BattleCache::Inst().NewBaseSkillEff(id, _raider)) effects.push_back(effect);
    return effects;
}

SkillEffPlay* SkillTools::GetSkillEffPlay(engine::Object* _raider, const std::vector<int>& _seIds) const {
    HOOK_RETURN(this, _raider, _seIds);
    return battle.New<SkillEffPlay>(GetSkillEffs(_raider, _seIds));
}

bool SkillTools::CheckPlace(int _raiderGroup, Vector2 _place, Vector2 _targetPlace, int _speciality1) const {
    HOOK_RETURN(this, _raiderGroup, _place, _targetPlace, _speciality1);
    if (_speciality1 == NeverStopped) return true;
    const int from = int(_place.x), to = int(_targetPlace.x), step = to > from ? 1 : -1;
    for (int passed = 1; passed < std::abs(to - from); ++passed)
        if (CheckStop(_raiderGroup, {float(from + passed * step), _targetPlace.y}, _speciality1)) return false;
    return true;
}

bool SkillTools::CheckStop(int _raiderGroup, Vector2 _targetPlace, int _speciality1) const {
    HOOK_RETURN(this, _raiderGroup, _targetPlace, _speciality1);
    if (_speciality1 == NeverStopped) return false;
    const TerrainNews* cell = BattleCache::Inst().GetTerrainNews(_targetPlace);
    if (!cell) return true;
    if (_speciality1 == StoppedByAll || _speciality1 == StoppedByTerrain)
        if (const auto terrain = cell->m_terrainData(); terrain && terrain->shoot == 1) return true;
    const RoleNews* unit = cell->m_roleNews;
    return (_speciality1 == StoppedByAll || _speciality1 == StoppedByUnits) && _raiderGroup >= 0 && unit &&
           unit->isLive() && unit->group() != _raiderGroup;
}

OrderedSet<Vector2> SkillTools::GetTargetHurtPlace(RoleNews* _targetNews, const OrderedSet<Vector2>& _targetPlaceList,
                                                   const BaseSkillEff* _skilleff) const {
    HOOK_RETURN(this, _targetNews, _targetPlaceList, _skilleff);
    OrderedSet<Vector2> struck;
    Vector2 hitPos;
    const bool picksOne = _skilleff->extractType >= 1 && _skilleff->extractType <= 3;
    if (picksOne) {
        if (_targetNews->AttackPlaceOrder(_targetPlaceList, hitPos)) struck.insert(hitPos);
        return struck;
    }
    for (Vector2 place : _targetPlaceList)
        if (_targetNews->AttackPlace(place, hitPos)) struck.insert(hitPos);
    return struck;
}
