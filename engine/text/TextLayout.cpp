#include "engine/text/TextLayout.h"

#include "engine/text/Characters.h"

#include <algorithm>

namespace engine {

void TextLayout::Set(std::string_view text, const Look& look) {
    if (text == text_ && look == look_ && width_ != -1) return;
    text_ = text, look_ = look;
    Measure();
}

void TextLayout::Measure() {
    rich_ = RichText::Read(text_, look_.size, look_.tags, look_.boxes);
    places_.assign(rich_.characters.size(), {});
    Font* font = look_.font.get();
    for (size_t i = 0; font && i < places_.size(); ++i) {
        auto& character = rich_.characters[i];
        float size = rich_.styles[character.style].size;
        if (character.boxWidth > 0) {
            places_[i].advance = character.boxWidth * size;
            continue;
        }
        places_[i].letter = &font->Find(character.code == '\t' ? U' ' : character.code);
        places_[i].advance = places_[i].letter->advance * size * (character.code == '\t' ? 4 : 1);
    }
    width_ = -1;
    Break(nowhere);
    size_ = {0, height_};
    for (auto& line : lines_) size_.x = std::max(size_.x, line.width);
}

// Lays a text out in lines, one character after the other.
class TextLayout::Breaker {
public:
    Breaker(TextLayout& layout, float width, bool wholeWords)
        : its_(layout), characters_(layout.rich_.characters), places_(layout.places_), width_(width),
          wholeWords_(wholeWords) {}
    void Run();

private:
    bool IsSpace(size_t i) const { return characters_[i].code == ' ' || characters_[i].code == '\t'; }
    bool IsInk(size_t i) const { return characters_[i].code > ' ' && MayBeginLine(characters_[i].code); }
    bool MayBreakBefore(size_t i) const;
    size_t BeforeABeginning(size_t first, size_t end) const;
    size_t BeforeItsWord(size_t first, size_t end) const;
    float EndOf(size_t i) const { return places_[i].x + places_[i].advance; }

    void BreakBefore(size_t i);
    void EndParagraph(size_t end);
    bool IsAlone(size_t end, float lineWidth) const;
    void AddLine(size_t first, size_t end, float lineWidth);

    TextLayout& its_;
    const std::vector<RichText::Character>& characters_;
    std::vector<Place>& places_;
    const float width_;
    const bool wholeWords_; // of Japanese

