#include "game/ui/stack/GUIScreen.h"

#include "game/assets/loading/LoadingYieldInstruction.h"
#include "game/framework/core/LogManager.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::LogLevel;

namespace TolvanEngine {

CLASS(GUIScreen, Base<BaseMono>, engine::Kept<GUIScreen::Private>,
      KEEPS(GUIScreen, BeforeAwake, Opening, Opened, Closing, Closed, Showing, Hiding, isReadyToDestroy),
      Member<&GUIScreen::m_state>, Member<&GUIScreen::m_isShow>, Call<&GUIScreen::IsOpen>, Call<&GUIScreen::IsShow>,
      Call<&GUIScreen::IsReady>, Call<&GUIScreen::LayerType>, Call<&GUIScreen::DemandOpen>,
      Call<&GUIScreen::ShowScreen>, Call<&GUIScreen::HideScreen>, Call<&GUIScreen::PreloadComplete>);

void GUIScreen::Take(void (GUIScreen::*step)(), const char* name) {
    try {
        (this->*step)();
    } catch (...) { engine::LogException(Format("{0} of {1}", name, Name())); }
}

// ---- loading

void GUIScreen::Preload() {
    HOOK(this);
    m_state = GUIScreenState::Preload;
    PreloadComplete();
}

void GUIScreen::PreloadComplete() {
    HOOK(this);
    m_LoadComplete = true;
    m_state = GUIScreenState::Ready;
}

// ---- opening and closing. Both routines run on the manager, so that even a hidden screen gets to the end.

void GUIScreen::OpenScreen() {
    HOOK(this);
    m_state = GUIScreenState::Opening;
    GUIScreenManager::Instance()->StartRoutine(OpenTransition());
}

void GUIScreen::CloseScreen() {
    HOOK(this);
    m_state = GUIScreenState::Closing;
    GUIScreenManager::Instance()->StartRoutine(CloseTransition());
}

Routine GUIScreen::OpenTransition() {
    HOOK_ROUTINE(this);
    const Ref<GUIScreen> alive = this;
    Take(&GUIScreen::OnOpening, "OnOpening");
    Take(&GUIScreen::ShowScreen, "ShowScreen");
    if (const float seconds = OpenTransitionDuration(); seconds > 0) co_await Seconds(seconds);
    if (!alive) co_return;
    m_state = GUIScreenState::Opened;
    Take(&GUIScreen::OnOpened, "OnOpened");
    m_isTransitioning = false;
}

Routine GUIScreen::CloseTransition() {
    HOOK_ROUTINE(this);
    const Ref<GUIScreen> alive = this;
    co_await LoadingYieldInstruction();
    if (!alive) co_return;
    Take(&GUIScreen::OnClosing, "OnClosing");
    if (const float seconds = CloseTransitionDuration(); seconds > 0) co_await Seconds(seconds);
    if (!alive) co_return;
    m_state = GUIScreenState::Closed;
    Take(&GUIScreen::OnClosed, "OnClosed");
    m_isTransitioning = false;
    Take(&GUIScreen::HideScreen, "HideScreen");
    if (isReadyToDestroy) Destroy(&Owner());
}

void GUIScreen::OnOpening() {
    HOOK(this);
    logger().LogFormat(LogLevel::Information, logtag, "OnOpening: {0}", Name());
    m_isOpen = m_isShow = m_isTransitioning = true;
    m_openTime = engine::DateTime::Now();
    Opening(this);
}

void GUIScreen::OnOpened() {
    HOOK(this);
    logger().LogFormat(LogLevel::Information, logtag, "OnOpened: {0}", Name());
    m_isTransitioning = false;
    Opened(this);
}

void GUIScreen::OnClosing() {
    HOOK(this);
    logger().LogFormat(LogLevel::Information, logtag, "OnClosing: {0}", Name());
    m_isOpen = false;
    m_isTransitioning = true;
    Closing(this);
}

void GUIScreen::OnClosed() {
    HOOK(this);
    logger().LogFormat(LogLevel::Information, logtag, "OnClosed: {0}", Name());
    m_isTransitioning = false;
    Closed(this);
}

// ---- showing and hiding

void GUIScreen::ShowScreen() {
    HOOK(this);
    Owner().SetActive(true);
    GUIScreenManager::Instance()->ChangeScreenParent(*this);
    OnShowing();
    Showing(this);
}

void GUIScreen::HideScreen() {
    HOOK(this);
    Owner().SetActive(false);
    Hiding(this);
    OnHiding();
}

void GUIScreen::OnShowing() {
    HOOK(this);
    logger().LogFormat(LogLevel::Information, logtag, "OnShowing: {0}", Name());
    m_state = GUIScreenState::Opening;
    m_isShow = true;
}

void GUIScreen::OnHiding() {
    HOOK(this);
    logger().LogFormat(LogLevel::Information, logtag, "OnHiding: {0}", Name());
    m_state = GUIScreenState::Hidding;
    m_isShow = false;
}

void GUIScreen::OnHidden() {
    HOOK(this);
    m_state = GUIScreenState::Hidden;
}

// ---- on the stack

void GUIScreen::OnRegainedTop() {
    HOOK(this);
    logger().LogFormat(LogLevel::Information, logtag, "{0} ({1}) regainedTop", Name(), Class().qualified);
}

void GUIScreen::OnBeingStacked() {
    HOOK(this);
    logger().LogFormat(LogLevel::Information, logtag, "{0} ({1}) OnBeingStacked", Name(), Class().qualified);
}

void GUIScreen::OnKeyBack() {
    HOOK(this);
    if (LayerType() != GUILayerType::Menu && LayerType() != GUILayerType::Overlay) GUIScreenManager::PopScreen(false);
}

// ---- what the engine calls

void GUIScreen::OnCreate() {
    HOOK(this);
    BeforeAwake(this);
}

void GUIScreen::Update() {
    HOOK(this);
    if (m_isOpen)
        OnUpdate();
    else if (m_isTransitioning)
        OnClosingUpdate();
}

void GUIScreen::OnDestroy() {
    HOOK(this);
    StopRoutines();
    m_state = GUIScreenState::Destroyed;
    BaseMono::OnDestroy();
}

float GUIScreen::TimeSinceOpen() const {
    HOOK_RETURN(this);
    return float(engine::DateTime::Now().SecondsSince(m_openTime));
}

int GUIScreen::LayerSortingOrder() const {
    HOOK_RETURN(this);
    return GUIScreenManager::GetLayerSortingOrder(LayerType());
}

Logger& GUIScreen::logger() { return LogManager::UILogger(); }

// ---- defaults that a screen can override

GUILayerType GUIScreen::LayerType() const {
    HOOK_RETURN(this);
    return GUILayerType::Normal;
}

float GUIScreen::OpenTransitionDuration() const {
    HOOK_RETURN(this);
    return 0;
}

float GUIScreen::CloseTransitionDuration() const {
    HOOK_RETURN(this);
    return 0;
}

bool GUIScreen::SingleInstance() const {
    HOOK_RETURN(this);
    return true;
}

bool GUIScreen::ManualClose() const {
    HOOK_RETURN(this);
    return false;
}

bool GUIScreen::ManualReady() const {
    HOOK_RETURN(this);
    return false;
}

bool GUIScreen::isCheckTopShow() const {
    HOOK_RETURN(this);
    return true;
}

void GUIScreen::DemandOpen(const std::string& param) { HOOK(this, param); }

void GUIScreen::OnUpdate() { HOOK(this); }

void GUIScreen::OnClosingUpdate() { HOOK(this); }

void GUIScreen::onGUILayerTypeChanged(GUILayerType newLayer) { HOOK(this, newLayer); }

bool GUIScreen::IsReady() const {
    HOOK_RETURN(this);
    return m_LoadComplete && (!ManualReady() || m_ReadyComplete);
}

bool GUIScreen::IsShow() const {
    HOOK_RETURN(this);
    return m_isShow;
}

bool GUIScreen::IsOpen() const {
    HOOK_RETURN(this);
    return m_isOpen;
}

bool GUIScreen::IsTransitioning() const {
    HOOK_RETURN(this);
    return m_isTransitioning;
}

bool GUIScreen::isLoading() const {
    HOOK_RETURN(this);
    return !m_LoadComplete;
}

} // namespace TolvanEngine
