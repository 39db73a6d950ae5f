#include "game/battle/effects/SkillTexts.h"

#include "engine/base/Strings.h"
#include "game/framework/base/TolvanExtensions.h"

namespace SkillExtension {

template <class T> static T Strict(std::string_view text) {
    T number{};
    if (!engine::TryParse(text, number)) throw std::invalid_argument(Format("\"{0}\" is not a number here", text));
    return number;
}
int StrictInt(std::string_view text) { return Strict<int>(text); }
float StrictFloat(std::string_view text) { return Strict<float>(text); }

std::vector<int> StrictInts(std::string_view text, std::string_view separator) {
    std::vector<int> numbers;
    if (!text.empty())
        for (auto& part : engine::Split(text, separator)) numbers.push_back(StrictInt(part));
    return numbers;
}

std::vector<std::string> FieldsOf(std::string_view text, size_t least, std::string_view separator) {
    auto fields = engine::Split(text, separator);
    if (fields.size() < least) throw std::invalid_argument(Format("\"{0}\" needs {1} parts", text, int(least)));
    return fields;
}

static SkillShowEvent ReadEvent(const std::string& item) {
    const auto fields = FieldsOf(item, 2, "*");
    SkillShowEvent event(StrictInt(fields[0]), StrictInt(fields[1]));
    const auto parameter = [&] { return FieldsOf(item, 3, "*")[2]; };
    switch (event.eventType) {
    case SkillShowEvent::Hit: event.Param_float0 = StrictFloat(parameter()); break;
    case SkillShowEvent::Ghost: event.Param_str0 = parameter(); break;
    case SkillShowEvent::EffOnTargets:
    case SkillShowEvent::EffOnRaider:
    case SkillShowEvent::Sound: event.Param_int0 = StrictInt(parameter()); break;
    }
    return event;
}

std::vector<SkillShowEvent> Extension::ToSkillShowEvents(int _id, const std::string& _str) {
    HOOK_RETURN(_id, _str);
    std::vector<SkillShowEvent> events;
    if (_str.empty()) return events;
    try {
        for (auto& item : engine::Split(_str, "|")) events.push_back(ReadEvent(item));
    } catch (...) {
        engine::LogError("Error: SkillshowData {0} ToSkillShowEvents", _id);
        throw;
    }
    return events;
}

float Extension::FloatParse(const std::string& _tryNum) {
    HOOK_RETURN(_tryNum);
    return engine::ToFloat(_tryNum);
}

int Extension::IntParse(const std::string& _tryNum) {
    HOOK_RETURN(_tryNum);
    return engine::ToInt(_tryNum);
}

OrderedSet<Vector2> Extension::ToHashRangeV2(const std::string& _range, bool _currentToRight) {
    HOOK_RETURN(_range, _currentToRight);
    return TolvanExtensions::StrToHashSetRangeV2(_range, _currentToRight);
}

OrderedSet<Vector2> Extension::ToHashRangeV2_NoExt(const std::string& _range, bool _currentToRight) {
    HOOK_RETURN(_range, _currentToRight);
    return ToHashRangeV2(_range, _currentToRight);
}

} // namespace SkillExtension
