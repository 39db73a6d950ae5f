// The language of texts. Changing it restarts the game, so that its words, fonts and pictures are loaded.
#include "game/config/Settings.h"
#include "game/screens/settings/LanguagePopup.h"
#include "game/ui/kit/UIEventListener.h"

WIDGET_MAP(LanguagepanelNode, "LanguagePanel", Language_Content, lbl_title, lbl_ok, lbl_cancel, btn_ok, btn_cancel,
           ScrollView);
WIDGET_MAP(LanguageitemNode, "LanguageItem", spr_bg_off, spr_bg_on, BG_OFF, BG_ON);

static constexpr int Title = 80430300; // a word's id

class LanguagePanelMono : public LanguagePopup<LanguagePanelMono, LanguagepanelNode, LanguageitemNode> {
public:
    static constexpr ScreenInfo Info{.asset = "LanguagePanel", .layer = GUILayerType::Popup};

    void OnCreate() override {
        HOOK(this);
        Screen::OnCreate();
        Build(Title, Tol::inst().language);
    }

    void InitToggles() {
        HOOK(this);
        Offer(LanguageChoice::Offered(settings::FirstLanguage, settings::LastLanguage, 0), LanguageList(),
              [](LanguageitemNode& item, const std::string& language) {
                  for (auto* look : {&item.spr_bg_off, &item.spr_bg_on}) look->sprite("spr_language_" + language, 1);
              });
    }

    void CheckToggleState(LanguageitemNode& item) {
        HOOK(this, item);
        ShowToggle(item);
    }

    void OnClickOK() {
        HOOK(this, UIEventListener::Clicked());
        Confirm(Tol::inst().language, &Tol::SetLanguageType);
    }

    void OnClickCanel() {
        HOOK(this, UIEventListener::Clicked());
        CloseThis();
    }

    engine::ToggleGroup& LanguageToggleGroup() {
        HOOK_RETURN(this);
        return n.Language_Content.SceneObject()->GetOrAdd<engine::ToggleGroup>();
    }

    GUIElementList& LanguageList() {
        HOOK_RETURN(this);
        return LanguageToggleGroup().Owner().GetOrAdd<GUIElementList>();
    }
};
SCREEN(LanguagePanelMono, KEEPS(LanguagePanelMono, m_NewLang, ToggleDic));
