#include "game/platform/AndroidEscape.h"

#include "engine/io/MainQueue.h"
#include "game/framework/utils/Utils.h"
#include "game/platform/AndroidUtils.h"

CLASS(AndroidEscape, Base<Component>, KEEPS(AndroidEscape, title, message, yes, no, IsExistAlert));

void AndroidEscape::SetAlert(std::string newTitle, std::string newMessage, std::string newYes, std::string newNo) {
    HOOK(this, newTitle, newMessage, newYes, newNo);
    title = std::move(newTitle);
    message = std::move(newMessage);
    yes = std::move(newYes);
    no = std::move(newNo);
}

void AndroidEscape::ShowExitAlert() {
    HOOK();
    if (hasInstance()) Instance()->ShowAlert();
}

void AndroidEscape::ShowAlert() {
    HOOK(this);
    engine::Phone* activity = AndroidUtils::GetGameActivity();
    if (!activity || std::exchange(IsExistAlert, true)) return;
    activity->Ask({title, message, yes, no},
                  [positive = PositiveButtonListner(this), negative = NegativeButtonListner(this)](int which) {
                      if (which == engine::Phone::YesButton)
                          positive.onClick(which);
                      else
                          negative.onClick(which);
                  });
}

AndroidEscape::PositiveButtonListner::PositiveButtonListner(AndroidEscape* parent) : parent(parent) {
    engine::LogInfo("PositiveButtonListner init");
}

void AndroidEscape::PositiveButtonListner::onClick(int which) const {
    engine::LogInfo("PositiveButtonListner click{0}", which);
    engine::RunOnMain([] {
        engine::LogInfo("This is executed from the main thread");
        TolvanEngine::Utils::ApplicationUtils::ApplicationQuit();
    });
    if (parent) parent->IsExistAlert = false;
}

AndroidEscape::NegativeButtonListner::NegativeButtonListner(AndroidEscape* parent) : parent(parent) {
    engine::LogInfo("NegativeButtonListner init");
}

void AndroidEscape::NegativeButtonListner::onClick(int which) const {
    engine::LogInfo("NegativeButtonListner onClick{0}", which);
    if (parent) parent->IsExistAlert = false;
}
