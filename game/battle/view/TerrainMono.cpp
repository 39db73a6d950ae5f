#include "game/battle/view/TerrainMono.h"

#include "engine/picture/SpriteRenderer.h"
#include "game/battle/Battle.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffManager.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"

#include <algorithm>

using engine::SpriteRenderer;

CLASS(TerrainMono, Base<BaseMono>,
      KEEPS(TerrainMono, moveTip, movejTip, attackTip, terrainFrame, startPoint, pointShow, bossShowTip,
            list_bossShowTips, terrainInst, moveTipRenderer, movejTipRenderer),
      Call<&TerrainMono::HideMoveTip>, Call<&TerrainMono::HideAttackTip>, Call<&TerrainMono::ShowSkillTip>,
      Call<&TerrainMono::RefreshShow>);

namespace {

constexpr int ForeShowOrder = 44;

void Show(const Ref<SceneObject>& marker, bool shown) { TolvanExtensions::SetActiveCheck(marker, shown); }
bool IsShown(const Ref<SceneObject>& marker) { return marker && marker->Active(); }

void SetPiece(const Ref<SpriteRenderer>& piece, bool show, Held<engine::Sprite> sprite, float angle, float alpha) {
    if (!piece) return;
    Show(&piece->Owner(), show);
    if (!show) return;
    piece->sprite = std::move(sprite);
    piece->color = {1, 1, 1, alpha};
    piece->GetTransform().SetLocalEuler({0, 0, angle});
}

struct PathPiece {
    const char* sprite;
    float angle;
};

// By how many degrees a piece that leads downwards is turned for a step from one cell to the next.
float AngleOfStep(Vector2 from, Vector2 to) {
    if (to.x != from.x) return to.x > from.x ? 90 : 270;
    return to.y > from.y ? 180 : 0;
}

// Unturned, the first and the last piece lead downwards, and a bend joins the top and the right side.
PathPiece PieceOfPath(Vector2 at, const Vector2* prev, const Vector2* next) {
    if (!prev) return {"moveTips1", AngleOfStep(at, next ? *next : Vector2{-1, -1})};
    if (!next) return {"moveTips2", AngleOfStep(*prev, at)};
    if (prev->x == next->x || prev->y == next->y) return {"moveTips4", prev->x != at.x ? 90.0f : 0.0f};
    const bool up = prev->y > at.y || next->y > at.y, right = prev->x > at.x || next->x > at.x;
    return {"moveTips3", up ? (right ? 0.0f : 90.0f) : (right ? 270.0f : 180.0f)};
}

} // namespace

void TerrainMono::OnCreate() {
    HOOK(this);
    AddChild("TerrainItem", &Owner(), Tol::LoadDelegate::Of<&TerrainMono::AddItemEnd>(this));
}

void TerrainMono::AddItemEnd(Ref<SceneObject> inst, const Value::List& param) {
    HOOK(this, inst, param);
    terrainFrame = inst;
    ShowThinFrame();
    auto marker = [this](const char* name, int order) {
        Ref<SceneObject> found = terrainFrame->FindInTree(name);
        if (auto* renderer = found ? found->Get<SpriteRenderer>() : nullptr)
            renderer->order = (3 - int(m_place().y)) * 1000 + order;
        return found;
    };
    moveTip = marker("moveTip", 42);
    movejTip = marker("movejTip", 43);
    bossShowTip = marker("bossShowTip", ForeShowOrder);
    attackTip = marker("attackTip", 46);
    pointShow = marker("pointShow", 47);
    startPoint = marker("startPoint", 48);
    if (moveTip) moveTipRenderer = moveTip->Get<SpriteRenderer>();
    if (movejTip) movejTipRenderer = movejTip->Get<SpriteRenderer>();
    for (auto& hidden : {moveTip, bossShowTip, attackTip, pointShow, startPoint}) Show(hidden, false);
}

TerrainNews* TerrainMono::news() const {
    HOOK_RETURN(this);
    return Owner().Get<TerrainNews>();
}

Vector2 TerrainMono::m_place() const {
    HOOK_RETURN(this);
    return engine::Checked(news())->m_place();
}

// ---- moves

void TerrainMono::SetMoveTip(bool show, Held<engine::Sprite> sprite, float angle, float alpha) {
    HOOK(this, show, sprite, angle, alpha);
    SetPiece(moveTipRenderer, show, std::move(sprite), angle, alpha);
}

void TerrainMono::SetMoveJTip(bool show, Held<engine::Sprite> sprite, float angle, float alpha) {
    HOOK(this, show, sprite, angle, alpha);
    SetPiece(movejTipRenderer, show, std::move(sprite), angle, alpha);
}

