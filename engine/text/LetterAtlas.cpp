#include "engine/text/LetterAtlas.h"

#include "engine/picture/Texture.h"
#include "engine/text/FontFile.h"

#include <algorithm>
#include <unordered_map>

namespace engine {

namespace {
constexpr int width = 2048, firstHeight = 512, heightStep = 10;

struct Atlas {
    struct Shelf { // a row of letters of about the same height
        int y = 0, height = 0, used = 0;
    };
    std::unordered_map<uint64_t, LetterAtlas::Cell> cells;
    std::vector<Shelf> shelves;
    int top = 0; // everything above is free
    Held<Texture> texture;
    uint32_t version = 0;

    void Use(int height, bool keep) {
        std::vector<Color32> pixels;
        if (keep) pixels = texture->Pixels();
        pixels.resize(size_t(width) * size_t(height), Color32{255, 255, 255, 0});
        texture = MakeAsset<Texture>("letters", width, height, std::move(pixels));
        ++version;
        LetterAtlas::Changed().Guarded("LetterAtlas");
    }
    void Restart() {
        int height = texture ? texture->Height() : firstHeight;
        cells.clear();
        shelves.clear();
        top = 0;
        Use(height, false);
    }

    // Finds a free place of that size; false if the texture is full. It keeps an empty row above and an empty column
    // beside it, since the edge of a letter shows a little of its neighbours.
    bool Place(LetterAtlas::Cell& cell) {
        const int height = (cell.height / heightStep + 1) * heightStep, across = cell.width + 1;
        auto shelf =
            std::ranges::find_if(shelves, [&](Shelf& s) { return s.height == height && s.used + across <= width; });
        if (shelf == shelves.end()) {
            while (top + height > texture->Height()) {
                if (texture->Height() * 2 > Texture::largest) return false;
                Use(texture->Height() * 2, true);
            }
            shelf = shelves.insert(shelves.end(), {top, height, 0});
            top += height;
        }
        cell.x = uint16_t(shelf->used);
        cell.y = uint16_t(shelf->y);
        shelf->used += across;
        return true;
    }
};

Atlas& Inst() { // created when the first letter is drawn, so never without graphics
    static auto* atlas = [] {
        auto* made = new Atlas;
        made->Restart();
        return made;
    }();
    return *atlas;
}

// How far the edges of a bold letter move out. If the letter would cover more than half of a square of the font size,
// they move less, so that the gaps between its many strokes stay open, as in bold typefaces.
float Boldness(const std::vector<uint8_t>& pixels) {
    constexpr float least = 0.04f, most = 0.07f, half = DistanceField::em * DistanceField::em / 2;
    const auto covered = [&](float boldness) {
        const auto edge = uint8_t(127.5f - boldness * 255);
        return float(std::ranges::count_if(pixels, [edge](uint8_t pixel) { return pixel > edge; }));
    };
    const float plain = covered(0), bold = covered(most);
    return bold <= half ? most : std::clamp(most * (half - plain) / (bold - plain), least, most);
}
} // namespace

LetterAtlas::Cell LetterAtlas::Find(const FontFile& file, uint32_t letter) {
    Atlas& atlas = Inst();
    uint64_t key = uint64_t(file.Id()) << 32 | letter;
    if (auto found = atlas.cells.find(key); found != atlas.cells.end()) return found->second;

    DistanceField field = file.Draw(letter);
    Cell cell{.width = uint16_t(field.width),
              .height = uint16_t(field.height),
              .left = int16_t(field.left),
              .bottom = int16_t(field.bottom),
              .boldness = Boldness(field.pixels)};
    if (field.width > 256 || field.height > 256) cell.width = 0; // no letter is that large; a broken file may say so
    if (cell.width) {
        if (!atlas.Place(cell)) {
            atlas.Restart();
            atlas.Place(cell);
        }
        std::vector<Color32> pixels(field.pixels.size());
        for (size_t i = 0; i < pixels.size(); ++i) pixels[i] = {255, 255, 255, field.pixels[i]};
        atlas.texture->Write(cell.x, cell.y, cell.width, cell.height, pixels.data());
    }
    atlas.cells[key] = cell;
    return cell;
}

const Held<Texture>& LetterAtlas::Picture() { return Inst().texture; }
uint32_t LetterAtlas::Version() { return Inst().version; }
Signal<>& LetterAtlas::Changed() {
    static auto* changed = new Signal<>;
    return *changed;
}
void LetterAtlas::Clear() { Inst().Restart(); }

} // namespace engine
