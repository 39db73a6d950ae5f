// The font of a text: "commonFont_SDF__cn". The game chooses it by name. A small file in the content lists its font
// files, the best first; each character comes from the first that has it.
#pragma once
#include "engine/content/Asset.h"

#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class FontFile;

class Font : public Asset {
public:
    // One file name per line; "#" starts a comment. If none of the files exists, texts show nothing but can still be
    // measured, roughly.
    static Held<Font> Read(std::string name, std::string_view list);

    // All sizes are relative to the font size.
    float Ascent() const { return ascent_; }
    float Descent() const { return descent_; }
    float LineHeight() const { return lineHeight_; }

    struct Letter {
        const FontFile* file = nullptr; // null: draws nothing
        uint32_t number = 0;            // the glyph's number in that file
        float advance = 0;
    };
    const Letter& Find(char32_t character);

private:
    std::vector<FontFile*> files_;
    std::unordered_map<char32_t, Letter> letters_;
    float ascent_ = 0.93f, descent_ = 0.24f, lineHeight_ = 1.17f;
};

} // namespace engine
