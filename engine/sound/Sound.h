// The sound device. It only renders what the sources say: which of them sound and how far they are follows from the
// clock alone, so without a device everything goes on in the same way, unheard.
//
// It can be opened at any time, also while music runs, and is there some frames later. An open device has threads of
// its own, so a process that forks must do it without one.
#pragma once
#include <cstdint>
#include <vector>

namespace engine {

class SoundClip;
class SoundListener;
class SoundSource;

class Sound {
public:
    static void Open(); // waits for nothing; the end of the game closes it
    static void Close();
    static bool IsOpen();

    // A device that nobody hears, for measuring: Render answers its next samples, of one channel.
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
