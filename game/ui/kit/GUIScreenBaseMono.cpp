#include "game/ui/kit/GUIScreenBaseMono.h"

#include "engine/base/Strings.h"
#include "engine/ui/Image.h"
#include "game/assets/files/MemoryCallback.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/LoadingYieldInstruction.h"
#include "game/assets/loading/ResManager.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/core/LogManager.h"
#include "game/framework/core/StaticRoutine.h"
#include "game/story/guide/GuideCheck.h"
#include "game/ui/kit/BaseNode.h"
#include "game/ui/kit/MenuPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/EffectComponents.h"

CLASS(GUIScreenBaseMono, Base<GUIScreen>, engine::Kept<GUIScreenBaseMono::Private>,
      Member<&GUIScreenBaseMono::m_currentTag>, Call<&GUIScreenBaseMono::TitleId>,
      Call<&GUIScreenBaseMono::SetBackGround>, Call<&GUIScreenBaseMono::OnClickClose>,
      Call<&GUIScreenBaseMono::BackLastResName>);

static PerGame<bool> _isQuiting;
bool GUIScreenBaseMono::isQuiting() {
    HOOK_RETURN();
    return *_isQuiting;
}

void GUIScreenBaseMono::OnQuit() {
    HOOK(this);
    *_isQuiting = true;
}

// ---- made

void GUIScreenBaseMono::OnCreate() {
    HOOK(this);
    GUIScreen::OnCreate();
    RegisterCallBack();
    if (engine::Replace(Name(), "(Clone)", "") != "NoviceGuidePanel")
        AddNotifyListener(NotifyConst::UIGUIDE_CHECK, Tol::NotifyDelegate::Of<&GUIScreenBaseMono::UIGuideCheck>(this));
    SetMenuDefaultCoinShow();
}

BaseNode* GUIScreenBaseMono::Widgets(BaseNode& (*make)(SceneObject&)) {
    if (!p_m_node) p_m_node = &make(Owner());
    return p_m_node.get();
}

MenuPanelMono* GUIScreenBaseMono::MenuPanel() {
    HOOK_RETURN();
    return GUIScreenManager::hasInstance()
               ? dynamic_cast<MenuPanelMono*>(GUIScreenManager::GetScreenFromName("MenuPanel").get())
               : nullptr;
}

void GUIScreenBaseMono::SetMenuDefaultCoinShow() {
    HOOK(this);
    if (LayerType() != GUILayerType::Normal) return;
    if (MenuPanelMono* menu = MenuPanel()) menu->SetDefaultCoinShow();
}

// ---- loading, out of sight

void GUIScreenBaseMono::Preload() {
    HOOK(this);
    m_state = TolvanEngine::GUIScreenState::Preload;
    if (auto* sheet = Owner().Get<engine::Image>(); sheet && sheet->Enabled() && sheet->sprite)
        sheet->SetTakesTaps(true); // keeps touches from what is below the screen

    const auto names = PreloadAssets();
    m_PreloadAssetsLoading = names;
    if (names.empty()) PreloadAssetComplete();
    for (auto& name : names) {
        auto event = engine::New<LoadEvent>();
        event->ParamSet(Action<Ptr<LoadEvent>>::Of<&GUIScreenBaseMono::PreloadAssetsLoadEnd>(this), this);
        Tol::inst().resManager->LoadRes(name, event, LoadingPriority::MIDDLE);
    }
    SetBackGround();
    GetTransform().SetLocalPosition({0, 5000, 0});
    m_LoadComplete = false;
    CheckLoadReady(Action<>::Of<&GUIScreenBaseMono::PreloadComplete>(this));
}

void GUIScreenBaseMono::PreloadAssetsLoadEnd(Ptr<LoadEvent> event) {
    HOOK(this, event);
    auto& holder = event->m_AssetHolder;
    if (AssetHolder::IsEmpty(holder.get())) return;
    holder->RefUp(this);
    m_Preload_AssetHolders.push_back(holder);
    if (std::erase(m_PreloadAssetsLoading, holder->AssetName) && m_PreloadAssetsLoading.empty()) PreloadAssetComplete();
}

void GUIScreenBaseMono::UnloadPreloadAssets() {
    HOOK(this);
    for (auto& holder : std::exchange(m_Preload_AssetHolders, {})) holder->RefDown(this);
}

