// The stack of open screens.
#include "game/ui/stack/GUIScreenManager.h"

#include "engine/script/HookKept.h"
#include "game/framework/core/LogManager.h"
#include "game/net/CSBehaviour.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"
#include "game/ui/stack/GUIScreen_Overlay.h"

#include <algorithm>

using engine::LogLevel;

namespace TolvanEngine {

CLASS(GUIScreenManager, Base<Component>,
      KEEPS(GUIScreenManager, m_screenStack, m_PrepList, m_screensLoading, m_temporaryHidden, m_temporaryHiddenTable,
            OverlayCount, m_OverlayEmpty, m_LayerTransforms, BackgroundName, BGEffName, BackgroundColorMask),
      Call<&GUIScreenManager::ShowScreen>, Call<&GUIScreenManager::CloseScreen>,
      Call<&GUIScreenManager::CloseAllScreen>, Call<&GUIScreenManager::ScreenCount>,
      Call<&GUIScreenManager::CurrentScreen>, Call<&GUIScreenManager::TopShowedScreen>,
      Call<&GUIScreenManager::GetScreenFromName>, Call<&GUIScreenManager::isLoadingScreen>,
      Call<&GUIScreenManager::isScreenAllReady>, Call<&GUIScreenManager::DumpStacks>);

Logger& GUIScreenManager::logger() { return LogManager::UILogger(); }

static constexpr LogLines Log{GUIScreenManager::logger, GUIScreenManager::logtag};
template <class... A> static void Warn(std::string_view pattern, const A&... args) {
    GUIScreenManager::logger().LogFormat(LogLevel::Warning, GUIScreenManager::logtag, pattern, args...);
}
static bool HidesOthers(const GUIScreen& screen) { return screen.Class().FindMarker<HideOthersAttribute>(); }

// The open screens, without any that somebody has destroyed.
static std::vector<Ref<GUIScreen>>& Stack() {
    auto& stack = GUIScreenManager::Instance()->m_screenStack;
    std::erase_if(stack, [](auto& screen) { return !screen; });
    return stack;
}

// ---- queries

int GUIScreenManager::ScreenCount() {
    HOOK_RETURN();
    return int(Stack().size());
}

Ref<GUIScreen> GUIScreenManager::CurrentScreen() {
    HOOK_RETURN();
    auto& stack = Stack();
    return stack.empty() ? nullptr : stack.back();
}

Ref<GUIScreen> GUIScreenManager::TopShowedScreen() {
    HOOK_RETURN();
    const auto stack = Stack();
    auto top = std::find_if(stack.rbegin(), stack.rend(), [](auto& s) { return s->IsShow() && s->isCheckTopShow(); });
    return top == stack.rend() ? nullptr : *top;
}

bool GUIScreenManager::IsScreenInStack(GUIScreen* screen) {
    HOOK_RETURN(screen);
    return screen && std::ranges::count(Stack(), screen);
}

Ref<GUIScreen> GUIScreenManager::GetScreenFromName(const std::string& assetName) {
    HOOK_RETURN(assetName);
    for (auto& screen : Stack())
        if (screen->Name() == assetName) return screen;
    return nullptr;
}

bool GUIScreenManager::isLoadingScreen() {
    HOOK_RETURN();
    if (hasInstance() && Instance()->HasPrep()) return true;
    return CSBehaviour::hasInstance() && CSBehaviour::Instance()->isRequesting();
}

bool GUIScreenManager::isScreenAllReady() {
    HOOK_RETURN(this);
    return std::ranges::all_of(Stack(), [](auto& screen) { return screen->IsReady(); });
}

const std::string& GUIScreenManager::PeekLastPushScreen() {
    HOOK_RETURN_KEPT(std::string, this);
    return m_HistroyScreenNames.Peek();
}

std::string GUIScreenManager::PopLastPushScreen() {
    HOOK_RETURN(this);
    return m_HistroyScreenNames.Pop();
}

void GUIScreenManager::DumpStacks() {
    HOOK(this);
    Log("DumpStacks Start");
    for (auto& screen : Stack()) Log("{0}", screen->Name());
    for (auto& name : m_HistroyScreenNames) Log("Histroy :{0}", name);
    Log("DumpStacks Finish");
}

// ---- push

void GUIScreenManager::PushScreen(GUIScreen* screen) {
    HOOK(screen);
    Instance()->_PushScreen(screen);
}

void GUIScreenManager::Replace(GUIScreen* screen) {
    HOOK(screen);
    Instance()->_Replace(screen);
}

void GUIScreenManager::_PushScreen(GUIScreen* pushScreen) {
    HOOK(this, pushScreen);
    if (!pushScreen || !pushScreen->Alive()) return Warn("Cannot push null screen");
    if (pushScreen->isReadyToDestroy) return Warn("screen is ReadyTo Destroy: {0}", pushScreen->Name());
    if (pushScreen->m_state == GUIScreenState::Opening) return Log("screen is Opening: {0}", pushScreen->Name());
    if (pushScreen->m_state == GUIScreenState::Opened) return Log("screen is Opened: {0}", pushScreen->Name());
    if (CurrentScreen() == pushScreen && pushScreen->IsShow()) return;

    Log("_PushScreen  {0}", pushScreen->Name());
    ChangeScreenParent(*pushScreen);
    std::erase(m_screenStack, Ref<GUIScreen>(pushScreen));
    if (auto top = CurrentScreen()) top->Take(&GUIScreen::OnBeingStacked, "OnBeingStacked");
    m_screenStack.push_back(pushScreen);
    if (HidesOthers(*pushScreen)) HideOthers(*pushScreen);
    pushScreen->OpenScreen();
    m_HistroyScreenNames.Push(pushScreen->Name());
}

// ---- pop

void GUIScreenManager::PopScreen(bool isForce) {
    HOOK(isForce);
    engine::LogInfo("PopScreen isForce: {0}", isForce);
    Instance()->_PopScreen(isForce);
}

void GUIScreenManager::PopScreen(GUIScreen* popScreen, bool isForce) {
    HOOK(popScreen, isForce);
    Instance()->_PopScreen(popScreen, isForce);
}

void GUIScreenManager::_PopScreen(bool isForce) {
    HOOK(this, isForce);
    if (auto top = CurrentScreen()) return _PopScreen(top.get(), isForce);
    Warn("Cannot pop, stack is empty");
}

void GUIScreenManager::_PopScreen(GUIScreen* popScreen, bool isForce) {
    HOOK(this, popScreen, isForce);
    if (!popScreen || !popScreen->Alive()) return Warn("Cannot pop null screen");
    if (popScreen->isReadyToDestroy) return Warn("screen is ReadyTo Destroy: {0}", popScreen->Name());
    if (popScreen->m_state == GUIScreenState::Closed) return Warn("screen is Closed: {0}", popScreen->Name());
    if (popScreen->m_state == GUIScreenState::Closing) return Warn("screen is Closeing: {0}", popScreen->Name());
    if (popScreen->ManualClose() && !isForce) return;
    if (!std::erase(m_screenStack, Ref<GUIScreen>(popScreen)))
        return Warn("Stack does not contain screen to pop  {0} ({1})", popScreen->Name(), popScreen->Class().qualified);

    Log("_PopScreen  {0}", popScreen->Name());
    popScreen->isReadyToDestroy = true;
    if (HidesOthers(*popScreen)) ShowOthers(*popScreen);
    popScreen->CloseScreen();
    if (auto top = CurrentScreen()) top->Take(&GUIScreen::OnRegainedTop, "OnRegainedTop");
}

// ---- several at once

void GUIScreenManager::_Replace(GUIScreen* pushScreen) {
    HOOK(this, pushScreen);
    _PopScreen(false);
    _PushScreen(pushScreen);
}

void GUIScreenManager::_PopAllScreen(bool isForce) {
    HOOK(this, isForce);
    for (auto& screen : std::vector(Stack())) _PopScreen(screen.get(), isForce);
}

void GUIScreenManager::_SetScreens(std::vector<Ref<GUIScreen>> screens) {
    HOOK(this, screens);
    for (auto& screen : std::vector(Stack()))
        if (!std::ranges::count(screens, screen)) _PopScreen(screen.get(), false);
    for (auto& screen : screens) _PushScreen(screen.get());
}

void GUIScreenManager::DestroyScreen(GUIScreen* screen) {
    HOOK(this, screen);
    if (screen) Destroy(&screen->Owner());
}

// ---- a screen that hides all others while it is on the stack

void GUIScreenManager::HideOthers(GUIScreen& screen) {
    HOOK(this, screen);
    std::vector<Ref<GUIScreen>> hidden;
    for (auto& other : std::vector(Stack())) {
        if (!other || !other->IsShow() || other == &screen || !m_temporaryHidden.insert(other).second) continue;
        hidden.push_back(other);
        other->Take(&GUIScreen::HideScreen, "HideScreen");
    }
    m_temporaryHiddenTable[&screen] = std::move(hidden);
}

void GUIScreenManager::ShowOthers(GUIScreen& screen) {
    HOOK(this, screen);
    auto entry = m_temporaryHiddenTable.find(&screen);
    if (entry == m_temporaryHiddenTable.end()) return;
    const auto hidden = std::move(entry->second);
    m_temporaryHiddenTable.erase(&screen);
    for (auto& other : hidden) {
        m_temporaryHidden.erase(other);
        if (other) other->Take(&GUIScreen::ShowScreen, "ShowScreen");
    }
}

bool GUIScreenManager::HasPrep() const {
    HOOK_RETURN(this);
    return !m_PrepList.empty();
}

int GUIScreenManager::GetLayerSortingOrder(GUILayerType layer) {
    HOOK_RETURN(layer);
    return int(layer) * SubCanvasSortOffset;
}

void GUIScreenManager::SetBGMask_(engine::Color newmask) {
    HOOK(this, newmask);
    BackgroundColorMask = newmask;
}

void GUIScreenManager::SetBGSprite_(const std::string& resname) {
    HOOK(this, resname);
    BackgroundName = resname;
}

void GUIScreenManager::SetSetBGEff_(const std::string& resname) {
    HOOK(this, resname);
    BGEffName = resname;
}

} // namespace TolvanEngine
