#include "game/screens/equip/WeaponPanelMono.h"

#include "engine/base/Sort.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/ui/Layout.h"
#include "game/config/Settings.h"
#include "game/config/TextList.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/RecordOf.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/equip/Gear.h"
#include "game/screens/equip/WeaponUpgradePanelMono.h"
#include "game/screens/items/TipsWeaponMono.h"
#include "game/ui/kit/ShowScreen.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/MeshRendererMask.h"
#include "game/ui/widgets/MorloScrollSnap.h"
#include "game/ui/widgets/UIData.h"

using Tolvan::W5::Common::ErrorCode;

SCREEN(WeaponPanelMono,
       KEEPS(WeaponPanelMono, weaponlist, p_wdata, scd, m_tipsWeapon, demandWeaponID, m_initCount,
             m_currentShowWeaponId),
       Call<&WeaponPanelMono::DemandByID>);

namespace {
enum { InHand = 80130010, TakeIt = 80130014, Unlocks = 80130035, LevelIs = 80006007 };
enum { MakeIt = 80230009, Sources = 80230029 };
constexpr const char *FigurePrefix = "m_w_", *Idle = AniConst::IDLE1;

Ptr<WeaponData> WeaponOf(SceneObject& item) { return RecordOf<WeaponData>(BaseMono::GetUIData(item).data); }

Ptr<WeaponInfo> OwnWeapon(int id) {
    const auto player = DataCenter::Instance();
    return player->WeaponUnlock(id) ? player->Weapons.at(id) : nullptr;
}

int WeaponInHand() {
    const auto hero = gear::Hero();
    return hero ? hero->Weapon : 0;
}

// If there are several bonuses, only the last is shown.
std::string Bonus(const WeaponData& weapon, std::string_view pattern, int word) {
    std::string text;
    for (auto& [property, value] : BaseData::SplitToSingleDict(weapon.unlockAttr, '|', '*'))
        text = Format(pattern, Tol::inst().Word(word), DataTool::GetPropPCT(PROPERTY(property), value) + " ",
                      Tol::inst().Word(words::FirstProperty + property));
    return text;
}
} // namespace

// ---- opening

void WeaponPanelMono::DemandOpen(const std::string& param) {
    HOOK(this, param);
    const auto parts = engine::Split(param, "*");
    if (parts.size() > 1 && engine::TryParse(parts[1], demandWeaponID))
        if (Tol::inst().dataManager.TryGet<WeaponData>(demandWeaponID)) DemandByID(demandWeaponID);
    if (int id = 0; !parts.empty() && engine::TryParse(parts[0], id)) DemandByID(id);
    if (!carousel_) return;
    if (listedHero_ != Session().m_currentHeroId) ListWeapons();
    ConfigWeaponWidget();
}

void WeaponPanelMono::DemandByID(int id) {
    HOOK(this, id);
    auto& tables = Tol::inst().dataManager;
    auto& weapon = tables.TryGet<WeaponData>(id);
    const auto hero = weapon ? GetHeroInfo(weapon->user) : Session().LinkedHero(id);
    if (!hero) return;
    Session().m_currentHeroId = hero->Id;
    if (!weapon && demandWeaponID != 0) return;
    demandWeaponID = weapon ? id : hero->Weapon;
    p_wdata = tables.TryGet<WeaponData>(demandWeaponID);
}

Color WeaponPanelMono::BackgroundColorMask() const {
    HOOK_RETURN(this);
    return TolvanExtensions::HalfAlpha;
}

std::vector<std::string> WeaponPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {WeaponitemNode::Asset, "ui_eff_weaponcock_obj", Tips_WeaponNode::Asset};
}

void WeaponPanelMono::Start() {
    HOOK(this);
    Init();
}

void WeaponPanelMono::PreloadAssetComplete() {
    HOOK(this);
    Init();
}

