// Friends, recommended players, pending requests, and the search for a player by number.
#include "engine/base/Sort.h"
#include "engine/text/RichText.h"
#include "game/config/Settings.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/campaign/GoToBattleMono.h"
#include "game/ui/kit/LeftBtnGroupMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

using Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::FriendState;
using Tolvan::W5::Common::ProtoFriend;
using Tolvan::W5::Net::Request;

WIDGET_MAP(FriendpanelNode, "friendPanel", leftBtnGroup_Parent, spr_empty, main, ScrollView, mainGrid, btn_delete,
           btn_union, btn_testVS, btn_detail, other, ScrollView_1, otherGrid, lbl_currentNum, friendfind,
           inp_otherIdinput, lbl_nwtext, lbl_findId, btn_findId, myinfo, self, head_tx, spr_tx, lbl_userId, findResult,
           head_tx_find, spr_txicon_find, lbl_lv_find, lbl_name_find, lbl_loginTime_find, btn_recommend__find,
           ScrollbarVertical, SlidingArea, Handle, ScrollbarVertical_1, SlidingArea_1, Handle_1, spr_midLine,
           spr_exam_rank, spr_exam_rank_find, goon, lbl_lv);
WIDGET_MAP(FrienditemNode, "friendItem", spr_choose, spr_friendShow, starGrid, lbl_name, lbl_loginTime, head_tx,
           spr_txicon, lbl_lv, recommendBtn, btn_recommend, applyBtn, btn_agree, btn_refuse, spr_exam_rank, spr_star_1,
           spr_star_2, spr_star_3, spr_star_4, spr_star_5, spr_star_6);

ENUMERATION(FRITYPE, int, NONE = 0, FRIEND = 1, FIND = 2, APPLY = 3, RECOMMEND = 4);

namespace {
enum { Title = 80380000, FriendsTab = 80380001, MeetTab = 80380002, RequestsTab = 80380003, FindTab = 80380004 };
enum { MinutesAgo = 80380006, HoursAgo = 80380007, DaysAgo = 80380008, LongAgo = 80380062 };
enum { NumberOfAPlayer = 80380013, TakeOffTheList = 80380030 };
enum { ThatIsYou = 80380044 };
enum { SoManyFriends = 80380050, SoManyRequests = 80380067 };
constexpr int NoOutfit = 49000000;

void ShowLastLogin(const UINode& label, const ProtoFriend& card) {
    using engine::DateTime;
    const int64_t span = DataCenter::Instance()->LocalServerTime.ticks - card.LastLoginTime().ticks;
    const int days = int(span / DateTime::TicksPerDay), hours = int(span / DateTime::TicksPerHour % 24);
    if (days > 7)
        label.text(LongAgo);
    else if (days >= 1)
        label.text(DaysAgo, days);
    else if (hours >= 1)
        label.text(HoursAgo, hours);
    else
        label.text(MinutesAgo, std::max(1, std::abs(int(span / DateTime::TicksPerMinute % 60))));
}

void ShowCard(const ProtoFriend& card, const UINode& name, const UINode& head, const UINode& level,
              const UINode& login) {
    name.text(engine::WithoutMarkup(card.Name.value_or("")));
    head.freshSprite(BaseMono::GetHeadIconName(card.HeadIcon));
    level.text(std::to_string(card.Level));
    ShowLastLogin(login, card);
}

void LatestFirst(std::vector<Ptr<ProtoFriend>>& cards) {
    engine::SortBy(cards, [](auto& card) { return -card->LoginAt; });
}
} // namespace

