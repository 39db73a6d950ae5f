// The owner of a battle's model: units, cells, props, effects, plays, buffs. They hold plain pointers to each other,
// and all of them are freed together once the views, the HUD and the director are gone.
//
//   RoleNews* unit = battle.New<RoleNews>(actorId, group, hero, level);
#pragma once
#include "engine/object/Object.h"

#include <memory>
#include <utility>

class Battle {
public:
    // Its destructor must not use the battle's other objects.
    template <std::derived_from<engine::Object> T, class... A> T* New(A&&... arguments) const {
        T* made = new T(std::forward<A>(arguments)...);
        Keep(std::unique_ptr<engine::Object>(made));
        return made;
    }

    // The director's last word: what was made so far is freed as soon as nothing shows this battle any more.
    void End() const;
    size_t ObjectCount() const; // also those of an ended battle that are not freed yet

private:
    static void Keep(std::unique_ptr<engine::Object> object);
};

inline constexpr Battle battle;
