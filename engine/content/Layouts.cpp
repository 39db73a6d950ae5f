#include "engine/content/Layouts.h"

#include "engine/base/Format.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/object/ClassInfo.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

#include <algorithm>

namespace engine {

namespace {
std::vector<std::pair<std::string_view, std::string_view>>& Lists() {
    static auto* lists = new std::vector<std::pair<std::string_view, std::string_view>>;
    return *lists;
}

// What a widget looks like as long as nobody has drawn it. In `inside`, $ stands for its name without the beginning.
struct Look {
    std::string_view className; // also chosen by this class
    Vector2 size;
    std::string_view inside;
};
#define LABEL(name, alignment)                                                                                         \
    "<ui name='(" name ")' stretch='8 2 8 2'><TextMesh text='$' size='18' alignment='" alignment                       \
    "' takesTaps='false'{font}/></ui>"
#define CONTENT(layout)                                                                                                \
    "<Image color='#ffffff18'/><ui name='(viewport)' stretch='0'><Image/><Mask showGraphic='false'/>"                  \
    "<ui name='{content}' dock='top wide' size='0 100'>" layout "<SizeFitter vertical='Preferred'/></ui></ui>"
constexpr std::string_view font = "commonFont_SDF__cn";
constexpr Look area{"", {100, 52}, ""};
constexpr Look label{"TextMesh", {180, 32}, "<TextMesh text='$' size='20' alignment='Left'{font}/>"};
constexpr Look button{"Button", {160, 52}, "<Image color='#4f78b5'/>" LABEL("caption", "Center")};
constexpr Look image{"Image", {64, 52}, "<Image color='#8fa3bf90'/>"};
constexpr Look raw{"RawImage", {64, 52}, "<RawImage color='#8fbf9e90'/>"};
constexpr Look effect{"SkeletonGraphic", {64, 52}, "<SkeletonGraphic/>"};
constexpr Look input{"InputField",
                     {200, 44},
                     "<Image color='#26344a'/><InputField label='(text)' hint='(hint)'/>" LABEL("text", "Left")
                         LABEL("hint", "Left")};
constexpr Look scroll{
    "ScrollView", {200, 120}, "<ScrollView viewport='(viewport)' content='{content}'/>" CONTENT("<VerticalLayout/>")};
constexpr Look list{
    "RecyclingList",
    {200, 120},
    "<RecyclingList horizontal='false' viewport='(viewport)' content='{content}'/>" CONTENT("<VerticalLayout/>")};
constexpr Look grid{"GridLayout", {200, 52}, "<GridLayout/>"};
constexpr Look slider{"Slider",
                      {200, 32},
                      "<Image color='#26344a'/><Slider fill='(fill)' handle='(handle)'/>"
                      "<ui name='(fill)' stretch='0'><Image color='#4f78b5' takesTaps='false'/></ui>"
                      "<ui name='(handle)' size='16 40'><Image color='#ffffff' takesTaps='false'/></ui>"};
constexpr Look toggle{"Toggle",
                      {52, 52},
                      "<Image color='#26344a'/><Toggle mark='(mark)'/>"
                      "<ui name='(mark)' stretch='10'><Image color='#e8c15a' takesTaps='false'/></ui>"};
constexpr const Look* looks[] = {&label,  &button, &image, &raw,    &effect, &input,
                                 &scroll, &list,   &grid,  &slider, &toggle};

// The first rule that fits a widget's name counts.
struct Rule {
    enum Where { Begins, Contains } where;
    std::string_view part;
    const Look& look;
};
constexpr Rule rules[] = {
    {Rule::Begins, "lbl_", label},      {Rule::Begins, "stl_str_", label},    {Rule::Begins, "btn_", button},
    {Rule::Begins, "inp_", input},      {Rule::Begins, "raw_", raw},          {Rule::Begins, "ui_eff_", effect},
    {Rule::Begins, "eff_", effect},     {Rule::Begins, "obj_", area},         {Rule::Begins, "point_", area},
    {Rule::Begins, "pos_", area},       {Rule::Contains, "rankScroll", list}, {Rule::Contains, "Scrollbar", area},
    {Rule::Contains, "Scroll", scroll}, {Rule::Contains, "Grid", grid},       {Rule::Contains, "Slider", slider},
    {Rule::Contains, "Toggle", toggle}, {Rule::Begins, "spr_", image},        {Rule::Contains, "mask", image},
};

struct Widget {
    std::string name, className; // no class: by the rules
    Held<Template> fragment;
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
            if (name.ends_with('_')) name.pop_back(); // kept apart from a reserved word
            if (name.find("{0}") == name.npos)
                add(name, className);
            else
                for (char digit = '0'; digit <= '9'; ++digit)
                    add(Replace(name, "{0}", std::string_view(&digit, 1)), className);
        }
    }
    return all;
}

