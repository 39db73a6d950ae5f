// Films in an Ogg file: Theora pictures, Vorbis sound.
#include "engine/content/AssetSource.h"
#include "engine/picture/Texture.h"
#include "engine/sound/SoundClip.h"
#include "engine/ui/RawImage.h"
#include "engine/video/Film.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <theora/theoradec.h>
#include <vorbis/codec.h>

namespace engine {

namespace {
using Bytes = std::shared_ptr<const std::string>;

// The packets of one of the streams in a file.
class Packets {
public:
    explicit Packets(const std::string& bytes) : bytes_(bytes) { ogg_sync_init(&sync_); }
    Packets(const Packets&) = delete;
    ~Packets() {
        if (chosen_) ogg_stream_clear(&stream_);
        ogg_sync_clear(&sync_);
    }

    // Takes the first stream whose first packet `header` accepts.
    template <class F> bool Choose(F header) {
        ogg_page page;
        while (!chosen_ && NextPage(page)) {
            if (!ogg_page_bos(&page)) return false; // all streams begin before the first goes on
            if (ogg_stream_init(&stream_, ogg_page_serialno(&page))) return false;
            chosen_ = true;
            ogg_packet packet;
            if (ogg_stream_pagein(&stream_, &page) == 0 && ogg_stream_packetout(&stream_, &packet) == 1 &&
                header(packet))
                return true;
            ogg_stream_clear(&stream_);
            chosen_ = false;
        }
        return false;
    }
    bool Next(ogg_packet& packet) {
        for (;;) {
            if (ogg_stream_packetout(&stream_, &packet) == 1) return true; // damaged packets are skipped
            ogg_page page;
            do {
                if (!NextPage(page)) return false;
            } while (ogg_page_serialno(&page) != stream_.serialno);
            ogg_stream_pagein(&stream_, &page);
        }
    }
    int64_t LastPosition() { // the stream's, in its own units; nothing can be read afterwards
        int64_t last = -1;
        for (ogg_page page; NextPage(page);)
            if (ogg_page_serialno(&page) == stream_.serialno)
                last = std::max<int64_t>(last, ogg_page_granulepos(&page));
        return last;
    }

private:
    bool NextPage(ogg_page& page) {
        while (ogg_sync_pageout(&sync_, &page) != 1) {
            const size_t part = std::min<size_t>(bytes_.size() - at_, 64 << 10);
            char* to = part ? ogg_sync_buffer(&sync_, long(part)) : nullptr;
            if (!to) return false;
            std::memcpy(to, bytes_.data() + at_, part);
            ogg_sync_wrote(&sync_, long(part));
            at_ += part;
        }
        return true;
    }
    const std::string& bytes_;
    size_t at_ = 0;
    ogg_sync_state sync_;
    ogg_stream_state stream_;
    bool chosen_ = false;
};

class TheoraReel : public Film::Reel {
public:
    explicit TheoraReel(Bytes bytes) : bytes_(std::move(bytes)), packets_(*bytes_) {
        th_info_init(&info_);
        th_comment comment;
        th_comment_init(&comment);
        th_setup_info* setup = nullptr;
        int state = 0;
        auto header = [&](ogg_packet& packet) {
            state = th_decode_headerin(&info_, &comment, &setup, &packet);
            return state > 0;
        };
        if (packets_.Choose(header)) {
            while (state > 0 && packets_.Next(next_)) header(next_);
            const bool fits = info_.frame_width <= Texture::largest && info_.frame_height <= Texture::largest &&
                              info_.pic_width > 0 && info_.pic_height > 0;
            if (state == 0 && fits) decoder_ = th_decode_alloc(&info_, setup);
        }
        th_setup_free(setup);
        th_comment_clear(&comment);
    }
    ~TheoraReel() override {
        th_decode_free(decoder_);
        th_info_clear(&info_);
    }

    bool Good() const { return decoder_; }
    Vector2 Size() const { return {float(info_.pic_width), float(info_.pic_height)}; }
    double Length() { return th_granule_time(decoder_, packets_.LastPosition()); }

