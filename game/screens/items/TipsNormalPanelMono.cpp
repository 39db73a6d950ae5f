#include "game/screens/items/TipsNormalPanelMono.h"

#include "engine/ui/SizeFitter.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/items/TipsEquipMono.h"
#include "game/screens/items/TipsSections.h"
#include "game/screens/items/TipsSkillMono.h"
#include "game/screens/items/TipsStigmataMono.h"
#include "game/screens/items/TipsWeaponMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

SCREEN(TipsNormalPanelMono,
       KEEPS(TipsNormalPanelMono, CurrentID, currentClick, m_tipsEquip, m_tipsWeapon, m_tipsSkill, m_tipsStigmata),
       Call<&TipsNormalPanelMono::Show>, Call<&TipsNormalPanelMono::Hide>);

namespace {

bool IsBox(const BaseData& row) {
    using enum Tolvan::W5::Common::ItemType;
    return row.baseDataType == DataEnum::Item &&
           (row.type == int(Usable) || row.type == int(Box) || row.type == int(ClownBox));
}

template <class Body> Ref<Body> MakeBody(const char* asset, const UINode& parent) {
    const auto copy = BaseMono::AddChildSync(asset, parent.SceneObject().get());
    return copy ? &Body::Of(*copy) : nullptr;
}
} // namespace

bool TipsNormalPanelMono::ManualClose() const {
    HOOK_RETURN(this);
    return true;
}

// The manager counts every screen as shown once it has opened it; this one opens hidden.
bool TipsNormalPanelMono::IsShow() const {
    HOOK_RETURN(this);
    return m_isShow && n.panel && n.panel.SceneObject()->Active();
}

std::vector<std::string> TipsNormalPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {"Tips_Weapon", "Tips_Equip", "Tips_Skill", "SkillRange", "Tips_Stigmata"};
}

void TipsNormalPanelMono::RegisterCallBack() {
    HOOK(this);
    reply(OperationCode::OpenBox, Tol::OnProccessRequestFinish::Of<&TipsNormalPanelMono::OnOpenBox>(this));
    on(NotifyConst::TIPS_NORMAL_SHOW, Tol::NotifyDelegate::Of<&TipsNormalPanelMono::TipsNormalShow>(this));
    for (auto* key : {NotifyConst::TIPS_NORMAL_CLOSE, NotifyConst::CLOSE_BATTLE_UI})
        on(key, [this](const Value::List&) { Hide(); });
    if (n.mask) UIEventListener::Get(*n.mask.SceneObject(), false).onClick = [this](SceneObject&) { Hide(); };
    n.btn_openOne.click([this] { OpendOne(); });
    n.btn_openFive.click([this] { OpendFive(); });
    Hide();
}

void TipsNormalPanelMono::PreloadAssetComplete() {
    HOOK(this);
    m_tipsEquip = MakeBody<TipsEquipMono>("Tips_Equip", n.panel);
    m_tipsWeapon = MakeBody<TipsWeaponMono>("Tips_Weapon", n.panel);
    m_tipsSkill = MakeBody<TipsSkillMono>("Tips_Skill", n.panel);
    m_tipsStigmata = MakeBody<TipsStigmataMono>("Tips_Stigmata", n.panel);
    Hide();
}

// ---- showing

void TipsNormalPanelMono::TipsNormalShow(const Value::List& _param) {
    HOOK(this, _param);
    Value::List args = _param;
    args.resize(4);
    CurrentID = args[0].To<int>();
    HideBodies();                  // it may be showing something else
    ReplaceMultilanguage(Owner()); // the popup outlives a change of language
    if (const auto row = Tol::inst().dataManager.TryGetBaseData(CurrentID))
        ShowBody(*row, args[1] && args[1].To<bool>(), args[2], RecordOf<HeroInfo>(args[3]));
    else
        engine::LogError("Error: do not contains id:{0}", CurrentID);
    StartRoutineSafeExt(FixPositon());
    Show();
}

void TipsNormalPanelMono::ShowBody(const BaseData& row, bool showTurn, const Value& record, const Ptr<HeroInfo>& hero) {
    const DataEnum kind = row.baseDataType;
    if ((kind == DataEnum::Skill || kind == DataEnum::Suit) && m_tipsSkill)
        m_tipsSkill->ShowTips(row.id);
    else if (kind == DataEnum::Weapon && m_tipsWeapon)
        m_tipsWeapon->ShowTips(row.id, RecordOf<WeaponInfo>(record), hero);
    else if (kind == DataEnum::Equipment && m_tipsEquip)
        m_tipsEquip->ShowTips(row.id, RecordOf<EquipInfo>(record));
    else if (kind == DataEnum::Stigmata && m_tipsStigmata)
        m_tipsStigmata->ShowTips(row.id);
    else
        ShowItem(row, showTurn);
}

