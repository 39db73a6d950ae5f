// The languages of texts and voices. Assets that exist in several end with the language's name: "icon__jp".
#pragma once
#include "engine/base/Enumeration.h"

#include <optional>

ENUMERATION(LanguageType, int, cn, tw, en, jp, kr, de, ru, fr);

std::optional<LanguageType> LanguageNamed(std::string_view name); // ignores case; nullopt if there is none
