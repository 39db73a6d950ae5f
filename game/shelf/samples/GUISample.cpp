// Buttons for trying out the screen manager.
#include "engine/ui/widgets/Button.h"
#include "game/devtools/GuiComponent.h"
#include "game/framework/utils/Utils.h"
#include "game/shelf/samples/GUIScreenManagerShow.h"
#include "game/shelf/samples/GUIScreen_GeneralAlert.h"
#include "game/shelf/samples/SampleScreens.h"
#include "game/ui/stack/GUIScreenManager.h"

using TolvanEngine::GUIScreenManagerShow;

class GUISample : public GuiComponent {
public:
    void OnGUI() override {
        HOOK(this);
        if (Gui::Button("Show test")) Show<GUIScreen_Test>("GUIScreen_Test");
        if (Gui::Button("Show test2")) Show<GUIScreen_Test2>("GUIScreen_Test2");
        Gui::Button("Close test");
        if (Gui::Button("Close all")) GUIScreenManagerShow::CloseAllScreen(true);
        if (Gui::Button("pop ")) GUIScreenManager::Instance()->PopScreenInQuene(false);
        for (const char* caption : {"Show Alert", "Show Notification"})
            if (Gui::Button(caption)) Show<GUIScreen_GeneralAlert>("GUIScreen_GeneralAlert");
        if (Gui::Button("Show Menu")) {
            Show<GUIScreen>("GUIScreen_Main");
            Show<GUIScreen_Menu>("GUIScreen_Topbar");
        }
        if (Gui::Button("DumpStacks")) GUIScreenManager::Instance()->DumpStacks();
        if (Gui::Button("GC")) TolvanEngine::Utils::MemoryUtils::CleanupMemory();
    }

private:
    template <class T> static void Show(const char* asset) {
        GUIScreenManagerShow::ShowScreen(&engine::ClassOf<T>(), asset);
    }
};
CLASS(GUISample, Base<Component>);
