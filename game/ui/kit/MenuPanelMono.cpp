#include "game/ui/kit/MenuPanelMono.h"

#include "engine/object/Time.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "game/config/Settings.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/data/UserInfo.h"
#include "game/facade/Crystals.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

SCREEN(MenuPanelMono,
       KEEPS(MenuPanelMono, m_showIds, m_currentGui, m_helpId, ledict, m_msgList, m_playCount, m_noticeNode, lastTime),
       Call<&MenuPanelMono::SetDefaultCoinShow>, Call<&MenuPanelMono::MenuBackActive>);

namespace {
constexpr const char* Shop = "ShopNewPanel";
// A notice runs from the right edge of its strip to the left. The next may start when its end has passed the gap.
constexpr float NoticeEdge = 250, NoticeGap = 180, NoticeSpeed = 100;

bool Shown(const UINode& widget) { return widget && widget.SceneObject()->Active(); }

// The buttons of the bar don't grow under a finger.
void Bind(const UINode& button, Action<> action) {
    if (button) UIEventListener::Get(*button.SceneObject(), false).onClick = [action](SceneObject&) { action(); };
}
} // namespace

bool MenuPanelMono::ManualClose() const {
    HOOK_RETURN(this);
    return true;
}

bool MenuPanelMono::isCheckTopShow() const {
    HOOK_RETURN(this);
    return false;
}

std::vector<std::string> MenuPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {"item_43000002", "item_43000004", "item_43000005", "item_43230000"};
}

void MenuPanelMono::RegisterCallBack() {
    HOOK(this);
    using Heard = Tol::NotifyDelegate;
    ledict.Read();
    on(NotifyConst::UI_UPDATEMANUEL, [this](auto&) { RefreshTopInfos(); });
    on(NotifyConst::UI_ACTIVEMANUAL, Heard::Of<&MenuPanelMono::SetActiveManual>(this));
    on(NotifyConst::SET_TITLE_QUIT, Heard::Of<&MenuPanelMono::SetTitleQuit>(this));
    on(NotifyConst::CLOSE_TITIE, Heard::Of<&MenuPanelMono::CloseTitle>(this));
    on(NotifyConst::HOMEPANELSTATE, Heard::Of<&MenuPanelMono::HomePanelState>(this));
    on(NotifyConst::UPDATE_USER_EXP, [this](auto&) { UpdateUserLv(); });
    on(NotifyConst::UI_HEADNAMEREFRESH, [this](auto&) { HeadNameRefresh(); });
    on(NotifyConst::SYS_NOTICE, Heard::Of<&MenuPanelMono::SysNotice>(this));
    on(NotifyConst::ANDROID_ESC_BACK, [this](auto&) { Android_EscBack(); });
    Notify(NotifyConst::UI_UPDATEMANUEL);

    Bind(n.btn_back, [this] { OnClickQuit(); });
    Bind(n.btn_home, [this] { OnClickHome(); });
    Bind(n.btn_help, [this] { OnClickHelp(); });
    Bind(n.btn_user, [] { open("UserInfoPanel"); });
    Bind(n.btn_setting, [] { GUIScreenManager::ShowScreen("SysSettingPanel", {}, nullptr, true); });
    HeadNameRefresh();
    UpdateUserLv();
}

void MenuPanelMono::Start() {
    HOOK(this);
    if (!m_showIds) SetDefaultCoinShow();
}

// ---- currencies

void MenuPanelMono::SetMenuShow(int id1, int id2, int id3) {
    HOOK(this, id1, id2, id3);
    m_showIds = {id1, id2, id3};
    const UINode* const slots[][3] = {{&n.btn_menuBg_1, &n.spr_menuIcon_1, &n.lbl_menu_1},
                                      {&n.btn_menuBg_2, &n.spr_menuIcon_2, &n.lbl_menu_2},
                                      {&n.btn_menuBg_3, &n.spr_menuIcon_3, &n.lbl_menu_3}};
    for (size_t i = 0; i < std::size(slots); ++i)
        if (auto& [ground, icon, label] = slots[i]; *ground && *icon && *label)
            SetMenuShowDetail((*m_showIds)[i], *ground->SceneObject(), *icon->SceneObject(), *label->SceneObject());
}

