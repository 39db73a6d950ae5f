#include "game/assets/bundles/AssetIndex.h"

#include <algorithm>

struct AssetIndex::Entry::Members : MEMBERS(Entry, id, hash, version, keep) {};
struct AssetIndex::Members : MEMBERS(AssetIndex, m_entries) {};
RECORDS(AssetIndex);

const AssetIndex::Entry* AssetIndex::Get(const std::string& id) const {
    auto found = std::ranges::find(m_entries, id, &Entry::id);
    return found == m_entries.end() ? nullptr : &*found;
}

AssetIndex::Entry& AssetIndex::CreateOrGet(const std::string& id) {
    auto found = std::ranges::find(m_entries, id, &Entry::id);
    return found == m_entries.end() ? m_entries.emplace_back(Entry{.id = id, .hash = ""}) : *found;
}

std::vector<std::string> AssetIndex::getIds() const {
    std::vector<std::string> ids;
    for (auto& entry : m_entries) ids.push_back(entry.id);
    return ids;
}

void AssetIndex::Touch(const std::string& id, const std::string& hash) {
    Entry& entry = CreateOrGet(id);
    entry.keep = true;
    if (entry.hash == hash) return;
    entry.hash = hash;
    ++entry.version;
}

void AssetIndex::Truncate(Action<std::string> onTruncate) {
    auto dropped = std::ranges::stable_partition(m_entries, &Entry::keep);
    const std::vector<Entry> gone(dropped.begin(), dropped.end());
    m_entries.erase(dropped.begin(), dropped.end());
    for (auto& entry : gone) onTruncate(entry.id);
}

std::vector<std::string> AssetIndex::DiffIds(const AssetIndex* oldIndex, const AssetIndex& newIndex) {
    std::vector<std::string> ids;
    for (auto& entry : newIndex.m_entries) {
        const Entry* before = oldIndex ? oldIndex->Get(entry.id) : nullptr;
        if (!before || entry.version > before->version) ids.push_back(entry.id);
    }
    return ids;
}
