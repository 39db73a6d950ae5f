#include "game/battle/view/EffInfo.h"

#include "engine/base/Random.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/tween/Tween.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/TextList.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"

#include <cmath>
#include <numbers>

CLASS(EffInfo,
      KEEPS(EffInfo, m_raider, m_roleFollower, m_effData, parent, m_inst, m_target, playEndAct, instBackAct, m_effType,
            m_meshRenderers),
      Member<&EffInfo::m_boneName>, Member<&EffInfo::m_modelName>, Member<&EffInfo::durationRound>,
      Call<&EffInfo::Play>, Call<&EffInfo::Order>, Call<&EffInfo::FixPos>, Call<&EffInfo::End>);

namespace {

template <class T> T* Is(const Value& value) {
    return value.GetKind() == Value::Object ? dynamic_cast<T*>(value.To<engine::Object*>()) : nullptr;
}

RoleMono* ViewOf(const Value& value) {
    auto* unit = Is<RoleNews>(value);
    return unit ? unit->m_roleMono.get() : nullptr;
}

bool Contains(const std::string& name, const char* part) { return name.find(part) != std::string::npos; }

} // namespace

EffInfo::EffInfo(int effID, Ref<SceneObject> parent, Value target, Value raider, Action<EffInfo*> instBackAct,
                 Action<> playEndAct)
    : parent(parent), m_target(std::move(target)), m_raider(std::move(raider)), playEndAct(std::move(playEndAct)),
      instBackAct(std::move(instBackAct)) {
    if (effID > 0) m_effData = Tol::inst().GetExcelData<EffData>(effID);
    if (m_effData) {
        m_boneName = m_effData->boneName;
        m_modelName = m_effData->effModel;
        if (RoleMono* view = ViewOf(m_raider); view && m_modelName.empty()) m_modelName = view->news->modelName;
    }
    FindFollower();
}

void EffInfo::FindFollower() {
    Transform* above = parent ? parent->GetTransform().Parent() : nullptr;
    if (!above) return;
    for (RoleMono* view : {ViewOf(m_target), ViewOf(m_raider)})
        if (view && above->IsBelow(view->GetTransform())) {
            m_roleFollower = view->news.get();
            return;
        }
}

bool EffInfo::IsCurrentLeftAni() const {
    HOOK_RETURN(this);
    return m_roleFollower && !m_roleFollower->currentToRight() && !m_effData->leftEffAni.empty();
}

// ---- playing

void EffInfo::Play() {
    HOOK(this);
    if (!m_inst) return;
    try {
        m_inst->SetActive(true);
        if (Contains(m_modelName, "eff1_"))
            Order();
        else if (!StartAnimation())
            return;
    } catch (const std::exception& error) {
        engine::LogError("{0} ==== {1}====={2} ex :{3}", m_effData->id, m_modelName, m_effData->effAni, error.what());
    }
    FixPos();
    Fly();
}

bool EffInfo::StartAnimation() {
    engine::Figure* figure = m_inst->Get<engine::FigureRenderer>();
    const bool inWorld = figure;
    if (!figure) figure = m_inst->Get<engine::FigureGraphic>();
    if (!figure || !figure->Ready()) return false;
    const std::string& name = inWorld && IsCurrentLeftAni() ? m_effData->leftEffAni : m_effData->effAni;
    auto present = figure->GetTracks().Present(0);
    if (inWorld && (name.empty() || (present && present->name == name))) return false;
    TolvanExtensions::SetAnimationEx(*figure, 0, name, m_effData->loop == 1);
    return true;
}

void EffInfo::FixPos() {
    HOOK(this);
    if (!m_inst) return;
    const EffData& row = *m_effData;
    Transform& place = m_inst->GetTransform();
    if (row.rotate == 1) place.SetLocalEuler({0, 0, engine::effectRandom.Float(0, 360)});

    Vector3 offset;
    if (row.positionUp != 0 || row.positionDown != 0 || row.positionLeft != 0 || row.positionRight != 0) {
        offset.x = engine::effectRandom.Float(row.positionLeft, row.positionRight);
        offset.y = engine::effectRandom.Float(row.positionDown, row.positionUp);
    } else {
        const std::string& text = IsCurrentLeftAni() ? row.leftPosition : row.position;
        offset = Vector3(Lenient::Part<float>(text, 0, '*'), Lenient::Part<float>(text, 1, '*'), 0) * row.scale;
    }

    auto* turnsWith = row.directionType == 1   ? Is<RoleNews>(m_target)
                      : row.directionType == 2 ? Is<RoleNews>(m_raider)
                                               : nullptr;
    if (turnsWith && !turnsWith->currentToRight()) {
        place.SetLocalEuler({0, 180, 0});
        offset.x = -offset.x;
    }
    place.SetLocalPosition(offset);
}

