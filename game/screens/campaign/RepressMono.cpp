#include "game/screens/campaign/RepressMono.h"

#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/net/wire/PlayerRecords.h"

CLASS(RepressMono, Base<BaseMono>, KEEPS(RepressMono, secdata, protovi));

void RepressMono::TransferViewItem(const Items& vi, Ptr<MissionData> sd) {
    HOOK(this, vi, sd);
    secdata = sd;
    protovi = vi;
}

void RepressMono::Start() {
    HOOK(this);
    ReplaceMultilanguage(Owner());
    n.lbl_repexp.text(std::to_string(secdata ? secdata->userExp : 0));
    n.lbl_repcoin.text(std::to_string(secdata ? secdata->gold : 0));
    n.btn_closerepress.click([this] { Close(); });
    int place = 0;
    for (auto& item : protovi)
        EquipItemShow(n.obj_repressgrid.SceneObject().get(), item->Id, item->Count, true, false, {}, false, place++);
}

void RepressMono::Close() {
    HOOK(this);
    if (Tol::inst().dataCache->levelisup) open("UserLevelUpPanel");
    Destroy(&Owner());
}
