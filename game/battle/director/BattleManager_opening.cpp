// How a battle opens: the team's entry, a dialogue, or the mission's own show. The last two may also close it.
#include "game/battle/director/BattleManager_steps.h"

#include "engine/cutscene/Cutscene.h"
#include "engine/object/Layers.h"
#include "game/battle/director/BattleHost.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/story/sound/SoundManager.h"

using namespace director;

namespace {
enum { EntrySound = 86001041, LandingSound = 86001042 };
constexpr float JumpGap = 0.2f; // seconds from one hero to the next

// Like AddChild without a parent, but `Loaded` is also called, with null, if the template is missing.
template <auto Loaded> void Load(BattleManager* director, const std::string& name) {
    Tol::inst().GUIResLoadASync(name, [director = Ref<BattleManager>(director)](Ref<SceneObject> copy) {
        if (director)
            (director.get()->*Loaded)(copy, {});
        else
            Destroy(copy.get());
    });
}

void ShowBoard() {
    if (auto board = Tol::inst().nodeManager) board->DestroyTemp();
    BaseMono::Notify(NotifyConst::LOADING_HIDE);
}

void SkipStory(BattleManager& director) {
    ShowBoard();
    director.Invoke(Step<&BattleManager::PlayAniEnd>(&director), 0); // once the units are shown
}
} // namespace

// ---- the team's entry

void BattleManager::BattleStartCutscene() {
    HOOK(this);
    listcount = 0;
    go4cslist.clear();
    charlist.clear();
    TolvanExtensions::SetActiveCheck(currentMap, false);
    for (RoleNews* unit : AllRoles())
        if (unit->group() == PlayerSide && unit->m_roleMono) charlist.push_back(unit->m_roleMono);
    if (charlist.empty()) return Load<&BattleManager::StartLoadCS>(this, "BattleCutScene");
    for (auto& view : std::vector(charlist)) {
        view->Owner().SetActive(false);
        Load<&BattleManager::StartLoadTempModel>(this, view->news->modelName);
    }
}

void BattleManager::StartLoadTempModel(Ref<SceneObject> inst, const Value::List& args) {
    HOOK(this, inst, args);
    if (inst) {
        inst->SetLayer(engine::LayerOf(LayerConst::AnimationClone));
        go4cslist.push_back(inst);
    }
    if (++listcount == int(charlist.size())) Load<&BattleManager::StartLoadCS>(this, "BattleCutScene");
}

void BattleManager::StartLoadCS(Ref<SceneObject> inst, const Value::List& args) {
    HOOK(this, inst, args);
    startcs = inst;
    if (auto* cutscene = inst ? inst->Get<engine::Cutscene>() : nullptr) {
        for (size_t i = 0; i < go4cslist.size(); ++i) {
            go4cslist[i]->SetActive(true);
            cutscene->SetActor(Format("modelgroup{0}", int(i)), go4cslist[i].get());
        }
        cutscene->Play(Step<&BattleManager::FinishCS>(this));
    } else
        Invoke(Step<&BattleManager::FinishCS>(this), 0);
    SoundPlay(EntrySound);
    Centre().HideUICamera();
    ShowBoard();
}

void BattleManager::FinishCS() {
    HOOK(this);
    if (auto sounds = Tol::inst().soundManager) sounds->StopAudio(EntrySound);
    Centre().ShowUICamera();
    TolvanExtensions::SetActiveCheck(currentMap, true);
    Destroy(startcs.get());
    for (auto& copy : go4cslist) Destroy(copy.get());
    CharJumpIn();
}

void BattleManager::CharJumpIn() {
    HOOK(this);
    for (size_t i = 0; i < charlist.size(); ++i) StartRoutineSafeExt(JumpIn(charlist[i], float(i) * JumpGap));
    Invoke(Step<&BattleManager::PlayAniEnd>(this), (float(charlist.size()) - 1) * JumpGap + 1.5f);
}

Routine BattleManager::JumpIn(Ref<RoleMono> view, float delay) {
    HOOK_ROUTINE(this, view, delay);
    co_await Seconds(delay);
    if (!view) co_return;
    view->Owner().SetActive(true);
    view->Ani_Down();
    SoundPlay(LandingSound);
}

// ---- stories

void director::PlayDialogue(BattleManager& director, int dialogueId) {
    if (!BattleHost::Inst().HasDialogues()) return SkipStory(director);
    Tol::inst().Dialog(dialogueId, Step<&BattleManager::PlayAniEnd>(&director));
}

void director::PlayShow(BattleManager& director, const std::string& show) {
    if (!BattleHost::Inst().HasShows()) return SkipStory(director);
    BaseMono::AddChild("DialogStoryPanel", Centre().skillCanvas.get(),
                       Tol::LoadDelegate::Of<&BattleManager::AddDialogEnd>(&director));
    Load<&BattleManager::CutSceneEnd>(&director, show);
}

void BattleManager::AddDialogEnd(Ref<SceneObject> inst, const Value::List& args) {
    HOOK(this, inst, args);
    m_ui_dialog = inst;
    m_DialogStoryMono = inst->Add("DialogStoryMono");
}

void BattleManager::CutSceneEnd(Ref<SceneObject> inst, const Value::List& args) {
    HOOK(this, inst, args);
    m_aniDialog = inst;
    Centre().ShowTimeSkill();
    TolvanExtensions::SetActiveCheck(currentMap, false);
    m_Cutscene = inst ? GetChildComponentByName<engine::Cutscene>(*inst, "CutScene") : nullptr;
    if (m_Cutscene) {
        m_Cutscene->Play(Step<&BattleManager::PlayAniDialogEnd>(this));
        if (m_DialogStoryMono) m_DialogStoryMono->Owner().Send("ShowSkip");
    } else
        Invoke(Step<&BattleManager::PlayAniDialogEnd>(this), 0);
    ShowBoard();
}

void BattleManager::PlayAniDialogEnd() {
    HOOK(this);
    TolvanExtensions::SetActiveCheck(currentMap, true);
    DestroyEnhance(m_ui_dialog.get());
    DestroyEnhance(m_aniDialog.get());
    Centre().ShowAllNormal();
    PlayAniEnd();
}
