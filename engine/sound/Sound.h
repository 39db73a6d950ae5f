// The sound device. It only renders the sources: which of them play, and how far they are, follows from the clock
// alone, so without a device everything goes on in the same way, silently.
//
// It can be opened at any time, even while music plays, and is ready some frames later. An open device has threads of
// its own, so a process must not fork while it is open.
#pragma once
#include <cstdint>
#include <vector>

namespace engine {

class SoundClip;
class SoundListener;
class SoundSource;

class Sound {
public:
    static void Open(); // returns at once; the end of the game closes it
    static void Close();
    static bool IsOpen();

    // A silent device, for measuring: Render returns its next samples, in one channel.
    static constexpr int RenderRate = 44100;
    static bool OpenInMemory();
    static std::vector<float> Render(float seconds);

private:
    friend class SoundClip;
    friend class SoundSource;
    friend class SoundListener;
    static bool Begin(const int* attributes);
    static bool HasDevice();
    static void Follow(); // once a frame
    static void Play(SoundSource& source);
    static uint32_t BufferOf(SoundClip& clip);
    static void Forget(SoundClip& clip);
    static void Silence(uint32_t voice, uint32_t device);

    inline static std::vector<SoundSource*> sources; // the active ones
    inline static std::vector<SoundListener*> listeners;
};

} // namespace engine
