// What comes out of boxes. A box's row names groups of the chances that the draw shop shows, so what the player reads
// there is what is drawn.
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

    // For a newcomer the first box brings a student whom they haven't met, if there is one in such boxes.
    static Draw From(World& world, int box, int64_t boxes, const Player* newcomer = nullptr);
    void Give(Deal& deal, OriginType origin, int box = 0) const;
};

// Grants what a key has drawn and the player hasn't kept yet. False if there is nothing.
bool GrantUndecidedDraw(Deal& deal);
// Whether the client that logs in is the one that shows such a draw. It does so again after a long silence, or once the
// server has restarted, and its player may still choose.
bool StillDecides(const Player& player, const OpInfo& login);

} // namespace server
