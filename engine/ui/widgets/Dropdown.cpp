#include "engine/ui/widgets/Dropdown.h"

#include "engine/input/Input.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Taps.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Touchable.h"

#include <algorithm>

namespace engine {

CLASS(Dropdown, Base<Component>, Implements<ClickHandler>, Implements<TypingHandler>, Member<&Dropdown::options>,
      Member<&Dropdown::value>, Member<&Dropdown::caption>, Member<&Dropdown::list>, Member<&Dropdown::row>,
      Call<&Dropdown::SetValue>);

void Dropdown::OnCreate() {
    MakeTouchable(Owner());
    if (list) list->SetActive(false);
    if (row) row->SetActive(false);
    Show();
}

void Dropdown::SetOptions(std::vector<std::string> to) {
    Close();
    options = std::move(to);
    value = std::clamp(value, 0, std::max(0, int(options.size()) - 1));
    Show();
}
void Dropdown::SetValue(int to) {
    to = std::clamp(to, 0, std::max(0, int(options.size()) - 1));
    if (to == value) return;
    value = to;
    Show();
    onChanged.Guarded("a listener of a dropdown", value);
}
const std::string& Dropdown::Chosen() const {
    static const std::string none;
    return value >= 0 && size_t(value) < options.size() ? options[size_t(value)] : none;
}
void Dropdown::Show() {
    if (caption) caption->SetText(Chosen());
}

bool Dropdown::IsOpen() const { return Input::Focus() == this; }

void Dropdown::Open() {
    if (IsOpen() || !list || !row || !row->Parent()) return;
    for (size_t i = 0; i < options.size(); ++i) {
        SceneObject& made = row->Copy(row->Parent());
        if (TextGraphic* text = made.GetInChildren<TextGraphic>(true)) text->SetText(options[i]);
        made.GetOrAdd<Button>().onClick.Add({this, [this, i] {
                                                 Close();
                                                 SetValue(int(i));
                                             }});
        made.SetActive(true);
        rows_.emplace_back(&made);
    }
    Canvas& over = list->GetOrAdd<Canvas>();
    over.SetOverrideSorting(true);
    over.SetOrder(Canvas::AboveMovieOrder);
    list->GetOrAdd<TapTester>();
    list->SetActive(true);
    Input::SetFocus(this);
}

void Dropdown::Close() {
    if (IsOpen()) Input::SetFocus(nullptr);
}
void Dropdown::OnFocusLost() {
    if (list) list->SetActive(false);
    for (auto& made : std::exchange(rows_, {})) Destroy(made.get());
}

void Dropdown::OnPointerClick(PointerEvent&) {
    if (IsOpen())
        Close();
    else
        Open();
}
void Dropdown::OnKey(Key key) {
    if (key == Key::Escape) Close();
}

} // namespace engine
