// Throws out small pictures that fly, grow and fade: sparks, smoke, snow. It runs on game time, with a picture or
// without, and is sorted like every renderer.
#pragma once
#include "engine/picture/Renderer.h"
#include "engine/picture/Sprite.h"

namespace engine {

class ParticleSystem : public Renderer {
public:
    Held<Sprite> sprite;  // none is a soft dot
    bool glows = false;   // adds its light to what lies behind
    float rate = 10;      // new ones a second
    int burst = 0;        // as many at once at the beginning
    float duration = 0;   // of the emission in seconds; 0 goes on until it is stopped
    float life = 1;       // of each, in seconds
    float radius = 0;     // they begin within this distance
    float direction = 90; // degrees; 90 is up
    float spread = 360;   // degrees to both sides together
    float speed = 1;      // units a second; each has half of it at least
    Vector2 pull;         // what speeds them up, units a second per second: gravity or wind
    float size = 0.2f, endSize = 0.2f;
    Color color{1, 1, 1, 1}, endColor{1, 1, 1, 0};
    bool playOnStart = true;
    bool emitting = true; // off: nothing new, while its time goes on

    void Play();
    void Stop();    // what flies lives to its end
    void Restart(); // from the beginning; what flies vanishes
    bool Playing() const { return playing_ || !particles_.empty(); }
    int Count() const { return int(particles_.size()); }

    static void PlayBelow(const SceneObject& object); // all of them, itself included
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
    double time_ = 0, next_ = 0;      // since the beginning; when the next one comes
    bool playing_ = false, touched_ = false;
    Mesh mesh_;
};

} // namespace engine
