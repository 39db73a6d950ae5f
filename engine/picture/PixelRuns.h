// A part of a picture as runs of equal pixels. That takes about a tenth of the memory for our flat art.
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
    enum Part { Whole, Painted }; // Painted is the smallest rectangle outside which all is transparent
    using RowAt = std::function<std::span<const Color32>(int y)>;

    PixelRuns() = default;
    PixelRuns(int rows, const RowAt& rowAt, Part part);

    void Unpack(Color32* corner, int pixelsOfARow) const;
    // Unpacks only some rows. `run` is 0 for the lowest; returns the `run` for the rows above these.
    size_t UnpackRows(size_t run, int rows, Color32* corner, int pixelsOfARow) const;

    // The parts of each row that aren't transparent: take(y, from, to), where `to` is the first pixel after one.
    void EachPainted(const std::function<void(int y, int from, int to)>& take) const;

    std::string ToBytes() const;
    bool FromBytes(std::string_view bytes); // false if ToBytes didn't write them

    int left = 0, bottom = 0, width = 0, height = 0, wholeHeight = 0;

private:
    void FindPainted(const RowAt& rowAt);

    std::vector<Color32> colors_;
    std::vector<uint8_t> lengths_; // no run continues in the next row
};

} // namespace engine
