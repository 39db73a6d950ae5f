// The files of one directory of content, with the hash of each, to find out which changed between two versions.
#pragma once
#include "engine/base/Fields.h"
#include "game/Common.h"

class AssetIndex {
public:
    struct Entry {
        std::string id, hash;
        int version = 0;   // incremented with every change of the hash
        bool keep = false; // set by Touch
        struct Members;
    };

    Entry& CreateOrGet(const std::string& id); // valid until another one is created
    const Entry* Get(const std::string& id) const;
    std::vector<std::string> getIds() const;
    void Touch(const std::string& id, const std::string& hash);
    void Truncate(Action<std::string> onTruncate); // drops entries that were never touched

    // The ids that are new in `newIndex`, or have a higher version there.
    static std::vector<std::string> DiffIds(const AssetIndex* oldIndex, const AssetIndex& newIndex);

    std::vector<Entry> m_entries;
    struct Members;
};

class AssetIndexContainer : public engine::Asset {
public:
    Ptr<AssetIndex> assetIndex; // null if its file could not be decoded
};
