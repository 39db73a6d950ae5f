#include "engine/tree/BehaviourTree.h"

#include "engine/base/Log.h"
#include "engine/content/Data.h"
#include "engine/object/Class.h"
#include "engine/tree/TreeRun.h"

#include <algorithm>

namespace engine {

ASSET_KIND(BehaviourTree, ".tree", BehaviourTree::Read);
CLASS(TreeTask);
CLASS(TreeCondition, Base<TreeTask>);
CLASS(TreeAction, Base<TreeTask>);

// A parameter is recognised by its two members, which no other setting of a task has.
const Type* ParameterType(const Setting& setting) {
    auto& members = setting.type->members;
    const bool fits = members.size() == 2 && members[0].name == "variable" && members[1].name == "value";
    return fits ? members[1].type : nullptr;
}

namespace {

class TreeReader {
public:
    explicit TreeReader(const AssetFile& file) : settings_(file) {}

    void Add(const Data& data, std::vector<BehaviourTree::Node>& nodes) {
        using Node = BehaviourTree::Node;
        static constexpr std::pair<std::string_view, Node::Kind> branches[] = {{"sequence", Node::Sequence},
                                                                               {"selector", Node::Selector},
                                                                               {"inverter", Node::Inverter},
                                                                               {"optional", Node::Optional}};
        const size_t place = nodes.size();
        auto branch = std::ranges::find(branches, data.name, &std::pair<std::string_view, Node::Kind>::first);
        if (branch != std::end(branches)) {
            nodes.push_back({branch->second});
            for (const Data& part : data.parts) {
                if (part.attribute)
                    settings_.Complain(part, Format("a {0} has no \"{1}\"", data.name, part.name));
                else if (branch->second >= Node::Inverter && nodes.size() > place + 1)
                    settings_.Complain(part, Format("a second part of an {0}", data.name));
                else
                    Add(part, nodes);
            }
            if (nodes.size() == place + 1) settings_.Complain(data, Format("an empty {0}", data.name));
        } else if (auto task = MakeTask(data)) {
            nodes.push_back(
                {dynamic_cast<TreeAction*>(task.get()) ? Node::Action : Node::Condition, 0, std::move(task)});
        } else {
            return;
        }
        nodes[place].end = nodes.size();
    }

private:
    std::unique_ptr<TreeTask> MakeTask(const Data& data) {
        const ClassInfo* info = FindClass(data.name);
        if (!info || !info->make || !(info->Is(ClassOf<TreeCondition>()) || info->Is(ClassOf<TreeAction>()))) {
            settings_.Complain(data, Format("there is no task \"{0}\"", data.name));
            return nullptr;
        }
        std::unique_ptr<TreeTask> task(static_cast<TreeTask*>(info->make()));
        Data rest = data;
        std::erase_if(rest.parts, [&](const Data& part) {
            const Setting* setting = info->FindSetting(part.name);
            const Type* type = setting ? ParameterType(*setting) : nullptr;
            if (type) ReadParameter(*type, static_cast<detail::ParameterLink*>(setting->at(*task)), *setting, part);
            return type;
        });
        settings_.Read(*info, *task, rest);
        return task;
    }

    void ReadParameter(const Type& type, detail::ParameterLink* link, const Setting& setting, const Data& data) {
        if (!data.text.starts_with('$')) return settings_.Read(type, setting.type->members[1].at(link), data);
        std::string name = data.text.substr(1);
        const Type* known = variables_.try_emplace(name, &type).first->second;
        if (known == &type)
            link->variable = std::move(name);
        else
            settings_.Complain(data, Format("${0} is of another type elsewhere in this tree", name));
    }

    SettingReader settings_;
    std::unordered_map<std::string, const Type*> variables_;
};

} // namespace

Held<BehaviourTree> BehaviourTree::Read(const AssetFile& file) {
    Data root;
    std::string error;
    if (!ReadXml(file.bytes, root, error)) {
        LogError("{0}:{1}", file.Place(), error);
        return nullptr;
    }
    auto tree = MakeAsset<BehaviourTree>(file.name);
    TreeReader(file).Add(root, tree->nodes_);
    return tree->nodes_.empty() ? nullptr : tree;
}

} // namespace engine
