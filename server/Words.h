// The game's words, for the few texts that the server sends ready to be read.
#pragma once
#include "server/World.h"

namespace server {

// The language is "cn", "en"..., and English if the content lacks that one. Returns "" if there is no such word.
std::string WordIn(const World& world, const std::string& language, int word);

} // namespace server
