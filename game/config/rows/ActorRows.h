// Heroes and monsters: their values, looks and levels.
#pragma once
#include "game/config/BaseData.h"

// Values that grow are "base|growth": base + growth * (level - 1).
struct ActorData : Row<DataEnum::Actor> {
    enum Location { Bystander = 4, Monitor = 6, Scenery = 7 }; // don't count for a victory; nobody sees a monitor

    int location = 0;    // 0 a playable hero; 2 and 3 bosses; or one of the above; else a monster
    int race = 0;        // 1 human, 2 machine, 3 biochemistry
    std::string initial; // "star*level" of a new hero
    int group = 0;
    int effectLevel = 0; // skill effects of a lower level fail on it
    int threat = 0;
    std::string initiative;         // three plans of the computer player
    std::string skillId1, skillId2; // the unique skill; the passive ones
    std::string skillRelease;       // chains of unique skills in place of skillId1
    int Isplug = 0;                 // 1: its parts break, and helping effects mark it with another sign
    std::string plug;               // its parts
    int actionTimes = 0;            // per round
    std::string weaponId;           // "weapon*level*skill level"; a hero needs all three
    int actorShowId = 0;
    int initialPower = 0;                         // charge of the unique skill
    int repel = 0, collision = 0, takeEffect = 0; // 1: always has dignity, titan step, planes
    std::string atk, hp, def, magicDef, hpPct, atkPct, defPct, magicDefPct;
    std::string critchance, critcoefficient, critdef, cd, shield, hurtmin, hurtplus, hurtdef;
    std::string phurtplus, phurtdef, mhurtplus, mhurtdef;
    std::string humanplus, biochemistryplus, machineplus, humandef, biochemistrydef, machinedef;
    std::string helpplus, bearhelpplus, skillplus, normalskillplus, zxcplus1, normalskilldef, zxcdef1;
    std::string moveRange; // cells relative to the unit when it faces right: "1*0|2*0"; "0" is the whole board
    std::string passiveRange, passiveIcon;
    int avatarId = 0, describe2Id = 0;
    std::string versionOpen; // editions: "0|7"
    int sdkEventId = 0;      // reported when the hero is drawn

    bool IsHero() const { return location == 0; }
    bool IsBoss() const { return location == 2 || location == 3; }
};

// What a hero gains by breaking through to a level.
struct ActorbreachData : Row<DataEnum::Actorbreach> {
    std::string name;
    int actorId = 0;
    int breachLevel = 0;
    int showLevel = 0; // the star rank
    int maxLevel = 0;  // of the hero from here on
    float hp = 0, atk = 0, def = 0, magicDef = 0, hurtplus = 0, hurtdef = 0;
    int talentPoint = 0;
    int stigmataNum = 0; // how many marks the hero can wear
    std::string cost;    // what the next breakthrough costs
};

// Model, animations, voices and profile. An empty animation stands for the default one.
struct ActorshowData : Row<DataEnum::Actorshow> {
    std::string roleBefore; // the model's asset begins with it
    int stateIds = 0;       // whose model it takes when another unit changes it: 0 its own, 1 its first, 2 that unit's
    int resources = 0;      // number of a monster's model
    int fashionID = 0;      // a hero's first outfit
    std::string bone;
    std::string hurtAni, changeAni, startAni, idle1Ani, idle2Ani, readyAni, loseAni, loseidleAni, blockAni, weakAni;
    std::string deadAni, runAni, downAni, winAni, winIdleAni, dressupAni;
    std::string formRange; // cells that its body covers
    std::string partDestroy1, partDestroy2, partDestroy3, partDestroy12, partDestroy23, partDestroy13;
    float modelSize = 0, battleModelSize = 0, setModelSize = 0; // on hero screens, in battle, when lining up
    std::string position;                                       // of the portrait: "x*y"
    int age = 0, gender = 0;
    int birthday = 0, character = 0, like = 0, hate = 0, taste = 0, cv = 0, characterBackground = 0; // words
    int aoyiAudio = 0, breakAudio = 0;
    std::string clickAudio, interfaceClickAudio; // one of these sounds
};

// One player level; in order of the levels from 1.
struct LeveleffectData : Row<DataEnum::Leveleffect> {
    int level = 0;
    int maxSpirit = 0, upgradeSpirit = 0; // energy at most, and gained with the next level
    int openWordId = 0, nextWordId = 0;   // what opens now, and next
};

// One breakable part of a boss.
struct BosspartData : Row<DataEnum::Bosspart> {
    std::string part; // cells it covers
    int partSort = 0;
    std::string preCondition;
    std::string pos;      // of its mark: "x*y"
    int breakpart = 0;    // 1 to 3
    float breakVaule = 0; // its share of the boss's health
    std::string effBone;
    std::string breakSkin, breakProcessAni;
    int breakEffId = 0, breakSign = 0;
    std::string itemPackageId;
};

struct SimulationplayerData : Row<DataEnum::Simulationplayer> {
    int headIconId = 0, level = 0, matchingLevel = 0;
    std::string actorId1, equipmentId1, stigmataId1, actorId2, equipmentId2, stigmataId2;
    std::string actorId3, equipmentId3, stigmataId3, actorId4, equipmentId4, stigmataId4;
};
