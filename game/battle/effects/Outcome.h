// What hits and the ticks of buffs share once their value is known: shields, kills, and what the player sees of it.
#pragma once
#include "game/Common.h"

class EffInfo;
class RoleNews;
enum class VALUETYPE : int;
struct SkillbuffData;

// The part of the damage (below 0) that the unit's shield absorbs. It is taken off the shield.
int TakeFromShield(RoleNews& unit, int damage);
// Records who killed a unit that has just lost its last hit point.
void CreditKill(RoleNews& unit, RoleNews* killer, int skillSource, engine::Object* raider, int raiderExcelId);

// Shows a number or a word over a unit; nothing is added to it later. Does nothing for a unit without a view.
void ShowOver(RoleNews& unit, VALUETYPE kind, int effectType, int value = 0, const SkillbuffData* buff = nullptr);
// Plays a row of Eff on a unit's view. Returns null if it has none.
EffInfo* PlayEffOn(RoleNews& unit, int effID, Value target, Value raider, const std::string& bone = "");
