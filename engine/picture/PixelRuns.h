// A part of a picture as runs of equal pixels. Our flat art takes about a tenth of its size that way.
#pragma once
#include "engine/base/Color.h"

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class PixelRuns {
public:
    enum Part { Whole, Painted }; // the second is the smallest rectangle outside which all is clear
    using RowAt = std::function<std::span<const Color32>(int y)>;

    PixelRuns() = default;
    PixelRuns(int rows, const RowAt& rowAt, Part part);

    void Unpack(Color32* corner, int pixelsOfARow) const;
    // Some rows only. `run` is 0 for the lowest; the answer is the `run` of the rows above these.
    size_t UnpackRows(size_t run, int rows, Color32* corner, int pixelsOfARow) const;

    // The stretches of each row that aren't clear: take(y, from, to), where `to` is the first pixel behind one.
    void EachPainted(const std::function<void(int y, int from, int to)>& take) const;

    std::string ToBytes() const;
    bool FromBytes(std::string_view bytes); // false for what no picture has written

    int left = 0, bottom = 0, width = 0, height = 0, wholeHeight = 0;

private:
    void FindPainted(const RowAt& rowAt);

    std::vector<Color32> colors_;
    std::vector<uint8_t> lengths_; // no run goes on in the next row
};

} // namespace engine
