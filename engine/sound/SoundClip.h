// A sound or a piece of music. Its length is known at once; its samples are decoded only for an open device.
#pragma once
#include "engine/content/Asset.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

struct Samples {
    int rate = 0, channels = 1;  // rate per second; one or two channels, interleaved
    std::vector<int16_t> values; // empty for what can't be read
};

class SoundClip : public Asset {
public:
    static constexpr double longest = 900; // seconds

    using Decoder = Samples (*)(const std::string& bytes);
    SoundClip(double length, std::shared_ptr<const std::string> bytes, Decoder decode, int rate = 32000);
    ~SoundClip() override;

    static Held<SoundClip> Read(std::string bytes); // Ogg, WAV or FLAC; null if it isn't a sound or is too long

    float Length() const { return float(length_); } // seconds
    int Rate() const { return rate_; }              // samples per second
    int SampleCount() const { return int(length_ * rate_ + 0.5); }
    Samples Decode() const { return decode_(*bytes_); }

private:
    friend class Sound;
    double length_;
    int rate_;
    std::shared_ptr<const std::string> bytes_;
    Decoder decode_;
    struct Decoding;
    std::shared_ptr<Decoding> decoding_;
    uint32_t buffer_ = 0, device_ = 0; // its buffer on the device with that number
};

} // namespace engine
