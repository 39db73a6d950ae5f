// Holds a run of the exploration. The player's own run is in `DataCenter::exploreFloor`.
#pragma once
#include "game/net/wire/SocialRecords.h"

struct ExploreCache {
    engine::Ptr<Tolvan::W5::Common::ProtoExploreFloor> m_explore;
};
