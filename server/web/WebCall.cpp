#include "server/web/WebCall.h"

#include "engine/base/Strings.h"
#include "engine/io/PathParts.h"
#include "game/config/LanguageType.h"

namespace server {

std::string WebCall::Field(const std::string& name) const {
    auto found = fields.find(name);
    return found == fields.end() ? "" : found->second;
}

std::string WebCall::Host() const {
    const size_t scheme = base.find("//");
    if (scheme == base.npos) return "";
    const std::string rest = base.substr(scheme + 2);
    return rest.substr(0, rest.starts_with('[') ? rest.find(']') + 1 : rest.find(':'));
}

std::string WebCall::Language() const {
    for (const std::string& name : {engine::FileNameOf(path), Field("lang"), language})
        if (engine::ValueOfName<LanguageType>(name)) return name;
    int number = -1;
    engine::TryParse(Field("lang"), number);
    const std::string_view name = engine::NameOfValue(LanguageType(number));
    return std::string(name.empty() ? "en" : name);
}

std::string Refusal(int word) { return "{\"Status\":" + std::to_string(word) + "}"; }

std::map<std::string, WebHandler>& WebCalls() {
    static std::map<std::string, WebHandler> all;
    return all;
}

std::map<std::string, WebHandler>& WebPages() {
    static std::map<std::string, WebHandler> all;
    return all;
}

} // namespace server
