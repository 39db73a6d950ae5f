#include "engine/sound/Score.h"

#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace engine {

namespace {
constexpr int rate = 32000;
constexpr size_t mostNotes = 20'000;

// "C4", "F#3", "Bb5", or a number of Hz; 0 for a rest.
float PitchOf(std::string_view text) {
    if (text == "-") return 0;
    float hertz = 0;
    if (TryParse(text, hertz) && hertz >= 1 && hertz <= rate / 2) return hertz;
    const size_t letter = std::string_view("C-D-EF-G-A-B").find(text.empty() ? ' ' : text[0]);
    int key = int(letter), octave = 0;
    if (letter == text.npos || text[0] == '-') throw std::invalid_argument(Format("no note: \"{0}\"", text));
    text.remove_prefix(1);
    for (; !text.empty() && (text[0] == '#' || text[0] == 'b'); text.remove_prefix(1)) key += text[0] == '#' ? 1 : -1;
    if (!TryParse(text, octave) || octave < 0 || octave > 9)
        throw std::invalid_argument("a note needs its octave, 0 to 9: C4");
    return 440 * std::exp2(float(key + (octave - 4) * 12 - 9) / 12);
}

float NumberOf(const std::vector<std::string>& words, size_t at, float least, float most) {
    float number = 0;
    if (at >= words.size() || !TryParse(words[at], number) || !(number >= least && number <= most))
        throw std::invalid_argument(Format("{0} needs a number from {1} to {2}", words[at - 1], least, most));
    return number;
}
} // namespace

