// One run of a behaviour tree, from its start to its end. Only engine/tree uses it.
#pragma once
#include "engine/tree/BehaviourTree.h"
#include "engine/tree/TreeOwner.h"

namespace engine {

struct Setting;
struct Type;

const Type* ParameterType(const Setting& setting); // the value's type if the setting is a parameter, or null

class TreeRun {
public:
    enum Result : uint8_t { Failed, Succeeded, Waiting };

    TreeRun(TreeOwner& owner, Held<BehaviourTree> tree); // the tree may be null
    Result Tick(); // runs until a task waits; also Waiting if a task aborted the run
    void BreakOff();
    void Ended(TreeAction& action);

    const Ref<TreeOwner> owner; // the run may outlast it for a while

private:
    struct Node {
        BehaviourTree::Node::Kind kind;
        size_t end, next; // next: the child it has reached, 0 before the first
        std::unique_ptr<TreeTask> task;
    };
    Result Visit(size_t place);
    void Stop(TreeAction& action);

    Held<BehaviourTree> tree_;
    std::vector<Node> nodes_;
    TreeAction* current_ = nullptr;
    bool ticking_ = false, brokenOff_ = false;
};

} // namespace engine
