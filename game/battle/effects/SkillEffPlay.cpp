#include "game/battle/effects/SkillEffPlay.h"

#include "engine/object/Time.h"
#include "game/assets/loading/PreLoad.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BoardEffects.h"
#include "game/battle/effects/UnitEffects.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"

CLASS(SkillEffPlay,
      KEEPS(SkillEffPlay, m_seInfoList, m_seInfo, m_maxExecute, m_executeIndex, m_firstCurrentToRight, m_startPlayTime,
            m_playDuartion),
      Member<&SkillEffPlay::m_playNum>, Member<&SkillEffPlay::m_isFinal>, Call<&SkillEffPlay::Play>,
      Call<&SkillEffPlay::ExecuteSkill>, Call<&SkillEffPlay::BackExecuteSkill>, Call<&SkillEffPlay::PlayEnd>,
      Call<&SkillEffPlay::CurrentToRight>);

// An error ends only the effect in which it happens. The battle waits for this play, so the play itself must go on.
template <class F> static bool Survives(const BaseSkillEff& effect, F step) {
    try {
        step();
        return true;
    } catch (...) {
        engine::LogException(Format("the effect {0}", effect.m_skillEffID));
        return false;
    }
}

// With a small margin, so that rounding never decides in which frame something is due.
static float SecondsSince(double start) { return float(engine::Time::Now() - start + 1e-4); }

SkillEffPlay::SkillEffPlay(std::vector<BaseSkillEff*> seInfoList)
    : m_preload(std::make_unique<PreLoad>(Tol::inst().battleManager.get())), m_seInfoList(std::move(seInfoList)) {
    std::erase(m_seInfoList, nullptr);
}

SkillEffPlay::~SkillEffPlay() = default;

static void AddAssetsOfCaster(const BaseSkillEff& effect, const std::string& fireAni, std::vector<std::string>& names) {
    Ptr<FashionData> outfit;
    if (effect.skillSource == BaseSkillEff::UniqueSkill &&
        TolvanExtensions::HaveSkillShow(effect.m_raiderRole, outfit)) {
        if (outfit->skillSpineID >= 1)
            BattleCache::Inst().CheckEffId(outfit->skillSpineID, names);
        else
            names.push_back(outfit->skillShow);
    }
    for (auto& model : effect.m_raiderRole->m_roleMono->GetAniEffModel(fireAni)) names.push_back(model);
}

static void AddAssets(BaseSkillEff& effect, std::vector<std::string>& names) {
    const BattleCache& cache = BattleCache::Inst();
    RoleNews* user = effect.m_raiderRole;
    if (const auto& show = effect.m_skillShow()) {
        if (show->speedId > 0) cache.CheckEffId(show->speedId, names);
        if (user && user->m_roleMono && !show->fireAni.empty()) AddAssetsOfCaster(effect, show->fireAni, names);
        if (auto* shapeshift = dynamic_cast<SkillEff_4000*>(&effect)) {
            effect.CheckRangeCurrentAll();
            for (const SkillTarget& target : effect.m_targetList)
                if (target.role) names.push_back(cache.GetModelName(shapeshift->m_ID, user, target.role));
        }
        if (auto* summon = dynamic_cast<SkillEff_9000*>(&effect))
            names.push_back(cache.GetModelName(summon->m_actorID, user, nullptr));
    }
    cache.CheckSkillEffRes(effect.m_skillEffID, names);
}

void SkillEffPlay::Play() {
    HOOK(this);
    m_playDuartion = 0;
    if (m_maxExecute != 0) return BackExecuteSkill();

    m_playNum = 0;
    m_maxExecute = 1;
    std::vector<std::string> names;
    for (BaseSkillEff* effect : m_seInfoList) {
        m_firstCurrentToRight[effect->m_skillEffID] = !effect->m_raiderRole || effect->m_raiderRole->currentToRight();
        if (!effect->toRightBackRange.empty()) m_maxExecute = 2;
        Survives(*effect, [&] { AddAssets(*effect, names); });
    }
    m_isFinal = m_maxExecute == 1;
    if (!m_isFinal) Tol::inst().battleManager->m_skillStack.push_back(this);

    for (auto& name : names) m_preload->AddPreLoadName(name);
    m_preload->StartPerLoad(Action<>::Of<&SkillEffPlay::ExecuteSkill>(this));
}

