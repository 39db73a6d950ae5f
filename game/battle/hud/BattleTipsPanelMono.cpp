// After a long press on a cell, describes what is there: its terrain, its prop, or both. The text appears beside the
// cell. The screen is open for the whole battle and shows nothing most of the time.
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/view/BattleCenter.h"
#include "game/config/rows/MissionRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/UIEventListener.h"

namespace {
enum { CanStand = 80002010, CanPass = 80002020, ShotsPass = 80002030 };
enum { CannotStand = 80002040, CannotPass = 80002050, Hurdle = 80002060 };
enum { ForAll = 80002070, ForUs = 80002080, ForThem = 80002090, RoundsLeft = 80002110 };
enum Tone { Green = 1, Red, Yellow };
constexpr float BelowTheCell = -202, AboveTheCell = -60, TwoBoxes = 183; // heights of the boxes in their holder
} // namespace

WIDGET_MAP(BattletipspanelNode, "BattleTipsPanel", pos, leftGroupFix, rightGroupFix, tipsGroup, terrainTips,
           lbl_terrainName, lbl_type1, obj_terrainRound, lbl_terrainRound, ScrollView, lbl_terrainDesc, propTips,
           lbl_propName, lbl_useGroup, obj_propRound, lbl_propRound, ScrollView_1, lbl_propDesc);

class BattleTipsPanelMono : public Screen<BattleTipsPanelMono, BattletipspanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BattleTipsPanel"};

    void RegisterCallBack() override {
        HOOK(this);
        OnClickHide();
        on(NotifyConst::CLICK_TERRAIN_TIPS,
           [this](auto& args) { OnClickTerrainTips(args.at(0).template To<Vector2>()); });
        on(NotifyConst::CLICK_TERRAIN_TIPS_HIDE, [this](auto&) { OnClickTerrainTipsHide(); });
        on(NotifyConst::ROUND_CLEAR, [this](auto&) { OnClickTerrainTipsHide(); });
        UIEventListener::Get(*n.pos.SceneObject(), false).onClick = [this](SceneObject&) { OnClickHide(); };
    }

    void OnClickTerrainTips(Vector2 place) {
        HOOK(this, place);
        m_battleItem = BattleCache::Inst().GetTerrainNews(place);
        if (!m_battleItem) return;
        const auto terrain = m_battleItem->m_terrainData();
        const PropNews* prop = m_battleItem->m_propNews;
        if (!terrain && !prop) return;

        const Vector3 cell = m_battleItem->GetTransform().Position();
        n.pos.show().Transform()->SetPosition(Tol::inst().battleCenter->WorldToUIPosition(cell));
        if (terrain) ShowTerrain(*terrain);
        if (prop) ShowProp(*prop);
        n.terrainTips.show(bool(terrain));
        n.propTips.show(prop != nullptr);

        Transform& boxes = *n.tipsGroup.Transform();
        boxes.SetParent((place.x < 4 ? n.rightGroupFix : n.leftGroupFix).Transform().get(), false);
        boxes.SetLocalPosition({0, terrain && prop ? TwoBoxes : place.y > 1 ? BelowTheCell : AboveTheCell, 0});
    }

    void OnClickTerrainTipsHide() {
        HOOK(this);
        OnClickHide();
    }

    void OnClickHide() {
        HOOK(this);
        for (auto* part : {&n.pos, &n.terrainTips, &n.propTips}) part->hide();
    }

    static std::string GetTextColor(int type) {
        HOOK_RETURN(type);
        switch (type) {
        case Green: return TextColorConst::green;
        case Red: return TextColorConst::red;
        case Yellow: return TextColorConst::yellow;
        default: return TextColorConst::gray;
        }
    }

    Ref<TerrainNews> m_battleItem;

private:
    static std::string Coloured(int tone, int word) { return Format(GetTextColor(tone), Tol::inst().Word(word)); }

    void ShowTerrain(const TerrainData& terrain) {
        const auto either = [](int flag, int no, int yes) {
            return flag == 1 ? Coloured(Red, no) : Coloured(Green, yes);
        };
        n.lbl_terrainName.text(terrain.NameByWord());
        n.lbl_terrainDesc.text(terrain.DescribeByWord());
        n.lbl_type1.text("{0}  {1}  {2}", either(terrain.stay, CannotStand, CanStand),
                         either(terrain.isStop, CannotPass, CanPass), either(terrain.shoot, Hurdle, ShotsPass));
        n.obj_terrainRound.show(m_battleItem->duration() > 0);
        n.lbl_terrainRound.text(RoundsLeft, m_battleItem->RemainingTime());
    }

    void ShowProp(const PropNews& prop) {
        const PropData& row = *prop.m_propData();
        n.lbl_propName.text(row.NameByWord());
        n.lbl_propDesc.text(row.DescribeByWord());
        if (row.triggerCamp == 0)
            n.lbl_useGroup.text(Coloured(row.friendlyParty, ForAll));
        else if ((row.triggerCamp == 1) == (prop.m_group() == 0))
            n.lbl_useGroup.text(Coloured(row.friendlyParty, ForUs));
        else
            n.lbl_useGroup.text(Coloured(row.enemy, ForThem));
        n.obj_propRound.show(prop.duration() > 0);
        n.lbl_propRound.text(RoundsLeft, prop.RemainingTime());
    }
};
SCREEN(BattleTipsPanelMono, KEEPS(BattleTipsPanelMono, m_battleItem));