void TerrainMono::HideMoveTip() {
    HOOK(this);
    for (auto& marker : {moveTip, movejTip, startPoint, pointShow}) Show(marker, false);
    if (RoleNews* unit = news()->m_roleNews) unit->HideMoveRange();
}

bool TerrainMono::isShowMoveTip() const {
    HOOK_RETURN(this);
    return IsShown(moveTip) || IsShown(movejTip);
}

void TerrainMono::ShowPoint(const std::vector<Vector2>& points, bool isShow) {
    HOOK(this, points, isShow);
    const auto own = std::ranges::find(points, m_place());
    Show(pointShow, isShow && own != points.end());
    if (!IsShown(pointShow)) return;
    const PathPiece piece =
        PieceOfPath(*own, own == points.begin() ? nullptr : &own[-1], own + 1 == points.end() ? nullptr : &own[1]);
    SetSprite(pointShow.get(), piece.sprite);
    pointShow->GetTransform().SetLocalEuler({0, 0, piece.angle});
}

// ---- skills

void TerrainMono::ShowSkillTip(bool atkState, int actionType) {
    HOOK(this, atkState, actionType);
    Show(attackTip, true);
    SetSprite(attackTip.get(), Format(atkState ? "skillTip_{0}" : "skillTip_{0}_1", actionType));
}

void TerrainMono::HideAttackTip() {
    HOOK(this);
    if (!IsShown(attackTip)) return;
    if (RoleNews* unit = news()->m_roleNews; TolvanExtensions::IsHaveMono(unit)) unit->m_roleMono->HideSign();
    attackTip->SetActive(false);
}

void TerrainMono::ForeShowRange() {
    HOOK(this);
    if (!IsShown(bossShowTip)) return Show(bossShowTip, true);
    SceneObject& copy = bossShowTip->Copy(&Owner());
    list_bossShowTips.push_back(&copy);
    if (auto* renderer = copy.Get<SpriteRenderer>())
        renderer->order = Tol::PlaceOrder(m_place().x, m_place().y) + ForeShowOrder;
}

void TerrainMono::HideForeShowRange(bool isAllClear) {
    HOOK(this, isAllClear);
    if (isAllClear)
        for (auto& copy : std::exchange(list_bossShowTips, {})) DestroyEnhance(copy.get());
    if (list_bossShowTips.empty()) return Show(bossShowTip, false);
    DestroyEnhance(list_bossShowTips.front().get());
    list_bossShowTips.erase(list_bossShowTips.begin());
}

// ---- the frame

void TerrainMono::SetFrameColor(Color color) {
    if (auto* frame = terrainFrame ? terrainFrame->Get<SpriteRenderer>() : nullptr) frame->color = color;
}

void TerrainMono::ShowThinFrame() {
    HOOK(this);
    SetFrameColor(attackLightColor);
}

void TerrainMono::ShowNoneFrame() {
    HOOK(this);
    SetFrameColor({1, 1, 1, 0});
}

void TerrainMono::ShowNormalFrame() {
    HOOK(this);
    SetFrameColor({1, 1, 1, 0.8f});
}

// ---- the terrain

void TerrainMono::RefreshShow() {
    HOOK(this);
    TerrainNews* cell = news();
    const auto terrain = cell->m_terrainData();
    const int wanted = terrain ? terrain->terrainEffId : 0;
    if (terrainEff_) {
        if (terrainEff_->m_effData && terrainEff_->m_effData->id == wanted) return;
        std::exchange(terrainEff_, nullptr)->End();
        terrainInst = nullptr;
    }
    if (wanted <= 0) return;
    auto arrived = [this, wanted](EffInfo* effect) {
        terrainInst = effect->m_inst;
        terrainInst->SetName(std::to_string(wanted));
    };
    terrainEff_ = battle.New<EffInfo>(wanted, &Owner(), cell, cell, Action<EffInfo*>{this, arrived});
    Tol::inst().effManager->PlayEff(terrainEff_);
}

void TerrainMono::TempManage(SceneObject* holder) {
    HOOK(this, holder);
    auto park = [holder](const Ref<SceneObject>& item) { item->GetTransform().SetParent(&holder->GetTransform()); };
    if (PropNews* prop = news()->m_propNews; prop && prop->m_eff && prop->m_eff->m_inst) park(prop->m_eff->m_inst);
    if (terrainInst)
        park(std::exchange(terrainInst, nullptr));
    else if (terrainEff_)
        terrainEff_->End();
    terrainEff_ = nullptr;
    HideForeShowRange(true); // a boss that leaves with its wave shows no death, which would have removed its marks

    SceneObject* standing = Owner().FindInTree("AI(Clone)");
    auto* view = standing ? standing->Get<RoleMono>() : nullptr;
    if (view && view->Group() != RoleNews::PlayerSide) DestroyEnhance(standing);
}
