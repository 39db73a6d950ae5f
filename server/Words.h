// The game's words, for the few texts that the server sends ready to be read.
#pragma once
#include "server/World.h"

namespace server {

// In a language by its name: "cn", "en"... English stands in for one that the content lacks; "" without such a word.
std::string WordIn(const World& world, const std::string& language, int word);

} // namespace server
