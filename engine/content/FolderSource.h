// The files of one folder and all below it, such as the built-in resources.
#pragma once
#include "engine/content/AssetSource.h"
#include "engine/io/Files.h"

namespace engine {

class FolderSource : public AssetSource {
public:
    explicit FolderSource(std::string folder) : folder_(std::move(folder)) {
        std::vector<std::string> files;
        if (!folder_.empty())
            for (auto& path : ListFiles(folder_, true)) files.push_back(path.substr(folder_.size() + 1));
        SetFiles(std::move(files));
    }
    bool Read(const std::string& path, std::string& bytes) const override {
        const std::string full = PathInside(folder_, path);
        return !full.empty() && ReadFile(full, bytes);
    }
    std::string Where() const override { return folder_ + "/"; }
    const std::string& Path() const { return folder_; }

private:
    std::string folder_;
};

} // namespace engine
