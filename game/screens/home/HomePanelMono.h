// The lobby: one of the player's heroes on the quay, the buttons to every part of the game with their red dots, and the
// banners of current events. It is rebuilt each time the player comes home.
#pragma once
#include "game/ui/kit/Screen.h"

class GUIElementList;
class MorloScrollSnap;
struct ActivitymainData;
struct EffData;
struct FashionData;

namespace engine {
class ToggleGroup;
}

WIDGET_MAP(HomepanelNode, "HomePanel", lbl_pvpRank, lbl_fightProgress, spr_activityBanner, ui_eff_activeflash,
           btn_fight, btn_pvp, btn_support, btn_explore, spr_girl_show, SpineShowParent, btn_activity, btn_checkIn,
           btn_develop, btn_markdev, btn_friend, btn_hero, btn_mail, btn_shop, btn_supply, btn_task, btn_wareHouse,
           btn_moveTouch, btn_left, btn_right, btn_spineChange, point_camp, spr_camp, btn_camp, obj_worldFlag,
           spr_worldFlag, point_mail, lbl_mailNum, point_task, point_wareHouse, lbl_wareHouseBoxNum, BannerToggle,
           Banner_ScrollView, point_activity, lbl_activityTime, BannerGrid, UnderTaskGroup, point_hero, point_friend,
           point_develop, btn_develop_actTips, point_markdev, btn_markdev_actTips, point_shop, btn_shop_actTips,
           btn_supply_actTips, point_supply, RightTaskGroup, lbl_bannerDesc, point_pvp, btn_pvp_actTips,
           btn_explore_actTips, point_support, btn_fight_actTips, ui_eff_Challenge, LeftTaskGroup, ui_eff_activelight,
           obj_ActivityEntry);

class HomePanelMono : public Screen<HomePanelMono, HomepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "HomePanel", .background = "BACKGROUND_NONE", .music = Tol::SYS_bgm_home};
    std::string BGEffName() const override;

    void Start() override;
    void OnOpening() override;
    void OnOpened() override;
    void Update() override;
    void onGUILayerTypeChanged(GUILayerType newLayer) override;
    void OnDestroy() override;

    void AutoOpenCheckIn();                  // finds out whether the player has checked in today
    void OnClickNotice(SceneObject& button); // for a template that has such a button

    // ---- red dots
    void RefreshPoint_Mail(const Value::List& args = {});
    void RefreshPoint_Task(const Value::List& args = {});
    void RefreshWareHouse_Supply();
    void UIRefreshCamp(const Value::List& args = {});

    // ---- events
    void Banner();
    void InitBanner();
    void RefreshUIBanner();
    void BannerToggleClick(bool on);
    void OnClickBanner(SceneObject& page);
    Routine AutoSnapBanner();
    void RefreshWorldCup(int activityMainId); // the flag of the team that the player cheers for
    void WorldCupMineBack(Ptr<TolvanEngine::Net::HttpRequest> request);

    Ref<MorloScrollSnap> BannerSnap;
    Ref<engine::ToggleGroup> BannerToggleGroup;
    Ref<GUIElementList> BannerToggleList;
    int AutoSnapinterval = 15; // seconds that each banner stays
    float Snaptimedelta = 0;

    // ---- the hero
    void ChangePicture(int index); // wraps around at either end of the list
    void PlayActorSound();

    std::vector<int> actorIdList;
    int actorIndex = 0;
    Ptr<ActorshowData> l_actorShow;
    Vector2 pos_girl_show;    // where a still picture comes to rest
    bool m_isLoading = false; // a change is in progress; others are ignored
    double lastShowBtnTime = 0;

private:
    void MakeWayForPages();
    void ShowProgress();
    void BindEntries();
    void Leave(const char* screen); // opens it in place of the lobby
    void Jump(const std::string& link);

    void ShowActivity(const ActivitymainData& row);
    void ShowPages(const std::vector<Ptr<ActivitymainData>>& rows);
    void PageSettled(Ref<SceneObject> page);

    void StartHero();
    void ShowStill(const FashionData& outfit);
    void ShowModel(const Ptr<EffData>& model);

    RoutineHandle pageTurner_;
    bool covered_ = false; // by a page
};
