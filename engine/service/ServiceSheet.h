// The one plain sheet on which the stand-ins show what a phone's services would show by themselves. It lies over
// everything until one of its buttons is pressed. Its looks are the template "ServiceSheet".
#pragma once
#include "engine/base/Action.h"
#include "engine/base/Vector.h"

#include <string>
#include <vector>

namespace engine {

class SceneObject;

// The stand-ins' own texts: "ServiceTexts.json" has an object for each language. What one lacks is said in English.
class ServiceTexts {
public:
    static ServiceTexts Load(std::string language); // from the content
    ServiceTexts(std::string json, std::string language) : json_(std::move(json)), language_(std::move(language)) {}
    std::string operator[](const std::string& name) const; // the name itself if there is no such text
    void SetFont(const SceneObject& within) const;         // that of the language, for every text there

private:
    std::string json_, language_;
};

// The first line of the text is the title. Without `no` there is one button. `done` hears whether `yes` was pressed;
// where the content has no sheet, it hears no in the next frame.
void ShowServiceSheet(const ServiceTexts& texts, const std::string& text, const std::string& yes, const std::string& no,
                      Action<bool> done = {});
// What the back key does while a sheet is open: it presses `no`, or the only button. False if there is no sheet.
bool LeaveServiceSheet();

struct ServiceTool {
    std::string page; // the name of a text: its title stands on the button "btn_PAGE"
    Action<> open;
};
// A small tab at the screen's edge that unfolds to a button for each tool. The corner goes from (0, 0), bottom left, to
// (1, 1). It stays until it is destroyed; there is none where the content lacks the template "ServiceToolbar".
SceneObject* ShowServiceToolbar(const ServiceTexts& texts, Vector2 corner, const std::vector<ServiceTool>& tools);

} // namespace engine
