// The files of one directory of content, with the hash of each, to find out which changed between two versions.
#pragma once
#include "engine/base/Fields.h"
#include "game/Common.h"

class AssetIndex {
public:
    struct Entry {
        std::string id, hash;
        int version = 0;   // one more with every change of the hash
        bool keep = false; // touched
        struct Members;
    };

    Entry& CreateOrGet(const std::string& id); // valid until the next new one
    const Entry* Get(const std::string& id) const;
    std::vector<std::string> getIds() const;
    void Touch(const std::string& id, const std::string& hash);
    void Truncate(Action<std::string> onTruncate); // drops what was never touched

    // What is new in the newer one or has a higher version there.
    static std::vector<std::string> DiffIds(const AssetIndex* oldIndex, const AssetIndex& newIndex);

    std::vector<Entry> m_entries;
    struct Members;
};

class AssetIndexContainer : public engine::Asset {
public:
    Ptr<AssetIndex> assetIndex; // none if its file could not be decoded
};
