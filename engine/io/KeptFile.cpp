#include "engine/io/KeptFile.h"

#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include <algorithm>
#include <cstdio>
#include <unistd.h>
#include <utility>

namespace engine {

static constexpr size_t Limit = 64 << 20;
static Mishap worst = Mishap::None;

void KeptFile::Report(Mishap mishap) { worst = std::max(worst, mishap); }
Mishap KeptFile::TakeReport() { return std::exchange(worst, Mishap::None); }

// Uses a name that is free, because an earlier damaged file may still be worth rescuing.
static void SetAside(const std::string& path) {
    std::string aside = path + ".damaged";
    for (int number = 2; FileSize(aside) >= 0; ++number) aside = path + ".damaged" + std::to_string(number);
    std::rename(path.c_str(), aside.c_str());
}

KeptFile::Found KeptFile::Read(const std::string& path, const std::function<bool(const std::string&)>& understand) {
    bool damaged = false;
    for (const std::string& file : {path, path + ".copy"}) {
        std::string text;
        if (FileSize(file) < 0) continue;
        if (!ReadFile(file, text, Limit) || !understand(text)) {
            SetAside(file);
            damaged = true;
            continue;
        }
        if (file == path) return Found::Good;
        if (damaged) {
            LogWarning("{0} is damaged: using its last good copy", path);
            Report(Mishap::CopyTaken);
        }
        WriteFile(path, text, true); // if the disk refuses, the copy is still there
        return Found::Copy;
    }
    return damaged ? Found::Damaged : Found::Nothing;
}

bool KeptFile::Write(const std::string& path, std::string_view bytes) {
    const std::string next = path + ".next", copy = path + ".copy";
    if (!WriteFile(next, bytes, true)) return false;
    if (FileExists(path)) {
        const std::string last = path + ".last"; // replaces the old copy in one step
        ::unlink(last.c_str());
        MoveFile(::link(path.c_str(), last.c_str()) == 0 ? last : path, copy); // some file systems have no hard links
    }
    return MoveFile(next, path);
}

} // namespace engine
