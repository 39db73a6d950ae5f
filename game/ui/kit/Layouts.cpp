#include "game/ui/kit/Layouts.h"

#include "game/Common.h"

#include "engine/base/Strings.h"
#include "engine/content/Template.h"
#include "engine/text/TextGraphic.h"

#include <algorithm>

using engine::Assets, engine::Replace, engine::Split, engine::Template, engine::ToLower, engine::ToUpper, engine::Trim;

namespace {
std::vector<std::pair<std::string_view, std::string_view>>& Lists() {
    static auto* lists = new std::vector<std::pair<std::string_view, std::string_view>>;
    return *lists;
}

// What a widget looks like until somebody has drawn it.
struct Look {
    const char* drawing;        // a template of the kit; "" for an empty area
    std::string_view className; // a widget with this class looks like that, whatever its name
};
constexpr Look area{""};
constexpr Look label{"UndrawnLabel", "TextMesh"};
constexpr Look button{"UndrawnButton", "Button"};
constexpr Look closing{"UndrawnClose"};
constexpr Look back{"UndrawnBack"};
constexpr Look image{"UndrawnImage", "Image"};
constexpr Look star{"UndrawnStar"};
constexpr Look bar{"UndrawnBar"};
constexpr Look raw{"UndrawnRawImage", "RawImage"};
constexpr Look effect{"UndrawnFigure", "FigureGraphic"};
constexpr Look input{"UndrawnInput", "InputField"};
constexpr Look scroll{"UndrawnScroll", "ScrollView"};
constexpr Look list{"UndrawnList", "RecyclingList"};
constexpr Look grid{"UndrawnGrid", "GridLayout"};
constexpr Look slider{"UndrawnSlider", "Slider"};
constexpr Look toggle{"UndrawnToggle", "Toggle"};
constexpr const Look* looks[] = {&label,  &button, &image, &raw,    &effect, &input,
                                 &scroll, &list,   &grid,  &slider, &toggle};
constexpr Vector2 AreaSize{100, 52};
// Widgets of one kind are placed together, in this order.
constexpr const Look* order[] = {&star, &image, &raw, &label, &bar, &slider, &toggle, &input, &button, &grid, &effect};

// The first rule that matches a widget's name counts.
struct Rule {
    enum Where { Begins, Contains, Ends } where;
    std::string_view part;
    const Look& look;
    bool Fits(std::string_view name) const {
        return where == Begins ? name.starts_with(part)
               : where == Ends ? name.ends_with(part)
                               : name.find(part) != name.npos;
    }
};
constexpr Rule rules[] = {
    {Rule::Begins, "lbl_", label},        {Rule::Begins, "stl_str_", label},
    {Rule::Begins, "btn_close", closing}, {Rule::Begins, "btn_back", back},
    {Rule::Begins, "btn_", button},       {Rule::Begins, "inp_", input},
    {Rule::Begins, "raw_", raw},          {Rule::Begins, "ui_eff_", effect},
    {Rule::Begins, "eff_", effect},       {Rule::Begins, "obj_", area},
    {Rule::Begins, "point_", area},       {Rule::Begins, "pos_", area},
    {Rule::Contains, "rankScroll", list}, {Rule::Contains, "Scrollbar", area},
    {Rule::Contains, "Scroll", scroll},   {Rule::Contains, "Grid", grid},
    {Rule::Contains, "Slider", slider},   {Rule::Contains, "Toggle", toggle},
    {Rule::Begins, "spr_star", star},     {Rule::Ends, "bar", bar},
    {Rule::Begins, "spr_", image},        {Rule::Contains, "mask", image},
};

// "btn_nameChange" as a player reads it: "Name change".
std::string Words(std::string_view name) {
    std::string words;
    for (size_t i = name.find('_') + 1; i < name.size(); ++i) {
        const char c = name[i];
        const bool capital = c >= 'A' && c <= 'Z';
        if (c == '_' || (capital && !words.empty() && std::islower(static_cast<unsigned char>(name[i - 1]))))
            words += ' ';
        if (c != '_') words += words.empty() ? ToUpper(name.substr(i, 1)) : ToLower(name.substr(i, 1));
    }
    return words;
}

struct Widget {
    std::string name, className; // no class: chosen by the rules
    Held<Template> drawing;      // null is an empty area
    bool own = false;            // it was drawn for this widget
    const Look* look = &area;
    Vector2 at;           // the centre, from the template's upper left corner
    bool atRight = false; // from the upper right one
};

std::vector<Widget> Expanded(std::string_view templateName) {
    std::vector<Widget> all;
    OrderedSet<std::string> known;
    auto add = [&](const std::string& name, const std::string& className) {
        if (name.empty() || known.insert(name).second) all.push_back({name, className, nullptr});
    };
    for (auto& [owner, widgets] : Lists()) {
        if (owner != templateName) continue;
        for (auto& one : Split(widgets, ",", true)) {
            std::string name = Trim(one), className;
            if (size_t colon = name.find(':'); colon != name.npos) {
                className = Trim(std::string_view(name).substr(colon + 1));
                name = Trim(std::string_view(name).substr(0, colon));
            }
            if (name.ends_with('_')) name.pop_back(); // it only avoids a reserved word
            if (name.find("{0}") == name.npos)
                add(name, className);
            else
                for (char digit = '0'; digit <= '9'; ++digit)
                    add(Replace(name, "{0}", std::string_view(&digit, 1)), className);
        }
    }
    return all;
}

// Writes the template as a text, which is then parsed like any other.
class Writer {
public:
    explicit Writer(std::string_view name) : name_(name), widgets_(Expanded(name)) {}

