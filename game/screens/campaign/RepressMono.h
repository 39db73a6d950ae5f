// What a mission gave that was cleared without a fight. It is no screen: it stands on a copy of "RepressPanel", gets
// its data before its first frame, and takes that copy along when it is closed. Nothing in the game sweeps so far.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(RepresspanelNode, "RepressPanel", btn_closerepress, obj_repressgrid, lbl_repexp, lbl_repcoin);

class RepressMono : public ScreenPart<RepressMono, RepresspanelNode> {
public:
    using Items = std::vector<Ptr<Tolvan::W5::Common::ProtoViewItem>>;

    void TransferViewItem(const Items& vi, Ptr<MissionData> sd);
    void Start() override;
    void Close();

    Ptr<MissionData> secdata;
    Items protovi;
};
