// Lets a target start from valid inputs, which blind changes would take days to find. The target defines `Samples`; now
// and then one of them replaces the input, and is changed from there.
#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

std::vector<std::string> Samples();

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t limit);
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t limit, unsigned seed) {
    static const std::vector<std::string> samples = Samples();
    const std::string& sample = samples[seed / 32 % samples.size()];
    if (seed % 32 == 0 && sample.size() <= limit) return std::ranges::copy(sample, data).out - data;
    return LLVMFuzzerMutate(data, size, limit);
}