// A shot is drawn flying to the right. It starts at its row's place on the raider's cell.
void EffInfo::Fly() {
    auto* figure = m_inst->Get<engine::FigureRenderer>();
    auto playing = figure && figure->Ready() ? figure->GetTracks().Present(0) : nullptr;
    RoleMono* shooter = ViewOf(m_raider);
    if (!playing || !shooter || !parent) return;
    auto& events = playing->animation->events;
    auto arrival = std::ranges::find(events, "arrive", &engine::AnimationEvent::name);
    if (arrival == events.end()) return;

    Transform& place = m_inst->GetTransform();
    const Vector3 start = shooter->GetTransform().Position() + place.LocalPosition();
    if (RoleMono* target = ViewOf(m_target); target && target->IsHaveBone(m_boneName)) { // it flies there instead
        Vector3 bone;
        float turn = 0;
        target->skeletonAnimation->FindBone(std::exchange(m_boneName, ""), bone, turn);
        place.SetPosition(bone);
    }
    const Vector3 end = place.LocalPosition();
    Vector3 way = place.Position() - start;
    way.z = 0;
    if (way.x == 0 && way.y == 0) return;
    const float climb = std::atan2(way.y, std::abs(way.x)) * 180 / std::numbers::pi_v<float>;
    place.SetLocalEuler({0, way.x < 0 ? 180.0f : 0.0f, climb});
    place.SetLocalPosition(end - way);
    engine::Tween::LocalPosition(place, end, arrival->time).Ease(engine::Ease::Linear);
}

void EffInfo::BoneFollower() {
    HOOK(this);
    if (!m_boneName.empty() && TolvanExtensions::IsHaveMono(m_roleFollower))
        m_roleFollower->m_roleMono->AddBoneFollower(m_inst.get(), m_boneName);
}

// ---- sorting

void EffInfo::Init() {
    HOOK(this);
    const bool keepsOrders = Contains(m_modelName, "eff1_");
    m_meshRenderers.clear();
    for (auto* renderer : m_inst->GetAllInChildren<engine::Renderer>(true))
        m_meshRenderers.emplace_back(renderer, keepsOrders ? renderer->order : 0);
}

void EffInfo::Order() {
    HOOK(this);
    if (!m_inst || !m_effData || Contains(m_modelName, "ui_eff_")) return;
    if (m_meshRenderers.empty() || !m_meshRenderers.front().first) Init();
    int base = 0;
    switch (m_effData->orderType) {
    case 1: base = NowPlaceOrder(m_target ? m_target : m_raider); break;
    case 2: base = NowOrder(m_target); break;
    case 3: base = NowOrder(m_raider); break;
    }
    for (auto& [renderer, own] : m_meshRenderers)
        if (renderer) renderer->order = base + m_effData->order + own;
}

int EffInfo::NowOrder(const Value& orderBase) const {
    HOOK_RETURN(this, orderBase);
    if (RoleMono* view = ViewOf(orderBase)) return view->NowOrder();
    auto* prop = Is<PropNews>(orderBase);
    return NowPlaceOrder(orderBase) +
           (prop && prop->m_eff && prop->m_eff->m_effData ? prop->m_eff->m_effData->order : 0);
}

int EffInfo::NowPlaceOrder(const Value& orderBase) const {
    HOOK_RETURN(this, orderBase);
    Vector2 place;
    if (auto* unit = Is<RoleNews>(orderBase))
        place = unit->m_place;
    else if (auto* cell = Is<TerrainNews>(orderBase))
        place = cell->m_place();
    else if (auto* prop = Is<PropNews>(orderBase))
        place = prop->m_place();
    else if (auto* numbers = orderBase.AsVector())
        place = {numbers->v[0], numbers->v[1]};
    else
        return 0;
    return Tol::PlaceOrder(place.x, place.y);
}

// ---- telling its owner

void EffInfo::InstComplete() {
    HOOK(this);
    instBackAct(this);
}

void EffInfo::PlayComplete() {
    HOOK(this);
    playEndAct();
}

void EffInfo::End() {
    HOOK(this);
    isEnded = true;
    BaseMono::DestroyEnhance(std::exchange(m_inst, nullptr).get());
}
