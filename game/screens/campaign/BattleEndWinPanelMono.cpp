#include "game/screens/campaign/BattleEndWinPanelMono.h"

#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/campaign/BattleResult.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

using battle_result::Settlement;
using engine::Tween;
using namespace Tolvan::W5::Common;

SCREEN(BattleEndWinPanelMono,
       KEEPS(BattleEndWinPanelMono, backPos, m_expInitCompleteCount, waitCount, expItemList, showLevelUpList,
             showWeaponLevelUpList, textList, m_page, m_singlePageMax, m_totalPage, btnGroup, uiEffText, m_firstShow,
             list_revese),
       Call<&BattleEndWinPanelMono::Close>, Call<&BattleEndWinPanelMono::ShowPage>);

static constexpr int WinsInARow = 80410012;
static constexpr int VictoryTune = 86001002, MedalSound = 86970002;
static constexpr int PlayerLevels = 15000000; // plus the level: the id of its row

static bool OfCampaign() {
    return battle_result::Kind() == Settlement::Story || battle_result::Kind() == Settlement::Side;
}

static std::vector<int> NewStars() {
    return Tol::inst().battleManager ? Tol::inst().battleManager->challengeSucc : std::vector<int>();
}

// A level without a row, or one that needs no experience, has a full bar.
static float PlayerBar(int experience, int level) {
    auto& row = Tol::inst().dataManager.TryGet<ExpData>(PlayerLevels + level);
    return row && row->userExp > 0 ? std::clamp(float(experience) / float(row->userExp), 0.0f, 1.0f) : 1;
}

void BattleEndWinPanelMono::Start() {
    HOOK(this);
    n.btn_mask.hide();
    battle_result::AddButtons(Owner(), {this, [this](SceneObject& group) {
                                            btnGroup = &group;
                                            group.SetActive(buttonsDue_);
                                        }});
    battle_result::PlayTitle("ui_eff_winer__cn", n.ui_eff_winer_parent.SceneObject().get(), VictoryTune, "loop",
                             {this, [this](SceneObject& title) { uiEffText = &title; }},
                             Action<>::Of<&BattleEndWinPanelMono::WinnerAnimationState_Complete>(this));
    Notify(NotifyConst::HIDE_ALL_OTHER);
}

void BattleEndWinPanelMono::WinnerAnimationState_Complete() {
    HOOK(this);
    n.btn_mask.show();
    if (OfCampaign())
        GoonShowRole();
    else
        RewardShow();
}

void BattleEndWinPanelMono::WaitForTap(Action<> next) {
    SceneObject& mask = *n.btn_mask.SceneObject();
    for (int i = 0; i < mask.ChildCount(); ++i) mask.Child(i).SetActive(bool(next)); // the invitation to tap
    auto& taps = UIEventListener::Get(mask, false).onClick;
    taps.Clear();
    if (next) taps = [next](SceneObject&) { next(); };
}

void BattleEndWinPanelMono::ShowButtons() {
    buttonsDue_ = true;
    if (btnGroup) btnGroup->SetActive(true);
}

void BattleEndWinPanelMono::Close(bool isNormal) {
    HOOK(this, isNormal);
    battle_result::Leave();
    battle_result::GoBack();
}

// ---- new medals

void BattleEndWinPanelMono::ChallengeShow() {
    HOOK(this);
    WaitForTap({});
    n.expShow.hide();
    n.challengeShow.show();
    const std::vector<int> stars = NewStars();
    for (int i = 0; i < int(stars.size()); ++i) PlayChallenge(stars[size_t(i)], i, int(stars.size()) - 1 - i);
    if (stars.empty()) ChallengePlayComplete();
}

// Each line slides in at the place of the one before it, which makes room and fades.
void BattleEndWinPanelMono::PlayChallenge(int challengeId, int place, int following) {
    HOOK(this, challengeId, place, following);
    const Vector3 home = n.lbl_challengeWin.Transform()->LocalPosition();
    SceneObject& line = n.lbl_challengeWin.SceneObject()->Copy(n.win_challenge.SceneObject().get());
    textList.push_back(&line);
    auto& challenge = Tol::inst().GetExcelData<ChallengeData>(challengeId);
    UINode(line).show().text(challenge ? challenge->DescribeByWord() : "");
    line.GetTransform().SetLocalPosition({1200, home.y, 0});

    const auto starts = [this] { PlayUISkeletonAni(n.ui_eff_dareshow1.SceneObject().get(), 0, "in", false); };
    const auto arrived = [this, place, following] {
        if (following == 0) ChallengePlayComplete();
        SceneObject& medals = *n.challengeGold.SceneObject();
        if (place >= medals.ChildCount()) return;
        medals.Child(place).SetActive(true);
        if (medals.Child(place).ChildCount() > 0) PlayUISkeletonAni(&medals.Child(place).Child(0), 0, "in", false);
        SoundPlay(MedalSound);
    };
    const float delay = float(place) * 0.5f, steps = float(following);
    Tween::LocalX(line, home.x, 0.3f)
        .Delay(delay)
        .Ease(engine::Ease::Linear)
        .OnStart({this, starts})
        .OnComplete({this, arrived});
    if (following == 0) return;
    Tween::LocalY(line, home.y - steps * 50, steps * 0.5f).Delay(delay + 0.3f).Ease(engine::Ease::Linear);
    Tween::Alpha(line, 1 - steps * 0.1f, steps * 0.3f).Delay(delay + 0.3f).Ease(engine::Ease::Linear);
}

