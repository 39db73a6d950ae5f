// Lists the missions that have tollgates; a click opens the editor for one.
#include "engine/object/Scene.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(EditorselectorNode, "BattleEditorSelector", MissionGrid);
WIDGET_MAP(EditormissionNode, "EditorMission", btn_open, lbl_id, lbl_name);

class BattleEditorSelector : public ScreenPart<BattleEditorSelector, EditorselectorNode> {
public:
    void Start() override {
        std::vector<Ptr<MissionData>> missions;
        for (auto& [id, mission] : *Tol::inst().GetExcelDic<MissionData>())
            if (!mission->tollgateId.empty()) missions.push_back(mission);
        each<EditormissionNode>(n.MissionGrid, missions, [](auto& row, auto& mission) {
            row.lbl_id.text("{0}   {1}", mission->id, mission->subtitleId);
            row.lbl_name.text(mission->NameByWord());
            row.btn_open.click([id = mission->id] {
                Tol::inst().dataCache->missionID = id;
                engine::Scene::Load("BattleEditor");
            });
        });
    }
};
CLASS(BattleEditorSelector, Base<BaseMono>);
