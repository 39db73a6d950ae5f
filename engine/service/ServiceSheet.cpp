#include "engine/service/ServiceSheet.h"

#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/content/DataAsset.h"
#include "engine/content/Template.h"
#include "engine/io/Json.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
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

void ServiceTexts::SetFont(const SceneObject& within) const {
    if (const auto font = Assets::Load<Font>((*this)["font"]))
        for (TextGraphic* each : within.GetAllInChildren<TextGraphic>(true)) each->SetFont(font);
}

static void Write(SceneObject& within, const char* name, std::string content) {
    Checked(Checked(within.FindInTree(name))->Get<TextGraphic>())->SetText(std::move(content));
}

static PerGame<std::vector<Ref<SceneObject>>> sheets; // the newest last

void ShowServiceSheet(const ServiceTexts& texts, const std::string& text, const std::string& yes, const std::string& no,
                      Action<bool> done) {
    const auto looks = Assets::Load<Template>("ServiceSheet");
    if (!looks) {
        Assets::Later("a sheet", [] { return nullptr; }, [done](Held<Asset>) { done(false); });
        return;
    }
    SceneObject& sheet = looks->Copy();
    sheet.KeepOverScenes(); // so that every call gets its reply
    sheets->push_back(&sheet);

    texts.SetFont(sheet);
    const size_t endOfTitle = std::min(text.find('\n'), text.size());
    Write(sheet, "lbl_title", text.substr(0, endOfTitle));
    Write(sheet, "lbl_text", Replace(text.substr(std::min(endOfTitle + 1, text.size())), "\n", "\n\n"));
    Write(sheet, "lbl_yes", yes);
    Write(sheet, "lbl_no", no);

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

bool LeaveServiceSheet() {
    std::erase_if(*sheets, [](auto& sheet) { return !sheet || !sheet->Active(); });
    if (sheets->empty()) return false;
    SceneObject &sheet = *sheets->back(), &no = *Checked(sheet.FindInTree("btn_no"));
    SceneObject& button = no.Active() ? no : *Checked(sheet.FindInTree("btn_yes"));
    Checked(button.Get<Button>())->onClick();
    return true;
}

SceneObject* ShowServiceToolbar(const ServiceTexts& texts, Vector2 corner, const std::vector<ServiceTool>& tools) {
    const auto looks = Assets::Load<Template>("ServiceToolbar");
    if (!looks) return nullptr;
    SceneObject& toolbar = looks->Copy();
    toolbar.KeepOverScenes();
    texts.SetFont(toolbar);

    // The template has both parts at the bottom left; they are mirrored for the other corners.
    SceneObject &tab = *Checked(toolbar.FindInTree("btn_tab")), &row = *Checked(toolbar.FindInTree("tools"));
    for (UIRect* part : {tab.Rect(), row.Rect()}) {
        const Vector2 at = part->AnchoredPosition();
        part->SetAnchors(corner, corner);
        part->SetPivot(corner);
        part->SetAnchoredPosition({corner.x > 0 ? -at.x : at.x, corner.y > 0 ? -at.y : at.y});
    }
    tab.GetOrAdd<Button>().onClick.Add([&row] { row.SetActive(!row.Active()); });

    SceneObject& pattern = *Checked(row.FindInTree("btn_tool"));
    for (const ServiceTool& tool : tools) {
        SceneObject& button = pattern.Copy(&row);
        button.SetName("btn_" + tool.page);
        const std::string page = texts[tool.page];
        Write(button, "label", page.substr(0, page.find('\n')));
        button.GetOrAdd<Button>().onClick.Add([&row, open = tool.open] {
            row.SetActive(false);
            open();
        });
    }
    pattern.SetActive(false);
    row.SetActive(false);
    return &toolbar;
}

} // namespace engine
