// Gives its object's SpriteRenderer one of the pictures of the mission's map, so that what leads into a battle shows
// the place where it is fought: <MapSprite part="far"/> is "roofs_far" before a mission on "map_roofs".
#include "engine/picture/SpriteRenderer.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/TolvanExtensions.h"

static constexpr std::string_view MapPrefix = "map_";
static constexpr const char* UsualPlace = "harbour"; // for a map without pictures of its own

class MapSprite : public BaseMono {
public:
    void Start() override {
        HOOK(this);
        const auto& mission = Tol::inst().GetExcelData<MissionData>(Tol::inst().dataCache->missionID);
        const bool named = mission && mission->backGround.starts_with(MapPrefix);
        const std::string own = named ? mission->backGround.substr(MapPrefix.size()) + "_" + part : "";
        TolvanExtensions::SetSprite(Owner().GetOrAdd<engine::SpriteRenderer>(),
                                    AssetInfoManager::Instance()->IsHaveAsset(own) ? own : UsualPlace + ("_" + part));
    }

    std::string part; // "far", "middle", "ground" or "road"
};
CLASS(MapSprite, Base<BaseMono>, Member<&MapSprite::part>);
