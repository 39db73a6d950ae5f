#include "engine/sound/SoundSource.h"

#include "engine/object/Class.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/sound/Sound.h"

#include <algorithm>
#include <cmath>

namespace engine {

// ---- one sound
float SoundSource::Sounding::Position() const {
    const double passed = std::max(0.0, Time::RealNow() - begun) * pitch, length = clip->Length();
    return float(loop && length > 0 ? std::fmod(passed, length) : passed);
}
bool SoundSource::Sounding::Over() const { // tolerates rounding errors of added frame times
    return !loop && (Time::RealNow() - begun) * pitch >= double(clip->Length()) - 1e-4;
}

// ---- the source
void SoundSource::OnEnable() {
    Sound::sources.push_back(this);
    if (playOnCreate) Play();
}
void SoundSource::OnDisable() {
    Stop();
    std::erase(Sound::sources, this);
}

void SoundSource::Begin(const Held<SoundClip>& what, float scale, bool loops, bool single) {
    if (!what || !ActiveAndEnabled()) return;
    if (!Sound::IsOpen()) std::erase_if(sounding_, [](auto& s) { return s.Over(); }); // otherwise Sound removes them
    // The same sound started several times at once is played once: equal waves would add up and be too loud.
    const auto twin = [&](const Sounding& one) {
        return one.single && one.scale > 0 && one.clip.get() == what.get() && Time::RealNow() - one.begun < 0.03;
    };
    if (single && std::ranges::any_of(sounding_, twin)) scale = 0;
    sounding_.push_back({what.Share(), Time::RealNow(), scale, std::max(pitch, 0.01f), loops, single});
}
void SoundSource::Play() {
    std::erase_if(sounding_, [](Sounding& one) {
        if (!one.single) Sound::Silence(one.voice, one.device);
        return !one.single;
    });
    Begin(clip, 1, loop, false);
}
void SoundSource::PlayOnce(Held<SoundClip> once, float scale) { Begin(once, scale, false, true); }

void SoundSource::Stop() {
    for (Sounding& one : sounding_) Sound::Silence(one.voice, one.device);
    sounding_.clear();
}

bool SoundSource::Playing() const {
    return std::ranges::any_of(sounding_, [](auto& s) { return !s.Over(); });
}

const SoundSource::Sounding* SoundSource::Main() const {
    auto main = std::ranges::find_if(sounding_, [](auto& s) { return !s.single && !s.Over(); });
    return main == sounding_.end() ? nullptr : &*main;
}
float SoundSource::Position() const {
    const Sounding* main = Main();
    return main ? main->Position() : 0;
}
void SoundSource::SetPosition(float seconds) {
    auto* main = const_cast<Sounding*>(Main());
    if (!main) return;
    main->begun = Time::RealNow() - std::clamp(seconds, 0.0f, main->clip->Length()) / main->pitch;
    Sound::Silence(main->voice, main->device); // the device restarts it at the new position
    main->voice = 0;
}

int SoundSource::PositionInSamples() const {
    const Sounding* main = Main();
    return main ? int(std::lround(double(main->Position()) * main->clip->Rate())) : 0;
}
void SoundSource::SetPositionInSamples(int samples) {
    if (const Sounding* main = Main()) SetPosition(float(samples) / float(main->clip->Rate()));
}

float SoundSource::Gain() const {
    const float own = mute ? 0 : volume * (mixer ? mixer->GainOf(group) : 1);
    if (spatialBlend <= 0 || Sound::listeners.empty() || maxDistance <= minDistance) return own;
    const float away = Distance(GetTransform().Position(), Sound::listeners.back()->GetTransform().Position());
    const float distance = std::clamp(away, std::max(minDistance, 1e-3f), maxDistance);
    const float left =
        rolloff == Rolloff::Linear ? (maxDistance - distance) / (maxDistance - minDistance) : minDistance / distance;
    return own * std::lerp(1.0f, left, spatialBlend);
}

// ---- the listener
void SoundListener::OnEnable() { Sound::listeners.push_back(this); }
void SoundListener::OnDisable() { std::erase(Sound::listeners, this); }

// ---- the mixer
float SoundMixer::Get(std::string_view wanted) const {
    const auto found = std::ranges::find(parameters, wanted, &Parameter::name);
    return found == parameters.end() ? 0 : found->value;
}
bool SoundMixer::Set(std::string_view wanted, float value) {
    const auto found = std::ranges::find(parameters, wanted, &Parameter::name);
    if (found != parameters.end()) found->value = value;
    return found != parameters.end();
}
float SoundMixer::GainOf(std::string_view group) const {
    float decibels = 0;
    for (auto& one : parameters)
        if (one.group == group && one.effect == MixerEffect::Volume) decibels += one.value;
    return std::pow(10.0f, decibels / 20);
}
float SoundMixer::CutOffOf(std::string_view group) const {
    float lowest = NoCutOff;
    for (auto& one : parameters)
        if (one.group == group && one.effect == MixerEffect::LowPass) lowest = std::min(lowest, one.value);
    return lowest;
}

CLASS(SoundSource, Base<Component>, Member<&SoundSource::clip>, Member<&SoundSource::loop>,
      Member<&SoundSource::volume>, Member<&SoundSource::mute>, Member<&SoundSource::group>,
      Member<&SoundSource::mixer>, Member<&SoundSource::pitch>, Member<&SoundSource::playOnCreate>,
      Member<&SoundSource::spatialBlend>, Member<&SoundSource::minDistance>, Member<&SoundSource::maxDistance>,
      Member<&SoundSource::rolloff>, Call<&SoundSource::Play>, Call<&SoundSource::Stop>);
CLASS(SoundListener, Base<Component>);
CLASS(SoundMixer, Base<DataAsset>, Member<&SoundMixer::groups>, Member<&SoundMixer::parameters>);

} // namespace engine
