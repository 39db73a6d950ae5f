// What comes out of boxes. A box's row names groups of the same chances that the draw shop shows, so the odds that
// players read there are the real ones.
#pragma once
#include "server/Goods.h"

namespace server {

struct Draw {
    struct Thing {
        int id = 0, count = 0;
        using Wire = MEMBERS(Thing, id, count);
    };
    std::vector<Thing> things; // one for each box; none if the tables don't say what is in them
    using Wire = MEMBERS(Draw, things);

    // With a `newcomer`, the first box brings a student whom they haven't met, if such boxes have one.
    static Draw From(World& world, int box, int64_t boxes, const Player* newcomer = nullptr);
    void Give(Deal& deal, OriginType origin, int box = 0) const;
};

// Grants the draw that was paid with a key, if the player has neither kept nor replaced it. False if there is none.
bool GrantUndecidedDraw(Deal& deal);
// Whether the client that logs in still shows an undecided draw. It also logs in again after a long silence, or when
// the server has restarted, and then its player may still choose.
bool StillDecides(const Player& player, const OpInfo& login);

} // namespace server
