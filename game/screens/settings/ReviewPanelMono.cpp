// Asks for a review in the store. `Tol::CheckShowReview` decides when.
#include "game/data/GamePlayerInfomation.h"
#include "game/platform/AppConst.h"
#include "game/platform/GameSetting.h"
#include "game/platform/PlatformTools.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(ReviewpanelNode, "ReviewPanel", lbl_title, lbl_ok, lbl_cancel, lbl_content, btn_ok, btn_cancel);

static constexpr int Plea = 80430100, Gladly = 80430101, NotNow = 80430102, Title = 80430103; // word ids

class ReviewPanelMono : public Screen<ReviewPanelMono, ReviewpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ReviewPanel", .layer = GUILayerType::Popup};

    void OnCreate() override {
        HOOK(this);
        Screen::OnCreate();
        n.lbl_title.text(Title);
        n.lbl_ok.text(Gladly);
        n.lbl_cancel.text(NotNow);
        n.lbl_content.text(Plea);
        n.btn_ok.click([this] { OnClickOK(); });
        n.btn_cancel.click([this] { CloseThis(); });
    }

    // The Korean edition asks every ten levels until the player agrees. The others ask only once anyway.
    void OnClickOK() {
        HOOK(this);
        if (Tol::BuildRetailConfirm(BuildRetail::Korea)) GamePlayerInfomation::SetStore_Reviewed(true);
        CloseThis();
        RateReview::OpenReview(AppConst::IOS_APPID());
    }
};
SCREEN(ReviewPanelMono);
