// The kinds of skill effects, of attacks and of buffs: what the `type` of their rows says.
#pragma once
#include "engine/base/Enumeration.h"

// States: FLY passes over ground, HIDE can't be aimed at, DIGNITY can't be pushed aside, TITANSTEP pushes others aside,
// PLANES is touched by neither ground nor props. IMPRISON can't move, DISARM has no normal attack, SEAL no unique
// skill, PALSY nothing at all. IMMUNE takes no buffs, GOD no damage, BLEED no healing.
ENUMERATION(EFFECT, int, NONE = 0, FLY = 7, HIDE = 8, DIGNITY = 9, TITANSTEP = 10, PLANES = 11, WIDEAREA = 12,
            EXIST = 13, STRONG = 15, PHYSICALDAMAGE = 1001, MAGICDAMAGE = 1002, TRUEDAMAGE = 1005, DOT = 1006,
            FORCEHURT = 1007, HELPONE = 1008, HELPBIG = 1009, HOT = 1010, SHIELD = 1011, MOVE1 = 1013, MOVEJUMP = 1015,
            KONCKBACK = 1016, ASSAULT = 1018, MOVE2 = 1024, IMPRISON = 2000, DISARM = 2001, SEAL = 2002, CHAOS = 2003,
            PALSY = 2004, DODGE = 2005, REVIVE = 2006, IMMUNE = 2007, GOD = 2009, BLEED = 2012, SLOWDOWN = 2013,
            SHAPESHIFT = 4000, SHAPESHIFT_1 = 4001, ADDSKILLEFF = 4002, REPLACEUNIQUE = 4003, TOW = 4005,
            DEATHCURSE = 4006, CDBUFF = 4008, MAGICEYE = 4009, HITFLY = 4010, CALL = 9000, TERRAINCHANGE = 9001,
            PROPFIND = 9002, WEATHER = 9004);

// The one kind of skill effect that is neither an attack's nor a buff's: it holds attacks with their buffs.
constexpr int AttackWithBuffs = 4004;
