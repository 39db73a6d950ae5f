#include "engine/skeleton/SkeletonFile.h"

#include "engine/base/Color.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/content/AssetSource.h"
#include "engine/io/Json.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Texture.h"
#include "engine/skeleton/Skeleton.h"

#include <boost/json/value.hpp>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {
// Sets slopes that make the curve smooth without overshooting any key. If the first and the last value are the same,
// the end leads smoothly into the beginning. Two keys alone are joined by a straight line.
void Smooth(Curve& curve) {
    auto& keys = curve.keys;
    const size_t count = keys.size();
    if (count < 2) return;
    auto steep = [&](size_t i) { // from key i to the next
        const float time = keys[i + 1].time - keys[i].time;
        return time > 0 ? (keys[i + 1].value - keys[i].value) / time : 0;
    };
    if (count == 2) keys[0].in = keys[0].out = keys[1].in = keys[1].out = steep(0);
    const bool round = keys.front().value == keys.back().value;
    for (size_t i = 0; i < count && count > 2; ++i) {
        const bool edge = i == 0 || i == count - 1;
        if (edge && !round) continue;
        const float before = steep(i == 0 ? count - 2 : i - 1), after = steep(edge ? 0 : i);
        if (before * after <= 0) continue; // a turning point is level
        keys[i].in = keys[i].out = 2 * before * after / (before + after);
    }
}

class Reader {
public:
    Reader(const AssetFile& file, Skeleton& skeleton) : file_(file), to_(skeleton) {}

    void Read(const JsonValue& json) {
        std::string drawing;
        const bool drawn = file_.source.Trusted();
        if (drawn && file_.Beside(".svg", drawing)) to_.drawings.push_back(std::move(drawing));
        if (to_.skins.empty()) to_.skins.push_back(New<Skin>({.name = "default"}));
        if (const JsonValue* sharpness = JsonMember(json, "sharpness")) ReadJson(*sharpness, to_.sharpness);
        if (const JsonValue* blend = JsonMember(json, "blend")) ReadJson(*blend, to_.blend);
        if (const JsonValue* inInterface = JsonMember(json, "interface")) ReadJson(*inInterface, to_.inInterface);
        to_.plays = Text(json, "plays", to_.plays);
        to_.sharpness = std::clamp(to_.sharpness, 0.1f, 4.0f);
        to_.blend = std::clamp(to_.blend, 0.0f, 1.0f);
        Each(json, "palette", [this](std::string_view name, const JsonValue& value) { AddPaint(name, Text(value)); });
        Each(json, "bones", [this](std::string_view name, const JsonValue& value) { AddBone(name, Text(value)); });
        Each(json, "build", [this](std::string_view name, const JsonValue& value) { Build(name, value); });
        Each(json, "parts", [this](std::string_view name, const JsonValue& value) { AddPart(name, value); });
        Each(json, "slots", [this](std::string_view name, const JsonValue& value) { AddSlot(name, value); });
        Each(json, "skins", [this](std::string_view name, const JsonValue& value) { AddSkin(name, value); });
        Each(json, "animations", [this](std::string_view name, const JsonValue& value) { AddAnimation(name, value); });
        if (!drawn) ReadSheet();
    }

private:
    using Visit = std::function<void(std::string_view, const JsonValue&)>;
    static void Each(const JsonValue& json, std::string_view member, const Visit& visit) {
        if (const JsonValue* found = JsonMember(json, member)) EachMember(*found, visit);
    }
    static std::string Text(const JsonValue& value) {
        std::string text;
        ReadJson(value, text);
        return text;
    }
    static std::string Text(const JsonValue& json, std::string_view member, std::string otherwise = "") {
        if (const JsonValue* found = JsonMember(json, member)) ReadJson(*found, otherwise);
        return otherwise;
    }
    template <class... A> void Complain(std::string_view pattern, const A&... args) const {
        LogError("{0}: {1}", file_.Place(), Format(pattern, args...));
    }

    // Numbers with commas between them. If there are too few, the last one is used for the rest.
    bool Numbers(std::string_view text, float* to, size_t count) const {
        const auto parts = Split(text, ",");
        for (size_t i = 0; i < count; ++i)
            if (parts.size() > count || !TryParse(parts[std::min(i, parts.size() - 1)], to[i]) ||
                !std::isfinite(to[i])) {
                Complain("\"{0}\" should be {1}", text, count == 1 ? "a number" : "numbers with a comma between them");
                return false;
            }
        return true;
    }
    Vector2 Point(std::string_view text) const { // converts a point of the drawing to the figure's space
        float at[2] = {};
        Numbers(text, at, 2);
        return (Vector2(at[0], -at[1]) - Vector2(to_.origin.x, -to_.origin.y)) / Anatomy::pixelsPerUnit;
    }

