// Plays all music, effects and voices. A sound is a row of the Sound table; its type is the channel it plays on:
//
//   0, 1, 2   one-shots, over whatever else sounds there
//   3         music: repeats, fades in, and out with StopBgm
//   5         voices of dialogues, one after another
//   6         repeats
//   others    one at a time; above 100, the old one falls silent at once and not only when the new one is loaded
//
//   if (auto sounds = Tol::inst().soundManager) sounds->Play(86001002);
#pragma once
#include "game/framework/base/BaseMono.h"

#include <map>

class AssetHolder;
class LoadEvent;
struct SoundData;

namespace engine {
struct SoundMixer;
class SoundSource;
} // namespace engine
namespace TolvanEngine {
class AudioFadeInOut;
}

class SoundManager : public BaseMono {
public:
    SoundManager();
    ~SoundManager() override;

    void Play(int audioID);             // a clip already playing on its channel plays on
    void StopAudio(int audioID);        // does nothing for a one-shot, or if its channel has another clip by now
    void StopPlayByType(int soundType); // including what is still loading for that channel
    void StopAllAudio();
    void ClearAll(); // stops and releases all sounds

    void StopBgm(); // fades out in a second
    void ReplayBGM();
    void BGMMute(); // for a while; the player's setting stays
    void BGM_No_Mute();

    // Adds voices to follow the present one. The list is shared: it empties as they play, and when they are stopped.
    // After the last one comes NotifyConst::DIALOG_AUDIO_END.
    void AddNextDialogSound(Ptr<std::vector<int>> soundIDs);
    void StopDialog();

    // ---- the player's settings. There is one for music (3) and one for all the rest, which is read by any other type
    // and written as 1.
    bool IsMute(int type);
    float Volume(int type);
    void Sound_ON_OFF(int type, bool isMute); // 1 mutes every channel but music's, any other type its own
    void Sound_Volume(int type, float volume);

    // ---- channels. They are made when first used and stay.
    engine::SoundSource& m_audioSource(int type);
    Ptr<AssetHolder> TypeHolder(int soundType) const; // keeps the clip on a channel; null if there is none
    void TypePlay(int soundType);                     // starts its clip, if it isn't playing
    Routine WaitAutoNext(float time);
    void ShotLoaded(Ptr<LoadEvent> event);
    void ClipLoaded(Ptr<LoadEvent> event);

    void Start() override;
    void OnDestroyBefore() override;

    Held<engine::SoundMixer> audioMixer;
    OrderedMap<int, Ref<engine::SoundSource>> dic_audioSource;
    OrderedMap<int, Ptr<AssetHolder>> m_TypeHolderDic;
    // The settings read so far, by channel.
    OrderedMap<int, bool> dic_audioMute;
    OrderedMap<int, float> dic_audioVolume;
    std::vector<int> shotAudioTypes{0, 1, 2};
    Ref<TolvanEngine::AudioFadeInOut> MusicFade;
    Ptr<std::vector<int>> m_dialogSoundIDs;
    RoutineHandle m_dialogCoroutin;

private:
    bool IsLate(const LoadEvent& event); // its channel has been stopped since it was asked for
    void LetGo(int soundType);           // releases the channel's clip
    std::map<int, int> stops_;           // how often each channel was stopped by its type
};
