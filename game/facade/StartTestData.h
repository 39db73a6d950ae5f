// The trial battles of a new player, as the system's settings list them. The facade's `testIndex` is the index of the
// present one.
#pragma once
#include "game/config/Settings.h"
#include <vector>

class StartTestData {
public:
    static constexpr int m_testSysConfigId = settings::m_testSysConfigId;

    StartTestData();
    bool isHaveNext() const; // false after the last trial battle
    int GetTestMissionId() const;
    int GetPlayerConfigId() const; // the row of the system's settings that names the team

    std::vector<int> m_missionIds, m_playerConfigs;
};
