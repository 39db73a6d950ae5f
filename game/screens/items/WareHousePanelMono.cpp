#include "game/screens/items/WareHousePanelMono.h"

#include "engine/base/Sort.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/Crystals.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/screens/shop/ShopConfirmTipsMono.h"
#include "game/ui/kit/LeftBtnGroupMono.h"
#include "game/ui/kit/MenuPanelMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

SCREEN(WareHousePanelMono,
       KEEPS(WareHousePanelMono, m_demandOpenType, m_menuType, m_equips, m_props, m_material, m_stigmatas, m_items,
             m_currentClickEquip, m_currentClickItem, m_leftBtnGroup),
       Call<&WareHousePanelMono::ChangeTab>);

using Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::ItemGroup;
using Tolvan::W5::Common::ProtoItem;

namespace {
enum { Things = 80170000, Materials = 80170001, Equipment = 80170002, Marks = 80170003 };
enum { BuyRoomFor = 80004191, HasGrown = 80004194 };
enum { ThingsTab = 1, MaterialsTab = 2 }; // of an item's row

// What the player has of a group, in table order. Anything without a row can't be shown, and is left out.
template <class Row, class Filter> std::vector<Ptr<ProtoItem>> Listed(ItemGroup group, Filter belongs) {
    auto& tables = Tol::inst().dataManager;
    auto& cache = DataCenter::Instance()->ItemCache;
    std::vector<Ptr<ProtoItem>> list;
    if (auto owned = cache.find(group); owned != cache.end())
        for (auto& [id, item] : owned->second)
            if (auto& row = tables.TryGet<Row>(id); row && belongs(*row, *item)) list.push_back(item);
    engine::SortBy(list, [&](auto& item) { return tables.TryGet<Row>(item->Id)->seqencing; });
    return list;
}

std::vector<Ptr<ProtoItem>> ItemsOnTab(int tab) {
    return Listed<ItemData>(ItemGroup::Item,
                            [tab](auto& row, auto& item) { return item.Count > 0 && row.tabs == tab; });
}

// Worn ones first, hero by hero. Each piece's row is looked up once: there may be thousands.
std::vector<Ptr<EquipInfo>> Pieces() {
    struct Place {
        int wearer, order, level;
        const Ptr<EquipInfo>* piece;
    };
    auto& tables = Tol::inst().dataManager;
    std::vector<Place> places;
    for (auto& [id, piece] : DataCenter::Instance()->Equips)
        if (auto& row = tables.TryGet<EquipmentData>(piece->EquipmentId))
            places.push_back({piece->HeroId, row->order, piece->Level, &piece});
    std::stable_sort(places.begin(), places.end(), [](const Place& a, const Place& b) {
        if (a.wearer != b.wearer) return a.wearer > b.wearer;
        return a.order != b.order ? a.order < b.order : a.level > b.level;
    });
    std::vector<Ptr<EquipInfo>> pieces;
    pieces.reserve(places.size());
    for (auto& place : places) pieces.push_back(*place.piece);
    return pieces;
}
} // namespace

// ---- opening

std::vector<std::string> WareHousePanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {LeftbtngroupNode::Asset};
}

void WareHousePanelMono::RegisterCallBack() {
    HOOK(this);
    list_.Bind(*this, n.rankScroll, EquipitemNode::Asset, CellList::Fill::Of<&WareHousePanelMono::FillCell>(this));
    on(NotifyConst::REFRESH_EQUIPUP, [this](auto&) { RefreshCells(); });
    on(NotifyConst::REFRESH_WAREHOUSE, [this](auto&) {
        BuildLists();
        ShowTab();
        RefreshSupply();
    });
    reply(OperationCode::StigmataSplit, [this](auto request) {
        Tol::inst().ShowReward(request);
        BuildLists();
        ShowTab();
    });
    reply(OperationCode::EquipExpand, [this](auto) {
        FeedBackTips(HasGrown);
        if (m_menuType == menuType::equip) ShowTab();
    });
    n.btn_splitModel.click([this] { OnClickSplitModel(); });
    n.btn_markSplit.click([this] { OnClickMarkSplit(); });
    n.btn_increaseBag.click([this] { OnClickIncreaseBag(); });
    n.btn_equipUp.click([this] { OnClickEquipUp(); });
    n.btn_detail.click([this] { OnClickDetail(); });
    n.btn_filter.hide();
    n.btn_openBox.hide();
}