    std::string Write() {
        std::string components;
        for (Widget& widget : widgets_) {
            if (widget.name.empty()) components += "<" + widget.className + "/>";
            names_.insert(widget.name);
            widget.look = &LookOf(widget);
            Draw(widget);
            if (widget.own) // its drawing may contain other widgets of the list
                for (SceneObject* inner : widget.drawing->Root().Tree())
                    if (inner->Parent()) inside_.insert(inner->Name());
        }
        std::erase_if(widgets_, [&](auto& widget) { return widget.name.empty() || inside_.contains(widget.name); });
        // Lists are behind the others. A widget named "Content" belongs to the first list.
        std::ranges::stable_sort(widgets_, {}, [](auto& widget) {
            return IsList(widget) ? -1 : std::ranges::find(order, widget.look) - std::begin(order);
        });
        while (Arrange() > 716 && screen_ && scale_ > 0.4f) scale_ *= 0.9f;

        const auto first = std::ranges::find_if(widgets_, [](auto& widget) { return IsList(widget) && !widget.own; });
        if (first != widgets_.end() && names_.contains("Content") && inside_.insert("Content").second)
            contentOf_ = first->name;
        for (const Widget& widget : widgets_)
            if (!inside_.contains(widget.name)) Write(widget);
        const std::string root = screen_ ? "<ui stretch='0'>" : Format("<ui size='{0} {1}'>", end_.x + 12, end_.y + 12);
        const char* ground = screen_ ? "UndrawnScreen" : "UndrawnPart";
        const std::string below = Assets::Has(ground) ? Format("<use template='{0}' name='(ground)'/>", ground) : "";
        return root + below + components + text_ + "</ui>";
    }

    // Fills in what the drawings leave open: the words on each widget, and the name of the first list's content.
    void Finish(SceneObject& root) const {
        if (SceneObject* ground = root.Find("(ground)")) Label(*ground, name_.substr(0, name_.find("Panel")));
        for (const Widget& widget : widgets_)
            if (!widget.own && !inside_.contains(widget.name)) Label(*root.Find(widget.name), widget.name);
        if (contentOf_.empty()) return;
        if (SceneObject* content = root.Find(contentOf_)->FindInTree("(content)")) content->SetName("Content");
    }

private:
    static const Look& LookOf(const Widget& widget) {
        for (const Look* look : looks)
            if (look->className == widget.className) return *look;
        if (widget.className.empty())
            for (const Rule& rule : rules)
                if (rule.Fits(widget.name)) return rule.look;
        return area;
    }
    static bool IsList(const Widget& widget) { return widget.look == &scroll || widget.look == &list; }

    void Draw(Widget& widget) const {
        for (const std::string& name : {name_ + "." + widget.name, "widget." + widget.name}) {
            if (widget.name.empty() || !Assets::Has(name)) continue;
            widget.drawing = Assets::Load<Template>(name);
            widget.own = bool(widget.drawing);
            return;
        }
        if (*widget.look->drawing && Assets::Has(widget.look->drawing))
            widget.drawing = Assets::Load<Template>(widget.look->drawing);
    }

    static void Label(SceneObject& drawn, std::string_view name) {
        for (SceneObject* one : drawn.Tree())
            if (auto* text = one->Get<engine::TextGraphic>(); text && text->text == "$") text->SetText(Words(name));
    }

