// The exploration: the player gathers a team door by door and leads it down floor by floor. The server owns the run;
// this screen draws its record, sends the player's decisions, and shows each change as a short sequence.
//
// Its sources: the run itself, `_stage` for the figures behind the screen, `_cards` for the three doors, `_sequences`
// for timed animations, and `_drag` for touches on the stage.
#pragma once
#include "game/ui/kit/Screen.h"

#include <array>

namespace engine {
class Camera;
class PointerEvent;
} // namespace engine
namespace Tolvan::W5::Common {
struct ProtoExploreFloor;
struct ProtoExploreFloorOption;
struct ProtoTeam;
} // namespace Tolvan::W5::Common
struct CostData;

WIDGET_MAP(ExploremainpanelNode, "ExploreMainPanel", start, leftSelf, goon, rightChoose, rightEnemy, Reward,
           PreRewardShow, obj_info, lbl_maxRecord, start_explore_actTips, lbm_ticket, btn_ok, obj_option_0,
           obj_option_1, obj_option_2, spr_click_0, spr_click_1, spr_click_2, spr_terrainIcon_0, spr_terrainIcon_1,
           spr_terrainIcon_2, equipItemParent_0_0, equipItemParent_0_1, equipItemParent_1_0, equipItemParent_1_1,
           equipItemParent_2_0, equipItemParent_2_1, lbl_title_0, lbl_title_1, lbl_title_2, spr_title_0, spr_title_1,
           spr_title_2, lbl_desc_0, lbl_desc_1, lbl_desc_2, ui_eff_explorechoice_0, ui_eff_explorechoice_1,
           ui_eff_explorechoice_2, spr_choose, btn_confirm, btn_refresh, Pre_explore_actTips, lbl_floorNum, preItemGrid,
           lbl_gataTitle, lbl_gateDesc, btn_GoToBattle, btn_backHome, tipsShow, lbl_rewardTopTips, boxParent,
           btn_rewardBox, lbl_role_0, lbl_role_1, lbl_role_2, lbl_role_3, lbl_role_01, lbl_role_11, lbl_role_21,
           lbl_role_31, spr_enjoin, spr_dragRange, ui_eff_irongate, grid, ScrollView, ui_eff_selection,
           ui_eff_selectflash, ui_eff_parent, ui_eff_Infinitebox, ui_eff_Infinitebox_1);
WIDGET_MAP(ExplorebackgroundNode, "ExploreBackGround", maincam, before, self_00, self_01, self_02, self_03, enemy_00,
           enemy_01, enemy_02, enemy_03, self_tip00, self_tip01, self_tip02, self_tip03, spr_clickRange_0,
           spr_clickRange_1, spr_clickRange_2, spr_clickRange_3, midimg, middle1, middle2, farimg, further1);

class ExploreMainPanelMono : public Screen<ExploreMainPanelMono, ExploremainpanelNode> {
public:
    using Request = Tolvan::W5::Net::Request;
    using ProtoExploreFloor = Tolvan::W5::Common::ProtoExploreFloor;
    using ProtoExploreFloorOption = Tolvan::W5::Common::ProtoExploreFloorOption;
    using ProtoTeam = Tolvan::W5::Common::ProtoTeam;

    static constexpr ScreenInfo Info{
        .asset = "ExploreMainPanel", .title = 80432100, .background = "BACKGROUND_NONE", .music = Tol::SYS_bgm_other};
    static constexpr int Slots = 4, Cards = 3;

    void RegisterCallBack() override;
    void Start() override;
    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void OnOpening() override;
    void OnClickClose() override;
    void OnDestroy() override;

    // ---- the run
    void ActiveShowManage(); // draws the run's current state
    void CheckIndex();
    void UpdateExploreHeroInfo();
    void ShowStart();
    void OnClickTicket();
    void StartExplore();
    void RefreshBtnRefreshState();
    void OnClickRefresh();
    void ConfirmOKRefresh();
    void OnClickConfirmOption();
    void OnGotoBattle();
    void ShowReward();
    void OnClickReward();
    void ExploreFloorRewardBack(Ptr<Request> request);

