#include "game/platform/start/StartPicture.h"

#include "engine/content/Template.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(StartPicture, Base<Component>);

void StartPicture::Show() {
    if (!engine::Assets::Has("StartPicture")) return;
    if (auto picture = engine::Assets::Load<engine::Template>("StartPicture")) picture->Copy().GetOrAdd<StartPicture>();
}

void StartPicture::OnCreate() { Owner().KeepOverScenes(); }

void StartPicture::Update() {
    if (GUIScreenManager::hasInstance() && GUIScreenManager::ScreenCount() > 0) Destroy(&Owner());
}