    void ReadSheet() { // "head": [its area in the figure, its place on the sheet]
        std::string text;
        JsonValue json;
        if (!file_.Beside(".sheet", to_.sheet) || !file_.Beside(".parts", text) || !ParseJson(text, json)) return;
        EachMember(json, [this](std::string_view name, const JsonValue& value) {
            std::vector<float> v;
            ReadJson(value, v);
            if (v.size() != 8 || !std::ranges::all_of(v, [](float one) { return std::isfinite(one); })) return;
            auto& part = to_.parts[size_t(PartOf(name))];
            part.area = {v[0], v[1], v[2], v[3]};
            part.cut = {v[4], v[5], v[6], v[7]};
        });
    }

    void AddPaint(std::string_view name, const std::string& color) {
        Color32 parsed;
        if (color.size() != 7 || color[0] != '#' || !TryParse(color, parsed))
            return Complain("\"{0}\" is not a colour like #ffe08a", color);
        auto found = std::ranges::find(to_.palette, name, &Anatomy::Paint::name);
        if (found == to_.palette.end())
            to_.palette.push_back({std::string(name), ToLower(color), ToLower(color)});
        else
            found->used = ToLower(color);
    }
    int PartOf(std::string_view name) {
        auto found = std::ranges::find(to_.parts, name, &Anatomy::Part::name);
        if (found == to_.parts.end()) found = to_.parts.insert(found, {.name = std::string(name)});
        return int(found - to_.parts.begin());
    }
    void AddPart(std::string_view name, const JsonValue& value) { // "dagger": {"sprite": "icon_dagger", "at": "40,60"}
        auto& part = to_.parts[size_t(PartOf(name))];
        part.sprite = Text(value, "sprite");
        part.at = Point(Text(value, "at", "0,0"));
    }
    void AddBone(std::string_view name, const std::string& text) { // "hand": "120,140 in arm"
        const auto words = Split(text, " ", true);
        const bool first = to_.bones.empty();
        const int parent = words.size() == 3 && words[1] == "in" ? to_.FindBone(words[2]) : -1;
        if (to_.FindBone(name) >= 0) return Complain("there is a bone \"{0}\" already", name);
        if (first ? words.size() != 1 : parent < 0)
            return Complain("the bone \"{0}\" needs \"x,y in BONE\", not \"{1}\"", name, text);
        if (first) {
            float at[2] = {};
            Numbers(words[0], at, 2);
            to_.origin = {at[0], at[1]};
        }
        const Vector2 joint = Point(words[0]);
        to_.bones.push_back(
            {std::string(name), parent, joint, first ? Vector2() : joint - to_.bones[size_t(parent)].joint});
    }
    void Build(std::string_view name, const JsonValue& value) { // "head": {"move": "0,6", "scale": "0.9"}
        const int found = to_.FindBone(name);
        if (found < 0) return Complain("\"build\" has no bone \"{0}\"", name);
        auto& bone = to_.bones[size_t(found)];
        float move[2] = {0, 0}, scale[2] = {1, 1};
        if (Numbers(Text(value, "move", "0,0"), move, 2))
            bone.offset = (bone.parent < 0 ? Vector2() : bone.joint - to_.bones[size_t(bone.parent)].joint) +
                          Vector2(move[0], move[1]) / Anatomy::pixelsPerUnit;
        if (Numbers(Text(value, "scale", "1"), scale, 2)) bone.scale = {scale[0], scale[1]};
    }
    // "head": "head", or {"bone": "head", "shows": "face"}
    void AddSlot(std::string_view name, const JsonValue& value) {
        const bool full = JsonMember(value, "bone");
        const int bone = to_.FindBone(full ? Text(value, "bone") : Text(value));
        if (bone < 0) return Complain("the slot \"{0}\" is on no bone", name);
        Anatomy::Slot slot{std::string(name), bone, Text(value, "shows", std::string(name))};
        if (const JsonValue* glows = full ? JsonMember(value, "glows") : nullptr) ReadJson(*glows, slot.glows);
        int known = to_.FindSlot(name);
        if (known < 0) {
            known = int(to_.slots.size());
            to_.slots.emplace_back();
        }
        to_.slots[size_t(known)] = slot;
        Offer(known, slot.attachment);
    }
    Ptr<const Attachment> Attach(int slot, std::string_view part) {
        const auto& bone = to_.bones[size_t(to_.slots[size_t(slot)].bone)];
        return New<Attachment>({std::string(part), PartOf(part), bone.joint});
    }
    void Offer(int slot, std::string_view part) { // adds it to the default skin
        if (part.empty() || to_.skins[0]->Find(slot, part)) return;
        Skin skin = *to_.skins[0]; // others may share it
        skin.Set(slot, part, Attach(slot, part));
        to_.skins[0] = New<Skin>(std::move(skin));
    }
    void AddSkin(std::string_view name, const JsonValue& value) { // "armour": {"body": "body_armour"}
        Skin skin{.name = std::string(name)};
        EachMember(value, [&](std::string_view slotName, const JsonValue& shown) {
            const int slot = to_.FindSlot(slotName);
            if (slot < 0) return Complain("the skin \"{0}\" has no slot \"{1}\"", name, slotName);
            if (std::string part = Text(shown); !part.empty())
                return skin.Set(slot, to_.slots[size_t(slot)].attachment, Attach(slot, part));
            EachMember(shown, [&](std::string_view as, const JsonValue& part) { // {"head": {"head": "x", "hurt": "y"}}
                skin.Set(slot, as, Attach(slot, Text(part)));
            });
        });
        auto found = std::ranges::find_if(to_.skins, [&](auto& one) { return one->name == name; });
        if (found == to_.skins.end()) found = to_.skins.insert(found, nullptr);
        *found = New<Skin>(std::move(skin));
    }

