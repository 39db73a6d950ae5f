// The number or word that floats over a unit when something happens to it. It comes from a pool and goes back by
// itself.
//
//   auto number = BattleCache::GetBattleHitNum();
//   number->Init(VALUETYPE::CRIT, target, EFFECT::MAGICDAMAGE);
//   number->ShowHitNum(-120, 0, nullptr);    for each blow; they add up
//   number->HitEnd();
#pragma once
#include "engine/tween/Tween.h"
#include "game/battle/hud/VALUETYPE.h"
#include "game/framework/base/BaseMono.h"

#include <optional>

class HitnumNode;
class RoleMono;
class RoleNews;
enum class EFFECT : int;
struct SkillbuffData;

class BattleHitNum : public BaseMono {
public:
    static constexpr float Buff_MoveYOffset = 50, Buff_MoveYTime = 0.5f;
    static constexpr engine::Ease Buff_MoveYEase = engine::Ease::InOutExpo;

    // The kind may also be any word: VALUETYPE(80200001). The effect chooses the digits.
    void Init(VALUETYPE valueType, RoleNews* target, EFFECT effect, const std::string& boneName = "");
    // Adds a change of hit points, and what a shield took of the blow. `skillShow` is the buff's row for the kind BUFF.
    void ShowHitNum(int singleValue, int absorbValue = 0, const SkillbuffData* skillShow = nullptr);
    void HitEnd(); // there are no more blows to show
    // Runs when the number ends. References to it must be dropped then, because the pool may give it to others.
    Action<> whenEnded;

    Routine GetHitNumPos(Ref<RoleNews> target, std::string boneName);
    void LateUpdate() override;       // keeps it in place while the camera moves
    void PlayHitFloat();              // both rows: what the shield took is above the hit points
    void UpdateHitFloat(int value);   // writes the row of hit points
    void UpdateAbsorbShow(int value); // writes the shield's row
    void FixValue2Pos();              // puts the shield's row above the other, or in its place
    void FadeIn();                    // fades the row of hit points in
    void FadeIn2();                   // fades the shield's row in
    Routine WaitFixPos();             // waits until its time is over, lets it rise and returns it to the pool
    void OnDestroyAfter() override;

    Vector3 m_firstScale{0.4f, 0.4f, 0.4f}, m_normalScale{0.6f, 0.6f, 0.6f}, m_critScale{1, 1, 1};
    std::string numJoinPart; // the set of digits
    VALUETYPE m_valueType = VALUETYPE::NONE;
    float duration = 0.5f; // of a rolling number, and the least time that it stays after HitEnd
    Ref<SceneObject> m_fixPos;
    RoutineHandle m_waitEnd;
    float m_waitTime = 0; // seconds until it ends by itself
    int m_totalValue = 0, m_totalAbsorbValue = 0;
    engine::Tween m_anim, m_anim2;
    int m_current_num = 0, m_current_num2 = 0; // what the two rows show at the moment
    Color m_firstColor{1, 1, 1, 0};
    float m_moveTime = 0.6f, m_moveDir = 15;
    bool m_isFixPos = false; // a bone's place is being read

private:
    HitnumNode& Node();
    void Pop(SceneObject& row, SceneObject& grid, SceneObject& mark);

    std::optional<Vector3> place_; // in the world
    Ref<RoleMono> view_;
    bool ending_ = false; // it goes back to the pool once, however often it is ended
};
