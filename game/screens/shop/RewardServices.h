// Shows the player what they got.
#pragma once
#include "game/framework/core/Service.h"

namespace Tolvan::W5::Common {
struct OpInfo;
}

class RewardServices : public Service<RewardServices> {
public:
    virtual void ShowReward(const Ptr<Tolvan::W5::Common::OpInfo>& /*answer*/, int /*playItemAni*/) {}
};
