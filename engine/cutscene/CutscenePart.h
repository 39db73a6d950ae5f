// What tracks and clips of a cutscene have in common: the object they act on, and the callbacks as time passes over
// them.
#pragma once
#include "engine/base/Fields.h"
#include "engine/base/Vector.h"
#include "engine/object/Component.h"

namespace engine {

class Cutscene;

// All tracks and clips below an object with this component act on the same actor. The group's name is the object's.
class CutsceneGroup : public Component {
public:
    Ref<SceneObject> actor;
};

class CutscenePart : public Component {
public:
    SceneObject* Actor() const;    // null outside a group
    Cutscene& GetCutscene() const; // the one above it
    bool Inside() const { return inside_; }

    // Times are seconds from its own start.
    virtual bool OnInitialise() { return true; }                 // each time it is played; false skips this part
    virtual void OnEnter() {}                                    // reached while playing forwards
    virtual void OnUpdate(float /*time*/, float /*previous*/) {} // in each frame in which the time is inside it
    virtual void OnExit() {}                                     // left while playing forwards, even by Stop
    virtual void OnReverseEnter() {}                             // reached while playing backwards
    virtual void OnReverse() {}                                  // left while playing backwards, even by Stop

private:
    friend class Cutscene;
    bool usable_ = false, inside_ = false;
};

// Lasts as long as the cutscene. Called before its clips.
class CutsceneTrack : public CutscenePart {};

class CutsceneClip : public CutscenePart {
public:
    float start = 0, length = 1;
    float blendIn = 0, blendOut = 0; // seconds at both ends in which its weight rises and falls

    float Weight(float time) const; // 0 to 1
    CutsceneTrack* Track() const;   // the last one before it on its object, or the nearest above; may be null
};

// A point in the space of an object.
struct SpacedPoint {
    Vector3 point;
    Ref<SceneObject> space; // null is the cutscene's own object
    Vector3 ToWorld(const CutscenePart& asking) const;
    struct Members;
};
struct SpacedPoint::Members : MEMBERS(SpacedPoint, point, space) {};

} // namespace engine