    // ---- the stage
    void InitBackGround();
    void RefreshSelfHero();
    void RefreshSelfHeroOne(int slot);
    void AddSelfModelEnd(SceneObject& model, int slot, Ptr<HeroInfo> hero);
    Routine LoadModelAndPlayEnd(float seconds);
    void RefreshEnemy();
    void AddEnemyModelEnd(SceneObject& model, int slot, int actorId);
    static std::string GetAniName(int actorId, const std::string& name);
    void PlaySelfAni(int slot, const std::string& name, bool loop, const std::string& next = "");
    void PlayRoleChooseEff(int slot);
    Routine HideEffPlay();
    Routine ShowChoose(int slot); // highlights the slot of the hero whom an option concerns
    void PlayMoveAni();           // the march
    void ShowHalo();
    void HideHalo(bool all);
    void ResetLastCache();
    Ptr<HeroInfo> GetInitedHero(int heroId) const;

    // ---- the cards
    void ShowChoose();
    void RefreshPreReward();
    void OnClickOption(SceneObject& object);
    void ResetChoosetOption();
    Routine Wait(int card, bool show, float delay); // a card comes or goes with a flash
    void PlayShowOptionEff();
    Routine PlayShowOptionEff_Play();

    // ---- sequences
    void WaitPlay(bool on); // shows or hides the panel that blocks input
    Routine PlayUIOpenEff();
    Routine PlayOpenGataAni();
    void ExploreFloorEnterBack(Ptr<Request> request);
    Routine EnterBackPlay();
    void ExploreFloorChooseBack(Ptr<Request> request);
    Routine ChooseBackPlay();
    void ResetBackHome();
    Routine BackStartPlay();

    // ---- touches on the stage
    bool RayCastPlace(Vector2 position, int& slot) const;
    void OnPointerDownDelegate(engine::PointerEvent& event);
    void OnPointerBeginDragDelegate(engine::PointerEvent& event);
    void OnPointerDragDelegate(engine::PointerEvent& event);
    void OnPointerEndDelegate(engine::PointerEvent& event);
    void ExploreFloorSwapLocationBack(Ptr<Request> request);

    struct Ticket {
        int item = 0, count = 0;
        using Members = MEMBERS(Ticket, item, count);
    };
    Ticket m_ticketsSec, m_ticketsTh;
    int currentIndex = -1;    // of the selected option, from 1
    int m_playHeroID = 0;     // the hero who reacts to the chosen option
    int m_nextTeamIndex = -1; // the first free slot
    OrderedMap<int, Ptr<HeroInfo>> m_heroInfos;
    std::array<Ptr<HeroInfo>, Slots> m_myTeam;
    Ptr<ProtoTeam> m_team;
    Ref<SceneObject> m_ui_box;

    static constexpr std::array<int, Slots> m_selfOrder{250, 150, 200, 100}, m_enemyOrder{260, 160, 210, 110};
    std::array<Ref<SceneObject>, Slots> m_selfModels, m_enemyModels, m_selfHalo, m_enemyHalo;
    Ref<SceneObject> m_chooseEff, m_chooseEff_before, m_ui_eff_play;
    std::vector<int> enemylist;
    int m_loadingModelNum = 0; // figures still loading and animations still running
    Ref<engine::Camera> l_camera;
    Ref<ExplorebackgroundNode> m_backNode;
    RoutineHandle m_showChooseCoroutine;

    Ref<engine::PointerEvent> m_pointEventData; // the press being followed
    int downIndex = -1;
    Ref<Transform> _trans; // the figure being dragged
    Vector3 _vec3TargetScreenSpace, _vec3MouseScreenSpace, _vec3Offset, _vec3TargetWorldSpace;

private:
    static constexpr const char *OwnPoint = "self_0{0}", *FoePoint = "enemy_0{0}";
    static constexpr const char *OwnLabel = "lbl_role_{0}", *FoeLabel = "lbl_role_{0}1";

    static const ProtoExploreFloor& Run();
    static int TypeOf(const ProtoExploreFloorOption& option);
    static bool OffersRecruit();
    static Ptr<CostData> RefreshCost();
    const UINode& Numbered(std::string_view name, int number);
    SceneObject* Point(std::string_view name, int slot); // on the stage
    void HandOverTeam();
    void ShowOption(int card, const ProtoExploreFloorOption& option);
    void HideChooseEffs();
    void LoadModel(const std::string& name, SceneObject* point, Action<SceneObject&> arrived, Action<> failed);
    void Perform(int slot, int heroId, const std::string& animation);
    void FinishShow(float seconds);
    void ShowMenu(bool shown);
    bool Follows(const engine::PointerEvent& event) const;
    void SwapRefused(const Request& request);

    int run_ = 0; // counts resets, to recognise a figure of an earlier run that arrives late
    bool menuHidden_ = false;
    bool showsReward_ = false; // the player hasn't closed the chest's reward yet
};
