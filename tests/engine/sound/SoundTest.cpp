#include "engine/sound/Sound.h"
#include "engine/base/Log.h"
#include "engine/io/ThreadPool.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/sound/Score.h"
#include "engine/sound/SoundSource.h"
#include "tests/engine/content/Fixture.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <thread>

using namespace engine;

namespace {

Held<SoundClip> Clip(double length) {
    return std::make_shared<SoundClip>(length, std::make_shared<std::string>(),
                                       [](const std::string&) { return Samples(); });
}

struct SoundTest : ContentTest {
    SoundSource& source = SceneObject::Make("source").Add<SoundSource>();
};

TEST_F(SoundTest, PlayingEndsByItselfInRealTime) {
    for (float scale : {1.0f, 2.0f, 0.0f}) {
        Time::SetScale(scale);
        source.clip = Clip(0.3);
        source.Play();
        game.Step(0.1f);
        game.Step(0.1f);
        EXPECT_TRUE(source.Playing()) << scale;
        EXPECT_NEAR(source.Position(), 0.2f, 1e-4f);
        game.Step(0.1f);
        EXPECT_FALSE(source.Playing()) << scale;
    }
    source.clip = nullptr;
    source.Play();
    EXPECT_FALSE(source.Playing());
}

TEST_F(SoundTest, ALoopGoesOnUntilItIsStopped) {
    source.clip = Clip(2);
    source.loop = true;
    source.Play();
    game.Run(5, 0.5f);
    EXPECT_TRUE(source.Playing());
    EXPECT_NEAR(source.Position(), 1, 1e-3f);
    source.SetPosition(0);
    game.Step(0.25f);
    EXPECT_NEAR(source.Position(), 0.25f, 1e-3f);
    source.Stop();
    EXPECT_FALSE(source.Playing());
}

TEST_F(SoundTest, ShortSoundsPlayOverTheClipAndLeaveItAlone) {
    auto music = Clip(1);
    source.clip = music;
    source.Play();
    source.PlayOnce(Clip(0.5), 0.5f);
    source.PlayOnce(Clip(1.5));
    game.Run(1, 0.1f);
    EXPECT_TRUE(source.Playing()); // the longest of them
    EXPECT_EQ(source.Position(), 0);
    EXPECT_EQ(source.clip, music);
    game.Run(0.5f, 0.1f);
    EXPECT_FALSE(source.Playing());

    source.PlayOnce(Clip(1.5));
    source.Stop();
    EXPECT_FALSE(source.Playing());
    source.PlayOnce(Clip(1.5));
    source.Owner().SetActive(false);
    EXPECT_FALSE(source.Playing());
}

// OpenAL reads this only once.
[[maybe_unused]] const int silent = setenv("ALSOFT_DRIVERS", "null", true);

TEST_F(SoundTest, NoFrameWaitsForTheDevice) {
    source.clip = Clip(9);
    source.Play();
    Sound::Open();
    EXPECT_FALSE(Sound::IsOpen());
    for (int i = 0; i < 1000 && !Sound::IsOpen(); ++i) {
        game.Step(0.001f);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(Sound::IsOpen());
    game.Step(0.001f);
    EXPECT_TRUE(source.Playing());
}

// ---- what a device makes of it
Held<SoundClip> Tone(const char* score) {
    const std::string text = score;
    return std::make_shared<SoundClip>(Score(text).length, std::make_shared<std::string>(text),
                                       [](const std::string& from) { return Score(from).Play(); });
}

struct HeardTest : SoundTest {
    HeardTest() {
        SceneObject::Make("ear").Add<SoundListener>();
        EXPECT_TRUE(Sound::OpenInMemory());
    }
    std::vector<float> Hear(float seconds) {
        std::vector<float> heard;
        for (float at = 0; at < seconds; at += 0.01f) {
            game.Step(0.01f);
            const auto samples = Sound::Render(0.01f);
            heard.insert(heard.end(), samples.begin(), samples.end());
        }
        return heard;
    }
    static float Loudest(const std::vector<float>& samples) {
        float loudest = 0;
        for (const float one : samples) loudest = std::max(loudest, std::abs(one));
        return loudest;
    }
};

// A click is a step that is larger than any of the sound's own. A real device mixes when it likes: not at all during
// some frames, and much during a long one, such as that in which a scene loads.
TEST_F(HeardTest, WhatIsStoppedFadesWithoutAClick) {
    const struct {
        int unmixedFrames;
        float longFrame;
    } cases[] = {{0, 0}, {5, 0}, {1, 0.3f}};
    for (auto& [unmixedFrames, longFrame] : cases) {
        SCOPED_TRACE(longFrame);
        source.clip = Tone("loop 1\nvoice sine release 0\n125:1");
        source.loop = true;
        source.Play();
        auto samples = Hear(0.11f); // up to a crest
        ASSERT_GT(Loudest(samples), 0.5f);
        source.Stop();
        for (int i = 0; i < unmixedFrames; ++i) game.Step(0.01f);
        const auto during = Sound::Render(longFrame), after = Hear(0.2f);
        EXPECT_EQ(Loudest({during.begin() + during.size() / 2, during.end()}), 0) << "it sounds on";
        for (auto* part : {&during, &after}) samples.insert(samples.end(), part->begin(), part->end());
        float step = 0;
        for (size_t i = 1; i < samples.size(); ++i) step = std::max(step, std::abs(samples[i] - samples[i - 1]));
        EXPECT_LT(step, 0.012f);
        EXPECT_EQ(Loudest({samples.end() - 4000, samples.end()}), 0);
    }
}

TEST_F(HeardTest, EqualBlowsAtOnceAreOneBlow) {
    const auto blow = Tone("voice sine release 0\n100:0.2"), other = Tone("voice sine release 0\n100:0.2");
    source.PlayOnce(blow, 0.4f);
    const float one = Loudest(Hear(0.3f));
    for (int target = 0; target < 4; ++target) source.PlayOnce(blow, 0.4f);
    EXPECT_FLOAT_EQ(Loudest(Hear(0.3f)), one);
    source.PlayOnce(blow, 0.4f), source.PlayOnce(other, 0.4f);
    EXPECT_NEAR(Loudest(Hear(0.3f)), 2 * one, 0.01f);
    for (int target = 0; target < 3; ++target) source.PlayOnce(blow, 0.4f), Hear(0.02f); // the third is late enough
    EXPECT_GT(Loudest(Hear(0.1f)), 1.1f * one);
}

TEST_F(HeardTest, ALongSoundThatIsDecodedForAMomentBeginsAtItsBeginning) {
    static std::atomic<bool> decoded;
    decoded = false;
    const auto slow = std::make_shared<SoundClip>(3, std::make_shared<std::string>(), [](const std::string&) {
        decoded.wait(false);
        return Score("voice sine release 0\n100:0.05 -:2.95").Play();
    });
    source.PlayOnce(slow);
    EXPECT_EQ(Loudest(Hear(0.1f)), 0);
    decoded = true;
    decoded.notify_all();
    while (RunningJobs() > 0) std::this_thread::yield();
    EXPECT_GT(Loudest(Hear(0.1f)), 0.5f);
}

// ---- sounds written as text
double PitchNear(const Samples& samples, double from, double to) { // by counting how often the wave rises through zero
    int rises = 0;
    size_t first = 0, last = 0;
    for (size_t i = size_t(from * samples.rate) + 1; i < size_t(to * samples.rate); ++i)
        if (samples.values[i - 1] < 0 && samples.values[i] >= 0) last = i, first = rises++ ? first : i;
    return (rises - 1) * double(samples.rate) / double(last - first);
}

TEST(ScoreTest, NotesSoundInTimeAndInTune) {
    const Score score(R"(tempo 120   // half a second a beat
        level 0.5
        voice sine release 0
        A4 - [ A5:0.5 C4+E4:0.5 ]x2 | 220>440:2)");
    EXPECT_TRUE(score.errors.empty());
    EXPECT_DOUBLE_EQ(score.length, 3);
    const Samples samples = score.Play();
    EXPECT_EQ(samples.values.size(), size_t(3 * samples.rate));
    EXPECT_NEAR(PitchNear(samples, 0, 0.5), 440, 1);
    EXPECT_NEAR(PitchNear(samples, 1, 1.25), 880, 2);
    EXPECT_NEAR(PitchNear(samples, 1.5, 1.75), 880, 2);
    EXPECT_NEAR(PitchNear(samples, 2, 2.05), 224, 4);
    EXPECT_NEAR(PitchNear(samples, 2.95, 3), 432, 6);
    EXPECT_EQ(samples.values[size_t(0.75 * samples.rate)], 0);
    EXPECT_NEAR(*std::ranges::max_element(samples.values), 16384, 1);
}

TEST(ScoreTest, MistakesAreNamedAndBounded) {
    const std::pair<const char*, const char*> cases[] = {
        {"C4", "1: notes need a voice"},
        {"voice drum\nC4", "1: a voice is one of sine"},
        {"voice sine\nH4 C4", "2: no note: \"H4\""},
        {"voice sine\nC", "2: a note needs its octave"},
        {"voice sine\nC4:x", "2: a length is a number"},
        {"voice sine\nC4:0", "2: a length is a number"},
        {"voice sine volume", "1: volume needs a number"},
        {"voice sine\n[ C4", "2: [ without ]"},
        {"voice sine\nC4 ]x3", "2: ] without ["},
        {"voice sine\n[ [ [ C4 ]x999 ]x999 ]x999", "2: too many notes"},
        {"voice sine\nC4:9999", "too long"},
        {"tempo 0", "1: tempo needs a number from 1 to 1000"},
    };
    for (auto [text, error] : cases) {
        const Score score(text);
        ASSERT_FALSE(score.errors.empty()) << text;
        EXPECT_NE(score.errors[0].find(error), std::string::npos) << score.errors[0];
        EXPECT_LE(score.Play().values.size(), size_t(SoundClip::longest * 32000));
    }
}

// ---- files
std::string Wav(int frames) { // 16 bits, one channel, 8000 a second
    auto number = [](uint32_t value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += char(value >> (8 * i));
        return text;
    };
    std::string samples;
    for (int i = 0; i < frames; ++i) samples += number(i % 2 ? 16384 : uint32_t(-16384), 2);
    return "RIFF" + number(uint32_t(36 + samples.size()), 4) + "WAVEfmt " + number(16, 4) + number(1, 2) +
           number(1, 2) + number(8000, 4) + number(16000, 4) + number(2, 2) + number(16, 2) + "data" +
           number(uint32_t(samples.size()), 4) + samples;
}

TEST_F(SoundTest, FilesLoadByName) {
    Write("bell.wav", Wav(4000));
    Write("broken.ogg", "OggS and nothing more");
    Write("tone.sound", "voice sine release 0\nA4:0.25 H4");
    Write("W5.data", R"({"class": "SoundMixer", "groups": ["Music", "Voice"]})");
    auto bell = Assets::Load<SoundClip>("bell");
    EXPECT_EQ(bell->name, "bell");
    EXPECT_FLOAT_EQ(bell->Length(), 0.5f);
    EXPECT_EQ(bell->Decode().values.size(), 4000u);
    EXPECT_NEAR(bell->Decode().values[1], 16384, 1);
    LogCapture log;
    EXPECT_FLOAT_EQ(Assets::Load<SoundClip>("tone")->Length(), 0.25f);
    EXPECT_TRUE(log.Contains("tone.sound:2: no note: \"H4\""));
    EXPECT_FALSE(Assets::Load<SoundClip>("broken"));
    EXPECT_EQ(Assets::Load<SoundMixer>("W5")->groups.size(), 2u);
}

} // namespace
