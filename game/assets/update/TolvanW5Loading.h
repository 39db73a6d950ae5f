// Calls back when all asset loads have finished: at the end of the first frame in which none is left.
//
//   TolvanW5Loading::Instance().Check({this, [this] { Begin(); }});
#pragma once
#include "game/framework/core/Singleton.h"

class TolvanW5Loading : public Singleton<TolvanW5Loading> {
public:
    using OutlivesRoutines = void;

    void Check(Action<> complete);
    bool CheckComplete() const { return m_CheckComplete; }
    bool isLoading() const;

    void UnInit() override;

private:
    void StartCheck();
    void CheckLoadingReady();
    Routine CheckAtEndOfFrame();
    void CheckLoadComplete();

    bool m_CheckComplete = false, IsChecking = false;
    RoutineHandle CheckCoroutine;
    std::vector<Action<>> LoadCompleteCallBack;
    Action<> onLoadComplete_ = [this] { CheckLoadingReady(); };
};
