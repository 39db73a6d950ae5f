// Each test program works in a scratch folder of its own, from where `source` leads to the project and `program` to the
// client. So the tests' sources hold no path, and compiled ones can be shared among checkouts.
#include <filesystem>

static const bool inPlace = [] {
    namespace fs = std::filesystem;
    const fs::path self = fs::read_symlink("/proc/self/exe"), build = self.parent_path().parent_path();
    const fs::path scratch = build / "scratch" / self.filename();
    fs::create_directories(scratch);
    fs::current_path(scratch);
    for (auto& [name, target] : {std::pair<const char*, fs::path>{"source", SOURCE}, {"program", build / "tolvan"}}) {
        std::error_code ignored;
        if (fs::read_symlink(name, ignored) == target) continue;
        fs::remove(name, ignored);
        fs::create_symlink(target, name, ignored);
    }
    return true;
}();