void BattleEndWinPanelMono::ChallengePlayComplete() {
    HOOK(this);
    WaitForTap(Action<>::Of<&BattleEndWinPanelMono::RewardShow>(this));
}

// ---- the player's gains

void BattleEndWinPanelMono::RewardShow() {
    HOOK(this);
    WaitForTap({});
    n.expShow.hide();
    n.challengeShow.hide();
    n.rewardShow.show();
    ShowTeam();
    const bool exam = battle_result::Kind() == Settlement::Exam, duel = battle_result::Kind() == Settlement::Duel;
    const bool goods = !battle_result::Answer()->ViewItems.empty();
    const int streak = exam ? battle_result::Gained(VaryType::WinningStreak) : 0;
    n.duelObj.show(duel);
    GetSelfChild("onlyGoods")->SetActive(!OfCampaign() && !duel && !(exam && (goods || streak > 1)));
    if (exam) {
        n.pointObj.show();
        n.lbl_userAddPoint.text("+" + GetAddDataStr(VaryType::PvCScore));
        if (!goods) // the points then take the place of the goods
            SetParentZero(GetSelfChild("points").get(), GetSelfChild("pointsAlone").get());
        n.ui_eff_winninglight.show(streak > 1);
        n.lbl_winNum.hide();
        if (streak > 1) {
            n.lbl_winNum.text(WinsInARow, streak);
            PlayUISkeletonAni(n.ui_eff_winninglight.SceneObject().get(), 0, "in", false, "loop");
            Invoke(Action<>::Of<&BattleEndWinPanelMono::ShowWinNum>(this), 0.4f);
        }
    }
    if (OfCampaign()) {
        n.goldObj.show();
        n.expObj.show();
        n.lbl_userAddExp.hide();
        n.lbl_userAddGold.text("+" + GetAddDataStr(VaryType::Coins));
        StartRoutineSafeExt(PlayExpUp(battle_result::Gained(VaryType::PlayerLevelChange)));
    } else
        ShowButtons();

    n.btn_left_reward.click([this] { OnClickLeft(); });
    n.btn_right_reward.click([this] { OnClickRight(); });
    m_totalPage = (int(battle_result::Answer()->ViewItems.size()) + m_singlePageMax - 1) / m_singlePageMax;
    ShowPage(1);
}

// The heroes cheer above what they have won.
void BattleEndWinPanelMono::ShowTeam() {
    SceneObject& places = *GetSelfChild("team");
    int used = 0;
    if (const auto director = Tol::inst().battleManager)
        for (RoleNews* unit : director->FightHeroes()) {
            if (used == places.ChildCount()) return;
            SceneObject& place = places.Child(used++);
            place.SetActive(true);
            FigureShelf::Of(UINode(place))
                .Show(FigureShelf::ModelOf(*unit->m_HeroInfo),
                      {.scale = 1.1f, .order = LayerSortingOrder() + 1, .idle = AniConst::IDLE1WIN});
        }
}

Routine BattleEndWinPanelMono::PlayExpUp(int upLevel) {
    HOOK_ROUTINE(this, upLevel);
    const auto session = Tol::inst().dataCache;
    const auto user = DataCenter::Instance()->User;
    const float from = PlayerBar(session->m_lastUserExp, user->Level - upLevel);
    const float to = upLevel >= 1 ? 1 : PlayerBar(user->Exp, user->Level);
    n.spr_expBar.fill(from);
    co_await EndOfFrame();
    co_await Tween::Fill(*n.spr_expBar.SceneObject(), to, std::max(to - from, 0.0f));
    if (upLevel >= 1) {
        session->m_lastUserExp = 0;
        StartRoutineSafeExt(PlayExpUp(std::min(upLevel, user->Level) - 1));
        co_return;
    }
    n.lbl_userAddExp.show().text("+" + GetAddDataStr(VaryType::ExpAdded));
    if (session->levelisup) {
        open("UserLevelUpPanel");
        while (GUIScreenManager::Instance()->HasPrep()) co_await NextFrame();
    }
    ShowButtons();
}

void BattleEndWinPanelMono::ShowWinNum() {
    HOOK(this);
    n.lbl_winNum.show();
}

void BattleEndWinPanelMono::ShowPage(int page) {
    HOOK(this, page);
    m_page = page;
    n.btn_left_reward.show(page > 1);
    n.btn_right_reward.show(page < m_totalPage);
    SceneObject& grid = *n.rewardGrid.SceneObject();
    for (int i = 0; i < grid.ChildCount(); ++i) grid.Child(i).SetActive(false);

    const auto drops = battle_result::Answer()->ViewItems;
    const int first = std::max(page - 1, 0) * m_singlePageMax;
    for (int place = first; place < std::min(first + m_singlePageMax, int(drops.size())); ++place) {
        const ProtoViewItem& drop = *drops[size_t(place)];
        const auto icon = EquipItemShow(&grid, drop.Id, drop.Count, true, false, {}, false, place - first);
        if (!icon) continue;
        if (std::ranges::count(list_revese, place))
            icon->GetTransform().SetLocalEuler({});
        else {
            list_revese.push_back(place);
            icon->ShowReverse(drop.Origin);
        }
    }
}

void BattleEndWinPanelMono::OnClickLeft() {
    HOOK(this);
    if (m_page > 1) ShowPage(m_page - 1);
}

void BattleEndWinPanelMono::OnClickRight() {
    HOOK(this);
    if (m_page < m_totalPage) ShowPage(m_page + 1);
}

std::string BattleEndWinPanelMono::GetAddDataStr(int varyType) const {
    HOOK_RETURN(this, varyType);
    return std::to_string(battle_result::Gained(varyType));
}
