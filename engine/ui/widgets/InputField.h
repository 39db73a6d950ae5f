// A line of text for the player to type. A click gives it the focus; Enter, Escape or a press elsewhere ends the edit.
// Tab moves to the next field that a click would reach, Shift+Tab to the previous one. If all these fields are empty,
// Escape also goes back. With `multiLine`, Enter begins a new line, and the label grows downwards with its text. The
// label should then be anchored to the top of a viewport, as the content of a ScrollView; the field moves it to keep
// the caret in sight. The view must enclose the field, since a drag over the field selects.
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
    bool password = false; // shows an asterisk for each character
    bool multiLine = false;
    bool spaces = true;     // false drops those that are typed
    Ref<TextGraphic> label; // shows the text; created if not set
    Ref<TextGraphic> hint;  // shown while the text is empty
    Signal<std::string> onChanged, onEndEdit;
    Signal<std::string> onEnter; // after onEndEdit, when Enter has ended the edit

    void SetText(std::string value);
    void SetPassword(bool value);
    void SetHint(std::string value);
    // Limits typing to so many columns (see Characters.h), and calls `onFull` when something is dropped.
    void SetRoom(int columns, Action<> onFull);
    void SetFont(Held<Font> font); // for text and hint
    Held<Font> GetFont() const;
    void Edit(); // like a click, with the caret after the text
    // Continues the last edit, if a click would reach its field. Called after a message has interrupted it.
    static void Resume();
    bool Editing() const;

    void OnPointerClick(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnTyped(const std::string& typed) override;
    void OnKey(Key key) override;
    bool KeepsEscape() const override;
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
    struct Place { // the caret's
        Place(size_t before, bool full = false) : byte(before), behind(full) {}
        size_t byte; // the byte that it is before
        bool behind; // shown after a full line's last letter, not before the next line's first
    };
    std::pair<size_t, size_t> Selected() const;
    const char* Gaps() const { return password ? "" : " \n"; } // the characters between words; a password has none
    void Replace(const std::string& with);                     // replaces the selection, and puts the caret after it
    void EditAt(Place caret, bool selecting = false);
    void EditNext(bool back);
    bool Reached() const; // whether a click would reach it
    void MoveCaret(Place to, bool selecting);
    Place CaretAt(Vector2 screenPoint) const;
    void MoveBy(float right, int lines); // moves the caret in the label; lines count downwards
    void Show();
    // The part around the caret if the line is too long for the label; otherwise all.
    std::string PartAround(size_t caret, const std::string& shown);
    // Shows the caret, and what is selected or composed. Positions are in characters of the shown text.
    void ShowMarks(const std::string& shown, size_t from, size_t end, size_t caret);
    void Follow(Vector2 caret);
    void Blink();
    TextGraphic& MakeText(const char* name);

    int columns_ = 0; // 0 for any number
    Action<> onFull_;
    size_t caret_ = 0, anchor_ = 0; // the bytes after them; the text between the two is selected
    bool behind_ = false;           // see Place
    size_t first_ = 0;              // the first character shown
    float shownIn_ = 0;             // the label's width when first_ was set
    std::string composed_;          // by an input method, at the caret; not part of the text yet
    size_t composedCaret_ = 0;      // the caret's place in it, in characters
    Ref<SceneObject> mark_;         // the caret's picture
    Ref<TextMarks> marks_;
};

} // namespace engine
