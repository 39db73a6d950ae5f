#include "engine/base/Format.h"
#include "engine/object/Type.h"
#include "game/config/TableList.h"

#include <array>
#include <boost/json/basic_parser_impl.hpp>
#include <cmath>
#include <limits>

static std::array<TableForm, engine::MembersOf<DataEnum>.size()>& Forms() {
    static std::array<TableForm, engine::MembersOf<DataEnum>.size()> forms;
    return forms;
}

const TableForm& TableForm::Of(DataEnum kind) { return Forms().at(size_t(kind)); }

static engine::Type& NewRecord(const std::type_info& row) {
    // Rows are always held by a Ptr and never members of other records, so scripts only need to know their columns.
    auto* type = new engine::Type;
    type->kind = engine::Type::Record;
    type->type = &row;
    AddMembers<BaseData>(type->members,
                         MEMBERS(BaseData, id, icon, quality, frame, surface, period, star, type, specialShow, nameId,
                                 describeId, describe1Id, obtainSound, PumpingCard1, PumpingCard2, iconshow)());
    return *type;
}

// Lets scripts see all columns of a row, even if they get it as a BaseData.
[[maybe_unused]] static const bool anyRowKnown = [] {
    auto& type = NewRecord(typeid(BaseData));
    type.actual = [](const void* row) { return TableForm::Of(static_cast<const BaseData*>(row)->baseDataType).type; };
    engine::KnowType(type);
    return true;
}();

void AddTable(TableForm form, TableMembers own, const std::type_info& row) {
    auto* type = &NewRecord(row);
    type->members.insert(type->members.end(), own.begin(), own.end());
    engine::KnowType(*type);
    form.type = type;

    const auto sample = form.make();
    for (auto& member : type->members) {
        const auto kind = member.type->kind == engine::Type::Text    ? TableColumn::Text
                          : member.type->kind == engine::Type::Float ? TableColumn::Real
                                                                     : TableColumn::Number;
        const auto* at = static_cast<char*>(member.at(sample.get()));
        form.columns.push_back({member.name, kind, uint32_t(at - reinterpret_cast<char*>(sample.get()))});
    }
    form.name = engine::NameOfValue(form.kind);
    Forms()[size_t(form.kind)] = std::move(form);
}

namespace {
namespace json = boost::json;
using boost::system::error_code;

// Fills the rows while Boost.JSON parses the text, which saves building a tree.
class RowHandler {
public:
    static constexpr size_t max_object_size = size_t(-1), max_array_size = size_t(-1), max_key_size = size_t(-1),
                            max_string_size = size_t(-1);

    RowHandler(const TableForm& form, TableRows& rows, const TableFault& fault)
        : form_(form), rows_(rows), fault_(fault) {}

    bool on_document_begin(error_code&) { return true; }
    bool on_document_end(error_code&) { return true; }
    bool on_array_begin(error_code& error) {
        if (depth_ == 1) return Refuse(error); // a list of lists
        return Open();
    }
    bool on_array_end(size_t, error_code&) {
        --depth_;
        return true;
    }
    bool on_object_begin(error_code& error) {
        if (depth_ == 0) return Refuse(error);
        if (depth_ == 1) {
            row_ = form_.make();
            place_ = 0;
            ++number_;
        }
        return Open();
    }
    bool on_object_end(size_t, error_code&) {
        if (--depth_ != 1) return true;
        if (row_->id)
            rows_.push_back(std::move(row_));
        else
            Tell("has no id");
        return true;
    }

    bool on_key_part(json::string_view part, size_t, error_code&) {
        key_.append(part.data(), part.size());
        return true;
    }
    bool on_key(json::string_view part, size_t size, error_code&) {
        std::string_view name(part.data(), part.size());
        if (size != part.size()) name = key_.append(name);
        if (depth_ == 2) FindColumn(name);
        key_.clear();
        return true;
    }

