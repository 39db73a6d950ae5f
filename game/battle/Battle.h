// The owner of a battle's model: units, cells, props, effects, plays, buffs. They hold plain pointers to each other,
// and all of them are freed together after the battle's scene, once the HUD and the director are gone too.
//
//   RoleNews* unit = battle.New<RoleNews>(actorId, group, hero, level);
#pragma once
#include "engine/object/Object.h"

#include <memory>
#include <utility>

class Battle {
public:
    // T's destructor must not use the battle's other objects.
    template <std::derived_from<engine::Object> T, class... A> T* New(A&&... arguments) const {
        T* made = new T(std::forward<A>(arguments)...);
        Keep(std::unique_ptr<engine::Object>(made));
        return made;
    }

    size_t ObjectCount() const; // including those of an ended battle that haven't been freed yet

private:
    static void Keep(std::unique_ptr<engine::Object> object);
};

inline constexpr Battle battle;
