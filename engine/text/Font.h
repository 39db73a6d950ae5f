// The font of a text: "commonFont_SDF__cn". The game decides by the name. A small file in content lists the font files
// that serve it, the best first; each character comes from the first that has it.
#pragma once
#include "engine/content/Asset.h"

#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class FontFile;

class Font : public Asset {
public:
    // One file name on each line; what follows "#" is a comment. Without any of the files texts can still be measured,
    // roughly, and show nothing.
    static Held<Font> Read(std::string name, std::string_view list);

    // All sizes are in parts of the font size.
    float Ascent() const { return ascent_; }
    float Descent() const { return descent_; }
    float LineHeight() const { return lineHeight_; }

    struct Letter {
        const FontFile* file = nullptr; // none: draws nothing
        uint32_t number = 0;            // in that file
        float advance = 0;
    };
    const Letter& Find(char32_t character);

private:
    std::vector<FontFile*> files_;
    std::unordered_map<char32_t, Letter> letters_;
    float ascent_ = 0.93f, descent_ = 0.24f, lineHeight_ = 1.17f;
};

} // namespace engine
