// Reuses copies of templates. A pool belongs to an object and is destroyed with it; unused copies wait below it,
// inactive.
//
//   SpawnPool& pool = SpawnPool::Make(list, "rows");
//   pool.Prepare(row, 4);
//   SceneObject& one = pool.Spawn(row, list);
//   pool.Return(one);
#pragma once
#include "engine/object/Component.h"

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

class SpawnPool : public Component {
public:
    static SpawnPool& Make(SceneObject& owner, std::string name);
    static SpawnPool* Find(const SceneObject& owner, std::string_view name);

    bool Has(const SceneObject& source) const; // whether it was prepared or spawned before
    // Makes sure that at least `count` copies of a template's root, or of a live object, are waiting.
    void Prepare(const SceneObject& source, int count);
    // The result is active, and the last child of `parent`.
    SceneObject& Spawn(const SceneObject& source, SceneObject& parent);
    void Return(SceneObject& spawned); // one that isn't in use, or isn't from this pool, is logged and left alone

private:
    SceneObject& Copy(const SceneObject& source);
    std::string name_;
    std::unordered_map<int, std::vector<Ref<SceneObject>>> waiting_; // by the source's id, the next to use first
    std::unordered_map<int, int> used_;                              // the source of each copy in use
};

} // namespace engine
