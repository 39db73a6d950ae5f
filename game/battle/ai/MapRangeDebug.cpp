#include "game/battle/ai/MapRangeDebug.h"

#include "engine/io/Preferences.h"
#include "game/framework/base/Constants.h"

CLASS(MapRangeDebug, Base<Component>, Member<&MapRangeDebug::fontSize>, Call<&MapRangeDebug::SetShow>);

namespace {
constexpr const char* Switch = ConfigConst::Editor_ShowMapIndex;
constexpr Color Green{0, 1, 0, 1};
} // namespace

bool MapRangeDebug::showMapIndex() {
    HOOK_RETURN();
    return engine::Preferences::GetInt(Switch) == 1;
}

void MapRangeDebug::SetshowMapIndex(bool value) {
    HOOK(value);
    engine::Preferences::SetInt(Switch, value);
}

bool MapRangeDebug::Show() const {
    HOOK_RETURN(this);
    return LabelsShown();
}

void MapRangeDebug::SetShow(bool value) {
    HOOK(this, value);
    if (!value)
        DestroyLabels();
    else if (!MapRoot)
        BuildLabels("DebugCanvas", fontSize, Green);
}

void MapRangeDebug::LateUpdate() {
    HOOK(this);
    FollowCells();
}
