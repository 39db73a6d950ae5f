// The language of texts. Another one starts the game anew, so that its words, fonts and pictures are loaded.
#include "engine/ui/widgets/Toggle.h"
#include "game/screens/settings/LanguageChoice.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/widgets/GUIElementList.h"

WIDGET_MAP(LanguagepanelNode, "LanguagePanel", Language_Content, lbl_title, lbl_ok, lbl_cancel, btn_ok, btn_cancel,
           ScrollView);
WIDGET_MAP(LanguageitemNode, "LanguageItem", spr_bg_off, spr_bg_on, BG_OFF, BG_ON);

static constexpr int Title = 80430300, Ok = 80110031, Cancel = 80170004; // words
static constexpr int FirstLanguage = 94120000, LastLanguage = 94121000;  // settings

class LanguagePanelMono : public Screen<LanguagePanelMono, LanguagepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "LanguagePanel", .layer = GUILayerType::Popup};

    void OnCreate() override {
        HOOK(this);
        Screen::OnCreate();
        n.lbl_title.text(Title);
        n.lbl_ok.text(Ok);
        n.lbl_cancel.text(Cancel);
        n.btn_ok.click([this] { OnClickOK(); });
        n.btn_cancel.click([this] { OnClickCanel(); });
        m_NewLang = Tol::inst().language;
        InitToggles();
    }

    void InitToggles() {
        HOOK(this);
        const auto choices = LanguageChoice::Offered(FirstLanguage, LastLanguage, 0);
        LanguageList().Resize(int(choices.size()));
        ToggleDic.clear();
        for (int i = 0; const LanguageChoice& choice : choices) {
            auto& item = BaseNode::Of<LanguageitemNode>(*LanguageList().GetElementAt(i++));
            item.spr_bg_off.sprite("spr_language_" + choice.parts[0], 1);
            item.spr_bg_on.sprite("spr_language_" + choice.parts[0], 1);
            ToggleDic[choice.language] = &item;
            auto changed = [this, &item, language = choice.language](bool on) {
                CheckToggleState(item);
                if (on) m_NewLang = language;
            };
            LanguageChoice::MakeToggle(item.Owner(), LanguageToggleGroup(), choice.language == m_NewLang,
                                       {this, changed});
        }
    }

    void CheckToggleState(LanguageitemNode& item) {
        HOOK(this, item);
        const bool on = item.Owner().GetOrAdd<engine::Toggle>().on;
        item.BG_OFF.show(!on);
        item.BG_ON.show(on);
    }

    void OnClickOK() {
        HOOK(this);
        if (m_NewLang == Tol::inst().language) return CloseThis();
        Tol::inst().SetLanguageType(m_NewLang);
        Tol::GameRestart();
    }

    void OnClickCanel() {
        HOOK(this);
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

    OrderedMap<LanguageType, Ref<LanguageitemNode>> ToggleDic;
    LanguageType m_NewLang{}; // nothing is saved before OK
};
SCREEN(LanguagePanelMono, Member<&LanguagePanelMono::m_NewLang>);
