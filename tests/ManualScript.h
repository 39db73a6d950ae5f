// A script from docs/scripts.md, found by how its first line begins: ManualScript("-- Example").
#pragma once
#include <fstream>
#include <iterator>
#include <string>

inline std::string ManualScript(const std::string& begin) {
    std::ifstream file(SOURCE_DIR "/docs/scripts.md");
    const std::string page((std::istreambuf_iterator<char>(file)), {});
    const size_t from = page.find("```lua\n" + begin);
    return from == page.npos ? "error('the manual has no such script')"
                             : page.substr(from + 7, page.find("```", from + 7) - from - 7);
}