    void Show(RawImage& sheet, double seconds) override {
        bool fresh = false;
        while (more_ && (!picture_ || shownUntil_ <= seconds)) { // `next_` is read and not yet decoded
            ogg_int64_t position = -1;
            if (th_decode_packetin(decoder_, &next_, &position) >= 0) {
                fresh = true;
                shownUntil_ = th_granule_time(decoder_, position);
                if (!picture_) picture_ = MakeAsset<Texture>("", int(info_.pic_width), int(info_.pic_height), Blank());
            }
            more_ = packets_.Next(next_);
        }
        if (fresh) Decode();
        sheet.SetTexture(picture_);
    }

private:
    std::vector<Color32> Blank() const {
        return std::vector<Color32>(size_t(info_.pic_width) * info_.pic_height, Color32{0, 0, 0, 255});
    }
    void Decode() {
        th_ycbcr_buffer planes;
        if (th_decode_ycbcr_out(decoder_, planes)) return;
        const int halfX = info_.pixel_fmt != TH_PF_444, halfY = info_.pixel_fmt == TH_PF_420;
        const int width = int(info_.pic_width), height = int(info_.pic_height);
        std::vector<Color32> pixels(size_t(width) * size_t(height));
        auto byte = [](int value) { return uint8_t(std::clamp(value >> 16, 0, 255)); };
        for (int row = 0; row < height; ++row) {
            const int y = int(info_.pic_y) + row;
            const uint8_t* light = planes[0].data + y * planes[0].stride;
            const uint8_t* blue = planes[1].data + (y >> halfY) * planes[1].stride;
            const uint8_t* red = planes[2].data + (y >> halfY) * planes[2].stride;
            Color32* to = pixels.data() + size_t(height - 1 - row) * size_t(width); // rows run from the bottom up
            for (int column = 0; column < width; ++column) {
                const int x = int(info_.pic_x) + column;
                const int l = (light[x] - 16) * 76309 + 32768, b = blue[x >> halfX] - 128, r = red[x >> halfX] - 128;
                *to++ = {byte(l + 104597 * r), byte(l - 25675 * b - 53279 * r), byte(l + 132201 * b), 255};
            }
        }
        picture_->Write(0, 0, width, height, pixels.data());
    }

    Bytes bytes_;
    Packets packets_;
    th_info info_;
    th_dec_ctx* decoder_ = nullptr;
    ogg_packet next_{};
    bool more_ = true;
    double shownUntil_ = 0;
    Held<Texture> picture_;
};

Samples DecodeVorbis(const std::string& bytes) {
    Samples samples;
    Packets packets(bytes);
    vorbis_info info;
    vorbis_comment comment;
    vorbis_info_init(&info);
    vorbis_comment_init(&comment);
    auto header = [&](ogg_packet& packet) { return vorbis_synthesis_headerin(&info, &comment, &packet) == 0; };
    ogg_packet packet;
    vorbis_dsp_state state;
    if (packets.Choose(header) && packets.Next(packet) && header(packet) && packets.Next(packet) && header(packet) &&
        info.rate > 0 && info.rate <= 192000 && vorbis_synthesis_init(&state, &info) == 0) {
        vorbis_block block;
        vorbis_block_init(&state, &block);
        samples.rate = int(info.rate);
        samples.channels = std::min(info.channels, 2);
        const size_t most = size_t(SoundClip::longest * double(samples.rate)) * size_t(samples.channels);
        while (samples.values.size() < most && packets.Next(packet)) {
            if (vorbis_synthesis(&block, &packet) == 0) vorbis_synthesis_blockin(&state, &block);
            float** waves;
            const int count = vorbis_synthesis_pcmout(&state, &waves);
            for (int i = 0; i < count; ++i)
                for (int channel = 0; channel < samples.channels; ++channel)
                    samples.values.push_back(int16_t(std::lround(std::clamp(waves[channel][i], -1.0f, 1.0f) * 32767)));
            vorbis_synthesis_read(&state, count);
        }
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
    }
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return samples;
}

double SoundLength(const std::string& bytes) { // 0 without sound
    vorbis_info info;
    vorbis_comment comment;
    vorbis_info_init(&info);
    vorbis_comment_init(&comment);
    Packets packets(bytes);
    const bool found = packets.Choose(
        [&](ogg_packet& packet) { return vorbis_synthesis_headerin(&info, &comment, &packet) == 0 && info.rate > 0; });
    const double length = found ? double(packets.LastPosition()) / double(info.rate) : 0;
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return std::clamp(length, 0.0, SoundClip::longest);
}

Held<Film> LoadOgg(const AssetFile& file) {
    const Bytes bytes = std::make_shared<std::string>(file.bytes);
    TheoraReel reel(bytes);
    if (!reel.Good()) return nullptr;
    const double soundLength = SoundLength(*bytes), length = std::max(reel.Length(), soundLength);
    if (!(length > 0 && length <= 24 * 3600)) return nullptr;
    auto film = std::make_shared<Film>();
    film->size = reel.Size();
    film->length = length;
    film->open = [bytes] { return std::make_unique<TheoraReel>(bytes); };
    if (soundLength > 0) {
        film->sound = std::make_shared<SoundClip>(soundLength, bytes, DecodeVorbis);
        film->sound->name = file.name;
    }
    return film;
}
} // namespace

ASSET_KIND(Film, ".ogv", LoadOgg);

} // namespace engine
