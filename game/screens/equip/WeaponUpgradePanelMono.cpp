#include "game/screens/equip/WeaponUpgradePanelMono.h"

#include "game/config/TextList.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/equip/Gear.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Common::ErrorCode;

SCREEN(WeaponUpgradePanelMono,
       KEEPS(WeaponUpgradePanelMono, ui_type, m_weaponInfo, m_weaponData, m_weaponwslv, m_maxSlv, m_currentSlv));

namespace {
enum { WeaponLevelOf = 80190019, Done = 80270006 };
enum { ResetFor = 80190040 };

constexpr struct {
    int title, button, aboveCells;
} WordsOfMode[] = {{80140029, words::Strengthen, 80190043}, {80190034, 80190033, 80190044}};

std::string Have(int have, int needed) {
    const std::string number = std::to_string(have);
    return have < needed ? TolvanEngine::Extensions::RichTextExtension::Color(number, "#ff5039") : number;
}
} // namespace

// ---- opening

void WeaponUpgradePanelMono::RegisterCallBack() {
    HOOK(this);
    n.btn_close.click([this] { CloseUpgradeWeapon(); });
    reply(OperationCode::WeaponUpgrade, [this](auto) { UpgradeBack(); });
    reply(OperationCode::WeaponReset, [this](auto request) { OnUpgradeResetCallback(request); });
    n.btn_left.click([this] { OnClickLeft(); });
    n.btn_right.click([this] { OnClickRight(); });
}

void WeaponUpgradePanelMono::Preload() {
    HOOK(this);
    Check();
    Screen::Preload();
}

void WeaponUpgradePanelMono::Check() {
    HOOK(this);
    auto& weapons = DataCenter::Instance()->Weapons;
    const auto own = weapons.find(Session().m_currentWeaponId);
    if (own == weapons.end()) return;
    m_weaponInfo = own->second;
    m_weaponData = m_weaponInfo->Prototype;
    m_weaponwslv = BaseData::SplitToInt32List(m_weaponData->MaxWeaponSkillLevel, '|');
    m_maxSlv = int(m_weaponwslv.size());
    m_currentSlv = m_weaponInfo->SkillLevel;
}

std::vector<std::string> WeaponUpgradePanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    if (!m_weaponData) return {};
    return {m_weaponData->line, m_weaponData->development};
}

void WeaponUpgradePanelMono::PreloadAssetComplete() {
    HOOK(this);
    prepared_ = true;
    n.obj_deveffect_ray.hide();
    if (!m_weaponData) return;
    RefreshUpgradeBoard();
    ShowSkillDetail();
}

void WeaponUpgradePanelMono::OnOpening() {
    HOOK(this);
    Screen::OnOpening();
    if (!prepared_) PreloadAssetComplete(); // not called yet if a picture is missing
}

void WeaponUpgradePanelMono::CloseUpgradeWeapon() {
    HOOK(this);
    Notify(NotifyConst::UI_UFWEAPON);
    GUIScreenManager::ShowScreen("", {}, this);
}

// ---- the step and its price

gear::Cost WeaponUpgradePanelMono::CostFrom(int skillLevel) const {
    return gear::Cost::OfBox(Lenient::Part<int>(m_weaponData->skillCost, skillLevel - 1));
}

// A level without an entry for its next step is the highest, too.
bool WeaponUpgradePanelMono::AtMaximum() const {
    const int level = m_weaponInfo->SkillLevel;
    return level >= m_maxSlv || !m_weaponwslv.contains(level - 1) ||
           !BaseData::SplitToInt32List(m_weaponData->skillCost, '|').contains(level - 1);
}

void WeaponUpgradePanelMono::RefreshUpgradeBoard() {
    HOOK(this);
    const bool reset = ui_type == Reset, finished = !reset && AtMaximum();
    n.lbl_title.text(WordsOfMode[reset].title);
    n.lbl_up.text(WordsOfMode[reset].button);
    n.lbl_downTitle.text(WordsOfMode[reset].aboveCells);
    n.spr_fake.sprite(m_weaponData->line, 1);
    n.spr_true.sprite(m_weaponData->development, 1);
    n.spr_weapon.sprite(m_weaponData->development);
    CheckBtnState();
    for (auto* widget : {&n.obj_showLevel, &n.obj_cost, &n.materialGrid, &n.lbl_goldCost}) widget->show(!finished);
    n.lbl_requiredLevel.show(!finished && !reset);
    n.maxTip.show(finished);
    if (finished) return;
    n.lbl_currentLevel.text(words::SkillLevelIs, m_weaponInfo->SkillLevel);
    n.lbl_nextLevel.text(words::SkillLevelIs, reset ? 1 : m_weaponInfo->SkillLevel + 1);
    ConfigMatGrid();
}

