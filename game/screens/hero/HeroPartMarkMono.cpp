// The tab of the hero screen with the six holes for marks, and the chain that those marks form.
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/hero/BaseHeroPart.h"
#include "game/screens/hero/HeroPanelMono.h"
#include "game/screens/hero/HeroRules.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/widgets/UIData.h"

// The widgets of a hole end in its number.
WIDGET_MAP(Hero_MarkpartNode, "Hero_MarkPart", btn_suitstigma, btn_unload, btn_caststigma, spr_bodyBack, noactive,
           lbl_markSuitName, lbl_markSuitName_down, lbl_markSuitDesc_down, spr_markSuitName, obj_holeeff, ScrollView);

static constexpr int Holes = 6, OpensAtWord = 80180000;

class HeroPartMarkMono : public HeroPart<Hero_MarkpartNode> {
public:
    Ptr<ActorbreachData> m_actorbreachData;
    bool m_canClickUnload = false; // a hole is filled

    void OnCreate() override {
        HOOK(this);
        HeroPart::OnCreate();
        n.btn_suitstigma.click([this] { OnClickMarkSuit(); });
        n.btn_unload.click([this] { OnClickUnload(); });
        n.btn_caststigma.click([this] { OnClickMarkDev(); });
        reply(OperationCode::StigmataLoadAndUnload, [this](auto request) { ChangeStiBack(request); });
    }

    void RefreshShow(int heroID) override {
        HOOK(this, heroID);
        HeroPart::RefreshShow(heroID);
        Show();
    }

    void ChangeStiBack(Ptr<Tolvan::W5::Net::Request> request) {
        HOOK(this, request);
        Show();
    }

    void Show() {
        HOOK(this);
        const auto hero = m_heroInfo();
        GetActorBreachData(hero->Id, hero->Star, nullptr, m_actorbreachData);
        auto& show = Tol::inst().GetExcelData<ActorshowData>(hero->Prototype->actorShowId);
        n.spr_bodyBack.freshSprite(show && show->gender != 0 ? "hero_mark_1" : "hero_mark_0");
        RefreshHISBoard();
    }

    void RefreshHISBoard() {
        HOOK(this);
        const auto hero = m_heroInfo();
        m_canClickUnload = false;
        for (int i = 0; i < Holes; ++i) {
            const int mark = IsOpen(i) ? hero->StigmataInfo.GetHoleStigmata(i) : 0;
            m_canClickUnload |= mark != 0;
            LayStigmaHole(i, !IsOpen(i), mark);
        }
        auto& chain = Tol::inst().GetExcelData<StigmatacombiData>(std::max(0, hero->StigmataInfo.ChainId));
        n.noactive.show(!chain);
        for (auto* part : {&n.lbl_markSuitDesc_down, &n.lbl_markSuitName_down, &n.lbl_markSuitName, &n.obj_holeeff,
                           &n.spr_markSuitName})
            part->show(bool(chain));
        if (!chain) return;
        PlayUISkeletonAni(n.obj_holeeff.SceneObject().get(), 0, Format("loop{0}", chain->combinationNum - 2), true);
        n.lbl_markSuitName.text(chain->NameByWord());
        n.lbl_markSuitName_down.text(chain->NameByWord());
        n.lbl_markSuitDesc_down.text(chain->DescribeByWord());
    }

    void LayStigmaHole(int index, bool islock, int stid) {
        HOOK(this, index, islock, stid);
        auto part = [&](const char* pattern) { return Numbered(Widgets(), pattern, index); };
        const auto button = part("btn_mark_{0}").SceneObject();
        GetUIData(*button).m_int_1 = index;
        UINode(*button).click([this, button] { OnClickHoleBtn(*button); });

        auto& mark = Tol::inst().GetExcelData<StigmataData>(stid);
        const bool empty = !islock && !mark;
        part("hole{0}").show(!islock);
        part("spr_stigmata_{0}").show(!empty).freshSprite(mark ? mark->ico : "heroinfo_spr_stigmalock");
        part("spr_stigmaicon_{0}").show(bool(mark));
        if (mark) part("spr_stigmaicon_{0}").freshSprite(mark->ico);
        part("spr_mark_quality_{0}").show(bool(mark)).sprite(Format("mark_quality_{0}", mark ? mark->quality : 0));
        part("spr_stigmalvmark_ray_{0}")
            .sprite(mark ? Format("heroinfo_spr_stigmalv{0}", mark->quality) : "heroinfo_spr_stigmaempty");
        part("ui_eff_stigmataplus_{0}").show(empty && heroes::Joined(m_heroInfo()) && OwnsAMark());
        ShowStar(index, mark ? mark->star : 0);
    }

    void ShowStar(int index, int star) {
        HOOK(this, index, star);
        for (int s = 1; s <= 6; ++s)
            Numbered(Widgets(), "spr_star_{0}_{1}", s, index)
                .show(star >= s)
                .sprite(s <= star - 6 ? "common_star_2" : "common_star_1");
    }

    void OnClickHoleBtn(SceneObject& button) {
        HOOK(this, button);
        const int hole = GetUIData(button).m_int_1;
        if (IsOpen(hole)) {
            Tol::inst().dataCache->m_currentHoleIndex = hole;
            return heroPanelMono->Leave("ChangeStigmaPanel");
        }
        const auto stars = heroes::Rows<ActorbreachData>(
            [&](auto& row) { return row.actorId == m_currentHeroID && row.stigmataNum == hole + 1; });
        if (!stars.empty())
            tips(OpensAtWord, std::ranges::min(stars, {}, [](auto& row) { return row->id; })->showLevel);
    }

    void OnClickMarkSuit() {
        HOOK(this);
        heroPanelMono->Leave("WearStiChainPanel");
    }

    void OnClickMarkDev() {
        HOOK(this);
        heroPanelMono->Leave("StiMarkDevPanel");
    }

    void OnClickUnload() {
        HOOK(this);
        if (m_canClickUnload)
            send::StigmaLoadAndUnload(m_currentHeroID, {{1, 0}, {2, 0}, {4, 0}, {8, 0}, {16, 0}, {32, 0}});
    }

private:
    bool IsOpen(int hole) const { return m_actorbreachData && hole < m_actorbreachData->stigmataNum; }
    static bool OwnsAMark() {
        const auto& groups = DataCenter::Instance()->ItemCache;
        const auto marks = groups.find(DataCenter::ItemGroup::Stigmata);
        return marks != groups.end() && !marks->second.empty();
    }
};
CLASS(HeroPartMarkMono, Base<BaseHeroPart>, KEEPS(HeroPartMarkMono, m_actorbreachData, m_canClickUnload));
