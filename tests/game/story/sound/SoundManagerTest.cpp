// Music, effects and voices by the clock of the game.
#include "game/story/sound/SoundManager.h"

#include "engine/object/Time.h"
#include "engine/sound/SoundSource.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/NotifyConst.h"
#include "game/story/sound/AudioFadeInOut.h"
#include "tests/game/facade/SmallContent.h"

using engine::Preferences, engine::SoundSource;

namespace {

enum Sounds { March = 1, Waltz, Click, Boom, Hum, Cut, OtherCut, Hello, There, Bye, Silent, Lost, Broken, Tap };

struct SoundManagerTest : SmallContent {
    SoundManagerTest() {
        const std::pair<const char*, const char*> clips[] = {{"march", "30"}, {"waltz", "20"}, {"click", "0.5"},
                                                             {"hum", "2"},    {"hello", "1"},  {"there", "0.5"}};
        for (auto [name, length] : clips) File(name + std::string(".sound"), "voice sine\nA4:" + std::string(length));
        File("broken.ogg", "no sound");
        Table("Sound__en", R"([
            {"id": 1, "cn": "march", "volume": 0.8, "type": 3}, {"id": 2, "cn": "waltz", "volume": 0.5, "type": 3},
            {"id": 3, "cn": "click", "volume": 0.5, "type": 1}, {"id": 4, "cn": "hum", "volume": 1, "type": 7},
            {"id": 5, "cn": "hum", "volume": 1, "type": 6},     {"id": 6, "cn": "hum", "volume": 1, "type": 101},
            {"id": 7, "cn": "march", "volume": 1, "type": 101}, {"id": 8, "cn": "hello", "volume": 1, "type": 5},
            {"id": 9, "cn": "there", "volume": 1, "type": 5},   {"id": 10, "cn": "hello", "volume": 1, "type": 5},
            {"id": 11, "cn": "", "volume": 1, "type": 7},       {"id": 12, "cn": "lost", "volume": 1, "type": 7},
            {"id": 13, "cn": "broken", "volume": 1, "type": 7}, {"id": 14, "cn": "click", "volume": 1, "type": 0}])");
        ForgetSettings();
    }
    ~SoundManagerTest() override { ForgetSettings(); }
    static void ForgetSettings() {
        for (const char* key : {"sound_on_type1", "sound_on_type2", "sound_on_type3", "sound_on_type4",
                                "sound_volume_type1", "sound_volume_type3"})
            Preferences::Delete(key);
    }
    void SetUp() override { ASSERT_TRUE(Init()); }

    void Play(int sound) { // plays it, and waits until it is loaded
        Tol::inst().soundManager->Play(sound);
        for (int i = 0; i < 20 && Tol::inst().num > 0; ++i) game.Step(0);
    }
    static SoundSource& Channel(int type) { return Tol::inst().soundManager->m_audioSource(type); }
    static std::string On(int type) { // the clip that plays there
        SoundSource& source = Channel(type);
        return !source.Playing() ? "" : source.clip ? source.clip->name : "one-shot";
    }
};

TEST_F(SoundManagerTest, MusicFadesInGoesOnAndFadesOut) {
    SoundManager& sounds = *Tol::inst().soundManager;
    Play(March);
    EXPECT_EQ(On(3), "march");
    EXPECT_EQ(Channel(3).Owner().Parent()->Parent(), Tol::inst().TolvanKing.get());
    EXPECT_EQ(Channel(3).group, "Music");
    EXPECT_EQ(Channel(3).volume, 0);
    game.Run(0.5f, 0.1f);
    EXPECT_NEAR(Channel(3).volume, 0.4f, 1e-4f);
    game.Run(1, 0.1f);
    EXPECT_FLOAT_EQ(Channel(3).volume, 0.8f);

    Play(March); // already playing
    EXPECT_NEAR(Channel(3).Position(), 1.5f, 1e-3f);
    EXPECT_FLOAT_EQ(Channel(3).volume, 0.8f);

    Play(Waltz);
    EXPECT_EQ(On(3), "waltz");
    EXPECT_EQ(Channel(3).volume, 0);
    game.Run(25, 0.5f);
    EXPECT_EQ(On(3), "waltz"); // again
    sounds.ReplayBGM();
    EXPECT_EQ(Channel(3).Position(), 0);

    sounds.StopBgm();
    game.Run(0.5f, 0.1f);
    EXPECT_NEAR(Channel(3).volume, 0.25f, 1e-4f);
    Play(Waltz); // the fade-out goes on
    game.Run(0.6f, 0.1f);
    EXPECT_EQ(On(3), "");
    Play(Waltz);
    EXPECT_EQ(On(3), "waltz");
    game.Run(1.1f, 0.1f);
    EXPECT_FLOAT_EQ(Channel(3).volume, 0.5f);
}

