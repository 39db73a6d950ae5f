#include "game/screens/items/TipsItemMono.h"

#include "game/config/rows/MissionRows.h"
#include "game/facade/BaseExtensions.h"
#include "game/screens/items/TipsSections.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

CLASS(TipsItemMono, Base<BaseMono>, KEEPS(TipsItemMono, parentGUIScreen), Call<&TipsItemMono::ShowTips>);

void TipsItemMono::ShowTips(int _id, Ref<GUIScreen> _guiScreen) {
    HOOK(this, _id, _guiScreen);
    parentGUIScreen = _guiScreen;
    const auto row = Tol::inst().GetBaseData(_id);
    if (!row) return;
    n.lbl_otherName.text(row->NameByQualityWord());
    n.lbl_desc.text(row->DescribeByWord());
    ShowGetAddress(row->baseDataType == DataEnum::Item || row->baseDataType == DataEnum::Stigmata ? _id : 0);
}

void TipsItemMono::ShowGetAddress(int itemId) {
    HOOK(this, itemId);
    const auto missions = itemId ? TipsSections::Sources(itemId, false) : std::vector<Ptr<MissionData>>();
    const UINode* const links[][2] = {
        {&n.btn_goto1, &n.lbl_gotoName1}, {&n.btn_goto2, &n.lbl_gotoName2}, {&n.btn_goto3, &n.lbl_gotoName3}};
    for (size_t i = 0; i < std::size(links); ++i) {
        auto& [link, label] = links[i];
        link->show(i < missions.size());
        if (i >= missions.size()) continue;
        label->text("{0} {1}", missions[i]->subtitleId, missions[i]->NameByWord());
        TipsSections::ShowLink(*link, *label, missions[i]->id,
                               Action<SceneObject&>::Of<&TipsItemMono::OnClickTurnTo>(this));
    }
}

void TipsItemMono::OnClickTurnTo(SceneObject& button) {
    HOOK(this, button);
    const Value mission = GetUIData(button).data;
    if (!mission) return;
    Tol::inst().m_extensions().TurnToOption(
        std::to_string(mission.To<int>()), [screen = parentGUIScreen] { GUIScreenManager::CloseScreen(screen.get()); },
        parentGUIScreen.get());
}
