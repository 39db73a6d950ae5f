// What is seen of one unit: its body with the animations and their events, its movement over the board, the bars above
// it, the signs and effects on it, and a boss's parts. The director copies the template "AI" onto the unit's cell and
// sets `news`; from its first frame on the unit knows it as `m_roleMono`.
//
// Nothing here needs a body. A unit whose figure can't be loaded fights unseen, and the steps that wait for it go on.
#pragma once
#include "game/framework/base/AniType.h"
#include "game/framework/base/BaseMono.h"

#include <array>
#include <optional>

class AssetHolder;
class BaseSkillEff;
class EffInfo;
class PartNews;
class RoleNews;
class TerrainMono;
struct EffData;

namespace engine {
class FigureRenderer;
class SpriteRenderer;
class Tracks;
struct PlayedAnimation;
} // namespace engine

class RoleMono : public BaseMono {
public:
    using Entry = Ptr<engine::PlayedAnimation>;

    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;
    void OnDestroyBefore() override;

    int Group() const;
    Vector2 Place() const;
    bool isBodyNull() const;                // its body or its behaviour tree hasn't arrived yet
    BaseSkillEff* m_seInfo() const;         // the effect that the director is playing, or null
    engine::Tracks* AnimationState() const; // null without a body
    static Ref<TerrainMono> GetTerrain(float x, float y);

    // ---- the body
    void CreateBody(); // of the unit's present model; ends in the director's RoleMonoInitEnd
    void AddBodyEnd(Ref<SceneObject> inst, const Value::List& param); // `inst` is null if it can't be loaded
    void InitBodyData();
    bool IsBody(const SceneObject* object) const;
    void HideOrShowBody(bool active);
    void PerLoadRes(const std::string& resName);  // keeps an asset as long as the view lives
    void SetSkinExt(const std::string& skinName); // over the present one, as soon as that is possible
    bool CanSetSkin() const;
    Routine WaitNextSkin(std::string skinName);
    void BodyAlpha(float alpha);
    void PlayBodyColor(float r, float g, float b);
    void ColorDarker(bool isDark);
    bool IsHaveBone(const std::string& bone) const;
    void AddBoneFollower(SceneObject* inst, const std::string& bone);

    // ---- who is drawn in front of whom
    void OrderNormalBody(); // by its cell
    void OrderActBody();    // in front of its row
    void OrderFirst();      // in front of all, with its bars
    void OrderBreak();      // in front of all
    void OrderEff();
    void HpOrder(int l_order, int l_addOrder);
    void OrderOther(SceneObject* inst, int orderIndex); // draws `inst` so many steps in front of the body
    int NowOrder() const;

    // ---- animations. Those that return a number return their length in seconds.
    void RoleAni(int track, const std::string& name, bool loop, AniType next); // `next` follows and repeats
    void Ani_Idle();
    void Ani_Weak();
    void Ani_Run();
    void Ani_Down();
    float Ani_ReadyFight();
    void Ani_hurt();
    void Ani_partHurt(int partNum); // 1, 2 or 3; 12, 13 or 23 for two parts at once
    void Ani_Dead(Action<> backAct);
    Routine Dead_Destroy(Action<> backAct, float waitTime);
    float Ani_ChangeBack();
    float Ani_Win();
    void Ani_Lose();
    Routine BossShowTime(); // after a boss's entrance
    void PlaySpeed(float speed);
    void SpineTimeScale(float scale);                                        // 0 freezes the body
    void GhostAndPlay(const std::string& aniName, const std::string& color); // an after-image: "#rrggbbaa"
    Routine WaitDestroy(std::string key, float seconds);                     // destroys that clone in so many seconds
    void DestroyLoopEff();
    void WinDestoryEff();

    // ---- what the animations report
    void AniAtkEventCheck(); // reads lengths, blows and effects off a new body
    void HandleEvent(Entry entry, std::string name);
    void HandleComplete(Entry entry);
    int GetHitNum(const std::string& aniName) const;
    std::vector<std::string> GetAniEffModel(const std::string& aniName) const;