    // "0:10 0.5:-20 1:10": times and values.
    template <class Take> void Keys(std::string_view text, float& last, Take take) const {
        float before = -1;
        for (auto& key : Split(text, " ", true)) {
            const size_t colon = key.find(':');
            float time = 0;
            if (colon == key.npos || !TryParse(std::string_view(key).substr(0, colon), time) || !(time >= 0) ||
                !(time < 3600) || time < before) {
                Complain("\"{0}\" in \"{1}\" should be TIME:VALUE, with the times in order", key, text);
                continue;
            }
            before = time;
            last = std::max(last, time);
            take(time, std::string_view(key).substr(colon + 1));
        }
    }
    void Channels(Animation& animation, int target, std::initializer_list<Animation::Property> properties,
                  std::string_view text, float scale) const {
        const size_t count = properties.size();
        std::vector<Curve> curves(count);
        Keys(text, animation.duration, [&](float time, std::string_view values) {
            float v[2] = {};
            if (!Numbers(values, v, count)) return;
            for (size_t i = 0; i < count; ++i) {
                auto& keys = curves[i].keys;
                if (!keys.empty() && keys.back().time == time) time = std::nextafter(time, INFINITY); // a sudden change
                keys.push_back({time, v[i] * scale});
            }
        });
        size_t i = 0;
        for (auto property : properties) {
            Curve& curve = curves[i++];
            Smooth(curve);
            std::erase_if(animation.channels,
                          [&](auto& one) { return one.property == property && one.target == target; });
            if (!curve.keys.empty()) animation.channels.push_back({property, target, std::move(curve)});
        }
    }
    void AddAnimation(std::string_view name, const JsonValue& value) {
        Animation animation{.name = std::string(name)};
        if (const std::string like = Text(value, "like"); !like.empty()) { // a copy of it, except for what follows
            const auto* same = to_.FindAnimation(like);
            if (!same) return Complain("\"{0}\" is like no earlier animation \"{1}\"", name, like);
            animation = *same;
            animation.name = name;
        }
        using enum Animation::Property;
        EachMember(value, [&](std::string_view about, const JsonValue& keys) {
            if (about == "length" || about == "like") return;
            if (about == "events") {
                animation.events.clear();
                return Keys(Text(keys), animation.duration, [&](float time, std::string_view event) {
                    animation.events.push_back({time, std::string(event)});
                });
            }
            const int bone = to_.FindBone(about), slot = to_.FindSlot(about);
            if (std::string turn = Text(keys); !turn.empty() && bone >= 0)
                return Channels(animation, bone, {Turn}, turn, 1);
            EachMember(keys, [&](std::string_view what, const JsonValue& how) {
                const std::string text = Text(how);
                if (what == "turn" && bone >= 0) return Channels(animation, bone, {Turn}, text, 1);
                if (what == "move" && bone >= 0)
                    return Channels(animation, bone, {MoveX, MoveY}, text, 1 / Anatomy::pixelsPerUnit);
                if (what == "scale" && bone >= 0) return Channels(animation, bone, {ScaleX, ScaleY}, text, 1);
                if (what == "alpha" && slot >= 0) return Channels(animation, slot, {Alpha}, text, 1);
                if (what != "shows" || slot < 0)
                    return Complain("\"{0}\" has no \"{1}\" for \"{2}\" to change", about, what, name);
                Animation::Showing showing{slot, {}};
                Keys(text, animation.duration, [&](float time, std::string_view part) {
                    showing.changes.push_back({time, std::string(part)});
                    Offer(slot, part);
                });
                std::erase_if(animation.showings, [&](auto& one) { return one.slot == slot; });
                if (!showing.changes.empty()) animation.showings.push_back(std::move(showing));
            });
            if (bone < 0 && slot < 0) Complain("\"{0}\" moves \"{1}\", which isn't there", name, about);
        });
        if (const JsonValue* length = JsonMember(value, "length")) ReadJson(*length, animation.duration);
        if (!(animation.duration >= 0 && animation.duration < 3600)) animation.duration = 0;
        Keep(std::move(animation));
    }
    void Keep(Animation animation) {
        std::erase_if(animation.events, [&](auto& event) { return event.time > animation.duration; });
        auto found = std::ranges::find(to_.animations, animation.name, &Animation::name);
        if (found == to_.animations.end())
            to_.animations.push_back(std::move(animation));
        else
            *found = std::move(animation);
    }

