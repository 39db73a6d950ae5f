// One player's standing in the ranked exam, and their team. The player's own leads into the exam, the rankings and the
// line-up; another player's is only for viewing.
#include "engine/text/RichText.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/AniType.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/campaign/GoToBattleMono.h"
#include "game/screens/campaign/Teams.h"
#include "game/screens/exam/Belts.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/MeshRendererMask.h"
#include "game/ui/widgets/UIData.h"

using namespace Tolvan::W5::Common;

WIDGET_MAP(ExampanelNode, "ExamPanel", lbl_score, lbl_winNum, lbl_rankName, lbl_rankNum, spr_ranking,
           lbl_rankName_history, lbl_rankNum_history, spr_ranking_history, spineUICanvas, obj_playerName,
           lbl_playerName, btn_ranking_noActive, btn_shop_noActive, btn_ranking, btn_shop, btn_join, obj_selfShow,
           lbl_examNum, mask, control, obj_spinemask, obj_spinemask_1, obj_spineParent_dic_0, obj_spineParent_dic_1,
           obj_spineParent_dic_2, obj_spineParent_dic_3, obj_info_dic_0, obj_info_dic_1, obj_info_dic_2, obj_info_dic_3,
           lbl_name_dic_0, lbl_name_dic_1, lbl_name_dic_2, lbl_name_dic_3, lbl_lv_dic_0, lbl_lv_dic_1, lbl_lv_dic_2,
           lbl_lv_dic_3, btn_spine_dic_0, btn_spine_dic_1, btn_spine_dic_2, btn_spine_dic_3, ui_eff_assessment1_parent,
           ui_eff_assessment1, ui_eff_assessment2_parent, ui_eff_assessment2);

namespace {
enum { OwnTitle = 80420013, OthersTitle = 80420034, RankIs = 80420024, TriesLeft = 80420025 };
constexpr int FirstTeam = 1;
constexpr const char* HonourShop = "2";

// The name of the hero's figure; "" if the tables lack a part of it.
std::string ModelOf(const ActorData& actor, const ProtoHero& hero) {
    auto& tables = Tol::inst().dataManager;
    auto& show = tables.TryGet<ActorshowData>(actor.actorShowId);
    if (!show) return "";
    auto& outfit = tables.TryGet<FashionData>(hero.FashionId > 0 ? hero.FashionId : show->fashionID);
    auto& weapon = tables.TryGet<WeaponData>(hero.Weapon);
    return outfit && weapon ? Format("{0}_{1}_{2}", show->roleBefore, outfit->resources, weapon->code) : "";
}
} // namespace

class ExamPanelMono : public Screen<ExamPanelMono, ExampanelNode> {
public:
    static constexpr ScreenInfo Info{
        .asset = "ExamPanel", .background = "uibg_homebackground", .music = Tol::SYS_bgm_other};

    int TitleId() const override {
        HOOK_RETURN(this);
        return m_isSelf() ? OwnTitle : OthersTitle;
    }
    std::string BGEffName() const override {
        HOOK_RETURN(this);
        return "ui_eff_cardshow2";
    }
    bool m_isSelf() const {
        HOOK_RETURN(this);
        return belts::Record().PlayerId == DataCenter::UserId();
    }

    void Start() override {
        HOOK(this);
        Session().m_enemyTeam = {};
        Owner().GetOrAdd<GoToBattleMono>();
        if (auto& chapter = Tol::inst().GetExcelData<ChapterData>(Tol::m_chapterCVCId)) m_teamid = chapter->team;
        counted_ = Counted();
        ShowRecord();
        if (m_isSelf())
            ShowOwn();
        else
            ShowRival();
        ShowTeam();
    }

    void OnOpened() override {
        HOOK(this);
        Screen::OnOpened();
        Notify(NotifyConst::LOADING_HIDE);
        if (belts::Told()->Int32_0 != BeltChangeType::None) open("ExamResultPanel");
    }

    void OnUpdate() override {
        HOOK(this);
        Screen::OnUpdate();
        const int now = Counted();
        if (now > counted_) Session().m_examTimes = now; // the attempts are renewed at midnight
        counted_ = now;
        n.lbl_examNum.text(TriesLeft, Session().m_examTimes);
    }

    void OnClickClose() override {
        HOOK(this);
        const std::string back = std::exchange(Session().m_examPanelBackGUI, "");
        GUIScreenManager::ShowScreen(back.empty() ? "HomePanel" : back, {}, this);
        Screen::OnClickClose();
    }

    // ---- what it shows

    void ShowRecord() {
        HOOK(this);
        const ProtoRank record = belts::Record();
        n.lbl_score.text("{0}", record.Score);
        n.lbl_winNum.text("{0}", record.WinningStreak);
        belts::Show(record.Belt, n.lbl_rankName, n.spr_ranking);
        n.lbl_rankNum.text(RankIs, record.Rank);
        belts::Show(record.MaxBelt, n.lbl_rankName_history, n.spr_ranking_history);
        n.lbl_rankNum_history.text(RankIs, record.MaxRank);
        TolvanExtensions::CanvasSort(*n.spineUICanvas.SceneObject(), LayerSortingOrder() + 10);
        for (auto* others : {&n.obj_playerName, &n.btn_ranking_noActive, &n.btn_shop_noActive})
            others->show(!m_isSelf());
        for (auto* own : {&n.btn_ranking, &n.btn_shop, &n.btn_join, &n.obj_selfShow, &n.lbl_examNum})
            own->show(m_isSelf());
    }

