// A line of text that the player types. A click gives it the focus; Enter, Escape or a press elsewhere ends the edit.
// Tab goes on to the next field that a click would reach, Shift and Tab back.
// With `multiLine`, Enter begins a new line, and the label grows downwards with its text. It should then hang from the
// top of a viewport, as the content of a ScrollView; the field moves it so that the caret stays in sight. That view
// lies around the field, since a drag over the field selects.
#pragma once
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"
#include "engine/content/Asset.h"
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

#include <string>
#include <utility>

namespace engine {

class Font;
class TextGraphic;
class TextMarks;

class InputField : public Component, public ClickHandler, public DragHandler, public TypingHandler {
public:
    std::string text;
    bool password = false; // shows a star for each character
    bool multiLine = false;
    bool spaces = true;     // false leaves out those that are typed
    Ref<TextGraphic> label; // shows the text; made when there is none
    Ref<TextGraphic> hint;  // shown instead while there is no text
    Signal<std::string> onChanged, onEndEdit;
    Signal<std::string> onEnter; // after onEndEdit, when Enter has ended the edit

    void SetText(std::string value);
    void SetPassword(bool value);
    void SetHint(std::string value);
    // Takes no more typing than fits into so many columns, see Characters.h, and tells of what it has left out.
    void SetRoom(int columns, Action<> onFull);
    void SetFont(Held<Font> font); // of text and hint
    Held<Font> GetFont() const;
    void Edit(); // as a click does, with the caret behind the text
    // Goes on with the edit that ended last, if a click would reach its field. A message that came between calls it.
    static void Resume();
    bool Editing() const;

    void OnPointerClick(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnTyped(const std::string& typed) override;
    void OnKey(Key key) override;
    void OnComposing(const std::string& composed, int caret) override;
    bool Composing() const override { return !composed_.empty(); }
    void TakeComposed() override;
    Rect CaretOnScreen() const override;
    void OnFocusLost() override;
    void OnCreate() override;
    void LateUpdate() override;
    void OnDisable() override;
    void OnSettings() override { Show(); }

private:
    struct Place { // of a caret
        Place(size_t before, bool full = false) : byte(before), behind(full) {}
        size_t byte; // before which it stands
        bool behind; // the last letter of a full line, and not before the next line's first
    };
    std::pair<size_t, size_t> Selected() const;
    const char* Gaps() const { return password ? "" : " \n"; } // between its words
    void Replace(const std::string& with);                     // what is selected, and puts the caret behind it
    void EditAt(Place caret, bool selecting = false);
    void EditNext(bool back);
    bool Reached() const; // by a click
    void MoveCaret(Place to, bool selecting);
    Place CaretAt(Vector2 screenPoint) const;
    void MoveBy(float right, int lines); // within the label; lines count downwards
    void Show();
    // The part around the caret, where a line is too long for the label; else all.
    std::string PartAround(size_t caret, const std::string& shown);
    // Shows the caret, and what is selected or composed. All are characters of the shown text.
    void ShowMarks(const std::string& shown, size_t from, size_t end, size_t caret);
    void Follow(Vector2 caret);
    void Blink();
    TextGraphic& MakeText(const char* name);

    int columns_ = 0; // 0 for any number
    Action<> onFull_;
    size_t caret_ = 0, anchor_ = 0; // the bytes before which they stand; what lies between them is selected
    bool behind_ = false;           // see Place
    size_t first_ = 0;              // the first character that fits in
    float shownIn_ = 0;             // the label's width at that time
    std::string composed_;          // by an input method, at the caret; no part of the text yet
    size_t composedCaret_ = 0;      // the character of it before which the caret is seen
    Ref<SceneObject> mark_;         // the caret's picture
    Ref<TextMarks> marks_;
};

} // namespace engine
