// The rewards of a mission cleared without a fight. It isn't a screen: it sits on a copy of "RepressPanel", gets its
// data before its first frame, and removes that copy when it closes. Nothing in the game uses it yet.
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
