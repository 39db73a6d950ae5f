#include "engine/text/TextGraphic.h"

#include "engine/object/Class.h"
#include "engine/object/Transform.h"
#include "engine/picture/Texture.h"
#include "engine/text/FontFile.h"
#include "engine/text/LetterAtlas.h"

#include <algorithm>

namespace engine {

CLASS(TextGraphic, Base<Graphic>, Implements<Measured>, Member<&TextGraphic::text>, Member<&TextGraphic::font>,
      Member<&TextGraphic::size>, Member<&TextGraphic::alignment>, Member<&TextGraphic::wrap>,
      Member<&TextGraphic::rich>, Member<&TextGraphic::bold>, Member<&TextGraphic::alignByGeometry>,
      Member<&TextGraphic::lineSpacing>, Member<&TextGraphic::visible>, Call<&TextGraphic::SetText>,
      Call<&TextGraphic::PreferredWidth>, Call<&TextGraphic::PreferredHeight>);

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
    layout_.Set(shown, {.font = font, .size = size, .lineSpacing = lineSpacing, .tags = rich, .boxes = HasBoxes()});
    return layout_;
}
float TextGraphic::WrapWidth() const { return wrap ? Rect().Size().x : TextLayout::nowhere; }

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

void TextGraphic::BuildLetters(Mesh& mesh, std::string_view shown, bool everyUnit, Color tint) {
    TextLayout& layout = Prepare(shown);
    auto& lines = layout.Break(WrapWidth());
    auto& characters = layout.Text().characters;
    auto& places = layout.Places();

    // Drawing a new letter may move the others, so all are drawn before the first place is used.
    std::vector<LetterAtlas::Cell> cells(characters.size());
    for (uint32_t version = LetterAtlas::Version() - 1, tries = 0; version != LetterAtlas::Version() && tries < 3;
         ++tries) {
        version = LetterAtlas::Version();
        for (size_t i = 0; i < cells.size(); ++i)
            if (places[i].letter && places[i].letter->file)
                cells[i] = LetterAtlas::Find(*places[i].letter->file, places[i].letter->number);
    }
    picture_ = LetterAtlas::Picture();

    engine::Rect area = Rect().Area();
    int column = int(alignment) % 3, row = int(alignment) / 3;
    float top = area.y + area.height - (area.height - layout.Height(WrapWidth())) * 0.5f * float(row);
    float perPixel = 1 / float(DistanceField::em);
    Vector2 perTexel{1 / float(picture_->Width()), 1 / float(picture_->Height())};
    // How much the field changes from one pixel of the texture to the next, and how much bold letters grow.
    constexpr float sharpness = 0.5f / DistanceField::reach, boldness = 0.07f;

    auto quad = [&](float left, float bottom, float right, float upper, float lean, Vector2 uvMin, Vector2 uvMax,
                    Color32 color, float weight) {
        auto first = uint32_t(mesh.vertices.size());
        Vector2 extra{sharpness, weight};
        mesh.vertices.insert(mesh.vertices.end(),
                             {{{left + lean * upper, upper, 0}, {uvMin.x, uvMax.y}, color, extra},
                              {{right + lean * upper, upper, 0}, uvMax, color, extra},
                              {{right + lean * bottom, bottom, 0}, {uvMax.x, uvMin.y}, color, extra},
                              {{left + lean * bottom, bottom, 0}, uvMin, color, extra}});
        mesh.indices.insert(mesh.indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
    };
    uint32_t unit = 0; // the next without a quad
    auto empty = [&](float x, float y, uint32_t until) {
        for (; everyUnit && unit < until; ++unit) quad(x, y, x, y, 0, {}, {}, {}, 0);
    };

    auto inked = [&](const TextLayout::Line& line) { // from where to where, along the line
        float from = line.width, to = 0;
        for (uint32_t i = line.first; i < line.end; ++i) {
            const float scale = layout.Text().styles[characters[i].style].size * perPixel;
            if (characters[i].boxWidth > 0) {
                from = std::min(from, places[i].x), to = places[i].x + places[i].advance;
            } else if (cells[i].width) { // a cell has a margin
                from = std::min(from, places[i].x + float(cells[i].left + DistanceField::reach) * scale);
                to = places[i].x + float(cells[i].left + cells[i].width - DistanceField::reach) * scale;
            }
        }
        return std::pair(from, std::max(from, to));
    };

    mesh.vertices.reserve(mesh.vertices.size() + 4 * cells.size());
    mesh.indices.reserve(mesh.indices.size() + 6 * cells.size());
    int seen = 0;
    float x = area.x, base = top;
    for (auto& line : lines) {
        const auto [begins, ends] = alignByGeometry ? inked(line) : std::pair(0.0f, line.width);
        float start = area.x - begins + (area.width - (ends - begins)) * 0.5f * float(column);
        base = top - line.base, x = start;
        for (uint32_t i = line.first; i < line.end; ++i) {
            auto& character = characters[i];
            const TextStyle& style = layout.Text().styles[character.style];
            x = start + places[i].x;
            empty(x, base, character.unit);
            seen += character.code > 0xffff ? 2 : 1;
            bool hidden = visible >= 0 && seen > visible;
            if (character.boxWidth > 0) {
                quad(x, base, x + places[i].advance, base + style.size, 0, {}, {}, {}, 0);
                ++unit;
            } else if (cells[i].width && !hidden) {
                const LetterAtlas::Cell& cell = cells[i];
                float scale = style.size * perPixel, left = x + float(cell.left) * scale;
                float bottom = float(cell.bottom) * scale, lean = style.italic ? 0.2f : 0;
                Vector2 from{float(cell.x) * perTexel.x, float(cell.y) * perTexel.y};
                Vector2 to{float(cell.x + cell.width) * perTexel.x, float(cell.y + cell.height) * perTexel.y};
                Color color = tint;
                if (style.colored) color = Color(style.color).WithAlpha(float(style.color.a) / 255 * tint.a);
                size_t first = mesh.vertices.size();
                quad(left, bottom, left + float(cell.width) * scale, bottom + float(cell.height) * scale, lean, from,
                     to, color.Bytes(), bold || style.bold ? boldness : 0);
                for (size_t k = first; k < mesh.vertices.size(); ++k) mesh.vertices[k].position.y += base;
                ++unit;
            }
        }
    }
    empty(x, base, layout.Text().units + 1);
}

} // namespace engine
