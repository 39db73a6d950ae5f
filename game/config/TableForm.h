// How one table is read: its columns, from the one list that describes its rows.
//
//   TABLE(Item, seqencing, tabs, isOpen);    the columns that ItemData adds to those of all rows
#pragma once
#include "game/config/BaseData.h"
#include "game/config/RowTable.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
struct Type;
}

using TableRows = std::vector<engine::Ptr<BaseData>>;

struct TableColumn {
    enum Kind : uint8_t { Number, Real, Text };
    std::string_view name;
    Kind kind;
    uint32_t offset; // within the row
};

struct TableForm {
    DataEnum kind{};
    std::string_view name; // "Item"
    std::vector<TableColumn> columns;
    engine::Ptr<BaseData> (*make)() = nullptr;
    std::shared_ptr<RowIndex> (*collect)(const TableRows& rows) = nullptr; // a RowTable of its class
    const engine::Type* type = nullptr;                                    // what scripts see of a row

    static const TableForm& Of(DataEnum kind);
};

// Reads `[{"id": 1, "icon": "star", ...}, ...]`. A column that a row leaves out stays 0 or "". A value that doesn't fit
// is reported with its row, and left out. If the text isn't such a list: false, and no rows.
using TableFault = std::function<void(const std::string& what)>;
bool ReadTable(const TableForm& form, std::string_view json, TableRows& rows, const TableFault& fault);
