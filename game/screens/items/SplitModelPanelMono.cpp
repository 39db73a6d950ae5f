// Takes many pieces apart at once. The player ticks those that nobody wears, and sees beforehand what they will yield.
#include "engine/base/Sort.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/CellList.h"
#include "game/ui/kit/MenuPanelMono.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

// Each number of stars has a filter, whose widgets are "btn_wait_" and "btn_active_" with that number; 0 lists all.
WIDGET_MAP(SplitmodelpanelNode, "SplitModelPanel", LeftBtnGroupItem_0, LeftBtnGroupItem_1, LeftBtnGroupItem_2,
           LeftBtnGroupItem_3, LeftBtnGroupItem_4, LeftBtnGroupItem_5, btn_allChoose, btn_split, preGrid, spr_empty,
           rankScroll, ContentGrid_1, ScrollView_1, ContentGrid, splitModel, lbl_currentNum, spr_lineBg,
           ScrollbarVertical_1, SlidingArea_1, spr_Handle_1, spr_upLine, spr_downLine, spr_midLine, goon);

namespace {
enum { IsWorn = 80004150, IsLocked = 80004181, SomeAreValuable = 80004130 };
constexpr int MostStars = 5, ValuableStars = 4;

const Ptr<EquipmentData>& RowOf(const EquipInfo& piece) {
    return Tol::inst().dataManager.TryGet<EquipmentData>(piece.EquipmentId);
}
} // namespace