// Writes the template as a text, which is then read like any other.
class Writer {
public:
    explicit Writer(std::string_view name) : name_(name), widgets_(Expanded(name)) {}

    std::string Write() {
        std::string components;
        for (Widget& widget : widgets_) {
            if (widget.name.empty()) components += "<" + widget.className + "/>";
            names_.insert(widget.name);
            widget.fragment = Fragment(widget.name);
            if (widget.fragment) // it may hold others of the list
                for (SceneObject* inner : widget.fragment->Root().Tree())
                    if (inner->Parent()) inside_.insert(inner->Name());
        }
        // Lists lie behind the others, and a widget named "Content" is the first one's.
        std::ranges::stable_partition(widgets_, [](auto& widget) { return IsList(LookOf(widget)); });
        for (const Widget& widget : widgets_)
            if (!widget.name.empty() && !inside_.contains(widget.name)) Write(widget);
        if (screen_)
            return "<ui stretch='0'><Image color='#10182090' takesTaps='false'/>" + components + text_ + "</ui>";
        return Format("<ui size='{0} {1}'>", right_, y_ + row_) + components + text_ + "</ui>";
    }

private:
    static const Look& LookOf(const Widget& widget) {
        for (const Look* look : looks)
            if (look->className == widget.className) return *look;
        if (widget.className.empty())
            for (auto& [where, part, look] : rules)
                if (where == Rule::Begins ? widget.name.starts_with(part) : widget.name.find(part) != std::string::npos)
                    return FindClass(look.className) ? look : area;
        return area;
    }
    static bool IsList(const Look& look) { return &look == &scroll || &look == &list; }

    Held<Template> Fragment(const std::string& widget) const {
        for (auto& drawn : {name_ + "." + widget, "widget." + widget})
            if (!widget.empty() && Assets::Has(drawn)) return Assets::Load<Template>(drawn);
        return nullptr;
    }

    void Write(const Widget& widget) {
        const Look& look = LookOf(widget);
        if (widget.fragment) {
            UIRect* rect = widget.fragment->Root().Rect();
            text_ += Format("<use template='{0}' name='{1}' {2}/>", widget.fragment->name, widget.name,
                            rect ? Place(rect->SizeDelta()) : "");
            return;
        }
        std::string content = "(content)";
        if (IsList(look) && names_.contains("Content") && inside_.insert("Content").second) content = "Content";
        std::string inside = Replace(look.inside, "{content}", content);
        inside = Replace(inside, "{font}", Assets::Has(font) ? Format(" font='{0}'", font) : "");
        inside = Replace(inside, "$", widget.name.substr(widget.name.find('_') + 1));
        if (&look == &area && !widget.className.empty()) inside = "<" + widget.className + "/>";
        text_ += Format("<ui name='{0}' {1}>{2}</ui>", widget.name, Place(look.size), inside);
    }

    // In rows, from the top left corner on.
    std::string Place(Vector2 size) {
        constexpr float gap = 6;
        if (x_ > 0 && x_ + size.x > (screen_ ? 1334 : 400)) x_ = 0, y_ += row_ + gap, row_ = 0;
        const float x = x_ + size.x / 2, y = -y_ - size.y / 2;
        x_ += size.x + gap;
        row_ = std::max(row_, size.y);
        right_ = std::max(right_, x + size.x / 2);
        return Format("anchors='0 1 0 1' pivot='0.5 0.5' size='{0} {1}' at='{2} {3}'", size.x, size.y, x, y);
    }

    std::string name_, text_;
    std::vector<Widget> widgets_;
    OrderedSet<std::string> names_, inside_; // all of them, and those that are parts of others
    const bool screen_ = ToLower(name_).find("panel") != std::string::npos; // others are cells and parts: small
    float x_ = 0, y_ = 0, row_ = 0, right_ = 0;
};

struct NoFiles : AssetSource {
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
    return Template::Read({NoFiles(), name, name, Writer(name).Write()});
}

} // namespace engine
