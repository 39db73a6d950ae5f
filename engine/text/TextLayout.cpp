#include "engine/text/TextLayout.h"

#include "engine/text/Characters.h"

#include <algorithm>

namespace engine {

static bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }

void TextLayout::Set(std::string_view text, const Look& look) {
    if (text == text_ && look == look_ && width_ != -1) return;
    text_ = text;
    look_ = look;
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
        if (look_.evenDigits && IsDigit(character.code)) places_[i].advance = font->Find('0').advance * size;
    }
    width_ = -1;
    Break(nowhere);
    size_ = {0, height_};
    for (auto& line : lines_) size_.x = std::max(size_.x, line.width);
}

// Breaks a text into lines, each as full as possible. But of all ways with the fewest lines, it chooses the one with
// the fewest faults: cut words, phrases that have only just begun at a line's end, and lines with next to nothing on
// them. To avoid those, up to three fifths of a line may stay empty.
class TextLayout::Breaker {
public:
    Breaker(TextLayout& layout, float width)
        : its_(layout), characters_(layout.rich_.characters), places_(layout.places_), width_(width),
          room_(std::max(0.0f, width) * 1.00001f + 0.01f), // a text must fit in exactly its preferred width
          isChinese_(std::ranges::any_of(characters_, BreaksAnywhere, &RichText::Character::code) &&
                     std::ranges::none_of(characters_, IsHiragana, &RichText::Character::code)) {}
    void Run();

private:
    struct Spot {               // where a line may end and the next one begin
        size_t at = 0;          // its first character
        float x = 0, inked = 0; // the width up to there, and up to the last character before it that isn't a space
        int letters = 0;        // how many up to there, without punctuation that can't begin a line
        int faults = 0;         // of a break here
        // The best continuation from here: where this line ends, and the total cost.
        size_t next = 0;
        std::pair<int, int> linesAndFaults;
    };
    bool IsSpace(size_t i) const { return characters_[i].code == ' ' || characters_[i].code == '\t'; }
    bool IsInk(size_t i) const { return !IsSpace(i) && places_[i].advance > 0; }
    bool MayBreakBefore(size_t i) const;
    int CutsWord(size_t i) const;
    bool HoldsLittle(const Spot& first, const Spot& end) const;
    float EndOf(size_t i) const { return places_[i].x + places_[i].advance; }

    void BreakParagraph(size_t first, size_t end);
    void FindSpots(size_t first, size_t end);
    void ChooseLines();
    void AddLine(size_t first, size_t end, float lineWidth);

    TextLayout& its_;
    const std::vector<RichText::Character>& characters_;
    std::vector<Place>& places_;
    const float width_, room_;
    const bool isChinese_;
    std::vector<Spot> spots_; // of a paragraph that needs several lines, from its beginning to its end
};

void TextLayout::Breaker::Run() {
    size_t first = 0;
    for (size_t i = 0; i < characters_.size(); ++i)
        if (characters_[i].code == '\n') BreakParagraph(std::exchange(first, i + 1), i + 1);
    BreakParagraph(first, characters_.size());
}

void TextLayout::Breaker::BreakParagraph(size_t first, size_t end) {
    float x = 0, inked = 0;
    for (size_t i = first; i < end; ++i) {
        places_[i].x = x;
        x += places_[i].advance;
        if (IsInk(i)) inked = x;
    }
    const auto lastWidth = [this](float inked, float x) { return std::max(inked, std::min(x, width_)); };
    if (inked <= room_) return AddLine(first, end, lastWidth(inked, x));

    FindSpots(first, end);
    ChooseLines();
    for (size_t i = 0; i + 1 < spots_.size(); i = spots_[i].next) {
        const Spot &from = spots_[i], &to = spots_[from.next];
        for (size_t k = from.at; k < to.at; ++k) places_[k].x -= from.x;
        const float lineWidth = to.inked - from.x;
        AddLine(from.at, to.at, to.at == end ? lastWidth(lineWidth, to.x - from.x) : lineWidth);
    }
}

