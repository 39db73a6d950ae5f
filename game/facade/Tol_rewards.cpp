// Opens the screens that show what the player got.
#include "game/facade/Tol.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/RewardManager.h"

void Tol::ShowReward(const Ptr<Tolvan::W5::Net::Request>& _req, bool _playItemAni) {
    HOOK(this, _req, _playItemAni);
    if (_req) ShowReward(_req->Res, _playItemAni);
}

void Tol::ShowReward(const Ptr<Tolvan::W5::Common::OpInfo>& info, bool _playItemAni) {
    HOOK(this, info, _playItemAni);
    if (info) ShowReward(info->ViewItems, _playItemAni);
}

void Tol::ShowReward(const ViewItems& list, bool _playItemAni) {
    HOOK(this, list, _playItemAni);
    if (!list.empty() && rewardManager) rewardManager->SET(list, _playItemAni);
}
