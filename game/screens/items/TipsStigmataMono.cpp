#include "game/screens/items/TipsStigmataMono.h"

#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/items/TipsSections.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(TipsStigmataMono, Base<BaseMono>, KEEPS(TipsStigmataMono, m_tag), Call<&TipsStigmataMono::ShowTips>);

static constexpr const char* Workshop = "StiMarkDevPanel";

void TipsStigmataMono::ShowTips(int _stigmataId) {
    HOOK(this, _stigmataId);
    auto& row = Tol::inst().GetExcelData<StigmataData>(_stigmataId);
    if (!row) return;
    Owner().SetActive(true);
    EquipItemShow(n.equipItemParent.show().SceneObject().get(), _stigmataId, 0);
    n.lbl_equipName.text(row->NameByQualityWord());
    n.lbl_typeName.text(words::YouHave, DataCenter::Instance()->GetXCount(_stigmataId, false));
    n.lbl_suit.text(row->describeId);
    auto& body = BaseNode::Of<Tips_StigmataNode>(Owner());
    for (int slot = 1; slot <= 4; ++slot)
        TipsSections::ShowProperty(body, slot, slot == 1 ? row->attribute : 0, row->value);

    m_tag = row->groupNameId > 0 && row->subNameId > 0 ? row->groupNameId : 0;
    // The workshop closes all other screens, and a draw made with a key would be lost before the player has decided.
    const bool mayLeave = TolvanExtensions::CurrentUISence() && !GUIScreenManager::GetScreenFromName("BoxResultPanel");
    n.btn_create.show(m_tag > 0 && mayLeave).click([this] { OnClickTurn(); });
}

void TipsStigmataMono::OnClickTurn() {
    HOOK(this);
    if (m_tag > 0) Tol::inst().dataCache->SaveReturnScreenTag(Workshop, m_tag);
    GUIScreenManager::ShowScreen(Workshop, [](Ref<GUIScreen> screen) { screen->DemandOpen(""); }, nullptr, true);
    Notify(NotifyConst::TIPS_NORMAL_CLOSE);
}