class FriendPanel : public Screen<FriendPanel, FriendpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "friendPanel", .title = Title, .background = "uibg_task"};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {"LeftBtnGroup", "TaskNewItem", "friendItem"};
    }

    void RegisterCallBack() override {
        HOOK(this);
        reply(OperationCode::FriendFind, [this](auto request) { FriendFindBack(request); });
        for (auto code : {OperationCode::FriendRequest, OperationCode::FriendRecommend})
            reply(code, [this](auto request) { FriendRecommendBack(request); });
        for (auto code : {OperationCode::FriendReject, OperationCode::FriendAgree, OperationCode::FriendDelete})
            reply(code, [this](auto request) { FriendOperationBack(request); });
        on(NotifyConst::REFRESH_FRIENDS, [this](auto&) { ShowNews(); });
        n.btn_delete.click([this] { OnClickDelete(); });
        n.btn_testVS.click(settings::DuelSwitch, [this] { OnClickDuel(); });
        n.btn_detail.click(settings::FriendDetailSwitch, nullptr);
        n.btn_union.click(settings::UnionSwitch, nullptr);
        Owner().GetOrAdd<GoToBattleMono>();
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        m_leftBtnGroup =
            &LeftBtnGroupMono::Of(*AddChildSync("LeftBtnGroup", n.leftBtnGroup_Parent.SceneObject().get()));
        auto add = [this](FRITYPE tab, int word) {
            m_leftBtnGroup->AddEvent({this, [this, tab](auto) { OnClickTab(tab); }}, word, tab == FRITYPE::FRIEND);
        };
        add(FRITYPE::FRIEND, FriendsTab);
        add(FRITYPE::RECOMMEND, MeetTab);
        add(FRITYPE::APPLY, RequestsTab);
        add(FRITYPE::FIND, FindTab);
        OnClickTab(FRITYPE::FRIEND);
    }

    void OnOpening() override {
        HOOK(this);
        Screen::OnOpening();
        Notify(NotifyConst::LOADING_HIDE); // the loading picture is still there after a duel
    }

    void OnClickClose() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("HomePanel", {}, this);
        Screen::OnClickClose();
    }

    // ---- tabs

    void OnClickTab(FRITYPE tab) {
        HOOK(this, tab);
        if (std::exchange(m_currentType, tab) == tab) return;
        if (tab == FRITYPE::FIND) return ShowFind();
        if (tab != FRITYPE::RECOMMEND) return ShowFriend();
        friendList.clear();
        send::FriendRecommend(DataCenter::UserId());
    }

    void ActiveManager() {
        HOOK(this);
        n.spr_empty.hide();
        m_currentFriendID = 0;
        n.main.show(On(FRITYPE::FRIEND));
        n.other.show(On(FRITYPE::APPLY) || On(FRITYPE::RECOMMEND));
        n.friendfind.show(On(FRITYPE::FIND));
        n.lbl_currentNum.show(On(FRITYPE::FRIEND) || On(FRITYPE::APPLY));
    }

    // ---- the lists

    void ShowFriend() {
        HOOK(this);
        ActiveManager();
        const bool friends = On(FRITYPE::FRIEND);
        if (friends || On(FRITYPE::APPLY)) {
            friendList.clear();
            for (auto& [id, card] : DataCenter::Instance()->friendDic)
                if (card->State == (friends ? FriendState::Friend : FriendState::Confirm)) friendList.push_back(card);
            LatestFirst(friendList);
            n.lbl_currentNum.text(friends ? SoManyFriends : SoManyRequests, int(friendList.size()));
        }
        const UINode& grid = friends ? n.mainGrid : n.otherGrid;
        grid.UIRect()->SetAnchoredPosition({0, 0});
        n.spr_empty.show(friendList.empty());
        each<FrienditemNode>(grid, friendList, [this](auto& item, auto& card) { InitFriendItem(item.Owner(), card); });
    }

    // Other players send requests, accept, leave and change while the list is open.
    void ShowNews() {
        HOOK(this);
        if (!On(FRITYPE::FRIEND) && !On(FRITYPE::APPLY)) return;
        const int64_t chosen = m_currentFriendID;
        const auto grid = (On(FRITYPE::FRIEND) ? n.mainGrid : n.otherGrid).UIRect();
        const Vector2 place = grid->AnchoredPosition();
        ShowFriend();
        grid->SetAnchoredPosition(place);
        if (std::ranges::count(friendList, chosen, [](auto& card) { return card->Id; })) OnClickChoose(chosen);
    }

    void InitFriendItem(SceneObject& object, Ptr<ProtoFriend> card) {
        HOOK(this, object, card);
        auto& item = BaseNode::Of<FrienditemNode>(object);
        const int64_t id = card->Id;
        const bool isFriend = On(FRITYPE::FRIEND);
        object.SetName("friendItem");
        // A press that began while the row showed somebody else ends without a click.
        const auto before = RecordOf<ProtoFriend>(std::exchange(GetUIData(object).data, card));
        if (before && before->Id != id) {
            object.SetActive(false);
            object.SetActive(true);
        }
        item.recommendBtn.show(On(FRITYPE::FIND) || On(FRITYPE::RECOMMEND));
        item.applyBtn.show(On(FRITYPE::APPLY));
        item.btn_recommend.click([this, id] { RecommendFriend(id); });
        item.btn_agree.click([id] { send::FriendAgree(id); });
        item.btn_refuse.click([id] { send::FriendReject(id); });
        item.spr_friendShow.show(isFriend);
        item.starGrid.show(isFriend);
        item.spr_choose.show(isFriend && id == m_currentFriendID);
        ShowCard(*card, item.lbl_name, item.spr_txicon, item.lbl_lv, item.lbl_loginTime);
        auto& onClick = UIEventListener::Get(object, false).onClick;
        onClick.Clear();
        if (!isFriend) return;
        onClick = [this, id](SceneObject&) { OnClickChoose(id); };
        auto& tables = Tol::inst().dataManager;
        auto& outfit =
            tables.TryGet<FashionData>(tables.TryGet<FashionData>(card->HeroFashion) ? card->HeroFashion : NoOutfit);
        if (outfit) item.spr_friendShow.freshSprite(outfit->friendShow);
        item.ShowStar(card->HeroStar);
    }

    void OnClickChoose(int64_t id) {
        HOOK(this, UIEventListener::Clicked(), id);
        m_currentFriendID = id;
        for (auto* item : n.mainGrid.SceneObject()->GetAllInChildren<FrienditemNode>())
            item->spr_choose.show(RecordOf<ProtoFriend>(GetUIData(item->Owner()).data)->Id == id);
    }

    void OnClickDelete() {
        HOOK(this);
        if (m_currentFriendID == 0) return tips(words::ChooseFirst);
        ask(TakeOffTheList, [id = m_currentFriendID] { send::FriendDelete(id); });
    }

    void OnClickDuel() {
        HOOK(this);
        if (m_currentFriendID == 0) return tips(words::ChooseFirst);
        Owner().Send("VSFriend", m_currentFriendID);
    }

    void FriendOperationBack(Ptr<Request> request) {
        HOOK(this, request);
        if (!On(FRITYPE::FIND)) ShowFriend();
    }

    // ---- finding and asking

    void ShowFind() {
        HOOK(this);
        ActiveManager();
        n.findResult.hide();
        n.inp_otherIdinput.show();
        n.lbl_nwtext.text(NumberOfAPlayer);
        n.lbl_findId.text(NumberOfAPlayer);
        n.self.show();
        n.spr_tx.sprite(GetHeadIconName(DataCenter::Instance()->User->HeadIcon));
        n.lbl_userId.text(std::to_string(DataCenter::UserId()));
        n.btn_findId.click([this] { OnClickFind(); });
    }

    void OnClickFind() {
        HOOK(this);
        n.findResult.hide(); // so that a search that finds nobody doesn't keep the last result
        n.self.show();
        const std::string typed = engine::Replace(n.inp_otherIdinput.text(), " ", "");
        if (Tol::inst().Word(NumberOfAPlayer).find(typed) != std::string::npos) return tips(ErrorCode::NoPlayer);
        if (typed == std::to_string(DataCenter::UserId())) return FeedBackTips(ThatIsYou);
        send::FriendFind(typed);
    }

    void FriendFindBack(Ptr<Request> request) {
        HOOK(this, request);
        if (request->Res->Friends.empty()) return tips(ErrorCode::NoPlayer);
        const ProtoFriend& card = *request->Res->Friends.begin()->second;
        n.self.hide();
        n.findResult.show();
        ShowCard(card, n.lbl_name_find, n.spr_txicon_find, n.lbl_lv_find, n.lbl_loginTime_find);
        n.btn_recommend__find.click([this, id = card.Id] { RecommendFriend(id); });
    }

    void RecommendFriend(int64_t id) {
        HOOK(this, id);
        auto& known = DataCenter::Instance()->friendDic;
        if (id == DataCenter::UserId()) return FeedBackTips(ThatIsYou);
        if (known.contains(id) && known.at(id)->State == FriendState::Friend)
            return FeedBackTips(ErrorCode::IsAlreadyAFriend);
        send::FriendRequest(id);
    }

    // Players who have been asked leave the list, even those who agreed at once.
    void FriendRecommendBack(Ptr<Request> request) {
        HOOK(this, request);
        for (auto& entry : request->Res->Friends) {
            std::erase_if(friendList, [&](auto& listed) { return listed->Id == entry.first; });
            if (entry.second->State == FriendState::Temp) friendList.push_back(entry.second);
        }
        LatestFirst(friendList);
        if (request->Req->OpCode == OperationCode::FriendRequest) FeedBackTips(words::RequestSent);
        if (On(FRITYPE::RECOMMEND)) ShowFriend();
    }

    FRITYPE m_currentType = FRITYPE::NONE;
    std::vector<Ptr<ProtoFriend>> friendList;
    int64_t m_currentFriendID = 0; // selected on the first tab; 0 is nobody
    Ref<LeftBtnGroupMono> m_leftBtnGroup;

private:
    bool On(FRITYPE tab) const { return m_currentType == tab; }
};
SCREEN(FriendPanel, KEEPS(FriendPanel, m_currentType, friendList, m_currentFriendID, m_leftBtnGroup));
