#include "app/Options.h"

#include "app/CommandLine.h"
#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "engine/io/PathParts.h"
#include "game/devtools/Tools.h"
#include "game/net/web/ServerConst.h"

#include <filesystem>

// The languages that have texts. The game knows some more by name.
static const std::vector<std::string> Languages{"cn", "en", "jp", "kr"};

static std::string Usage() {
    return engine::Format(R"(Usage: tolvan [OPTION...] [SCREEN]
Plays the game. With the name of a screen, such as "gallery", it opens that one, for a seasoned
sample player on a server that keeps nothing. With the name of a tool it starts that; see docs/tools.md.

  --headless         no window and no sound; time runs as fast as it can
  --frames N         exit after N frames
  --shot FILE SCREEN write a picture of the screen as PNG and exit; needs no display
  --size WxH         size of the window or the picture (1334x750; a window keeps its last size)
  --language NAME    language of the texts: {0}
  --edition NAME     play another edition, such as Korea, English or Steam; each keeps its own data
  --data DIR         keep everything in this folder: settings, downloads, its own server's players
  --content DIR      use this content folder
  --bootstrap URL    ask this web API, such as https://api.example.org, for updates and servers
  --pack OUT         write the content into OUT, as bundles for a content server, and exit
  --version 1.0.1    version of what is packed; unless given, the time of packing
  --check-content    name everything in the content folder that doesn't resolve, and exit
  --help             show this text)",
                          engine::Join(Languages, ", "));
}

// The installed content is beside the program or in a folder above it, as it is in the sources.
static std::string FindContent() {
    std::error_code ignored;
    auto folder = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
    for (int up = 0; up < 4 && !folder.empty(); ++up, folder = folder.parent_path())
        for (const char* place : {"content", "share/tolvan/content"})
            if (engine::FolderExists((folder / place).string())) return (folder / place).string();
    return "";
}

bool Options::ReadSize(const std::string& text) {
    const auto sides = engine::Split(text, "x");
    fits = false;
    return sides.size() == 2 && engine::TryParse(sides[0], width) && engine::TryParse(sides[1], height) &&
           std::min(width, height) > 0;
}

// A mistyped command, such as "wacth", counts as a screen. Its options are then wrong too, but its name is the mistake
// to report.
static bool IsScreenOrTool(const std::string& name, const std::string& content) {
    return Tools::Has(name) || std::ranges::any_of(engine::ListFiles(content, true), [&](const std::string& file) {
               return engine::FileNameOf(file) == name + ".xml";
           });
}

std::string Options::Read(const std::vector<std::string>& arguments, Options& options) {
    CommandLine line(Usage());
    const auto checked = [&](const char* name, const std::string& needs, std::string& to, auto fits) {
        line.Value(name, needs, [&to, fits](const std::string& value) {
            to = value;
            return fits(value);
        });
    };
    line.Flag("--headless", options.headless);
    line.Flag("--check-content", options.checkContent);
    line.Number("--frames", options.frames);
    line.Value("--size", "a width and a height, such as 1334x750",
               [&](const std::string& size) { return options.ReadSize(size); });
    checked("--language", "one of " + engine::Join(Languages, ", "), options.language, [](const std::string& name) {
        return std::ranges::count(Languages, engine::ToLower(engine::Trim(name))) > 0;
    });
    line.Text("--edition", "a name", options.edition);
    line.Text("--data", "a folder", options.data);
    line.Text("--content", "a folder", options.content);
    checked("--bootstrap", "an address with https, or with http for this machine", options.bootstrap,
            ServerConst::IsBootstrapHost);
    line.Text("--pack", "a folder to write into", options.pack);
    line.Text("--version", "a version, such as 1.0.1", options.version);
    line.Text("--shot", "a file and the name of a screen", options.shot);
    line.Words([&](const std::string& word) -> std::string {
        if (Tools::Has(options.screen))
            options.toolArguments.push_back(word);
        else if (!options.screen.empty())
            return "one screen at a time: " + options.screen + " or " + word;
        else
            options.screen = word;
        return "";
    });
    if (std::string fault = line.Read(arguments); !fault.empty()) {
        const std::string content = options.content.empty() ? FindContent() : options.content;
        const bool known = options.screen.empty() || IsScreenOrTool(options.screen, content);
        return known ? fault : "there is no " + options.screen;
    }
    if (!options.shot.empty() && options.screen.empty()) return "--shot needs a file and the name of a screen";
    if (!options.shot.empty()) options.headless = options.offscreen = true;
    if (options.checkContent || !options.pack.empty()) options.headless = true;
    if (!options.version.empty() && options.pack.empty()) return "--version needs --pack";
    if (options.content.empty()) options.content = FindContent();
    if (options.content.empty()) return "there is no content folder; name one with --content";
    if (!engine::FolderExists(options.content)) return "there is no content folder " + options.content;
    return "";
}