    size_t first_ = 0, breakAt_ = 0; // of the present line; where it may end, `first_` for nowhere yet
    float widthAtBreak_ = 0;
    float x_ = 0, inked_ = 0; // the line's width so far, and up to the last character that is no space
    float above_ = 0;         // the height up to the line before
};

void TextLayout::Breaker::Run() {
    const float room = width_ * 1.00001f + 0.01f; // a text fits where it has just the width it asked for
    for (size_t i = 0; i < characters_.size(); ++i) {
        if (i > first_ && MayBreakBefore(i)) breakAt_ = i, widthAtBreak_ = inked_;
        const float advance = places_[i].advance;
        while (i > first_ && !IsSpace(i) && advance > 0 && x_ + advance > room) BreakBefore(i);
        places_[i].x = x_;
        x_ += advance;
        if (!IsSpace(i) && advance > 0) inked_ = x_;
        if (characters_[i].code == '\n') {
            EndParagraph(i + 1);
            first_ = breakAt_ = i + 1;
            x_ = inked_ = 0;
        }
    }
    EndParagraph(characters_.size());
}

// There is no more room for this character: a word moves down with it, and one that is longer than the line is cut.
void TextLayout::Breaker::BreakBefore(size_t i) {
    const bool atWord = breakAt_ > first_;
    const size_t next = atWord ? BeforeABeginning(first_, BeforeItsWord(first_, breakAt_)) : i;
    above_ = its_.height_;
    if (next < breakAt_) widthAtBreak_ = EndOf(next - 1);
    AddLine(first_, next, atWord ? widthAtBreak_ : inked_);
    const float shift = next < i ? places_[next].x : x_;
    for (size_t k = next; k < i; ++k) places_[k].x -= shift;
    x_ -= shift, inked_ = std::max(inked_ - shift, 0.0f);
    first_ = breakAt_ = next;
    for (size_t k = next + 1; k <= i; ++k) // where the word that moved down may be broken itself
        if (MayBreakBefore(k)) breakAt_ = k, widthAtBreak_ = EndOf(k - 1);
}

// What stands alone on the last line, one character or one short word, takes another with it from the line before,
// unless that would become the shorter one.
void TextLayout::Breaker::EndParagraph(size_t end) {
    const float lineWidth = std::max(inked_, std::min(x_, width_));
    if (first_ == 0 || characters_[first_ - 1].code == '\n' || !IsAlone(end, lineWidth))
        return AddLine(first_, end, lineWidth);
    const size_t before = its_.lines_.back().first;
    size_t next = first_ - 1;
    while (next > before && !MayBreakBefore(next)) --next;
    next = BeforeABeginning(before, next);
    const float start = places_[next].x, moved = EndOf(first_ - 1) - start;
    if (start < moved + lineWidth) return AddLine(first_, end, lineWidth);
    for (size_t i = next; i < first_; ++i) places_[i].x -= start;
    for (size_t i = first_; i < end; ++i) places_[i].x += moved;
    its_.lines_.pop_back(), its_.height_ = above_;
    size_t ink = next;
    while (IsSpace(ink - 1)) --ink;
    AddLine(before, next, EndOf(ink - 1));
    AddLine(next, end, lineWidth + moved);
}

bool TextLayout::Breaker::IsAlone(size_t end, float lineWidth) const {
    size_t inks = 0, spaces = 0;
    for (size_t i = first_; i < end; ++i) inks += IsInk(i), spaces += IsSpace(i);
    if (BreaksAnywhere(characters_[first_].code)) return inks == 1;
    return inks > 0 && spaces == 0 && IsSpace(first_ - 1) && lineWidth * 4 < its_.lines_.back().width;
}

void TextLayout::Breaker::AddLine(size_t first, size_t end, float lineWidth) {
    const Font& font = *its_.look_.font;
    float size = 0; // the largest on the line
    for (size_t i = first; i < end; ++i) size = std::max(size, its_.rich_.styles[characters_[i].style].size);
    if (first == end) size = its_.look_.size;
    const float height = size * font.LineHeight();
    // The line's own spacing lies above it, so the first one has none.
    const float top = its_.lines_.empty() ? 0 : its_.height_ + height * (its_.look_.lineSpacing - 1);
    const float lead = (font.LineHeight() - font.Ascent() - font.Descent()) / 2;
    its_.lines_.push_back({uint32_t(first), uint32_t(end), lineWidth, top + size * (font.Ascent() + lead)});
    its_.height_ = top + height;
}

bool TextLayout::Breaker::MayBreakBefore(size_t i) const {
    const char32_t before = characters_[i - 1].code, next = characters_[i].code;
    if (IsSpace(i - 1)) return !IsSpace(i);
    return (BreaksAnywhere(before) || BreaksAnywhere(next)) && MayEndLine(before) && MayBeginLine(next) && !IsSpace(i);
}

// A Chinese or Japanese phrase doesn't begin with its first one or two characters at a line's end.
size_t TextLayout::Breaker::BeforeABeginning(size_t first, size_t end) const {
    for (size_t at = end - 1; at + 2 >= end && at > first + 6; --at)
        if (EndsPhrase(characters_[at - 1].code) && MayBreakBefore(at)) return at;
    return end;
}

// Japanese has no spaces, but most of its words begin where the hiragana of the one before ends. "お" and "ご" belong
// to the word behind them, and a fraction such as "5分の1" is one word.
size_t TextLayout::Breaker::BeforeItsWord(size_t first, size_t end) const {
    for (size_t at = end; wholeWords_ && at + 6 >= end && at > first + 3; --at) {
        const char32_t before = characters_[at - 1].code, next = characters_[at].code;
        if (EndsPhrase(before) && MayBreakBefore(at)) return at;
        if (IsSpace(at - 1)) break;
        if (!IsHiragana(before) || IsHiragana(next) || (before == U'の' && next >= '0' && next <= '9')) continue;
        const size_t beginning = before == U'お' || before == U'ご' ? at - 1 : at;
        if (MayBreakBefore(beginning)) return beginning;
    }
    return end;
}

const std::vector<TextLayout::Line>& TextLayout::Break(float width) {
    if (width == width_ || (width_ == nowhere && width >= size_.x && size_.x > 0)) return lines_;
    width_ = width;
    const auto run = [&](bool wholeWords) {
        lines_.clear();
        height_ = 0;
        if (look_.font && !text_.empty()) Breaker(*this, width, wholeWords).Run();
        return lines_.size();
    };
    // Whole words look better, but aren't worth a line more.
    const auto isHiragana = [](auto& character) { return IsHiragana(character.code); };
    if (const size_t fewest = run(false); fewest > 1 && std::ranges::any_of(rich_.characters, isHiragana))
        if (run(true) > fewest) run(false);
    return lines_;
}

float TextLayout::Height(float width) {
    Break(width);
    return height_;
}

} // namespace engine