class SplitModelPanelMono : public Screen<SplitModelPanelMono, SplitmodelpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "SplitModelPanel", .title = 80004182, .background = "uibg_task"};

    int m_star = 0;
    std::vector<Ptr<EquipInfo>> m_equipInfoList;
    EquipDic m_splitEquipIds; // the ticked ones

    void Start() override {
        HOOK(this);
        list_.Bind(*this, n.rankScroll, EquipitemNode::Asset, CellList::Fill::Of<&SplitModelPanelMono::FillCell>(this));
        reply(OperationCode::EquipBatchSplit, [this](auto request) { SplitBack(request); });
        reply(OperationCode::EquipLockUnlock, [this](auto request) { LockBack(request); });
        n.btn_split.click([this] { OnClickSplit(); });
        for (int star = 0; star <= MostStars; ++star)
            if (auto& tab = FilterLook("btn_wait_{0}", star)) tab.click([this, star] { ChangeFilter(star); });
        ChangeFilter(0);
        if (auto* menu = MenuPanel()) menu->SetMenuShow(Tol::EnergyId, Tol::GoldId, Tol::EquipSplitID);
    }

    void OnClickClose() override {
        HOOK(this);
        RemoveAllNotify();
        BackLastResName();
        Screen::OnClickClose();
    }

    // ---- the list

    // The rarest pieces, or all at once, can't be ticked with a single press.
    void ChangeFilter(int star) {
        HOOK(this, star);
        m_star = star;
        for (int one = 0; one <= MostStars; ++one)
            if (auto& look = FilterLook("btn_active_{0}", one)) look.show(one == star);
        const bool allAtOnce = star > 0 && star < MostStars;
        n.btn_allChoose.show().grey(!allAtOnce).click(allAtOnce ? Action<>([this] { OnClickAllChoose(); }) : nullptr);
        m_splitEquipIds.clear();
        ShowPreview();
        ShowList();
    }

    void ShowList() {
        HOOK(this);
        m_equipInfoList.clear();
        for (auto& [id, piece] : DataCenter::Instance()->Equips)
            if (auto& row = RowOf(*piece); row && piece->HeroId == 0 && (m_star == 0 || row->star == m_star))
                m_equipInfoList.push_back(piece);
        engine::SortBy(m_equipInfoList, [](auto& piece) { return std::pair(-RowOf(*piece)->order, -piece->Level); });
        n.spr_empty.show(m_equipInfoList.empty());
        list_.Show({m_equipInfoList.begin(), m_equipInfoList.end()});
    }

    void FillCell(SceneObject& cell, const Value& entry) {
        HOOK(this, cell, entry);
        if (entry) GetUIData(cell).data = entry;
        const auto piece = RecordOf<EquipInfo>(GetUIData(cell).data);
        if (!piece) return;
        auto& icon = EquipItemMono::Of(cell);
        icon.ShowOwnPiece(piece);
        Mark(icon, *piece);
        auto& listener = UIEventListener::Get(cell);
        listener.onClick = Action<SceneObject&>::Of<&SplitModelPanelMono::OnClickCell>(this);
        listener.onLongClick = [piece](SceneObject&) {
            Notify(NotifyConst::TIPS_NORMAL_SHOW, {piece->EquipmentId, true, piece});
        };
    }

    // ---- ticks

    void OnClickCell(SceneObject& cell) {
        HOOK(this, cell);
        const auto piece = RecordOf<EquipInfo>(GetUIData(cell).data);
        if (piece->HeroId > 0) return tips(IsWorn);
        if (piece->IsLocked) return tips(IsLocked);
        if (!m_splitEquipIds.erase(piece->Id)) m_splitEquipIds[piece->Id] = piece;
        ShowTicks();
    }

    void OnClickAllChoose() {
        HOOK(this);
        const size_t ticked = m_splitEquipIds.size();
        for (auto& piece : m_equipInfoList)
            if (!piece->IsLocked) m_splitEquipIds[piece->Id] = piece;
        if (m_splitEquipIds.size() == ticked) m_splitEquipIds.clear(); // all were ticked already
        ShowTicks();
    }

    void LockBack(Ptr<Tolvan::W5::Net::Request> request) {
        HOOK(this, request);
        for (auto& [id, piece] : request->Res->Equiments)
            if (piece->State == int(Tolvan::W5::Common::EquipState::Locked)) m_splitEquipIds.erase(id);
        ShowTicks();
    }

    void Mark(EquipItemMono& icon, const EquipInfo& piece) {
        const bool ticked = m_splitEquipIds.contains(piece.Id);
        icon.Selected(ticked);
        icon.Choosable(!ticked && !piece.IsLocked);
    }

    void ShowTicks() {
        HOOK(this);
        for (SceneObject* cell : list_.Cells())
            if (const auto piece = RecordOf<EquipInfo>(GetUIData(*cell).data)) Mark(EquipItemMono::Of(*cell), *piece);
        ShowPreview();
    }

    void ShowPreview() {
        HOOK(this);
        n.btn_split.grey(m_splitEquipIds.empty());
        SceneObject* grid = n.preGrid.SceneObject().get();
        if (!grid) return;
        std::vector<std::string> ticked;
        for (auto& [id, piece] : m_splitEquipIds) ticked.push_back(id);
        int place = 0;
        for (auto& [item, count] : TolvanExtensions::GetSplitedMaterialByEquips(ticked))
            EquipItemShow(grid, item, count, true, false, {}, false, place++);
        for (; place < grid->ChildCount(); ++place) grid->Child(place).SetActive(false);
    }

    // ---- taking apart

    void OnClickSplit() {
        HOOK(this);
        if (m_splitEquipIds.empty()) return;
        OrderedMap<int, int> pieces;
        bool valuable = false;
        for (auto& [id, piece] : m_splitEquipIds) {
            pieces[BaseData::ConvertEquipIdToInt32(id)] = 0;
            if (DataCenter::Instance()->Equips.contains(id))
                valuable |= RowOf(*piece)->star >= ValuableStars || piece->Level > 0;
        }
        auto split = [pieces] { send::EquipBatchSplit(pieces); };
        if (valuable)
            ask(SomeAreValuable, split);
        else
            split();
    }

    void SplitBack(Ptr<Tolvan::W5::Net::Request> request) {
        HOOK(this, request);
        m_splitEquipIds.clear();
        ShowPreview();
        Tol::inst().ShowReward(request);
        ShowList();
    }

private:
    const UINode& FilterLook(const char* name, int star) {
        return Numbered(*GetNode<SplitmodelpanelNode>(), name, star);
    }

    CellList list_;
};
SCREEN(SplitModelPanelMono, KEEPS(SplitModelPanelMono, m_star, m_equipInfoList, m_splitEquipIds),
       Call<&SplitModelPanelMono::ChangeFilter>);
