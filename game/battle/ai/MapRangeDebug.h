// For developers: labels each cell with its place. A battle shows it while the preference "Editor_ShowMapIndex" is 1.
#pragma once
#include "game/battle/ai/CellLabels.h"
#include "game/framework/core/MonoSingleton.h"

class MapRangeDebug : public MonoSingleton<MapRangeDebug>, public CellLabels {
public:
    MapRangeDebug() { isPersistent = false; }

    static bool showMapIndex();
    static void SetshowMapIndex(bool value);
    bool Show() const;
    void SetShow(bool value);
    void LateUpdate() override;

    int fontSize = 25;
};
