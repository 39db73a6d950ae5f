// The letterbox, and the letters that were claimed. Their texts come from the web API and are kept while the game runs;
// letters can be claimed even without them.
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/CellList.h"
#include "game/ui/kit/LeftBtnGroupMono.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Common::ProtoMail;
using Tolvan::W5::Common::ProtoMailOld;
using Tolvan::W5::Net::Request;

WIDGET_MAP(MailpanelNode, "MailPanel", leftBtnGroup_Parent, obj_getMail, btn_getallmail, lbl_desc, lbl_mailcount,
           spr_empty, MailScrollView, obj_mailgrid, RecordScrollView, obj_recordgrid, ScrollbarVertical_1,
           SlidingArea_1, spr_Handle_1, ScrollbarVertical_1_1, SlidingArea_1_1, spr_Handle_1_1, goon);
WIDGET_MAP(MailitemNode, "MailItem", equipItemParent, lbl_mailtime, btn_getmail, lbl_recordTime, lbl_maildesc);

namespace {
enum { Letters = 80000032, Letterbox = 80240000, RecordsTab = 80240012 };
enum { AboutLetters = 80240002, AboutRecords = 80240008 };
constexpr size_t DateLength = 10;

template <class Key, class Mail> std::vector<Ptr<Mail>> NewestFirst(const OrderedMap<Key, Ptr<Mail>>& mails) {
    std::vector<Ptr<Mail>> list;
    for (auto& [id, mail] : mails) list.push_back(mail);
    std::ranges::stable_sort(list, std::greater(), [](auto& mail) { return std::tie(mail->CreateAt, mail->ItemId); });
    return list;
}

OrderedMap<int, std::string>& Texts() { return Tol::inst().dataCache->mailDescDic; }
} // namespace

class MailMono : public Screen<MailMono, MailpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "MailPanel", .title = Letterbox, .background = "uibg_task"};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {"LeftBtnGroup", "MailItem"};
    }

    void RegisterCallBack() override {
        HOOK(this);
        RegisterHttpRequestCallBack(ServerConst::MAIL_DESC, [this](auto request) { MailBack(request); });
        reply(OperationCode::MailGetReward, [this](auto request) { GetRewardBack(request); });
        reply(OperationCode::GetMailOlds, [this](auto request) { GetMailOlds(request); });
        const auto fill = CellList::Fill::Of<&MailMono::Scroll_cell_content>(this);
        mails_.Bind(*this, n.MailScrollView, "MailItem", fill);
        records_.Bind(*this, n.RecordScrollView, "MailItem", fill);
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        m_leftBtnGroup =
            &LeftBtnGroupMono::Of(*AddChildSync("LeftBtnGroup", n.leftBtnGroup_Parent.SceneObject().get()));
        m_leftBtnGroup->AddEvent({this, [this](auto) { OnClickLeftBtnMail(); }}, Letters, true);
        m_leftBtnGroup->AddEvent({this, [this](auto) { OnClickLeftBtnRecord(); }}, RecordsTab, false);
        OnClickLeftBtnMail();
    }

    void OnClickClose() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("HomePanel", {}, this);
    }

    // ---- letters

    void OnClickLeftBtnMail() {
        HOOK(this);
        records_.Show({});
        ShowTab(0, AboutLetters);
        RefreshMail();
    }

    void RefreshMail() {
        HOOK(this);
        InitMailData();
        ConfigMailWidget();
        RefreshMailBtn();
    }

    void InitMailData() {
        HOOK(this);
        maillist = NewestFirst(DataCenter::Instance()->Mails);
        CountAndAskForTexts(maillist);
    }

    void ConfigMailWidget() {
        HOOK(this);
        n.spr_empty.show(maillist.empty());
        mails_.Show({maillist.begin(), maillist.end()});
    }

    void RefreshMailBtn() {
        HOOK(this);
        BtnState(*n.btn_getallmail.SceneObject(), !maillist.empty());
        n.btn_getallmail.click(maillist.empty() ? Action<>() : Action<>([] { send::MailGetReward(""); }));
    }

    void GetRewardBack(Ptr<Request> request) {
        HOOK(this, request);
        Tol::inst().ShowReward(request);
        if (currentTag == 0) RefreshMail();
    }

    // ---- those that were claimed

    void OnClickLeftBtnRecord() {
        HOOK(this);
        ShowTab(1, AboutRecords);
        send::GetMailOlds();
    }

    void GetMailOlds(Ptr<Request> request) {
        HOOK(this, request);
        if (currentTag != 1) return;
        const auto records = NewestFirst(request->Res->Olds);
        CountAndAskForTexts(records);
        RefreshRecordGrid(records);
    }

    void RefreshRecordGrid(std::vector<Ptr<ProtoMailOld>> records) {
        HOOK(this, records);
        n.spr_empty.show(records.empty());
        records_.Show({records.begin(), records.end()});
    }

    // ---- cells and their texts

    void Scroll_cell_content(SceneObject& cell, const Value& entry) {
        HOOK(this, cell, entry);
        if (auto mail = RecordOf<ProtoMail>(entry)) LayMailItem(cell, mail);
        if (auto record = RecordOf<ProtoMailOld>(entry)) InitOldMailItem(cell, record);
    }

    void LayMailItem(SceneObject& cell, Ptr<ProtoMail> mail) {
        HOOK(this, cell, mail);
        auto& item = ShowLetter(cell, *mail, true);
        item.lbl_mailtime.text(mail->CreateAt.value_or("").substr(0, DateLength));
        item.btn_getmail.click([id = mail->Id.value_or("")] { send::MailGetReward(id); });
    }

    void InitOldMailItem(SceneObject& cell, Ptr<ProtoMailOld> record) {
        HOOK(this, cell, record);
        ShowLetter(cell, *record, false)
            .lbl_recordTime.text("{0} {1}", record->CreateAt.Text("yyyy-MM-dd"), Tol::inst().Word(words::Received));
    }

    void MailBack(Ptr<HttpRequest> request) {
        HOOK(this, request);
        Response_GetMailDesc answer;
        if (!request || request->isError() || !engine::FromJson(request->text(), answer) || answer.Status != 0) return;
        for (size_t i = 0; i < std::min(answer.KList.size(), answer.VList.size()); ++i)
            Texts()[answer.KList[i]] = answer.VList[i];
        for (auto& [item, text] : std::exchange(m_descDic, {}))
            if (item && Texts().contains(text)) item->lbl_maildesc.text(Texts()[text]);
    }

    std::vector<Ptr<ProtoMail>> maillist;
    std::vector<std::pair<Ref<MailitemNode>, int>> m_descDic; // cells that wait for a text, and for which one
    int currentTag = 0;
    Ref<LeftBtnGroupMono> m_leftBtnGroup;

