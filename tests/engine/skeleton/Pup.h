// A small figure in memory for tests: two bones, one above the other, with a second of walking.
#pragma once
#include "engine/content/AssetSource.h"
#include "engine/skeleton/Skeleton.h"

#include <map>

namespace engine {

struct MemoryFiles : AssetSource {
    std::map<std::string, std::string> files;
    explicit MemoryFiles(std::map<std::string, std::string> all) : files(std::move(all)) {
        std::vector<std::string> paths;
        for (auto& [path, bytes] : files) paths.push_back(path);
        SetFiles(paths);
    }
    bool Read(const std::string& path, std::string& bytes) const override {
        auto found = files.find(path);
        if (found != files.end()) bytes = found->second;
        return found != files.end();
    }
    std::string Where() const override { return "memory/"; }
    Held<Skeleton> Load(std::string_view name) const {
        return dynamic_cast<Skeleton*>(AssetSource::Load(name, typeid(Skeleton)).get());
    }
};

inline const std::map<std::string, std::string> pupFiles = {
    {"pup.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="60" height="100">
        <g id="body"><rect x="20" y="50" width="20" height="50" fill="#00ff00"/></g>
        <g id="head"><rect x="20" y="10" width="20" height="40" fill="#0000ff"/></g>
        <g id="hat" display="none"><rect x="10" y="0" width="40" height="10" fill="#ff0000"/></g></svg>)"},
    {"pup.skeleton", R"({
        "palette": {"coat": "#00ff00"},
        "bones": {"root": "30,100", "neck": "30,50 in root"},
        "slots": {"body": "root", "head": "neck", "top": {"bone": "neck", "shows": ""}},
        "skins": {"winter": {"head": "hat"}},
        "animations": {
            "walk": {"neck": "0:0 0.5:90 1:0", "events": "0.5:step"},
            "bow": {"neck": {"turn": "0:0 0.3:-90"}, "top": {"shows": "0:hat 0.2:"}, "events": "0:down 0.3:low"},
            "still": {}
        }})"},
    {"fox.skeleton",
     R"({"like": "pup", "palette": {"coat": "#ff8000"}, "animations": {"nap": {"like": "bow", "length": 2}}})"},
};

} // namespace engine
