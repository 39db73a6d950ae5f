#include "engine/ui/widgets/InputField.h"

#include "engine/base/Strings.h"
#include "engine/input/Input.h"
#include "engine/input/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Secrets.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/Display.h"
#include "engine/text/Characters.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/widgets/Touchable.h"

#include <algorithm>
#include <cmath>

namespace engine {

static Secret InPasswords() {
    return {[](const Object& field) { return static_cast<const InputField&>(field).password; }};
}
CLASS(InputField, Base<Component>, Implements<ClickHandler>, Implements<DragHandler>, Implements<TypingHandler>,
      MarkedMember<&InputField::text, InPasswords>, MarkedMember<&InputField::password, InPasswords>,
      Member<&InputField::multiLine>, Member<&InputField::label>, Member<&InputField::hint>,
      Call<&InputField::SetText>);

// The selection has the colour of the letters, but fainter, so that it seems to be behind them. Composed text is
// underlined.
class TextMarks : public Graphic {
public:
    std::vector<engine::Rect> areas;
    void BuildMesh(Mesh& mesh) override {
        for (const engine::Rect& area : areas) mesh.AddQuad(area, {0, 0, 1, 1}, color.Bytes());
    }
};
CLASS(TextMarks, Base<Graphic>);

namespace {
struct Edit {
    Ref<InputField> field; // null if Escape has ended it
    double endedAt = 0;    // in real seconds
};
PerGame<Edit> lastEdit;

// ---- characters and the bytes they take
size_t CharactersIn(std::string_view text, size_t bytes = std::string::npos) { // in the first `bytes`
    size_t count = 0;
    for (size_t at = 0; at < std::min(text.size(), bytes); ++count) NextCharacter(text, at);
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
size_t After(std::string_view text, size_t at) {
    if (at < text.size()) NextCharacter(text, at);
    return at;
}

// ---- words and the gaps between them
size_t WordBefore(std::string_view text, size_t at, const char* gaps) {
    text = text.substr(0, text.substr(0, at).find_last_not_of(gaps) + 1);
    return text.find_last_of(gaps) + 1;
}
size_t WordAfter(std::string_view text, size_t at, const char* gaps) {
    return std::min(text.find_first_of(gaps, text.find_first_not_of(gaps, at)), text.size());
}

// ---- their places in the label's own space
class Spots {
public:
    Spots(const TextGraphic& label, const std::string& shown) : label_(label), area_(label.Rect().Area()) {
        layout_.Set(
            shown,
            {.font = label.font, .size = label.size, .lineSpacing = label.lineSpacing, .tags = false, .typed = true});
        layout_.Break(Width());
    }
    size_t Count() const { return layout_.Places().size(); }
    float Left(size_t i) const { // in its line
        auto& places = layout_.Places();
        return i < places.size() ? places[i].x : places.empty() ? 0 : places.back().x + places.back().advance;
    }
    // The centre of a caret before character i. If a full line ends there, `behind` puts it after that line instead.
    Vector2 Caret(size_t i, bool behind = false) {
        auto& lines = layout_.Break(Width());
        const float column = float(int(label_.alignment) % 3) / 2, row = float(int(label_.alignment) / 3) / 2;
        const float height = lines.empty() ? label_.size : layout_.Height(Width());
        const float top = area_.Max().y - (area_.height - height) * row;
        if (lines.empty()) return {area_.x + area_.width * column, top - label_.size / 2};
        auto line = std::ranges::upper_bound(lines, i, {}, &TextLayout::Line::first) - 1;
        if (behind && i > 0 && line->first == i && layout_.Text().characters[i - 1].code > ' ') --line;
        const float x = i > line->first && i == line->end ? Left(i - 1) + layout_.Places()[i - 1].advance
                        : i < Count()                     ? Left(i)
                                                          : 0;
        return {area_.x + (area_.width - line->width) * column + x, top - line->base + label_.size * 0.35f};
    }
    // The caret position nearest to a point: the character that it is before, and `behind`.
    std::pair<size_t, bool> Nearest(Vector2 point) {
        std::pair<size_t, bool> nearest;
        float best = 1e30f;
        for (size_t i = 0; i <= Count(); ++i)
            for (bool behind : {false, true}) {
                const Vector2 way = Caret(i, behind) - point;
                const float far = std::abs(way.y) * 100 + std::abs(way.x); // the line matters most
                if (far < best) {
                    best = far;
                    nearest = {i, behind};
                }
            }
        return nearest;
    }
    // The areas of these characters, line by line.
    std::vector<Rect> Areas(size_t from, size_t to, float height) {
        std::vector<Rect> areas;
        for (auto& line : layout_.Break(Width())) {
            const size_t first = std::max<size_t>(from, line.first), end = std::min<size_t>(to, line.end);
            if (first >= end) continue;
            const Vector2 at = Caret(first);
            const float right = Left(end - 1) + layout_.Places()[end - 1].advance;
            areas.push_back({at.x, at.y - label_.size * 0.6f, right - Left(first), height});
        }
        return areas;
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
    if (label) {
        made.SetFont(label->font);
        made.SetSize(label->size);
    }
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
std::pair<size_t, size_t> InputField::Selected() const {
    return std::minmax({std::min(anchor_, text.size()), std::min(caret_, text.size())});
}

void InputField::SetText(std::string value) {
    anchor_ = 0;
    caret_ = text.size();
    Replace(value);
}

void InputField::Replace(const std::string& with) {
    const auto [from, to] = Selected();
    std::string changed = text;
    changed.replace(from, to - from, with);
    anchor_ = caret_ = from + with.size();
    behind_ = false;
    const bool real = changed != text;
    text = std::move(changed);
    Show();
    if (real) onChanged.Guarded("a listener of an input field", text);
}

void InputField::OnTyped(const std::string& typed) {
    composed_.clear(); // `typed` is its result
    std::string plain;
    for (size_t at = 0; at < typed.size();) {
        const char32_t c = NextCharacter(typed, at); // 0xfffd if invalid: another program may send anything
        if ((c >= 0x20 && c != 0x7f && c != 0xfffd && (spaces || c != ' ')) || (multiLine && c == '\n'))
            AddCharacter(plain, c);
    }
    bool full = false;
    if (columns_ > 0) {
        plain = WithoutInvisible(plain); // invisible characters take no space, so there could be any number
        const auto [from, to] = Selected();
        int room = columns_ - Columns(text) + Columns(std::string_view(text).substr(from, to - from));
        for (size_t at = 0, next = 0; next < plain.size(); at = next) {
            NextCharacter(plain, next);
            room -= Columns(std::string_view(plain).substr(at, next - at));
            if (room < 0) {
                full = true;
                plain.resize(at);
            }
        }
    }
    if (plain.empty())
        Show();
    else
        Replace(plain);
    if (full) onFull_();
}

void InputField::OnKey(Key key) {
    const auto [from, to] = Selected();
    const bool control = Input::Held(Key::Control), selecting = Input::Held(Key::Shift), selected = from < to;
    const bool ofLine = multiLine && !control;
    constexpr float far = 1e5f;
    caret_ = std::min(caret_, text.size());
    const size_t before = control ? WordBefore(text, caret_, Gaps()) : Before(text, caret_);
    const size_t next = control ? WordAfter(text, caret_, Gaps()) : After(text, caret_);
    const bool cuts = control ? key == Key::X : selecting && key == Key::Delete;
    if (control && key == Key::A) {
        anchor_ = 0;
        return MoveCaret(text.size(), true);
    }
    if (control ? key == Key::V : selecting && key == Key::Insert) return OnTyped(Display::Clipboard());
    if (cuts || (control && (key == Key::C || key == Key::Insert))) {
        if (password || !selected) return;
        Display::SetClipboard(text.substr(from, to - from));
        if (cuts) Replace("");
        return;
    }
    switch (key) {
    case Key::Backspace:
    case Key::Delete:
        if (!selected) anchor_ = key == Key::Delete ? next : before;
        return Replace("");
    case Key::Left: return MoveCaret(selected && !selecting ? from : before, selecting);
    case Key::Right: return MoveCaret(selected && !selecting ? to : next, selecting);
    case Key::Home:
        if (ofLine) return MoveBy(-far, 0);
        return MoveCaret(0, selecting);
    case Key::End:
        if (ofLine) return MoveBy(far, 0);
        return MoveCaret(text.size(), selecting);
    case Key::Up: return MoveBy(0, -1);
    case Key::Down: return MoveBy(0, 1);
    case Key::Enter:
        if (multiLine) return Replace("\n");
        Input::SetFocus(nullptr);
        return onEnter.Guarded("a listener of an input field", text);
    case Key::Escape:
        Input::SetFocus(nullptr);
        *lastEdit = {};
        return;
    case Key::Tab: return EditNext(selecting);
    default: return;
    }
}

// ---- what an input method composes
void InputField::OnComposing(const std::string& composed, int caret) {
    if (!composed.empty()) Replace(""); // replaces the selection
    composed_ = composed;
    composedCaret_ = std::min(size_t(caret), CharactersIn(composed));
    Show();
}

// If the player goes on elsewhere, the composed text counts as confirmed.
void InputField::TakeComposed() {
    if (Composing()) OnTyped(std::exchange(composed_, ""));
}

Rect InputField::CaretOnScreen() const {
    if (!mark_) return {};
    Vector3 corners[4];
    mark_->Rect()->WorldCorners(corners);
    return Rect::Between(Canvas::WorldToScreen(*mark_->Rect(), corners[0]),
                         Canvas::WorldToScreen(*mark_->Rect(), corners[2]));
}

// ---- the edit
bool InputField::Editing() const { return Input::Focus() == this; }

void InputField::Edit() { EditAt(text.size()); }

void InputField::Resume() {
    constexpr double answer = 20; // seconds; a message closed later than that didn't interrupt the edit
    auto& [field, endedAt] = *lastEdit;
    if (field && !Input::Focus() && Time::RealNow() < endedAt + answer && field->Reached()) field->Edit();
}

bool InputField::Reached() const {
    const UIRect& rect = *Checked(Owner().Rect());
    const Vector2 middle = Canvas::WorldToScreen(rect, rect.ToWorld(Vector3(rect.Area().Center())));
    return Input::Listener(Input::Under(middle)) == &Owner();
}

void InputField::EditAt(Place caret, bool selecting) {
    if (!Editing()) CallEvery(0.5f, 0.5f, Action<>::Of<&InputField::Blink>(this), "caret");
    Input::SetFocus(this);
    MoveCaret(caret, selecting);
}

static std::vector<InputField*> AllInTreeOf(const InputField& field) {
    const SceneObject* top = &field.Owner();
    while (top->Parent()) top = top->Parent();
    return top->GetAllInChildren<InputField>();
}

// Going back closes the whole form, and would lose what is typed in its other fields.
bool InputField::KeepsEscape() const {
    return Composing() || !text.empty() || std::ranges::any_of(AllInTreeOf(*this), [](auto* field) {
               return !field->text.empty() && field->Reached();
           });
}

// Edits the next field in the order of the tree, or the previous one. Wraps around at the end.
void InputField::EditNext(bool back) {
    const auto fields = AllInTreeOf(*this);
    size_t at = size_t(std::ranges::find(fields, this) - fields.begin());
    do at = (at + (back ? fields.size() - 1 : 1)) % fields.size();
    while (fields[at] != this && !fields[at]->Reached());
    if (fields[at] == this) return;
    fields[at]->EditAt(0);
    fields[at]->MoveCaret(fields[at]->text.size(), true);
}

InputField::Place InputField::CaretAt(Vector2 screenPoint) const {
    Vector2 at;
    if (!label || !Canvas::ScreenToLocal(label->Rect(), screenPoint, at)) return text.size();
    const auto [character, behind] = Spots(*label, label->text).Nearest(at);
    return {ByteOf(text, first_ + character), behind};
}

// A double click selects the word there.
void InputField::OnPointerClick(PointerEvent& event) {
    if (event.button != PointerButton::Primary || event.dragging) return;
    TakeComposed();
    const Place place = CaretAt(event.position);
    EditAt(place, Input::Held(Key::Shift));
    if (!event.second) return;
    anchor_ = std::string_view(text).substr(0, place.byte).find_last_of(Gaps()) + 1;
    MoveCaret(std::min(text.find_first_of(Gaps(), place.byte), text.size()), true);
}

void InputField::OnBeginDrag(PointerEvent& event) {
    if (event.button != PointerButton::Primary) return;
    TakeComposed();
    EditAt(CaretAt(event.pressPosition));
}
void InputField::OnDrag(PointerEvent& event) {
    if (event.button == PointerButton::Primary && Editing()) MoveCaret(CaretAt(event.position), true);
}

void InputField::OnFocusLost() {
    *lastEdit = {this, Time::RealNow()};
    CancelTimer("caret");
    TakeComposed();
    anchor_ = caret_;
    Show();
    onEndEdit.Guarded("a listener of an input field", text);
}

void InputField::LateUpdate() {
    if (label && label->Rect().Size().x != shownIn_) Show(); // its layout has changed
}

void InputField::MoveCaret(Place to, bool selecting) {
    caret_ = to.byte;
    behind_ = to.behind;
    if (!selecting) anchor_ = caret_;
    Show();
}
void InputField::MoveBy(float right, int lines) {
    if (!multiLine || !label) return;
    Spots spots(*label, label->text);
    const Vector2 from = spots.Caret(CharactersIn(text, caret_), behind_);
    const auto [character, behind] = spots.Nearest(from + Vector2(right, -float(lines) * spots.LineHeight()));
    MoveCaret({ByteOf(text, character), behind}, Input::Held(Key::Shift));
}
void InputField::Blink() {
    if (mark_) mark_->SetActive(!mark_->Active());
}

void InputField::Show() {
    if (hint) hint->SetEnabled(text.empty() && !Composing());
    if (!label) return;
    auto [from, to] = Selected();
    std::string shown = text;
    if (Composing()) {
        shown.insert(from, composed_);
        to = from + composed_.size();
    }
    const size_t marked = CharactersIn(shown, from), markedEnd = CharactersIn(shown, to);
    size_t caret = 0;
    if (Editing()) caret = Composing() ? marked + composedCaret_ : CharactersIn(text, caret_);
    if (password) shown.assign(CharactersIn(shown), '*');
    shown = PartAround(caret, shown);
    label->SetRich(false); // a player's text has no markup
    label->typed = true;
    label->SetText(shown);
    if (UIRect& lines = label->Rect(); multiLine)
        lines.SetSizeDelta({lines.SizeDelta().x, std::max(Spots(*label, shown).Height(), label->size)});
    ShowMarks(shown, marked, markedEnd, caret);
}

std::string InputField::PartAround(size_t caret, const std::string& shown) {
    shownIn_ = label->Rect().Size().x;
    const float room = std::max(0.0f, shownIn_);
    Spots all(*label, shown);
    if (label->wrap || all.Left(all.Count()) <= room) {
        first_ = 0;
        return shown;
    }
    first_ = std::min(first_, caret);
    while (first_ < caret && all.Left(caret) - all.Left(first_) > room) ++first_;
    size_t end = first_;
    while (end < all.Count() && all.Left(end + 1) - all.Left(first_) <= room) ++end;
    const size_t from = ByteOf(shown, first_);
    return shown.substr(from, ByteOf(shown, end) - from);
}

void InputField::ShowMarks(const std::string& shown, size_t from, size_t end, size_t caret) {
    const bool editing = Editing();
    if (!mark_ && editing) {
        const auto make = [this](const char* name) -> SceneObject& {
            SceneObject& made = SceneObject::MakeUI(name, &label->Owner());
            made.SetLayer(label->Owner().Layer());
            return made;
        };
        marks_ = &make("Marks").Add<TextMarks>();
        mark_ = &make("Caret");
        mark_->Add<Image>();
        for (SceneObject* part : {&marks_->Owner(), mark_.get()}) part->Get<Graphic>()->SetTakesTaps(false);
    }
    if (!mark_) return;
    mark_->SetActive(editing);
    marks_->Owner().SetActive(editing);
    if (!editing) return;
    Spots spots(*label, shown);
    Color faint = label->color;
    if (!Composing()) faint.a *= 0.25f;
    marks_->areas = spots.Areas(std::max(from, first_) - first_, std::max(end, first_) - first_,
                                Composing() ? 2 : label->size * 1.2f);
    marks_->GetTransform().SetLocalPosition({});
    marks_->SetColor(faint);
    marks_->SetDirty();
    mark_->Get<Image>()->SetColor(label->color);
    mark_->Rect()->SetSizeDelta({2, label->size * 1.2f});
    const Vector2 at = spots.Caret(caret - first_, behind_);
    mark_->GetTransform().SetLocalPosition(Vector3(at));
    if (multiLine) Follow(at);
}

// Moves the label just enough to bring the caret's line into the viewport.
void InputField::Follow(Vector2 caret) {
    UIRect& lines = label->Rect();
    const float room = Checked(label->Owner().Parent()->Rect())->Size().y, depth = lines.Area().Max().y - caret.y;
    float hidden = std::max(lines.AnchoredPosition().y, depth + label->size - room); // above the viewport
    hidden = std::min({hidden, depth - label->size, lines.Size().y - room});
    lines.SetAnchoredPosition({lines.AnchoredPosition().x, std::max(hidden, 0.0f)});
}

} // namespace engine
