// Skills, what they do and how they look.
#pragma once
#include "game/config/BaseData.h"

// One skill at one level. The levels of a weapon skill have consecutive ids: first id + level.
struct SkillData : Row<DataEnum::Skill> {
    int skillId = 0, showEff = 0;
    int level = 0;
    int CD = 0;           // the unique skill is ready at this charge
    int mainSkillEff = 0; // the effect that decides on targets and ranges
    int tendency = 0;     // where the computer player goes to use it; 0 is the default
    int pathfinding = 0;
    std::string skillEff; // all effects: "101|102"
};

// One effect of a skill, a prop or a terrain. Its type is an EFFECT.
struct SkilleffData : Row<DataEnum::Skilleff> {
    int actionType = 0;
    int effectLevel = 0;      // compared with the target's
    std::string source;       // "kind of skill|kind of bonus"
    int trigger = 0;          // a TRIGGER; 0 or less: plays with the skill
    std::string target;       // "rule|position|selection"
    std::string targetType;   // "kind|side|race"
    std::string triggerRound; // "comparison|kind|value"
    std::string hpPer;        // "whose*comparison*share", all must hold
    float probability = 0;
    int triggerSkillType = 0;
    int dodge = 0, didden = 0;                              // 1: can be dodged; finds hidden units
    int effTime = 0;                                        // how often; 0 or less: no limit
    std::string userIds, targetIds, userGroup, targetGroup; // who may use it, and on whom; "" is everybody
    std::string partExist, partLost;
    int criticalLevel = 0, dodgeLevel = 0;
    std::string skilleffPre, skilleffNeg;   // effects used before: one of these, none of those
    std::string buffLevel, targetBuffLevel; // "mode*buff*stacks", all must hold
    int isTarget = 0, failureTips = 0;      // 1: can't be used without a target; says so when it fails
    std::string parameterA, parameterB;     // as the type asks
    int priority = 0, breakType = 0, attribute = 0;
    int speciality1 = 0; // 2: nothing stops it on its way
    int skillShowId = 0, displayStatus = 0;
    std::string frontRange, backRange; // cells in front of and behind the user
    int power = 0;
};

// The factors of one computation of damage, healing or shields.
struct SkillattackData : Row<DataEnum::Skillattack> {
    float parameterA = 0, parameterB = 0, parameterC = 0, parameterD = 0, parameterE = 0, parameterF = 0;
    float parameterG = 0, parameterH = 0, parameterI = 0, parameterJ = 0;
    float parameterL = 0, parameterN = 0, parameterM = 0, parameterO = 0;
    std::string parameterK; // one for each part of a boss
};

// Its type is the property it changes (3000 to 3045), or an EFFECT.
struct SkillbuffData : Row<DataEnum::Skillbuff> {
    int changeIsClear = 0; // 0: gone when the unit changes its body
    int stackedSystem = 0; // 0: counts once per stack
    std::string parameterA;
    float parameterB = 0, parameterC = 0, parameterD = 0;               // D is the duration
    int parameterE = 0, parameterF = 0, parameterG = 0, parameterH = 0; // H is the most stacks
    int priority = 0, buffMarker = 0;
    int hitEffects = 0, sound = 0, longEffId = 0; // shown or heard when it acts; `longEffId` is shown all the time
    std::string buffIcon, time;
};

// The course of an effect's show, in frames, 30 per second.
struct SkillshowData : Row<DataEnum::Skillshow> {
    int specialEff = 0; // the camera's movement
    int speedId = 0, speedRetain = 0;
    std::string passiveSkin, desSkin, fireAni, enterAni;
    int fireEffId = 0, atkEffId = 0, passiveEffid = 0, passiveDestroy = 0;
    int hitEffects = 0, eventEffects = 0, triggerEffects = 0;
    std::string eventGroup, effEventGroup, sound; // "frame*what*parameter|..."
    int totalFrame = 0, ghost = 0;
    std::string skillsound;
    int ActorSound = 0;
};

// A chain of unique skills that a monster uses one after the other.
struct SkillreleaseData : Row<DataEnum::Skillrelease> {
    int releaseWeight = 0;
    std::string skillChain; // "skill*1": announced to the player
};

// One of these effects, drawn by weight, is applied to the units of a battle.
struct SkillrandData : Row<DataEnum::Skillrand> {
    int effectTarget = 0; // 2 enemies, 3 the player's, 4 bosses, else all
    std::string skilleffId;
    int show = 0, name = 0;
};

// Something to see: an animated figure with its place.
struct EffData : Row<DataEnum::Eff> {
    std::string name;
    int resourcesId = 0;
    std::string effModel; // the asset
    std::string effAni, leftEffAni, loopAni;
    int loop = 0, rotate = 0; // 1: for ever; at any angle
    float positionUp = 0, positionDown = 0, positionLeft = 0,
          positionRight = 0;            // anywhere within; all 0: at `position`
    std::string position, leftPosition; // "x*y"
    int order = 0;
    float time = 0; // seconds that it lasts
    int display = 0;
    int directionType = 0; // turns with 1 the target, 2 the user
    std::string boneName;
    float scale = 0;
    int orderType = 0; // 1 and 2 sort it with the target, 3 with the user; else by `order`
};

ENUMERATION(AITendency_Range, int, SkillRange_In, ALLRange, SkillRange_Out);
ENUMERATION(AITendency_Unit, int, SkillTarget, Prop, TerrainEff, Enemy);
ENUMERATION(AITendency_Property, int, TargetCount = 0, ID = 1, Distance = 2, HP_Percent = 20, ATK = 21,
            SkillEff_TYPE = 22);

// Where a unit of the computer player likes to stand for a skill.
struct AitendencyData : Row<DataEnum::Aitendency> {
    std::string describe;
    AITendency_Range range{};
    AITendency_Unit target{};
    AITendency_Property property{};
    std::string value; // "MAX", "MIN" or a number
};