static Routine CheckLoadRoutine() { co_await LoadingYieldInstruction(); }

void GUIScreenBaseMono::CheckLoadReady(Action<> action) {
    HOOK(action);
    StaticRoutine::DoRoutine(CheckLoadRoutine(), std::move(action));
}

void GUIScreenBaseMono::PreloadComplete() {
    HOOK(this);
    GUIScreen::PreloadComplete();
    logger().Log(logtag, Name() + " PreloadComplete");
}

// ---- the background

static void Show(const std::string& picture, bool effect, engine::Color mask) {
    if (!picture.empty()) GUIScreenManager::ShowBGSprite(picture);
    GUIScreenManager::SetBGEffBGVisible(effect);
    GUIScreenManager::SetBGMask(mask);
}

void GUIScreenBaseMono::SetBackGround() {
    HOOK(this);
    const std::string picture = BackgroundName(), effect = BGEffName();
    if (picture.empty() && effect.empty()) return;
    GUIScreenManager::SetBGSprite(picture);
    GUIScreenManager::SetBGEff(effect);
    CheckLoadReady(
        [self = Ref<GUIScreenBaseMono>(this), picture, shown = !effect.empty(), mask = BackgroundColorMask()] {
            if (self) return self->ShowBackgroundAndMask();
            Show(picture, shown, mask); // the background changes even if the screen is destroyed by now
        });
}

void GUIScreenBaseMono::ShowBackgroundAndMask() {
    HOOK(this);
    Show(BackgroundName(), !BGEffName().empty(), BackgroundColorMask());
}

// ---- shown

void GUIScreenBaseMono::OnOpening() {
    HOOK(this);
    SoundPlay_SysConfig(SysConfig_BGM_ID());
    GetTransform().SetLocalPosition({0, 0, 0});
    GUIScreen::OnOpening();
    UIGuideCheck();
}

void GUIScreenBaseMono::OnShowing() {
    HOOK(this);
    GUIScreen::OnShowing();
    if (TitleId() < 1) return;
    if (p_guideId == 0) {
        p_guideId = -1;
        if (auto pages = Tol::inst().dataManager.TryGetAll<GuideData>())
            for (auto& [id, page] : *pages)
                if (page->appearInterface == Name()) {
                    p_guideId = id;
                    break;
                }
    }
    if (GUIScreenManager::CurrentScreen() == this)
        SetTitleQuit(TitleId(), {this, [this] { OnClickClose(); }}, this, GuideId(), IsShowHome());
}

void GUIScreenBaseMono::OnRegainedTop() {
    HOOK(this);
    GUIScreen::OnRegainedTop();
    SetBackGround();
}

void GUIScreenBaseMono::onGUILayerTypeChanged(GUILayerType newLayer) {
    HOOK(this, newLayer);
    GUIScreen::onGUILayerTypeChanged(newLayer);
    SortOrderParticle();
}

void GUIScreenBaseMono::SortOrderParticle() {
    HOOK(this);
    for (auto* order : Owner().GetAllInChildren<ParticleOrderMono>()) order->SortingOrder(LayerSortingOrder());
}

void GUIScreenBaseMono::ShowGridAnimation(SceneObject& grid) {
    HOOK(this, grid);
    for (auto& routine : std::exchange(m_GridItemRoutines, {})) routine.Stop();
    for (int i = 0; i < grid.ChildCount(); ++i) {
        grid.Child(i).SetActive(false);
        m_GridItemRoutines.push_back(StartRoutine(ShowGridItemRoutine(&grid.Child(i))));
    }
}

Routine GUIScreenBaseMono::ShowGridItemRoutine(Ref<SceneObject> item) {
    HOOK_ROUTINE(this, item);
    co_await Seconds(float(item->GetTransform().SiblingIndex()) / 20);
    if (item) item->SetActive(true);
}

// ---- the guide begins where it finds its screen on top

void GUIScreenBaseMono::UIGuideCheck(const Value::List& args) {
    HOOK(this, args);
    auto& tol = Tol::inst();
    if (!tol.TolvanKing || !tol.TolvanKing->ActiveInHierarchy() || !tol.dataManager.IsLoaded) return;
    auto top = GUIScreenManager::hasInstance() ? GUIScreenManager::TopShowedScreen() : nullptr;
    if (top && top->Name() == Name()) GuideCheck();
}

