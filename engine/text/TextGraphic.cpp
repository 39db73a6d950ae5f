#include "engine/text/TextGraphic.h"

#include "engine/base/Strings.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"
#include "engine/picture/Texture.h"
#include "engine/text/FontFile.h"
#include "engine/text/LetterAtlas.h"

#include <algorithm>

namespace engine {

CLASS(TextGraphic, Base<Graphic>, Implements<Measured>, Member<&TextGraphic::text>, Member<&TextGraphic::font>,
      Member<&TextGraphic::size>, Member<&TextGraphic::alignment>, Member<&TextGraphic::wrap>,
      Member<&TextGraphic::ellipsis>, Member<&TextGraphic::rich>, Member<&TextGraphic::bold>,
      Member<&TextGraphic::alignByGeometry>, Member<&TextGraphic::lineSpacing>, Member<&TextGraphic::visible>,
      Call<&TextGraphic::SetText>, Call<&TextGraphic::PreferredWidth>, Call<&TextGraphic::PreferredHeight>);

void TextGraphic::SetText(std::string value) {
    if (value == text) return;
    text = std::move(value);
    Changed();
}
void TextGraphic::SetFont(Held<Font> value) {
    if (value == font) return;
    font = std::move(value);
    Changed();
}
void TextGraphic::SetSize(float value) {
    if (value == size) return;
    size = value;
    Changed();
}
void TextGraphic::SetAlignment(TextAlignment value) {
    alignment = value;
    VerticesChanged();
}
void TextGraphic::SetWrap(bool value) {
    if (value == wrap) return;
    wrap = value;
    Changed();
}
void TextGraphic::SetRich(bool value) {
    if (value == rich) return;
    rich = value;
    Changed();
}
void TextGraphic::SetVisible(int units) {
    if (units == visible) return;
    visible = units;
    VerticesChanged();
}

TextLayout& TextGraphic::Prepare(std::string_view shown) const {
    layout_.Set(shown, {.font = font,
                        .size = size,
                        .lineSpacing = lineSpacing,
                        .tags = rich,
                        .boxes = HasBoxes(),
                        .typed = typed,
                        .evenDigits = evenDigits});
    return layout_;
}
float TextGraphic::WrapWidth() const { return wrap && !ellipsis ? Rect().Size().x : TextLayout::nowhere; }

std::string TextGraphic::Shortened(std::string_view shown) const {
    const TextLayout& whole = Prepare(shown);
    const float room = Rect().Size().x;
    if (!font || whole.Size().x <= room) return std::string(shown);
    const float dots = font->Find(U'…').advance * size;
    size_t end = 0;
    for (auto& place : whole.Places()) {
        if (place.x + place.advance + dots > room) break;
        NextCharacter(shown, end);
    }
    return std::string(shown.substr(0, end)) + "…";
}

float TextGraphic::PreferredWidth() const { return Prepare(Shown()).Size().x; }
float TextGraphic::PreferredHeight() const { return Prepare(Shown()).Height(WrapWidth()); }
float TextGraphic::Preferred(Axis axis) const { return axis == Horizontal ? PreferredWidth() : PreferredHeight(); }
int TextGraphic::LineCount() const { return int(Prepare(Shown()).Break(WrapWidth()).size()); }

void TextGraphic::OnEnable() {
    Graphic::OnEnable();
    LetterAtlas::Changed().Add(Action<>::Of<&TextGraphic::LettersMoved>(this));
    VerticesChanged();
}
void TextGraphic::OnDisable() {
    LetterAtlas::Changed().Remove(Action<>::Of<&TextGraphic::LettersMoved>(this));
    Graphic::OnDisable();
}

Held<Material> TextGraphic::DefaultMaterial() {
    static auto* one = new Held<Material>(MakeAsset<Material>("Default Text Material", "UI/Text"));
    return *one;
}
Held<Material> TextGraphic::DrawMaterial() const { return material ? material : DefaultMaterial(); }

// ---- letters as quads
namespace {
constexpr float perPixel = 1 / float(DistanceField::em); // of the atlas, for a text of size 1
// How much the field changes from one pixel of the texture to the next.
constexpr float sharpness = 0.5f / DistanceField::reach;

using Cells = std::vector<LetterAtlas::Cell>; // one for each character

// Drawing a new letter may move the others; then all are looked up again.
Cells FindCells(const std::vector<TextLayout::Place>& places, size_t count) {
    Cells cells(count);
    for (int tries = 0; tries < 3; ++tries) {
        const uint32_t version = LetterAtlas::Version();
        for (size_t i = 0; i < cells.size(); ++i)
            if (places[i].letter && places[i].letter->file)
                cells[i] = LetterAtlas::Find(*places[i].letter->file, places[i].letter->number);
        if (LetterAtlas::Version() == version) break;
    }
    return cells;
}

// Where the drawn part of a line begins and ends.
std::pair<float, float> Inked(const TextLayout::Line& line, const TextLayout& layout, const Cells& cells) {
    const auto& [characters, styles, units] = layout.Text();
    auto& places = layout.Places();
    float from = line.width, to = 0;
    for (uint32_t i = line.first; i < line.end; ++i) {
        const float scale = styles[characters[i].style].size * perPixel;
        if (characters[i].boxWidth > 0) {
            from = std::min(from, places[i].x);
            to = places[i].x + places[i].advance;
        } else if (cells[i].width) { // a cell has a margin
            from = std::min(from, places[i].x + float(cells[i].left + DistanceField::reach) * scale);
            to = places[i].x + float(cells[i].left + cells[i].width - DistanceField::reach) * scale;
        }
    }
    return {from, std::max(from, to)};
}

struct Quads {
    Mesh& mesh;
    const bool everyUnit; // also for the units that draw nothing
    uint32_t unit = 0;    // the next without a quad

