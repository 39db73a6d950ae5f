#include "game/shelf/samples/SampleScreens.h"

using TolvanEngine::GUIScreen;

CLASS(GUIScreen_Menu, Base<GUIScreen>);
CLASS(GUIScreen_Test, Base<GUIScreen>, Call<&GUIScreen_Test::OnStart>);
CLASS(GUIScreen_Test2, Base<GUIScreen>);

void GUIScreen_Test::OnCreate() {
    GUIScreen::OnCreate();
    engine::LogInfo("{0} Awake", Name());
}
void GUIScreen_Test::OnStart() { engine::LogInfo("{0} OnStart", Name()); }

void GUIScreen_Test2::OnCreate() {
    GUIScreen::OnCreate();
    engine::LogInfo("{0} Awake", Name());
}