void MenuPanelMono::SetMenuShow(const std::string& ids) {
    HOOK(this, ids);
    if (ids.empty()) return;
    auto listed = BaseData::SplitToInt32ListError(ids, '|', 0);
    listed.resize(3);
    SetMenuShow(listed[0], listed[1], listed[2]);
}

void MenuPanelMono::SetDefaultCoinShow() {
    HOOK(this);
    SetMenuShow(Tol::EnergyId, Tol::GoldId, Tol::CrystalID);
}

void MenuPanelMono::RefreshTopInfos() {
    HOOK(this);
    if (const auto ids = m_showIds) SetMenuShow((*ids)[0], (*ids)[1], (*ids)[2]);
}

void MenuPanelMono::SetMenuShowDetail(int id, SceneObject& background, SceneObject& icon, SceneObject& label) {
    HOOK(this, id, background, icon, label);
    auto* listener = background.Get<UIEventListener>();
    if (listener && listener->m_sysConfigId != 0 && id != Tol::CrystalID) UIEventListener::Remove(background);
    auto& row = Tol::inst().dataManager.TryGet<ItemData>(id);
    background.SetActive(bool(row));
    if (!row) return;

    const auto player = DataCenter::Instance();
    const int count = player->GetXCount(id, false), level = player->User ? player->User->Level : 1;
    const bool sold = id == Tol::EnergyId || (id == Tol::CrystalID && SellsCrystals());
    UINode(icon).freshSprite(row->icon);
    SetSprite(&background, sold ? "menu_btn_1" : "menu_9");
    label.GetTransform().SetLocalPosition({sold ? -10.0f : 15.0f, 1, 0});
    UINode(label).text(id == Tol::EnergyId ? Format("{0}/{1}", count, ledict.At(level)->maxSpirit)
                                           : std::to_string(count));
    if (id == Tol::CrystalID && sold)
        UIEventListener::Get(background, settings::RechargeSwitch, false).onClick = [this](SceneObject&) {
            OnClickRecharge();
        };
    else if (id == Tol::EnergyId)
        UIEventListener::Get(background, false).onClick = [](SceneObject&) { open("BuyEnergyPanel"); };
    else
        UIEventListener::Get(background, false).onClick = nullptr;
}

void MenuPanelMono::OnClickRecharge() {
    HOOK(this);
    if (m_currentGui && m_currentGui->Name() == Shop) return;
    GUIScreenManager::ShowScreen(Shop, [](Ref<GUIScreen> shop) { shop->DemandOpen("10"); }, nullptr, true);
}

// ---- its two layouts

bool MenuPanelMono::MenuBackActive() const {
    HOOK_RETURN(this);
    return Shown(n.menuControl) && Shown(n.other);
}

void MenuPanelMono::SetTitleQuit(const Value::List& args) {
    HOOK(this, args);
    Owner().SetActive(true);
    HomePanelState({false});
    n.lbl_panelTitle.text(args.at(0).To<int>());
    m_currentGui = args.at(1).To<GUIScreen*>();
    m_helpId = args.at(2).To<int>();
    auto& help = Tol::inst().dataManager.TryGet<GuideData>(m_helpId);
    const bool hasHelp = help && !(help->picture.empty() && help->textID.empty());
    n.btn_help.show(hasHelp);
    if (hasHelp) n.spr_help_tween.show(!IsCheckHelp(m_helpId));
    n.btn_home.show(args.at(3).To<bool>());
}

void MenuPanelMono::CloseTitle(const Value::List& args) {
    HOOK(this, args);
    if (args.at(0).To<GUIScreen*>() != m_currentGui.get()) return;
    n.other.hide();
    n.main.show();
    Tol::inst().dataCache->m_quitAct = {};
}

void MenuPanelMono::HomePanelState(const Value::List& args) {
    HOOK(this, args);
    const bool home = args.at(0).To<bool>();
    n.main.show(home);
    n.other.show(!home);
    if (home) SetDefaultCoinShow();
}

void MenuPanelMono::SetActiveManual(const Value::List& args) {
    HOOK(this, args);
    n.menuControl.show(args.at(0).To<bool>());
}

