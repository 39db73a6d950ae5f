#include "game/data/StigmataInfo.h"

#include "game/config/rows/EquipRows.h"
#include "game/facade/Tol.h"

#include <algorithm>

void StigmataInfo::Init(std::span<const int> _stigmataIds) {
    HOOK(this, _stigmataIds);
    std::array<int, 6> now{};
    std::copy_n(_stigmataIds.begin(), std::min(_stigmataIds.size(), now.size()), now.begin());
    if (now == dic_stigmata) return;
    dic_stigmata = now;
    ChainId = CheckChain(_stigmataIds);
    CheckProperty();
}

// A chain lists the marks for each hole in turn; a mark fits if it occurs anywhere in its hole's text.
static bool Fits(std::string_view content, std::span<const std::string> marks) {
    for (auto& mark : marks) {
        const size_t end = content.find('|');
        if (content.substr(0, end).find(mark) == content.npos) return false;
        if (end == content.npos) return true;
        content.remove_prefix(end + 1);
    }
    return false; // the chain has more holes than there are marks
}

int StigmataInfo::CheckChain(std::span<const int> _stigmataIds) {
    HOOK_RETURN(_stigmataIds);
    const auto end = std::ranges::find_if(_stigmataIds, [](int id) { return id < 1; });
    auto chains = Tol::inst().dataManager.TryGetAll<StigmatacombiData>();
    if (end - _stigmataIds.begin() < 3 || !chains) return 0;
    std::vector<std::string> marks(size_t(end - _stigmataIds.begin()));
    std::ranges::transform(_stigmataIds.begin(), end, marks.begin(), [](int id) { return std::to_string(id); });
    const StigmatacombiData* best = nullptr;
    for (auto& [id, chain] : *chains)
        if ((!best || chain->level > best->level) && Fits(chain->combinationContent, marks) &&
            Tol::VersionOpen(chain->versionOpen))
            best = chain.get();
    return best ? best->id : 0;
}

void StigmataInfo::CheckProperty() {
    HOOK(this);
    dic_property.clear();
    auto add = [this](int id, float value) {
        if (!engine::IsListed<PROPERTY>(id)) return;
        value = std::max(0.0f, value);
        float& sum = dic_property[PROPERTY(id)];
        if (PROPERTY(id) != PROPERTY::HURTMIN)
            sum += value;
        else
            sum = sum <= 0 ? value : std::min(value, sum);
    };
    auto& tables = Tol::inst().dataManager;
    for (int mark : dic_stigmata)
        if (auto& row = tables.TryGet<StigmataData>(mark)) add(row->attribute, row->value);
    if (auto& chain = tables.TryGet<StigmatacombiData>(ChainId))
        for (auto& [id, value] : BaseData::SplitToSingleDict(chain->attribute, '|', '*')) add(id, value);
}

int StigmataInfo::GetHoleStigmata(int _index) const {
    HOOK_RETURN(this, _index);
    return _index >= 0 && _index < int(dic_stigmata.size()) ? dic_stigmata[size_t(_index)] : 0;
}

bool StigmataInfo::IsStigmataPlugIn(int _index) const {
    HOOK_RETURN(this, _index);
    return GetHoleStigmata(_index) > 0;
}

std::string StigmataInfo::GetChainAttribute() const {
    HOOK_RETURN(this);
    return ChainId < 1 ? "" : Tol::inst().GetExcelData<StigmatacombiData>(ChainId)->attribute;
}

void StigmataInfo::ReadStimataToDic(OrderedMap<std::string, std::string>& _dic) const {
    HOOK(this, engine::hook::Out(_dic));
    for (size_t hole = 0; hole < dic_stigmata.size(); ++hole)
        _dic[std::to_string(hole)] = std::to_string(dic_stigmata[hole]);
}
