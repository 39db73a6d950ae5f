// One font file, read through FreeType. Sizes are relative to the font size, unhinted, so that a text is
// measured the same on every machine.
#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// Each pixel's distance from the edge of a letter: 128 is on it, 255 is `reach` pixels or more inside.
struct DistanceField {
    static constexpr int em = 40;   // pixels for the font size
    static constexpr int reach = 5; // pixels

    int left = 0, bottom = 0; // from the letter's origin on the line; y grows upwards
    int width = 0, height = 0;
    std::vector<uint8_t> pixels; // rows from the bottom up; empty for a letter that draws nothing
};

class FontFile {
public:
    // Finds a file by its name alone, such as "OpenSans-Regular.ttf", among the built-in fonts or the system's. Each
    // file is opened once and stays open. If it is missing or can't be read, that is logged and the result is null.
    static FontFile* Find(const std::string& name);
    // Adds a font that isn't on disk, and returns the name for Find. The same bytes are stored only once.
    static std::string Adopt(std::string bytes);

    int Id() const { return id_; }
    float Ascent() const { return ascent_; }
    float Descent() const { return descent_; } // below the line, positive
    float LineHeight() const { return lineHeight_; }

    uint32_t Letter(char32_t character) const; // its glyph number in the file, 0 if missing
    float Advance(uint32_t letter) const;
    DistanceField Draw(uint32_t letter) const;

    ~FontFile();

private:
    struct Face;
    FontFile() = default;
    std::unique_ptr<Face> face_;
    int id_ = 0;
    float ascent_ = 0, descent_ = 0, lineHeight_ = 0;
};

} // namespace engine
