// Passwords and tokens. They are encrypted with a key of this application on this device, which lies beside the
// preferences and is readable by this user alone. Nothing here ever logs a value. Main thread only.
#pragma once
#include <string>
#include <string_view>

namespace engine {

class ProtectedStore {
public:
    // Secrets by id, kept at once. False when the disk refuses; then it lives in memory alone.
    static bool Put(std::string_view id, std::string_view secret);
    static std::string Get(std::string_view id); // "" when there is none
    static void Delete(std::string_view id);

    // For values that stay among the preferences. An empty text stays empty. Unprotect hands back as it is what was
    // never protected, and answers "" for what another key protected or somebody changed.
    static std::string Protect(std::string_view text);
    static std::string Unprotect(std::string_view stored);

    // The key with which the secrets of this folder are protected lies on the disk, or does so now. Until then they
    // live in memory alone: the preferences are written only after it.
    static bool KeepKey(const std::string& folder);
};

} // namespace engine
