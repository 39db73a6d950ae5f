#include "app/Options.h"

#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "game/devtools/Tools.h"
#include "game/facade/LanguageType.h"
#include "game/net/web/ServerConst.h"

#include <filesystem>

const char* Options::Usage = R"(Usage: tolvan [OPTION...] [SCREEN]
Plays the game. With the name of a screen, such as "gallery", it opens that one, for a seasoned
sample player on a server that keeps nothing. The name of a tool starts that: docs/tools.md lists them.

  --headless         no window and no sound; time runs as fast as it can
  --frames N         end after N frames
  --shot FILE SCREEN write a picture of the screen as PNG and end; needs no display
  --size WxH         of the window or the picture; 1334x750 unless given
  --language NAME    of the texts: cn, en, jp or kr
  --edition NAME     play another edition, such as Korea, English or Steam; each keeps its own data
  --data DIR         keep everything in this folder: settings, downloads, the own server's players
  --content DIR      use this content folder
  --server HOST:PORT play on this game server; without it the client brings its own
  --bootstrap URL    ask this web API, such as https://api.example.org, for updates and servers
  --pack OUT         write the content as bundles for a content server into OUT, and end
  --version 1.0.1    of what is packed; unless given, the next after the one in OUT
  --check-content    name everything in the content folder that doesn't resolve, and end
  --help             show this text
)";

// The installed content lies beside the program or above it, like the sources' own.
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
    return sides.size() == 2 && engine::TryParse(sides[0], width) && engine::TryParse(sides[1], height) &&
           std::min(width, height) > 0;
}

std::string Options::Read(const std::vector<std::string>& arguments, Options& options) {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& option = arguments[i];
        auto value = [&](std::string& to) { return ++i < arguments.size() && !(to = arguments[i]).empty(); };
        if (option == "--help")
            options.help = true;
        else if (option == "--headless")
            options.headless = true;
        else if (option == "--check-content")
            options.checkContent = options.headless = true;
        else if (option == "--frames") {
            std::string number;
            if (!value(number) || !engine::TryParse(number, options.frames) || options.frames < 1)
                return "--frames needs a number above 0";
        } else if (option == "--size") {
            std::string size;
            if (!value(size) || !options.ReadSize(size)) return "--size needs a width and a height, such as 1334x750";
        } else if (option == "--language") {
            if (!value(options.language) || !LanguageNamed(options.language))
                return "--language needs cn, en, jp or kr";
        } else if (option == "--edition") {
            if (!value(options.edition)) return "--edition needs a name";
        } else if (option == "--data") {
            if (!value(options.data)) return "--data needs a folder";
        } else if (option == "--bootstrap") {
            if (!value(options.bootstrap) || !ServerConst::IsBootstrapHost(options.bootstrap))
                return "--bootstrap needs an address with https, or with http for this machine";
        } else if (option == "--pack") {
            if (!value(options.pack)) return "--pack needs a folder to write into";
            options.headless = true;
        } else if (option == "--version") {
            if (!value(options.version)) return "--version needs a version, such as 1.0.1";
        } else if (option == "--content") {
            if (!value(options.content)) return "--content needs a folder";
        } else if (option == "--server") {
            int port = 0;
            const size_t colon = value(options.server) ? options.server.rfind(':') : 0;
            if (colon == 0 || colon == std::string::npos || !engine::TryParse(options.server.substr(colon + 1), port) ||
                port < 1 || port > 65535)
                return "--server needs a host and its port, such as 127.0.0.1:8000";
        } else if (option == "--shot") {
            if (!value(options.shot) || !value(options.screen)) return "--shot needs a file and the name of a screen";
            options.headless = options.offscreen = true;
        } else if (option.starts_with("-"))
            return "unknown option " + option;
        else if (Tools::Has(options.screen))
            options.toolArguments.push_back(option);
        else if (!options.screen.empty())
            return "one screen at a time: " + options.screen + " or " + option;
        else
            options.screen = option;
    }
    if (options.help) return "";
    if (!options.version.empty() && options.pack.empty()) return "--version belongs to --pack";
    if (options.content.empty()) options.content = FindContent();
    if (options.content.empty()) return "there is no content folder; name one with --content";
    if (!engine::FolderExists(options.content)) return "there is no content folder " + options.content;
    return "";
}
