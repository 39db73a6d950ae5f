// Runs a behaviour tree for its object, once per StartTree. The tree goes on while the object is inactive; enabling and
// disabling the owner has no effect.
#pragma once
#include "engine/content/Asset.h"
#include "engine/object/Component.h"

#include <memory>

namespace engine {

class BehaviourTree;
class TreeRun;

class TreeOwner : public Component {
public:
    Held<BehaviourTree> tree;

    // Begins in the next frame's phase for behaviour trees. `completed` is called once, with the tree's success.
    void StartTree(Action<bool> completed = nullptr);
    bool Running() const { return run_ != nullptr; }
    void StopTree(bool success = true); // ends the running action and calls `completed` before it returns

    TreeOwner();
    ~TreeOwner() override;
    void OnDestroy() override;

private:
    friend class TreeRun;
    friend struct TreeBook;
    void AskTick();
    void Tick();
    void Complete(bool success);

    std::shared_ptr<TreeRun> run_;
    Action<bool> completed_;
};

} // namespace engine
