// The game's folders for a target: the project's content, and an empty folder for all that is written.
#pragma once
#include "engine/base/Log.h"
#include "engine/io/Files.h"

#include <filesystem>
#include <unistd.h>

struct Scratch {
    Scratch() {
        engine::SetLogEnabled(false);
        engine::Folders folders{path, path + "/cache"};
        folders.package = folders.builtIn = CONTENT_DIR;
        if (!engine::SetFolders(folders)) std::abort();
    }
    ~Scratch() { engine::DeleteFolder(path); }

    const std::string path = std::filesystem::temp_directory_path() / ("tolvan-fuzz-" + std::to_string(getpid()));
};
