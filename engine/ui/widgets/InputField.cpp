#include "engine/ui/widgets/InputField.h"

#include "engine/base/Strings.h"
#include "engine/input/Input.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/text/Characters.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/widgets/Touchable.h"

#include <algorithm>
#include <cmath>

namespace engine {

CLASS(InputField, Base<Component>, Implements<ClickHandler>, Implements<TypingHandler>, Member<&InputField::text>,
      Member<&InputField::password>, Member<&InputField::multiLine>, Member<&InputField::label>,
      Member<&InputField::hint>, Call<&InputField::SetText>);

namespace {
// ---- characters and the bytes they take
size_t CharactersIn(std::string_view text) {
    size_t count = 0;
    for (size_t at = 0; at < text.size(); ++count) NextCharacter(text, at);
    return count;
}
size_t ByteOf(std::string_view text, size_t character) {
    size_t at = 0;
    while (character-- > 0 && at < text.size()) NextCharacter(text, at);
    return at;
}
size_t Before(std::string_view text, size_t at) {
    while (at > 0 && (uint8_t(text[--at]) & 0xc0) == 0x80) {}
    return at;
}

// ---- where they stand in the label's own space
class Spots {
public:
    Spots(const TextGraphic& label, const std::string& shown) : label_(label), area_(label.Rect().Area()) {
        layout_.Set(shown, {.font = label.font, .size = label.size, .lineSpacing = label.lineSpacing, .tags = false});
        layout_.Break(Width());
    }
    size_t Count() const { return layout_.Places().size(); }
    float Left(size_t i) const { // in its line
        auto& places = layout_.Places();
        return i < places.size() ? places[i].x : places.empty() ? 0 : places.back().x + places.back().advance;
    }
    // The middle of a caret before character i.
    Vector2 Caret(size_t i) {
        auto& lines = layout_.Break(Width());
        const float column = float(int(label_.alignment) % 3) / 2, row = float(int(label_.alignment) / 3) / 2;
        const float height = lines.empty() ? label_.size : layout_.Height(Width());
        const float top = area_.Max().y - (area_.height - height) * row;
        if (lines.empty()) return {area_.x + area_.width * column, top - label_.size / 2};
        size_t line = lines.size() - 1;
        while (line > 0 && lines[line].first > i) --line;
        const float x = i > lines[line].first && i == lines[line].end ? Left(i - 1) + layout_.Places()[i - 1].advance
                        : i < Count()                                 ? Left(i)
                                                                      : 0;
        return {area_.x + (area_.width - lines[line].width) * column + x, top - lines[line].base + label_.size * 0.35f};
    }
    // The character before which a caret is nearest to a point.
    size_t Nearest(Vector2 point) {
        size_t nearest = 0;
        float best = 1e30f;
        for (size_t i = 0; i <= Count(); ++i) {
            const Vector2 way = Caret(i) - point;
            const float far = std::abs(way.y) * 100 + std::abs(way.x); // the line counts first
            if (far < best) best = far, nearest = i;
        }
        return nearest;
    }
    float Height() { return layout_.Height(Width()); }
    float LineHeight() { return Height() / float(std::max<size_t>(layout_.Break(Width()).size(), 1)); }

private:
    float Width() const { return label_.wrap ? area_.width : TextLayout::nowhere; }
    const TextGraphic& label_;
    Rect area_;
    TextLayout layout_;
};
} // namespace

// ---- its parts
TextGraphic& InputField::MakeText(const char* name) {
    auto& made = SceneObject::MakeUI(name, &Owner()).Add<TextMesh>();
    made.Owner().SetLayer(Owner().Layer());
    made.Rect().Stretch();
    made.Rect().SetSizeDelta({-16, 0});
    made.SetAlignment(TextAlignment::Left);
    made.SetWrap(false);
    made.SetTakesTaps(false);
    if (label) made.SetFont(label->font), made.SetSize(label->size);
    return made;
}
void InputField::OnCreate() {
    MakeTouchable(Owner());
    if (!label) label = &MakeText("Text");
    Show();
}
void InputField::OnDisable() {
    if (Editing()) Input::SetFocus(nullptr);
}

void InputField::SetHint(std::string value) {
    if (!hint) hint = &MakeText("Hint");
    hint->SetText(std::move(value));
    Show();
}
void InputField::SetFont(Held<Font> font) {
    if (!label) label = &MakeText("Text");
    label->SetFont(font);
    if (hint) hint->SetFont(font);
    Show();
}
void InputField::SetRoom(int columns, Action<> onFull) {
    columns_ = columns;
    onFull_ = std::move(onFull);
}
Held<Font> InputField::GetFont() const { return label ? label->font : Held<Font>(); }
void InputField::SetPassword(bool value) {
    password = value;
    Show();
}

// ---- its text
void InputField::SetText(std::string value) { Change(0, text.size(), value); }

void InputField::Change(size_t from, size_t count, const std::string& with) {
    std::string changed = text;
    changed.replace(from, count, with);
    caret_ = from + with.size();
    const bool real = changed != text;
    text = std::move(changed);
    Show();
    if (real) onChanged.Guarded("a listener of an input field", text);
}

void InputField::OnTyped(const std::string& typed) {
    std::string plain = typed;
    std::erase_if(plain, [this](char c) { return (uint8_t(c) < 0x20 || c == 0x7f) && !(multiLine && c == '\n'); });
    if (columns_ > 0) plain = WithoutInvisible(plain); // they take no room, so there would be no end of them
    bool full = false;
    while (columns_ > 0 && !plain.empty() && Columns(text) + Columns(plain) > columns_)
        full = true, plain.resize(Before(plain, plain.size()));
    Change(std::min(caret_, text.size()), 0, plain);
    if (full) onFull_();
}

void InputField::OnKey(Key key) {
    caret_ = std::min(caret_, text.size());
    size_t next = caret_;
    if (next < text.size()) NextCharacter(text, next);
    const size_t before = Before(text, caret_);
    switch (key) {
    case Key::Backspace: return Change(before, caret_ - before, "");
    case Key::Delete: return Change(caret_, next - caret_, "");
    case Key::Left: return MoveCaret(before);
    case Key::Right: return MoveCaret(next);
    case Key::Home: return MoveCaret(0);
    case Key::End: return MoveCaret(text.size());
    case Key::Up: return MoveByLines(-1);
    case Key::Down: return MoveByLines(1);
    case Key::Enter:
        if (multiLine) return Change(caret_, 0, "\n");
        Input::SetFocus(nullptr);
        return onEnter.Guarded("a listener of an input field", text);
    case Key::Escape: return Input::SetFocus(nullptr);
    default: return;
    }
}

// ---- the edit
bool InputField::Editing() const { return Input::Focus() == this; }

void InputField::Edit() { EditAt(text.size()); }

void InputField::EditAt(size_t caret) {
    if (!Editing()) CallEvery(0.5f, 0.5f, Action<>::Of<&InputField::Blink>(this), "caret");
    Input::SetFocus(this);
    MoveCaret(caret);
}

void InputField::OnPointerClick(PointerEvent& event) {
    if (event.button != PointerButton::Primary) return;
    Vector2 at;
    size_t nearest = text.size();
    if (label && Canvas::ScreenToLocal(label->Rect(), event.position, at))
        nearest = ByteOf(text, first_ + Spots(*label, label->text).Nearest(at));
    EditAt(nearest);
}

void InputField::OnFocusLost() {
    CancelTimer("caret");
    Show();
    onEndEdit.Guarded("a listener of an input field", text);
}

void InputField::LateUpdate() {
    if (label && label->Rect().Size().x != shownIn_) Show(); // it was laid out anew
}

void InputField::MoveCaret(size_t to) {
    caret_ = to;
    Show();
}
void InputField::MoveByLines(int down) {
    if (!multiLine || !label) return;
    Spots spots(*label, label->text);
    const Vector2 from = spots.Caret(CharactersIn(std::string_view(text).substr(0, caret_)));
    MoveCaret(ByteOf(text, spots.Nearest(from - Vector2(0, float(down) * spots.LineHeight()))));
}
void InputField::Blink() {
    if (mark_) mark_->SetActive(!mark_->Active());
}

void InputField::Show() {
    if (hint) hint->SetEnabled(text.empty());
    if (!label) return;
    std::string shown = password ? std::string(CharactersIn(text), '*') : text;
    const bool editing = Editing();
    const size_t caret = editing ? CharactersIn(std::string_view(text).substr(0, caret_)) : 0;
    // A line that is too long shows the part around the caret.
    shownIn_ = label->Rect().Size().x;
    const float room = std::max(0.0f, shownIn_);
    if (Spots all(*label, shown); !label->wrap && all.Left(all.Count()) > room) {
        first_ = std::min(first_, caret);
        while (first_ < caret && all.Left(caret) - all.Left(first_) > room) ++first_;
        size_t end = first_;
        while (end < all.Count() && all.Left(end + 1) - all.Left(first_) <= room) ++end;
        const size_t from = ByteOf(shown, first_);
        shown = shown.substr(from, ByteOf(shown, end) - from);
    } else
        first_ = 0;
    label->SetRich(false); // what a player types is no markup
    label->SetText(shown);
    if (UIRect& lines = label->Rect(); multiLine)
        lines.SetSizeDelta({lines.SizeDelta().x, std::max(Spots(*label, shown).Height(), label->size)});

    if (!mark_ && editing) {
        mark_ = &SceneObject::MakeUI("Caret", &label->Owner());
        mark_->SetLayer(label->Owner().Layer());
        mark_->Add<Image>().SetTakesTaps(false);
    }
    if (!mark_) return;
    mark_->SetActive(editing);
    if (!editing) return;
    mark_->Get<Image>()->SetColor(label->color);
    mark_->Rect()->SetSizeDelta({2, label->size});
    const Vector2 at = Spots(*label, shown).Caret(caret - first_);
    mark_->GetTransform().SetLocalPosition(Vector3(at));
    if (multiLine) Follow(at);
}

// Moves the label as little as brings the caret's line into the viewport.
void InputField::Follow(Vector2 caret) {
    UIRect& lines = label->Rect();
    const float room = Checked(label->Owner().Parent()->Rect())->Size().y, depth = lines.Area().Max().y - caret.y;
    float hidden = std::max(lines.AnchoredPosition().y, depth + label->size - room); // above the viewport
    hidden = std::min({hidden, depth - label->size, lines.Size().y - room});
    lines.SetAnchoredPosition({lines.AnchoredPosition().x, std::max(hidden, 0.0f)});
}

} // namespace engine