void GUIScreenBaseMono::GuideCheck() {
    HOOK(this);
    if (!GUIScreenManager::GetScreenFromName("MenuPanel") || Name() == "MenuPanel" || Name() == "NoviceGuidePanel" ||
        GUIScreenManager::GetScreenFromName("ChapterDescPanel"))
        return;
    if (Ptr<GuidenoviceData> step; Tol::inst().m_guideCheck().CheckUIOpenGuide(Name(), step))
        Tol::inst().OpenGuide(step);
}

// ---- ways back

void GUIScreenBaseMono::OnClickClose() {
    HOOK(this);
    RemoveLastResName();
}

void GUIScreenBaseMono::CloseThis(SceneObject& button) {
    HOOK(this, button);
    CloseThis();
}

void GUIScreenBaseMono::CloseThis() {
    HOOK(this);
    GUIScreenManager::ShowScreen("", {}, this, false, true);
}

std::string GUIScreenBaseMono::LastResName() const {
    HOOK_RETURN(this);
    return Tol::inst().dataCache->GetReturnScreenResName(Name());
}

void GUIScreenBaseMono::RemoveLastResName() {
    HOOK(this);
    Tol::inst().dataCache->RemoveReturnScreenResName(Name());
}

int GUIScreenBaseMono::m_defaultTag() const {
    HOOK_RETURN(this);
    return Tol::inst().dataCache->GetReturnScreenTag(Name());
}

void GUIScreenBaseMono::RemoveDeaultTag() {
    HOOK(this);
    Tol::inst().dataCache->RemoveReturnScreenTag(Name());
}

void GUIScreenBaseMono::SaveBackResName(const std::string& nextScreenResName, bool saveTag) {
    HOOK(this, nextScreenResName, saveTag);
    Tol::inst().dataCache->SaveReturnScreenResName(Name(), nextScreenResName);
    if (saveTag) Tol::inst().dataCache->SaveReturnScreenTag(Name(), m_currentTag);
}

void GUIScreenBaseMono::BackLastResName() {
    HOOK(this);
    GUIScreenManager::ShowScreen(LastResName(), {}, this);
}

// ---- the end

void GUIScreenBaseMono::OnDestroy() {
    HOOK(this);
    for (auto& routine : m_GridItemRoutines) routine.Stop();
    UnloadPreloadAssets();
    if (isQuiting()) return;
    try {
        if (TitleId() > 0) Notify(NotifyConst::CLOSE_TITIE, {this});
        if (TitleId() == 0) Notify(NotifyConst::UIGUIDE_CHECK);
    } catch (...) { // the rest must run all the same
        engine::LogException("those who hear that " + Name() + " is gone");
    }
    GUIScreen::OnDestroy();
    if (MemoryCallback::hasInstance()) MemoryCallback::Instance()->MemorySafeCheck();
}

// ---- defaults that a screen can override

std::string GUIScreenBaseMono::BackgroundName() const {
    HOOK_RETURN(this);
    return "";
}

std::string GUIScreenBaseMono::BGEffName() const {
    HOOK_RETURN(this);
    return "";
}

int GUIScreenBaseMono::TitleId() const {
    HOOK_RETURN(this);
    return 0;
}

bool GUIScreenBaseMono::IsShowHome() const {
    HOOK_RETURN(this);
    return true;
}

int GUIScreenBaseMono::SysConfig_BGM_ID() const {
    HOOK_RETURN(this);
    return 0;
}

void GUIScreenBaseMono::PreloadAssetComplete() { HOOK(this); }

void GUIScreenBaseMono::RegisterCallBack() { HOOK(this); }

bool GUIScreenBaseMono::GuideGetUI(const GuidenoviceData& step, Ref<SceneObject>& widget) {
    HOOK_RETURN(this, step, engine::hook::Out(widget));
    return false;
}

int GUIScreenBaseMono::GuideId() const {
    HOOK_RETURN(this);
    return p_guideId;
}

engine::Color GUIScreenBaseMono::BackgroundColorMask() const {
    HOOK_RETURN(this);
    return {0, 0, 0, 0};
}

std::vector<std::string> GUIScreenBaseMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {};
}
