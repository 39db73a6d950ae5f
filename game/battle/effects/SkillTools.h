// Small rules that units, props and effects share: lists of effects, the line of fire, where a boss is hit.
#pragma once
#include "game/Common.h"

class BaseSkillEff;
class RoleNews;
class SkillEffPlay;

class SkillTools {
public:
    static SkillTools& inst();

    std::vector<int> SeffStrToList(const std::string& _seIdsStr) const; // "101|102"; throws if an entry isn't an id
    std::vector<int> EffectIds(const std::string& text) const; // "101|102"; anything else is logged and gives no ids
    // New effects of these ids with this source; those that can't be made are logged and left out.
    std::vector<BaseSkillEff*> GetSkillEffs(engine::Object* _raider, const std::vector<int>& _seIds) const;
    SkillEffPlay* GetSkillEffPlay(engine::Object* _raider, const std::vector<int>& _seIds) const;

    // Whether a shot gets from one cell to the other, along the target's row. A side of -1 is stopped by no unit.
    bool CheckPlace(int _raiderGroup, Vector2 _place, Vector2 _targetPlace, int _speciality1) const;
    bool CheckStop(int _raiderGroup, Vector2 _targetPlace, int _speciality1) const; // a shot ends at this cell

    // Where an effect that covers these cells strikes a unit of several parts, as offsets from the unit.
    OrderedSet<Vector2> GetTargetHurtPlace(RoleNews* _targetNews, const OrderedSet<Vector2>& _targetPlaceList,
                                           const BaseSkillEff* _skilleff) const;
};
