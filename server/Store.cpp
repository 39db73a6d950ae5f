#include "server/Store.h"

#include <boost/json/monotonic_resource.hpp>
#include <boost/json/value.hpp>
#include <openssl/evp.h>
#include <stdexcept>

namespace server {

static std::string TextOf(const Kind& kind, const void* record) {
    engine::JsonWriter writer;
    kind.write(writer, record);
    return writer.Text();
}

// False if the reader has skipped a member of the wrong type: the next save would write an empty one in its place.
static bool SameShape(const engine::JsonValue& stored, const engine::JsonValue& read) {
    if (stored.is_null() || (stored.is_number() && read.is_number())) return true;
    if (stored.kind() != read.kind()) return false;
    if (auto* members = stored.if_object())
        for (auto& member : *members)
            if (auto* twin = read.get_object().if_contains(member.key()); twin && !SameShape(member.value(), *twin))
                return false;
    if (auto* items = stored.if_array()) return std::ranges::equal(*items, read.get_array(), SameShape);
    return true;
}

// A change that gave the same digest would never be saved, so a short digest or one that can be forged won't do.
Store::Digest Store::DigestOf(std::string_view text) {
    Digest digest{};
    if (!text.empty() && !EVP_Digest(text.data(), text.size(), digest.data(), nullptr, EVP_sha256(), nullptr))
        throw std::runtime_error("A record's digest cannot be made.");
    return digest;
}

std::string Store::Open(const std::string& file) {
    Close();
    open_.clear();
    unsaved_.clear();
    entries_.clear();
    if (file.empty()) return "";
    std::string fault = database_.Open(file, [this](const Database::Row& row) { return Understand(row); });
    if (!fault.empty()) entries_.clear();
    return fault;
}

bool Store::Understand(const Database::Row& row) {
    const Kind* kind = Kind::Find(row.kind);
    if (!kind) return true; // another version's; left alone
    Entry entry{kind, std::string(row.key), kind->make(), true, DigestOf(row.text)};
    boost::json::monotonic_resource memory(row.text.size() * 4); // nothing of what is read here is kept
    engine::JsonValue stored(&memory), read(&memory);
    if (!engine::ParseJson(row.text, stored) || !stored.is_object()) return false;
    kind->read(stored, entry.record.get());
    // A record that would be saved just as it was read has lost nothing. Nearly all are such, and aren't parsed again.
    const std::string text = TextOf(*kind, entry.record.get());
    if (text != row.text && !(engine::ParseJson(text, read) && SameShape(stored, read))) return false;
    if (!kind->whole(entry.record.get())) return false;
    entries_[kind][std::string(row.key)] = std::move(entry);
    return true;
}

std::shared_ptr<void> Store::Record(const Kind& kind, const std::string& key) const {
    auto all = entries_.find(&kind);
    if (all == entries_.end()) return nullptr;
    auto found = all->second.find(key);
    return found != all->second.end() && found->second.there ? found->second.record : nullptr;
}

std::vector<std::string> Store::Keys(const Kind& kind) const {
    std::vector<std::string> keys;
    if (auto all = entries_.find(&kind); all != entries_.end())
        for (auto& [key, entry] : all->second)
            if (entry.there) keys.push_back(key);
    return keys;
}

Store::Entry& Store::Opened(const Kind& kind, const std::string& key) {
    Entry& entry = entries_[&kind].try_emplace(key, Entry{&kind, key}).first->second;
    if (!entry.open && !entry.unsaved) entry.before = entry.there ? TextOf(kind, entry.record.get()) : "";
    if (!std::exchange(entry.open, true)) open_.push_back(&entry);
    return entry;
}

void* Store::Change(const Kind& kind, const std::string& key) {
    Entry& entry = Opened(kind, key);
    if (!std::exchange(entry.there, true)) entry.record = kind.make();
    return entry.record.get();
}

void Store::Remove(const Kind& kind, const std::string& key) { Opened(kind, key).there = false; }

void Store::Restore(Entry& entry, const std::string& text) {
    entry.there = !text.empty();
    if (entry.there)
        engine::ParseJson(text, [&](const engine::JsonValue& value) { entry.kind->read(value, entry.record.get()); });
}

void Store::Accept() {
    for (Entry* entry : std::exchange(open_, {})) {
        entry->open = false;
        entry->accepted = entry->there ? TextOf(*entry->kind, entry->record.get()) : "";
        if (!std::exchange(entry->unsaved, true)) unsaved_.push_back(entry);
    }
}

void Store::Reject() {
    for (Entry* entry : std::exchange(open_, {})) {
        entry->open = false;
        Restore(*entry, entry->unsaved ? entry->accepted : std::exchange(entry->before, {}));
        if (!entry->there && !entry->unsaved) entries_[entry->kind].erase(std::string(entry->key));
    }
}

std::string Store::Commit() {
    Accept();
    std::vector<Database::Row> rows;
    for (Entry* entry : unsaved_)
        if (DigestOf(entry->accepted) != entry->saved) rows.push_back({entry->kind->name, entry->key, entry->accepted});
    const std::string fault = database_.IsOpen() && !rows.empty() ? database_.Write(rows) : "";
    for (Entry* entry : std::exchange(unsaved_, {})) {
        entry->unsaved = false;
        const std::string before = std::exchange(entry->before, {}), accepted = std::exchange(entry->accepted, {});
        if (fault.empty())
            entry->saved = DigestOf(accepted);
        else
            Restore(*entry, before);
        if (!entry->there) entries_[entry->kind].erase(std::string(entry->key));
    }
    return fault;
}

} // namespace server
