#include "game/ui/kit/BaseNode.h"

#include "engine/base/Strings.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/Layouts.h"

CLASS(BaseNode, Base<Component>, engine::Kept<BaseNode::Private>, Call<&BaseNode::ShowStar>);
CLASS(NoInitNode, Base<Component>);

bool KnowWidgets(const char* asset, const char* names) { return Layouts::Add(asset, names); }

WidgetNames::WidgetNames(std::string_view list) {
    for (auto& one : engine::Split(list, ",", true)) {
        std::string name = engine::Trim(one);
        if (name.ends_with('_')) name.pop_back();
        places_[name] = int(names_.size());
        names_.push_back(std::move(name));
    }
}

int WidgetNames::Find(std::string_view name) const {
    auto place = places_.find(name);
    return place == places_.end() ? -1 : place->second;
}

const WidgetNames& BaseNode::Names() const {
    static const WidgetNames none("");
    return none;
}

void BaseNode::Init() {
    if (isComplete) return;
    isComplete = true;
    const WidgetNames& names = Names();
    listed_ = Listed();
    for (size_t i = 0; i < listed_.size(); ++i) listed_[i].get().m_name = names[i]; // to name those that aren't there
    for (engine::SceneObject* object : Owner().Tree()) {
        UINode node(*object);
        if (const int place = names.Find(node.Name()); place >= 0)
            listed_[size_t(place)].get() = std::move(node);
        else
            dic_node[node.Name()] = std::move(node);
    }
}

UINode* BaseNode::GetUINode(std::string_view name) {
    Init();
    if (const int place = Names().Find(name); place >= 0) {
        UINode& node = listed_[size_t(place)];
        return node ? &node : nullptr;
    }
    auto node = dic_node.find(name);
    return node == dic_node.end() ? nullptr : &node->second;
}

void BaseNode::ShowStar(int star) { TolvanExtensions::ShowStar(*this, star); }
