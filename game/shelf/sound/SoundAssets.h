// The settings of the layered sound manager.
#pragma once
#include "engine/sound/SoundSource.h"
#include "game/Common.h"

ENUMERATION(SoundGroup, int, World, UI, World_NPCActorEffects, World_2D);
ENUMERATION(DuckGroup, int, World, UI, Music);
ENUMERATION(ButtonSoundType, int, Silent, Normal, Back, Subtle);
ENUMERATION(TransitionSoundType, int, Silent, Normal);

struct Sound : engine::DataAsset {
    Held<engine::SoundClip> clip;
};

struct AudioSourceSettings : engine::DataAsset {
    engine::SoundSource& CreateSource(SceneObject& object) const;
    void ApplySettings(engine::SoundSource& source) const;

    Held<engine::SoundMixer> mixer;
    std::string audioMixerGroup;
    engine::Rolloff rolloffMode = engine::Rolloff::Linear;
    float minDistance = 20, maxDistance = 100;
    bool use3DAttenuation = true, bypassEffects = false, bypassListenerEffects = false, bypassReverbZones = false;
    float reverbZoneMix = 1, audioSourceVolume = 1;
    SoundGroup soundGroup = SoundGroup::World;
};

struct ButtonSoundMapping {
    ButtonSoundType type = ButtonSoundType::Silent;
    Held<Sound> onPress, onRelease;
    using Members = MEMBERS(ButtonSoundMapping, type, onPress, onRelease);
};

struct TransitionSoundMapping {
    TransitionSoundType type = TransitionSoundType::Silent;
    Held<Sound> onShow, onHide;
    using Members = MEMBERS(TransitionSoundMapping, type, onShow, onHide);
};
