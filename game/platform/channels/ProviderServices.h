// Outside accounts that can be linked to the player's own. As long as no provider has entered itself, nothing starts.
#pragma once
#include "game/framework/core/Service.h"

class ProviderServices : public Service<ProviderServices> {
public:
    virtual void GoogleSignIn() {}
    virtual void GoogleLink() {}
    virtual void GameCenterLink() {}
};
