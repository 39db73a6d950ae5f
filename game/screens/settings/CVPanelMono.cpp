// The language of voices. Changing it restarts the game, so that its table of sounds is loaded.
#include "game/config/Settings.h"
#include "game/screens/settings/LanguagePopup.h"
#include "game/ui/kit/UIEventListener.h"

WIDGET_MAP(CvpanelNode, "CVPanel", lbl_title, ScrollView, CV_Content, btn_cancel, lbl_cancel, btn_ok, lbl_ok);
WIDGET_MAP(CvitemNode, "CVItem", BG_OFF, lbl_tips_off, BG_ON, lbl_tips_on);

static constexpr int Title = 80250067; // a word's id

class CVPanelMono : public LanguagePopup<CVPanelMono, CvpanelNode, CvitemNode> {
public:
    static constexpr ScreenInfo Info{.asset = "CVPanel", .layer = GUILayerType::Popup};

    void OnCreate() override {
        HOOK(this);
        Screen::OnCreate();
        Build(Title, Tol::inst().languageCV);
    }

    void InitToggles() {
        HOOK(this);
        Offer(LanguageChoice::Offered(settings::FirstVoice, settings::LastVoice, 1),
              n.CV_Content.SceneObject()->GetOrAdd<GUIElementList>(), [](CvitemNode& item, const std::string& word) {
                  for (auto* label : {&item.lbl_tips_off, &item.lbl_tips_on}) label->text(engine::ToInt(word));
              });
    }

    void CheckToggleState(CvitemNode& item) {
        HOOK(this, item);
        ShowToggle(item);
    }

    void OnClickOK() {
        HOOK(this, UIEventListener::Clicked());
        Confirm(Tol::inst().languageCV, &Tol::SetLanguageCVType);
    }

    void OnClickCanel() {
        HOOK(this, UIEventListener::Clicked());
        CloseThis();
    }
};
SCREEN(CVPanelMono, KEEPS(CVPanelMono, m_NewLang, ToggleDic));
