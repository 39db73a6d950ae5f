#include "game/shelf/sound/SoundAssets.h"

using Settings = AudioSourceSettings;

CLASS(Sound, Base<engine::DataAsset>, Member<&Sound::clip>);
CLASS(Settings, Base<engine::DataAsset>, Member<&Settings::mixer>, Member<&Settings::audioMixerGroup>,
      Member<&Settings::rolloffMode>, Member<&Settings::minDistance>, Member<&Settings::maxDistance>,
      Member<&Settings::use3DAttenuation>, Member<&Settings::bypassEffects>, Member<&Settings::bypassListenerEffects>,
      Member<&Settings::bypassReverbZones>, Member<&Settings::reverbZoneMix>, Member<&Settings::audioSourceVolume>,
      Member<&Settings::soundGroup>);

engine::SoundSource& AudioSourceSettings::CreateSource(SceneObject& object) const {
    auto& source = object.Add<engine::SoundSource>();
    ApplySettings(source);
    return source;
}

void AudioSourceSettings::ApplySettings(engine::SoundSource& source) const {
    source.playOnCreate = source.loop = false;
    source.mixer = mixer;
    source.group = audioMixerGroup;
    source.rolloff = rolloffMode;
    source.minDistance = minDistance;
    source.maxDistance = maxDistance;
    source.dopplerLevel = 0;
    source.spatialBlend = use3DAttenuation ? 1 : 0;
    source.bypassEffects = bypassEffects;
    source.bypassListenerEffects = bypassListenerEffects;
    source.bypassReverbZones = bypassReverbZones;
    source.reverbZoneMix = reverbZoneMix;
    source.volume = audioSourceVolume;
}
