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

// Repeats a word for each name of a list, at most 85.
#define TABLE_EXPAND_(...) TABLE_EXPAND3_(TABLE_EXPAND3_(TABLE_EXPAND3_(TABLE_EXPAND3_(__VA_ARGS__))))
#define TABLE_EXPAND3_(...) TABLE_EXPAND2_(TABLE_EXPAND2_(TABLE_EXPAND2_(TABLE_EXPAND2_(__VA_ARGS__))))
#define TABLE_EXPAND2_(...) TABLE_EXPAND1_(TABLE_EXPAND1_(TABLE_EXPAND1_(TABLE_EXPAND1_(__VA_ARGS__))))
#define TABLE_EXPAND1_(...) __VA_ARGS__
#define TABLE_EMPTY_ ()
#define TABLE_NEXT_() TABLE_COLUMNS_
#define TABLE_COLUMNS_(Row, column, ...)                                                                               \
    engine::Field<&Row::column> __VA_OPT__(, TABLE_NEXT_ TABLE_EMPTY_(Row, __VA_ARGS__))
#define TABLE(Name, ...)                                                                                               \
    [[maybe_unused]] static const bool known##Name =                                                                   \
        DescribeTable<Name##Data, engine::Fields<TABLE_EXPAND_(TABLE_COLUMNS_(Name##Data, __VA_ARGS__))>>()