Score::Score(std::string_view text) {
    int line = 0;
    for (std::string& written : Split(text, "\n")) {
        ++line;
        if (size_t comment = written.find("//"); comment != written.npos) written.resize(comment);
        std::ranges::replace(written, '\t', ' ');
        std::ranges::replace(written, '\r', ' ');
        const auto words = Split(written, " ", true);
        if (words.empty()) continue;
        try {
            if (words[0] == "tempo")
                tempo_ = NumberOf(words, 1, 1, 1000);
            else if (words[0] == "loop")
                loop_ = NumberOf(words, 1, 0.01f, 10'000);
            else if (words[0] == "level")
                level_ = NumberOf(words, 1, 0, 1);
            else if (words[0] == "echo") {
                echoAfter_ = NumberOf(words, 1, 0.001f, 5);
                echo_ = NumberOf(words, 2, 0, 0.8f);
            } else if (words[0] == "voice")
                ReadVoice(words);
            else
                ReadNotes(words);
        } catch (const std::exception& error) { errors.push_back(Format("{0}: {1}", line, error.what())); }
    }
    for (Note& note : notes_) {
        note.start *= 60 / tempo_;
        note.length *= 60 / tempo_;
        length = std::max(length,
                          note.start + note.length + double(note.from > 0 ? voices_[size_t(note.voice)].release : 0));
    }
    if (loop_ > 0)
        length = notes_.empty() ? 0 : loop_ * 60 / tempo_;
    else if (echo_ > 0) // until it has faded to 1%
        length += echoAfter_ * std::ceil(std::log(0.01) / std::log(echo_));
    if (length > SoundClip::longest) {
        errors.push_back("0: too long");
        length = 0;
    }
}

void Score::ReadVoice(const std::vector<std::string>& words) {
    static constexpr std::string_view waves[] = {"sine", "soft", "triangle", "square", "saw", "noise"};
    const auto wave = std::ranges::find(waves, words.size() > 1 ? std::string_view(words[1]) : "");
    Voice voice;
    voices_.push_back(voice); // even after a mistake, so that its notes don't go to the previous voice
    at_ = 0;
    if (wave == std::end(waves))
        throw std::invalid_argument("a voice is one of " + Join({std::begin(waves), std::end(waves)}, ", "));
    voice.wave = Wave(wave - waves);
    for (size_t i = 2; i < words.size(); i += 2) {
        static constexpr std::pair<std::string_view, float Voice::*> settings[] = {
            {"volume", &Voice::volume},   {"attack", &Voice::attack},   {"decay", &Voice::decay},
            {"sustain", &Voice::sustain}, {"release", &Voice::release}, {"beat", &Voice::beat},
            {"low", &Voice::low}};
        const auto known = std::ranges::find(settings, std::string_view(words[i]), [](auto& s) { return s.first; });
        if (known == std::end(settings)) throw std::invalid_argument("a voice has no " + words[i]);
        voice.*known->second = NumberOf(words, i + 1, 0, words[i] == "low" ? rate / 2 : 100);
    }
    voices_.back() = voice;
}

void Score::ReadNotes(const std::vector<std::string>& words) {
    if (voices_.empty()) throw std::invalid_argument("notes need a voice before them");
    struct Part {
        size_t note;
        double at;
    };
    std::vector<Part> open;
    for (const std::string& word : words) {
        int times = 2;
        if (word == "|") continue; // only for readability
        if (word == "[") {
            open.push_back({notes_.size(), at_});
        } else if (word[0] == ']') {
            if (open.empty()) throw std::invalid_argument("] without [");
            if (word.size() > 1 && !(word[1] == 'x' && TryParse(std::string_view(word).substr(2), times) && times > 0))
                throw std::invalid_argument("repeat with ]x3");
            const Part part = open.back();
            open.pop_back();
            const size_t end = notes_.size();
            const double length = at_ - part.at;
            if (size_t(times) > mostNotes || end + (end - part.note) * size_t(times) > mostNotes)
                throw std::invalid_argument("too many notes");
            for (int again = 1; again < times; ++again, at_ += length)
                for (size_t i = part.note; i < end; ++i) {
                    Note note = notes_[i];
                    note.start += length * again;
                    notes_.push_back(note);
                }
        } else {
            ReadNote(word);
        }
    }
    if (!open.empty()) throw std::invalid_argument("[ without ]");
}

void Score::ReadNote(std::string_view word) {
    const auto parts = Split(word, ":");
    float length = voices_.back().beat;
    if (parts.size() > 2 || (parts.size() == 2 && !(TryParse(parts[1], length) && length > 0 && length <= 10'000)))
        throw std::invalid_argument(Format("a length is a number of beats: \"{0}\"", word));
    if (notes_.size() >= mostNotes) throw std::invalid_argument("too many notes");
    for (auto& one : Split(parts[0], "+")) {
        const auto ends = Split(one, ">");
        const float from = PitchOf(ends[0]), to = ends.size() > 1 ? PitchOf(ends[1]) : from;
        notes_.push_back({int(voices_.size()) - 1, at_, length, from, to > 0 ? to : from});
    }
    at_ += length;
}

// ---- making the samples
void Score::Sound(const Note& note, std::vector<float>& mix) const {
    const Voice& voice = voices_[size_t(note.voice)];
    const size_t held = size_t(note.length * rate), all = held + size_t(voice.release * rate), size = mix.size();
    const float decay = voice.decay > 0 ? std::exp(-1 / (voice.decay * 0.4f * rate)) : 1;
    const float low = voice.low > 0 ? 1 - std::exp(-2 * std::numbers::pi_v<float> * voice.low / rate) : 1;
    const double glide = held ? std::pow(double(note.to) / note.from, 1.0 / double(held)) : 1;
    double step = double(note.from) / rate, phase = 0;
    float fading = 1, filtered = 0, grain = 0;
    Random random(uint64_t(note.start * 1000) + uint64_t(note.voice));
    for (size_t i = 0, at = size_t(note.start * rate) % size; i < all; ++i) {
        const float x = float(phase), turn = 2 * std::numbers::pi_v<float> * x;
        float wave = 0;
        switch (voice.wave) {
        case Wave::Sine: wave = std::sin(turn); break;
        case Wave::Soft: { // a sine with its first two overtones
            const float s = std::sin(turn), c = std::cos(turn);
            wave = 0.7f * s * (1 + 0.6f * c + 0.25f * (4 * c * c - 1));
            break;
        }
        case Wave::Triangle: wave = 1 - 4 * std::abs(x - 0.5f); break;
        case Wave::Square: wave = x < 0.5f ? 0.6f : -0.6f; break;
        case Wave::Saw: wave = 0.7f * (2 * x - 1); break;
        case Wave::Noise: wave = grain; break;
        }
        filtered += (wave - filtered) * low;
        float loud = voice.decay > 0 ? voice.sustain + (1 - voice.sustain) * fading : 1;
        if (const float time = float(i) / rate; time < voice.attack)
            loud *= time / voice.attack;
        else
            fading *= decay;
        if (i >= held) {
            const float left = float(all - i) / float(all - held);
            loud *= left * left;
        }
        mix[at] += filtered * loud * voice.volume;
        if (++at == size) {
            if (loop_ <= 0) return;
            at = 0; // what still sounds at the end of a loop goes on at its beginning
        }
        if (i < held) step *= glide;
        phase += step;
        if (phase >= 1) {
            phase -= std::floor(phase);
            grain = random.Float(-1, 1);
        }
    }
}

Samples Score::Play() const {
    Samples samples{rate, 1, {}};
    const size_t size = size_t(std::llround(length * rate));
    if (!size) return samples;
    std::vector<float> mix(size);
    for (const Note& note : notes_)
        if (note.from > 0) Sound(note, mix);
    if (const size_t after = size_t(echoAfter_ * rate); echo_ > 0 && after < size) {
        std::vector<float> echoed = mix;
        for (int round = loop_ > 0 ? 2 : 1; round-- > 0;) // a loop begins with the echoes of its own end
            for (size_t i = loop_ > 0 ? 0 : after; i < size; ++i)
                echoed[i] = mix[i] + echo_ * echoed[i >= after ? i - after : i + size - after];
        mix.swap(echoed);
    }
    float loudest = 0;
    for (float value : mix) loudest = std::max(loudest, std::abs(value));
    const float scale = loudest > 0 ? level_ / loudest * 32767 : 0;
    samples.values.reserve(size);
    for (float value : mix) samples.values.push_back(int16_t(std::lround(value * scale)));
    return samples;
}

} // namespace engine
