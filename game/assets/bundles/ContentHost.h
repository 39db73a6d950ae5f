// What brings assets that aren't built in: the bundles and the downloads. While there is none, every asset is a
// built-in resource, nothing is fetched and no bundle is known.
#pragma once
#include "game/Common.h"

class AssetHolder;
class AssetLocation;

struct AssetDownloadingContext { // one file on its way
    bool finished = false;
    float progress = 0;
    std::string error;
};

class ContentHost {
public:
    static ContentHost*& Inst() {
        static PerGame<ContentHost*> host;
        return *host;
    }
    virtual ~ContentHost() = default;

    virtual bool HasValidAssetBundle(const std::string& bundle) const = 0;
    virtual bool IsCached(const AssetLocation& location) const = 0; // it can be read without a download
    // `whenDone` is told whether the file is there now.
    virtual Ptr<AssetDownloadingContext> RequestDownload(const AssetLocation& location, Action<bool> whenDone) = 0;
    // For what lies in a bundle or in a downloaded file; none for anything else.
    virtual Ptr<AssetHolder> CreateHolder(const AssetLocation& location) = 0;
};
