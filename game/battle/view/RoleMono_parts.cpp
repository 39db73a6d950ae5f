// The signs on those who are aimed at, the gauges of a boss's parts, and the show when one of them breaks.
#include "engine/base/Strings.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/battle/units/PartNews.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCenter.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/story/guide/GuideCheck.h"
#include "game/story/guide/TutorialMono.h"
#include "game/ui/stack/GUIScreen.h"
#include "game/ui/stack/GUIScreenManager.h"

namespace {

constexpr int TargetSign = 33060001, HelpSign = 33060002, BreakSign = 33060052;

void SetSeen(const Ref<SceneObject>& sign, bool seen) {
    if (auto* renderer = sign ? sign->Get<engine::Renderer>() : nullptr) renderer->SetEnabled(seen);
}

bool MoveToItsPlace(SceneObject& sign, const EffData& row) {
    if (row.position.find('*') == row.position.npos) return false;
    sign.GetTransform().SetLocalPosition(Lenient::Point(row.position));
    return true;
}

Ptr<GuidenoviceData> UnseenLessonOn(const BosspartData& part) {
    if (auto steps = Tol::inst().GetExcelDic<GuidenoviceData>())
        for (auto& [_, step] : *steps)
            if (step->triggerPoint == GuideCheck::PartBreaks &&
                step->content.find(std::to_string(part.id)) != std::string::npos &&
                !DataCenter::Instance()->GuideNoviceCache.contains(step->group))
                return step;
    return {};
}

// `then` runs when the pages of help close, or at once if the lesson opens another screen.
void ShowLesson(const Ptr<GuidenoviceData>& lesson, Action<> then) {
    const auto pieces = engine::Split(lesson->turnTo, "|");
    GUIScreenManager::ShowScreen(pieces[0], [pieces, then](Ref<GUIScreen> screen) {
        if (screen && pieces.size() > 2) screen->DemandOpen(pieces[2]);
        auto* pages = dynamic_cast<TutorialMono*>(screen.get());
        if (pages)
            pages->SetCloseAct(then);
        else
            then();
    });
    Tol::inst().SaveGuide(lesson);
}

} // namespace

// ---- signs

void RoleMono::DestroySigns() {
    DestroyEnhance(std::exchange(effSign, nullptr).get());
    for (auto& [_, sign] : effSignDic) DestroyEnhance(sign.get());
    effSignDic.clear();
}

void RoleMono::AddSignEnd(Ref<SceneObject> inst, const Value::List& param) {
    HOOK(this, inst, param);
    DestroySigns(); // those of a body that was set up while this one loaded
    effSign = inst;
    const bool withBoard = effSignData->display == 0;
    if (withBoard) Setlayer(*effSign, LayerConst::Terrain);
    MoveToItsPlace(*effSign, *effSignData);
    if (news->isHavePart() && body)
        for (PartNews* part : news->GetPartNewsALL()) {
            const std::string& bone = part->m_bossPart->effBone;
            if (effSignDic.contains(bone)) continue;
            SceneObject& copy = effSign->Copy(&Owner());
            effSignDic[bone] = &copy;
            copy.SetName(bone + "_sign");
            if (withBoard) Setlayer(copy, LayerConst::Terrain);
            AddBoneFollower(&copy, bone);
        }
    HideSign();
}

void RoleMono::HideSign() {
    HOOK(this);
    SetSeen(effSign, false);
    for (auto& [_, sign] : effSignDic) SetSeen(sign, false);
}

void RoleMono::SignEffManager(int type, Vector2 place, int breakType) {
    HOOK(this, type, place, breakType);
    int id = type == 1 ? HelpSign : TargetSign;
    Ref<SceneObject> sign = effSign;
    const bool hasParts = news->isHavePart();
    if (hasParts) {
        PartNews* part = news->GetPartNewsByPlace(place);
        if (!part) return;
        const BosspartData& row = *part->m_bossPart;
        if (type != 1 && news->actor->Isplug == 1 && part->m_breakValue > 0 && breakType == row.breakpart)
            id = BreakSign;
        auto copy = effSignDic.find(row.effBone);
        sign = row.effBone.empty() || copy == effSignDic.end() ? nullptr : copy->second;
    }
    auto& row = Tol::inst().GetExcelData<EffData>(id);
    if (!row) return;
    effSignData = row;
    if (!sign || (!hasParts && !MoveToItsPlace(*sign, *row))) return;
    SetSeen(sign, true);
    PlaySkeletonAni(sign.get(), 0, row->effAni, row->loop == 1);
    OrderOther(sign.get(), row->order);
}

