// The player's pieces of one kind, for one hero to wear. DataCache says which hero and which kind.
#include "engine/base/Sort.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/equip/Gear.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/screens/items/TipsEquipMono.h"
#include "game/ui/kit/CellList.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

WIDGET_MAP(EquippanelNode, "EquipPanel", rankScroll, obj_equipgrid, chooseTips, tipsParent, lbl_equipstatus,
           btn_changetheequip, btn_filter, btn_equipUp, spr_empty, ScrollbarVertical_1, SlidingArea_1, spr_Handle_1,
           spr_lineBg, spr_upLine, spr_downLine, goon, spr_midLine, normalModel);

namespace {
enum { PutOn = 80130027, TakeOff = 80130031, TakeFromOther = 80130047, Title = 80130049 };
enum { ChooseFirst = 80004140, ItFits = 80270005, OnlyFromLevel = 80130045 };
} // namespace

// Sits on a cell that has held the marker. Cells return to a pool shared by all screens, but the marker must stay here.
class MarkerHolder : public Component {
public:
    void ScrollCellReturn() {
        HOOK(this);
        if (!marker || !home || marker->Parent() != &Owner()) return;
        marker->SetActive(false);
        BaseMono::SetParentZero(marker.get(), home.get());
    }
    Ref<SceneObject> marker, home;
};
CLASS(MarkerHolder, Base<Component>, Call<&MarkerHolder::ScrollCellReturn>);

