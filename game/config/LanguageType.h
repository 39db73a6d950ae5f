// The languages of texts and voices. Their names end the names of assets that exist in several: "icon__jp".
#pragma once
#include "engine/base/Enumeration.h"

#include <optional>

ENUMERATION(LanguageType, int, cn, tw, en, jp, kr, de, ru, fr);

std::optional<LanguageType> LanguageNamed(std::string_view name); // in any case of letters; or none
