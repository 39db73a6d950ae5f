// What a hero wears: equipment, weapons, stigmata marks, outfits.
#pragma once
#include "game/config/BaseData.h"

// Type 0 is a belt, 1 an armour, 2 an emblem.
struct EquipmentData : Row<DataEnum::Equipment> {
    int demandLevel = 0;
    int order = 0;
    int suitId = 0;
    std::string attribute1, attribute2, attribute3, attribute4; // "property*value"
    std::string decompose;                                      // what taking it apart gives
    std::string strengthenCost, strengthenValue;                // by level: an item box; a factor for all values
    std::string videoDisplay;
};

struct WeaponData : Row<DataEnum::Weapon> {
    int code = 0; // in the names of models
    int seqencing = 0;
    int user = 0;                  // the hero it belongs to
    std::string linkUser;          // "hero|hero": owning it strengthens these
    int skillId = 0, skillId2 = 0; // the ids of its rows are these + level
    std::string changeAni;
    float attack = 0, attack_g = 0; // at level 1, and more per level
    int wayFinding = 0, suitId = 0;
    std::string unlockAttr;                     // "property*value|..."
    std::string cost;                           // of forging it
    std::string MaxWeaponSkillLevel, skillCost; // by skill level: the weapon level it takes; an item box
    std::string development, line, notUnlocked; // pictures
    int sound = 0;
    std::string videoDisplay;
    int tips = 0;
    std::string versionOpen;

    bool IsLinkedTo(int hero) const { return linkUser.find(std::to_string(hero)) != linkUser.npos; }
};

struct StigmataData : Row<DataEnum::Stigmata> {
    int level = 0;
    int attribute = 0; // the property it raises
    int seqencing = 0, precious = 0;
    std::string max;
    float value = 0;
    int groupNameId = 0, subNameId = 0; // where the forge lists it; without both it can't be forged
    std::string demand, breakDown;      // "item*count" that it takes to make, and gives back
    std::string ico, versionOpen;
};

// A chain of marks that gives more than its parts.
struct StigmatacombiData : Row<DataEnum::Stigmatacombi> {
    int stigmataId = 0, seqencing = 0;
    int level = 0; // the highest is tried first
    int combinationNum = 0, groupNameId = 0;
    std::string attribute; // "property*value|..."
    int skillId = 0;
    std::string combinationContent; // by hole: "mark*mark|mark|..."
    std::string versionOpen;
};

struct SuitData : Row<DataEnum::Suit> {
    std::string skillEffId;
    int weaponId = 0;
    std::string ornamentId, clothesId, badgeId; // any of these belts, armours, emblems
    std::string suitIcon;
};

// An entry of the equipment forge.
struct ForginglistData : Row<DataEnum::Forginglist> {
    int order = 0, groupNameId = 0, subNameId = 0;
    int equipmentId = 0;
    std::string forgingResult, activityForgingResult;
    std::string cost;
    std::string versionOpen;
};

struct FashionData : Row<DataEnum::Fashion> {
    int hero = 0;
    int open = 0;         // not 0: owned from the start
    std::string exchange; // the price
    int description = 0;  // shown instead of a price
    int resources = 0;    // number of the model
    int seqencing = 0;
    std::string fashion;
    int background = 0;
    std::string bust;
    int sound = 0, hitAudio = 0, deathAudio = 0;
    int spineID = 0, skillSpineID = 0, callID = 0; // animations: at home, for the unique skill, of a new hero
    std::string HeroFigure;                        // "x|y" of `skillShow`
    std::string skillShow;
    int HeroPosFlip = 0;
    std::string HeroPos, HeroBackground;
    std::string card, figure, friendShow;
    int theAuthor = 0;
    std::string versionOpen;
};

struct HeadiconData : Row<DataEnum::Headicon> { // a player's portrait
    int seqencing = 0;
    std::string icon1, versionOpen;
};
