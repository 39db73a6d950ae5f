#include "game/battle/view/BattleCenter.h"
#include "engine/script/HookKept.h"

#include "engine/base/Strings.h"
#include "engine/content/Template.h"
#include "engine/cutscene/Cutscene.h"
#include "engine/object/Game.h"
#include "engine/object/Layers.h"
#include "engine/picture/Camera.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "game/assets/loading/PreLoad.h"
#include "game/battle/Battle.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/HeroInfo.h"
#include "game/facade/StartTestData.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ScreenExtensions.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(BattleCenter, Base<BaseMono>,
      KEEPS(BattleCenter, uiRoot, uiCanvas, skillCanvas, hitCan, mainCamera, zeroParent, mapMask, m_breakMask, flash,
            m_battlePanelMono, list_map, normalColor, hideColor, m_cameraOrthoSize, slowMoveRange, savedcampos),
      Member<&BattleCenter::isShowTime>, Member<&BattleCenter::isShowCamera>, Member<&BattleCenter::isSkillPlay>,
      Call<&BattleCenter::WorldToUIPosition>, Call<&BattleCenter::NomalCamera>, Call<&BattleCenter::NomalCameraNoAni>,
      Call<&BattleCenter::CamShakeEffect>, Call<&BattleCenter::FlashPlay>, Call<&BattleCenter::ShowAllNormal>,
      Call<&BattleCenter::BlackCamera>);

std::vector<std::string> BattleCenter::UsualAssets() {
    std::vector<std::string> names{"audio_ui_onclick_2", "audio_ui_onclick_3"};
    for (const char* outline : {"moveb", "movej"})
        for (const char* piece : {"1", "2", "3", "4", "2_1"}) names.push_back(std::string(outline) + piece);
    names.push_back("movej0");
    for (const char* piece : {"1", "2", "3", "4"}) names.push_back(std::string("moveTips") + piece);
    for (const char* aim : {"0", "1", "2", "3", "0_1", "1_1", "2_1"}) names.push_back(std::string("skillTip_") + aim);
    for (int set : {1011, 1006, 1002, 1005, 1008, 1001})
        for (int digit = 0; digit < 10; ++digit) names.push_back(Format("num_{0}_{1}", set, digit));
    for (const char* word : {"num_1006__cn", "num_1008__cn", "num_1011__cn", "num_1001_crit__cn", "num_1002_crit__cn",
                             "num_1011_crit__cn"})
        names.push_back(TolvanExtensions::ResNameByLanguage(word));
    names.insert(names.end(), {"BattleTipsPanel", "currentDownTip", "t_eff1_movelight", "t_eff_opening", "HitNum", "AI",
                               "BattleCutScene", "battlePanel"});
    return names;
}

static std::vector<int> HeroesOf(const MissionData& mission) {
    Tol& tol = Tol::inst();
    if (mission.chapter == 0) {
        auto& trial = tol.GetExcelData<SysconfData>(tol.m_StartTestData ? tol.m_StartTestData->GetPlayerConfigId() : 0);
        return trial ? Lenient::Numbers(trial->value) : std::vector<int>{};
    }
    std::vector<int> heroes;
    for (auto& hero : tol.dataCache->m_myTeam)
        if (hero) heroes.push_back(hero->Id);
    return heroes;
}

void BattleCenter::BuildScene() {
    HOOK();
    if (auto scene = engine::Assets::Load<engine::Template>("BattleCenter"))
        scene->Copy();
    else
        SceneObject::Make("BattleCenter").Add<BattleCenter>();
}

void BattleCenter::Start() {
    HOOK(this);
    Tol::inst().battleCenter = this;
    Tol::inst().m_battleStatistics = battle.New<BattleStatistics>();
    m_preLoad = std::make_shared<PreLoad>(this);
    engine::Game::SetScreenSleep(false);
    Tol::inst().Init(Action<>::Of<&BattleCenter::PreLoadBattle>(this));
}

void BattleCenter::PreLoadBattle() {
    HOOK(this);
    for (auto& name : UsualAssets()) m_preLoad->AddPreLoadName(name);
    if (auto& mission = Tol::inst().GetExcelData<MissionData>(Tol::inst().dataCache->missionID)) {
        m_preLoad->AddPreLoadName(mission->backGround);
        if (!mission->openShow.empty() || !mission->endshow.empty()) m_preLoad->AddPreLoadName("DialogStoryPanel");
        for (int hero : HeroesOf(*mission)) CheckRoleSkillRes(hero);
    }
    m_preLoad->StartPerLoad(Action<>::Of<&BattleCenter::PreLoadEnd>(this)); // not called if the scene is gone by then
}

