#include "game/config/LanguageType.h"

#include "engine/base/Strings.h"

std::optional<LanguageType> LanguageNamed(std::string_view name) {
    return engine::ValueOfName<LanguageType>(engine::ToLower(engine::Trim(name)));
}