    void ShowOwn() {
        HOOK(this);
        auto& shown = Session().m_protoTeam;
        for (int id : {FirstTeam, m_teamid})
            if (const auto team = teams::Saved(id)) shown = team;
        if (shown) m_teamIds = teams::Of(shown);
        reveal::Tap(n.btn_join, [this] { OnClickJoin(); });
        reveal::Tap(n.btn_ranking, [this] { OnClickRanking(); });
        reveal::Tap(n.btn_shop, [this] { OnClickShop(); });
    }

    void ShowRival() {
        HOOK(this);
        const auto rival = belts::Told()->Rival;
        if (!rival) return;
        m_teamIds.emplace();
        std::copy_n(rival->HeroLocs.begin(), std::min(rival->HeroLocs.size(), m_teamIds->size()), m_teamIds->begin());
        n.lbl_playerName.text(engine::WithoutMarkup(TolvanExtensions::FinalName(*rival)));
    }

    void ShowTeam() {
        HOOK(this);
        if (!m_teamIds) engine::LogError("{0} no cvc Team", belts::Record().PlayerId);
        for (int slot = 0; slot < 4; ++slot) ShowHero(slot, m_teamIds ? (*m_teamIds)[slot] : 0);
    }

    void ShowHero(int slot, int heroId) {
        HOOK(this, slot, heroId);
        auto& actor = Tol::inst().dataManager.TryGet<ActorData>(heroId);
        const auto hero = actor ? HeroOf(heroId) : nullptr;
        At("obj_info_dic_{0}", slot).show(bool(hero));
        if (!hero) return;
        At("lbl_name_dic_{0}", slot).text(actor->NameByWord());
        At("lbl_lv_dic_{0}", slot).text("{0} {1}", Tol::inst().Word(words::Level), hero->Level);
        const UINode& button = At("btn_spine_dic_{0}", slot);
        GetUIData(*button.SceneObject()).data = heroId;
        if (m_isSelf()) button.click([this] { OnClickHero(); });
        if (const std::string model = ModelOf(*actor, *hero); !model.empty())
            AddChild(
                model, At("obj_spineParent_dic_{0}", slot).SceneObject().get(),
                {this, [=, this](Ref<SceneObject> figure, const Value::List&) { AddModelEnd(*figure, slot, heroId); }});
    }

    void AddModelEnd(SceneObject& figure, int slot, int heroId) {
        HOOK(this, figure, slot, heroId);
        FigureShelf::Place(figure, {.order = LayerSortingOrder() + (slot == 0 ? 3 : 7 - slot)});
        PlaySkeletonAni(&figure, 0, TolvanExtensions::GetActorAniName(heroId, AniType::IDLE2), true);
        figure.GetOrAdd<MeshRendererMask>();
    }

    // ---- what it does

    void OnClickJoin() {
        HOOK(this);
        Owner().Send("JoinCVC");
    }

    void OnClickRanking() {
        HOOK(this);
        reply(OperationCode::GetExamMyGroupRank, [this](auto request) { GetMyGroupRankBack(request); });
        send::GetExamMyGroupRank();
    }

    void GetMyGroupRankBack(Ptr<Tolvan::W5::Net::Request> request) {
        HOOK(this, request);
        UnRegisterDataProccessCallBack(OperationCode::GetExamMyGroupRank);
        Session().m_myGroupRankReq = request;
        GUIScreenManager::ShowScreen("RankCVCPanel", {}, this);
    }

    void OnClickShop() {
        HOOK(this);
        GUIScreenManager::ShowScreen(
            "ShopNewPanel", [](Ref<GUIScreen> shop) { shop->DemandOpen(HonourShop); }, nullptr, true);
    }

    void OnClickHero() {
        HOOK(this);
        Session().SaveBackGUI("LineUpPanel", Info.asset);
        GUIScreenManager::ShowScreen("LineUpPanel", {}, this);
    }

    int m_teamid = 0;
    std::optional<teams::Heroes> m_teamIds;

private:
    // The attempts left according to the account's record. A server may send that number only when it changes.
    static int Counted() {
        const auto& user = DataCenter::Instance()->User;
        return user ? user->ExamTimes : 0;
    }
    int counted_ = 0;

    const UINode& At(const char* name, int slot) { return Numbered(*GetNode<ExampanelNode>(), name, slot); }

    // Level, outfit and weapon of a hero of the shown player; null for one that they lack.
    Ptr<ProtoHero> HeroOf(int id) const {
        if (!m_isSelf()) {
            const auto rival = belts::Told()->Rival;
            return rival && rival->Heros.contains(id) ? rival->Heros.at(id) : nullptr;
        }
        const auto own = GetHeroInfo(id);
        if (!own) return nullptr;
        auto hero = engine::New<ProtoHero>();
        hero->Level = own->Level;
        hero->FashionId = own->FashionId;
        hero->Weapon = own->Weapon;
        return hero;
    }
};
SCREEN(ExamPanelMono, KEEPS(ExamPanelMono, m_teamid, m_teamIds));
