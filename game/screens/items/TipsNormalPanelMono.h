// Tells the player what something is and where to find it, and lets them open a box. The popup is always open, but
// hidden most of the time. Any code can show it:
//
//   Notify(NotifyConst::TIPS_NORMAL_SHOW, {id, showTurn, record, hero});    all but the id are optional
//
// Pieces, weapons, skills, sets and marks have bodies of their own; everything else shares one.
#pragma once
#include "game/ui/kit/Screen.h"

class TipsEquipMono;
class TipsSkillMono;
class TipsStigmataMono;
class TipsWeaponMono;

WIDGET_MAP(TipsnormalpanelNode, "TipsNormalPanel", panel, mask, tips, equipItemParent, lbl_name, lbl_desc, lbl_num,
           ScrollView, obj_Content, AddressBg, noAddressBg, getAddress, address1, address2, address3, lbl_mistitle1,
           lbl_mistitle2, lbl_mistitle3, lbl_address1, lbl_address2, lbl_address3, BoxOperate, btn_openOne,
           btn_openFive, lbl_openOne, lbl_openFive);

class TipsNormalPanelMono : public Screen<TipsNormalPanelMono, TipsnormalpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "TipsNormalPanel", .layer = GUILayerType::Second};
    bool ManualClose() const override;
    bool IsShow() const override;
    std::vector<std::string> PreloadAssets() const override;

    void TipsNormalShow(const Value::List& _param);
    void Show();
    void Hide();
    void OpendOne();
    void OpendFive();

    void RegisterCallBack() override;
    void PreloadAssetComplete() override;
    void CloseThis() override; // only hides it

    int CurrentID = 0;
    Ref<SceneObject> currentClick; // the link that was followed last
    Ref<TipsEquipMono> m_tipsEquip;
    Ref<TipsWeaponMono> m_tipsWeapon;
    Ref<TipsSkillMono> m_tipsSkill;
    Ref<TipsStigmataMono> m_tipsStigmata;
    // The popup's own pending request. Other screens open boxes too, and show the results themselves.
    Ptr<Tolvan::W5::Net::Request> m_openRequest;

private:
    void ShowBody(const BaseData& row, bool showTurn, const Value& record, const Ptr<HeroInfo>& hero);
    void ShowItem(const BaseData& row, bool showTurn);
    void ShowOpenBox();
    void ShowGetAddress(int _itemId);
    void OnClickTurnTo(SceneObject& _go);
    void OpenBoxes(int count);
    void OnOpenBox(Ptr<Tolvan::W5::Net::Request> request);
    Routine FixPositon();
    void HideBodies();
    void FitContent(bool fit);
};
