// A configuration table as a downloaded bundle brings it. The first byte chooses the table.
#include "engine/base/Log.h"
#include "game/config/DataManager.h"
#include "game/config/TableForm.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::SetLogEnabled(false);
    if (size == 0) return 0;
    const DataEnum kind{data[0] % 70};
    static DataManager store;
    TableRows rows;
    if (!ReadTable(TableForm::Of(kind), {reinterpret_cast<const char*>(data) + 1, size - 1}, rows, [](auto&) {}))
        return 0;
    store.AddList(rows, kind);
    for (auto& row : rows)
        if (!store.IsTypeOf(row->id, kind)) __builtin_trap();
    return 0;
}
