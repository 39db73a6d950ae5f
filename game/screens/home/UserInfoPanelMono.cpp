// The player's card: name, level and currencies, with a second page for the portrait and a board for a new name. The
// server decides what a change costs and whether it is allowed.
#include "engine/base/Sort.h"
#include "engine/ui/widgets/InputField.h"
#include "game/config/KnownIds.h"
#include "game/config/PlayerName.h"
#include "game/config/Settings.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/items/TipsSections.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/ItemNodes.h"
#include "game/ui/widgets/UIData.h"

WIDGET_MAP(UserinfopanelNode, "UserInfoPanel", userInfo, txChange, spr_tx, lbl_nickName, lbl_lv, lbl_userexpshow,
           spr_expbar, lbl_userId, spr_friendShow, CoinGrid, btn_changetx, btn_close, btn_rename, obj_namechangeboard,
           lbl_freetip, lbl_namecost, inp_nameinput, lbl_waitfortext, btn_hidenamechange, btn_confirmnewname,
           SettingHeadGrid, lbl_txTips, btn_txOK, mask, ScrollView, TxScrollView, txViewport, lbl_changename,
           obj_unlock);
WIDGET_MAP(SettingheaditemNode, "SettingHeadItem", btn_choose, spr_head, obj_useed, chooseShow);

namespace Rich = TolvanEngine::Extensions::RichTextExtension;
using Tolvan::W5::Common::ErrorCode;
using Tolvan::W5::Common::ItemGroup;
using Tolvan::W5::Net::Request;

namespace {
enum { LevelWord = 80250044, TakesAPlate = 80250008, Renamed = 80250087 };
enum { ANewName = 80968032, NotYours = 80270009 };

UserInfo& User() { return *DataCenter::Instance()->User; }

std::string Setting(int id) {
    auto& row = Tol::inst().GetExcelData<SysconfData>(id);
    return row ? row->value : "";
}

bool OwnsHead(int id) {
    auto& cache = DataCenter::Instance()->ItemCache;
    const auto heads = cache.find(ItemGroup::HeadIcon);
    return heads != cache.end() && heads->second.contains(id);
}

Ptr<HeadiconData> HeadOf(SceneObject& item) { return RecordOf<HeadiconData>(BaseMono::GetUIData(item).data); }

// Moves a mark from the portrait that has it to another one.
void MoveMark(Ref<SceneObject>& marked, SceneObject& to, UINode SettingheaditemNodeWidgets::* mark) {
    if (marked) (BaseNode::Of<SettingheaditemNode>(*marked).*mark).hide();
    marked = &to;
    (BaseNode::Of<SettingheaditemNode>(to).*mark).show();
}
} // namespace

