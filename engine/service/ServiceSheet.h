// The plain dialog in which the stand-ins show what a phone's services would show themselves. It covers everything
// until one of its buttons is pressed. The template "ServiceSheet" gives its looks.
#pragma once
#include "engine/base/Action.h"
#include "engine/base/Vector.h"

#include <string>
#include <vector>

namespace engine {

class SceneObject;

// The stand-ins' own texts: "ServiceTexts.json" has an object for each language. What one lacks is shown in English.
class ServiceTexts {
public:
    static ServiceTexts Load(std::string language); // from the content
    ServiceTexts(std::string json, std::string language) : json_(std::move(json)), language_(std::move(language)) {}
    std::string operator[](const std::string& name) const; // the name itself if there is no such text
    void SetFont(const SceneObject& within) const;         // sets the language's font for every text in it

private:
    std::string json_, language_;
};

// The first line of the text is the title. Without `no` there is one button. `done` is told whether `yes` was pressed;
// if the content has no such template, it gets false in the next frame.
void ShowServiceSheet(const ServiceTexts& texts, const std::string& text, const std::string& yes, const std::string& no,
                      Action<bool> done = {});
// Called by the back key: presses `no`, or the only button. False if no sheet is open.
bool LeaveServiceSheet();

struct ServiceTool {
    std::string page; // the name of a text: its title is the label of the button "btn_PAGE"
    Action<> open;
};
// A small tab at the screen's edge that unfolds to a button for each tool. The corner goes from (0, 0), bottom left, to
// (1, 1). It stays until it is destroyed; null if the content lacks the template "ServiceToolbar".
SceneObject* ShowServiceToolbar(const ServiceTexts& texts, Vector2 corner, const std::vector<ServiceTool>& tools);

} // namespace engine
