#include "engine/object/Object.h"

#include "engine/object/Unlisted.h"

#include <stdexcept>
#include <vector>

namespace engine {

namespace {
// Generations only grow, so a slot can be reused at once. The table never moves, since other threads read its last
// slot, which all unlisted objects share; only the part in use takes memory.
constexpr uint32_t unlistedSlot = (1 << 23) - 1;
uint32_t table[unlistedSlot + 1];
thread_local int unlisting = 0;

// Never freed, since the game's statics may hold objects until the very end.
struct Slots {
    uint32_t used = 0;
    std::vector<uint32_t> free;
    int lastId = 0;
};
Slots& All() {
    static Slots* slots = new Slots;
    return *slots;
}
} // namespace

uint32_t* detail::generations = table;
uint64_t detail::deaths = 0;

UnlistedObjects::UnlistedObjects() { ++unlisting; }
UnlistedObjects::~UnlistedObjects() { --unlisting; }

Object::Object() : slot_(unlistedSlot), generation_(0), id_(-1) {
    if (unlisting) return;
    Slots& all = All();
    if (all.free.empty()) {
        if (all.used == unlistedSlot) throw std::length_error("there are too many objects");
        slot_ = all.used++;
        table[slot_] = 1;
    } else {
        slot_ = all.free.back();
        all.free.pop_back();
    }
    generation_ = detail::generations[slot_];
    id_ = ++all.lastId;
}

void Object::Die() {
    if (slot_ == unlistedSlot || !Alive()) return;
    ++detail::generations[slot_];
    ++detail::deaths;
    All().free.push_back(slot_);
}

Object::~Object() { Die(); }

} // namespace engine
