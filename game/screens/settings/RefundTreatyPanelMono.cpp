// The terms of refunds, which the Korean edition's shop shows. Their text is in the template.
#include "game/ui/kit/Screen.h"

WIDGET_MAP(RefundtreatypanelNode, "RefundTreatyPanel", btn_ok, mask, panel, ScrollView);

class RefundTreatyPanelMono : public Screen<RefundTreatyPanelMono, RefundtreatypanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "RefundTreatyPanel", .layer = GUILayerType::Popup};

    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        n.btn_ok.click([this] { CloseThis(); });
    }
};
SCREEN(RefundTreatyPanelMono);