    // Adds a quad from `low` to `high` above the line `base`, leaning to the right by a part of its height.
    void Add(float base, Vector2 low, Vector2 high, float lean, Vector2 uvLow, Vector2 uvHigh, Color32 color,
             float weight) {
        const auto first = uint32_t(mesh.vertices.size());
        const Vector2 extra{sharpness, weight};
        const float top = high.y + base, bottom = low.y + base;
        mesh.vertices.insert(mesh.vertices.end(),
                             {{{low.x + lean * high.y, top, 0}, {uvLow.x, uvHigh.y}, color, extra},
                              {{high.x + lean * high.y, top, 0}, uvHigh, color, extra},
                              {{high.x + lean * low.y, bottom, 0}, {uvHigh.x, uvLow.y}, color, extra},
                              {{low.x + lean * low.y, bottom, 0}, uvLow, color, extra}});
        mesh.indices.insert(mesh.indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
        ++unit;
    }
    void AddEmpty(float base, Vector2 low, Vector2 high) { Add(base, low, high, 0, {}, {}, {}, 0); }
    void FillUntil(uint32_t end, float x, float base) { // for tags, line ends and everything else that shows nothing
        while (everyUnit && unit < end) AddEmpty(base, {x, 0}, {x, 0});
    }
};
} // namespace

void TextGraphic::BuildLetters(Mesh& mesh, std::string_view shown, bool everyUnit, Color tint) {
    TextLayout& layout = Prepare(ellipsis ? Shortened(shown) : shown);
    auto& lines = layout.Break(WrapWidth());
    auto& characters = layout.Text().characters;
    auto& places = layout.Places();
    const Cells cells = FindCells(places, characters.size());
    picture_ = LetterAtlas::Picture();
    const Vector2 perTexel{1 / float(picture_->Width()), 1 / float(picture_->Height())};

    const engine::Rect area = Rect().Area();
    const int column = int(alignment) % 3, row = int(alignment) / 3;
    const float top = area.y + area.height - (area.height - layout.Height(WrapWidth())) * 0.5f * float(row);

    mesh.vertices.reserve(mesh.vertices.size() + 4 * cells.size());
    mesh.indices.reserve(mesh.indices.size() + 6 * cells.size());
    Quads quads{mesh, everyUnit};
    auto addLetter = [&](const LetterAtlas::Cell& cell, const TextStyle& style, float x, float base) {
        const float scale = style.size * perPixel;
        const Vector2 low{x + float(cell.left) * scale, float(cell.bottom) * scale};
        const Vector2 high{low.x + float(cell.width) * scale, low.y + float(cell.height) * scale};
        const Vector2 from{float(cell.x) * perTexel.x, float(cell.y) * perTexel.y};
        const Vector2 to{float(cell.x + cell.width) * perTexel.x, float(cell.y + cell.height) * perTexel.y};
        Color color = tint;
        if (style.colored) color = Color(style.color).WithAlpha(float(style.color.a) / 255 * tint.a);
        quads.Add(base, low, high, style.italic ? 0.2f : 0, from, to, color.Bytes(),
                  bold || style.bold ? cell.boldness : 0);
    };

    int seen = 0; // UTF-16 units
    float x = area.x, base = top;
    for (auto& line : lines) {
        const auto [begins, ends] = alignByGeometry ? Inked(line, layout, cells) : std::pair(0.0f, line.width);
        const float start = area.x - begins + (area.width - (ends - begins)) * 0.5f * float(column);
        base = top - line.base;
        x = start;
        for (uint32_t i = line.first; i < line.end; ++i) {
            auto& character = characters[i];
            const TextStyle& style = layout.Text().styles[character.style];
            x = start + places[i].x;
            quads.FillUntil(character.unit, x, base);
            seen += character.code > 0xffff ? 2 : 1;
            const bool hidden = visible >= 0 && seen > visible;
            if (character.boxWidth > 0)
                quads.AddEmpty(base, {x, 0}, {x + places[i].advance, style.size});
            else if (cells[i].width && !hidden) // a narrow digit may have more room than it needs
                addLetter(cells[i], style, x + (places[i].advance - places[i].letter->advance * style.size) / 2, base);
        }
    }
    quads.FillUntil(layout.Text().units + 1, x, base);
}

} // namespace engine
