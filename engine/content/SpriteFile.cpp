#include "engine/content/SpriteFile.h"

#include "engine/base/Log.h"
#include "engine/content/Data.h"
#include "engine/object/Class.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/SharedTexture.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/SvgPicture.h"

#include <boost/json/value.hpp>

namespace engine {

namespace {
struct Shape {
    Rect area; // of an atlas, from the top left corner
    Vector2 pivot{0.5f, 0.5f};
    Vector4 border;
    float pixelsPerUnit = 100;
    struct Members;
};
struct Shape::Members : MEMBERS(Shape, area, pivot, border, pixelsPerUnit) {};

Shape ReadShape(const AssetFile& file, const Data& data) {
    Shape shape;
    SettingReader(file).Read(TypeOf<Shape>(), &shape, data);
    return shape;
}

void Apply(const Shape& shape, Sprite& sprite) {
    sprite.pivot = shape.pivot;
    sprite.border = shape.border;
    sprite.pixelsPerUnit = shape.pixelsPerUnit;
}

constexpr std::string_view saidBySvg[] = {"pivot", "border", "pixelsPerUnit"}; // <svg data-border="8 8 8 8" ...>

// An SVG has the settings in itself, other pictures in a file beside them.
Shape ShapeOf(const AssetFile& file) {
    Data found;
    std::string text, error;
    JsonValue json;
    if (file.path.ends_with(".svg")) {
        Data svg;
        ReadXml(file.bytes, svg, error);
        for (std::string_view name : saidBySvg)
            if (const Data* said = svg.Find("data-" + std::string(name)))
                found.parts.push_back({std::string(name), said->text, said->line, true, {}});
    } else if (file.Beside(".sprite", text)) {
        if (ParseJson(text, json))
            found = TreeOf(json);
        else
            LogError("The file .sprite beside {0} is not valid JSON", file.Place());
    }
    return ReadShape(file, found);
}

constexpr size_t largeDrawing = 4000; // bytes; without graphics, an SVG this large is only drawn when needed

Held<Texture> LoadTexture(const AssetFile& file) {
    if (!file.path.ends_with(".svg")) return Texture::Decode(file.bytes);
    if (!file.source.Trusted()) return nullptr;
    return Graphics::Ready() || file.bytes.size() < largeDrawing ? Texture::DrawSvg(file.bytes)
                                                                 : Texture::DrawSvgLater(file.bytes);
}

// {"width": 512, "height": 512}: what a camera draws into and a raw image shows.
Held<Texture> LoadTarget(const AssetFile& file) {
    JsonValue json;
    if (!ParseJson(file.bytes, json)) return nullptr;
    int width = 0, height = 0;
    if (const JsonValue* value = JsonMember(json, "width")) ReadJson(*value, width);
    if (const JsonValue* value = JsonMember(json, "height")) ReadJson(*value, height);
    if (std::min(width, height) < 1 || std::max(width, height) > Texture::largest) return nullptr;
    return MakeAsset<Texture>(file.name, width, height);
}

Held<Sprite> LoadFromAtlas(const AssetFile& file) {
    JsonValue json;
    if (!ParseJson(file.bytes, json)) return nullptr;
    const JsonValue *picture = JsonMember(json, "picture"), *sprites = JsonMember(json, "sprites");
    const JsonValue* one = sprites ? JsonMember(*sprites, file.name) : nullptr;
    auto texture = file.Load<Texture>(picture ? TreeOf(*picture).text : "");
    if (!one || !texture) return nullptr;
    const Shape shape = ReadShape(file, TreeOf(*one)); // the others are read when needed
    auto sprite = Sprite::Whole(texture, file.name);
    sprite->area = shape.area;
    sprite->area.y = float(texture->Height()) - shape.area.y - shape.area.height;
    Apply(shape, *sprite);
    return sprite;
}

// A large drawing keeps its own texture, which it shares with the sprites that an atlas cuts out of it.
bool IsLargeDrawing(const AssetFile& file) {
    if (!file.path.ends_with(".svg") || !file.source.Trusted()) return false;
    const auto [width, height] = SvgPicture::SizeOf(file.bytes);
    return !SharedTexture::Takes(width, height);
}

Held<Sprite> LoadSprite(const AssetFile& file) {
    auto picture = IsLargeDrawing(file) ? file.Load<Texture>(file.path) : LoadTexture(file);
    if (!picture) return nullptr;
    auto sprite = Sprite::Packed(picture, file.name);
    Apply(ShapeOf(file), *sprite);
    return sprite;
}

std::vector<std::string> NamesInAtlas(std::string_view bytes) {
    std::vector<std::string> names;
    JsonValue json;
    if (ParseJson(bytes, json))
        if (const JsonValue* sprites = JsonMember(json, "sprites"))
            EachMember(*sprites, [&](std::string_view name, const JsonValue&) { names.emplace_back(name); });
    return names;
}
} // namespace

ASSET_KIND(Texture, ".png .jpg .jpeg .svg", LoadTexture);
[[maybe_unused]] static const bool targets = RegisterAssetKind(typeid(Texture), ".target", LoadAs<Texture, LoadTarget>);
ASSET_KIND(Sprite, ".png .jpg .jpeg .svg", LoadSprite);
ASSET_COLLECTION(Sprite, ".atlas", LoadFromAtlas, NamesInAtlas);

std::vector<std::pair<std::string, std::string>> DrawnForBundle(const std::string& path, const std::string& svg) {
    Held<Texture> picture = Texture::DrawSvg(svg);
    if (!picture) return {{path, svg}}; // the error appears when it is loaded
    const std::string name = path.substr(0, path.rfind('.'));
    Data root;
    std::string error;
    ReadXml(svg, root, error);
    JsonWriter sprite;
    sprite.BeginObject();
    for (std::string_view part : saidBySvg)
        if (const Data* said = root.Find("data-" + std::string(part))) sprite.Key(part).Write(said->text);
    sprite.EndObject();
    return {{name + ".png", picture->EncodePng()}, {name + ".sprite", sprite.Text()}};
}

} // namespace engine