class EquipPanelMono : public Screen<EquipPanelMono, EquippanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "EquipPanel", .title = Title, .background = "uibg_homebackground1"};

    Color BackgroundColorMask() const override {
        HOOK_RETURN(this);
        return TolvanExtensions::HalfAlpha;
    }

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {Tips_EquipNode::Asset};
    }

    void RegisterCallBack() override {
        HOOK(this);
        m_qualityList = Session().m_openQuality();
        reply(OperationCode::Equip, [this](auto) { ChangeEquipBack(); });
        on(NotifyConst::QUALITY_FILTER_BACK, [this](auto& args) { QualityFilterBack(args); });
        on(NotifyConst::REFRESH_EQUIPUP, [this](auto& args) { RefreshEquipUp(args); });
        n.btn_changetheequip.click([this] { ClickChangeEquip(); });
        n.btn_filter.click([this] { OnClickFilter(); });
        n.btn_equipUp.click([this] { OnClickEquipUp(); });
        list_.Bind(*this, n.rankScroll, EquipitemNode::Asset, [this](SceneObject& cell, const Value& entry) {
            if (auto piece = RecordOf<EquipInfo>(entry)) RefreshEquipItem(cell, piece, piece->Id == m_currentEquipId);
        });
    }

    // "hero" or "hero*kind"; the hero is an index into the roster or an id.
    void DemandOpen(const std::string& param) override {
        HOOK(this, param);
        const auto parts = engine::Split(param, "*");
        if (int kind = 0; parts.size() > 1 && engine::TryParse(parts[1], kind) && kind >= 0)
            Session().m_currentEquipType = kind;
        if (int number = 0; !parts.empty() && engine::TryParse(parts[0], number))
            if (auto hero = Session().LinkedHero(number)) Session().m_currentHeroId = hero->Id;
        if (!m_equipDetailed) return;
        m_currentEquipId.clear(); // it may be of another kind
        ShowNewList();
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        if (auto board = AddChildSync(Tips_EquipNode::Asset, n.tipsParent.SceneObject().get()))
            m_equipDetailed = &TipsEquipMono::Of(*board);
        ShowNewList();
    }

    void OnClickClose() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("HeroPanel", {}, this);
    }

    // ---- the list: this hero's piece, those of the others, then the free ones

    void ShowECPanel() {
        HOOK(this);
        struct Place {
            std::tuple<bool, bool, int, int> key;
            Ptr<EquipInfo> piece;
        };
        const int hero = m_currentHeroId(), kind = Session().m_currentEquipType;
        std::vector<Place> places;
        for (auto& [id, piece] : DataCenter::Instance()->Equips)
            if (auto& row = Tol::inst().dataManager.TryGet<EquipmentData>(piece->EquipmentId);
                row && row->type == kind && std::ranges::count(m_qualityList, row->quality))
                places.push_back({{piece->HeroId == 0, piece->HeroId != hero, row->order, -piece->Level}, piece});
        engine::SortBy(places, [](auto& place) { return place.key; });
        equiplist.clear();
        for (auto& place : places) equiplist.push_back(place.piece);
        ConfigEquipWidget();
    }

    void ConfigEquipWidget() {
        HOOK(this);
        m_currentClick = nullptr;
        if (!equiplist.empty()) m_currentEquipId = equiplist.front()->Id;
        n.spr_empty.show(equiplist.empty());
        list_.Show({equiplist.begin(), equiplist.end()});
    }

    void RefreshEquipItem(SceneObject& cell, Ptr<EquipInfo> piece, bool select) {
        HOOK(this, cell, piece, select);
        GetUIData(cell).data = piece;
        auto& icon = EquipItemMono::Of(cell);
        icon.Show(piece->EquipmentId, 1, false, false, piece);
        icon.ShowUser(piece, gear::Hero());
        if (n.chooseTips && n.chooseTips.SceneObject()->Parent() == &cell) n.chooseTips.show(select);
        UIEventListener::Get(cell).onClick = Action<SceneObject&>::Of<&EquipPanelMono::ClickEquipItem>(this);
        if (select) ClickEquipItem(cell);
    }

    void ClickEquipItem(SceneObject& cell) {
        HOOK(this, cell);
        m_currentClick = &cell;
        auto& holder = cell.GetOrAdd<MarkerHolder>();
        holder.marker = n.chooseTips.SceneObject();
        holder.home = &Owner();
        gear::PutMarker(n.chooseTips, cell);
        SetEquipInfoBoard(cell);
    }

    void SetEquipInfoBoard(SceneObject& cell) {
        HOOK(this, cell);
        const auto piece = RecordOf<EquipInfo>(GetUIData(cell).data);
        if (!piece) return;
        m_currentEquipId = piece->Id;
        n.tipsParent.show();
        if (m_equipDetailed) m_equipDetailed->ShowTips(piece->EquipmentId, piece);
        n.lbl_equipstatus.text(piece->HeroId == m_currentHeroId() ? TakeOff : PutOn);
    }

    // ---- wearing

    void ClickChangeEquip() {
        HOOK(this);
        const auto piece = m_currentEquip();
        const auto hero = gear::Hero();
        if (!piece || !hero) return tips(ChooseFirst);
        auto& row = Tol::inst().GetExcelData<EquipmentData>(piece->EquipmentId);
        if (row && hero->Level < row->demandLevel) return tips(OnlyFromLevel, row->demandLevel);
        auto wear = [hero = hero->Id, piece = piece->Id] { send::Equip(hero, {piece}); };
        if (piece->HeroId != 0 && piece->HeroId != hero->Id)
            ask(TakeFromOther, wear);
        else
            wear();
    }

    void ChangeEquipBack() {
        HOOK(this);
        if (auto piece = m_currentEquip(); piece && piece->HeroId == m_currentHeroId()) FeedBackTips(ItFits);
        ShowECPanel();
        if (auto piece = m_currentEquip()) // it may be one that the filter hides
            n.lbl_equipstatus.text(piece->HeroId == m_currentHeroId() ? TakeOff : PutOn);
    }

    // ---- the two popups

    void OnClickFilter() {
        HOOK(this);
        GUIScreenManager::ShowScreen("FilterPanel", [chosen = m_qualityList](Ref<GUIScreen>) {
            Notify(NotifyConst::QUALITY_FILTER_FIRST, Value::List(1, Value(chosen)));
        });
    }

    void QualityFilterBack(const Value::List& args) {
        HOOK(this, args);
        m_qualityList = args.at(0).To<std::vector<int>>();
        ShowECPanel();
    }

    void OnClickEquipUp() {
        HOOK(this);
        if (!m_currentEquip()) return tips(ChooseFirst);
        Session().equipId = m_currentEquipId;
        open("EquipUpPanel");
    }

    // The piece keeps its place. Its cell may be scrolled away or filtered out, but the board still describes it.
    void RefreshEquipUp(const Value::List& args) {
        HOOK(this, args);
        const auto piece = m_currentEquip();
        if (!piece || piece->Id != args.at(0).To<std::string>()) return;
        if (m_currentClick && RecordOf<EquipInfo>(GetUIData(*m_currentClick).data) == piece)
            RefreshEquipItem(*m_currentClick, piece, true);
        else if (m_equipDetailed)
            m_equipDetailed->ShowTips(piece->EquipmentId, piece);
    }

    int m_currentHeroId() const {
        HOOK_RETURN(this);
        return Session().m_currentHeroId;
    }

    Ptr<EquipInfo> m_currentEquip() const {
        HOOK_RETURN(this);
        auto& pieces = DataCenter::Instance()->Equips;
        const auto found = pieces.find(m_currentEquipId);
        return found == pieces.end() ? nullptr : found->second;
    }

    Ref<TipsEquipMono> m_equipDetailed;
    std::vector<Ptr<EquipInfo>> equiplist;
    std::string m_currentEquipId; // stays when the list becomes empty
    std::vector<int> m_qualityList;
    Ref<SceneObject> m_currentClick;

private:
    void ShowNewList() {
        n.tipsParent.hide(); // until it has a piece to describe
        n.lbl_equipstatus.text(PutOn);
        ShowECPanel();
    }

    CellList list_;
};
SCREEN(EquipPanelMono,
       KEEPS(EquipPanelMono, m_equipDetailed, equiplist, m_currentEquipId, m_qualityList, m_currentClick));