    // ---- over the board. A path holds the cells after the start.
    void MoveTo(bool smoothMove, float moveTime);
    void MoveToRunAni(std::vector<Vector2> points, Vector2 start);
    void GoToRun(std::vector<Vector2> points, Vector2 current);
    void TurnAround();
    void Rotate(); // spins until it is stopped
    void StopRotate();
    void ReadyRunInBattle();
    void StartRunInBattle(float delay);
    std::array<Vector3, 4> getCurveSplines(Vector3 start, Vector3 end, float offset_height_diff_factor,
                                           float offset_height) const;
    void CreateCurveLine(Vector3 start, Vector3 end); // does nothing unless a script replaces it
    void CurveDestroy();                              // does nothing unless a script replaces it

    // ---- bars, the unique skill's charge, and the tip over those who can still act
    void InitHp();
    void PlayHpBar(bool animate);
    void PlayShieldBar(bool animate);
    void PlayShildEff();
    void RefreshCD();
    void ActionTip(bool isActive);
    void PowerOpen(); // the player aims its unique skill
    void PowerClose();
    void RefreshMoveState(const Value::List& args);

    // ---- signs on those who are aimed at, and a boss's parts
    void AddSignEnd(Ref<SceneObject> inst, const Value::List& param);
    void SignEffManager(int type, Vector2 place, int breakType); // type 1 helps
    void HideSign();
    Vector3 GetBreakPartPositon(PartNews* part) const;
    void ShowDestroyHp(bool isShow);
    void ShowPartNews(PartNews* part);
    void RefreshPartShow(PartNews* part);
    void Ani_BreakPart(Action<> nextAct);
    Routine PlayBreakAni(Action<> nextAct);
    void BreakLongEff(bool active);

    int m_shieldEffID = 33010021;
    Ref<RoleNews> news;
    Ref<engine::FigureRenderer> skeletonAnimation; // the body's; it also draws it and knows its bones
    Ref<SceneObject> effControl, roleControl, AIControl, bodyShadow, body;
    int skeletonInstID = 0;
    std::string lastModel;
    OrderedMap<std::string, Ref<SceneObject>> effSignDic; // by a part's bone
    Ref<SceneObject> effSign;
    Ptr<EffData> effSignData;
    EffInfo* uniqueTimeInfo = nullptr; // the unique skill is ready
    std::vector<EffInfo*> loopEffList;
    OrderedMap<std::string, int> aniHitNum;
    OrderedMap<std::string, std::vector<std::string>> aniEffDic;
    bool isAIInit = false, isBodyInit = false;
    OrderedMap<std::string, Ref<SceneObject>> cloneBodyDic;
    AniType m_nextAniType = AniType::NONE;
    Ref<SceneObject> hpPosition, hp, actionTip;
    Ref<engine::SpriteRenderer> spr_race, spr_hp, spr_shield, spr_hp_down, spr_cd_1, spr_cd_2, hp_bg, actionTip_spr;
    float shieldPercent = 1, hpPercent = 1; // as shown last
    float cd2Dir = 0.14f, cd1Dir = 0.07f;
    Vector3 oneCDPos, twoCDPos;
    Ref<SceneObject> flyRotate, roleInstParent;
    bool m_isMoveComplete = false;
    OrderedSet<int> m_ghostPassive; // the passive effects that let it leave after-images
    OrderedMap<std::string, Ptr<AssetHolder>> preLoadDic;
    std::string m_currentBreakBone;
    EffInfo* powerEffInfo = nullptr;
    Vector3 StartPos_Offset{0.3f, 0.5f, 0};
    bool isFirstPlay = true;
    std::optional<Color> cacheColor;
    OrderedMap<int, Ref<SceneObject>> dic_breakPartShow;

private:
    EffInfo* NewEff(int id, Action<EffInfo*> arrived = {}); // the unit is both target and raider
    void PlayType(AniType type, bool loop, AniType next = AniType::NONE);
    void SetBodyOrder(int order);
    void ListenToBody(bool listens);
    void DestroySigns();
    void OnSkinEvent(const std::string& skin);
    void OnEffectEvent(const Entry& entry, int id, const std::string& bone);
    void OnGhostEvent(const std::string& key);
    void OnPlayEvent(const Entry& entry, const std::string& aniName, const std::string& key);
    void OnPlainEvent(const std::string& name);
    void ShowEffLayer(bool shown);
    std::vector<RoleMono*> TargetViews() const;
    void PlaceBars();

    int bodyLoads_ = 0; // how many have begun; only the last one is used
};