    const AssetFile& file_;
    Skeleton& to_;
};

using BaseFinder = std::function<Held<Skeleton>(const AssetFile&, const std::string& name)>;

Held<Skeleton> ReadSkeleton(const AssetFile& file, const BaseFinder& findBase) {
    JsonValue json;
    if (!ParseJson(file.bytes, json)) return nullptr;
    auto skeleton = std::make_shared<Skeleton>();
    if (const JsonValue* like = JsonMember(json, "like")) {
        std::string name;
        ReadJson(*like, name);
        auto base = findBase(file, name);
        if (!base) return nullptr;
        static_cast<Anatomy&>(*skeleton) = *base;
        for (auto& part : skeleton->parts) part.area = part.cut = part.uv = {}; // it gets its own picture
    }
    skeleton->name = file.name;
    Reader(file, *skeleton).Read(json);
    if (skeleton->bones.empty()) {
        LogError("{0} has no bones", file.Place());
        return nullptr;
    }
    return skeleton;
}

bool leavesUndrawn = false;

Held<Skeleton> LoadSkeleton(const AssetFile& file) {
    Held<Skeleton> skeleton = ReadSkeleton(file, LoadUndrawn);
    if (skeleton && Graphics::Ready() && !leavesUndrawn) skeleton->Picture(); // rather than during a battle
    return skeleton;
}

Held<Skeleton> ReadAlone(const AssetSource& content, const std::string& name, int depth) {
    constexpr int deepest = 16; // figures might refer to each other in a circle
    const std::string end = "/" + name + ".skeleton";
    const auto path = std::ranges::find_if(content.Files(), [&](auto& one) { return one.ends_with(end); });
    if (depth > deepest || path == content.Files().end()) return nullptr;
    AssetFile file{content, name, *path, ""};
    if (!content.Read(*path, file.bytes)) return nullptr;
    return ReadSkeleton(file, [&](auto&, const std::string& base) { return ReadAlone(content, base, depth + 1); });
}
} // namespace

ASSET_KIND(Skeleton, ".skeleton", LoadSkeleton);

Held<Skeleton> ReadFigureAlone(const AssetSource& content, const std::string& name) {
    return ReadAlone(content, name, 0);
}

Held<Skeleton> LoadUndrawn(const AssetFile& file, const std::string& figure) {
    const bool before = std::exchange(leavesUndrawn, true);
    Held<Skeleton> skeleton = file.Load<Skeleton>(figure); // logs what a loader throws
    leavesUndrawn = before;
    return skeleton;
}

std::vector<std::pair<std::string, std::string>> FigureForBundle(const AssetSource& content, const std::string& path) {
    Skeleton* skeleton = dynamic_cast<Skeleton*>(content.Load(path, typeid(Skeleton)).get());
    const auto texture = skeleton ? skeleton->DrawSheet() : nullptr;
    if (!texture) return {};
    JsonWriter parts;
    parts.BeginObject();
    for (auto& part : skeleton->parts) {
        parts.Key(part.name).BeginList();
        for (const Rect& rect : {part.area, part.cut})
            for (float one : {rect.x, rect.y, rect.width, rect.height}) parts.Write(one);
        parts.EndList();
    }
    parts.EndObject();
    const std::string name = path.substr(0, path.rfind('.'));
    return {{name + ".sheet", texture->EncodePng()}, {name + ".parts", parts.Text()}};
}

} // namespace engine
