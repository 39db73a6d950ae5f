// One thing that the editor has placed on a cell: its terrain, an enemy, or a prop that comes at its time.
#pragma once
#include "game/Common.h"

struct ActorData;
struct PropData;
struct TerrainData;

ENUMERATION(ELEMENTTYPE, int, TERRAIN, ENEMY, PROP);

struct BattleElement {
    static constexpr Vector2 RandomCell{-1, -1}; // a prop there comes on any free cell

    BattleElement(ELEMENTTYPE _eType, int _id, Vector2 _place, float _triggerRound);
    void InitData(ELEMENTTYPE _eType, int _id, Vector2 _place, float _triggerRound);
    void ResfreshExcelData(); // looks its row up again
    Ptr<BattleElement> Clone() const;

    bool HasRow() const;
    std::string m_Name() const;
    bool operator==(const BattleElement& other) const;

    ELEMENTTYPE m_eType;
    int m_id; // 0 on a cell without terrain
    Vector2 m_place;
    float m_triggerRound; // of a prop
    Ptr<TerrainData> m_terrain;
    Ptr<ActorData> m_actor;
    Ptr<PropData> m_prop;
};
