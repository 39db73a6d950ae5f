// Close-ups, masks and flashes, and what the cameras draw during a show.
#include "engine/input/BoxCollider2D.h"
#include "engine/picture/Camera.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/PartNews.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ScreenExtensions.h"

using engine::Ease;
using engine::SpriteRenderer;
using engine::Tween;
using namespace TolvanEngine::Extensions;

namespace {

constexpr Vector3 RestPlace{0, 0, -20};
constexpr float GlideTime = 0.5f, BreakZoomTime = 0.4f, MaskFadeTime = 1.5f;
constexpr int BreakMaskOrder = 6000;

struct CloseUp {
    int kind;
    float ahead, up; // of the unit
    float wider;     // than the usual view
};
constexpr CloseUp CloseUps[] = {
    {1, 0, 0.5f, -0.5f},  {2, 1.8f, 0, -0.6f},     {3, 0, 1, 0.4f},     {4, 1.8f, 1, 0.4f},
    {5, 1.8f, 1, 0.6f},   {6, 3.5f, 1, 0.6f},      {7, 0, 0.5f, -1.5f}, {8, 1.8f, 0, -1.5f},
    {10, 0, 0.5f, -0.6f}, {20, 1.8f, 0.5f, -0.6f}, {30, 0, 1, 0.4f},    {40, 1.8f, 1, 0.4f},
};

// Without a sprite it is a sheet of its material's colour.
SpriteRenderer& MakeMask(SceneObject& mask) {
    auto& renderer = mask.GetOrAdd<SpriteRenderer>();
    renderer.sprite = {};
    renderer.color = {0, 0, 0, renderer.color.a};
    mask.GetTransform().SetLocalScale({100, 50, 1});
    return renderer;
}

} // namespace

void BattleCenter::SetMainCamAndElse() {
    HOOK(this);
    SceneObject& map = *Tol::inst().battleManager->currentMap;
    for (const char* plane : {"before", "midimg", "farimg"}) list_map.push_back(map.FindInTree(plane));
    stage_ = map.FindInTree("stage");

    SceneObject& camera = *GetChildByName(map, "maincam");
    mainCamera = &camera.GetOrAdd<engine::Camera>();
    camera.GetOrAdd<engine::ColliderTester>();
    m_cameraOrthoSize = TolvanExtensions::GetScaleOrthographicSize(mainCamera);
    LayerCullingShow(*mainCamera, LayerConst::ScreenMask);
    mainCamera->size = m_cameraOrthoSize;

    mapMask = GetChildByName(camera, "mapMask");
    MakeMask(*mapMask);
    m_breakMask = &mapMask->Copy(&camera);
    m_breakMask->GetTransform().SetLocalPosition({0, 0, 0});
    m_breakMask->SetActive(false);
    MakeMask(*m_breakMask).color = {1, 1, 1, 0.6f};
    zeroParent = GetChildByName(camera, "zeroParent");
}

void BattleCenter::LateUpdate() {
    if (!mainCamera) return;
    // Hides the stage while the planes cover all of it: without a graphics card it takes as long to draw as they do.
    constexpr float filled = 5; // up to this ratio of width to height
    const Vector2 view = mainCamera->PixelSize();
    const bool covered = !list_map.empty() && list_map[0] && list_map[0]->Active() && view.x < filled * view.y;
    TolvanExtensions::SetActiveCheck(stage_, !covered);

    const float usual = TolvanExtensions::GetScaleOrthographicSize(mainCamera);
    if (usual == m_cameraOrthoSize) return;
    Tween::Complete(*mainCamera); // it may be zooming to a size for the old window
    mainCamera->size += usual - m_cameraOrthoSize;
    m_cameraOrthoSize = usual;
}

void BattleCenter::ShowMap(bool shown) {
    for (auto& plane : list_map) TolvanExtensions::SetActiveCheck(plane, shown);
}

void BattleCenter::SkillCamera(RoleNews* role, int specialEff) {
    HOOK(this, role, specialEff);
    if (specialEff == 0) return;
    ShowMap(false);
    isShowCamera = true;
    if (!TolvanExtensions::IsHaveMono(role)) return;

    Transform& camera = mainCamera->GetTransform();
    Vector3 unit = role->m_roleMono->GetTransform().Position();
    unit.z = RestPlace.z;
    const auto* closeUp = std::ranges::find(CloseUps, specialEff, &CloseUp::kind);
    if (closeUp == std::end(CloseUps)) {
        // The camera stays, so the glow behind the show moves to the unit; only sideways, where its sheet has room.
        if (specialEff < 10) Tween::LocalX(zeroParent->GetTransform(), camera.ToLocal(unit).x, GlideTime);
        return;
    }
    const Vector3 offset{role->currentToRight() ? closeUp->ahead : -closeUp->ahead, closeUp->up, 0};
    const Vector3 place = camera.ToLocal(unit) + camera.LocalPosition() + offset;
    const float size = m_cameraOrthoSize + closeUp->wider;
    if (specialEff < 10) {
        Tween::LocalPosition(camera, place, GlideTime);
        Tween::CameraSize(*mainCamera, size, GlideTime);
    } else {
        Tween::Kill(camera); // a shake would put it back
        camera.SetLocalPosition(place);
        mainCamera->size = size;
    }
}

void BattleCenter::NomalCamera() {
    HOOK(this);
    isShowCamera = false;
    auto showMap = [this] { ShowMap(true); };
    Tween::LocalPosition(mainCamera->GetTransform(), RestPlace, GlideTime).OnComplete({this, showMap});
    Tween::CameraSize(*mainCamera, m_cameraOrthoSize, GlideTime);
    Tween::LocalX(zeroParent->GetTransform(), 0, GlideTime);
}

