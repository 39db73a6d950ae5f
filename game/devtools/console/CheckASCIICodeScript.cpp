// A small panel that shows the bytes of a text in four encodings.
#include "engine/base/Strings.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/InputField.h"
#include "game/Common.h"

#include <fmt/format.h>

class CheckASCIICodeScript : public Component {
public:
    void Start() override {
        HOOK(this);
        m_AsciiBtn->onClick.Add(Action<>::Of<&CheckASCIICodeScript::OnExcuteHandler>(this));
        m_unicodeBtn->onClick.Add(Action<>::Of<&CheckASCIICodeScript::OnExcuteUnicodeHandler>(this));
        m_GBBtn->onClick.Add(Action<>::Of<&CheckASCIICodeScript::OnExcuteGBHandler>(this));
        m_UTF8->onClick.Add(Action<>::Of<&CheckASCIICodeScript::OnExcuteUTF8Handler>(this));
    }

    void OnExcuteHandler() {
        HOOK(this);
        std::string bytes;
        for (const char16_t unit : engine::ToUtf16(m_input->text)) bytes += unit < 128 ? char(unit) : '?';
        Show(bytes, "ASCII");
    }
    void OnExcuteUnicodeHandler() {
        HOOK(this);
        std::string bytes;
        for (const char16_t unit : engine::ToUtf16(m_input->text)) bytes += {char(unit & 0xff), char(unit >> 8)};
        Show(bytes, "Unicode");
    }
    void OnExcuteGBHandler() { // the platform's default encoding, which here is UTF-8
        HOOK(this);
        Show(m_input->text, "GB");
    }
    void OnExcuteUTF8Handler() {
        HOOK(this);
        Show(m_input->text, "UTF8");
    }

    void Output(const std::string& encodedBytes, const std::string& noticeType, const std::string& inputContent) {
        HOOK(this, encodedBytes, noticeType, inputContent);
        std::string decimal, hexadecimal;
        for (const uint8_t byte : encodedBytes) {
            decimal += Format("{0}     ", int(byte));
            hexadecimal += fmt::format("0X{:X}    ", byte);
        }
        engine::LogInfo("[ {0} ]的{1}", inputContent, noticeType);
        engine::LogInfo("ASCII= {0}", decimal);
        engine::LogInfo("十六进制= {0}", hexadecimal);
    }

    Ref<engine::InputField> m_input;
    Ref<engine::TextGraphic> m_output;
    Ref<engine::Button> m_AsciiBtn, m_unicodeBtn, m_GBBtn, m_UTF8;

private:
    void Show(const std::string& bytes, const char* encoding) {
        m_output->SetText(std::to_string(bytes.size()));
        Output(bytes, encoding, m_input->text);
    }
};
CLASS(CheckASCIICodeScript, Base<Component>, Member<&CheckASCIICodeScript::m_input>,
      Member<&CheckASCIICodeScript::m_output>, Member<&CheckASCIICodeScript::m_AsciiBtn>,
      Member<&CheckASCIICodeScript::m_unicodeBtn>, Member<&CheckASCIICodeScript::m_GBBtn>,
      Member<&CheckASCIICodeScript::m_UTF8>);

class CheckTools_W5 : public Component { // a place for a script's checks
public:
    void Start() override { HOOK(this); }
};
CLASS(CheckTools_W5, Base<Component>);
