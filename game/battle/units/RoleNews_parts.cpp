// The parts of a boss's body.
#include "game/battle/units/RoleNews.h"

#include "engine/base/Sort.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/units/PartNews.h"
#include "game/config/rows/ActorRows.h"

bool RoleNews::isHavePart() const {
    HOOK_RETURN(this);
    return !m_partIDs.empty() && actor->Isplug != 0;
}

bool RoleNews::HaveBreakPart() const {
    HOOK_RETURN(this);
    return actor->Isplug == 1 && !actor->plug.empty();
}

std::vector<PartNews*> RoleNews::GetPartNewsALL() const {
    HOOK_RETURN(this);
    std::vector<PartNews*> parts;
    if (isHavePart())
        for (int id : m_partIDs) parts.push_back(m_partDic.at(id));
    return parts;
}

PartNews* RoleNews::PartAt(Vector2 offset) const {
    for (PartNews* part : GetPartNewsALL())
        if (part->isPart(offset)) return part;
    return nullptr;
}

PartNews* RoleNews::GetPartNewsByPlace(Vector2 _place) const {
    HOOK_RETURN(this, _place);
    return PartAt(_place - m_place);
}

bool RoleNews::GetPartNewsCurrent(int _partID, PartNews*& _part) const {
    HOOK_RETURN(this, _partID, engine::hook::Out(_part));
    _part = std::ranges::count(m_partIDs, _partID) ? m_partDic.at(_partID) : nullptr;
    return _part != nullptr;
}

bool RoleNews::AttackPlace(Vector2 _place, Vector2& _hitPos) const {
    HOOK_RETURN(this, _place, engine::hook::Out(_hitPos));
    const TerrainNews* cell = BattleCache::Inst().GetTerrainNews(_place);
    const PartNews* part = cell && cell->m_roleNews == this ? GetPartNewsByPlace(_place) : nullptr;
    _hitPos = part ? part->hitPos() : Vector2::Zero;
    return part != nullptr;
}

bool RoleNews::AttackPlaceOrder(const OrderedSet<Vector2>& _sets, Vector2& _hitPos) const {
    HOOK_RETURN(this, _sets, engine::hook::Out(_hitPos));
    _hitPos = Vector2::Zero;
    if (!isHavePart()) return false;
    std::vector<PartNews*> parts;
    for (auto& [id, part] : m_partDic)
        if (std::ranges::count(m_partIDs, id)) parts.push_back(part);
    engine::SortBy(parts, [](PartNews* part) { return part->m_bossPart->partSort; });
    for (PartNews* part : parts)
        if (std::ranges::any_of(_sets, [&](Vector2 cell) { return part->isPart(cell - m_place); })) {
            _hitPos = part->hitPos();
            return true;
        }
    return false;
}

std::string RoleNews::AttackPart(int _breakType, int _breakValue, Vector2 _offset) {
    HOOK_RETURN(this, _breakType, _breakValue, _offset);
    PartNews* part = _breakValue < 0 ? PartAt(_offset) : nullptr;
    if (!part) return "";
    if (HaveBreakPart()) part->AttackPart(_breakType, _breakValue, _offset);
    return part->m_bossPart->effBone;
}

void RoleNews::FinalBreakPart(OrderedMap<int, int>& _breakNumDic) const {
    HOOK(this, _breakNumDic);
    for (auto& [id, part] : m_partDic)
        if (part->m_isBreaked()) ++_breakNumDic[id];
}
