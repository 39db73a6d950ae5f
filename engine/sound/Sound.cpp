#include "engine/sound/Sound.h"

#include "engine/base/Log.h"
#include "engine/io/ThreadPool.h"
#include "engine/object/Game.h"
#include "engine/object/PerGame.h"
#include "engine/object/Time.h"
#include "engine/sound/SoundSource.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <thread>
#include <utility>

namespace engine {

namespace {
ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
uint32_t number = 0; // of the open device; voices and buffers of an earlier one are gone
ALuint lowPass = 0;

// Cutting off a voice makes a click. So it is turned down, which the device does smoothly, and deleted when that has
// been mixed: after this long by the device's own clock, however long a frame is.
constexpr double untilMixed = 0.05;
struct Leaving {
    ALuint voice;
    double since;
};
std::vector<Leaving> leaving;
std::vector<ALuint> unneeded; // buffers, which stay while a voice uses them

// Opening a device can block for up to half a minute if the sound server is just starting, or hangs. So a separate
// thread does that; some machines have only a few threads for jobs.
std::atomic<bool> searching = false;
ALCdevice* found = nullptr; // by the last search, until it is used

void Search() {
    if (searching || found) return;
    // If the program exited during the search, OpenAL would be shut down and the search would crash.
    [[maybe_unused]] static const int watches = ::on_exit(
        [](int status, void*) {
            if (searching || found) {
                std::fflush(nullptr);
                std::_Exit(status);
            }
        },
        nullptr);
    searching = true;
    std::thread([] {
        found = alcOpenDevice(nullptr);
        searching = false;
    }).detach();
}

double DeviceTime() {
    ALCint64SOFT nanoseconds = 0;
    alcGetInteger64vSOFT(device, ALC_DEVICE_CLOCK_SOFT, 1, &nanoseconds);
    return double(nanoseconds) * 1e-9;
}
void DeleteLeaving() {
    const double now = leaving.empty() ? 0 : DeviceTime();
    std::erase_if(leaving, [now](const Leaving& one) {
        ALint state = AL_STOPPED;
        alGetSourcei(one.voice, AL_SOURCE_STATE, &state);
        const bool stays = state == AL_PLAYING && now - one.since < untilMixed;
        if (!stays) alDeleteSources(1, &one.voice);
        return !stays;
    });
    alGetError();
    std::erase_if(unneeded, [](ALuint buffer) {
        alDeleteBuffers(1, &buffer);
        return alGetError() == AL_NO_ERROR;
    });
}

// The device's filter takes no cut-off, but the gain at 5 kHz: this computes the gain of a second-order filter.
void SetCutOff(ALuint voice, float hertz) {
    const bool filters = hertz < SoundMixer::NoCutOff;
    if (filters)
        alFilterf(lowPass, AL_LOWPASS_GAINHF, 1 / std::hypot(1.0f, std::pow(5000 / std::max(hertz, 10.0f), 2.0f)));
    alSourcei(voice, AL_DIRECT_FILTER, filters ? ALint(lowPass) : AL_FILTER_NULL);
}
} // namespace

bool Sound::IsOpen() { return context; }

void Sound::Open() {
    if (context) return;
    Search();
    Game::SetPhase(Phase::Sound, Follow);
    AtEndOfGame([](void*) { Close(); }, nullptr);
}

bool Sound::OpenInMemory() {
    Close();
    device = alcLoopbackOpenDeviceSOFT(nullptr);
    const ALCint format[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_MONO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, RenderRate, 0};
    return Begin(format);
}

std::vector<float> Sound::Render(float seconds) {
    std::vector<float> samples(size_t(seconds * RenderRate));
    alcRenderSamplesSOFT(device, samples.data(), ALCsizei(samples.size()));
    return samples;
}

bool Sound::Begin(const int* attributes) {
    context = device ? alcCreateContext(device, attributes) : nullptr;
    if (!context || !alcMakeContextCurrent(context)) {
        LogWarning("there is no sound device: the game runs without sound");
        Close();
        return false;
    }
    ++number;
    alGenFilters(1, &lowPass);
    alFilteri(lowPass, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
    Game::SetPhase(Phase::Sound, Follow);
    AtEndOfGame([](void*) { Close(); }, nullptr);
    return true;
}

void Sound::Close() {
    Game::SetPhase(Phase::Sound, nullptr);
    if (context) alDeleteFilters(1, &lowPass);
    leaving.clear();
    unneeded.clear();
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context); // its voices go with it
    if (device) alcCloseDevice(device);      // and the buffers with this
    context = nullptr;
    device = nullptr;
}

// A device disappears when it is unplugged or its sound server ends. Then another is looked for now and then, and the
// music goes on. If there was none at the start, there is no further search.
bool Sound::HasDevice() {
    constexpr double pause = 5;
    static Stopwatch looked;
    ALCint there = ALC_FALSE;
    if (device) alcGetIntegerv(device, ALC_CONNECTED, 1, &there);
    if (there || searching) return there;
    const bool first = !number;
    if (found || first) {
        device = std::exchange(found, nullptr);
        there = Begin(nullptr);
    } else if (looked.Seconds() >= pause) {
        looked.Restart();
        Close();
        Search();
    }
    if (!first) Game::SetPhase(Phase::Sound, Follow); // Close has removed it
    return there;
}

void Sound::Follow() {
    if (!HasDevice()) return;
    DeleteLeaving();
    alListenerf(AL_GAIN, listeners.empty() ? 0 : 1);
    for (SoundSource* source : sources) Play(*source);
}

void Sound::Play(SoundSource& source) {
    std::erase_if(source.sounding_, [&](SoundSource::Sounding& one) {
        const bool known = one.voice && one.device == number;
        if (one.Over()) { // the device may lag by some milliseconds
            ALint state = AL_STOPPED;
            if (known) alGetSourcei(one.voice, AL_SOURCE_STATE, &state);
            if (state == AL_PLAYING) return false;
            Silence(one.voice, one.device);
            return true;
        }
        if (!known) {
            const uint32_t buffer = BufferOf(*one.clip);
            if (!buffer) return false;
            one.voice = 0;
            one.device = number;
            alGenSources(1, &one.voice);
            if (alGetError() != AL_NO_ERROR) { // all voices are taken: perhaps next frame
                one.voice = 0;
                return false;
            }
            alSourcei(one.voice, AL_SOURCE_RELATIVE, AL_TRUE);
            alSourcei(one.voice, AL_BUFFER, ALint(buffer));
            alSourcei(one.voice, AL_LOOPING, one.loop);
            alSourcef(one.voice, AL_PITCH, one.pitch);
            // A short sound is mostly its beginning, so one that took a moment to decode starts late rather than cut.
            const float at = one.Position();
            alSourcef(one.voice, AL_SEC_OFFSET, one.single && at < 0.2f ? 0 : at);
        }
        alSourcef(one.voice, AL_GAIN, std::clamp(source.Gain() * one.scale, 0.0f, 1.0f));
        if (source.mixer) SetCutOff(one.voice, source.mixer->CutOffOf(source.group));
        if (!known) alSourcePlay(one.voice);
        return false;
    });
}

void Sound::Silence(uint32_t voice, uint32_t of) {
    if (!voice || !context || of != number) return;
    alSourcef(voice, AL_GAIN, 0);
    leaving.push_back({voice, DeviceTime()});
}

// Music is decoded on another thread; then it starts at the point where it would be by now.
struct SoundClip::Decoding {
    Samples samples;
    Job job;
};
uint32_t Sound::BufferOf(SoundClip& clip) {
    if (clip.device_ != number) {
        clip.device_ = number;
        clip.buffer_ = 0;
        clip.decoding_ = std::make_shared<SoundClip::Decoding>();
        auto decode = [to = clip.decoding_, bytes = clip.bytes_, by = clip.decode_] { to->samples = by(*bytes); };
        if (clip.length_ <= 2)
            decode();
        else
            clip.decoding_->job = RunJob(decode);
    }
    if (!clip.decoding_) return clip.buffer_; // 0 if it can't be read
    if (!clip.decoding_->job.Done()) return 0;
    const Samples samples = std::move(std::exchange(clip.decoding_, nullptr)->samples);
    if (samples.values.empty()) return 0;
    alGenBuffers(1, &clip.buffer_);
    alBufferData(clip.buffer_, samples.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.values.data(),
                 ALsizei(samples.values.size() * sizeof(int16_t)), samples.rate);
    if (alGetError() != AL_NO_ERROR) {
        LogError("the sound device refuses \"{0}\"", clip.name);
        Forget(clip);
    }
    return clip.buffer_;
}
void Sound::Forget(SoundClip& clip) {
    if (clip.buffer_ && context && clip.device_ == number) unneeded.push_back(clip.buffer_);
    clip.buffer_ = 0;
}

} // namespace engine
