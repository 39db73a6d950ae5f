// Emits small pictures that fly, grow and fade: sparks, smoke, snow. It runs on game time, with or without a window,
// and is sorted like every renderer.
#pragma once
#include "engine/picture/Renderer.h"
#include "engine/picture/Sprite.h"

namespace engine {

class ParticleSystem : public Renderer {
public:
    Held<Sprite> sprite;  // null is a soft dot
    bool glows = false;   // adds its light to what is behind it
    float rate = 10;      // new ones per second
    int burst = 0;        // how many start at once at the beginning
    float duration = 0;   // of the emission, in seconds; 0 is until it is stopped
    float life = 1;       // of each, in seconds
    float radius = 0;     // they start within this distance
    float direction = 90; // degrees; 90 is up
    float spread = 360;   // degrees, both sides together
    float speed = 1;      // units per second; each has at least half of it
    Vector2 pull;         // acceleration by gravity or wind, in units per second squared
    float size = 0.2f, endSize = 0.2f;
    Color color{1, 1, 1, 1}, endColor{1, 1, 1, 0};
    bool playOnStart = true;
    bool emitting = true; // off: nothing new starts, but its time goes on

    void Play();
    void Stop();    // existing particles live to their end
    void Restart(); // from the beginning; existing particles vanish
    bool Playing() const { return playing_ || !particles_.empty(); }
    int Count() const { return int(particles_.size()); }

    static void PlayBelow(const SceneObject& object); // all at the object or below it
    static void StopBelow(const SceneObject& object);

    void Start() override;
    void Update() override;
    void Draw(Drawing& drawing) override;

private:
    struct Particle {
        double born;
        Vector2 place, speed;
    };
    void Emit(double born);
    std::vector<Particle> particles_; // oldest first
    double time_ = 0, next_ = 0;      // the time since the beginning; when the next one starts
    bool playing_ = false, touched_ = false;
    Mesh mesh_;
};

} // namespace engine
