// The last screen before the mission in DataCache::missionID. The team and its foes face each other on a stage in the
// scene behind the screen; around it are the medals, the drops, a hint at the odds, and the start button.
#pragma once
#include "game/ui/kit/Screen.h"

#include <array>

class PreLoad;
namespace engine {
class Camera;
}
namespace Tolvan::W5::Common {
struct ProtoTeam;
}

WIDGET_MAP(ReadypanelNode, "ReadyPanel", lbl_sectiontitle, spr_sectiontitle, lbl_cost, btn_startbattle,
           btn_startbattle_gray, btn_teamConfig, btn_achievementDetail, spr_achievement_0, spr_achievement_1,
           spr_achievement_2, spr_achievement_3, spr_achievement_4, spr_achievement_5, spr_destroypart_1,
           spr_destroypart_2, spr_destroypart_3, spr_destroypart_4, spr_destroypart_5, obj_nothingBreaks,
           obj_dropitemgrid, spr_missionTips, lbl_title, lbl_perdesc, obj_nameParent, MyNameStyle, EnemyNameStyle);
WIDGET_MAP(ReadybackgroundNode, "ReadyBackGround", self_00, self_01, self_02, self_03, enemy_00, enemy_01, enemy_02,
           enemy_03, maincam);
WIDGET_MAP(MynamestyleNode, "MyNameStyle", lbl_myName, lbl_myLv, spr_my_destroypart, spr_star_1, spr_star_2, spr_star_3,
           spr_star_4, spr_star_5, spr_star_6);
WIDGET_MAP(EnemynamestyleNode, "EnemyNameStyle", lbl_enemyName);

class ReadyMono : public Screen<ReadyMono, ReadypanelNode> {
public:
    using Request = Tolvan::W5::Net::Request;
    static constexpr int Title = 80110051, Slots = 4;
    static constexpr ScreenInfo Info{.asset = "ReadyPanel", .title = Title, .background = "BACKGROUND_NONE"};

    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void OnOpening() override;
    void OnOpened() override;
    void OnDestroy() override;

    // ---- the mission
    void Init();
    Routine FitTitle();
    Routine LoadBattle(); // preloads it while the player looks at the teams
    void RefreshBtnState();
    void ShowAchieves();
    void SetDropGrid();
    void BackSectionRank(Ptr<TolvanEngine::Net::HttpRequest> request);

    // ---- the stage
    void GetTeamBack(Ptr<Request> request);
    void SaveTeamBack(Ptr<Request> request);
    void SetTeamMembers();
    void AddMyModel(int slot, int heroId);
    void AddSelfModelEnd(SceneObject& model, int slot, int heroId);
    void RefreshMyNameStyle(int slot, int heroId);
    void SetEnemyList();
    void ShowEnemyWig();
    void AddEnemyModelEnd(SceneObject& model, int slot, int actorId);
    void RefreshEnemyNameStyle(int slot, int actorId);

    // ---- buttons
    void ClickEnterBattle();
    void OpenBattleTeamPanel();
    void ClickAchievementDetail();
    void OnClickClose() override;

    Ptr<MissionData> sectiondata() const;
    Ptr<Tolvan::W5::Common::ProtoTeam> prot() const;
    void Setprot(Ptr<Tolvan::W5::Common::ProtoTeam> team);

    Ref<ReadybackgroundNode> m_backNode;
    Ref<engine::Camera> l_camera;
    int teamid = 0, m_totalLevel = 0;
    Vector3 m_nameDownPos{0, -0.3f, 0};
    std::array<int, Slots> m_selfOrder{250, 150, 200, 100}, m_enemyOrder{260, 160, 210, 110};
    std::array<Ref<SceneObject>, Slots> m_myModels, m_enemyModels;
    std::array<Ref<SceneObject>, Slots> m_myShowEffs, m_enemyShowEffs;
    std::array<Ref<MynamestyleNode>, Slots> myNameStyles;
    std::array<Ref<EnemynamestyleNode>, Slots> enemyNameStyles;
    std::vector<int> enemylist; // each actor once, bosses first

private:
    Ptr<PreLoad> battle_;

    const UINode& Part(std::string_view name, int number);
    SceneObject* Point(std::string_view name, int slot); // on the stage
    // Puts a figure on a point of the stage, replacing the one there; "" only removes that. `arrived` gets the figure.
    void Stage(std::string_view name, int slot, const std::string& model, Action<SceneObject&> arrived = {});
    SceneObject& MakePlate(const UINode& pattern, SceneObject& point, int place);
};
