#include "game/screens/shop/OpenBoxShowPanelMono.h"

#include "game/facade/NotifyConst.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/ItemShowNormalMono.h"
#include "game/screens/rewards/ItemShowWeaponMono.h"
#include "game/screens/rewards/Reveal.h"

SCREEN(OpenBoxShowPanelMono, KEEPS(OpenBoxShowPanelMono, m_allSkip, openEffInex, finishlist, eff_open, singleshowindex,
                                   ItemShow_Normal, ItemShow_Weapon));

namespace {
enum { OpeningSound = 86001005, CardSound = 86001006 };
constexpr int ManyStars = 5;

bool IsWeapon(const BaseData& row) { return row.baseDataType == DataEnum::Weapon; }
bool TakesItsTime(const BaseData& row) { return IsWeapon(row) || ItemShowNormalMono::IsSpecial(row); }
} // namespace

void OpenBoxShowPanelMono::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    on(NotifyConst::UI_CALL_PLAYEND, [this](const Value::List&) { CallPlayEnd(); });
    reveal::Tap(n.btn_nextshow.hide(), [this] { ClickShowNext(); });
    n.btn_skip.click([this] { ClickSkipShow(); });
    eff_open = {n.ui_eff_open1.hide(), n.ui_eff_open2.hide(), n.ui_eff_open3.hide()};
}

void OpenBoxShowPanelMono::DemandOpen(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    if (request->Res->ViewItems.empty()) return PlayFinalEnd();
    finishlist.clear();
    openEffInex = 0;
    for (auto& item : request->Res->ViewItems)
        if (const auto row = Tol::inst().GetBaseData(item->Id)) {
            finishlist.push_back(item);
            openEffInex = std::max(openEffInex, IsWeapon(*row) ? 2 : row->star >= ManyStars ? 1 : 0);
        }
}

std::vector<std::string> OpenBoxShowPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {Itemshow_normalNode::Asset, Itemshow_weaponNode::Asset};
}

void OpenBoxShowPanelMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    InitOther();
}

void OpenBoxShowPanelMono::InitOther() {
    HOOK(this);
    ItemShow_Normal =
        &ItemShowNormalMono::Of(*AddChildSync(Itemshow_normalNode::Asset, n.ItemShow_NormalParent.SceneObject().get()));
    ItemShow_Normal->HideShow();
    ItemShow_Weapon =
        &ItemShowWeaponMono::Of(*AddChildSync(Itemshow_weaponNode::Asset, n.ItemShow_WeaponParent.SceneObject().get()));
    ItemShow_Weapon->HideShow();
}

void OpenBoxShowPanelMono::OnOpening() {
    HOOK(this);
    Screen::OnOpening();
    if (!ended_) ShowEffOpen();
}

void OpenBoxShowPanelMono::ShowEffOpen() {
    HOOK(this);
    const float seconds = reveal::Play(eff_open[size_t(openEffInex)], "in");
    SoundPlay(OpeningSound);
    Notify(NotifyConst::UI_ACTIVEMANUAL, {false});
    opening_ = StartRoutineSafeExt(OpenEnd(seconds));
}

Routine OpenBoxShowPanelMono::OpenEnd(float wait) {
    HOOK_ROUTINE(this, wait);
    co_await Seconds(wait);
    singleshowindex = 0;
    n.btn_nextshow.show();
    ClickShowNext();
}

void OpenBoxShowPanelMono::ClickShowNext() {
    HOOK(this);
    if (ended_) return;
    if (!ItemShow_Normal || !ItemShow_Weapon) return ShowFinish();
    if (ItemShow_Normal->IsPlaying || ItemShow_Weapon->IsPlaying) return;
    opening_.Stop();
    for (auto& effect : eff_open) effect.hide();
    ItemShow_Normal->HideShow();
    ItemShow_Weapon->HideShow();
    const auto row = GetNext();
    if (!row || TakesItsTime(*row)) n.btn_nextshow.hide();
    if (!row) return ShowFinish();
    if (IsWeapon(*row))
        WeaponShowEff();
    else
        NormalShowEff();
    if (row->obtainSound != 0) Tol::inst().Log(Format("播放特殊音效: {0}", row->obtainSound));
    SoundPlay(row->obtainSound != 0 ? row->obtainSound : CardSound);
}

Ptr<BaseData> OpenBoxShowPanelMono::GetNext() {
    HOOK_RETURN(this);
    for (size_t i = size_t(singleshowindex); i < finishlist.size(); ++i)
        if (auto row = Tol::inst().GetBaseData(finishlist[i]->Id); row && (!m_allSkip || TakesItsTime(*row))) {
            singleshowindex = int(i);
            return row;
        }
    return nullptr;
}

void OpenBoxShowPanelMono::WeaponShowEff() {
    HOOK(this);
    ItemShow_Weapon->SetItem(finishlist[size_t(singleshowindex++)]->Id);
}

void OpenBoxShowPanelMono::NormalShowEff() {
    HOOK(this);
    ItemShow_Normal->SetItem(finishlist[size_t(singleshowindex++)]->Id);
}

void OpenBoxShowPanelMono::ClickSkipShow() {
    HOOK(this);
    n.btn_skip.hide();
    m_allSkip = true;
    ClickShowNext();
}

void OpenBoxShowPanelMono::CallPlayEnd() {
    HOOK(this);
    n.btn_nextshow.show();
}

void OpenBoxShowPanelMono::CloseThis() {
    HOOK(this);
    ShowFinish();
}

void OpenBoxShowPanelMono::ShowFinish() {
    HOOK(this);
    if (ended_) return;
    m_allSkip = false;
    n.btn_skip.show();
    Tol::inst().ShowReward(finishlist, false);
    PlayFinalEnd();
}

void OpenBoxShowPanelMono::PlayFinalEnd() {
    HOOK(this);
    if (std::exchange(ended_, true)) return;
    Notify(NotifyConst::UI_ACTIVEMANUAL, {true});
    Notify(NotifyConst::UI_PLAY_OPEN_BOX_END);
    Screen::CloseThis();
}
