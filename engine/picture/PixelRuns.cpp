#include "engine/picture/PixelRuns.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace engine {

static uint32_t Bits(Color32 color) { return std::bit_cast<uint32_t>(color); }

static bool IsClear(std::span<const Color32> row) { // without a branch, so that many pixels are checked at once
    uint32_t all = 0;
    for (const Color32& pixel : row) all |= Bits(pixel);
    return std::bit_cast<Color32>(all).a == 0;
}

PixelRuns::PixelRuns(int rows, const RowAt& rowAt, Part part) : wholeHeight(rows) {
    if (part == Painted)
        FindPainted(rowAt);
    else if (rows > 0) {
        width = int(rowAt(0).size());
        height = rows;
    }
    for (int y = bottom; y < bottom + height; ++y) {
        const auto row = rowAt(y).subspan(size_t(left), size_t(width));
        for (size_t from = 0, to = 0; from < row.size(); from = to) {
            const size_t end = std::min(row.size(), from + UINT8_MAX);
            while (to < end && Bits(row[to]) == Bits(row[from])) ++to;
            colors_.push_back(row[from]);
            lengths_.push_back(uint8_t(to - from));
        }
    }
    colors_.shrink_to_fit();
    lengths_.shrink_to_fit();
}

void PixelRuns::FindPainted(const RowAt& rowAt) {
    int right = 0;
    for (int y = 0; y < wholeHeight; ++y) {
        const auto row = rowAt(y);
        if (IsClear(row)) continue;
        int from = 0, to = int(row.size());
        while (!row[size_t(from)].a) ++from;
        while (!row[size_t(to - 1)].a) --to;
        if (height == 0) {
            left = from;
            bottom = y;
        }
        left = std::min(left, from);
        right = std::max(right, to);
        height = y - bottom + 1;
    }
    width = right - left;
}

void PixelRuns::Unpack(Color32* corner, int pixelsOfARow) const { UnpackRows(0, height, corner, pixelsOfARow); }

size_t PixelRuns::UnpackRows(size_t run, int rows, Color32* corner, int pixelsOfARow) const {
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < width; x += lengths_[run++])
            std::fill_n(corner + y * pixelsOfARow + x, lengths_[run], colors_[run]);
    return run;
}

void PixelRuns::EachPainted(const std::function<void(int, int, int)>& take) const {
    size_t run = 0;
    for (int y = 0; y < height; ++y) {
        int from = 0;
        for (int x = 0; x < width; x += lengths_[run++]) {
            if (colors_[run].a) continue;
            if (from < x) take(y, from, x);
            from = x + lengths_[run];
        }
        if (from < width) take(y, from, width);
    }
}

std::string PixelRuns::ToBytes() const {
    const int32_t head[] = {left, bottom, width, height, wholeHeight};
    std::string bytes(reinterpret_cast<const char*>(head), sizeof head);
    bytes.append(reinterpret_cast<const char*>(colors_.data()), colors_.size() * 4);
    bytes.append(reinterpret_cast<const char*>(lengths_.data()), lengths_.size());
    return bytes;
}

// Refuses runs that go past the end of a row: they would be unpacked outside the picture.
bool PixelRuns::FromBytes(std::string_view bytes) {
    int32_t head[5];
    if (bytes.size() < sizeof head || (bytes.size() - sizeof head) % 5) return false;
    std::memcpy(head, bytes.data(), sizeof head);
    for (int32_t number : head)
        if (number < 0 || number > 1 << 16) return false;
    const size_t runs = (bytes.size() - sizeof head) / 5;
    static_assert(alignof(Color32) == 1);
    const auto* colors = reinterpret_cast<const Color32*>(bytes.data() + sizeof head);
    const auto* lengths = reinterpret_cast<const uint8_t*>(colors + runs);
    colors_.assign(colors, colors + runs);
    lengths_.assign(lengths, lengths + runs);
    left = head[0];
    bottom = head[1];
    width = head[2];
    height = head[3];
    wholeHeight = head[4];

    size_t run = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; x += lengths_[run++])
            if (run == runs || lengths_[run] == 0 || x + lengths_[run] > width) return false;
    return run == runs;
}

} // namespace engine
