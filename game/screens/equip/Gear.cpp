#include "game/screens/equip/Gear.h"

#include "engine/ui/Image.h"
#include "engine/ui/widgets/ScrollView.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/widgets/UIData.h"

namespace gear {
namespace Rich = TolvanEngine::Extensions::RichTextExtension;

static constexpr Color m_grayColor{75 / 255.0f, 75 / 255.0f, 75 / 255.0f, 1};

Ptr<HeroInfo> Hero() { return BaseMono::GetHeroInfo(Session().m_currentHeroId); }

std::string NameOf(int id) {
    const auto row = Tol::inst().dataManager.TryGetBaseData(id);
    return row ? row->NameByQualityWord() : "";
}

void ShowTooHigh(EquipItemMono& icon) {
    auto& piece = Tol::inst().dataManager.TryGet<EquipmentData>(icon.m_id);
    auto fits = [&](auto& hero) { return hero.second->Level >= piece->demandLevel; };
    if (piece && std::ranges::none_of(DataCenter::Instance()->Heros, fits)) icon.ShowTopTips(words::LevelTooLow);
}

// ---- prices

Cost Cost::Of(std::string_view text) {
    Cost cost;
    for (auto& [item, count] : BaseData::SplitToInt32Dict(text, '|', '*'))
        if (item == Tol::GoldId)
            cost.gold = count;
        else
            cost.materials.emplace_back(item, count);
    return cost;
}

Cost Cost::OfBox(int itemboxId) {
    auto& box = Tol::inst().GetExcelData<ItemboxData>(itemboxId);
    return box ? Of(box->itemId) : Cost();
}

int Cost::FirstShortMaterial() const {
    for (auto [item, count] : materials)
        if (Owned(item) < count) return item;
    return 0;
}

bool Cost::ShortOfGold() const { return Owned(Tol::GoldId) < gold; }

void Cost::ShowSources() const {
    if (materials.empty()) return;
    const int missing = FirstShortMaterial();
    BaseMono::Notify(NotifyConst::TIPS_NORMAL_SHOW, {missing ? missing : materials.front().first, true});
}

// ---- lists

void ShowMaterials(const UINode& grid, const std::vector<std::pair<int, int>>& items, bool needed) {
    FillChildren(grid, EquipitemNode::Asset, items.size(), [&](SceneObject& cell, size_t place) {
        const auto [item, count] = items[place];
        const std::string owned = std::to_string(Owned(item));
        auto& icon = EquipItemMono::Of(cell);
        icon.Show(item, 0, true, true);
        icon.ShowCount(needed ? Format("{0}/{1}", Owned(item) < count ? Rich::Red(owned) : owned, count)
                              : std::to_string(count));
    });
}

void ShowAvailable(SceneObject& mark, bool available) {
    BaseMono::BtnState(mark, available, true, available ? Color{1, 1, 1, 1} : m_grayColor);
    // The tint also reaches the invisible sheet that catches an icon's taps.
    for (auto* icon : mark.GetAllInChildren<EquipItemMono>(true))
        if (auto* sheet = icon->Owner().Get<engine::Image>()) sheet->SetColor({1, 1, 1, 0});
}

void PutMarker(const UINode& marker, SceneObject& cell) {
    if (!marker.show()) return;
    BaseMono::SetParentZero(marker.SceneObject().get(), &cell);
    marker.Transform()->SetLocalScale({1, 1, 1});
}

bool FillChildren(const UINode& grid, const char* asset, size_t count, Action<SceneObject&, size_t> fill) {
    SceneObject* parent = grid.SceneObject().get();
    if (!parent) return false;
    for (int i = int(count); i < parent->ChildCount(); ++i) parent->Child(i).SetActive(false);
    for (int i = 0; i < int(count); ++i) {
        if (i == parent->ChildCount() && !BaseMono::AddChildSync(asset, parent)) return false;
        parent->Child(i).SetActive(true);
        fill(parent->Child(i), size_t(i));
    }
    return true;
}

// ---- tabs

Ref<LeftBtnGroupMono> AddTabColumn(const UINode& parent) {
    const auto column = BaseMono::AddChildSync(LeftbtngroupNode::Asset, parent.SceneObject().get());
    return column ? &LeftBtnGroupMono::Of(*column) : nullptr;
}

SceneObject* AddTab(LeftBtnGroupMono& column, LeftBtnGroupMono::Handler handler, int word, bool isActivity) {
    const auto tab = column.AddEvent(std::move(handler), word, false, isActivity);
    if (!tab) return nullptr;
    BaseMono::GetUIData(tab->Owner()).m_int_1 = word;
    return &tab->Owner();
}

void ChooseSavedTab(GUIScreenBaseMono& screen, LeftBtnGroupMono& column) {
    const int saved = screen.m_defaultTag();
    for (auto& [tab, handler] : column.m_btnDic) {
        if (saved != 0 && BaseMono::GetUIData(tab->Owner()).m_int_1 != saved) continue;
        screen.RemoveDeaultTag();
        return column.OnClickBtn(tab->Owner());
    }
}

void ScrollToTop(const UINode& list) {
    const auto view = list.ScrollView();
    if (!view) return;
    view->velocity = {};
    if (view->content) view->content->SetAnchoredPosition({0, 0});
}

} // namespace gear
