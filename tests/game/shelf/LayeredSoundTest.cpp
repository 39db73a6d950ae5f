// The layered sound manager and the gate's sound sets, as their templates set them up.
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/sound/Score.h"
#include "engine/sound/Sound.h"
#include "game/shelf/sound/GateSoundManager.h"
#include "game/shelf/sound/Orvel2SoundManger.h"
#include "game/shelf/sound/SoundEffect.h"

using engine::Assets;

namespace {

struct LayeredSound : testing::Test {
    LayeredSound() { engine::SetFolders({.builtIn = SOURCE_DIR "/content"}); }
    ~LayeredSound() override { engine::SetFolders({}); }

    static Orvel2SoundManger& Make() {
        return *Assets::Load<engine::Template>("LayeredSound")->Copy().Get<Orvel2SoundManger>();
    }
    static Held<Sound> Named(const char* name) { return Assets::Load<Sound>(name); }
    static Held<Sound> Tone(int hertz) {
        auto sound = engine::MakeAsset<Sound>("tone");
        sound->clip = std::make_shared<engine::SoundClip>(
            1, std::make_shared<std::string>(Format("loop 1\nvoice sine\n{0}:1", hertz)),
            [](const std::string& text) { return engine::Score(text).Play(); });
        return sound;
    }
    float Loudness() { // of what the device renders, once the changes have reached it
        game.Run(1.1f);
        engine::Sound::Render(0.1f);
        double squares = 0;
        const auto samples = engine::Sound::Render(1);
        for (const float one : samples) squares += double(one) * one;
        return float(std::sqrt(squares / double(samples.size())));
    }
    engine::Game game;
};

TEST_F(LayeredSound, DuckingAndTheLowPassAreHeard) {
    ASSERT_TRUE(engine::Sound::OpenInMemory());
    auto& manager = Make();
    manager.PlayMusic(Tone(8000), false); // before it has started
    const float high = Loudness();
    ASSERT_GT(high, 0.05f);
    manager.DuckChannel(DuckGroup::Music, "talk", 0.25f);
    EXPECT_NEAR(Loudness() / high, 0.25f, 0.01f);
    manager.DuckChannel(DuckGroup::Music, "talk", 1);

    manager.SetMusicLowpass("a", true, true);
    manager.SetMusicLowpass("b", true, false);
    manager.SetMusicLowpass("a", false, false);
    EXPECT_LT(Loudness() / high, 0.2f);
    manager.PlayMusic(Tone(200), false);
    EXPECT_GT(Loudness() / high, 0.9f);
    manager.SetSFXEnabled(false);
    EXPECT_LT(Loudness() / high, 0.001f);
    manager.SetSFXEnabled(true);
    EXPECT_EQ(manager.GetMixerParameter("WorldVolume"), 0);
}

TEST_F(LayeredSound, TracksFadeIntoEachOtherInSyncAndAStingInterruptsThem) {
    auto& manager = Make();
    manager.PlayMusic(Named("layered_calm"), false);
    game.Run(0.5f);
    const auto first = manager.GetCurrentMusicLayer();
    EXPECT_EQ(first->Source().volume, 0.7f); // a fade without length is over at once
    manager.PlayMusic(Named("layered_battle"), true);
    game.Run(0.25f);
    const auto second = manager.GetCurrentMusicLayer();
    EXPECT_NEAR(second->Source().PositionInSamples() - first->Source().PositionInSamples(), 700, 2);
    EXPECT_NEAR(first->Source().volume + second->Source().volume, 0.7f, 0.01f);
    game.Run(0.5f);
    EXPECT_FALSE(first->GetClip());

    manager.PlaySting(Named("layered_sting"), false);
    game.Run(0.1f);
    EXPECT_EQ(second->Source().volume, 0);
    game.Run(Named("layered_sting")->clip->Length());
    EXPECT_TRUE(second->IsFadingInOrPlaying() && !manager.IsPlayingSting());
    EXPECT_LT(second->Source().Position(), 0.2f);
}

TEST_F(LayeredSound, EffectsOfOneGroupBeginInFramesOfTheirOwnAndFadeWithDistance) {
    auto& manager = Make();
    auto& one = *manager.Owner().Find("bell")->Get<SoundEffect>();
    auto& other = *one.Owner().Copy().Get<SoundEffect>();
    game.Step(0.01f);
    one.PlaySound(), other.PlaySound();
    EXPECT_TRUE(one.m_audio->Playing() && !other.m_audio->Playing());
    game.Run(0.02f, 0.01f);
    EXPECT_TRUE(other.m_audio->Playing());
    other.GetTransform().SetPosition({60, 0, 0});
    EXPECT_FLOAT_EQ(other.m_audio->Gain(), 0.5f);
    manager.StopAllSFX();
    EXPECT_FALSE(one.m_audio->Playing() || other.m_audio->Playing());
}

TEST_F(LayeredSound, TheGatesClicksTakeTurnsAndItsMusicFadesOut) {
    auto& gate = *Assets::Load<engine::Template>("GateSounds")->Copy().Get<GateSoundManager>();
    const auto first = gate.uiSounds->Play("ButtonClick", gate.Owner()),
               second = gate.uiSounds->Play("ButtonClick", gate.Owner());
    EXPECT_NE(first->clip, second->clip);
    EXPECT_EQ(first->Name(), "AudioSource: Clip[" + first->clip->name + "] Spawned from " + gate.Name());
    EXPECT_FALSE(gate.uiSounds->Play("none", Vector3()));
    const auto loop = gate.uiSounds->PlayLoop("ButtonPress", gate.Owner());

    gate.m_MusicSource->clip = Named("layered_calm")->clip, gate.ReadyToPlayMusic = true;
    game.Run(2);
    EXPECT_TRUE(!first && loop->Playing() && gate.m_MusicSource->volume == 1);
    gate.PlayFadeAudio(loop, false, 0);
    EXPECT_EQ(loop->volume, 0);
    gate.PlayeMusic("another", true, 1);
    game.Run(1.1f);
    EXPECT_FALSE(gate.m_MusicSource->Playing());
}

} // namespace