void MenuPanelMono::HeadNameRefresh() {
    HOOK(this);
    const auto player = DataCenter::Instance();
    if (!player->User) return;
    if (const auto head = player->HeadData()) n.spr_userHead.freshSprite(head->icon1);
    n.lbl_nickname.text(player->User->Name);
}

void MenuPanelMono::UpdateUserLv() {
    HOOK(this);
    const auto user = DataCenter::Instance()->User;
    if (!user) return;
    if (Ptr<ExpData> row; GetLvExpdata(user->Level, row))
        n.spr_expbar.fill(row->userExp > 0 ? float(user->Exp) / float(row->userExp) : 0);
    n.lbl_lv.text(std::to_string(user->Level));
}

// ---- buttons

void MenuPanelMono::OnClickQuit() {
    HOOK(this);
    if (!m_currentGui || m_currentGui->IsOpen()) Tol::inst().dataCache->m_quitAct();
}

void MenuPanelMono::Android_EscBack() {
    HOOK(this);
    OnClickQuit();
}

void MenuPanelMono::OnClickHome() {
    HOOK(this);
    auto& cache = *Tol::inst().dataCache;
    cache.m_battleBackGUI.clear();
    cache.ClearAllReturn();
    GUIScreenManager::ShowScreen("HomePanel", {}, nullptr, true);
}

void MenuPanelMono::OnClickHelp() {
    HOOK(this);
    if (m_helpId < 1) return;
    CheckForTutorial(m_helpId);
    n.spr_help_tween.hide();
}

// ---- notices

void MenuPanelMono::SysNotice(const Value::List& args) {
    HOOK(this, args);
    auto notice = RecordOf<Tolvan::W5::Common::ProtoMsg>(args.at(0));
    if (Owner().ActiveInHierarchy() && !DataTool::ToNoticeString(notice).empty())
        m_msgList.push_back(std::move(notice));
}

// Puts the bar at the upper edge of the display, which can be higher than a screen.
void MenuPanelMono::HangFromTheTop() {
    const engine::Canvas* canvas = Owner().GetInParents<engine::Canvas>();
    if (!canvas || !n.menuControl) return;
    const float height = canvas->PixelSize().y / canvas->Root().ScaleFactor();
    const Vector2 place{0, std::max(0.0f, (height - Owner().Rect()->Size().y) / 2)};
    if (!(n.menuControl.UIRect()->AnchoredPosition() == place)) n.menuControl.UIRect()->SetAnchoredPosition(place);
}

void MenuPanelMono::Update() {
    HOOK(this);
    Screen::Update();
    HangFromTheTop();
    if (engine::Time::Now() - lastTime <= 1) return;
    lastTime = engine::Time::Now();
    if (m_msgList.empty()) {
        if (m_playCount == 0 && Shown(n.spr_notice)) n.spr_notice.hide();
        return;
    }
    const bool inTheWay = m_noticeNode && m_noticeNode->Active() &&
                          m_noticeNode->GetTransform().LocalPosition().x + m_noticeNode->Rect()->Size().x > NoticeGap;
    if (m_playCount < 2 && !inTheWay) StartRoutineSafeExt(PlayNotice(), true);
}

const UINode* MenuPanelMono::FreeNoticeLabel() {
    for (auto* label : {&n.lbl_notice_1, &n.lbl_notice_2, &n.lbl_notice_3})
        if (*label && !Shown(*label)) return label;
    return nullptr;
}

Routine MenuPanelMono::PlayNotice() {
    HOOK_ROUTINE(this);
    const UINode* label = FreeNoticeLabel();
    if (!label) co_return;
    m_noticeNode = label->SceneObject();
    n.spr_notice.show();
    label->show().text(DataTool::ToNoticeString(m_msgList.front()));
    m_msgList.erase(m_msgList.begin());
    ++m_playCount;
    label->Transform()->SetLocalPosition({NoticeEdge, 0, 0});
    co_await EndOfFrame(); // by then the label is as wide as its text
    const float width = label->UIRect()->Size().x;
    co_await engine::Tween::LocalX(*label->Transform(), -NoticeEdge - width, (width + 2 * NoticeEdge) / NoticeSpeed)
        .Ease(engine::Ease::Linear);
    --m_playCount;
    label->hide();
}
