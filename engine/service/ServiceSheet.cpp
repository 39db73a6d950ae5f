#include "engine/service/ServiceSheet.h"

#include "engine/base/Text.h"
#include "engine/content/Assets.h"
#include "engine/content/DataAsset.h"
#include "engine/content/Template.h"
#include "engine/io/Json.h"
#include "engine/object/SceneObject.h"
#include "engine/text/Font.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/widgets/Button.h"

namespace engine {

ServiceTexts ServiceTexts::Load(std::string language) {
    const auto file = Assets::Load<TextAsset>("ServiceTexts");
    return {file ? file->text : "", std::move(language)};
}

std::string ServiceTexts::operator[](const std::string& name) const {
    std::string text = name;
    ParseJson(json_, [&](const JsonValue& all) {
        for (const std::string& language : {std::string("en"), language_})
            if (const JsonValue* texts = JsonMember(all, language))
                if (const JsonValue* found = JsonMember(*texts, name)) ReadJson(*found, text);
    });
    return text;
}

void ShowServiceSheet(const ServiceTexts& texts, const std::string& text, const std::string& yes, const std::string& no,
                      Action<bool> done) {
    const auto looks = Assets::Load<Template>("ServiceSheet");
    if (!looks) return void(Assets::Later("a sheet", [] { return nullptr; }, [done](Held<Asset>) { done(false); }));
    SceneObject& sheet = looks->Copy();
    sheet.KeepOverScenes(); // every call is answered

    const auto font = Assets::Load<Font>(texts["font"]);
    auto write = [&](const char* name, std::string content) {
        TextGraphic& label = *Checked(Checked(sheet.FindInTree(name))->Get<TextGraphic>());
        if (font) label.SetFont(font);
        label.SetText(std::move(content));
    };
    const size_t endOfTitle = std::min(text.find('\n'), text.size());
    write("lbl_title", text.substr(0, endOfTitle));
    write("lbl_text", Replace(text.substr(std::min(endOfTitle + 1, text.size())), "\n", "\n\n"));
    write("lbl_yes", yes);
    write("lbl_no", no);

    for (const bool isYes : {true, false}) {
        SceneObject& button = *Checked(sheet.FindInTree(isYes ? "btn_yes" : "btn_no"));
        button.SetActive(isYes || !no.empty());
        button.GetOrAdd<Button>().onClick.Add([&sheet, isYes, done] {
            sheet.SetActive(false);
            Destroy(&sheet);
            done(isYes);
        });
    }
}

} // namespace engine
