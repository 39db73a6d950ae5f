#include "game/devtools/editor/ElementViews.h"

#include "engine/base/Strings.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/ui/Taps.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/devtools/editor/BattleEditorStartMono.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"

using engine::FigureRenderer, engine::PointerEvent, engine::PointerKind;

CLASS(TerrainEditorMono, Base<BaseMono>, KEEPS(TerrainEditorMono, m_terrainShow, terrainFrame, SelectedTip));
CLASS(RoleEditorMono, Base<BaseMono>,
      KEEPS(RoleEditorMono, m_isEnemy, m_actorShow, m_weapon, roleControl, AIControl, bodyShadow, body, m_partNews,
            m_partShow));
CLASS(PropEditorMono, Base<BaseMono>);

static constexpr int TerrainOrder = 20, BodyOrder = 50, MarkerOrder = 5000;
static constexpr float MarkerSpacing = 0.3f;

void ElementView::Replace(Ref<SceneObject>& shown, const std::string& asset, SceneObject& parent,
                          Action<SceneObject&> arrived, Action<> failed) {
    Destroy(std::exchange(shown, nullptr).get());
    const int turn = ++turn_;
    if (asset.empty()) return;
    auto loaded = [=, this, &shown](Ref<SceneObject> copy, const Value::List&) {
        if (turn != turn_) return Destroy(copy.get());
        shown = copy;
        arrived(*copy);
    };
    auto missing = [=, this] {
        if (turn == turn_) failed();
    };
    AddChild(asset, &parent, {this, loaded}, {}, {this, missing});
}

// ---- a cell

void TerrainEditorMono::Init(Action<> _act) {
    terrainFrame = &Owner().Child(0);
    terrainFrame->Get<engine::SpriteRenderer>()->color = Color::White;
    for (int i = 0; i < terrainFrame->ChildCount(); ++i) terrainFrame->Child(i).SetActive(false);
    SelectedTip = GetSelfChild("attackTip");
    SelectedTip->Get<engine::SpriteRenderer>()->order = TerrainOrder - 1;

    auto& trigger = Owner().Add<engine::EventTrigger>();
    trigger.Add(PointerKind::Click, {this, [this](PointerEvent& event) {
                                         if (event.dragging) return; // a drag isn't a click
                                         engine::LogInfo("OnPointerClickDelegate called.");
                                         OnClick(*this);
                                     }});
    trigger.Add(PointerKind::EndDrag, {this, [this](PointerEvent& event) {
                                           auto* target = event.under ? event.under->Get<TerrainEditorMono>() : nullptr;
                                           if (target)
                                               OnDrag(*this, *target, engine::Input::Held(engine::Key::Control));
                                       }});
    TerrainShow();
    _act();
}

void TerrainEditorMono::TerrainShow() {
    const auto& terrain = m_bElement->m_terrain;
    if (m_bElement->m_id < 1 || (terrain && terrain->terrainEffId == 0)) // plain ground has nothing to show
        return Replace(m_terrainShow, "", Owner(), {});
    const auto effect = terrain ? Tol::inst().GetExcelData<EffData>(terrain->terrainEffId) : nullptr;
    if (!effect) {
        engine::LogError("The terrain {0} can't be shown", m_bElement->m_id);
        return AddError();
    }
    auto arrived = [effect](SceneObject& shown) {
        shown.GetTransform().SetLocalPosition(effect->position.empty() ? Vector3() : StrToV3(effect->position + "*0"));
        auto* figure = shown.Get<FigureRenderer>();
        if (!figure) return;
        figure->order = TerrainOrder;
        TolvanExtensions::SetAnimationEx(*figure, 0, effect->effAni, effect->loop == 1);
    };
    Replace(m_terrainShow, effect->effModel, Owner(), arrived, [this] { AddError(); });
}

void TerrainEditorMono::AddError() { Replace(m_terrainShow, "eff_dxError", Owner(), {}); }

bool TerrainEditorMono::isClickOnUI() { return engine::GraphicAt(engine::Input::Position()); }

