#include "engine/script/Hook.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/SocialRecords.h"

namespace Tolvan::W5::Common {

bool ProtoChapter::IsBoxReceived(int state) const {
    HOOK_RETURN(this, state);
    return int(BoxStatus) & state;
}

bool ProtoSection::IsStarTwinkling(int state) const {
    HOOK_RETURN(this, state);
    return int(StarStatus) & state;
}

OrderedMap<int, int> ProtoActivity::ToDictonary() const {
    HOOK_RETURN(this);
    OrderedMap<int, int> states;
    for (auto& [id, entry] : Data) states[id] = entry->State;
    return states;
}

bool ProtoCharge::IsFirst() const {
    HOOK_RETURN(this);
    return Times < 1;
}

engine::DateTime ProtoFriend::LastLoginTime() const {
    HOOK_RETURN(this);
    return engine::DateTime{LoginAt};
}

} // namespace Tolvan::W5::Common
