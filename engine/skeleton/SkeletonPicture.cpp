// Renders the parts of a figure's drawing, each cropped to its edges, and packs them into one texture.
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/picture/DrawnAside.h"
#include "engine/picture/Packing.h"
#include "engine/picture/Patchwork.h"
#include "engine/picture/SharedTexture.h"
#include "engine/picture/Sprite.h"
#include "engine/skeleton/Pose.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonFile.h"

#include <pugixml.hpp>

#include <algorithm>
#include <map>
#include <numeric>
#include <sstream>

namespace engine {

namespace {
// The painted area of a part, with an empty pixel around it, so that its edges stay smooth when it turns.
struct Cut {
    std::shared_ptr<const PixelRuns> painted;
    int width = 0, height = 0;
    Vector2 corner;  // bottom left, in the figure's space
    float scale = 1; // units per pixel

    Cut() = default;
    Cut(std::shared_ptr<const PixelRuns> runs, Vector2 cornerOfWhole, float unitsAPixel) {
        if (runs->width == 0) return;
        painted = std::move(runs);
        width = painted->width + 2;
        height = painted->height + 2;
        scale = unitsAPixel;
        corner = cornerOfWhole + Vector2(float(painted->left - 1), float(painted->bottom - 1)) * scale;
    }
};

struct Drawings {
    const Anatomy& anatomy;
    std::vector<pugi::xml_document> all;

    explicit Drawings(const Anatomy& from) : anatomy(from), all(from.drawings.size()) {
        for (size_t i = 0; i < all.size(); ++i)
            if (!all[i].load_string(Repainted(from.drawings[i]).c_str()))
                LogError("A figure's drawing is not valid XML");
    }
    std::string Repainted(std::string text) const {
        for (size_t at = text.find('#'); at != text.npos; at = text.find('#', at + 1))
            for (auto& paint : anatomy.palette)
                if (EqualNoCase(std::string_view(text).substr(at, 7), paint.drawn)) {
                    text.replace(at, 7, paint.used);
                    break;
                }
        return text;
    }

    pugi::xml_node Find(const std::string& part) const { // in the latest drawing that has it
        for (size_t i = all.size(); i-- > 0;)
            if (auto group = all[i].child("svg").find_child_by_attribute("g", "id", part.c_str())) return group;
        return {};
    }
    static void AddShared(const pugi::xml_node& svg, pugi::xml_node& to) {
        for (auto& child : svg.children())
            if (std::string_view(child.name()) == "defs" || std::string_view(child.name()) == "style")
                to.append_copy(child);
    }
    static std::string Text(const pugi::xml_document& drawing) {
        std::ostringstream text;
        drawing.save(text, "", pugi::format_raw);
        return text.str();
    }

    // The transform of a part from where it is drawn to its bone's current place.
    std::string Moved(const Pose::Place& bone, Vector2 joint) const {
        const Vector2 corner = Vector2(-anatomy.origin.x, anatomy.origin.y) / Anatomy::pixelsPerUnit;
        const Vector2 shift = (bone.Point(corner - joint) - corner) * Anatomy::pixelsPerUnit;
        return Format("matrix({0} {1} {2} {3} {4} {5})", bone.x.x, -bone.x.y, -bone.y.x, bone.y.y, shift.x, -shift.y);
    }

    // An SVG of what the slots show, from back to front.
    std::string Still(Pose& pose, const Rect& area, float width, float turn) const {
        pugi::xml_document whole;
        pugi::xml_node root = whole.append_child("svg");
        root.append_attribute("xmlns") = "http://www.w3.org/2000/svg";
        root.append_attribute("width") = width;
        root.append_attribute("height") = width * area.height / area.width;
        root.append_attribute("viewBox") = Format("{0} {1} {2} {3}", area.x, area.y, area.width, area.height).c_str();
        for (auto& drawing : all) AddShared(drawing.child("svg"), root);
        pugi::xml_node turned = root.append_child("g");
        const Vector2 middle = area.Center();
        turned.append_attribute("transform") = Format("rotate({0} {1} {2})", -turn, middle.x, middle.y).c_str();
        for (size_t slot = 0; slot < anatomy.slots.size(); ++slot) {
            const auto& shown = pose.Shown(int(slot));
            const pugi::xml_node group = shown ? Find(shown->part) : pugi::xml_node();
            if (!group) continue;
            pugi::xml_node moved = turned.append_child("g");
            moved.append_attribute("transform") = Moved(pose.PlaceOf(anatomy.slots[slot].bone), shown->joint).c_str();
            moved.append_copy(group).remove_attribute("display");
        }
        return Text(whole);
    }

    // The drawing with only this group and what groups share; empty if there is no such group.
    std::string Alone(const std::string& part) const {
        const pugi::xml_node group = Find(part);
        if (!group) return "";
        const pugi::xml_node svg = group.parent();
        pugi::xml_document alone;
        pugi::xml_node root = alone.append_child("svg");
        for (auto& attribute : svg.attributes()) root.append_copy(attribute);
        AddShared(svg, root);
        root.append_copy(group).remove_attribute("display"); // spare parts are hidden in the drawing
        return Text(alone);
    }

