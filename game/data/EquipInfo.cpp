#include "game/data/EquipInfo.h"

#include "game/config/rows/EquipRows.h"
#include "game/data/DataTool.h"
#include "game/facade/Tol.h"
#include "game/net/wire/PlayerRecords.h"

void EquipInfo::Refresh(const Tolvan::W5::Common::ProtoEquipment& info) {
    HOOK(this, info);
    Id = info.Id.value_or("");
    EquipmentId = info.EquipmentId;
    Level = info.Level;
    HeroId = info.HeroId;
    IsLocked = info.State == Tolvan::W5::Common::EquipState::Locked;
    CheckProperty();
}

static std::pair<int, float> ReadProperty(std::string_view column) {
    int id = 0;
    float value = 0;
    if (!engine::TryParse(DataTool::PartOf(column, '*', 0), id) || !engine::IsListed<PROPERTY>(id) ||
        !engine::TryParse(DataTool::PartOf(column, '*', 1), value))
        return {};
    return {id, value};
}

void EquipInfo::CheckProperty() {
    HOOK(this);
    auto& row = Tol::inst().dataManager.TryGet<EquipmentData>(EquipmentId);
    if (!row) return;
    // A level behind the last factor keeps that one.
    const std::string_view factors = row->strengthenValue;
    std::string_view factor = DataTool::PartOf(factors, '|', Level);
    if (factor.empty()) factor = factors.substr(factors.rfind('|') + 1);
    if (!engine::TryParse(factor, levelPlus)) levelPlus = 1;
    property1 = ReadProperty(row->attribute1);
    property2 = ReadProperty(row->attribute2);
    property3 = ReadProperty(row->attribute3);
    property4 = ReadProperty(row->attribute4);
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