void TextLayout::Breaker::FindSpots(size_t first, size_t end) {
    spots_.assign(1, {.at = first});
    float inked = 0;
    int letters = 0;
    size_t phrase = first;
    for (size_t i = first; i < end; ++i) {
        if (i > first && MayBreakBefore(i)) {
            if (EndsPhrase(characters_[i - 1].code)) phrase = i;
            const bool cuts = i > phrase && !IsSpace(i - 1);
            const int faults = !cuts ? 0 : (i - phrase <= 2) + CutsWord(i);
            spots_.push_back({.at = i, .x = places_[i].x, .inked = inked, .letters = letters, .faults = faults});
        } else if (i > first && IsInk(i) && EndOf(i) - spots_.back().x > room_) { // in a word longer than a line
            spots_.push_back({.at = i, .x = places_[i].x, .inked = inked, .letters = letters});
        }
        if (IsInk(i)) {
            inked = EndOf(i);
            letters += MayBeginLine(characters_[i].code);
        }
    }
    spots_.push_back({.at = end, .x = EndOf(end - 1), .inked = inked, .letters = letters});
}

// From the last line up, so that the best continuation is known wherever a line may end.
void TextLayout::Breaker::ChooseLines() {
    const size_t end = spots_.size() - 1;
    for (size_t i = end, farthest = end; i-- > 0;) {
        Spot& from = spots_[i];
        const auto width = [&](size_t to) { return spots_[to].inked - from.x; };
        while (farthest > i + 1 && width(farthest) > room_) --farthest;
        for (size_t to = farthest; to > i; --to) {
            if (to < farthest && (its_.look_.typed || width(to) * 5 < width_ * 2)) break;
            auto [lines, faults] = spots_[to].linesAndFaults;
            faults += spots_[to].faults + (HoldsLittle(from, spots_[to]) ? 2 : 0);
            if (const std::pair all(lines + 1, faults); to == farthest || all < from.linesAndFaults) {
                from.next = to;
                from.linesAndFaults = all;
            }
        }
    }
}

// Whether a line holds just one letter, or a word that is short for the line. In Chinese only one letter counts, as
// another might cut a word.
bool TextLayout::Breaker::HoldsLittle(const Spot& first, const Spot& end) const {
    return (!isChinese_ && (end.inked - first.x) * 5 < width_) || end.letters - first.letters < 2;
}

void TextLayout::Breaker::AddLine(size_t first, size_t end, float lineWidth) {
    const Font& font = *its_.look_.font;
    float size = 0; // the largest on the line
    for (size_t i = first; i < end; ++i) size = std::max(size, its_.rich_.styles[characters_[i].style].size);
    if (first == end) size = its_.look_.size;
    const float height = size * font.LineHeight();
    // A line's spacing is above it, so the first one has none.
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

// How badly a break there cuts a word. Neither Chinese nor Japanese has spaces. But a number belongs to what it counts,
// and most Japanese words begin where the hiragana of the previous one ends. "お" and "ご" aren't such endings, and a
// fraction ("5分の1") is one word.
int TextLayout::Breaker::CutsWord(size_t i) const {
    const char32_t before = characters_[i - 1].code, next = characters_[i].code;
    const auto isEnding = [](char32_t c) { return IsHiragana(c) && c != U'お' && c != U'ご'; };
    if (isChinese_) { // what a number counts may be two characters, as in "2回合"
        if (IsDigit(before)) return 2;
        return i > 1 && IsDigit(characters_[i - 2].code);
    }
    return !isEnding(before) || isEnding(next) || (before == U'の' && IsDigit(next));
}

const std::vector<TextLayout::Line>& TextLayout::Break(float width) {
    if (width == width_ || (width_ == nowhere && width >= size_.x && size_.x > 0)) return lines_;
    width_ = width;
    lines_.clear();
    height_ = 0;
    if (look_.font && !text_.empty()) Breaker(*this, width).Run();
    return lines_;
}

float TextLayout::Height(float width) {
    Break(width);
    return height_;
}

} // namespace engine
