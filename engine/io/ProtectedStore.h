// Passwords and tokens. They are encrypted with a key of this application on this device, which is kept beside the
// preferences and readable only by this user. Nothing here ever logs a value. Main thread only.
#pragma once
#include <string>
#include <string_view>

namespace engine {

class ProtectedStore {
public:
    // Secrets by id, saved at once. False if the disk refuses; then the secret is only in memory.
    static bool Put(std::string_view id, std::string_view secret);
    static std::string Get(std::string_view id); // "" when there is none
    static void Delete(std::string_view id);

    // For values that are kept in the preferences. An empty text stays empty. Unprotect returns a text that was never
    // protected as it is, and "" for one that was protected with another key or tampered with.
    static std::string Protect(std::string_view text);
    static std::string Unprotect(std::string_view stored);

    // Makes sure that the key for this folder's secrets is on the disk; false if it can't be written. Until it is, the
    // secrets are only in memory, because the preferences are written after the key.
    static bool KeepKey(const std::string& folder);
};

} // namespace engine
