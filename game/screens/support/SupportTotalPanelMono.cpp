// The calls of the player's allies, the oldest first.
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/support/SupportCalls.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(SupporttotalpanelNode, "SupportTotalPanel", btn_close, SupportTotalItemGrid, mask, panel, ScrollView,
           ScrollbarVertical, SlidingArea, Handle, spr_empty);
WIDGET_MAP(SupporttotalitemNode, "SupportTotalItem", spr_txicon, lbl_nickName, lbl_lv, lbl_misName, lbl_desc,
           obj_rewardTips, btn_friend, spr_sociality, btn_action, head_tx, spr_exam_rank);

static constexpr int CalledAt = 80380212;

class SupportTotalPanelMono : public Screen<SupportTotalPanelMono, SupporttotalpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "SupportTotalPanel", .layer = GUILayerType::Popup};

    void Start() override {
        HOOK(this);
        reply(OperationCode::FriendRequest, [](auto) { FeedBackTips(words::RequestSent); });
        n.btn_close.click([this] { CloseThis(); });
        if (auto& board = DataCenter::Instance()->FC) m_list = board->AllyList;
        std::erase_if(m_list, [](auto& call) { return !call || !support::MissionOf(*call); });
        std::ranges::stable_sort(m_list, {}, [](auto& call) { return call->Time; });
        n.spr_empty.show(m_list.empty());
        each<SupporttotalitemNode>(n.SupportTotalItemGrid, m_list, [](auto& row, auto& call) { ShowRow(row, call); });
    }

    std::vector<Ptr<support::Call>> m_list;

private:
    static void ShowRow(SupporttotalitemNode& row, const Ptr<support::Call>& call) {
        const bool ofFriend = support::IsOfFriend(*call), cleared = support::IsCleared(*call);
        if (const std::string head = GetHeadIconName(call->HeadIcon); !head.empty()) row.spr_txicon.freshSprite(head);
        row.lbl_nickName.text(support::OwnerName(*call));
        row.lbl_lv.text(std::to_string(call->Level));
        row.lbl_misName.text(support::MissionOf(*call)->NameByQualityWord());
        row.lbl_desc.text(CalledAt, call->Time.Text("HH:mm"));
        row.obj_rewardTips.show(ofFriend);
        row.spr_sociality.freshSprite(ofFriend ? "supportbase_12" : "supportbase_11");
        row.btn_friend.grey(ofFriend);
        if (!ofFriend) row.btn_friend.click([call] { send::FriendRequest(call->FriendId); });
        row.btn_action.grey(cleared);
        if (!cleared) row.btn_action.click([call] { support::Answer(*call); });
    }
};
SCREEN(SupportTotalPanelMono, KEEPS(SupportTotalPanelMono, m_list));