void WeaponPanelMono::Init() {
    HOOK(this);
    if (++m_initCount != 2 || !n.obj_weaponscroll) return;
    carousel_ = GetSafeComponent<MorloScrollSnap>(*n.obj_weaponscroll.SceneObject());
    if (!carousel_) return;
    ListWeapons();
    ConfigWeaponWidget();
    scd = Tol::inst().GetExcelData<SysconfData>(settings::WeaponAnimation);
    AddChild(Tips_WeaponNode::Asset, n.tipsParent.SceneObject().get(),
             {this, [this](Ref<SceneObject> body, const Value::List&) { AddTipsEnd(body); }});

    carousel_->OnSnapCenter = Action<Ref<SceneObject>>::Of<&WeaponPanelMono::OnWeaponItemSnapCenter>(this);
    carousel_->OnDragBegin = Action<>::Of<&WeaponPanelMono::OnDragBegin>(this);
    n.btn_left.click([this] { OnClickLeft(); });
    n.btn_right.click([this] { OnClickRight(); });
    on(NotifyConst::UI_UFWEAPON, [this](auto&) { UFWeaponBack(); });
    on(NotifyConst::UI_WEAPONSCROLLHIDE, [this](auto& args) { ScrollHide(args); });
    reply(OperationCode::SwitchWeapon, [this](auto) { ChangeWeaponBack(); });
    reply(OperationCode::WeaponUpgrade, [this](auto) { UpgradeBack(); });
    reply(OperationCode::WeaponForge, [this](auto request) { WeaponForgeBack(request); });

    // The carousel reports the weapon in the middle, now or in its first frame, and the screen then describes it.
    carousel_->RefreshAll();
    carousel_->StartingIndex = carousel_->CurrentElementIndex();
    carousel_->ForceToElement();
}

// Another hero's items are destroyed together with their figures.
void WeaponPanelMono::ListWeapons() {
    listedHero_ = Session().m_currentHeroId;
    weaponlist.clear();
    if (auto rows = Tol::inst().GetExcelDic<WeaponData>())
        for (auto& [id, weapon] : *rows)
            if (weapon->user == listedHero_ && Tol::VersionOpen(weapon->versionOpen)) weaponlist.push_back(weapon);
    engine::SortBy(weaponlist, [](auto& weapon) { return weapon->seqencing; });

    SceneObject& grid = *n.obj_weapongrid.SceneObject();
    while (grid.ChildCount() > 0) engine::DestroyNow(&grid.Child(0));
    withFigure_.clear();
    const auto dots = n.obj_weaponpt.SceneObject();
    while (dots->ChildCount() < int(weaponlist.size())) n.spr_point.SceneObject()->Copy(dots.get());
    for (int i = 0; i < dots->ChildCount(); ++i) dots->Child(i).SetActive(i < int(weaponlist.size()));
}

void WeaponPanelMono::AddTipsEnd(Ref<SceneObject> body) {
    HOOK(this, body);
    m_tipsWeapon = &TipsWeaponMono::Of(*body);
    ShowTips();
}

void WeaponPanelMono::OnClickClose() {
    HOOK(this);
    GUIScreenManager::ShowScreen("HeroPanel", {}, this);
    Screen::OnClickClose();
}

// ---- the carousel

void WeaponPanelMono::ConfigWeaponWidget() {
    HOOK(this);
    gear::FillChildren(n.obj_weapongrid, WeaponitemNode::Asset, weaponlist.size(), [this](SceneObject& item, size_t i) {
        GetUIData(item).data = weaponlist[i];
        LayWeaponItem(item);
    });
    if (auto grid = n.obj_weapongrid.UIRect()) engine::Layout::Now(*grid);
    const int target = demandWeaponID > 0 ? demandWeaponID : WeaponInHand();
    const auto found = std::ranges::find_if(weaponlist, [target](auto& weapon) { return weapon->id == target; });
    if (found == weaponlist.end()) return;
    demandWeaponID = 0;
    carousel_->RefreshAll();
    carousel_->ForceSnapToElement(int(found - weaponlist.begin()), false);
}

void WeaponPanelMono::LayWeaponItem(SceneObject& item) {
    HOOK(this, item);
    const auto weapon = WeaponOf(item);
    const bool owned = bool(OwnWeapon(weapon->id));
    auto& widgets = BaseNode::Of<WeaponitemNode>(item);
    widgets.spr_w_s.show(!owned);
    widgets.obj_animwig.show(owned);
    if (owned)
        AddFigure(item, FigurePrefix + std::to_string(weapon->code));
    else
        widgets.spr_w_s.freshSprite(weapon->notUnlocked, 1);
    if (weapon->id == m_currentShowWeaponId) RefreshWeaponInfoBoard(item);
}

