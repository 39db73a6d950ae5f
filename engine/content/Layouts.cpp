#include "engine/content/Layouts.h"

#include "engine/base/Format.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Strings.h"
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

// What a widget looks like as long as nobody has drawn it. In `inside`, $ stands for its name as words, and
// [button] for that sprite, sliced, if content has it.
struct Look {
    std::string_view className; // also chosen by this class
    Vector2 size;
    std::string_view inside;
};
#define LABEL(name, color, alignment)                                                                                  \
    "<ui name='(" name ")' stretch='8 4 8 2'><TextMesh text='$' size='16' wrap='false' color='" color                  \
    "' alignment='" alignment "' takesTaps='false'{font}/></ui>"
#define CONTENT(layout)                                                                                                \
    "<Image [inset]/><ui name='(viewport)' stretch='0'><Image [inset]/><Mask showGraphic='false'/>"                    \
    "<ui name='{content}' dock='top wide' size='0 100'>" layout "<SizeFitter vertical='Preferred'/></ui></ui>"
constexpr std::string_view font = "commonFont_SDF__cn";
constexpr Look area{"", {100, 52}, ""};
constexpr Look label{"TextMesh", {196, 32}, "<TextMesh text='$' size='18' color='#4a2f3a' alignment='Left'{font}/>"};
constexpr Look button{"Button", {160, 52}, "<Image [button]/>" LABEL("caption", "#fff6e4", "Center")};
constexpr Look closing{"", {50, 50}, "<Image [round_close]/>"};
constexpr Look back{"", {50, 50}, "<Image [round_back]/>"};
constexpr Look image{"Image", {52, 52}, "<Image [inset]/>"};
constexpr Look star{"", {36, 36}, "<Image [star]/>"};
constexpr Look bar{"", {196, 16}, "<Image mode='Filled' color='#7db356'/>"};
constexpr Look raw{"RawImage", {52, 52}, "<RawImage/>"};
constexpr Look effect{"FigureGraphic", {52, 52}, "<FigureGraphic takesTaps='false'/>"};
constexpr Look input{"InputField",
                     {200, 44},
                     "<Image [input]/><InputField label='(text)' hint='(hint)'/>" LABEL("text", "#4a2f3a", "Left")
                         LABEL("hint", "#a99a9e", "Left")};
constexpr Look scroll{
    "ScrollView", {200, 120}, "<ScrollView viewport='(viewport)' content='{content}'/>" CONTENT("<VerticalLayout/>")};
constexpr Look list{
    "RecyclingList",
    {200, 120},
    "<RecyclingList horizontal='false' viewport='(viewport)' content='{content}'/>" CONTENT("<VerticalLayout/>")};
constexpr Look grid{"GridLayout", {200, 52}, "<GridLayout/>"};
constexpr Look slider{"Slider",
                      {200, 36},
                      "<Slider fill='(fill)' handle='(handle)'/>"
                      "<ui name='(bar)' dock='wide' size='0 20'><Image [bar]/><ui name='(room)' stretch='4'>"
                      "<ui name='(fill)' stretch='0'><Image [bar_fill] color='#f2c14e' takesTaps='false'/></ui>"
                      "</ui></ui><ui name='(way)' stretch='18 0 18 0'><ui name='(handle)' size='36 36'>"
                      "<Image [slider_handle] takesTaps='false'/></ui></ui>"};
constexpr Look toggle{"Toggle",
                      {64, 36},
                      "<Image [toggle]/><Toggle mark='(mark)'/>"
                      "<ui name='(mark)' stretch='0'><Image [toggle_on] takesTaps='false'/></ui>"};
constexpr const Look* looks[] = {&label,  &button, &image, &raw,    &effect, &input,
                                 &scroll, &list,   &grid,  &slider, &toggle};
// Those of a kind stand together, in this order.
constexpr const Look* order[] = {&star, &image, &raw, &label, &bar, &slider, &toggle, &input, &button, &grid, &effect};

