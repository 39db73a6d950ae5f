#include "engine/sound/SoundSource.h"

#include "engine/object/Class.h"
#include "engine/object/Time.h"
#include "engine/sound/Sound.h"

#include <algorithm>
#include <cmath>

namespace engine {

// ---- one sound
float SoundSource::Sounding::Position() const {
    const double passed = std::max(0.0, Time::RealNow() - begun), length = clip->Length();
    return float(loop && length > 0 ? std::fmod(passed, length) : passed);
}
bool SoundSource::Sounding::Over() const { // frames don't add up to the last digit
    return !loop && Time::RealNow() - begun >= double(clip->Length()) - 1e-4;
}

// ---- the source
void SoundSource::OnEnable() { Sound::sources.push_back(this); }
void SoundSource::OnDisable() {
    Stop();
    std::erase(Sound::sources, this);
}

void SoundSource::Begin(const Held<SoundClip>& what, float scale, bool loops, bool single) {
    if (!what || !ActiveAndEnabled()) return;
    if (!Sound::IsOpen()) std::erase_if(sounding_, [](auto& s) { return s.Over(); }); // else the device clears away
    sounding_.push_back({what.Share(), Time::RealNow(), scale, loops, single});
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
    main->begun = Time::RealNow() - std::clamp(seconds, 0.0f, main->clip->Length());
    Sound::Silence(main->voice, main->device); // the device begins anew at the new place
    main->voice = 0;
}

// ---- the listener
void SoundListener::OnEnable() {
    if (!listening_) listening_ = true, ++Sound::listeners;
}
void SoundListener::OnDisable() {
    if (listening_) listening_ = false, --Sound::listeners;
}

CLASS(SoundSource, Base<Component>, Member<&SoundSource::clip>, Member<&SoundSource::loop>,
      Member<&SoundSource::volume>, Member<&SoundSource::mute>, Member<&SoundSource::group>, Call<&SoundSource::Play>,
      Call<&SoundSource::Stop>);
CLASS(SoundListener, Base<Component>);
CLASS(SoundMixer, Base<DataAsset>, Member<&SoundMixer::groups>);

} // namespace engine
