#include "game/story/cutscene/OpeningCutScene.h"

#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/cutscene/Cutscene.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Image.h"
#include "game/assets/loading/LoadingYieldInstruction.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(OpeningCutScene, Base<BaseMono>, KEEPS(OpeningCutScene, scene), Member<&OpeningCutScene::movie>,
      Member<&OpeningCutScene::Text_Skip>, Member<&OpeningCutScene::Btn_Skip>);

static constexpr int SkipWord = 80280001, OpeningSeen = 75000002;

void OpeningCutScene::BuildScene() {
    if (auto own = engine::Assets::Load<engine::Template>(SceneName))
        own->Copy();
    else
        SceneObject::Make(SceneName).Add<OpeningCutScene>();
}

void OpeningCutScene::OnCreate() {
    HOOK(this);
    if (Btn_Skip) Btn_Skip->Owner().SetActive(false); // until the film begins
}

void OpeningCutScene::Start() {
    HOOK(this);
    if (Text_Skip) TolvanExtensions::SetTextExt(*Text_Skip, SkipWord);
    if (Btn_Skip) UIEventListener::Get(Btn_Skip->Owner()).onClick = [this](SceneObject&) { OnClickSkip(); };
    if (auto sounds = Tol::inst().soundManager) sounds->StopBgm();
    Notify(NotifyConst::LOADING_SHOW);
    AddChild(TolvanExtensions::ResNameByLanguage(movie), nullptr,
             Tol::LoadDelegate::Of<&OpeningCutScene::CutSceneEnd>(this), {},
             {this, [this] { CutSceneEnd(nullptr, {}); }});
}

void OpeningCutScene::CutSceneEnd(Ref<SceneObject> inst, const Value::List& param) {
    HOOK(this, inst, param);
    scene = inst ? inst->GetInChildren<engine::Cutscene>() : nullptr;
    if (!scene) {
        engine::LogError("there is no cutscene in {0}", movie);
        return PlayAniDialogEnd();
    }
    Notify(NotifyConst::TRACK_EVENT, {OpeningSeen});
    StartRoutineSafeExt(Begin());
}

// The screens of the login close once nothing is being loaded. Until then the loading picture covers them, and the film
// would play unseen.
Routine OpeningCutScene::Begin() {
    HOOK_ROUTINE(this);
    co_await LoadingYieldInstruction();
    if (Btn_Skip) Btn_Skip->Owner().SetActive(true);
    scene->Play(Action<>::Of<&OpeningCutScene::PlayAniDialogEnd>(this));
    Notify(NotifyConst::LOADING_HIDE);
}

void OpeningCutScene::OnClickSkip() {
    HOOK(this);
    if (scene) scene->SkipSection();
}

void OpeningCutScene::PlayAniDialogEnd() {
    HOOK(this);
    if (Btn_Skip) Btn_Skip->Owner().SetActive(false);
    if (GUIScreenManager::hasInstance()) GUIScreenManager::CloseAllScreen();
    Tol::inst().isPlayedOpeningCutScene = true;
    Tol::inst().LoginEnd();
    Notify(NotifyConst::LOADING_SHOW);
}
