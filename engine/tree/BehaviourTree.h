// A tree of conditions and actions by which a unit decides what to do. It is written by hand as XML; see
// docs/content.md for the format. A `TreeOwner` runs it.
#pragma once
#include "engine/content/AssetSource.h"
#include "engine/tree/Task.h"

#include <memory>
#include <vector>

namespace engine {

class BehaviourTree : public Asset {
public:
    struct Node {
        enum Kind : uint8_t { Sequence, Selector, Inverter, Optional, Condition, Action } kind;
        size_t end = 0;                 // the place after its last descendant
        std::unique_ptr<TreeTask> task; // for a condition or an action; runs get copies
    };
    const std::vector<Node>& Nodes() const { return nodes_; } // parents before children, in order

    // Null if the text isn't a tree. Errors inside are logged with their line and skipped.
    static Held<BehaviourTree> Read(const AssetFile& file);

private:
    std::vector<Node> nodes_;
};

} // namespace engine
