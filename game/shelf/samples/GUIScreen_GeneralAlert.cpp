#include "game/shelf/samples/GUIScreen_GeneralAlert.h"

#include "engine/text/TextGraphic.h"
#include "engine/ui/widgets/Button.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(GUIScreen_GeneralAlert, Base<GUIScreen>);

GUILayerType GUIScreen_GeneralAlert::LayerType() const {
    HOOK_RETURN(this);
    return GUILayerType::Popup;
}

void GUIScreen_GeneralAlert::OnCreate() {
    HOOK(this);
    GUIScreen::OnCreate();
    m_Text_Message = GetSelfChildComponent<engine::TextGraphic>("Text_Message");
    m_Button_Ok = GetSelfChildComponent<engine::Button>("Button_OK");
    m_Button_Ok->onClick.Add(Action<>::Of<&GUIScreen_GeneralAlert::OK>(this));
}

void GUIScreen_GeneralAlert::Setmessage(const std::string& message) {
    HOOK(this, message);
    m_Text_Message->SetText(message);
}

void GUIScreen_GeneralAlert::OK() {
    HOOK(this);
    GUIScreenManager::CloseScreen(this);
    OnOk();
}
