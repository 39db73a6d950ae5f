// Measures what an ear would judge in the content's sounds: each score by itself, and the mix of whole battles. It
// prints its tables; docs/content.md says how to read them.
#include "tests/game/story/sound/Loudness.h"

#include "engine/base/Lockstep.h"
#include "engine/io/ThreadPool.h"
#include "engine/object/Game.h"
#include "engine/sound/Score.h"
#include "engine/sound/Sound.h"
#include "game/config/rows/StoryRows.h"
#include "game/facade/Tol.h"
#include "tests/game/battle/Battles.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <set>

namespace {

using loudness::Decibels, loudness::Measure, loudness::Measured;

double PeakOf(std::span<const float> samples) {
    float peak = 0;
    for (const float one : samples) peak = std::max(peak, std::abs(one));
    return Decibels(double(peak) * double(peak));
}

struct Sounding { // a score, played
    explicit Sounding(const std::filesystem::path& file) {
        std::ifstream text(file);
        const engine::Score score(std::string(std::istreambuf_iterator<char>(text), {}));
        const engine::Samples played = score.Play();
        for (const int16_t value : played.values) wave.push_back(float(value) / 32768);
        const int rate = played.rate;
        seconds = score.length;
        peak = PeakOf(wave);
        all = Measure(wave, rate);
        small = Measure(wave, rate, true);
        centre = loudness::Centre(wave, rate);

        const float heard = float(std::pow(10, (peak - 50) / 20)), size = float(wave.size());
        auto isHeard = [heard](float value) { return std::abs(value) > heard; };
        const auto first = std::find_if(wave.begin(), wave.end(), isHeard);
        const auto last = std::find_if(wave.rbegin(), wave.rend(), isHeard);
        before = double(first - wave.begin()) / rate, after = double(last - wave.rbegin()) / rate;
        for (const float value : wave) offset += double(value / size), power += double(value * value / size);
        // The step from its end to its beginning, where a loop goes on, and the largest of those within 5 ms of it.
        seam = std::abs(wave.front() - wave.back());
        const size_t end = wave.size() - 1;
        for (size_t i = 0; i < std::min(end, size_t(rate / 200)); ++i)
            step = std::max({step, std::abs(wave[i + 1] - wave[i]), std::abs(wave[end - i] - wave[end - i - 1])});
    }
    std::vector<float> wave;
    double seconds = 0, peak = 0, before = 0, after = 0, offset = 0, power = 0, centre = 0;
    Measured all, small;
    float seam = 0, step = 0;
};

struct Loudness : testing::Test {
    std::vector<float> mix;
    Battles::Content content;
    engine::Game game;
    Skirmish skirmish{[this](float dt) {
        game.Step(dt);
        if (!engine::Sound::IsOpen()) return;
        const auto samples = engine::Sound::Render(dt);
        mix.insert(mix.end(), samples.begin(), samples.end());
    }};
};

TEST_F(Loudness, OfEverySound) {
    std::map<std::string, std::unique_ptr<Sounding>> sounds;
    for (auto& file : std::filesystem::recursive_directory_iterator(SOURCE_DIR "/content/sounds"))
        if (const auto path = file.path(); path.extension() == ".sound")
            engine::RunJob([&to = sounds[path.stem()], path] { to = std::make_unique<Sounding>(path); });
    engine::EndThreads(); // after everything that they have to do

    std::map<std::string, std::string> ids;
    std::map<std::string, double> volume; // as the game plays it, in decibels
    std::set<std::string> loops;
    for (auto& [id, row] : *Tol::inst().GetExcelDic<SoundData>()) {
        ids[row->cn] += Format("{0}/{1} ", id, row->type);
        volume[row->cn] = 20 * std::log10(double(row->volume));
        if (row->type == 3 || row->type == 6) loops.insert(row->cn);
    }
    puts("| sound | id/type | s | peak dB | RMS dB | loudest 0.4 s | whole | on a small speaker: loudest | whole "
         "| DC | silence before/after, ms | centre Hz |\n|---|---|---|---|---|---|---|---|---|---|---|---|");
    for (auto& [name, one] : sounds)
        printf("| %s | %s | %.2f | %.1f | %.1f | %.1f | %.1f | %.1f | %.1f | %.3f | %.0f/%.0f | %.0f |\n", name.c_str(),
               ids[name].c_str(), one->seconds, one->peak, Decibels(one->power), one->all.loudest, one->all.whole,
               one->small.loudest, one->small.whole, one->offset, one->before * 1000, one->after * 1000, one->centre);

    double quietest = 0, loudest = -99;
    for (auto& [name, one] : sounds) {
        SCOPED_TRACE(name);
        EXPECT_TRUE(!ids[name].empty() || name == "music_tide") << "it is never heard; only the movie has no row";
        EXPECT_LT(std::abs(one->offset), 0.01);
        if (loops.contains(name))
            EXPECT_LE(one->seam, one->step) << "it clicks where it begins again";
        else
            EXPECT_LT(std::abs(one->wave.front()) + std::abs(one->wave.back()), 0.02) << "it clicks at an end";
        if (name.starts_with("music_")) {
            const double heard = one->small.whole + volume[name];
            quietest = std::min(quietest, heard), loudest = std::max(loudest, heard);
        }
        if (name.starts_with("reveal_")) { // players look at the item for some seconds
            const size_t second = size_t(double(one->wave.size()) / one->seconds);
            ASSERT_GT(one->seconds, 6);
            EXPECT_GT(Measure({&one->wave[5 * second], second}, int(second), true).whole, -45);
        }
    }
    EXPECT_LT(loudest - quietest, 3) << "the player would reach for the volume between two pieces of music";

    // The better an item, the grander its entrance.
    const std::vector<const char*> grades{"reveal_plain", "reveal_good", "reveal_rare", "reveal_rarest"};
    for (size_t i = 1; i < grades.size(); ++i)
        EXPECT_GT(sounds.at(grades[i])->small.loudest, sounds.at(grades[i - 1])->small.loudest) << grades[i];
    // Important sounds are louder than those that only answer them.
    for (const char* blow : {"audio_cut", "audio_blunt", "audio_pierce", "audio_magic", "audio_hit"})
        for (const char* answer :
             {"audio_shield", "audio_heal", "audio_buff", "murmur_bright", "murmur_calm", "murmur_low", "murmur_small",
              "voice_hello_1", "voice_hello_2", "voice_hello_3", "voice_hello_4"})
            EXPECT_GT(sounds.at(blow)->small.loudest, sounds.at(answer)->small.loudest + 1) << blow << " " << answer;
}

// If the mix goes beyond full scale, the device turns all of it down, just as the greatest blow lands.
TEST_F(Loudness, OfWholeBattles) {
    const engine::Lockstep lockstep(engine::DateTime::Of(2026, 1, 5)); // a piece of music is there at once
    ASSERT_TRUE(engine::Sound::OpenInMemory());
    puts("| battle | s | peak dB | loudest 0.4 s | whole |\n|---|---|---|---|---|");
    const struct {
        const char* name;
        int mission, level, speed;
    } battles[] = {{"1-1", 21000010, 5, 0},
                   {"1-5", 21000050, 10, 0},
                   {"2-5", 21000150, 15, 0},
                   {"3-4, faster", 21000240, 16, 1},
                   {"3-5, the Belfry", 21000250, 20, 0},
                   {"the same, fastest", 21000250, 20, 2},
                   {"an intruding boss", 21700050, 20, 0}};
    for (auto& battle : battles) {
        mix.clear();
        const auto outcome = skirmish.Play({.mission = battle.mission,
                                            .team = Skirmish::FirstHeroes(battle.level),
                                            .speedIndex = battle.speed,
                                            .watched = false});
        const Measured loud = Measure(mix, engine::Sound::RenderRate);
        const double peak = PeakOf(mix);
        printf("| %s | %.0f | %+.1f | %.1f | %.1f |\n", battle.name, double(mix.size()) / engine::Sound::RenderRate,
               peak, loud.loudest, loud.whole);
        EXPECT_TRUE(outcome.ended && loud.whole > -30) << battle.name;
        EXPECT_LE(peak, 0.5) << battle.name;
    }
}

} // namespace
