// What opens a feature to the player, as the system settings and jump links write it: a level, or a mission.
#pragma once

struct FeatureLock {
    static constexpr int Locked = -1, FirstMission = 10000;
    int condition = 0;

    bool IsMission() const { return condition >= FirstMission; }
    bool IsMet() const; // the level is reached or the mission cleared
    // Shows `word` in the message box, with the level or the mission's number and name filled in. 0 shows nothing.
    void Tell(int word) const;
};
