// The smallest popup: a text and a button.
#pragma once
#include "game/ui/stack/GUIScreen.h"

namespace engine {
class Button;
class TextGraphic;
} // namespace engine

class GUIScreen_GeneralAlert : public GUIScreen {
public:
    GUILayerType LayerType() const override;
    void OnCreate() override;

    void Setmessage(const std::string& message);
    void OK();

    Signal<> OnOk;
    Ref<engine::TextGraphic> m_Text_Message;
    Ref<engine::Button> m_Button_Ok;
};
