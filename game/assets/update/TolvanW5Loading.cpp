#include "game/assets/update/TolvanW5Loading.h"

#include "game/facade/Tol.h"
#include "game/framework/core/StaticRoutine.h"

bool TolvanW5Loading::isLoading() const {
    HOOK_RETURN(this);
    return IsChecking && Tol::inst().num > 0;
}

void TolvanW5Loading::Check(Action<> complete) {
    HOOK(this, complete);
    LoadCompleteCallBack.push_back(std::move(complete));
    if (!IsChecking) StartCheck();
}

void TolvanW5Loading::StartCheck() {
    HOOK(this);
    m_CheckComplete = false;
    IsChecking = true;
    Tol::inst().LoadComplete.Add(onLoadComplete_);
    if (Tol::inst().num == 0) CheckLoadingReady();
}

void TolvanW5Loading::CheckLoadingReady() {
    HOOK(this);
    CheckCoroutine.Stop();
    CheckCoroutine = StaticRoutine::Instance()->StartRoutine(CheckAtEndOfFrame());
}

Routine TolvanW5Loading::CheckAtEndOfFrame() {
    HOOK_ROUTINE(this);
    co_await EndOfFrame();
    if (Tol::inst().num < 1) CheckLoadComplete();
}

void TolvanW5Loading::CheckLoadComplete() {
    HOOK(this);
    IsChecking = false;
    m_CheckComplete = true;
    Tol::inst().LoadComplete.Remove(onLoadComplete_);
    CheckCoroutine = {};
    for (auto& complete : std::exchange(LoadCompleteCallBack, {})) { // a callback that they add starts a new check
        try {
            complete();
        } catch (...) { engine::LogException("the end of all loads"); }
    }
}

void TolvanW5Loading::UnInit() {
    HOOK(this);
    CheckCoroutine.Stop();
    Tol::inst().LoadComplete.Remove(onLoadComplete_);
}
