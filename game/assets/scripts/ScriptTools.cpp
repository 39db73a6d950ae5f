// What scripts can use besides the game's own classes.
#include "game/Common.h"

#include "engine/base/Strings.h"

class ScriptTools {
public:
    // Only the separator's first character counts.
    static std::vector<std::string> Split(std::string_view text, std::string_view separator) {
        size_t end = 0;
        if (!separator.empty()) engine::NextCharacter(separator, end);
        return engine::Split(text, separator.substr(0, end));
    }
    static bool IsNull(const Value& object) { return object.IsNone(); }
};
CLASS(ScriptTools, Call<&ScriptTools::Split>, Call<&ScriptTools::IsNull>);
