#include "server/Kind.h"

#include <boost/json/value.hpp>
#include <stdexcept>

namespace server {

static std::map<std::string_view, const Kind*>& Kinds() {
    static std::map<std::string_view, const Kind*> all;
    return all;
}

const std::map<std::string_view, const Kind*>& Kind::All() { return Kinds(); }

bool Kind::Add(const Kind& kind) {
    if (Kinds().emplace(kind.name, &kind).second) return true;
    throw std::logic_error("Two kinds of kept records are called " + std::string(kind.name));
}

const Kind* Kind::Find(std::string_view name) {
    auto found = Kinds().find(name);
    return found == Kinds().end() ? nullptr : found->second;
}

void* Parts::Get(const Kind& kind) {
    for (auto& [one, record] : records_)
        if (one == &kind) return record.get();
    return records_.emplace_back(&kind, kind.make()).second.get();
}

void WriteJson(engine::JsonWriter& writer, const Parts& parts) {
    writer.BeginObject();
    for (auto& [kind, record] : parts.records_) kind->write(writer.Key(kind->name), record.get());
    for (auto& [name, value] : parts.unknown_) writer.Key(name).Write(*value);
    writer.EndObject();
}

void ReadJson(const engine::JsonValue& value, Parts& parts) {
    engine::EachMember(value, [&](std::string_view name, const engine::JsonValue& member) {
        if (const Kind* kind = Kind::Find(name))
            kind->read(member, parts.Get(*kind));
        else
            parts.unknown_[std::string(name)] = std::make_shared<engine::JsonValue>(member, boost::json::storage_ptr());
    });
}

} // namespace server
