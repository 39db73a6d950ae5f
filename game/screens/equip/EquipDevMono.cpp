// The workshop for equipment. Recipes that a running event names come first and carry its tag.
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/equip/ForgeFrame.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

WIDGET_MAP(EquipdevpanelNode, "EquipDevPanel", leftBtnGroup_Parent, ScrollView, EquipDevGrid, btn_dev, btn_collect,
           ScrollbarVertical, SlidingArea, spr_Handle, playMask, spr_lineBg, spr_upLine, spr_downLine, goon,
           spr_midLine, chooseTips);
WIDGET_MAP(EquipdevitemNode, "EquipDevItem", spr_dibg, spr_dibg_choose, spr_dibgChoosed, equipItemParent, activityTips,
           spr_material, lbl_name, lbl_goldCost, lbl_progress, spr_progress);

namespace {
enum { Title = 80230001, MakeIt = 80230040 };
constexpr int ForgingActivity = 3;

bool Holds(const std::vector<int>& list, int id) { return std::ranges::count(list, id) > 0; }
template <class Key> int Compare(const Key& a, const Key& b) { return a < b ? -1 : b < a ? 1 : 0; }
std::string GreyIf(bool isShort, const std::string& text) { return isShort ? TolvanExtensions::Gray(text) : text; }
} // namespace

class EquipDevMono : public ForgeFrame<EquipDevMono, EquipdevpanelNode, ForginglistData, EquipdevitemNode> {
public:
    static constexpr ScreenInfo Info{.asset = "EquipDevPanel", .title = Title, .background = "uibg_task"};
    static constexpr auto Operation = Tolvan::W5::Common::OperationCode::EquipForge;

    // The index of the tab to start with, or to change to.
    void DemandOpen(const std::string& param) override {
        HOOK(this, param);
        int place = 0;
        if (!engine::TryParse(param, place)) return;
        if (!m_leftBtnGroup) {
            m_demandOpenType = place;
            return;
        }
        for (auto& [tab, handler] : m_leftBtnGroup->m_btnDic)
            if (place-- == 0) return m_leftBtnGroup->OnClickBtn(tab->Owner());
    }

    void InitData() override {
        HOOK(this);
        auto& tables = Tol::inst().dataManager;
        m_activyEquip.clear();
        if (auto entries = tables.TryGetAll<ActivitydetailsData>())
            for (auto& [id, entry] : *entries)
                if (auto& event = tables.TryGet<ActivitymainData>(entry->parentId);
                    event && event->type == ForgingActivity && DataCenter::Instance()->IsActivityOpening(event->id))
                    m_activyEquip.push_back(engine::ToInt(entry->activityData));
        if (auto recipes = Tol::inst().GetExcelDic<ForginglistData>())
            for (auto& [id, recipe] : *recipes) {
                if (!Tol::VersionOpen(recipe->versionOpen)) continue;
                Offer(recipe);
                if (!Holds(m_activyEquip, id)) continue;
                m_activyGroup.insert(recipe->groupNameId);
                m_activySubGroup.insert(recipe->subNameId);
            }
        for (auto& [subGroup, recipes] : m_subgroupDic)
            std::ranges::stable_sort(recipes, [this](auto& a, auto& b) { return SortForginglistData(a, b) < 0; });
        for (auto& [group, blocks] : m_groupDic)
            std::ranges::stable_sort(blocks, [this](int a, int b) { return SortSubgroup(a, b) < 0; });
    }

    int SortSubgroup(int a, int b) const {
        HOOK_RETURN(this, a, b);
        return Compare(std::pair(!m_activySubGroup.contains(a), a), std::pair(!m_activySubGroup.contains(b), b));
    }

    int SortForginglistData(Ptr<ForginglistData> a, Ptr<ForginglistData> b) const {
        HOOK_RETURN(this, a, b);
        return Compare(std::pair(!Holds(m_activyEquip, a->id), a->order),
                       std::pair(!Holds(m_activyEquip, b->id), b->order));
    }

    void BtnGroupSetting() override {
        HOOK(this);
        SceneObject* wanted = nullptr;
        for (int place = 0; int group : m_groupList)
            if (auto* tab = AddTab(group, m_activyGroup.contains(group)); place++ == m_demandOpenType) wanted = tab;
        if (!wanted) return;
        m_demandOpenType = 0;
        m_leftBtnGroup->OnClickBtn(*wanted);
    }

    void OnClickDev() override {
        HOOK(this, UIEventListener::Clicked());
        const auto recipe = Chosen();
        if (!recipe) return tips(words::ChooseFirst);
        const auto cost = gear::Cost::Of(recipe->cost);
        if (const int material = cost.FirstShortMaterial()) return tips(words::NotEnoughOf, gear::NameOf(material));
        if (cost.ShortOfGold()) return tips(words::GoldShort);
        ask(MakeIt, [id = recipe->id] { send::ForgeEquip(id); }, gear::NameOf(recipe->equipmentId));
    }

    void OnClickCollect() override {
        HOOK(this, UIEventListener::Clicked());
        const auto recipe = Chosen();
        if (recipe)
            gear::Cost::Of(recipe->cost).ShowSources();
        else
            tips(words::ChooseFirst);
    }

    void OnClickClose() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("HomePanel", {}, this);
        ForgeFrame::OnClickClose();
    }

    int m_currentType = -1; // the group on show
    std::vector<int> m_activyEquip;
    OrderedSet<int> m_activyGroup, m_activySubGroup;
    int m_demandOpenType = 0;

private:
    int& ShownGroup() override { return m_currentType; }

    // If a recipe needs several materials, the bar shows the first that is short, or else the last.
    void ShowRecipe(EquipdevitemNode& cell, const ForginglistData& recipe) override {
        const auto cost = gear::Cost::Of(recipe.cost);
        cell.activityTips.show(Holds(m_activyEquip, recipe.id));
        cell.lbl_name.text(gear::NameOf(recipe.equipmentId));
        if (auto icon = EquipItemShow(cell.equipItemParent.SceneObject().get(), recipe.equipmentId, 0, true))
            gear::ShowTooHigh(*icon);
        cell.lbl_goldCost.text(GreyIf(cost.ShortOfGold(), std::to_string(cost.gold)));
        if (cost.materials.empty()) return;
        const auto missing = std::ranges::find(cost.materials, cost.FirstShortMaterial(), &std::pair<int, int>::first);
        const auto [material, needed] = missing == cost.materials.end() ? cost.materials.back() : *missing;
        const int owned = Owned(material);
        if (auto row = Tol::inst().GetBaseData(material)) cell.spr_material.freshSprite(row->icon);
        cell.lbl_progress.text(GreyIf(owned < needed, Format("{0}/{1}", owned, needed)));
        cell.spr_progress.fill(owned < needed ? float(owned) / float(needed) : 1);
    }
};
SCREEN(EquipDevMono, KEEPS(EquipDevMono, m_currentType, m_activyEquip, m_activyGroup, m_activySubGroup,
                           m_demandOpenType, m_currentClick, m_leftBtnGroup, m_groupList, m_groupDic, m_subgroupDic));