void WeaponPanelMono::AddFigure(SceneObject& item, const std::string& name) {
    if (!withFigure_.insert(WeaponOf(item)->id).second) return;
    auto arrived = [this, name, item = Ref<SceneObject>(&item)](Ref<SceneObject> figure, const Value::List&) {
        if (!item) return engine::DestroyNow(figure.get());
        figure->SetName(name);
        figure->GetTransform().SetLocalPosition({0, 0, -20});
        figure->GetOrAdd<MeshRendererMask>();
        if (auto* renderer = figure->Get<engine::FigureRenderer>())
            renderer->order = GUIScreenManager::GetLayerSortingOrder(LayerType()) + 5;
        TolvanExtensions::SetChildLayer(*figure, LayerConst::UI);
        PlaySkeletonAni(figure.get(), 0, Idle, true);
        UIEventListener::Get(*item, false).onClick = Action<SceneObject&>::Of<&WeaponPanelMono::OnClickWeapon>(this);
    };
    AddChild(name, BaseNode::Of<WeaponitemNode>(item).obj_animwig.SceneObject().get(), {this, arrived});
}

void WeaponPanelMono::OnWeaponItemSnapCenter(Ref<SceneObject> item) {
    HOOK(this, item);
    const auto weapon = item ? WeaponOf(*item) : nullptr;
    if (!weapon) return;
    n.rightOther.show();
    RefreshWP();
    if (p_wdata && p_wdata->id != weapon->id) SoundPlay(weapon->sound);
    RefreshWeaponInfoBoard(*item);
    RefreshWpBtns();
}

void WeaponPanelMono::RefreshWP() {
    HOOK(this);
    const int current = carousel_->CurrentElementIndex();
    SceneObject& dots = *n.obj_weaponpt.SceneObject();
    for (int i = 0; i < dots.ChildCount(); ++i) dots.Child(i).Child(0).SetActive(i == current);
    n.btn_left.show(current > 0);
    n.btn_right.show(current < int(weaponlist.size()) - 1);
}

void WeaponPanelMono::OnDragBegin() {
    HOOK(this);
    n.rightOther.hide();
}

void WeaponPanelMono::OnClickLeft() {
    HOOK(this);
    Turn(-1);
}

void WeaponPanelMono::OnClickRight() {
    HOOK(this);
    Turn(1);
}

void WeaponPanelMono::Turn(int by) {
    const int place = carousel_->CurrentElementIndex() + by;
    if (place < 0 || place >= int(weaponlist.size())) return;
    n.rightOther.hide();
    carousel_->ForceSnapToElement(place, true);
}

void WeaponPanelMono::OnClickWeapon(SceneObject& item) {
    HOOK(this, item);
    if (carousel_->CurrentElement() != &item || !scd) return;
    for (auto* figure : item.GetAllInChildren<engine::FigureRenderer>()) {
        if (auto playing = figure->GetTracks().Present(); playing && playing->name == scd->value) continue;
        PlaySkeletonAni(&figure->Owner(), 0, scd->value, false, Idle);
        return;
    }
}

void WeaponPanelMono::ScrollHide(const Value::List& args) {
    HOOK(this, args);
    n.obj_weaponscroll.show(args.at(0).To<bool>());
}

// ---- the board

void WeaponPanelMono::RefreshWeaponInfoBoard(SceneObject& item) {
    HOOK(this, item);
    p_wdata = WeaponOf(item);
    m_currentShowWeaponId = p_wdata->id;
    ShowTips();
    const bool owned = bool(OwnWeapon(p_wdata->id));
    n.obj_unlock.show(owned);
    n.obj_lock.show(!owned);
    GetNode<WeaponpanelNode>()->ShowStar(p_wdata->star);
    n.lbl_weaponName.text(p_wdata->NameByQualityWord());
    if (owned)
        ShowGrowth();
    else
        ShowForging();
}

void WeaponPanelMono::ShowTips() {
    if (m_tipsWeapon && m_currentShowWeaponId > 0)
        m_tipsWeapon->ShowTips(m_currentShowWeaponId, OwnWeapon(m_currentShowWeaponId), gear::Hero());
}

// The bar is for the first item of the price.
void WeaponPanelMono::ShowForging() {
    n.lbl_weaponTips.show(p_wdata->tips > 0);
    if (p_wdata->tips > 0) n.lbl_weaponTips.text(p_wdata->tips);
    n.lbl_lockTips.text(Bonus(*p_wdata, "<color=#b2b2b2>{0}{1}{2}</color>", Unlocks));
    const auto cost = BaseData::SplitToInt32Dict(p_wdata->cost, '|', '*');
    const auto [item, needed] = cost.empty() ? std::pair(0, 0) : std::pair<int, int>(*cost.begin());
    const int owned = Owned(item);
    n.lbl_progress.text("{0}/{1}", owned, needed);
    n.spr_progress.fill(owned >= needed ? 1 : float(owned) / float(needed));
    if (auto row = Tol::inst().GetBaseData(item)) n.spr_material.freshSprite(row->icon);
}

