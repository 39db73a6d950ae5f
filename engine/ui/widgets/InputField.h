// A line of text that the player types. A click gives it the focus; Enter, Escape or a press elsewhere ends the edit.
// With `multiLine`, Enter begins a new line, and the label grows downwards with its text. It should then hang from the
// top of a viewport, as the content of a ScrollView; the field moves it so that the caret stays in sight.
#pragma once
#include "engine/base/Vector.h"
#include "engine/content/Asset.h"
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

#include <string>

namespace engine {

class Font;
class TextGraphic;

class InputField : public Component, public ClickHandler, public TypingHandler {
public:
    std::string text;
    bool password = false; // shows a star for each character
    bool multiLine = false;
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
    bool Editing() const;

    void OnPointerClick(PointerEvent& event) override;
    void OnTyped(const std::string& typed) override;
    void OnKey(Key key) override;
    void OnFocusLost() override;
    void OnCreate() override;
    void LateUpdate() override;
    void OnDisable() override;
    void OnSettings() override { Show(); }

private:
    void Change(size_t from, size_t count, const std::string& with); // replaces bytes and puts the caret behind them
    void EditAt(size_t caret);
    void MoveCaret(size_t to);
    void MoveByLines(int down);
    void Show();
    void Follow(Vector2 caret);
    void Blink();
    TextGraphic& MakeText(const char* name);

    int columns_ = 0; // 0 for any number
    Action<> onFull_;
    size_t caret_ = 0, first_ = 0; // the byte before which it stands; the first character that fits in
    float shownIn_ = 0;            // the label's width at that time
    Ref<SceneObject> mark_;        // the caret's picture
};

} // namespace engine