TEST_F(SoundManagerTest, EachTypeHasAChannelOfItsOwnKind) {
    Play(Click);
    game.Step(0.3f);
    Play(Click); // over the first
    game.Step(0.3f);
    EXPECT_EQ(On(1), "one-shot");
    game.Step(0.3f);
    EXPECT_EQ(On(1), "");

    Play(Hum);
    Play(Boom);
    game.Run(3, 0.5f);
    EXPECT_EQ(On(6), "hum"); // repeats
    EXPECT_EQ(On(7), "");

    // While the next one loads, only a channel above 100 is silent.
    Play(Boom);
    Play(Cut);
    auto& sounds = *Tol::inst().soundManager;
    engine::LogCapture log;
    Tol::inst().resManager->ClearAll(); // so that it takes a while
    sounds.Play(OtherCut);
    EXPECT_EQ(On(101), "");
    EXPECT_EQ(On(7), "hum");
    Play(OtherCut);
    EXPECT_EQ(On(101), "march");
}

TEST_F(SoundManagerTest, WhatHasNoSoundIsTold) {
    Play(Boom);
    engine::LogCapture log;
    Play(Silent);
    EXPECT_TRUE(log.All().empty());
    Play(Lost);
    EXPECT_TRUE(log.Contains("找不到资源 lost,请检查资源或者生成资源列表"));
    EXPECT_EQ(On(7), "hum");
    Play(Broken);
    EXPECT_EQ(On(7), "");
}

TEST_F(SoundManagerTest, StoppingAndLettingGo) {
    auto& sounds = *Tol::inst().soundManager;
    auto& assets = *Tol::inst().resManager;
    Play(Boom);
    Play(Hum);
    Play(March);
    sounds.StopAudio(Waltz); // its channel plays another
    EXPECT_EQ(On(3), "march");
    sounds.StopAudio(March);
    EXPECT_EQ(On(3), "");
    EXPECT_TRUE(sounds.TypeHolder(3));
    game.Run(1.5f, 0.1f);
    EXPECT_TRUE(assets.IsLoaded("march"));

    sounds.StopPlayByType(3);
    EXPECT_FALSE(sounds.TypeHolder(3));
    game.Run(1.5f, 0.1f);
    EXPECT_FALSE(assets.IsLoaded("march"));

    sounds.StopPlayByType(6);
    game.Run(1.5f, 0.1f);
    EXPECT_TRUE(assets.IsLoaded("hum")) << "the other channel has it too";
    Tol::ClearAllAsset();
    EXPECT_EQ(On(7), "");
    Play(Boom);
    EXPECT_EQ(On(7), "hum");
}

