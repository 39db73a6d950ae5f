// The tools and samples that `./run NAME` starts (docs/tools.md). Each is a scene with the template of its name. It has
// the engine's root, the tables and the screens that are always open, but neither server nor login.
#pragma once
#include "game/Common.h"

class Tools {
public:
    static const std::vector<std::string>& Names();
    static bool Has(const std::string& name);
    static bool NeedsServer(const std::string& name); // to fetch a picture from

    // Sets up what all of them need, then runs `ready`.
    static void Prepare(Action<> ready);
    // Returns an empty text, or one line about what is wrong with the arguments.
    static std::string Open(const std::string& name, const std::vector<std::string>& arguments);
};
