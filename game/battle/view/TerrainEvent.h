// Turns touches on the board into commands. A tap is "click_terrain", a long press "click_terrain_tips"; a drag lifts
// one of the player's units, shows its way and its range, and moves it on release. One press is handled at a time, and
// in a battle step of the guide only on the guide's cells.
#pragma once
#include "engine/input/Handlers.h"
#include "game/framework/base/BaseMono.h"

class RoleNews;

class TerrainEvent : public BaseMono, public engine::ColliderReleaseHandler {
public:
    void Start() override;

    // While the guide's mask covers the board, it passes presses and drags on to these. The release comes through the
    // board's collider, whatever covers it.
    void OnPointerDownDelegate(engine::PointerEvent& data);
    void OnPointerBeginDragDelegate(engine::PointerEvent& data);
    void OnPointerDragDelegate(engine::PointerEvent& data);
    void OnPointerEndDelegate(engine::PointerEvent& data);
    void OnColliderRelease(engine::PointerEvent& data) override;
    Routine LongPress(Ref<engine::PointerEvent> data);

    bool IsNoCanClick() const; // a unit acts or a skill plays
    bool IsBattleGuide() const;
    bool RayCastPlace(float screenX, float screenY, Vector2& place) const;
    void ConfirmPlace(float x, float y, bool first); // shows the dragged unit's way there
    bool ClickValidEnd(float x, float y) const;      // the guide allows a release there

    // ---- the end of a press
    void ResetPointEvent();
    void StopMoveLight();
    void AllBackToRealPlace();
    void StopLongPress();

    Ref<engine::PointerEvent> m_pointEventData; // of the press that is being handled
    Ref<RoleNews> m_currentRole;                // who is dragged
    Ref<SceneObject> m_startPoint;
    RoutineHandle m_longCorou;
    Vector3 _vec3TargetScreenSpace, _vec3TargetWorldSpace;
    Ref<Transform> _trans;
    Vector3 _vec3MouseScreenSpace, _vec3Offset;
    Vector2 m_lastShowPlace{-1, -1};
    std::vector<std::string> m_guidePlace; // the cell to press and the one to release on; empty outside the guide

private:
    bool IsHandled(const engine::PointerEvent& data) const;
    void Command(const engine::PointerEvent& release);
};