TEST_F(SoundManagerTest, VoicesFollowOneAnother) {
    auto& sounds = *Tol::inst().soundManager;
    int ends = 0;
    const Tol::NotifyDelegate count = [&](auto&) { ++ends; };
    Tol::inst().AddNotifyListener(NotifyConst::DIALOG_AUDIO_END, count);
    for (float speed : {1.0f, 2.0f}) { // a fast battle hurries them
        engine::Time::SetScale(speed);
        auto next = std::make_shared<std::vector<int>>(std::vector<int>{Bye, There});
        sounds.StopDialog();
        sounds.AddNextDialogSound(next);
        Play(Hello);
        std::string heard;
        double begun = engine::Time::Now(), last = begun;
        for (ends = 0; !ends && engine::Time::Now() < begun + 5; game.Step(0.05f)) {
            const std::string now = std::to_string(next->size()) + On(5) + " ";
            if (!On(5).empty() && !heard.ends_with(now)) heard += now, last = engine::Time::Now();
        }
        EXPECT_EQ(heard, "2hello 1hello 0there ") << speed;
        EXPECT_NEAR(last - begun, 2, 0.3) << speed;
        EXPECT_NEAR(engine::Time::Now() - last, 0.5, 0.2) << speed;
        game.Run(3, 0.1f);
        EXPECT_EQ(ends, 1);
    }
    engine::Time::SetScale(1);

    auto next = std::make_shared<std::vector<int>>(std::vector<int>{There});
    sounds.AddNextDialogSound(next);
    Play(Hello);
    sounds.StopDialog();
    EXPECT_TRUE(next->empty());
    game.Run(3, 0.1f);
    EXPECT_EQ(On(5), "");
    EXPECT_EQ(ends, 1);

    // A voice that is still loading when its line is skipped neither plays nor ends the next line.
    Tol::inst().resManager->ClearAll();
    sounds.Play(Hello);
    sounds.StopDialog();
    game.Run(3, 0.1f);
    EXPECT_EQ(On(5), "");
    EXPECT_EQ(ends, 1);
    Play(Hello);
    EXPECT_EQ(On(5), "hello");
    Tol::inst().RemoveNotifyListener(NotifyConst::DIALOG_AUDIO_END, count);
}

TEST_F(SoundManagerTest, ThePlayersSettings) {
    auto& sounds = *Tol::inst().soundManager;
    EXPECT_FALSE(sounds.IsMute(3) || sounds.IsMute(1));
    EXPECT_EQ(sounds.Volume(3), 1);
    Channel(2);
    for (int type : {1, 2, 4}) sounds.Sound_ON_OFF(type, true); // as the settings screen does
    EXPECT_TRUE(sounds.IsMute(0) && sounds.IsMute(7));
    EXPECT_FALSE(sounds.IsMute(3));
    EXPECT_EQ(Preferences::GetInt("sound_on_type1", 1), 0);
    EXPECT_TRUE(Channel(2).mute);
    Play(Click);
    EXPECT_EQ(On(1), "");

    // The settings screen doesn't know the other channels, but they follow it, whenever they were made.
    Play(Tap);
    EXPECT_EQ(On(0), "");
    Play(Hum);
    auto mutedOthers = [] { return Channel(0).mute + Channel(5).mute + Channel(6).mute + Channel(101).mute; };
    EXPECT_EQ(mutedOthers(), 4);
    for (int type : {1, 2, 4}) sounds.Sound_ON_OFF(type, false);
    EXPECT_EQ(mutedOthers(), 0);
    Play(Tap);
    EXPECT_EQ(On(0), "one-shot");
    for (int type : {1, 2, 4}) sounds.Sound_ON_OFF(type, true);
    EXPECT_EQ(mutedOthers(), 4);
    EXPECT_FALSE(Channel(3).mute);

    Play(March);
    game.Run(1.5f, 0.1f);
    sounds.Sound_Volume(3, 0.5f);
    EXPECT_FLOAT_EQ(Channel(3).volume, 0.4f);
    sounds.BGMMute();
    EXPECT_TRUE(Channel(3).mute);
    EXPECT_FALSE(sounds.IsMute(3));
    sounds.BGM_No_Mute();
    EXPECT_FALSE(Channel(3).mute);

    Destroy(Tol::inst().TolvanKing.get()); // the next start reads what was saved
    game.Step(0);
    ASSERT_TRUE(Init());
    EXPECT_TRUE(Tol::inst().soundManager->IsMute(1));
    EXPECT_FALSE(Tol::inst().soundManager->IsMute(3));
    EXPECT_EQ(Tol::inst().soundManager->Volume(3), 0.5f);
    EXPECT_TRUE(Channel(7).mute);
}

} // namespace
