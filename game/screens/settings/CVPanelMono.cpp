// The language of voices. Another one starts the game anew, so that its table of sounds is loaded.
#include "engine/ui/widgets/Toggle.h"
#include "game/screens/settings/LanguageChoice.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/widgets/GUIElementList.h"

WIDGET_MAP(CvpanelNode, "CVPanel", lbl_title, ScrollView, CV_Content, btn_cancel, lbl_cancel, btn_ok, lbl_ok);
WIDGET_MAP(CvitemNode, "CVItem", BG_OFF, lbl_tips_off, BG_ON, lbl_tips_on);

static constexpr int Title = 80250067, Ok = 80110031, Cancel = 80170004; // words
static constexpr int FirstVoice = 94121100, LastVoice = 94122000;        // settings: "word|language"

class CVPanelMono : public Screen<CVPanelMono, CvpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "CVPanel", .layer = GUILayerType::Popup};

    void OnCreate() override {
        HOOK(this);
        Screen::OnCreate();
        n.lbl_title.text(Title);
        n.lbl_ok.text(Ok);
        n.lbl_cancel.text(Cancel);
        n.btn_ok.click([this] { OnClickOK(); });
        n.btn_cancel.click([this] { CloseThis(); });
        m_NewLang = Tol::inst().languageCV;
        InitToggles();
    }

    void InitToggles() {
        HOOK(this);
        const auto choices = LanguageChoice::Offered(FirstVoice, LastVoice, 1);
        SceneObject& content = *n.CV_Content.SceneObject();
        auto& list = content.GetOrAdd<GUIElementList>();
        list.Resize(int(choices.size()));
        ToggleDic.clear();
        for (int i = 0; const LanguageChoice& choice : choices) {
            auto& item = BaseNode::Of<CvitemNode>(*list.GetElementAt(i++));
            item.lbl_tips_off.text(engine::ToInt(choice.parts[0]));
            item.lbl_tips_on.text(engine::ToInt(choice.parts[0]));
            ToggleDic[choice.language] = &item;
            auto changed = [this, &item, language = choice.language](bool on) {
                item.BG_OFF.show(!on);
                item.BG_ON.show(on);
                if (on) m_NewLang = language;
            };
            LanguageChoice::MakeToggle(item.Owner(), content.GetOrAdd<engine::ToggleGroup>(),
                                       choice.language == m_NewLang, {this, changed});
        }
    }

    void OnClickOK() {
        HOOK(this);
        if (m_NewLang == Tol::inst().languageCV) return CloseThis();
        Tol::inst().SetLanguageCVType(m_NewLang);
        Tol::GameRestart();
    }

    OrderedMap<LanguageType, Ref<CvitemNode>> ToggleDic;
    LanguageType m_NewLang{}; // nothing is saved before OK
};
SCREEN(CVPanelMono, Member<&CVPanelMono::m_NewLang>);
