// The exam's standings: the players with the same belt, with who will rise or fall and what each rank earns, and the
// player's friends. A row opens that player's record.
#include "engine/text/RichText.h"
#include "engine/ui/widgets/RecyclingList.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/data/DataCenter.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/utils/TemplatePools.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/exam/Belts.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/CellList.h"
#include "game/ui/kit/LeftBtnGroupMono.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <cmath>

using Tolvan::W5::Common::ProtoRank;
using Tolvan::W5::Net::Request;

WIDGET_MAP(RankcvcpanelNode, "RankCVCPanel", rankScroll, ContentGrid, leftBtnGroup_Parent, allTitle, groupTitle,
           CurrentRankGroup, spr_currentRank, lbl_currentRank, goon);
WIDGET_MAP(RankgroupitemNode, "RankGroupItem", spr_bg_ray, spr_rankIcon, lbl_rankNum, nextUp, nextDown, spr_head_tx,
           lbl_userName, lbl_userLv, lbl_userWinNum, lbl_userScore, equipItemGrid, obj_self);
WIDGET_MAP(RankcvcitemNode, "RankCvcItem", spr_bg_ray, spr_rankIcon, lbl_rankNum, spr_head_tx, lbl_userName, lbl_userLv,
           lbl_userWinNum, lbl_userScore, lbl_rankName, spr_ranking, obj_self);

namespace {
enum { Title = 80420000, MyGroup = 80420001, Friends = 80420003 };
constexpr int Medals = 3;
using Ranks = std::vector<ProtoRank>;

bool IsOwn(const ProtoRank& rank) { return rank.PlayerId == DataCenter::UserId(); }
const char* Stripe(const ProtoRank& rank) { return rank.Rank % 2 ? "rank_item_1" : "rank_item_2"; }

Ranks InOrder(const Ptr<Request>& request) {
    Ranks ranks;
    if (request && request->Res)
        for (auto& [id, rank] : request->Res->Ranks)
            if (rank) ranks.push_back(*rank);
    std::ranges::stable_sort(ranks, {}, &ProtoRank::Rank);
    return ranks;
}

// What both kinds of rows show.
void ShowPlayer(auto& row, const ProtoRank& rank) {
    const bool medal = rank.Rank >= 1 && rank.Rank <= Medals;
    row.spr_rankIcon.show(medal);
    if (medal) row.spr_rankIcon.freshSprite(Format("rank_spr_icon_{0}", rank.Rank));
    row.lbl_rankNum.show(!medal).text("{0}", rank.Rank);
    row.spr_head_tx.freshSprite(BaseMono::GetHeadIconName(rank.HeadIcon));
    row.lbl_userName.text(engine::WithoutMarkup(TolvanExtensions::FinalName(rank)));
    row.lbl_userLv.text("{0}", rank.Level);
    row.lbl_userWinNum.text("{0}", rank.WinningStreak);
    row.lbl_userScore.text("{0}", rank.Score);
}

void ShowGoods(SceneObject& grid, const std::string& pairs) {
    OrderedMap<int, int> goods;
    for (auto& pair : engine::Split(pairs, "|")) {
        const auto parts = engine::Split(pair, "*");
        int id = 0, count = 0;
        if (parts.size() == 2 && engine::TryParse(parts[0], id) && engine::TryParse(parts[1], count)) goods[id] = count;
    }
    int place = 0;
    for (auto& [id, count] : goods) BaseMono::EquipItemShow(&grid, id, count, true, false, {}, false, place++);
    for (; place < grid.ChildCount(); ++place) grid.Child(place).SetActive(false);
}
} // namespace

ENUMERATION(RankType, int, none, myGroup, total, friend_);

