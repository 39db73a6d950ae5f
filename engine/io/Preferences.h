// What the client remembers on this device: ints, floats and texts by name. A value of another type reads as the
// fallback. Changes reach the disk with Save, which also runs by itself some seconds later, at pause and at quit;
// without a persistent folder they last as long as the process. Main thread only.
#pragma once
#include <string>
#include <string_view>

namespace engine {

class Preferences {
public:
    static int GetInt(std::string_view key, int fallback = 0);
    static float GetFloat(std::string_view key, float fallback = 0);
    static std::string GetText(std::string_view key, std::string_view fallback = "");

    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static bool Save();         // at once; false when the disk refuses
    static void TakeBack();     // undoes the changes that haven't reached the disk
    static void Tick(float dt); // each frame; saves what is still unsaved, so that a crash loses no choice
};

} // namespace engine