class UserInfoPanelMono : public Screen<UserInfoPanelMono, UserinfopanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "UserInfoPanel", .layer = GUILayerType::Popup};

    Ref<SceneObject> m_currentHeadItem, m_usedHeadItem; // the chosen portrait, and the one in use
    std::string m_nickName;                             // as last sent

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {CoinitemNode::Asset};
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        ShowCoin();
    }

    void Start() override {
        HOOK(this);
        reply(OperationCode::SetNickName, [this](auto request) { NameChangeBack(request); });
        reply(OperationCode::SetHeadIcon, [this](auto request) { SetHeadBack(request); });
        on(NotifyConst::UI_UPDATEMANUEL, [this](auto&) { RefreshTopInfos(); });
        n.inp_nameinput.InputField()->SetRoom(WidestName, [] { FeedBackTips(ErrorCode::NicknameLength); });
        n.inp_nameinput.InputField()->spaces = false; // so that the player sees, before paying, that names have none
        ShowProfile();
        ShowHeadPanel();
        OnClickCloseTX();
        n.btn_changetx.click([this] { OnClickShowHead(); });
        n.btn_txOK.click([this] { ClickDoHead(); });
        n.btn_rename.click([this] { OnClickRename(); });
        n.btn_hidenamechange.click([this] { OnClickCloseRename(); });
        n.btn_confirmnewname.click([this] { ClickDoNameChange(); });
    }

    // ---- the first page

    void ShowProfile() {
        HOOK(this);
        const auto player = DataCenter::Instance();
        if (const auto head = player->HeadData()) n.spr_tx.freshSprite(head->icon1);
        n.lbl_nickName.text(User().Name);
        n.lbl_lv.text(LevelWord, User().Level);
        Ptr<ExpData> level;
        GetLvExpdata(User().Level, level);
        n.lbl_userexpshow.text(level ? Format("{0}/{1}", User().Exp, level->userExp) : "");
        n.spr_expbar.fill(level && level->userExp > 0 ? float(User().Exp) / float(level->userExp) : 0);
        n.lbl_userId.text(std::to_string(User().Id));
        TipsSections::ShowPortrait(n.spr_friendShow, player->GetMaxHeroIDAndStart().first);
    }

    void RefreshTopInfos() {
        HOOK(this);
        ShowCoin();
    }

    void ShowCoin() {
        HOOK(this);
        const auto ids = BaseData::SplitToInt32ListError(Setting(settings::Currencies), '|', 0);
        each<CoinitemNode>(n.CoinGrid, ids, [](auto& coin, int id) {
            const auto row = Tol::inst().GetBaseData(id);
            if (!row) return coin.Owner().SetActive(false);
            coin.spr_item_icon.freshSprite(row->icon);
            coin.lbl_item_name.text(row->NameByQualityWord());
            coin.lbl_item_count.text(std::to_string(DataCenter::Instance()->GetXCount(id, false)));
        });
    }

    // ---- portraits

    void OnClickShowHead() {
        HOOK(this, UIEventListener::Clicked());
        n.userInfo.hide();
        n.txChange.show();
        n.btn_close.click([this] { OnClickCloseTX(); });
    }

    void OnClickCloseTX() {
        HOOK(this, UIEventListener::Clicked());
        n.userInfo.show();
        n.txChange.hide();
        n.btn_close.click([this] { CloseThis(); });
    }

    void ShowHeadPanel() {
        HOOK(this);
        std::vector<Ptr<HeadiconData>> heads;
        if (auto table = Tol::inst().GetExcelDic<HeadiconData>())
            for (auto& [id, head] : *table)
                if (Tol::VersionOpen(head->versionOpen)) heads.push_back(head);
        engine::SortBy(heads, [](auto& head) { return head->id; });
        each<SettingheaditemNode>(n.SettingHeadGrid, heads,
                                  [this](auto& item, auto& head) { AddHeadEnd(item.Owner(), head); });
    }

    void AddHeadEnd(SceneObject& item, Ptr<HeadiconData> head) {
        HOOK(this, item, head);
        GetUIData(item).data = head;
        auto& widgets = BaseNode::Of<SettingheaditemNode>(item);
        widgets.spr_head.sprite(head->icon1);
        widgets.btn_choose.grey(!OwnsHead(head->id)).click([this, own = Ref<SceneObject>(&item)] {
            OnClickHead(*own);
        });
        if (head != DataCenter::Instance()->HeadData()) return;
        MoveMark(m_usedHeadItem, item, &SettingheaditemNode::obj_useed);
        OnClickHead(item);
    }

    void OnClickHead(SceneObject& item) {
        HOOK(this, item);
        MoveMark(m_currentHeadItem, item, &SettingheaditemNode::chooseShow);
        const auto head = HeadOf(item);
        n.lbl_txTips.text(OwnsHead(head->id) ? head->DescribeByWord() : Rich::Color(head->DescribeByWord(), "#bcbcbc"));
    }

    void ClickDoHead() {
        HOOK(this, UIEventListener::Clicked());
        if (!m_currentHeadItem) return;
        const int id = HeadOf(*m_currentHeadItem)->id;
        if (!OwnsHead(id)) return FeedBackTips(NotYours);
        if (id != User().HeadIcon) send::SetHeadIcon(id);
    }

    // The player may have selected another portrait since sending the request.
    void SetHeadBack(Ptr<Request> request) {
        HOOK(this, request);
        FeedBackTips(words::Changed);
        User().HeadIcon = request->Req->Int32_0;
        n.spr_tx.sprite(GetHeadIconName(User().HeadIcon));
        if (const auto grid = n.SettingHeadGrid.SceneObject())
            for (int i = 0; i < grid->ChildCount(); ++i)
                if (HeadOf(grid->Child(i))->id == User().HeadIcon)
                    MoveMark(m_usedHeadItem, grid->Child(i), &SettingheaditemNode::obj_useed);
        Notify(NotifyConst::UI_HEADNAMEREFRESH);
    }

    // ---- the name

    void OnClickRename() {
        HOOK(this, UIEventListener::Clicked());
        const bool free = User().Name.empty() || DataCenter::Instance()->GetXCount(items::NamePlate, false) > 0;
        const int price = engine::ToInt(Setting(settings::RenamePrice));
        n.lbl_freetip.show(free).text(TakesAPlate);
        n.lbl_namecost.show(!free).text(
            Rich::Color(std::to_string(price), User().Crystals() < price ? "#ff5039" : "#ffffff"));
        n.inp_nameinput.text("");
        n.lbl_changename.text(ANewName);
        n.lbl_waitfortext.text(words::WriteHere);
        n.obj_namechangeboard.show();
        n.inp_nameinput.InputField()->Edit();
    }

    void OnClickCloseRename() {
        HOOK(this, UIEventListener::Clicked());
        n.obj_namechangeboard.hide();
    }

    void ClickDoNameChange() {
        HOOK(this, UIEventListener::Clicked());
        m_nickName = engine::Replace(n.inp_nameinput.text(), " ", "");
        if (m_nickName.empty() || m_nickName == User().Name) return tips(words::NeedsNewName);
        send::SetNickName(m_nickName);
    }

    void NameChangeBack(Ptr<Request> request) {
        HOOK(this, request);
        n.obj_namechangeboard.hide();
        User().Name = request->Req->S_0.value_or("");
        n.lbl_nickName.text(User().Name);
        Notify(NotifyConst::UI_HEADNAMEREFRESH);
        tips(Renamed);
    }
};
SCREEN(UserInfoPanelMono, KEEPS(UserInfoPanelMono, m_currentHeadItem, m_usedHeadItem, m_nickName));
