// The marks that could go into one hole of a hero, with the one in it first. DataCache says which hero and hole.
#include "engine/base/Sort.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/HeroInfo.h"
#include "game/facade/CommonWords.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/equip/Gear.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/screens/items/TipsStigmataMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

WIDGET_MAP(ChangestigmapanelNode, "ChangeStigmaPanel", obj_equipgrid, spr_empty, chooseTips, tipsParent, btn_load,
           btn_unload, rankScroll, ScrollbarVertical_1, SlidingArea_1, spr_Handle_1, spr_lineBg, spr_upLine,
           spr_downLine, goon, spr_midLine, normalModel, btn_filter);

namespace {
enum { Title = 80001020, AlreadyHere = 80001152 };

int MarkInHole() {
    const auto hero = gear::Hero();
    return hero ? hero->StigmataInfo.GetHoleStigmata(Session().m_currentHoleIndex) : 0;
}
} // namespace

class ChangeStigmaMono : public Screen<ChangeStigmaMono, ChangestigmapanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ChangeStigmaPanel", .title = Title};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {Tips_StigmataNode::Asset};
    }

    void RegisterCallBack() override {
        HOOK(this);
        reply(OperationCode::StigmataLoadAndUnload, [this](auto) { ChangeStiBack(); });
        n.btn_load.click([this] { OnClickLoad(); });
        n.btn_unload.click([this] { OnClickUnload(); });
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        if (auto body = AddChildSync(Tips_StigmataNode::Asset, n.tipsParent.SceneObject().get())) {
            m_tips = &TipsStigmataMono::Of(*body);
            body->SetActive(false); // until it has a mark to describe
        }
        RefreshData();
    }

    void RefreshData() {
        HOOK(this);
        m_currentWearStiID = MarkInHole();
        m_stigmataList.clear();
        if (auto marks = Tol::inst().GetExcelDic<StigmataData>())
            for (auto& [id, mark] : *marks)
                if (Owned(id) > 0) m_stigmataList.push_back(mark);
        engine::SortBy(m_stigmataList, [](auto& mark) { return mark->seqencing; });
        if (auto& worn = Tol::inst().GetExcelData<StigmataData>(m_currentWearStiID))
            m_stigmataList.insert(m_stigmataList.begin(), worn);
        ConfigEquipWidget();
    }

    void ConfigEquipWidget() {
        HOOK(this);
        n.spr_empty.show(m_stigmataList.empty());
        m_currentClickStiID = 0;
        n.btn_unload.grey(MarkInHole() < 1);
        gear::FillChildren(
            n.obj_equipgrid, EquipitemNode::Asset, m_stigmataList.size(),
            [this](SceneObject& entry, size_t place) { RefreshEquipItem(entry, m_stigmataList[place], place == 0); });
    }

    void RefreshEquipItem(SceneObject& entry, Ptr<StigmataData> mark, bool isFirst) {
        HOOK(this, entry, mark, isFirst);
        GetUIData(entry).m_int_1 = mark->id;
        const bool worn = isFirst && mark->id == m_currentWearStiID;
        auto& icon = EquipItemMono::Of(entry);
        icon.Show(mark->id, worn ? 1 : Owned(mark->id));
        icon.UsedManager(worn);
        UIEventListener::Get(entry).onClick = Action<SceneObject&>::Of<&ChangeStigmaMono::OnClickItem>(this);
        if (isFirst) OnClickItem(entry);
    }

    void OnClickItem(SceneObject& entry) {
        HOOK(this, entry);
        m_currentClickStiID = GetUIData(entry).m_int_1;
        gear::PutMarker(n.chooseTips, entry);
        if (m_tips) m_tips->ShowTips(m_currentClickStiID);
    }

    void OnClickLoad() {
        HOOK(this);
        if (m_currentClickStiID > 0) SendChangeStiQuest(m_currentClickStiID);
    }

    void OnClickUnload() {
        HOOK(this);
        SendChangeStiQuest(0);
    }

    // With 0 it empties the hole.
    void SendChangeStiQuest(int mark) {
        HOOK(this, mark);
        if (mark != MarkInHole())
            send::StigmaLoadAndUnload(Session().m_currentHeroId, {{1 << Session().m_currentHoleIndex, mark}});
        else if (mark > 0)
            tips(AlreadyHere);
    }

    void ChangeStiBack() {
        HOOK(this);
        FeedBackTips(words::AllSet);
        RefreshData();
    }

    void OnClickClose() override {
        HOOK(this);
        BackLastResName();
        Screen::OnClickClose();
    }

    int m_currentClickStiID = 0;
    Ref<TipsStigmataMono> m_tips;
    std::vector<Ptr<StigmataData>> m_stigmataList;
    int m_currentWearStiID = 0; // as it was when the list was made
};
SCREEN(ChangeStigmaMono, KEEPS(ChangeStigmaMono, m_currentClickStiID, m_tips, m_stigmataList, m_currentWearStiID));
