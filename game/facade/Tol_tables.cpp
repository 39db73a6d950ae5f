#include "game/facade/Tol.h"

Ptr<BaseData> Tol::GetBaseData(int id) const {
    HOOK_RETURN(this, id);
    auto row = dataManager.TryGetBaseData(id);
    if (!row && id) engine::LogError("Error: do not contains id:{0}", id);
    return row;
}

void Tol::TellNoRow(DataEnum kind, int id) {
    engine::LogError("Error: < {0}Data > not contains id:<color=red>{1}</color>", engine::NameOfValue(kind), id);
}

void Tol::TellNoTable(DataEnum kind) { engine::LogError("Error: not table : {0}Data", engine::NameOfValue(kind)); }