void WareHousePanelMono::DemandOpen(const std::string& param) {
    HOOK(this, param);
    m_demandOpenType = menuType(engine::ToInt(param));
}

void WareHousePanelMono::PreloadAssetComplete() {
    HOOK(this);
    const auto column = AddChildSync(LeftbtngroupNode::Asset, n.leftBtnGroup_Parent.SceneObject().get());
    if (!column) return;
    m_leftBtnGroup = &LeftBtnGroupMono::Of(*column);
    if (m_demandOpenType == menuType::none) {
        m_demandOpenType = menuType(m_defaultTag());
        RemoveDeaultTag();
    }
    using enum menuType;
    LeftBtnGroupMono::Item first;
    for (auto [type, word] : {std::pair(prop, Things), {equip, Equipment}, {mark, Marks}, {material, Materials}}) {
        auto choose = [this, type](Ref<SceneObject>) {
            ChangeTab(int(type));
            if (type == prop) RefreshSupply();
        };
        const auto tab = m_leftBtnGroup->AddEvent({this, choose}, word, type == m_demandOpenType);
        if (!first || type == m_demandOpenType) first = tab;
    }
    BuildLists();
    RefreshSupply();
    if (first) m_leftBtnGroup->OnClickBtn(first->Owner());
}

void WareHousePanelMono::OnClickClose() {
    HOOK(this);
    BackLastResName();
    Screen::OnClickClose();
}

// ---- tabs

void WareHousePanelMono::ChangeTab(int type) {
    HOOK(this, type);
    if (menuType(type) == m_menuType) return;
    m_menuType = menuType(type);
    m_currentTag = type;
    const bool pieces = m_menuType == menuType::equip, marks = m_menuType == menuType::mark;
    for (auto* widget : {&n.lbl_currentNum, &n.btn_splitModel, &n.btn_increaseBag}) widget->show(pieces);
    n.btn_markSplit.show(marks);
    for (auto* widget : {&n.btn_detail, &n.btn_openBox, &n.btn_equipUp}) widget->hide();
    if (auto* menu = MenuPanel()) {
        if (pieces)
            menu->SetMenuShow(Tol::GoldId, Tol::CrystalID, Tol::EquipSplitID);
        else if (marks)
            menu->SetMenuShow(Tol::EnergyId, Tol::GoldId, Tol::MarkSplitID);
        else
            menu->SetDefaultCoinShow();
    }
    ShowTab();
}

void WareHousePanelMono::BuildLists() {
    HOOK(this);
    m_equips = Pieces();
    m_stigmatas = Listed<StigmataData>(ItemGroup::Stigmata, [](auto&, auto&) { return true; });
    m_props = ItemsOnTab(ThingsTab);
    m_material = ItemsOnTab(MaterialsTab);
}

void WareHousePanelMono::ShowTab() {
    HOOK(this);
    m_currentClickEquip = nullptr;
    m_currentClickItem = nullptr;
    Value::List entries;
    if (m_menuType == menuType::equip) {
        const auto player = DataCenter::Instance();
        const int count = int(player->Equips.size()), room = player->EquipMax();
        const std::string number = std::to_string(count);
        n.lbl_currentNum.text(
            "{0}/{1}", count < room ? number : TolvanEngine::Extensions::RichTextExtension::Color(number, "#ff5039"),
            room);
        entries.assign(m_equips.begin(), m_equips.end());
    } else {
        m_items = m_menuType == menuType::mark ? m_stigmatas : m_menuType == menuType::material ? m_material : m_props;
        entries.assign(m_items.begin(), m_items.end());
    }
    n.spr_empty.show(entries.empty());
    list_.Show(std::move(entries));
}

void WareHousePanelMono::RefreshSupply() {
    HOOK(this);
    const int boxes = DataCenter::Instance()->BoxSupplyTotalCount();
    n.point_supplyBox.show(boxes > 0);
    n.lbl_supplyBoxNum.text(std::to_string(boxes));
}

// ---- cells

void WareHousePanelMono::FillCell(SceneObject& cell, const Value& entry) {
    HOOK(this, cell, entry);
    Value& own = GetUIData(cell).data;
    if (entry) own = entry;
    auto& icon = EquipItemMono::Of(cell);
    if (const auto item = RecordOf<ProtoItem>(own)) {
        icon.Show(item->Id, item->Count);
        icon.ShowNew(item->Id);
        icon.Choosed(item == m_currentClickItem);
        Tol::NoNew(std::to_string(item->Id));
    } else if (const auto piece = RecordOf<EquipInfo>(own)) {
        icon.ShowOwnPiece(piece);
        icon.Choosed(piece == m_currentClickEquip);
    } else {
        return;
    }
    auto& listener = UIEventListener::Get(cell);
    listener.onClick = Action<SceneObject&>::Of<&WareHousePanelMono::OnClickCell>(this);
    listener.onLongClick = Action<SceneObject&>(this, [this](SceneObject& held) { ShowTips(GetUIData(held).data); });
}