void WeaponPanelMono::ShowGrowth() {
    const auto own = OwnWeapon(p_wdata->id);
    auto& highest = Tol::inst().GetExcelData<SysconfData>(settings::HighestWeaponLevel);
    int needed = 0;
    if (Ptr<ExpData> row; highest && own->Level < engine::ToInt(highest->value) && GetLvExpdata(own->Level, row))
        needed = Lenient::Part<int>(row->weaponExp, p_wdata->quality);
    n.lbl_expProgress.text(needed > 0 ? Format("{0}/{1}", own->Exp, needed) : SystemConst::MAX_PROGRESS_DESC);
    n.spr_expProgress.fill(needed > 0 ? float(own->Exp) / float(needed) : 0);
    n.lbl_unlockLv.text(LevelIs, own->Level);
    n.lbl_unlockTips.text(Bonus(*p_wdata, "<color=#b2ed23>{0}{1}{2}</color>", words::Unlocked));
}

// ---- the buttons

void WeaponPanelMono::RefreshWpBtns() {
    HOOK(this);
    if (!p_wdata) return;
    n.btn_downgrade.grey(DataCenter::Instance()->WeaponSkillLevel(p_wdata->id) <= 1);
    n.btn_downgrade.click([this] { OpenWeaponDownPanel(); });
    if (!OwnWeapon(p_wdata->id)) {
        n.btn_remake.click([this] { OnCLickShowTurn(); });
        n.lbl_remake.text(Sources);
        n.btn_dev.grey(false).click([this] { OpenWeaponForgePanel(); });
        n.lbl_dev.text(MakeIt);
        return;
    }
    const bool inHand = WeaponInHand() == p_wdata->id;
    n.btn_remake.click([this] { OpenWeaponUpgradePanel(); });
    n.lbl_remake.text(words::Strengthen);
    n.btn_dev.grey(inHand).click([this] { ClickSwitch(); });
    n.lbl_dev.text(inHand ? InHand : TakeIt);
}

void WeaponPanelMono::OpenWeaponForgePanel() {
    HOOK(this);
    for (auto& [item, count] : BaseData::SplitToInt32Dict(p_wdata->cost, '|', '*'))
        if (Owned(item) < count) return tips(words::NotEnoughOf, gear::NameOf(item));
    Session().m_currentWeaponId = p_wdata->id;
    send::WeaponForge(p_wdata->id);
}

// The weapon keeps its locked look until the reveal is over.
void WeaponPanelMono::WeaponForgeBack(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    Tol::inst().ShowReward(request, false);
}

void WeaponPanelMono::OnCLickShowTurn() {
    HOOK(this);
    gear::Cost::Of(p_wdata->cost).ShowSources();
}

void WeaponPanelMono::ClickSwitch() {
    HOOK(this);
    if (WeaponInHand() != p_wdata->id) send::SwitchWeapon(p_wdata->id);
}

void WeaponPanelMono::ChangeWeaponBack() {
    HOOK(this);
    FeedBackTips(words::Changed);
    ConfigWeaponWidget();
    RefreshWpBtns();
    if (p_wdata) SoundPlay(p_wdata->sound);
    if (auto item = carousel_->CurrentElement()) OnClickWeapon(*item);
}

void WeaponPanelMono::OpenWeaponUpgradePanel() {
    HOOK(this);
    OpenSkillPopup(WeaponUpgradePanelMono::Upgrade);
}

void WeaponPanelMono::OpenWeaponDownPanel() {
    HOOK(this);
    if (DataCenter::Instance()->WeaponSkillLevel(p_wdata->id) < 2) return tips(ErrorCode::Unmodified);
    OpenSkillPopup(WeaponUpgradePanelMono::Reset);
}

void WeaponPanelMono::OpenSkillPopup(int mode) {
    Session().m_currentWeaponId = p_wdata->id;
    ::ShowScreen<WeaponUpgradePanelMono>([mode](auto& popup) { popup.ui_type = mode; });
}

void WeaponPanelMono::UpgradeBack() {
    HOOK(this);
    UFWeaponBack();
}

void WeaponPanelMono::UFWeaponBack() {
    HOOK(this);
    if (m_currentShowWeaponId > 0) demandWeaponID = m_currentShowWeaponId;
    ConfigWeaponWidget();
    RefreshWpBtns();
}
