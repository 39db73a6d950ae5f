#include "game/data/EquipInfo.h"

#include "game/config/TextList.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataTool.h"
#include "game/facade/Tol.h"
#include "game/net/wire/PlayerRecords.h"

#include <algorithm>

void EquipInfo::Refresh(const Tolvan::W5::Common::ProtoEquipment& info) {
    HOOK(this, info);
    Id = info.Id.value_or("");
    EquipmentId = info.EquipmentId;
    Level = info.Level;
    HeroId = info.HeroId;
    IsLocked = info.State == Tolvan::W5::Common::EquipState::Locked;
    CheckProperty();
}

namespace {
struct Kind { // a row after parsing: a login brings hundreds of pieces of a few kinds
    Ptr<EquipmentData> row;
    std::pair<int, float> properties[4];
    std::vector<float> factors; // by level
};

std::pair<int, float> ReadProperty(std::string_view column) {
    int id = 0;
    float value = 0;
    if (!engine::TryParse(Lenient::Part(column, 0, '*'), id) || !engine::IsListed<PROPERTY>(id) ||
        !engine::TryParse(Lenient::Part(column, 1, '*'), value))
        return {};
    return {id, value};
}

const Kind* KindOf(int equipmentId) {
    static PerGame<OrderedMap<int, Kind>> kinds;
    auto& row = Tol::inst().dataManager.TryGet<EquipmentData>(equipmentId);
    if (!row) return nullptr;
    Kind& kind = (*kinds)[equipmentId];
    if (kind.row == row) return &kind;
    kind = {row,
            {ReadProperty(row->attribute1), ReadProperty(row->attribute2), ReadProperty(row->attribute3),
             ReadProperty(row->attribute4)}};
    for (auto& factor : engine::Split(row->strengthenValue, "|", true)) kind.factors.push_back(engine::ToFloat(factor));
    return &kind;
}
} // namespace

void EquipInfo::CheckProperty() {
    HOOK(this);
    const Kind* kind = KindOf(EquipmentId);
    if (!kind) return;
    property1 = kind->properties[0];
    property2 = kind->properties[1];
    property3 = kind->properties[2];
    property4 = kind->properties[3];
    // Levels beyond the last factor use that one.
    const auto& factors = kind->factors;
    levelPlus = factors.empty() ? 1 : factors[size_t(std::clamp(Level, 0, int(factors.size()) - 1))];
}

void EquipInfo::Makeup(int _equipmentId) {
    HOOK(this, _equipmentId);
    Id.clear();
    EquipmentId = _equipmentId;
    Level = HeroId = 0;
    CheckProperty();
}

float EquipInfo::operator[](PROPERTY _property) const {
    HOOK_RETURN(this, _property);
    float sum = 0;
    for (auto* slot : {&property1, &property2, &property3, &property4})
        if (slot->first == int(_property)) sum += slot->second;
    return sum * levelPlus;
}

PropertySet EquipInfo::Properties() const {
    PropertySet all;
    for (auto* slot : {&property1, &property2, &property3, &property4}) all.insert(PROPERTY(slot->first));
    return all;
}

bool EquipInfo::PropertyIndex(int _index, std::pair<int, float>& _keyValue, float _levelPlus) const {
    HOOK_RETURN(this, _index, engine::hook::Out(_keyValue), _levelPlus);
    _keyValue = {};
    if (_index < 1 || _index > 4) return false;
    auto& slot = *std::array{&property1, &property2, &property3, &property4}[size_t(_index - 1)];
    if (slot.first == 0) return false;
    _keyValue = {slot.first, slot.second * (_levelPlus == 0 ? levelPlus : _levelPlus)};
    return true;
}

std::string EquipInfo::NameByQualityWord() const {
    HOOK_RETURN(this);
    auto& row = *Tol::inst().GetExcelData<EquipmentData>(EquipmentId);
    if (Level < 1) return row.NameByQualityWord();
    return DataTool::ToQualityColorString(Format("{0}+{1}", row.NameByWord(), Level), row.quality);
}
