#include "engine/sound/SoundClip.h"

#include "engine/base/Log.h"
#include "engine/content/AssetSource.h"
#include "engine/sound/Score.h"
#include "engine/sound/Sound.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <sndfile.h>

namespace engine {

namespace {
class SoundFile { // read from memory
public:
    explicit SoundFile(const std::string& bytes) : bytes_(bytes) {
        SF_VIRTUAL_IO io{
            [](void* self) { return sf_count_t(Of(self).bytes_.size()); },
            [](sf_count_t offset, int from, void* self) {
                SoundFile& f = Of(self);
                const sf_count_t size = sf_count_t(f.bytes_.size());
                const sf_count_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? f.at_ : size;
                return f.at_ = std::clamp<sf_count_t>(base + offset, 0, size);
            },
            [](void* to, sf_count_t count, void* self) {
                SoundFile& f = Of(self);
                count = std::clamp<sf_count_t>(count, 0, sf_count_t(f.bytes_.size()) - f.at_);
                std::memcpy(to, f.bytes_.data() + f.at_, size_t(count));
                f.at_ += count;
                return count;
            },
            [](const void*, sf_count_t, void*) { return sf_count_t(0); },
            [](void* self) { return Of(self).at_; },
        };
        file_ = sf_open_virtual(&io, SFM_READ, &info, this);
    }
    SoundFile(const SoundFile&) = delete;
    ~SoundFile() {
        if (file_) sf_close(file_);
    }

    bool Good() const {
        return file_ && info.samplerate > 0 && info.samplerate <= 192000 && info.frames > 0 && info.channels >= 1 &&
               info.channels <= 2 && Seconds() <= SoundClip::longest;
    }
    double Seconds() const { return double(info.frames) / info.samplerate; }
    size_t Read(float* to, size_t frames) {
        return size_t(std::max<sf_count_t>(0, sf_readf_float(file_, to, sf_count_t(frames))));
    }

    SF_INFO info{};

private:
    static SoundFile& Of(void* self) { return *static_cast<SoundFile*>(self); }
    const std::string& bytes_;
    sf_count_t at_ = 0;
    SNDFILE* file_ = nullptr;
};

Samples DecodeFile(const std::string& bytes) {
    SoundFile file(bytes);
    if (!file.Good()) return {};
    Samples samples{file.info.samplerate, file.info.channels, {}};
    const size_t most = size_t(file.info.frames) * size_t(samples.channels);
    std::vector<float> part(4096 * size_t(samples.channels));
    while (samples.values.size() < most) { // a file may have less than it claims, so memory grows with what was read
        const size_t got = file.Read(part.data(), 4096) * size_t(samples.channels);
        if (!got) break;
        for (size_t i = 0; i < got; ++i)
            samples.values.push_back(int16_t(std::lround(std::clamp(part[i], -1.0f, 1.0f) * 32767)));
    }
    return samples;
}

Held<SoundClip> LoadSound(const AssetFile& file) {
    if (!file.path.ends_with(".sound")) return SoundClip::Read(file.bytes);
    const Score score(file.bytes);
    for (auto& error : score.errors) LogError("{0}:{1}", file.Place(), error);
    if (score.length <= 0) return nullptr;
    return std::make_shared<SoundClip>(score.length, std::make_shared<std::string>(file.bytes),
                                       [](const std::string& text) { return Score(text).Play(); });
}
} // namespace

SoundClip::SoundClip(double length, std::shared_ptr<const std::string> bytes, Decoder decode, int rate)
    : length_(length), rate_(rate), bytes_(std::move(bytes)), decode_(decode) {}
SoundClip::~SoundClip() { Sound::Forget(*this); }

Held<SoundClip> SoundClip::Read(std::string bytes) {
    const SoundFile file(bytes);
    if (!file.Good()) return nullptr;
    const double length = file.Seconds();
    const int rate = file.info.samplerate;
    return std::make_shared<SoundClip>(length, std::make_shared<std::string>(std::move(bytes)), DecodeFile, rate);
}

ASSET_KIND(SoundClip, ".ogg .wav .flac .sound", LoadSound);

} // namespace engine
