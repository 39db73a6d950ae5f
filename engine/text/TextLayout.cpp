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

const std::vector<TextLayout::Line>& TextLayout::Break(float width) {
    if (width == width_ || (width_ == nowhere && width >= size_.x && size_.x > 0)) return lines_;
    width_ = width;
    lines_.clear();
    height_ = 0;
    Font* font = look_.font.get();
    if (!font || text_.empty()) return lines_;

    auto& characters = rich_.characters;
    auto isSpace = [&](size_t i) { return characters[i].code == ' ' || characters[i].code == '\t'; };
    auto mayBreakBefore = [&](size_t i) {
        char32_t before = characters[i - 1].code, next = characters[i].code;
        if (isSpace(i - 1)) return !isSpace(i);
        return (BreaksAnywhere(before) || BreaksAnywhere(next)) && MayEndLine(before) && MayBeginLine(next) &&
               !isSpace(i);
    };
    auto endLine = [&](size_t first, size_t end, float lineWidth) {
        float size = 0; // the largest on the line
        for (size_t i = first; i < end; ++i) size = std::max(size, rich_.styles[characters[i].style].size);
        if (first == end) size = look_.size;
        float height = size * font->LineHeight();
        // The line's own spacing lies above it, so the first one has none.
        float top = lines_.empty() ? 0 : height_ + height * (look_.lineSpacing - 1);
        float lead = (font->LineHeight() - font->Ascent() - font->Descent()) / 2;
        lines_.push_back({uint32_t(first), uint32_t(end), lineWidth, top + size * (font->Ascent() + lead)});
        height_ = top + height;
    };

    // A Chinese or Japanese phrase doesn't begin with its first one or two characters at a line's end.
    auto beforeABeginning = [&](size_t first, size_t end) {
        for (size_t at = end - 1; at + 2 >= end && at > first + 6; --at)
            if (EndsPhrase(characters[at - 1].code) && mayBreakBefore(at)) return at;
        return end;
    };

    // Ends a paragraph, the last line of which begins at `first`. One lone character there takes another with it from
    // the line before.
    float above = 0; // the height up to the line before
    auto endParagraph = [&](size_t first, size_t end, float lineWidth) {
        const bool hasLineBefore = first > 0 && characters[first - 1].code != '\n';
        auto isInk = [&](size_t i) { return characters[i].code > ' ' && MayBeginLine(characters[i].code); };
        size_t inks = 0;
        for (size_t i = first; i < end; ++i) inks += isInk(i);
        if (!hasLineBefore || inks != 1 || !BreaksAnywhere(characters[first].code))
            return endLine(first, end, lineWidth);
        const size_t before = lines_.back().first;
        size_t next = first - 1;
        while (next > before && !mayBreakBefore(next)) --next;
        if (next < before + 4 || first - next > 4) return endLine(first, end, lineWidth); // narrow, or a long word
        next = beforeABeginning(before, next);
        const float start = places_[next].x, moved = places_[first - 1].x + places_[first - 1].advance - start;
        for (size_t i = next; i < first; ++i) places_[i].x -= start;
        for (size_t i = first; i < end; ++i) places_[i].x += moved;
        lines_.pop_back(), height_ = above;
        endLine(before, next, places_[next - 1].x + places_[next - 1].advance);
        endLine(next, end, lineWidth + moved);
    };

    float room = width * 1.00001f + 0.01f; // a text fits where it has just the width it asked for
    size_t first = 0, breakAt = 0;         // breakAt: where the line may end; `first` for nowhere yet
    float x = 0, widthAtBreak = 0;
    float inked = 0; // up to the last character that is no space
    for (size_t i = 0; i < characters.size(); ++i) {
        if (i > first && mayBreakBefore(i)) breakAt = i, widthAtBreak = inked;
        while (i > first && !isSpace(i) && places_[i].advance > 0 && x + places_[i].advance > room) {
            bool atWord = breakAt > first;
            size_t next = atWord ? beforeABeginning(first, breakAt) : i; // a word longer than the line is cut
            above = height_;
            if (next < breakAt) widthAtBreak = places_[next - 1].x + places_[next - 1].advance;
            endLine(first, next, atWord ? widthAtBreak : inked);
            float shift = next < i ? places_[next].x : x;
            for (size_t k = next; k < i; ++k) places_[k].x -= shift;
            x -= shift, inked = std::max(inked - shift, 0.0f);
            first = breakAt = next;
            for (size_t k = next + 1; k <= i; ++k) // where the word that moved down may be broken itself
                if (mayBreakBefore(k)) breakAt = k, widthAtBreak = places_[k - 1].x + places_[k - 1].advance;
        }
        places_[i].x = x;
        x += places_[i].advance;
        if (!isSpace(i) && places_[i].advance > 0) inked = x;
        if (characters[i].code == '\n') {
            endParagraph(first, i + 1, std::max(inked, std::min(x, width)));
            first = breakAt = i + 1;
            x = inked = 0;
        }
    }
    endParagraph(first, characters.size(), std::max(inked, std::min(x, width)));
    return lines_;
}

float TextLayout::Height(float width) {
    Break(width);
    return height_;
}

} // namespace engine