// The first rule that fits a widget's name counts.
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
    std::string name, className; // no class: by the rules
    Held<Template> fragment;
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
            widget.look = &LookOf(widget);
            widget.fragment = Fragment(widget.name);
            if (widget.fragment) // it may hold others of the list
                for (SceneObject* inner : widget.fragment->Root().Tree())
                    if (inner->Parent()) inside_.insert(inner->Name());
        }
        std::erase_if(widgets_, [&](auto& widget) { return widget.name.empty() || inside_.contains(widget.name); });
        // Lists lie behind the others, and a widget named "Content" is the first one's.
        std::ranges::stable_sort(widgets_, {}, [](auto& widget) {
            return IsList(widget) ? -1 : std::ranges::find(order, widget.look) - std::begin(order);
        });
        while (Arrange() > 716 && screen_ && scale_ > 0.4f) scale_ *= 0.9f;

        for (const Widget& widget : widgets_)
            if (!inside_.contains(widget.name)) Write(widget);
        std::string root = Format("<ui size='{0} {1}'>", end_.x + 12, end_.y + 12);
        std::string ground = "<ui name='(ground)' stretch='0'><Image [row] takesTaps='false'/></ui>";
        if (screen_) {
            root = "<ui stretch='0'>";
            ground = "<ui name='(ground)' stretch='12'><Image [dialog] takesTaps='false'/>"
                     "<ui name='(title)' dock='top wide' size='-160 56'><TextMesh text='$' size='28' color='#fff6e4' "
                     "alignment='Center' takesTaps='false'{font}/></ui></ui>";
        }
        return root + Dressed(ground, name_.substr(0, name_.find("Panel"))) + components + text_ + "</ui>";
    }

private:
    static const Look& LookOf(const Widget& widget) {
        for (const Look* look : looks)
            if (look->className == widget.className) return *look;
        if (widget.className.empty())
            for (const Rule& rule : rules)
                if (rule.Fits(widget.name))
                    return rule.look.className.empty() || FindClass(rule.look.className) ? rule.look : area;
        return area;
    }
    static bool IsList(const Widget& widget) { return widget.look == &scroll || widget.look == &list; }

    Held<Template> Fragment(const std::string& widget) const {
        for (auto& drawn : {name_ + "." + widget, "widget." + widget})
            if (!widget.empty() && Assets::Has(drawn)) return Assets::Load<Template>(drawn);
        return nullptr;
    }

    Vector2 SizeOf(const Widget& widget) const {
        if (widget.fragment)
            return widget.fragment->Root().Rect() ? widget.fragment->Root().Rect()->SizeDelta() : area.size;
        return screen_ && IsList(widget) ? Vector2(400, 280) : widget.look->size;
    }

    // Puts all in rows, each kind in its own; a screen's lists stand in a column to the right. Answers the lower edge.
    float Arrange() {
        struct Flow {
            float left, top, width, x = 0, y = 0, row = 0;
            Vector2 Put(Vector2 size, float gap, bool newRow) {
                if (x > 0 && (newRow || x + size.x > width)) x = 0, y += row + gap, row = 0;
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
                widget.at = {-48, 40}, widget.atRight = true;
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
        if (widget.fragment) {
            text_ += Format("<use template='{0}' name='{1}' {2}/>", widget.fragment->name, widget.name, place);
            return;
        }
        std::string content = "(content)";
        if (IsList(widget) && names_.contains("Content") && inside_.insert("Content").second) content = "Content";
        std::string inside = Dressed(Replace(widget.look->inside, "{content}", content), widget.name);
        if (widget.look == &area && !widget.className.empty()) inside = "<" + widget.className + "/>";
        text_ += Format("<ui name='{0}' {1}>{2}</ui>", widget.name, place, inside);
    }

    // With words, font and sprites in their places.
    static std::string Dressed(std::string inside, std::string_view name) {
        inside = Replace(inside, "{font}", Assets::Has(font) ? Format(" font='{0}'", font) : "");
        for (size_t at = inside.find('['); at != inside.npos; at = inside.find('[', at)) {
            const size_t end = inside.find(']', at);
            const std::string sprite = inside.substr(at + 1, end - at - 1);
            inside.replace(at, end + 1 - at, Assets::Has(sprite) ? Format("sprite='{0}' mode='Sliced'", sprite) : "");
        }
        return Replace(inside, "$", Words(name));
    }

    std::string name_, text_;
    std::vector<Widget> widgets_;
    OrderedSet<std::string> names_, inside_; // all of them, and those that are parts of others
    const bool screen_ = ToLower(name_).find("panel") != std::string::npos; // others are cells and parts: small
    float scale_ = 1; // of all widgets, so that they fit on a screen
    Vector2 end_;     // their lower right corner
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
