#include "game/battle/effects/SkillTexts.h"

#include "engine/base/Strings.h"
#include "game/config/TextList.h"
#include "game/framework/base/TolvanExtensions.h"

namespace SkillExtension {

static SkillShowEvent ReadEvent(std::string_view item) {
    SkillShowEvent event(Strict::Part<int>(item, 0, '*'), Strict::Part<int>(item, 1, '*'));
    switch (event.eventType) {
    case SkillShowEvent::Hit: event.Param_float0 = Strict::Part<float>(item, 2, '*'); break;
    case SkillShowEvent::Ghost: event.Param_str0 = Strict::Part(item, 2, '*'); break;
    case SkillShowEvent::EffOnTargets:
    case SkillShowEvent::EffOnRaider:
    case SkillShowEvent::Sound: event.Param_int0 = Strict::Part<int>(item, 2, '*'); break;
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

float Extension::FloatParse(std::string_view _tryNum) {
    HOOK_RETURN(_tryNum);
    return engine::ToFloat(_tryNum);
}

int Extension::IntParse(std::string_view _tryNum) {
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