void WareHousePanelMono::RefreshCells() {
    HOOK(this);
    for (SceneObject* cell : list_.Cells()) FillCell(*cell, {});
}

void WareHousePanelMono::OnClickCell(SceneObject& cell) {
    HOOK(this, cell);
    const Value entry = GetUIData(cell).data;
    m_currentClickEquip = RecordOf<EquipInfo>(entry);
    m_currentClickItem = RecordOf<ProtoItem>(entry);
    RefreshCells();
    ShowTips(entry);
}

void WareHousePanelMono::ShowTips(const Value& entry) {
    HOOK(this, entry);
    const auto item = RecordOf<ProtoItem>(entry);
    const auto piece = RecordOf<EquipInfo>(entry);
    if (const int id = item ? item->Id : piece ? piece->EquipmentId : 0)
        Notify(NotifyConst::TIPS_NORMAL_SHOW, {id, true, entry});
}

// ---- buttons

void WareHousePanelMono::OnClickIncreaseBag() {
    HOOK(this);
    const auto player = DataCenter::Instance();
    if (!player->EquipMaxHaveNext()) return tips(ErrorCode::EquipExpandLimit);
    auto cost = BaseData::SplitToInt32ListError(player->NextEquipMax()->warehouseCost, '*', 0);
    cost.resize(2);
    const auto currency = Tol::inst().GetBaseData(cost[0]);
    ask(BuyRoomFor, {this, [this, cost] { BuyRoom(cost[0], cost[1]); }}, cost[1],
        currency ? currency->NameByQualityWord() : "", player->NextEquipMax()->warehouseCeilinge - player->EquipMax());
}

void WareHousePanelMono::BuyRoom(int item, int price) {
    if (DataCenter::Instance()->GetXCount(item, false) >= price) {
        send::EquipExpand();
        return;
    }
    auto toShop = [this] {
        SaveBackResName("ShopNewPanel", true);
        GUIScreenManager::ShowScreen("ShopNewPanel", {}, nullptr, true);
    };
    AskForCrystals({this, toShop});
}

void WareHousePanelMono::OnClickMarkSplit() {
    HOOK(this);
    if (!m_currentClickItem) return tips(words::ChooseFirst);
    GUIScreenManager::ShowScreen("ShopConfirmTips", [mark = m_currentClickItem->Id](Ref<GUIScreen> screen) {
        if (auto* dialog = dynamic_cast<ShopConfirmTipsMono*>(screen.get())) dialog->SetMrkSplitDetails(mark);
    });
}

void WareHousePanelMono::OnClickSplitModel() {
    HOOK(this);
    SaveBackResName("SplitModelPanel", true);
    GUIScreenManager::ShowScreen("SplitModelPanel", {}, this);
}

void WareHousePanelMono::OnClickEquipUp() {
    HOOK(this);
    if (!m_currentClickEquip) return tips(words::ChooseFirst);
    Tol::inst().dataCache->equipId = m_currentClickEquip->Id;
    open("EquipUpPanel");
}

void WareHousePanelMono::OnClickDetail() {
    HOOK(this);
    const Value chosen = m_menuType == menuType::equip ? Value(m_currentClickEquip) : Value(m_currentClickItem);
    if (chosen)
        ShowTips(chosen);
    else
        tips(words::ChooseFirst);
}

void WareHousePanelMono::OnClickOpenBox() {
    HOOK(this);
    auto& row = Tol::inst().dataManager.TryGet<ItemData>(m_currentClickItem ? m_currentClickItem->Id : 0);
    auto tell = [box = row && TolvanExtensions::isBoxItem(*row) ? row->id : 0](Ref<GUIScreen> screen) {
        if (box) screen->DemandOpen(std::to_string(box));
    };
    SaveBackResName("OpenBoxPanel", true);
    GUIScreenManager::ShowScreen("OpenBoxPanel", tell, this);
}

void WareHousePanelMono::OnClickBatchChoose() {
    HOOK(this);
    open("ResolveMorePanel");
}
