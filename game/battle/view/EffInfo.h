// One visual effect of a battle: its row, its parent, its target and raider, and its callbacks. Keep the pointer if you
// may have to end it.
//
//   auto* spark = battle.New<EffInfo>(33010001, view.effControl, target, raider);
//   Tol::inst().effManager->PlayEff(spark);
//
// An animation with the event "arrive" is a shot: until then it flies from the raider to its place.
// A target or raider is a unit, a cell (TerrainNews), a prop, a place (Vector2), or nothing.
#pragma once
#include "game/Common.h"

class RoleNews;
struct EffData;

namespace engine {
class Renderer;
}

class EffInfo : public engine::Object {
public:
    EffInfo(int effID, Ref<SceneObject> parent, Value target = {}, Value raider = {}, Action<EffInfo*> instBackAct = {},
            Action<> playEndAct = {});

    void Play(); // shows the copy and starts its animation, unless that runs already
    void FixPos();
    void Order(); // sets the drawing order; call it again when the unit or prop that it depends on has moved
    void Init();  // collects the copy's renderers
    void BoneFollower();
    int NowOrder(const Value& orderBase) const;
    int NowPlaceOrder(const Value& orderBase) const;
    bool IsCurrentLeftAni() const;
    void InstComplete();
    void PlayComplete();

    // Destroys the copy. One that is still being loaded is destroyed when it arrives, and no callback runs.
    void End();

    RoleNews* m_roleFollower = nullptr; // the unit whose view it is attached to
    Ptr<EffData> m_effData;             // null if there is nothing to play
    Ref<SceneObject> parent;
    Ref<SceneObject> m_inst; // the copy, once it is loaded
    std::string m_boneName;
    Value m_target, m_raider;
    Action<> playEndAct;          // when the copy is destroyed
    Action<EffInfo*> instBackAct; // when it is in place
    int m_effType = 0;            // 1: belongs to a broken part of a boss
    float durationRound = 0;      // rounds that it lasts; 0 if it ends otherwise
    std::string m_modelName;
    std::vector<std::pair<Ref<engine::Renderer>, int>> m_meshRenderers; // each with what it adds to the effect's order
    bool isEnded = false;

private:
    void FindFollower();
    bool StartAnimation();
    void Fly();
};
