#include "engine/picture/ParticleSystem.h"

#include "engine/base/Random.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

CLASS(ParticleSystem, Base<Renderer>, Member<&ParticleSystem::sprite>, Member<&ParticleSystem::glows>,
      Member<&ParticleSystem::rate>, Member<&ParticleSystem::burst>, Member<&ParticleSystem::duration>,
      Member<&ParticleSystem::life>, Member<&ParticleSystem::radius>, Member<&ParticleSystem::direction>,
      Member<&ParticleSystem::spread>, Member<&ParticleSystem::speed>, Member<&ParticleSystem::pull>,
      Member<&ParticleSystem::size>, Member<&ParticleSystem::endSize>, Member<&ParticleSystem::color>,
      Member<&ParticleSystem::endColor>, Member<&ParticleSystem::playOnStart>, Member<&ParticleSystem::emitting>,
      Call<&ParticleSystem::Play>, Call<&ParticleSystem::Stop>, Call<&ParticleSystem::Restart>);

namespace {
constexpr size_t most = 2000;

const Held<Sprite>& SoftDot() {
    static const auto* dot = [] {
        constexpr int side = 32;
        std::vector<Color32> pixels;
        for (int i = 0; i < side * side; ++i) {
            Vector2 off = Vector2(float(i % side) + 0.5f, float(i / side) + 0.5f) / (side / 2) - Vector2(1, 1);
            float light = std::max(0.0f, 1 - off.Length());
            pixels.push_back({255, 255, 255, uint8_t(255 * light * light * (3 - 2 * light))});
        }
        return new Held<Sprite>(Sprite::Packed(MakeAsset<Texture>("", side, side, std::move(pixels)), "soft dot"));
    }();
    return *dot;
}
} // namespace

void ParticleSystem::Start() {
    if (playOnStart && !touched_) Play();
}

void ParticleSystem::Play() {
    touched_ = true;
    if (playing_) return;
    playing_ = true;
    if (particles_.empty()) time_ = 0;
    next_ = time_;
    for (int i = 0; i < burst; ++i) Emit(time_);
}
void ParticleSystem::Stop() {
    playing_ = false;
    touched_ = true;
}
void ParticleSystem::Restart() {
    particles_.clear();
    playing_ = false;
    Play();
}

void ParticleSystem::PlayBelow(const SceneObject& object) {
    for (auto* system : object.GetAllInChildren<ParticleSystem>(true)) system->Play();
}
void ParticleSystem::StopBelow(const SceneObject& object) {
    for (auto* system : object.GetAllInChildren<ParticleSystem>(true)) system->Stop();
}

void ParticleSystem::Emit(double born) {
    if (!emitting || particles_.size() >= most) return;
    auto turned = [](float degrees, float length) {
        float angle = degrees * std::numbers::pi_v<float> / 180;
        return Vector2(std::cos(angle) * length, std::sin(angle) * length);
    };
    Vector2 place = turned(effectRandom.Float(0, 360), radius * std::sqrt(effectRandom.Float(0, 1)));
    Vector2 way = turned(direction + spread * effectRandom.Float(-0.5f, 0.5f), speed * effectRandom.Float(0.5f, 1));
    particles_.push_back({born, place, way});
}

void ParticleSystem::Update() {
    if (!Playing()) return;
    time_ += Time::Delta();
    if (playing_ && rate > 0) {
        const double until = duration > 0 ? std::min(time_, double(duration)) : time_;
        // Skip those that would be dead by now, since they were never seen.
        if (next_ < time_ - life) next_ += std::ceil((time_ - life - next_) * rate) / rate;
        for (; next_ <= until && particles_.size() < most; next_ += 1.0 / rate) Emit(next_);
    }
    if (duration > 0 && time_ >= duration) playing_ = false;
    std::erase_if(particles_, [this](const Particle& p) { return time_ - p.born >= life; });
    if (!Playing()) time_ = 0;
}

void ParticleSystem::Draw(Drawing& drawing) {
    if (particles_.empty() || !SeenBy(drawing)) return;
    const Sprite& picture = sprite ? *sprite : *SoftDot();
    const Rect uv = picture.UV();
    const float wide = picture.area.height > 0 ? picture.area.width / picture.area.height : 1;
    mesh_.Clear();
    for (auto& p : particles_) {
        const float age = float(time_ - p.born), t = age / life;
        const Vector2 at = p.place + p.speed * age + pull * (age * age / 2);
        const float high = (size + (endSize - size) * t) / 2, side = high * wide;
        mesh_.AddQuad({at.x - side, at.y - high, side * 2, high * 2}, uv, Lerp(color, endColor, t).Bytes());
    }
    Piece piece = MakePiece(drawing, mesh_, picture.texture.get());
    static const Held<Material> light = MakeAsset<Material>("light", "UI/Add");
    if (glows && !piece.material) piece.material = light.get();
    drawing.Add(piece);
}

} // namespace engine
