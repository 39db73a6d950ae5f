// What a mission's medal asks for: the `type` of its row. The comments give the row's `condition`.
#pragma once

enum class ChallengeType : int {
    NeverBelowHealth = 1, // share
    EndAboveHealth = 2,   // share; of the hero listed last in the team
    WithinRounds = 3,     // rounds; for each wave
    HeroesOfStars = 4,    // count|stars
    WithHero = 6,         // hero
    WithoutHero = 8,      // hero
    WithWeapon = 9,       // weapon
    KillsByProp = 10,     // prop|count
    PropAtMost = 11,      // prop|count
    TerrainAtMost = 12,   // terrain|count
    TerrainAtLeast = 13,  // terrain|count
    BuffAtMost = 14,      // buff|count
    KillsOfRace = 17,     // race|count; 0 is any of the three
    BreakPart = 18,       // part
    FallenAtMost = 22,    // count
    PropAtLeast = 25,     // prop|count
    KillsByActor = 26,    // actor|count
    EffectAtLeast = 28,   // effect|count
    EffectAtMost = 29,    // effect|count
    KillsOfActors = 30,   // actor*actor|count
};
