// A film as content: an Ogg file of Theora and Vorbis, or pictures that move (docs/content.md).
#pragma once
#include "engine/base/Vector.h"
#include "engine/content/Asset.h"

#include <functional>
#include <memory>

namespace engine {

class RawImage;
class SoundClip;

class Film : public Asset {
public:
    // One playback of the film. Moments are requested in order of time.
    class Reel {
    public:
        virtual ~Reel() = default;
        virtual void Show(RawImage& sheet, double seconds) = 0; // draws on it, or below its object
    };
    std::function<std::unique_ptr<Reel>()> open; // null if it can't be shown
    Vector2 size;                                // of its pictures
    double length = 0;                           // seconds
    Held<SoundClip> sound;                       // may be null
};

} // namespace engine
