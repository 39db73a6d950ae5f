// A tree of conditions and actions by which a unit decides what to do. It is written by hand as XML; see
// docs/content.md for the form. A `TreeOwner` runs it.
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
        size_t end = 0;                 // the place behind its last descendant
        std::unique_ptr<TreeTask> task; // of a condition or an action; runs get copies
    };
    const std::vector<Node>& Nodes() const { return nodes_; } // parents before children, in order

    // None if the text is no tree. What is wrong within is logged with its line and skipped.
    static Held<BehaviourTree> Read(const AssetFile& file);

private:
    std::vector<Node> nodes_;
};

} // namespace engine
