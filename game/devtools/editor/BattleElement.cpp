#include "game/devtools/editor/BattleElement.h"

#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/facade/Tol.h"

using enum ELEMENTTYPE;

BattleElement::BattleElement(ELEMENTTYPE _eType, int _id, Vector2 _place, float _triggerRound) {
    InitData(_eType, _id, _place, _triggerRound);
}

void BattleElement::InitData(ELEMENTTYPE _eType, int _id, Vector2 _place, float _triggerRound) {
    m_eType = _eType;
    m_id = _id;
    m_place = _place;
    m_triggerRound = _triggerRound;
    ResfreshExcelData();
}

void BattleElement::ResfreshExcelData() {
    const int id = std::max(m_id, 0);
    if (m_eType == TERRAIN) m_terrain = Tol::inst().GetExcelData<TerrainData>(id);
    if (m_eType == ENEMY) m_actor = Tol::inst().GetExcelData<ActorData>(id);
    if (m_eType == PROP) m_prop = Tol::inst().GetExcelData<PropData>(id);
}

Ptr<BattleElement> BattleElement::Clone() const {
    return std::make_shared<BattleElement>(m_eType, m_id, m_place, m_triggerRound);
}

static const BaseData* RowOf(const BattleElement& element) {
    if (element.m_eType == TERRAIN) return element.m_terrain.get();
    if (element.m_eType == ENEMY) return element.m_actor.get();
    return element.m_prop.get();
}

bool BattleElement::HasRow() const { return RowOf(*this); }
std::string BattleElement::m_Name() const { return HasRow() ? RowOf(*this)->NameByWord() : "名称错误"; }

bool BattleElement::operator==(const BattleElement& other) const {
    return m_eType == other.m_eType && m_id == other.m_id && m_triggerRound == other.m_triggerRound &&
           m_place == other.m_place;
}