    bool on_string_part(json::string_view part, size_t size, error_code& error) { return on_string(part, size, error); }
    bool on_string(json::string_view part, size_t size, error_code& error) {
        if (depth_ != 2) return depth_ > 2 || Refuse(error);
        if (!column_) return true;
        if (column_->kind != TableColumn::Text) return Unfit("a text");
        auto& text = At<std::string>();
        if (size == part.size())
            text.assign(part.data(), part.size());
        else
            text.append(part.data(), part.size());
        return true;
    }

    bool on_number_part(json::string_view, error_code&) { return true; }
    bool on_int64(int64_t number, json::string_view, error_code& error) {
        if (depth_ != 2) return depth_ > 2 || Refuse(error);
        if (!column_) return true;
        if (column_->kind == TableColumn::Real) return Put(float(number));
        if (column_->kind != TableColumn::Number || number != int(number)) return Unfit("this number");
        return Put(int(number));
    }
    bool on_uint64(uint64_t number, json::string_view text, error_code& error) {
        return on_double(double(number), text, error);
    }
    bool on_double(double number, json::string_view, error_code& error) {
        if (depth_ != 2) return depth_ > 2 || Refuse(error);
        if (!column_) return true;
        if (column_->kind == TableColumn::Real && std::abs(number) <= double(std::numeric_limits<float>::max()))
            return Put(float(number));
        if (column_->kind == TableColumn::Number && std::abs(number) < 2e9 && number == std::floor(number))
            return Put(int(number));
        return Unfit("this number");
    }
    bool on_bool(bool, error_code& error) {
        if (depth_ != 2) return depth_ > 2 || Refuse(error);
        return !column_ || Unfit("true or false");
    }
    bool on_null(error_code& error) { return depth_ >= 2 || Refuse(error); } // leaves the column as it is
    bool on_comment_part(json::string_view, error_code&) { return true; }
    bool on_comment(json::string_view, error_code&) { return true; }

private:
    bool Open() {
        if (++depth_ > 2 && std::exchange(column_, nullptr)) Tell("holds lists; write them as texts");
        return true;
    }
    static bool Refuse(error_code& error) {
        error = json::error::syntax;
        return false;
    }
    bool Unfit(std::string_view what) {
        Tell(engine::Format("\"{0}\" can't be {1}", column_->name, what));
        column_ = nullptr;
        return true;
    }
    void Tell(std::string_view what) const {
        fault_(engine::Format("{0}, row {1} ({2}): {3}", form_.name, number_, row_->id, what));
    }
    template <class T> bool Put(T value) {
        At<T>() = value;
        return true;
    }
    template <class T> T& At() { return *reinterpret_cast<T*>(reinterpret_cast<char*>(row_.get()) + column_->offset); }

    // Most rows list their columns in the order of the row before.
    void FindColumn(std::string_view name) {
        if (place_ == order_.size()) order_.push_back(0);
        uint16_t& guess = order_[place_++];
        if (form_.columns[guess].name != name) {
            size_t i = 0;
            while (i < form_.columns.size() && form_.columns[i].name != name) ++i;
            if (i == form_.columns.size()) {
                column_ = nullptr;
                return Tell(engine::Format("there is no column \"{0}\"", name));
            }
            guess = uint16_t(i);
        }
        column_ = &form_.columns[guess];
    }

    const TableForm& form_;
    TableRows& rows_;
    const TableFault& fault_;
    engine::Ptr<BaseData> row_;
    int depth_ = 0, number_ = 0;
    size_t place_ = 0;
    std::vector<uint16_t> order_; // the columns of the last row
    const TableColumn* column_ = nullptr;
    std::string key_;
};
} // namespace

bool ReadTable(const TableForm& form, std::string_view text, TableRows& rows, const TableFault& fault) {
    rows.clear();
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    json::parse_options options;
    options.allow_comments = options.allow_trailing_commas = options.allow_invalid_utf8 = true;
    json::basic_parser<RowHandler> parser(options, form, rows, fault);
    error_code error;
    const size_t read = parser.write_some(false, text.data(), text.size(), error);
    if (!error && read == text.size()) return true;
    rows.clear();
    const auto line = 1 + std::count(text.begin(), text.begin() + std::min(read, text.size()), '\n');
    fault(engine::Format("{0}, line {1}: this is not a list of rows", form.name, line));
    return false;
}