Vector3 RoleMono::GetBreakPartPositon(PartNews* part) const {
    HOOK_RETURN(this, part);
    auto sign = effSignDic.find(part->m_bossPart->effBone);
    const bool onBone = !part->m_bossPart->effBone.empty() && sign != effSignDic.end() && sign->second;
    return (onBone ? sign->second->GetTransform() : GetTransform()).Position();
}

// ---- gauges

void RoleMono::ShowDestroyHp(bool isShow) {
    HOOK(this, isShow);
    if (!isShow) {
        for (auto& [_, display] : dic_breakPartShow) TolvanExtensions::SetActiveCheck(display, false);
        return;
    }
    if (!news->isHavePart() || !news->HaveBreakPart()) return;
    for (int id : news->m_partIDs)
        if (auto part = news->m_partDic.find(id); part != news->m_partDic.end()) ShowPartNews(part->second);
}

void RoleMono::ShowPartNews(PartNews* part) {
    HOOK(this, part);
    const BosspartData& row = *part->m_bossPart;
    if (auto display = dic_breakPartShow.find(row.id); display != dic_breakPartShow.end()) {
        display->second->SetActive(true);
        return RefreshPartShow(part);
    }
    SceneObject& display = SceneObject::Make(Format("bossPart_{0}", row.id), &Owner());
    dic_breakPartShow[row.id] = &display;
    AddBoneFollower(&display, row.effBone);
    auto arrived = [this](Ref<SceneObject>, const Value::List& param) { RefreshPartShow(param[0].To<PartNews*>()); };
    AddChild("Boss_destroy", &display, {this, arrived}, {part});
}

void RoleMono::RefreshPartShow(PartNews* part) {
    HOOK(this, part);
    const BosspartData& row = *part->m_bossPart;
    auto found = dic_breakPartShow.find(row.id);
    if (found == dic_breakPartShow.end() || found->second->ChildCount() == 0) return;
    SceneObject& display = *found->second;
    display.GetTransform().SetLocalScale({Place().x < 4 ? 1.0f : -1.0f, 1, 1});
    auto piece = [&](const std::string& name, int order) -> Transform& {
        auto& renderer = *GetChildComponentByName<engine::SpriteRenderer>(display, "spr_" + name);
        TolvanExtensions::SetSprite(renderer, Format("{0}_{1}", name, row.breakpart));
        renderer.order = Tol::PlaceOrder(Place().x, Place().y) + order;
        return renderer.GetTransform();
    };
    piece("battle_destroyBg", 70);
    const float left = float(std::max(part->m_breakValue, 0)) / float(std::max(part->m_maxBreakValue, 1));
    piece("battle_destroyPro", 71).SetLocalScale({left, 1, 1});
}

// ---- a break

void RoleMono::Ani_BreakPart(Action<> nextAct) {
    HOOK(this, nextAct);
    StartRoutineSafeExt(PlayBreakAni(std::move(nextAct)));
}

Routine RoleMono::PlayBreakAni(Action<> nextAct) {
    HOOK_ROUTINE(this, nextAct);
    const Ref<BattleCenter> center = Tol::inst().battleCenter;
    Ptr<GuidenoviceData> lesson;
    for (PartNews* part : news->isHavePart() ? news->GetPartNewsALL() : std::vector<PartNews*>{}) {
        const Ptr<BosspartData> row = part->m_bossPart;
        if (!part->m_isBreaked()) continue;
        if (!std::exchange(part->isFirstPlayBoom, false)) {
            if (row->breakSkin.empty()) continue;
            SetSkinExt(row->breakSkin);
            BreakLongEff(true);
            continue;
        }
        if (!lesson) lesson = UnseenLessonOn(*row);
        center->HideUICamera();
        const float zoom = center->BreakPartShowTime(true, part, this);
        m_currentBreakBone = row->effBone;
        const Entry before = skeletonAnimation ? AnimationState()->Present(0) : nullptr;
        const std::string resumed = before ? before->name : news->GetAniName(AniType::IDLE2);
        co_await Seconds(zoom + 0.1f);

        if (skeletonAnimation) {
            RoleAni(0, row->breakProcessAni, false, AniType::NONE);
            AnimationState()->Add(0, resumed, true);
            co_await Seconds(news->GetAniDuration(row->breakProcessAni));
        }
        center->BreakPartShowTime(false, nullptr, this);
        if (center->isShowCamera) center->NomalCamera();
        co_await Seconds(0.5f);
        center->ShowUICamera();
    }
    if (lesson && !lesson->turnTo.empty())
        ShowLesson(lesson, nextAct);
    else
        nextAct();
}

void RoleMono::BreakLongEff(bool active) {
    HOOK(this, active);
    for (EffInfo* effect : loopEffList)
        if (effect->m_effType == 1) TolvanExtensions::SetActiveCheck(effect->m_inst, active);
}
