// The levels of the chain that DataCache::m_stiMarks names. One button puts all marks of a level into the hero's holes.
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/HeroInfo.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/equip/ChainScreen.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

WIDGET_MAP(StimarkdetailspanelNode, "StiMarkDetailsPanel", leftBtnGroup_Parent, lbl_combiName, lbl_combiDesc, btn_dev,
           equipItemParent_0, equipItemParent_1, equipItemParent_2, equipItemParent_3, equipItemParent_4,
           equipItemParent_5, spr_lineBg, spr_upLine, spr_downLine, goon);

namespace {
enum { Title = 80130063, TooFewHoles = 80001150, MarkMissing = 80001151 };
} // namespace

class StiMarkDetailsPanelMono : public ChainScreen<StiMarkDetailsPanelMono, StimarkdetailspanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "StiMarkDetailsPanel", .title = Title};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {LeftbtngroupNode::Asset, "StiMarkItem"};
    }

    void RegisterCallBack() override {
        HOOK(this);
        reply(OperationCode::StigmataLoadAndUnload, [this](auto) { StigmataLoadAndUnloadBack(); });
        n.btn_dev.click([this] { OnClickUse(); });
        InitData();
    }

    void InitData() override {
        HOOK(this);
        ReadHero();
        m_stiCombis = ChainFit::Levels();
        std::erase_if(m_stiCombis, [](auto& level) { return level->stigmataId != Session().m_stiMarks[0]; });
    }

    void BtnGroupSetting() override {
        HOOK(this);
        const auto choose = LeftBtnGroupMono::Handler::Of<&StiMarkDetailsPanelMono::ClickTag>(this);
        SceneObject* wanted = nullptr;
        for (auto& level : m_stiCombis) {
            SceneObject* tab = gear::AddTab(*m_leftBtnGroup, choose, level->nameId);
            if (!tab) continue;
            GetUIData(*tab).data = level;
            if (!wanted || level->id == Session().m_stiMarks[1]) wanted = tab;
        }
        if (wanted) m_leftBtnGroup->OnClickBtn(*wanted);
    }

    void ClickTag(Ref<SceneObject> tab) {
        HOOK(this, tab);
        m_currentCombi = RecordOf<StigmatacombiData>(GetUIData(*tab).data);
        RefreshShow();
    }

    void RefreshShow() {
        HOOK(this);
        const auto fit = ChainFit::Of(m_currentCombi->combinationContent, dic_stigmaHave, ChainFit::Prefer::First);
        l_showArray = fit.pick;
        IsEnoughHole = abdata && abdata->stigmataNum >= fit.holes;
        IsCanUse = fit.Complete();
        n.lbl_combiName.text(m_currentCombi->nameId);
        n.lbl_combiDesc.text(m_currentCombi->describeId);
        for (int hole = 0; hole < ChainFit::Holes; ++hole) {
            auto& host = Numbered(*GetNode<StimarkdetailspanelNode>(), "equipItemParent_{0}", hole);
            if (!host || !host.show(hole < fit.holes) || fit.Shown(hole) == 0) continue;
            EquipItemShow(host.SceneObject().get(), fit.Shown(hole), 0, true);
            gear::ShowAvailable(*host.SceneObject(), fit.pick[size_t(hole)] != 0);
        }
        n.btn_dev.grey(!IsCanUse);
    }

    bool UsingCombi() const {
        HOOK_RETURN(this);
        const auto hero = gear::Hero();
        if (!hero || !m_currentCombi || hero->StigmataInfo.ChainId != m_currentCombi->id) return false;
        for (int hole = 0; int mark : l_showArray)
            if (const int worn = hero->StigmataInfo.GetHoleStigmata(hole++); mark > 0 && mark != worn) return false;
        return true;
    }

    void OnClickUse() {
        HOOK(this, UIEventListener::Clicked());
        if (!IsEnoughHole) return tips(TooFewHoles);
        if (!IsCanUse) return tips(MarkMissing);
        if (UsingCombi()) return tips(words::AllSet);
        OrderedMap<int, int> marks;
        for (size_t hole = 0; hole < l_showArray.size() && l_showArray[hole] != 0; ++hole)
            marks[1 << hole] = l_showArray[hole];
        send::StigmaLoadAndUnload(Session().m_currentHeroId, marks);
    }

    void StigmataLoadAndUnloadBack() {
        HOOK(this);
        FeedBackTips(words::AllSet);
    }

    void OnClickClose() override {
        HOOK(this);
        Screen::OnClickClose();
        GUIScreenManager::ShowScreen("WearStiChainPanel", {}, this);
    }

    std::vector<Ptr<StigmatacombiData>> m_stiCombis;
    Ptr<StigmatacombiData> m_currentCombi;
    bool IsCanUse = false; // the hero has all marks of the level
    bool IsEnoughHole = false;
    std::array<int, ChainFit::Holes> l_showArray{}; // the mark for each hole, or 0
};
SCREEN(StiMarkDetailsPanelMono, KEEPS(StiMarkDetailsPanelMono, m_stiCombis, m_currentCombi, IsCanUse, IsEnoughHole,
                                      l_showArray, m_leftBtnGroup, abdata, dic_stigmaHave));
