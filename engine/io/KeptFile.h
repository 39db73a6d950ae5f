// Small files without which players would lose their game, such as the preferences. Each has its last good copy beside
// it, "NAME.copy", which is used when the file is damaged or gone. A damaged file is set aside, never overwritten.
#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// What a player should be told about, the worst last.
enum class Mishap { None, CopyTaken, SecretsLost, SettingsLost };

class KeptFile {
public:
    enum class Found { Nothing, Good, Copy, Damaged }; // Damaged if there is no good copy either
    // `understand` reads the file's text, and returns false if it is damaged.
    static Found Read(const std::string& path, const std::function<bool(const std::string&)>& understand);
    // The old file becomes the copy. False if the disk refuses; then both stay as they were.
    static bool Write(const std::string& path, std::string_view bytes);

    static void Report(Mishap mishap);
    static Mishap TakeReport(); // the worst since the last call
};

} // namespace engine
