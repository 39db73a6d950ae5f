// One part of a boss's body: the cells that it covers, where it is hit, and what it still takes to break it. Cells and
// hit positions are offsets from the owner's anchor cell and turn with the owner.
#pragma once
#include "game/Common.h"

class RoleNews;
struct BosspartData;

class PartNews : public engine::Object {
public:
    PartNews(RoleNews* news, int partID, int hpMax); // throws if its row is missing or unreadable

    void PerLoad(); // the two pictures of its gauge

    const OrderedSet<Vector2>& partPositions() const;
    Vector2 hitPos() const;
    bool isPart(Vector2 offset) const;
    bool m_isBreaked() const;
    bool AttackPart(int breakType, int breakValue, Vector2 offset); // damage is negative; false if it took none

    int m_maxBreakValue = 0;
    RoleNews* m_news;
    Ptr<BosspartData> m_bossPart;
    int m_breakValue = 0; // what is left of the gauge
    OrderedSet<Vector2> m_partPos_toRight, m_partPos_toLeft;
    Vector2 m_right_pos, m_left_pos;
    bool isFirstPlayBoom = false; // it broke and the view has not shown that yet

private:
    void Init(int partID, int hpMax);
};