void SkillEffPlay::BackExecuteSkill() {
    HOOK(this);
    m_playNum = 1;
    m_isFinal = true;
    m_executeIndex = 0;
    ExecuteSkill();
}

void SkillEffPlay::ExecuteSkill() {
    HOOK(this);
    // The player may have left this battle while the play was loading.
    const auto director = Tol::inst().battleManager;
    if (!director || m_preload->GetRefMono() != director.get()) return;
    director->m_preload->MergePreload(m_preload->GetPreloadNames(), nullptr); // it keeps them for the whole wave
    m_preload->Unload();

    const int count = int(m_seInfoList.size());
    while (m_executeIndex < count && !BattleCache::Inst().m_checkBattleEndResult) {
        m_seInfo = m_seInfoList[size_t(m_executeIndex)];
        m_seInfo->m_executeNum = m_executeIndex++;
        bool handedOver = false;
        Survives(*m_seInfo, [&] { handedOver = HandOver(*m_seInfo); });
        if (handedOver) return;
    }
    m_executeIndex = count;
    if (m_playDuartion > 0)
        director->StartRoutine(WaitPlayEnd());
    else
        PlayEnd();
}

bool SkillEffPlay::HandOver(BaseSkillEff& effect) {
    if (effect.m_raiderRole && !effect.m_raiderRole->IsCanExecuteSkill(&effect)) return false;
    effect.CheckRangeCurrentHalf(CurrentToRight(), GetFirstCurrentToRight(effect.m_skillEffID));
    const auto show = effect.IsCanUse() ? effect.m_skillShow() : nullptr;
    if (!show) return false;
    if (show->totalFrame > 0) {
        m_startPlayTime = engine::Time::Now();
        m_playDuartion = float(show->totalFrame) / SkillShowEvent::FramesPerSecond;
    }
    effect.ShowSkillEffRange(false);
    if (show->passiveDestroy == 1) effect.DestoryPassiveEff();
    Tol::inst().battleManager->PlaySkillShow(this);
    return true;
}

Routine SkillEffPlay::Updata() {
    HOOK_ROUTINE(this);
    const double start = engine::Time::Now();
    int played = 0;
    bool ended = false;
    while (!ended && played < int(m_seInfo->eventList.size())) {
        co_await EndOfFrame();
        if (!Survives(*m_seInfo, [&] { ended = m_seInfo->UpdataEvent(played, SecondsSince(start), played); })) break;
    }
    ExecuteSkill();
}

Routine SkillEffPlay::WaitPlayEnd() {
    HOOK_ROUTINE(this);
    while (SecondsSince(m_startPlayTime) < m_playDuartion) co_await EndOfFrame();
    PlayEnd();
}

void SkillEffPlay::PlayEnd() {
    HOOK(this);
    if (m_isFinal)
        for (BaseSkillEff* effect : m_seInfoList) Survives(*effect, [&] { effect->CheckUseNum(); });
    if (m_seInfo) Survives(*m_seInfo, [&] { LetRaiderGo(); });
    BattleManager& director = *Tol::inst().battleManager;
    director.SetDarker(nullptr);
    director.PlaySkillShowEnd(this);
}

// A unit that has played its last effects dies now, and a prop is used up, but not between two passes.
void SkillEffPlay::LetRaiderGo() {
    RoleNews* user = m_seInfo->m_raiderRole;
    if (user && user->m_roleMono) user->m_roleMono->OrderNormalBody();
    if (!m_isFinal) return;
    if (user && m_seInfo->m_skillEff()->trigger == int(TRIGGER::DEAD)) Tol::inst().battleManager->StartPlayDead(user);
    if (m_seInfo->m_raiderProp) m_seInfo->m_raiderProp->DestroyProp();
}

bool SkillEffPlay::CurrentToRight() const {
    HOOK_RETURN(this);
    return !m_seInfo || GetFirstCurrentToRight(m_seInfo->m_skillEffID) != (m_playNum == 1);
}

bool SkillEffPlay::GetFirstCurrentToRight(int skillEffID) const {
    HOOK_RETURN(this, skillEffID);
    const auto found = m_firstCurrentToRight.find(skillEffID);
    return found == m_firstCurrentToRight.end() || found->second;
}
