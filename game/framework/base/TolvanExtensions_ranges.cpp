// Where skills reach: cells as the tables write them, and as units that face right or left see them.
#include "engine/base/Strings.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"

using Range = TolvanExtensions::Range;

template <class F> static void EachCell(std::string_view range, F visit) {
    if (range.empty()) return;
    if (range == "0") {
        for (int x = -7; x <= 7; ++x)
            for (int y = -4; y <= 4; ++y) visit(Vector2(float(x), float(y)));
        return;
    }
    for (auto& cell : engine::Split(range, "|")) {
        const auto parts = engine::Split(cell, "*");
        Vector2 offset;
        if (parts.size() < 2 || !engine::TryParse(parts[0], offset.x) || !engine::TryParse(parts[1], offset.y))
            throw std::invalid_argument(Format("\"{0}\" in the range \"{1}\" is not a cell", cell, range));
        visit(offset);
    }
}

// 0 - x, since -x would make a negative zero of 0, which a script writes as "-0.0".
static Vector2 Seen(Vector2 offset, bool toRight) { return {toRight ? offset.x : 0 - offset.x, offset.y}; }

static void AddCells(Range& cells, const std::string& range, bool toRight) {
    EachCell(range, [&](Vector2 offset) { cells.insert(Seen(offset, toRight || range == "0")); });
}

Range TolvanExtensions::StrToHashSetRangeV2(const std::string& range, bool _currentToRight) {
    HOOK_RETURN(range, _currentToRight);
    Range cells;
    AddCells(cells, range, _currentToRight);
    return cells;
}
Range TolvanExtensions::StrToHashSetRangeV2_str(const std::string& range, bool _currentToRight) {
    HOOK_RETURN(range, _currentToRight);
    return StrToHashSetRangeV2(range, _currentToRight);
}

std::vector<Vector2> TolvanExtensions::StrToListRangeV2(const std::string& range, bool _currentToRight) {
    HOOK_RETURN(range, _currentToRight);
    std::vector<Vector2> cells;
    EachCell(range, [&](Vector2 offset) { cells.push_back(Seen(offset, _currentToRight || range == "0")); });
    return cells;
}
std::vector<Vector2> TolvanExtensions::StrToListRangeV2_str(const std::string& range, bool _currentToRight) {
    HOOK_RETURN(range, _currentToRight);
    return StrToListRangeV2(range, _currentToRight);
}

OrderedSet<std::string> TolvanExtensions::StrToRangeStr(const std::string& range) {
    HOOK_RETURN(range);
    OrderedSet<std::string> cells;
    if (range == "0")
        EachCell(range, [&](Vector2 at) { cells.insert(Format("{0}*{1}", int(at.x), int(at.y))); });
    else if (!range.empty())
        for (auto& cell : engine::Split(range, "|")) cells.insert(cell);
    return cells;
}
OrderedSet<std::string> TolvanExtensions::StrToRangeStr_str(const std::string& range) {
    HOOK_RETURN(range);
    return StrToRangeStr(range);
}

OrderedSet<std::string> TolvanExtensions::SkillEffRangeStr(const SkilleffData& effect) {
    HOOK_RETURN(effect);
    auto cells = StrToRangeStr(effect.frontRange);
    for (auto& cell : StrToRangeStr(effect.backRange)) cells.insert(cell);
    return cells;
}

void TolvanExtensions::AddSetting(std::vector<std::vector<std::string>>& ranges, const std::string& range) {
    HOOK(engine::hook::Out(ranges), range);
    if (range.empty()) return;
    for (auto& cell : engine::Split(range, "|")) ranges.push_back(engine::Split(cell, "*"));
}

bool TolvanExtensions::IsValidPlace(Vector2 place) {
    HOOK_RETURN(place);
    return place.x >= 0 && place.x <= 7 && place.y >= 0 && place.y <= 3;
}

Ptr<SkilleffData> TolvanExtensions::Main(const SkillData* skill) {
    HOOK_RETURN(skill);
    return skill && skill->mainSkillEff >= 1 ? Tol::inst().GetExcelData<SkilleffData>(skill->mainSkillEff) : nullptr;
}
