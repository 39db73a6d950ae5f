#include "game/devtools/Tools.h"

#include "ResConst.h"
#include "engine/base/Strings.h"
#include "engine/content/Template.h"
#include "engine/object/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/devtools/GuiComponent.h"
#include "game/devtools/console/RuntimeConsole.h"
#include "game/devtools/editor/EditorTipsPanel.h"
#include "game/facade/NotifyConst.h"
#include "game/platform/start/TolvanEngineInitialize.h"
#include "game/ui/stack/GUIScreenManager.h"

namespace {
constexpr const char *Editor = ResConst::PREFAB_BATTLEEDITOR, *Tips = ResConst::PREFAB_EDITORTIPSPANEL;

// Gives a tool's canvas the camera of the screens, so that popups appear in front of it.
struct ToolCanvas : Component {
    void OnCreate() override {
        Owner().Get<engine::Canvas>()->SetCamera(GUIScreenManager::Instance()->GUI_Camera().get());
    }
};
CLASS(ToolCanvas, Base<Component>);

struct ConsoleView : GuiComponent {
    void OnGUI() override { RuntimeConsole::Instance()->DrawConsoleGUI(); }
};
CLASS(ConsoleView, Base<Component>);

Routine Prepared(Action<> ready) {
    co_await Until([] { return TolvanEngineInitialize::isReady(); });
    Tol::inst().Init([ready] {
        DataCenter::Instance()->InitDataCenter();
        for (const char* name : {"waitPanel", "UIFeedBackPanel", "TipsNormalPanel"}) GUIScreenManager::ShowScreen(name);
        GUIScreenManager::ShowScreen("TipsTextPanel", [ready](Ref<GUIScreen>) {
            Tol::inst().Notify(NotifyConst::LOADING_HIDE);
            ready();
        });
    });
}

std::string FindFault(const std::string& name, const std::vector<std::string>& arguments) {
    const size_t wanted = name == Editor ? 1 : name == Tips ? 2 : 0;
    if (arguments.size() != wanted)
        return name + (wanted == 0   ? " takes nothing more"
                       : wanted == 1 ? " needs a mission"
                                     : " needs an actor and a mission");
    if (wanted == 0) return "";
    auto& tables = Tol::inst().dataManager;
    if (name == Tips && !tables.TryGet<ActorData>(engine::ToInt(arguments[0])))
        return "there is no actor " + arguments[0];
    const auto& mission = tables.TryGet<MissionData>(engine::ToInt(arguments.back()));
    if (!mission) return "there is no mission " + arguments.back();
    return name == Editor && mission->tollgateId.empty() ? "the mission " + arguments.back() + " has no tollgates" : "";
}
} // namespace

const std::vector<std::string>& Tools::Names() {
    static const std::vector<std::string> names = engine::Split(
        "BattleEditorSelector BattleEditor EditorTipsPanel RangeToolsMono RangeToolsPlusMono RuntimeConsole FPSDisplay "
        "CheckASCIICodeScript TestFullScreenMovie TestPing TestSpineRePack EngineTimeTest WWWCacheSample "
        "UpdateSystemSample NormalTest DrawMeshInstancedTest DrawMeshInstancedIndirectTest GameEventSysTest "
        "ExtRandomTest SampleSerialization "
        "GUISample GUIScreen_GeneralAlert",
        " ");
    return names;
}

bool Tools::Has(const std::string& name) { return std::ranges::count(Names(), name); }
bool Tools::NeedsServer(const std::string& name) { return name == "WWWCacheSample"; }

void Tools::Prepare(Action<> ready) {
    for (const std::string& name : Names())
        engine::Scene::Define(name, [name] { engine::Assets::Load<engine::Template>(name)->Copy(); });
    TolvanEngineInitialize::Make();
    TolvanEngineInitialize::Instance()->StartRoutine(Prepared(std::move(ready)));
}

std::string Tools::Open(const std::string& name, const std::vector<std::string>& arguments) {
    if (std::string fault = FindFault(name, arguments); !fault.empty()) return fault;
    if (name == Editor) Tol::inst().dataCache->missionID = engine::ToInt(arguments[0]);
    if (name == Tips)
        GUIScreenManager::ShowScreen(name, [arguments](Ref<GUIScreen> screen) {
            dynamic_cast<EditorTipsPanel&>(*screen).DemandOpenInit(engine::ToInt(arguments[0]),
                                                                   engine::ToInt(arguments[1]));
        });
    else if (name == ResConst::PREFAB_GUISCREEN_GENERALALERT)
        GUIScreenManager::Instance()->ShowScreenInQuene(engine::FindClass(name), name);
    else
        engine::Scene::Load(name);
    return "";
}
