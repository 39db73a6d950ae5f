#include "game/facade/StartTestData.h"

#include "engine/base/Strings.h"
#include "game/config/rows/TextRows.h"
#include "game/facade/Tol.h"

StartTestData::StartTestData() {
    auto& setting = Tol::inst().GetExcelData<SysconfData>(m_testSysConfigId);
    for (auto& trial : engine::Split(setting ? setting->value : "", "|", true)) {
        const auto pair = engine::Split(trial, "*");
        m_missionIds.push_back(engine::ToInt(pair.at(0)));
        m_playerConfigs.push_back(engine::ToInt(pair.at(1)));
    }
}

bool StartTestData::isHaveNext() const {
    HOOK_RETURN(this);
    return Tol::inst().testIndex < std::ssize(m_missionIds);
}

int StartTestData::GetTestMissionId() const {
    HOOK_RETURN(this);
    return m_missionIds.at(size_t(Tol::inst().testIndex));
}

int StartTestData::GetPlayerConfigId() const {
    HOOK_RETURN(this);
    return m_playerConfigs.at(size_t(Tol::inst().testIndex));
}
