#include "game/screens/equip/ChainFit.h"

#include "engine/base/Sort.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/Tol.h"
#include "game/net/wire/PlayerRecords.h"

#include <span>

// Fills these holes, or leaves everything as it was.
static bool FillAll(std::span<const std::vector<int>> alternatives, std::span<int> pick, ChainFit::Counts& available) {
    if (alternatives.empty()) return true;
    for (int mark : alternatives.front()) {
        if (available[mark] < 1) continue;
        --available[mark];
        if (FillAll(alternatives.subspan(1), pick.subspan(1), available)) {
            pick.front() = mark;
            return true;
        }
        ++available[mark];
    }
    return false;
}

ChainFit ChainFit::Of(std::string_view combination, Counts available, Prefer prefer) {
    ChainFit fit;
    std::vector<std::vector<int>> alternatives;
    for (auto& part : engine::Split(combination, "|")) {
        if (fit.holes++ >= Holes) continue;
        auto marks = BaseData::SplitToInt32ListError(part, '*', 0);
        if (!marks.empty()) fit.first[alternatives.size()] = marks.front();
        if (prefer == Prefer::Last) std::ranges::reverse(marks);
        alternatives.push_back(std::move(marks));
    }
    if (FillAll(alternatives, fit.pick, available)) return fit;
    for (size_t hole = 0; hole < alternatives.size(); ++hole)
        FillAll(std::span(alternatives).subspan(hole, 1), std::span(fit.pick).subspan(hole), available);
    return fit;
}

ChainFit::Counts ChainFit::Available(const HeroInfo* hero) {
    Counts available;
    for (auto& [id, item] : DataCenter::Instance()->ItemCache[DataCenter::ItemGroup::Stigmata])
        available[item->Id] += item->Count;
    for (int hole = 0; hero && hole < Holes; ++hole)
        if (const int mark = hero->StigmataInfo.GetHoleStigmata(hole); mark > 0) ++available[mark];
    return available;
}

std::vector<Ptr<StigmatacombiData>> ChainFit::Levels() {
    std::vector<Ptr<StigmatacombiData>> levels;
    if (auto rows = Tol::inst().GetExcelDic<StigmatacombiData>())
        for (auto& [id, level] : *rows)
            if (Tol::VersionOpen(level->versionOpen)) levels.push_back(level);
    engine::SortBy(levels, [](auto& level) { return level->seqencing; });
    return levels;
}

bool ChainFit::Complete() const { return std::ranges::count(pick, 0) == Holes - holes; }
