// Deletes the account, once the player has typed a phrase exactly.
#include "game/facade/CommonWords.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(Delaccountpanel_KrNode, "DelAccountPanel_kr", btn_ok, btn_canel, inp_nameinput, lbl_waitfortext,
           lbl_changename);

static constexpr int Phrase = 80310237, NotThePhrase = 80310238; // word ids

class DelAccountPanel_krMono : public Screen<DelAccountPanel_krMono, Delaccountpanel_KrNode> {
public:
    static constexpr ScreenInfo Info{.asset = "DelAccountPanel_kr", .layer = GUILayerType::Popup};

    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        n.lbl_waitfortext.text(words::WriteHere);
        n.btn_ok.click([this] { OnClickOK(); });
        n.btn_canel.click([this] { CloseThis(); });
    }

    void OnClickOK() {
        HOOK(this);
        const std::string typed = n.inp_nameinput.text();
        if (typed.empty() || typed != Tol::inst().Word(Phrase)) return tips(NotThePhrase);
        GamePotSDK::Instance()->DeleteMember();
        CloseThis();
    }
};
SCREEN(DelAccountPanel_krMono);