    DrawnAside Begin(const std::string& part) const { return {Alone(part), anatomy.sharpness, PixelRuns::Painted}; }

    bool Render(const DrawnAside& part, Cut& cut) const {
        const auto painted = part.Runs();
        if (!painted) return false;
        const float height = float(painted->wholeHeight) / anatomy.sharpness;
        const Vector2 corner = Vector2(-anatomy.origin.x, anatomy.origin.y - height) / Anatomy::pixelsPerUnit;
        cut = {painted, corner, 1 / (Anatomy::pixelsPerUnit * anatomy.sharpness)};
        return true;
    }
};

bool FromSprite(const Anatomy::Part& part, Cut& cut) {
    const auto sprite = Assets::Load<Sprite>(part.sprite);
    if (!sprite || !sprite->texture || sprite->texture->Pixels().empty()) return false;
    const Texture& texture = *sprite->texture;
    const int left = int(sprite->area.x), bottom = int(sprite->area.y);
    const int width = std::max(0, std::min(int(sprite->area.width), texture.Width() - left));
    const int height = std::min(int(sprite->area.height), texture.Height() - bottom);
    const auto rowAt = [&](int y) {
        return std::span(texture.Pixels().begin() + (bottom + y) * texture.Width() + left, size_t(width));
    };
    const float scale = 1 / sprite->pixelsPerUnit;
    const Vector2 corner = part.at - sprite->pivot * sprite->Size() * scale;
    cut = {std::make_shared<PixelRuns>(height, rowAt, PixelRuns::Painted), corner, scale};
    return true;
}

// Transparent pixels cost the card as much as others. So a large part that is mostly transparent is drawn in pieces,
// each a few rows high and as wide as what is painted there, plus a pixel on each side. Pieces above each other share
// all corners on the line between them: otherwise the card would miss or repeat pixels there when the part is turned.
void DrawInPieces(const Cut& cut, Skeleton::Part& part) {
    constexpr int rows = 16, large = 256 * 256;
    part.corners.clear();
    part.triangles.clear();
    if (!cut.painted || cut.width * cut.height < large) return;
    std::vector<std::vector<std::pair<int, int>>> bands(size_t((cut.height + rows - 1) / rows));
    cut.painted->EachPainted([&](int y, int from, int to) { // the cut has an empty pixel around it
        for (int band : {y / rows, (y + 2) / rows}) bands[size_t(band)].emplace_back(from, to + 2);
    });

    struct Piece {
        int band, from, to;
    };
    std::vector<Piece> pieces;
    std::map<std::pair<int, int>, uint32_t> corners; // their indices by line and x; line 0 is below band 0
    int drawn = 0;
    for (int band = 0; auto& painted : bands) {
        std::ranges::sort(painted);
        for (auto next = painted.begin(); next != painted.end();) {
            auto [from, to] = *next;
            while (++next != painted.end() && next->first <= to) to = std::max(to, next->second);
            pieces.push_back({band, from, to});
            for (int line : {band, band + 1})
                for (int x : {from, to}) corners[{line, x}] = 0;
            drawn += (to - from) * rows;
        }
        ++band;
    }
    if (drawn > cut.width * cut.height / 2) return;

    for (auto& [at, index] : corners) {
        index = uint32_t(part.corners.size());
        const auto [line, x] = at;
        part.corners.push_back(Vector2(float(x), float(std::min(line * rows, cut.height))) /
                               Vector2(float(cut.width), float(cut.height)));
    }
    for (auto [band, from, to] : pieces) {
        uint32_t low = corners[{band, from}], high = corners[{band + 1, from}];
        const uint32_t lowEnd = corners[{band, to}], highEnd = corners[{band + 1, to}];
        while (low < lowEnd || high < highEnd) { // from left to right: long thin triangles would cost more
            const bool up = low == lowEnd || (high < highEnd && part.corners[high + 1].x < part.corners[low + 1].x);
            uint32_t& next = up ? high : low;
            part.triangles.insert(part.triangles.end(), {low, high, next + 1});
            ++next;
        }
    }
}

// Packs the parts into one texture, in rows, the tallest first.
Held<Texture> Lay(const std::vector<Cut>& cuts, std::vector<Vector2>& places) {
    std::vector<size_t> order(cuts.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return cuts[i].height; });
    int area = 0, side = 0;
    for (auto& cut : cuts) {
        area += cut.width * cut.height;
        side = std::max(side, cut.width);
    }
    // All begin at odd pixels, so that none gets into another when the texture is halved.
    const auto even = [](int length) { return (length + 1) / 2 * 2; };
    side = even(std::max(side + 1, int(std::sqrt(float(area) * 1.1f))));
    places.resize(cuts.size());
    int x = 1, y = 1, rowHeight = 0;
    for (size_t i : order) {
        if (x + cuts[i].width > side) {
            x = 1;
            y += rowHeight;
            rowHeight = 0;
        }
        places[i] = {float(x), float(y)};
        x += even(cuts[i].width);
        rowHeight = std::max(rowHeight, even(cuts[i].height));
    }
    const int height = y + rowHeight + 1;
    if (area == 0 || std::max(side, height) > Texture::largest) return nullptr;
    std::vector<Patchwork::Patch> patches;
    for (size_t i = 0; i < cuts.size(); ++i)
        if (cuts[i].painted) patches.push_back({cuts[i].painted, int(places[i].x) + 1, int(places[i].y) + 1});
    return MakeAsset<Patchwork>("figure", side, height, std::move(patches));
}
} // namespace

