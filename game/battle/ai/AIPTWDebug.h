// For developers: writes on each cell its weight in a unit's last decision, the best in green. A right click on a cell
// logs the reasons. A battle shows it while the preference "Editor_ShowAIWeight" is 1.
#pragma once
#include "game/battle/ai/CellLabels.h"
#include "game/battle/ai/PositionTargetManager.h"
#include "game/framework/core/MonoSingleton.h"

class AIPTWDebug : public MonoSingleton<AIPTWDebug>, public CellLabels {
public:
    AIPTWDebug() { isPersistent = false; }
    void Init() override;
    void OnDestroy() override;
    void LateUpdate() override;

    static bool showAIWeight();
    static void SetshowAIWeight(bool value);
    bool Show() const;
    void SetShow(bool value);
    void SetShowWeight(bool value);
    void ShowPTW(RoleNews* unit); // lets the unit decide now, without acting
    void OnDebugShowPTW(const Value::List& _param);

    int fontSize = 22;
    PositionTargetManager::ByCell m_ptw;
    bool m_ShowWeight = false; // for scripts

private:
    static bool MayShow();
};
