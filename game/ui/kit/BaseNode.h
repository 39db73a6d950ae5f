// The widgets of a template by their names. A map is one line, which also lays out the template until somebody has
// drawn it:
//
//   WIDGET_MAP(WaitpanelNode, "waitPanel", spr_loading, lbl_loadTips, wait_mask);
//   auto& n = BaseNode::Of<WaitpanelNode>(screen.Owner());
//   n.lbl_loadTips.Text()->SetText("...");
//
// A name that C++ reserves gets an underscore at its end. Maps of one subject share a header.
#pragma once
#include "game/ui/kit/UINode.h"

#include <functional>

class WidgetNames { // those of one map, read once
public:
    explicit WidgetNames(std::string_view list);
    int Find(std::string_view name) const; // -1 if it isn't there
    size_t Count() const { return names_.size(); }
    const std::string& operator[](size_t i) const { return names_[i]; }

private:
    std::vector<std::string> names_;
    OrderedMap<std::string, int> places_;
};

class BaseNode : public Component {
public:
    // The map of a template's copy, added if it has none.
    template <class Map> static Map& Of(engine::SceneObject& object) {
        Map& map = object.GetOrAdd<Map>();
        map.Init();
        return map;
    }

    // Any widget, in the map's list or not; null if the template didn't have it when the map was made. Of two that
    // share a name the last one counts. Names are looked up without their spaces.
    UINode* GetUINode(std::string_view name);
    void ShowStar(int star); // on spr_star_1 to spr_star_6; from 7 on stars of the second kind take their places

    void Init(); // finds the widgets; later calls do nothing
    void OnCreate() override { Init(); }

protected:
    virtual const WidgetNames& Names() const;
    using References = std::vector<std::reference_wrapper<UINode>>;
    virtual References Listed() { return {}; } // the map's own members, in the order of Names

private:
    bool isComplete = false;
    References listed_;                       // read once
    OrderedMap<std::string, UINode> dic_node; // those that aren't listed

public:
    using Private = MEMBERS(BaseNode, isComplete, dic_node);
};

class NoInitNode : public Component {}; // a mark on templates

bool KnowWidgets(const char* asset, const char* names);

#define WIDGET_MAP(Map, asset, ...)                                                                                    \
    struct Map##Widgets {                                                                                              \
        UINode __VA_ARGS__;                                                                                            \
    };                                                                                                                 \
    class Map : public BaseNode, public Map##Widgets {                                                                 \
    public:                                                                                                            \
        [[maybe_unused]] static constexpr const char* Asset = asset;                                                   \
        using Widgets = Map##Widgets;                                                                                  \
                                                                                                                       \
    protected:                                                                                                         \
        const WidgetNames& Names() const override {                                                                    \
            static const WidgetNames names(#__VA_ARGS__);                                                              \
            return names;                                                                                              \
        }                                                                                                              \
        References Listed() override { return {__VA_ARGS__}; }                                                         \
    };                                                                                                                 \
    inline const bool Map##Known = engine::TellClass<Map, Base<BaseNode>>() && KnowWidgets(asset, #__VA_ARGS__)