std::vector<std::string> DrawingsOfParts(const Skeleton& figure) {
    const Drawings drawn(figure);
    std::vector<std::string> all;
    for (auto& part : figure.parts)
        if (part.sprite.empty()) all.push_back(drawn.Alone(part.name));
    return all;
}

Held<Texture> Skeleton::DrawSheet() {
    const Drawings drawn(*this);
    std::vector<Cut> cuts(parts.size());
    std::vector<DrawnAside> drawings(parts.size());
    for (size_t i = 0; i < parts.size(); ++i)
        if (parts[i].sprite.empty()) drawings[i] = drawn.Begin(parts[i].name);
    for (size_t i = 0; i < parts.size(); ++i) {
        const bool found = drawings[i] ? drawn.Render(drawings[i], cuts[i]) : FromSprite(parts[i], cuts[i]);
        if (!found) LogError("The figure {0} has no picture of its part \"{1}\"", name, parts[i].name);
    }
    std::vector<Vector2> places;
    auto texture = Lay(cuts, places);
    for (size_t i = 0; i < parts.size(); ++i) {
        const Vector2 size(float(cuts[i].width), float(cuts[i].height));
        parts[i].cut = Rect::Between(places[i], places[i] + size);
        parts[i].area = Rect::Between(cuts[i].corner, cuts[i].corner + size * cuts[i].scale);
        DrawInPieces(cuts[i], parts[i]);
    }
    return texture;
}

std::string DrawingOfStill(const Skeleton& figure, Pose& pose, const Rect& area, float width, float turn) {
    if (figure.drawings.empty() || !(area.width > 0) || !(area.height > 0) || !(width >= 1)) return "";
    return Drawings(figure).Still(pose, area, width, turn);
}

Held<Texture> Skeleton::DrawStill(Pose& pose, const Rect& area, float width, float turn) const {
    return Texture::DrawSvg(DrawingOfStill(*this, pose, area, width, turn));
}

Held<Skeleton> Skeleton::Repacked(Ptr<const Skin> skin, int largest, int gap) {
    const Held<Texture> whole = Picture()->texture;
    std::vector<size_t> kept;
    std::vector<TexturePart> cuts;
    for (size_t i = 0; i < parts.size() && whole; ++i) {
        auto shows = [i](auto& entry) { return entry.attachment && size_t(entry.attachment->index) == i; };
        if (parts[i].area.width <= 0 || std::ranges::none_of(skin->entries, shows)) continue;
        kept.push_back(i);
        cuts.push_back({whole, parts[i].uv});
    }
    const Packing packing = Pack(cuts, gap, 32, largest);
    if (!packing.texture) return nullptr;

    auto made = MakeAsset<Skeleton>(name);
    static_cast<Anatomy&>(*made) = *this;
    made->skins.push_back(std::move(skin));
    made->picture_ = Sprite::Whole(packing.texture, name);
    for (Part& part : made->parts) part.area = {};
    for (size_t i = 0; i < kept.size(); ++i) {
        made->parts[kept[i]].area = parts[kept[i]].area;
        made->parts[kept[i]].uv = packing.uvs[i];
    }
    return made;
}

const Held<Sprite>& Skeleton::Picture() {
    if (picture_.Share()) return picture_;
    auto texture = sheet.empty() ? DrawSheet() : Texture::Decode(sheet);
    picture_ = Sprite::Packed(texture, name); // even without a picture, so that it isn't tried again
    if (!texture) return picture_;
    const Rect whole = picture_->UV();
    const Vector2 pixel = whole.Size() / picture_->Size();
    for (Part& part : parts) {
        const Vector2 from = whole.Min() + part.cut.Min() * pixel;
        part.uv = Rect::Between(from, from + part.cut.Size() * pixel);
    }
    return picture_;
}

Texture* Skeleton::TextureFor(float pixelsPerUnit) {
    Texture* whole = Picture()->texture.get();
    if (!whole || pixelsPerUnit >= 0.6f * Anatomy::pixelsPerUnit * sharpness) return whole;
    if (half_) return half_.get();
    // Pieces are cut too close to what is painted for that, and a shared texture has other pictures, too.
    const auto inPieces = [](const Part& part) { return !part.triangles.empty(); };
    if (dynamic_cast<SharedTexture*>(whole) || std::ranges::any_of(parts, inPieces)) return whole;
    half_ = whole->Halved();
    return half_.get();
}

} // namespace engine
