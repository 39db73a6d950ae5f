#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/SocialRecords.h"

namespace Tolvan::W5::Common {

bool ProtoChapter::IsBoxReceived(int state) const { return int(BoxStatus) & state; }

bool ProtoSection::IsStarTwinkling(int state) const { return int(StarStatus) & state; }

OrderedMap<int, int> ProtoActivity::ToDictonary() const {
    OrderedMap<int, int> states;
    for (auto& [id, entry] : Data) states[id] = entry->State;
    return states;
}

bool ProtoCharge::IsFirst() const { return Times < 1; }

engine::DateTime ProtoFriend::LastLoginTime() const { return {LoginAt}; }

} // namespace Tolvan::W5::Common
