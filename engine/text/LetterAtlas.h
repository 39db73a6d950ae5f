// The letters drawn so far, side by side in one texture: texts of all fonts and sizes share it, and so a draw call. A
// letter is drawn when a text first shows it. Once full, the texture starts again with what is on the screen.
#pragma once
#include "engine/base/Action.h"
#include "engine/content/Asset.h"

namespace engine {

class FontFile;
class Texture;

class LetterAtlas {
public:
    struct Cell {
        uint16_t x = 0, y = 0, width = 0, height = 0; // pixels of the texture; no width: nothing to draw
        int16_t left = 0, bottom = 0;                 // from the letter's origin, in the same pixels
        float boldness = 0; // how far its edges move out in bold, as a part of the distance field's range
    };
    static Cell Find(const FontFile& file, uint32_t letter);
    static const Held<Texture>& Picture();
    static uint32_t Version();  // changes when letters have moved or the texture has grown
    static Signal<>& Changed(); // called after such a change; older meshes fit the older texture
    static void Clear();
};

} // namespace engine
