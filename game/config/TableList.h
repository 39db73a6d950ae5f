// Only for the sources that list the tables' columns: the TABLE line.
#pragma once
#include "engine/object/Type.h"
#include "game/config/TableForm.h"

using TableMembers = std::vector<engine::Type::Member>;
void AddTable(TableForm form, TableMembers own, const std::type_info& row);

template <class Row, class... F> void AddMembers(TableMembers& members, engine::Fields<F...>) {
    (members.push_back({F::name, &engine::TypeOf<std::remove_reference_t<decltype(std::declval<Row&>().*F::member)>>(),
                        [](void* row) -> void* { return &(static_cast<Row*>(row)->*F::member); }}),
     ...);
}

template <class T, class Columns> bool DescribeTable() {
    TableForm form;
    form.kind = T::Kind;
    form.make = []() -> engine::Ptr<BaseData> { return std::make_shared<T>(); };
    form.collect = [](const TableRows& rows) -> std::shared_ptr<RowIndex> {
        return std::make_shared<RowTable<T>>(rows);
    };
    TableMembers own;
    AddMembers<T>(own, Columns());
    AddTable(std::move(form), std::move(own), typeid(T));
    return true;
}

#define TABLE(Name, ...)                                                                                               \
    [[maybe_unused]] static const bool known##Name = DescribeTable<Name##Data, MEMBERS(Name##Data, __VA_ARGS__)>()