void TipsNormalPanelMono::ShowItem(const BaseData& row, bool showTurn) {
    n.tips.show();
    EquipItemShow(n.equipItemParent.SceneObject().get(), row.id, 0);
    n.lbl_name.text(row.NameByQualityWord());
    n.lbl_desc.text(row.DescribeByWord());
    n.lbl_num.text(words::YouHave, Owned(row.id));
    n.AddressBg.hide();
    n.noAddressBg.show();
    if (!showTurn) return;
    if (IsBox(row))
        ShowOpenBox();
    else if (row.baseDataType == DataEnum::Item && static_cast<const ItemData&>(row).jump == 1)
        ShowGetAddress(row.id);
}

void TipsNormalPanelMono::Show() {
    HOOK(this);
    n.panel.show();
    n.mask.show();
    GetTransform().SetAsLast();
    m_isShow = true;
}

// The text is measured once it is laid out, and shown from its top.
Routine TipsNormalPanelMono::FixPositon() {
    HOOK_ROUTINE(this);
    co_await EndOfFrame();
    FitContent(true);
    if (n.obj_Content) n.obj_Content.UIRect()->SetAnchoredPosition({0, 0});
}

void TipsNormalPanelMono::FitContent(bool fit) {
    if (auto* fitter = n.obj_Content ? n.obj_Content.SceneObject()->Get<engine::SizeFitter>() : nullptr)
        fitter->SetEnabled(fit);
}

// ---- hiding

void TipsNormalPanelMono::Hide() {
    HOOK(this);
    n.panel.hide();
    n.mask.hide();
    HideBodies();
    m_isShow = false;
}

void TipsNormalPanelMono::HideBodies() {
    for (auto* part : {&n.tips, &n.getAddress, &n.BoxOperate}) part->hide();
    FitContent(false);
    const Component* bodies[] = {m_tipsEquip.get(), m_tipsWeapon.get(), m_tipsSkill.get(), m_tipsStigmata.get()};
    for (auto* body : bodies)
        if (body) body->Owner().SetActive(false);
}

void TipsNormalPanelMono::CloseThis() {
    HOOK(this);
    Hide();
}

// ---- boxes

void TipsNormalPanelMono::ShowOpenBox() {
    HOOK(this);
    const int owned = Owned(CurrentID);
    n.BoxOperate.show(owned > 0);
    n.AddressBg.show(owned > 0);
    n.noAddressBg.show(owned == 0);
    n.btn_openOne.show(owned > 0);
    n.btn_openFive.show(owned > 4);
    n.lbl_openOne.text(words::OpenSoMany, 1);
    n.lbl_openFive.text(words::OpenSoMany, 5);
}

void TipsNormalPanelMono::OpendOne() {
    HOOK(this);
    OpenBoxes(1);
}

void TipsNormalPanelMono::OpendFive() {
    HOOK(this);
    OpenBoxes(5);
}

void TipsNormalPanelMono::OpenBoxes(int count) {
    if (Owned(CurrentID) < count) return;
    if (auto sent = send::OpenMisBox(CurrentID, count)) m_openRequest = sent; // null while another one is waiting
}

void TipsNormalPanelMono::OnOpenBox(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    if (request != m_openRequest || request->Res->ViewItems.empty()) return;
    n.lbl_num.text(words::YouHave, Owned(CurrentID));
    ShowOpenBox();
    Notify(NotifyConst::REFRESH_WAREHOUSE);
    Hide();
    Tol::inst().ShowReward(request);
}

// ---- where to find it

void TipsNormalPanelMono::ShowGetAddress(int _itemId) {
    HOOK(this, _itemId);
    const auto missions = TipsSections::Sources(_itemId, true);
    n.AddressBg.show(!missions.empty());
    n.getAddress.show(!missions.empty());
    n.noAddressBg.show(missions.empty());
    const UINode* const links[][3] = {{&n.address1, &n.lbl_mistitle1, &n.lbl_address1},
                                      {&n.address2, &n.lbl_mistitle2, &n.lbl_address2},
                                      {&n.address3, &n.lbl_mistitle3, &n.lbl_address3}};
    for (size_t i = 0; i < std::size(links); ++i) {
        auto& [link, number, name] = links[i];
        link->show(i < missions.size());
        if (i >= missions.size()) continue;
        number->text(missions[i]->subtitleId);
        name->text(missions[i]->NameByWord());
        TipsSections::ShowLink(*link, *name, missions[i]->id,
                               Action<SceneObject&>::Of<&TipsNormalPanelMono::OnClickTurnTo>(this));
    }
}

void TipsNormalPanelMono::OnClickTurnTo(SceneObject& _go) {
    HOOK(this, _go);
    const Value mission = GetUIData(_go).data;
    if (!mission) return;
    currentClick = &_go;
    Tol::inst().m_extensions().TurnToOption(std::to_string(mission.To<int>()), {this, [this] { CloseThis(); }});
}
