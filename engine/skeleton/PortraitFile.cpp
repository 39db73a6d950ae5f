// Sprites cut from figures, so that a head in a list always looks like the one on the board. See docs/art.md.
#include "engine/base/Log.h"
#include "engine/content/AssetSource.h"
#include "engine/content/Data.h"
#include "engine/io/Json.h"
#include "engine/object/Class.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "engine/skeleton/Pose.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonFile.h"

#include <boost/json/value.hpp>

namespace engine {

namespace {
struct View {
    Rect area;
    float width = 0, turn = 0;
    std::string pose;   // the first moment of this animation; "" is at rest
    std::string around; // a bone that the area follows if a variant is built taller or smaller than drawn
    bool lines = false; // only its lines, light on dark like a blueprint
    bool shade = false; // only its shape, dark with a faint line
    struct Members;
};
struct View::Members : MEMBERS(View, area, width, turn, pose, around, lines, shade) {};

using Each = std::function<void(std::string name, const JsonValue& view, const std::string& figure)>;
void EachPortrait(std::string_view bytes, const Each& take) {
    JsonValue json;
    if (!ParseJson(bytes, json)) return;
    const JsonValue *views = JsonMember(json, "views"), *figures = JsonMember(json, "figures");
    if (!views || !figures) return;
    EachMember(*views, [&](std::string_view pattern, const JsonValue& view) {
        EachMember(*figures, [&](std::string_view who, const JsonValue& figure) {
            std::string name;
            ReadJson(figure, name);
            take(Format(pattern, who), view, name);
        });
    });
}

std::vector<std::string> Names(std::string_view bytes) {
    std::vector<std::string> names;
    EachPortrait(bytes, [&](std::string name, const JsonValue&, const std::string&) { names.push_back(name); });
    return names;
}

void PaintAll(std::string& drawing, const std::string& attribute, std::string_view color) {
    const std::string start = attribute + "=\"#";
    for (size_t at = 0; (at = drawing.find(start, at)) != drawing.npos;) {
        at += start.size();
        drawing.replace(at, drawing.find('"', at) - at, color);
    }
}

Held<Skeleton> InTwoColors(const Skeleton& figure, std::string_view fill, std::string_view line) {
    auto plan = std::make_shared<Skeleton>();
    static_cast<Anatomy&>(*plan) = figure;
    for (auto& drawing : plan->drawings) {
        PaintAll(drawing, "fill", fill);
        PaintAll(drawing, "stroke", line);
    }
    return plan;
}

const Type& viewType = TypeOf<View>(); // at the start, since only the main thread may register a type

// The figure, posed for the view.
struct Sitting {
    View view;
    Held<Skeleton> skeleton;
    Pose pose;

    Sitting(const AssetFile& file, const JsonValue& json, Held<Skeleton> figure) : skeleton(std::move(figure)) {
        SettingReader(file).Read(viewType, &view, TreeOf(json));
        if (view.lines) skeleton = InTwoColors(*skeleton, "27305c", "9fdcff");
        if (view.shade) skeleton = InTwoColors(*skeleton, "241e3a", "7a6c98");
        pose.SetSkeleton(skeleton);
        if (const int bone = skeleton->FindBone(view.around); bone >= 0) GoWith(bone);
        if (auto* animation = skeleton->FindAnimation(view.pose)) pose.Apply(*animation, 0);
    }

    void GoWith(int bone) {
        auto drawn = [this](Vector2 at) { return skeleton->origin + Vector2(at.x, -at.y) * Anatomy::pixelsPerUnit; };
        const auto& place = pose.PlaceOf(bone);
        const Vector2 from = drawn(skeleton->bones[size_t(bone)].joint), scale(place.x.x, place.y.y);
        view.area = Rect::Between(drawn(place.at) + (view.area.Min() - from) * scale,
                                  drawn(place.at) + (view.area.Max() - from) * scale);
    }
};

Held<Texture> Draw(const AssetFile& file, const std::string& wanted) {
    Held<Texture> picture;
    EachPortrait(file.bytes, [&](const std::string& name, const JsonValue& json, const std::string& figure) {
        if (name != wanted) return;
        const auto found = LoadUndrawn(file, figure);
        if (!found) return LogError("{0}: there is no figure \"{1}\"", file.Place(), figure);
        auto [view, skeleton, pose] = Sitting(file, json, found);
        if (!view.pose.empty() && !skeleton->FindAnimation(view.pose))
            LogError("{0}: {1} has no animation \"{2}\"", file.Place(), figure, view.pose);
        if (!view.around.empty() && skeleton->FindBone(view.around) < 0)
            LogError("{0}: {1} has no bone \"{2}\"", file.Place(), figure, view.around);
        picture = skeleton->DrawStill(pose, view.area, view.width, view.turn);
    });
    return picture;
}

Held<Sprite> LoadPortrait(const AssetFile& file) {
    auto picture = Draw(file, file.name);
    return picture ? Sprite::Packed(picture, file.name) : nullptr;
}
} // namespace

ASSET_COLLECTION(Sprite, ".portraits", LoadPortrait, Names);

std::vector<std::string> DrawingsOfPortraits(const AssetSource& content, const std::string& path) {
    std::vector<std::string> all;
    AssetFile file{content, "", path, ""};
    if (!content.Read(path, file.bytes)) return all;
    EachPortrait(file.bytes, [&](const std::string&, const JsonValue& json, const std::string& figure) {
        const auto found = ReadFigureAlone(content, figure);
        if (!found) return;
        auto [view, skeleton, pose] = Sitting(file, json, found);
        all.push_back(DrawingOfStill(*skeleton, pose, view.area, view.width, view.turn));
    });
    return all;
}

std::vector<std::pair<std::string, std::string>> PortraitsForBundle(const AssetSource& content,
                                                                    const std::string& path) {
    std::vector<std::pair<std::string, std::string>> files;
    AssetFile file{content, "", path, ""};
    if (!content.Read(path, file.bytes)) return files;
    for (auto& name : Names(file.bytes))
        if (auto picture = Draw(file, name))
            files.emplace_back(path.substr(0, path.rfind('/') + 1) + name + ".png", picture->EncodePng());
    return files;
}

} // namespace engine
