#include "game/screens/campaign/BattleResult.h"

#include "engine/object/Scene.h"
#include "engine/skeleton/Figure.h"
#include "game/battle/director/BattleManager.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/core/StaticRoutine.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/screens/campaign/BattleEndButtons.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Common::OpInfo;

Ptr<MissionData> battle_result::Mission() {
    auto& tol = Tol::inst();
    const auto mission =
        tol.battleManager ? tol.battleManager->m_mission() : tol.GetExcelData<MissionData>(Session().missionID);
    return mission ? mission : engine::New<MissionData>();
}

battle_result::Settlement battle_result::Kind() { return Settlement(Mission()->settlementType); }

Ptr<OpInfo> battle_result::Answer() {
    const auto& request = Session().m_battleEndReq;
    return request && request->Res ? request->Res : engine::New<OpInfo>();
}

int battle_result::Gained(int varyType) {
    const auto answer = Answer();
    return answer->DictI32.contains(varyType) ? answer->DictI32.at(varyType) : 0;
}

std::string battle_result::Portrait(int heroId) {
    auto& actor = Tol::inst().GetExcelData<ActorData>(heroId);
    auto& show = Tol::inst().GetExcelData<ActorshowData>(actor ? actor->actorShowId : 0);
    return show ? show->icon : "head_unknown";
}

bool battle_result::RanOutOfRounds() {
    const auto& director = Tol::inst().battleManager;
    return director && director->m_tollgate && director->Round() > director->m_tollgate->round;
}

void battle_result::AddButtons(SceneObject& screen, Action<SceneObject&> made) {
    const bool two = Kind() >= Settlement::Exam && Kind() <= Settlement::Duel;
    BaseMono::AddChild(two ? BattleendtwobtngroupNode::Asset : BattleendnormalbtngroupNode::Asset, &screen,
                       [two, made](Ref<SceneObject> group, auto&) {
                           group->SetActive(false);
                           if (two)
                               BattleEndTwoBtnGroupMono::Of(*group);
                           else
                               BattleEndNormalBtnGroupMono::Of(*group);
                           made(*group);
                       });
}

static Routine AfterTitle(Ptr<engine::PlayedAnimation> entering, Ref<Component> figure, Action<> done) {
    while (figure && entering && entering->time < entering->duration &&
           figure->Owner().Get<engine::Figure>()->GetTracks().Present() == entering)
        co_await NextFrame();
    done();
}

void battle_result::PlayTitle(const char* name, SceneObject* parent, int sound, const char* next,
                              Action<SceneObject&> made, Action<> done) {
    const auto play = [=](Ref<SceneObject> title, auto&) {
        made(*title);
        BaseMono::ReplaceMultilanguage(*title);
        if (auto sounds = Tol::inst().soundManager) sounds->StopBgm(); // it would clash with the title's tune
        BaseMono::SoundPlay(sound);
        if (!BaseMono::PlayUISkeletonAni(title.get(), 0, "in", false, next)) return done();
        auto& figure = *title->Get<engine::Figure>();
        figure.AsComponent().StartRoutine(AfterTitle(figure.GetTracks().Present(), &figure.AsComponent(), done));
    };
    BaseMono::AddChild(name, parent, play, {}, done);
}

// If the way out leads to no page, because the server refuses or the page can't be opened, the player goes home.
static Routine SeeToArrival() {
    for (int quietFrames = 0; quietFrames < 10; quietFrames = GUIScreenManager::isLoadingScreen() ? 0 : quietFrames + 1)
        co_await NextFrame();
    if (!GUIScreenManager::hasInstance() || Tol::inst().isInBattle() ||
        !GUIScreenManager::GetScreenFromName("MenuPanel"))
        co_return;
    const auto isPage = [](auto& screen) { return screen && screen->LayerType() == GUILayerType::Normal; };
    if (std::ranges::none_of(GUIScreenManager::Instance()->m_screenStack, isPage))
        GUIScreenManager::ShowScreen("HomePanel");
    BaseMono::Notify(NotifyConst::LOADING_HIDE);
}

void battle_result::Leave() {
    BaseMono::Notify(NotifyConst::LOADING_SHOW);
    if (auto sounds = Tol::inst().soundManager) sounds->StopAllAudio();
    engine::Scene::Load(Session().battleEnter);
    BaseMono::Notify(NotifyConst::UI_ACTIVEMANUAL, {true});
    GUIScreenManager::CloseAllScreen();
    StaticRoutine::DoRoutine(SeeToArrival());
}

void battle_result::GoBack() {
    if (!Session().m_battleBackGUI.empty())
        GUIScreenManager::ShowScreen(std::exchange(Session().m_battleBackGUI, ""));
    else if (const Action<> back = std::exchange(Session().m_backAction, {}))
        back();
    else
        Tol::inst().m_extensions().OpenSection(Mission()->chapter);
}