void BattleCenter::CheckRoleSkillRes(int actorID) {
    HOOK(this, actorID);
    for (auto& name : AssetsOfHero(actorID)) m_preLoad->AddPreLoadName(name);
}

std::vector<std::string> BattleCenter::AssetsOfHero(int actorID) {
    std::vector<std::string> names;
    const Tol& tol = Tol::inst();
    auto& actor = tol.GetExcelData<ActorData>(actorID);
    if (!actor) return names;

    if (Ptr<FashionData> outfit; TolvanExtensions::GetFashionData(actor.get(), outfit) && outfit) {
        if (outfit->skillSpineID <= 0)
            names.push_back(outfit->skillShow);
        else if (auto& pose = tol.GetExcelData<EffData>(outfit->skillSpineID))
            names.push_back(pose->effModel);
    }
    if (auto& show = tol.GetExcelData<ActorshowData>(actor->actorShowId)) {
        std::vector<int> voices = Lenient::Numbers(show->clickAudio);
        if (show->aoyiAudio > 0) voices.insert(voices.begin(), show->aoyiAudio);
        for (int voice : voices)
            if (auto& sound = tol.GetExcelData<SoundData>(voice)) names.push_back(sound->cn);
    }

    if (actor->skillId1.find('|') != std::string::npos)
        engine::LogError("{0} = error == skillId1 : {1}", actorID, actor->skillId1);
    else if (!actor->skillId1.empty())
        if (auto& skill = tol.GetExcelData<SkillData>(engine::ToInt(actor->skillId1)))
            BattleCache::Inst().CheckSkillEffRes(Lenient::Numbers(skill->skillEff), names);
    return names;
}

void BattleCenter::PreLoadEnd() {
    HOOK(this);
    m_cameraOrthoSize = 3.75f;
    m_battlePanelMono = dynamic_cast<BattlePanelMono*>(GUIScreenManager::GetScreenFromName("battlePanel").get());
    if (m_battlePanelMono) {
        uiRoot = &m_battlePanelMono->Owner();
        uiCanvas = uiRoot->Find("uiCanvas");
        skillCanvas = uiRoot->Find("skillCanvas");
        hitCan = uiRoot->Find("hitCan");
    }
    flash = GetSelfChildComponent<engine::SpriteRenderer>("flash");
    if (flash) {
        flash->color = hideColor;
        flash->Owner().SetActive(false);
    }
    isSkillPlay = false;
    GUIScreenManager::ShowScreen("BattleTipsPanel");
    Owner().Add<NodeManager>();
}

void BattleCenter::OnDestroy() {
    HOOK(this);
    Tol& tol = Tol::inst();
    engine::Game::SetScreenSleep(true);
    BattleCache::Inst().RemoveBattleHitNum();
    if (tol.battleManager) DestroyNow(tol.battleManager.get()); // it must take no further step without the scene
    if (m_preLoad) m_preLoad->Unload();
    // The camera of the screens outlives the battle, which may end in the middle of a show.
    if (auto camera = uiCamera(); camera && !camera->Sees(engine::LayerUI)) ShowUICamera();
    m_battlePanelMono = nullptr;
    tol.battleCenter = nullptr;
    tol.m_battleStatistics = nullptr;
    BaseMono::OnDestroy();
}

Vector3 BattleCenter::WorldToUIPosition(Vector3 worldPosition) {
    HOOK_RETURN(this, worldPosition);
    auto* canvas = uiCanvas ? uiCanvas->GetInParents<engine::Canvas>(true) : nullptr;
    auto* camera = mainCamera ? mainCamera.get() : engine::Camera::Main();
    if (auto director = Tol::inst().battleManager; director && director->m_Cutscene && director->m_Cutscene->camera)
        camera = &engine::Cutscene::Director(); // a show has its own
    if (!canvas || !camera) return {};
    return TolvanEngine::Extensions::CalculatePositionFromTransformToRectTransform(*canvas, worldPosition, *camera);
}

const std::vector<Vector2>& BattleCenter::SlowMoveRange() {
    HOOK_RETURN_KEPT(std::vector<Vector2>, this);
    if (slowMoveRange.empty()) slowMoveRange = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {0, 0}};
    return slowMoveRange;
}

Ref<engine::Camera> BattleCenter::uiCamera() const {
    HOOK_RETURN(this);
    return GUIScreenManager::hasInstance() ? GUIScreenManager::Instance()->GUI_Camera() : nullptr;
}
