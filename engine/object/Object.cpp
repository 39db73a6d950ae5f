#include "engine/object/Object.h"

#include <vector>

namespace engine {

namespace {
// Generations only grow, so a slot can be used again at once. The table itself is never freed: statics of the game
// may hold references until the very end.
struct Slots {
    std::vector<uint32_t> generations;
    std::vector<uint32_t> free;
    int lastId = 0;
};
Slots& All() {
    static Slots* slots = new Slots;
    return *slots;
}
} // namespace

uint32_t* detail::generations = nullptr;
uint64_t detail::deaths = 0;

Object::Object() {
    Slots& all = All();
    if (all.free.empty()) {
        slot_ = uint32_t(all.generations.size());
        all.generations.push_back(1);
        detail::generations = all.generations.data();
    } else {
        slot_ = all.free.back();
        all.free.pop_back();
    }
    generation_ = detail::generations[slot_];
    id_ = ++all.lastId;
}

void Object::Die() {
    if (!Alive()) return;
    ++detail::generations[slot_], ++detail::deaths;
    All().free.push_back(slot_);
}

Object::~Object() { Die(); }

} // namespace engine