void BattleCenter::NomalCameraNoAni() {
    HOOK(this);
    Tween::Kill(mainCamera->Owner());
    isShowCamera = false;
    mainCamera->GetTransform().SetLocalPosition(RestPlace);
    Tween::Kill(*zeroParent);
    zeroParent->GetTransform().SetLocalPosition({0, 0, zeroParent->GetTransform().LocalPosition().z});
    ShowMap(true);
    mainCamera->size = m_cameraOrthoSize;
}

float BattleCenter::BreakPartShowTime(bool openOrEnd, PartNews* partNews, RoleMono* role) {
    HOOK_RETURN(this, openOrEnd, partNews, role);
    Notify(NotifyConst::BREAK_BOSS_MASK, {openOrEnd});
    Vector3 place = RestPlace;
    if (openOrEnd) {
        ShowMap(false);
        const Vector3 part = role->GetBreakPartPositon(partNews);
        place = {part.x, part.y, RestPlace.z};
    } else
        m_breakMask->SetActive(false);

    auto arrived = [this, openOrEnd, view = Ref<RoleMono>(role)] {
        if (openOrEnd) {
            if (view) view->OrderBreak();
            m_breakMask->Get<SpriteRenderer>()->order = BreakMaskOrder;
            m_breakMask->SetActive(true);
        } else {
            if (view) view->OrderNormalBody();
            ShowMap(true);
        }
    };
    Tween::CameraSize(*mainCamera, m_cameraOrthoSize - (openOrEnd ? 1 : 0), BreakZoomTime);
    Tween::Position(mainCamera->GetTransform(), place, GlideTime).Ease(Ease::Linear).OnComplete({this, arrived});
    return GlideTime;
}

void BattleCenter::CamShakeEffect() {
    HOOK(this);
    Transform& camera = mainCamera->GetTransform();
    if (Tween::Playing(camera)) return;
    savedcampos = camera.LocalPosition();
    auto goBack = [this] { mainCamera->GetTransform().SetLocalPosition(savedcampos); };
    Tween::Shake(camera, {0.2f, 0.2f}, 0.3f, 30, 40).OnComplete({this, goBack});
}

void BattleCenter::BlackCamera(bool isPlay) {
    HOOK(this, isPlay);
    mainCamera->clearing = isPlay ? engine::Clearing::SolidColor : engine::Clearing::DepthOnly;
    mainCamera->background = isPlay ? Color{0, 0, 0, 1} : Color{1, 1, 1, 1};
}

// ---- masks and flashes

void BattleCenter::BossShowTime(bool openOrEnd, RoleNews* role) {
    HOOK(this, openOrEnd, role);
    if (openOrEnd && !m_breakMask->Active())
        m_breakMask->Get<SpriteRenderer>()->order = Tol::PlaceOrder(role->m_place.x, role->m_place.y);
    m_breakMask->SetActive(openOrEnd);
    if (!mainCamera) return;
    if (openOrEnd) // so that neither the grid nor a bar distracts
        LayerCullingHide(*mainCamera, LayerConst::Terrain);
    else
        LayerCullingShow(*mainCamera, LayerConst::Terrain);
}

void BattleCenter::ShowBlackTime() {
    HOOK(this);
    mapMask->SetActive(true);
    auto& mask = *mapMask->Get<SpriteRenderer>();
    Tween::Kill(mask);
    Tween::Color(mask, normalColor, MaskFadeTime);
}

void BattleCenter::CloseBlackTime() {
    HOOK(this);
    auto& mask = *mapMask->Get<SpriteRenderer>();
    Tween::Kill(mask);
    Tween::Color(mask, hideColor, MaskFadeTime).OnComplete({this, [this] { mapMask->SetActive(false); }});
}

void BattleCenter::FlashPlay() {
    HOOK(this);
    if (!flash) return;
    Tween::Kill(*flash);
    flash->color = hideColor;
    flash->Owner().SetActive(true);
    Tween::Color(*flash, normalColor, 0.7f).OnComplete({this, [this] { flash->Owner().SetActive(false); }});
}

// ---- what the cameras draw

void BattleCenter::ShowTimeSkill() {
    HOOK(this);
    isShowTime = true;
    if (mainCamera) LayerCullingHide(*mainCamera, LayerConst::Terrain);
    HideUICamera();
    Notify(NotifyConst::WAIT_SHOW);
}

void BattleCenter::ShowAllNormal() {
    HOOK(this);
    Notify(NotifyConst::WAIT_HIDE);
    ShowBattleNormal();
    ShowUICamera();
    isShowTime = false;
}

void BattleCenter::ShowBattleNormal() {
    HOOK(this);
    if (mainCamera) LayerCullingShow(*mainCamera, LayerConst::Terrain);
}

// The teacher who guides new players stands in a layer of her own.
static LayerMask ScreensAndTeacher() {
    return LayerMask(LayerConst::UI).bits | LayerMask(LayerConst::GuideMeshRender).bits;
}

void BattleCenter::HideUICamera() {
    HOOK(this);
    if (auto camera = uiCamera()) LayerCullingHide(*camera, ScreensAndTeacher());
    Notify(NotifyConst::WAIT_SHOW);
}

void BattleCenter::ShowUICamera() {
    HOOK(this);
    Notify(NotifyConst::WAIT_HIDE);
    if (auto camera = uiCamera()) LayerCullingShow(*camera, ScreensAndTeacher());
}
