#include "game/screens/items/TipsWeaponMono.h"

#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/items/TipsSections.h"
#include "game/ui/kit/RangeGrid.h"

CLASS(TipsWeaponMono, Base<BaseMono>, KEEPS(TipsWeaponMono, m_weaponData), Call<&TipsWeaponMono::ShowTips>);

void TipsWeaponMono::OnCreate() {
    HOOK(this);
    ScreenPart::OnCreate();
    n.btn_left_0.click([this] { OnClickLeft(); });
    n.btn_right_0.click([this] { OnClickRight(); });
}

void TipsWeaponMono::ShowTips(int _weaponId, Ptr<WeaponInfo> _weaponInfo, Ptr<HeroInfo> m_heroInfo) {
    HOOK(this, _weaponId, _weaponInfo, m_heroInfo);
    auto& tol = Tol::inst();
    m_weaponData = tol.GetExcelData<WeaponData>(_weaponId);
    if (!m_weaponData) return;
    const WeaponData& row = *m_weaponData;
    Owner().SetActive(true);
    EquipItemShow(n.equipItemParent.SceneObject().get(), _weaponId, 0);
    n.lbl_name_info.text(row.NameByQualityWord());
    n.lbl_atkNum.text(DataTool::ToInt32String(_weaponInfo ? _weaponInfo->Atk : row.attack));
    ShowHeroFriendShow(row.user, m_heroInfo && m_heroInfo->Weapon == _weaponId);

    if (auto& skill = tol.dataManager.TryGet<SkillData>(row.skillId + (_weaponInfo ? _weaponInfo->SkillLevel : 1))) {
        n.lbl_skillName.text(TolvanExtensions::SkillNameColor(skill->NameByWord()));
        n.lbl_skill.text(skill->DescribeByWord());
        RangeGrid::Show(n.weaponDesc, TolvanExtensions::Main(skill.get()));
    }
    const auto player = DataCenter::Instance();
    n.lbl_remakeLv.text(words::SkillLevelIs, player->WeaponUnlock(_weaponId) ? player->WeaponSkillLevel(_weaponId) : 1);

    auto& body = BaseNode::Of<Tips_WeaponNode>(Owner());
    if (const auto effect = TolvanExtensions::Skill(row, nullptr)) TipsSections::ShowTraits(body, *effect);
    BtnManagaer(true);
    n.btn_preUse.show(!row.videoDisplay.empty()).click([this] { OnClickPreUse(); });
    if (auto& suit = tol.GetExcelData<SuitData>(row.suitId)) TipsSections::ShowSuit(body, *suit, m_heroInfo.get());
}

void TipsWeaponMono::ShowHeroFriendShow(int _actorID, bool _normal) {
    HOOK(this, _actorID, _normal);
    TipsSections::ShowPortrait(n.spr_friend_code, _actorID);
    n.spr_friend_code.grey(!_normal);
}

void TipsWeaponMono::BtnManagaer(bool _left) {
    HOOK(this, _left);
    const bool hasSuit = m_weaponData && m_weaponData->suitId > 0;
    n.weaponDesc.show(_left);
    n.suitDesc.show(!_left);
    n.btn_left_1.show(_left);
    n.btn_left_0.show(!_left);
    n.btn_right_0.show(_left && hasSuit);
    n.btn_right_1.show(!_left && hasSuit);
}

void TipsWeaponMono::OnClickLeft() {
    HOOK(this);
    BtnManagaer(true);
}

void TipsWeaponMono::OnClickRight() {
    HOOK(this);
    BtnManagaer(false);
}

void TipsWeaponMono::OnClickPreUse() {
    HOOK(this);
    if (m_weaponData) TipsSections::OpenPreview(m_weaponData->videoDisplay);
}
