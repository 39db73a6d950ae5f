// Measures sounds, instead of hearing them. Loudness is that of ITU-R BS.1770, in LUFS.
#pragma once
#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <span>
#include <vector>

namespace loudness {

inline constexpr double Silent = -99;
inline double Decibels(double power) { return power > 1e-10 ? 10 * std::log10(power) : Silent; }

// A second-order filter: `gain`, `edge` and `low` say what is left above `hertz`, at it, and below.
class Filter {
public:
    Filter(double rate, double hertz, double quality, double gain, double edge, double low) {
        const double k = std::tan(std::numbers::pi * hertz / rate), norm = 1 + k / quality + k * k;
        b0 = (gain + edge * k / quality + low * k * k) / norm;
        b1 = 2 * (low * k * k - gain) / norm;
        b2 = (gain - edge * k / quality + low * k * k) / norm;
        a1 = 2 * (k * k - 1) / norm;
        a2 = (1 - k / quality + k * k) / norm;
    }
    double operator()(double in) {
        const double out = b0 * in + z1;
        z1 = b1 * in - a1 * out + z2;
        z2 = b2 * in - a2 * out;
        return out;
    }

private:
    double b0, b1, b2, a1, a2, z1 = 0, z2 = 0;
};

struct Measured {
    double whole = Silent, loudest = Silent; // of all but the silent parts; of the loudest 0.4 s
};

// A small speaker, as in a laptop or a phone, plays nothing below 200 Hz.
inline Measured Measure(std::span<const float> samples, int rate, bool smallSpeaker = false) {
    std::vector<Filter> filters{{double(rate), 1681.97, 0.70718, 1.58486, 1.25872, 1}, // the head
                                {double(rate), 38.1355, 0.50033, 1, 0, 0}};            // the ear's weakness for lows
    if (smallSpeaker)
        for (double quality : {0.5412, 1.3066}) filters.push_back({double(rate), 200, quality, 1, 0, 0});
    const size_t step = size_t(rate) / 10;
    std::vector<double> tenths(std::max<size_t>(4, (samples.size() + step - 1) / step));
    for (size_t i = 0; i < samples.size(); ++i) {
        double value = double(samples[i]);
        for (auto& filter : filters) value = filter(value);
        tenths[i / step] += value * value / double(step);
    }
    std::vector<double> blocks; // of 0.4 seconds
    for (size_t i = 0; i + 4 <= tenths.size(); ++i)
        blocks.push_back((tenths[i] + tenths[i + 1] + tenths[i + 2] + tenths[i + 3]) / 4);
    auto loudnessOf = [](double power) { return power > 0 ? Decibels(power) - 0.691 : Silent; };
    auto mean = [&](double gate) {
        double sum = 0, count = 0;
        for (double block : blocks)
            if (loudnessOf(block) > gate) sum += block, ++count;
        return loudnessOf(count > 0 ? sum / count : 0);
    };
    return {mean(std::max(-70.0, mean(-70) - 10)), loudnessOf(*std::ranges::max_element(blocks))};
}

// The middle of its spectrum, in Hz: low for a drum, high for a bell.
inline double Centre(std::span<const float> samples, int rate) {
    constexpr size_t size = 4096, parts = 30; // that many are enough for a long piece
    double weighted = 0, all = 0;
    for (size_t begin = 0; begin < samples.size(); begin += std::max(size, samples.size() / parts)) {
        std::vector<std::complex<double>> wave(size);
        for (size_t i = 0; i < size && begin + i < samples.size(); ++i) { // in the order that the transform needs
            size_t turned = 0;
            for (size_t bit = 1; bit < size; bit *= 2) turned = turned * 2 + (i & bit ? 1 : 0);
            wave[turned] = double(samples[begin + i]) * (0.5 - 0.5 * std::cos(2 * std::numbers::pi * double(i) / size));
        }
        for (size_t half = 1; half < size; half *= 2) {
            const auto turn = std::polar(1.0, -std::numbers::pi / double(half));
            for (size_t part = 0; part < size; part += 2 * half) {
                std::complex<double> angle = 1;
                for (size_t i = part; i < part + half; ++i, angle *= turn) {
                    const auto other = wave[i + half] * angle;
                    wave[i + half] = wave[i] - other;
                    wave[i] += other;
                }
            }
        }
        for (size_t i = 1; i < size / 2; ++i) {
            const double power = std::norm(wave[i]);
            weighted += power * double(i) * rate / size, all += power;
        }
    }
    return all > 0 ? weighted / all : 0;
}

} // namespace loudness
