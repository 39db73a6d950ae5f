#include "engine/tree/TreeRun.h"

#include "engine/base/Log.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace engine {

// ---- tasks
TreeOwner& TreeTask::Owner() const { return *Checked(run_)->owner; }
SceneObject& TreeTask::AgentObject() const { return Owner().Owner(); }
std::string TreeTask::Info() const {
    const ClassInfo* info = FindClass(typeid(*this));
    return info ? info->name : "";
}

void TreeAction::EndAction(bool success) {
    if (!running_) return;
    success_ = success;
    run_->Ended(*this);
}

std::string detail::DescribeParameter(const std::string& variable, const Value& value) {
    if (!variable.empty()) return "$" + variable;
    return value.GetKind() == Value::Text ? value.To<std::string>() : value.Describe();
}

// ---- the run
TreeRun::TreeRun(TreeOwner& owner, Held<BehaviourTree> tree) : owner(&owner), tree_(tree) {
    if (!tree) return;
    struct Shared {
        std::string_view name;
        void* value;
    };
    std::vector<Shared> variables; // each is stored in the first parameter that names it
    for (auto& node : tree->Nodes()) {
        nodes_.push_back({node.kind, node.end, 0, nullptr});
        if (!node.task) continue;
        const TreeTask& model = *node.task;
        const ClassInfo& info = *FindClass(typeid(model));
        std::unique_ptr<TreeTask> task(static_cast<TreeTask*>(info.make()));
        task->run_ = this;
        for (const Setting* setting : info.AllSettings()) {
            void* to = setting->at(*task);
            setting->type->assign(to, setting->at(*node.task));
            auto* link = ParameterType(*setting) ? static_cast<detail::ParameterLink*>(to) : nullptr;
            if (!link || link->variable.empty()) continue;
            auto known = std::ranges::find(variables, link->variable, &Shared::name);
            if (known == variables.end())
                variables.push_back({link->variable, setting->type->members[1].at(to)});
            else
                link->shared = known->value;
        }
        nodes_.back().task = std::move(task);
    }
}

TreeRun::Result TreeRun::Tick() {
    ticking_ = true;
    const Result result = nodes_.empty() ? Failed : Visit(0);
    ticking_ = false;
    return brokenOff_ ? Waiting : result;
}

TreeRun::Result TreeRun::Visit(size_t place) {
    using enum BehaviourTree::Node::Kind;
    Node& node = nodes_[place];
    if (node.kind == Condition) {
        try {
            return static_cast<TreeCondition&>(*node.task).Check() ? Succeeded : Failed;
        } catch (...) {
            LogException(node.task->Info());
            return Failed;
        }
    }
    if (node.kind == Action) {
        auto& action = static_cast<TreeAction&>(*node.task);
        if (!std::exchange(node.next, 1)) {
            action.running_ = true;
            current_ = &action;
            try {
                action.Execute();
            } catch (...) {
                LogException(action.Info());
                action.EndAction(false);
            }
        }
        if (action.running_ || brokenOff_) return Waiting;
        node.next = 0;
        return action.success_ ? Succeeded : Failed;
    }

    if (!node.next) node.next = place + 1;
    const Result last = node.kind == Selector || node.kind == Inverter ? Succeeded : Failed; // ends the node early
    Result result = last == Failed ? Succeeded : Failed;                                     // if it has no children
    while (node.next < node.end) {
        result = Visit(node.next);
        if (result == Waiting || brokenOff_) return Waiting;
        if (result == last) break;
        node.next = nodes_[node.next].end;
    }
    node.next = 0;
    if (node.kind == Inverter) return result == Succeeded ? Failed : Succeeded;
    return node.kind == Optional ? Succeeded : result;
}

void TreeRun::Ended(TreeAction& action) {
    Stop(action);
    if (!ticking_ && !brokenOff_) owner->AskTick();
}

void TreeRun::BreakOff() {
    brokenOff_ = true;
    if (current_) Stop(*current_);
}

void TreeRun::Stop(TreeAction& action) {
    action.running_ = false;
    current_ = nullptr;
    try {
        action.OnStop();
    } catch (...) { LogException(action.Info()); }
}

} // namespace engine