void WeaponUpgradePanelMono::CheckBtnState() {
    HOOK(this);
    if (ui_type == Reset) {
        n.btn_up.grey(false).click([this] { ClickDowngradeWeapon(); });
        return;
    }
    const int level = m_weaponInfo->SkillLevel;
    const gear::Cost cost = CostFrom(level);
    const bool possible = !AtMaximum() && m_weaponInfo->Level >= m_weaponwslv.at(level - 1) && !cost.ShortOfGold() &&
                          !cost.FirstShortMaterial();
    n.btn_up.grey(!possible);
    n.btn_up.click(possible ? Action<>::Of<&WeaponUpgradePanelMono::ClickUpgradeWeapon>(this) : Action<>());
}

void WeaponUpgradePanelMono::ConfigMatGrid() {
    HOOK(this);
    const int level = m_weaponInfo->SkillLevel;
    const bool reset = ui_type == Reset;
    const int currency = reset ? Tol::DowngradeItemID : Tol::GoldId, price = reset ? level - 1 : CostFrom(level).gold;
    if (auto row = Tol::inst().GetBaseData(currency)) n.spr_goldCost.freshSprite(row->icon);
    n.lbl_goldCost.text("{0}/{1}", Have(Owned(currency), price), price);
    if (reset) return RefreshMaterial_Downgrade();
    const int required = m_weaponwslv.at(level - 1);
    n.lbl_requiredLevel.text(WeaponLevelOf, Have(m_weaponInfo->Level, required), required);
    RefreshMaterial();
}

void WeaponUpgradePanelMono::RefreshMaterial() {
    HOOK(this);
    gear::ShowMaterials(n.materialGrid, CostFrom(m_weaponInfo->SkillLevel).materials, true);
}

void WeaponUpgradePanelMono::RefreshMaterial_Downgrade() {
    HOOK(this);
    OrderedMap<int, int> returned;
    int gold = 0;
    for (int level = 1; level < m_weaponInfo->SkillLevel; ++level) {
        const gear::Cost cost = CostFrom(level);
        gold += cost.gold;
        for (auto [item, count] : cost.materials) returned[item] += count;
    }
    if (gold > 0) returned[Tol::GoldId] = gold;
    gear::ShowMaterials(n.materialGrid, {returned.begin(), returned.end()}, false);
}

// ---- the skill's levels

void WeaponUpgradePanelMono::ShowSkillDetail() {
    HOOK(this);
    n.btn_left.show(m_currentSlv > 1);
    n.btn_right.show(m_currentSlv < m_maxSlv);
    n.lbl_skillLevel.text(words::SkillLevelIs, m_currentSlv);
    auto& skill = Tol::inst().GetExcelData<SkillData>(m_weaponData->skillId + m_currentSlv);
    n.lbl_skillName.text(skill ? skill->NameByWord() : "");
    n.lbl_skillDesc.text(skill ? skill->DescribeByWord() : "");
}

void WeaponUpgradePanelMono::OnClickLeft() {
    HOOK(this);
    if (m_currentSlv <= 1) return;
    --m_currentSlv;
    ShowSkillDetail();
}

void WeaponUpgradePanelMono::OnClickRight() {
    HOOK(this);
    if (m_currentSlv >= m_maxSlv) return;
    ++m_currentSlv;
    ShowSkillDetail();
}

// ---- up

void WeaponUpgradePanelMono::ClickUpgradeWeapon() {
    HOOK(this);
    send::UpgradeWeapon(m_weaponData->id);
}

void WeaponUpgradePanelMono::UpgradeBack() {
    HOOK(this);
    if (!m_weaponData) return;
    Play();
    m_currentSlv = m_weaponInfo->SkillLevel;
    RefreshUpgradeBoard();
    ShowSkillDetail();
}

void WeaponUpgradePanelMono::Play() {
    HOOK(this);
    playing_.Stop();
    playing_ = StartRoutineSafeExt(PlayLine());
}

// Plays the forging. Its last picture stays until the player taps it.
Routine WeaponUpgradePanelMono::PlayLine() {
    HOOK_ROUTINE(this);
    n.obj_deveffect_ray.show();
    co_await reveal::ForgeWeapon(reveal::Forge::Of(n), "in3", m_weaponData->quality);
    reveal::Tap(n.obj_deveffect_ray, [this] { ClickQuitForge(); });
    FeedBackTips(Done);
    SoundPlay(m_weaponData->sound);
}

void WeaponUpgradePanelMono::ClickQuitForge() {
    HOOK(this);
    n.obj_deveffect_ray.hide();
}

// ---- back to the first level, for one hourglass per level

void WeaponUpgradePanelMono::ClickDowngradeWeapon() {
    HOOK(this);
    const int price = DataCenter::Instance()->WeaponSkillLevel(m_weaponData->id) - 1;
    if (price < 1) return tips(ErrorCode::Unmodified);
    if (Owned(Tol::DowngradeItemID) < price) return tips(ErrorCode::Backtracking); // too few hourglasses
    ask(ResetFor, [id = m_weaponData->id] { send::WeaponReset(id); }, price);
}

void WeaponUpgradePanelMono::OnUpgradeResetCallback(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    Tol::inst().ShowReward(request, false);
    Notify(NotifyConst::UI_UFWEAPON);
    CloseThis();
}
