#include "game/platform/start/Main.h"

#include "engine/service/Outside.h"
#include "game/assets/update/GameUpdateService.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/Tol.h"
#include "game/platform/AndroidUtils.h"
#include "game/platform/GameSetting.h"
#include "game/platform/start/EntryPoint.h"
#include "game/platform/start/TolvanEngineInitialize.h"

CLASS(Main, Base<Component>);

void Main::Start() {
    HOOK(this);
    // The facade only has a language once it has started, and the phone asks before that.
    engine::SetOutsideLanguage([] {
        const auto saved = LanguageNamed(GamePlayerInfomation::LanguageType());
        return std::string(engine::NameOfValue(saved.value_or(Tol::GetDefaultLanguage())));
    });
    if (const auto setting = GameSetting::Instance(); setting && setting->hasPhone) engine::Phone::Attach();
    StartRoutine(Boot());
}

void Main::Init() {
    HOOK(this);
    TolvanEngineInitialize::Make();
    Tol::CheckFrameRate();
}

// On Android it first asks for access to the device's files, but starts even if that is refused.
Routine Main::Boot() {
    HOOK_ROUTINE(this);
    auto mayRead = [] { return !AndroidUtils::IsRunningOnAndroid() || AndroidUtils::isExternalStorageRead(); };
    for (int wait = 0; wait < 3 && !mayRead(); ++wait) {
        if (wait == 1) AndroidUtils::RequestExternalStorageReadPermission();
        co_await Seconds(0.5f);
    }
    Init();
    co_await Until([] { return TolvanEngineInitialize::isReady(); });

    engine::LogInfo("GameUpdateEnable : {0}", GameUpdateService::GameUpdateEnable());
    Tol::inst().isUpdate = GameUpdateService::GameUpdateEnable();
    Tol::inst().Init([] {
        if (GameUpdateService::GameUpdateEnable())
            EntryPoint::GotoGameUpdate();
        else
            EntryPoint::GotoGameStart();
    });
}