// ---- an enemy

void RoleEditorMono::Init(Ptr<BattleElement> _be) {
    m_bElement = std::move(_be);
    m_isEnemy = true;
    m_partNews.clear();
    if (!m_bElement->m_actor) return;
    for (const std::string& id : engine::Split(m_bElement->m_actor->plug, "|", true))
        if (auto& part = Tol::inst().GetExcelData<BosspartData>(engine::ToInt(id)))
            m_partNews.push_back(part->breakpart);
}

void RoleEditorMono::Start() {
    roleControl = GetSelfChild("roleControl");
    AIControl = GetSelfChild("AIControl");
    bodyShadow = GetSelfChild("bodyShadow");
    BodyShow();
}

void RoleEditorMono::BodyShow() {
    if (!roleControl) return; // Start will do it
    const auto& actor = m_bElement->m_actor;
    m_actorShow = actor ? Tol::inst().GetExcelData<ActorshowData>(actor->actorShowId) : nullptr;
    const bool armed = actor && actor->weaponId.find('*') != std::string::npos;
    m_weapon =
        armed ? Tol::inst().GetExcelData<WeaponData>(engine::ToInt(engine::Split(actor->weaponId, "*")[0])) : nullptr;
    ShowBreak();
    if (!m_actorShow || !m_weapon) {
        if (m_bElement->m_id != 0) engine::LogError("The enemy {0} can't be shown", m_bElement->m_id);
        return AddError();
    }
    Replace(body, modelName(), *roleControl, Action<SceneObject&>::Of<&RoleEditorMono::AddBodyEnd>(this),
            [this] { AddError(); });
}

std::string RoleEditorMono::modelName() const {
    const auto outfit =
        m_bElement->m_actor->IsHero() ? Tol::inst().GetExcelData<FashionData>(m_actorShow->fashionID) : nullptr;
    return Format("{0}_{1}_{2}", m_actorShow->roleBefore, outfit ? outfit->resources : m_actorShow->resources,
                  m_weapon->code);
}

void RoleEditorMono::AddBodyEnd(SceneObject& _inst) {
    auto* figure = _inst.Get<FigureRenderer>();
    if (!figure) {
        engine::LogError("\"{0}\" is not a figure", _inst.Name());
        return AddError();
    }
    _inst.SetActive(true);
    if (const float size = m_actorShow->battleModelSize; size > 0)
        _inst.GetTransform().SetLocalScale({size, size, size});
    figure->order = Tol::PlaceOrder(m_bElement->m_place.x, m_bElement->m_place.y) + BodyOrder;
    Ani_Idle();
    TurnAround();
}

void RoleEditorMono::AddError() { Replace(body, "eff_gwError", *roleControl, {}); }

void RoleEditorMono::Ani_Idle() {
    PlaySkeletonAni(body.get(), 0, m_actorShow->idle1Ani.empty() ? AniConst::IDLE1 : m_actorShow->idle1Ani, true);
}

void RoleEditorMono::TurnAround() { body->GetTransform().SetLocalEuler({0, m_isEnemy ? 180.0f : 0, 0}); }

bool RoleEditorMono::HaveBreakPart() const {
    return m_bElement->m_actor && m_bElement->m_actor->Isplug == 1 && !m_bElement->m_actor->plug.empty();
}

void RoleEditorMono::ShowBreak() {
    for (auto& marker : std::exchange(m_partShow, {})) Destroy(marker.get());
    for (size_t i = 0; i < m_partNews.size() && HaveBreakPart(); ++i) {
        SceneObject& marker =
            BattleEditorStartMono::Instance()->breakImg.at(size_t(m_partNews[i]))->Copy(roleControl.get());
        marker.GetTransform().SetLocalPosition({MarkerSpacing * float(i), 0, 0});
        marker.SetActive(true);
        marker.Get<engine::Renderer>()->order = MarkerOrder;
        m_partShow.push_back(&marker);
    }
}