private:
    void ShowTab(int tag, int about) {
        currentTag = tag;
        n.obj_getMail.show(tag == 0);
        n.MailScrollView.show(tag == 0);
        n.RecordScrollView.show(tag == 1);
        n.lbl_desc.text(about);
    }

    template <class Mail> void CountAndAskForTexts(const std::vector<Ptr<Mail>>& list) {
        n.lbl_mailcount.text("{0}/200", list.size());
        m_descDic.clear();
        OrderedSet<int> lacking;
        for (auto& mail : list)
            if (!Texts().contains(mail->TemplateId)) lacking.insert(mail->TemplateId);
        std::vector<std::string> ids;
        for (int id : lacking) ids.push_back(std::to_string(id));
        if (!ids.empty()) ProtocolGame_HttpRequest::POST_GetMailDescAll("[" + engine::Join(ids, ",") + "]");
    }

    template <class Mail> MailitemNode& ShowLetter(SceneObject& cell, const Mail& mail, bool waits) {
        auto& item = BaseNode::Of<MailitemNode>(cell);
        cell.SetActive(true);
        item.lbl_mailtime.show(waits);
        item.btn_getmail.show(waits);
        item.lbl_recordTime.show(!waits);
        EquipItemShow(item.equipItemParent.SceneObject().get(), mail.ItemId, mail.Count, true);
        const bool known = Texts().contains(mail.TemplateId);
        item.lbl_maildesc.text(known ? Texts()[mail.TemplateId] : "");
        std::erase_if(m_descDic, [&](auto& entry) { return entry.first.get() == &item; }); // it showed another letter
        if (!known) m_descDic.emplace_back(&item, mail.TemplateId);
        return item;
    }

    CellList mails_, records_;
};
SCREEN(MailMono, KEEPS(MailMono, maillist, m_descDic, currentTag, m_leftBtnGroup));
