// The root of the scene "battle", reached as Tol::inst().battleCenter. It preloads what the battle needs, finds the
// canvases of the battle screen and adds the board's builder, whose start leads to the director. It also moves the
// map's camera and makes the effects that cover the whole screen; none of these decides anything about the battle.
#pragma once
#include "game/framework/base/BaseMono.h"

class BattlePanelMono;
class PartNews;
class PreLoad;
class RoleMono;
class RoleNews;

namespace engine {
class Camera;
class SpriteRenderer;
} // namespace engine

class BattleCenter : public BaseMono {
public:
    static void BuildScene(); // the objects of the scene "battle"

    // The assets that every battle needs, and those of one hero's pose, voices and unique skill. The screen before the
    // battle already loads both.
    static std::vector<std::string> UsualAssets();
    static std::vector<std::string> AssetsOfHero(int actorID);

    // ---- the start and the end
    void Start() override;
    void PreLoadBattle();
    void CheckRoleSkillRes(int actorID); // adds AssetsOfHero to what is preloaded
    void PreLoadEnd();
    void OnDestroy() override;

    Vector3 WorldToUIPosition(Vector3 worldPosition); // the point of `uiCanvas` that covers it
    const std::vector<Vector2>& SlowMoveRange();      // a cell and its four neighbours
    Ref<engine::Camera> uiCamera() const;

    // ---- the map's camera
    void SetMainCamAndElse();   // call it once the director has made the map
    void LateUpdate() override; // fits the camera to the window, even in a close-up
    // A close-up. The camera glides there if `specialEff` is 1 to 8, and jumps if it is 10 to 40; 0 does nothing.
    void SkillCamera(RoleNews* role, int specialEff);
    void NomalCamera(); // glides back in half a second
    void NomalCameraNoAni();
    float BreakPartShowTime(bool openOrEnd, PartNews* partNews, RoleMono* role); // seconds until the camera arrives
    void CamShakeEffect();
    void BlackCamera(bool isPlay);

    // ---- masks and flashes
    void BossShowTime(bool openOrEnd, RoleNews* role); // dims what lies behind a boss
    void ShowBlackTime();                              // dims the map while the player aims
    void CloseBlackTime();
    void FlashPlay();

    // ---- what the cameras draw. Calls aren't counted: one show undoes any number of hides.
    void ShowTimeSkill(); // hides the board and the battle screen
    void ShowAllNormal();
    void ShowBattleNormal(); // the board
    void HideUICamera();
    void ShowUICamera();

    Ref<SceneObject> uiRoot, uiCanvas, skillCanvas, hitCan; // the battle screen and its children
    Ref<engine::Camera> mainCamera;
    Ref<SceneObject> zeroParent, mapMask; // children of mainCamera; zeroParent carries speed lines
    bool isShowTime = false;              // a skill's show has the whole screen
    bool isShowCamera = false;            // the camera has left its place for a close-up
    bool isSkillPlay = false;             // the director plays a skill: the board ignores touches
    Ref<SceneObject> m_breakMask;
    Ref<engine::SpriteRenderer> flash;
    Ref<BattlePanelMono> m_battlePanelMono;
    std::vector<Ref<SceneObject>> list_map; // the planes "before", "midimg" and "farimg"
    Ptr<PreLoad> m_preLoad;
    Color normalColor{1, 1, 1, 1}, hideColor{1, 1, 1, 0};
    float m_cameraOrthoSize = 0; // of the map's camera, except in a close-up
    std::vector<Vector2> slowMoveRange;
    Vector3 savedcampos;

private:
    void ShowMap(bool shown);

    Ref<SceneObject> stage_; // what is behind the planes
};
