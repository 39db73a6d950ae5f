#include "engine/tree/TreeOwner.h"

#include "engine/base/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/PerGame.h"
#include "engine/tree/TreeRun.h"

#include <algorithm>

namespace engine {

CLASS(TreeOwner, Base<Component>, Member<&TreeOwner::tree>);

struct TreeBook {
    std::vector<Ref<TreeOwner>> wanted;          // to be ticked next
    std::vector<std::shared_ptr<TreeRun>> ended; // one of their tasks may still be on the stack

    TreeBook();
    void Run() {
        ended.clear();
        for (auto& owner : std::exchange(wanted, {}))
            if (owner) owner->Tick();
    }
};
static PerGame<TreeBook> book;

TreeBook::TreeBook() {
    Game::SetPhase(Phase::Trees, [] {
        if (book.Exists()) book->Run();
    });
    Game::AddWaiting([](std::vector<std::string>& lines) {
        if (book.Exists() && !book->wanted.empty()) lines.push_back(Format("{0} behaviour trees", book->wanted.size()));
    });
}

TreeOwner::TreeOwner() = default;
TreeOwner::~TreeOwner() = default;

void TreeOwner::StartTree(Action<bool> completed) {
    StopTree(false); // reports the end of an earlier run
    if (!tree) LogError("\"{0}\" has no behaviour tree", Name());
    run_ = std::make_shared<TreeRun>(*this, tree);
    completed_ = std::move(completed);
    AskTick();
}

void TreeOwner::StopTree(bool success) {
    if (!run_) return;
    run_->BreakOff();
    Complete(success);
}

// The tree still counts as running, so that another component's OnDestroy can call StopTree, which calls `completed`.
void TreeOwner::OnDestroy() {
    if (run_) run_->BreakOff();
}

void TreeOwner::AskTick() {
    auto& wanted = book->wanted;
    if (std::ranges::find(wanted, this) == wanted.end()) wanted.push_back(this);
}

void TreeOwner::Tick() {
    if (!run_) return;
    const auto run = run_;
    const auto result = run->Tick();
    if (result != TreeRun::Waiting) Complete(result == TreeRun::Succeeded);
}

void TreeOwner::Complete(bool success) {
    book->ended.push_back(std::move(run_));
    const auto completed = std::exchange(completed_, nullptr);
    try {
        completed(success);
    } catch (...) { LogException("the end of a behaviour tree"); }
}

} // namespace engine