    Vector2 SizeOf(const Widget& widget) const {
        if (screen_ && IsList(widget) && !widget.own) return {400, 280};
        return widget.drawing && widget.drawing->Root().Rect() ? widget.drawing->Root().Rect()->SizeDelta() : AreaSize;
    }

    // Arranges all in rows, each kind in its own; a screen's lists go in a column to the right. Returns the lower edge.
    float Arrange() {
        struct Flow {
            float left, top, width, x = 0, y = 0, row = 0;
            Vector2 Put(Vector2 size, float gap, bool newRow) {
                if (x > 0 && (newRow || x + size.x > width)) {
                    x = 0;
                    y += row + gap;
                    row = 0;
                }
                const Vector2 at(left + x + size.x / 2, top + y + size.y / 2);
                x += size.x + gap;
                row = std::max(row, size.y);
                return at;
            }
        };
        const bool lists = screen_ && !widgets_.empty() && IsList(widgets_.front());
        Flow flow{12, 12, 420}, column{898, 90, 400};
        if (screen_) flow = {36, 90, lists ? 846.0f : 1262.0f};
        const Look* last = nullptr;
        end_ = {};
        bool closes = false, leadsBack = false; // by a button in the title's line
        for (Widget& widget : widgets_) {
            const Vector2 size = SizeOf(widget) * scale_;
            if (screen_ && widget.look == &closing && !std::exchange(closes, true)) {
                widget.at = {-48, 40};
                widget.atRight = true;
                continue;
            }
            if (screen_ && widget.look == &back && !std::exchange(leadsBack, true)) {
                widget.at = {48, 40};
                continue;
            }
            const bool aside = lists && IsList(widget);
            widget.at = (aside ? column : flow).Put(size, 8 * scale_, widget.look != last && !aside);
            if (!aside) last = widget.look;
            end_ = {std::max(end_.x, widget.at.x + size.x / 2), std::max(end_.y, widget.at.y + size.y / 2)};
        }
        return end_.y;
    }

    void Write(const Widget& widget) {
        const Vector2 size = SizeOf(widget);
        const std::string place =
            Format("anchors='{0} 1 {0} 1' pivot='0.5 0.5' size='{1} {2}' at='{3} {4}' scale='{5}'",
                   widget.atRight ? 1 : 0, size.x, size.y, widget.at.x, -widget.at.y, scale_);
        if (widget.drawing) {
            text_ += Format("<use template='{0}' name='{1}' {2}/>", widget.drawing->name, widget.name, place);
            return;
        }
        const std::string inside = widget.className.empty() ? "" : "<" + widget.className + "/>";
        text_ += Format("<ui name='{0}' {1}>{2}</ui>", widget.name, place, inside);
    }

    std::string name_, text_, contentOf_;
    std::vector<Widget> widgets_;
    OrderedSet<std::string> names_, inside_; // all of them, and those that are parts of others
    const bool screen_ = ToLower(name_).find("panel") != std::string::npos; // others are cells and parts: small
    float scale_ = 1; // of all widgets, so that they fit on a screen
    Vector2 end_;     // their lower right corner
};

struct NoFiles : engine::AssetSource {
    bool Read(const std::string&, std::string&) const override { return false; }
    std::string Where() const override { return "stand-in "; }
};
} // namespace

bool Layouts::Add(std::string_view templateName, std::string_view widgets) {
    Lists().emplace_back(templateName, widgets);
    return true;
}

std::vector<std::string> Layouts::Names() {
    std::vector<std::string> names;
    for (auto& [name, widgets] : Lists()) names.emplace_back(name);
    std::ranges::sort(names);
    names.erase(std::ranges::unique(names).begin(), names.end());
    return names;
}

std::vector<std::string> Layouts::Widgets(std::string_view templateName) {
    std::vector<std::string> names;
    for (auto& widget : Expanded(templateName))
        if (!widget.name.empty()) names.push_back(widget.name);
    return names;
}

Held<Template> Layouts::Build(std::string_view templateName) {
    if (std::ranges::none_of(Lists(), [&](auto& one) { return one.first == templateName; })) return nullptr;
    const std::string name(templateName);
    Writer writer(name);
    const Held<Template> made = Template::Read({NoFiles(), name, name, writer.Write()});
    if (made) writer.Finish(made->Root());
    return made;
}

[[maybe_unused]] static const bool laidOut = Assets::SetStandIns(&Layouts::Build);
