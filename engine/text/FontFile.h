// One font file, read through FreeType. Sizes are in parts of the font size, unhinted, so that a text is
// measured the same on every machine.
#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// How far each pixel lies from the edge of a letter: 128 on it, 255 `reach` pixels or more inside.
struct DistanceField {
    static constexpr int em = 40;   // pixels for the font size
    static constexpr int reach = 5; // pixels

    int left = 0, bottom = 0; // from the letter's origin on the line; y grows upwards
    int width = 0, height = 0;
    std::vector<uint8_t> pixels; // rows from the bottom up; empty for a letter that draws nothing
};

class FontFile {
public:
    // By its name alone, such as "OpenSans-Regular.ttf", from the folder of built-in fonts or the system's. Each file
    // is opened once and stays open; none, and a line in the log, for one that is missing or can't be read.
    static FontFile* Find(const std::string& name);
    // Takes in a file that lies in no folder, and answers the name by which it is found. The same bytes are kept once.
    static std::string Adopt(std::string bytes);

    int Id() const { return id_; }
    float Ascent() const { return ascent_; }
    float Descent() const { return descent_; } // below the line, positive
    float LineHeight() const { return lineHeight_; }

    uint32_t Letter(char32_t character) const; // its number in the file, 0 for one that it lacks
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
