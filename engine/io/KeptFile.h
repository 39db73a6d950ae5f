// The small files that lead the player to their game, such as the preferences. Each has its last good copy beside it,
// "NAME.copy", which is taken when the file is damaged or gone. What is damaged is set aside, never written over.
#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// What a player should hear of, the worst last.
enum class Mishap { None, CopyTaken, SecretsLost, SettingsLost };

class KeptFile {
public:
    enum class Found { Nothing, Good, Copy, Damaged }; // the last when there is no good copy either
    // `understand` takes over what the file says, or refuses it.
    static Found Read(const std::string& path, const std::function<bool(const std::string&)>& understand);
    // The file as it was becomes the copy. False when the disk refuses; then both are as they were.
    static bool Write(const std::string& path, std::string_view bytes);

    static void Report(Mishap mishap);
    static Mishap TakeReport(); // the worst since the last call
};

} // namespace engine
