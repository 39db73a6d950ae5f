// A film as content: an Ogg file of Theora and Vorbis, or a list of pictures shown one after another (docs/content.md).
#pragma once
#include "engine/content/Asset.h"

#include <functional>
#include <memory>

namespace engine {

class SoundClip;
class Texture;

class Film : public Asset {
public:
    // One showing of it. Pictures are asked for in order of time.
    class Reel {
    public:
        virtual ~Reel() = default;
        virtual Held<Texture> At(double seconds) = 0;
    };
    std::function<std::unique_ptr<Reel>()> open; // none if it can't be shown
    double length = 0;                           // seconds
    Held<SoundClip> sound;                       // may be none
};

} // namespace engine