class RankCVCPanelMono : public Screen<RankCVCPanelMono, RankcvcpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "RankCVCPanel", .title = Title, .background = "uibg_elitechapter"};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {RankgroupitemNode::Asset, RankcvcitemNode::Asset, "LeftBtnGroup"};
    }

    void RegisterCallBack() override {
        HOOK(this);
        reply(OperationCode::GetExamFriendRank, [this](auto request) { GetFriendRankBack(request); });
        reply(OperationCode::GetExamTotalRank, [this](auto request) { GetTotalRankBack(request); });
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        m_list.Bind(*this, n.rankScroll, RankgroupitemNode::Asset,
                    [this](SceneObject& cell, const Value& place) { ScrollCellContent(cell, place.To<int>()); });
        m_leftBtnGroup =
            &LeftBtnGroupMono::Of(*AddChildSync("LeftBtnGroup", n.leftBtnGroup_Parent.SceneObject().get()));
        const auto first = m_leftBtnGroup->AddEvent({this, [this](auto) { OnClickMyGroup(); }}, MyGroup, true);
        m_leftBtnGroup->AddEvent({this, [this](auto) { OnClickFriend(); }}, Friends, false);
        m_leftBtnGroup->OnClickBtn(first->Owner());
    }

    void OnClickClose() override {
        HOOK(this);
        Screen::OnClickClose();
        Session().m_examReq = Session().m_myExamReq;
        GUIScreenManager::ShowScreen("ExamPanel", {}, this);
    }

    void OnDestroyBefore() override {
        HOOK(this);
        if (isQuiting()) return;
        m_list.Show({});
        for (auto& asset : PreloadAssets()) SG::PoolTools::Instance().Remove(asset);
    }

    // ---- the tabs

    void OnClickMyGroup() {
        HOOK(this);
        if (!m_groupRanks) {
            m_groupRanks = InOrder(Session().m_myGroupRankReq);
            // The number of players is the last rank or the length of the list: a server may leave out players of a
            // large belt, though never the last one, or give the same rank to equal players.
            if (!m_groupRanks->empty())
                ReadBelt(m_groupRanks->front().Belt, std::max(int(m_groupRanks->size()), m_groupRanks->back().Rank));
        }
        ShowBtnState(RankType::myGroup);
    }

    void ReadBelt(int belt, int players) {
        HOOK(this, belt, players);
        if (const auto rows = Tol::inst().GetExcelDic<ExaminationrewardData>())
            for (auto& [id, row] : *rows)
                if (row->group == belt) m_groupReward.push_back(row);
        std::ranges::stable_sort(m_groupReward, {}, [](auto& row) { return row->rewardRange; });
        if (const auto rows = Tol::inst().GetExcelDic<ExaminationData>())
            for (auto& [id, row] : *rows)
                if (row->group == belt && !m_examinationData) m_examinationData = row;
        if (!m_examinationData) return;
        upIndex = int(std::ceil(m_examinationData->promotionPro * float(players)));
        const float falling = m_examinationData->downgradePro;
        downIndex = falling == 0 ? 0 : players - int(std::floor(falling * float(players)));
    }

    void OnClickFriend() {
        HOOK(this);
        if (m_friendRanks) return ShowBtnState(RankType::friend_);
        send::GetExamFriendRank();
    }

    void GetFriendRankBack(Ptr<Request> request) {
        HOOK(this, request);
        m_friendRanks = InOrder(request);
        for (int place = 0; auto& rank : *m_friendRanks) rank.Rank = ++place;
        ShowBtnState(RankType::friend_);
    }

    // No tab leads here.
    void OnClickTotal() {
        HOOK(this);
        if (m_totalRanks) return ShowBtnState(RankType::total);
        send::GetExamTotalRank();
    }

    void GetTotalRankBack(Ptr<Request> request) {
        HOOK(this, request);
        m_totalRanks = InOrder(request);
        ShowBtnState(RankType::total);
    }

    void ShowBtnState(RankType type) {
        HOOK(this, type);
        if (std::exchange(m_currentType, type) == type) return;
        const bool group = type == RankType::myGroup;
        n.allTitle.show(type == RankType::friend_);
        n.groupTitle.show(group);
        n.CurrentRankGroup.show(group && !Shown().empty());
        if (group && !Shown().empty()) belts::Show(Shown().front().Belt, n.lbl_currentRank, n.spr_currentRank);

        m_list.Show({});
        if (auto* list = n.rankScroll.SceneObject()->Get<engine::RecyclingList>())
            list->cellName = group ? RankgroupitemNode::Asset : RankcvcitemNode::Asset;
        Value::List places;
        for (int place = 0; place < int(Shown().size()); ++place) places.emplace_back(place);
        m_list.Show(std::move(places));
    }

    // ---- the rows

    void ScrollCellContent(SceneObject& cell, int place) {
        HOOK(this, cell, place);
        const ProtoRank& rank = Shown().at(size_t(place));
        if (m_currentType == RankType::myGroup)
            ShowGroupRow(BaseNode::Of<RankgroupitemNode>(cell), rank);
        else
            ShowFriendRow(BaseNode::Of<RankcvcitemNode>(cell), rank);
        reveal::Tap(UINode(cell), {this, [this, id = rank.PlayerId] { OnClickItem(id); }});
    }

    void OnClickItem(int64_t playerId) {
        HOOK(this, playerId);
        if (playerId < 1 || playerId == DataCenter::UserId()) return;
        Session().m_examPanelBackGUI = Info.asset;
        Session().m_queryRankID = playerId;
        GUIScreenManager::ShowScreen("ExamPanel", {}, this);
    }

    RankType m_currentType = RankType::none;
    std::optional<Ranks> m_groupRanks, m_friendRanks, m_totalRanks; // empty until first shown
    std::vector<Ptr<ExaminationrewardData>> m_groupReward;
    Ptr<ExaminationData> m_examinationData;
    int upIndex = 0, downIndex = 0; // the last rank that rises, and the last that doesn't fall
    Ref<LeftBtnGroupMono> m_leftBtnGroup;

private:
    const Ranks& Shown() const {
        using enum RankType;
        return (m_currentType == myGroup ? m_groupRanks
                : m_currentType == total ? m_totalRanks
                                         : m_friendRanks)
            .value();
    }

    void ShowGroupRow(RankgroupitemNode& row, const ProtoRank& rank) const {
        ShowPlayer(row, rank);
        row.spr_bg_ray.sprite(IsOwn(rank) ? "rank_item_self" : Stripe(rank));
        const bool rises = upIndex >= 1 && rank.Rank <= upIndex;
        row.nextUp.show(rises);
        row.nextDown.show(!rises && downIndex >= 1 && rank.Rank > downIndex);
        std::string reward;
        for (auto& band : m_groupReward)
            if (band->rewardRange <= rank.Rank) reward = band->reward;
        ShowGoods(*row.equipItemGrid.SceneObject(), reward);
    }

    static void ShowFriendRow(RankcvcitemNode& row, const ProtoRank& rank) {
        ShowPlayer(row, rank);
        row.spr_bg_ray.sprite(Stripe(rank));
        belts::Show(rank.Belt, row.lbl_rankName, row.spr_ranking);
        row.obj_self.show(IsOwn(rank));
    }

    CellList m_list;
};
SCREEN(RankCVCPanelMono, KEEPS(RankCVCPanelMono, m_currentType, m_groupRanks, m_friendRanks, m_totalRanks,
                               m_groupReward, m_examinationData, upIndex, downIndex, m_leftBtnGroup));
