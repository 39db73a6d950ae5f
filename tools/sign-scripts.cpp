// Prepares hot-fix scripts for the players: encrypts them and signs them all together. See docs/scripts.md. `./run`
// passes the game's content folder as the first argument.
#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "engine/io/Json.h"
#include "engine/io/PathParts.h"
#include "engine/object/Game.h"
#include "game/assets/scripts/LuaFixData.h"
#include "game/platform/ClientSettings.h"

#include <cstdio>

static const char* Usage = R"(Usage: ./run sign-scripts --new-key FILE
       ./run sign-scripts KEYFILE FOLDER SCRIPT...
The first makes a private key, keeps it in FILE and prints the public one, which belongs in the list "scriptSigners"
of content/ClientSettings.data. The second writes FixRecord.data and FixRecord.signature into FOLDER; the scripts run in
the order given.
)";

static int Fail(const std::string& what) {
    std::fprintf(stderr, "sign-scripts: %s\n", what.c_str());
    return 2;
}

static int NewKey(const std::string& file) {
    if (engine::FileExists(file)) return Fail(file + " exists; a key is never overwritten");
    const std::string key = engine::SecureRandom(32);
    if (!engine::WriteFile(file, engine::Base64Encode(key) + "\n", true)) return Fail("cannot write " + file);
    std::puts(engine::Base64Encode(engine::SigningPublicKey(key)).c_str());
    return 0;
}

int main(int count, char** values) {
    const std::string content = count > 1 ? values[1] : "";
    const std::vector<std::string> arguments(values + std::min(count, 2), values + count);
    if (arguments.size() == 2 && arguments[0] == "--new-key") return NewKey(arguments[1]);
    if (arguments.size() < 3) {
        std::fputs(Usage, stderr);
        return 2;
    }

    engine::SetFolders({.builtIn = content});
    engine::Game game;
    const std::string& hide = ClientSettings::Inst().luakey;
    if (hide.size() < 16) return Fail(content + "/ClientSettings.data has no \"luakey\" of 16 characters");
    std::string key;
    if (!engine::ReadFile(arguments[0], key)) return Fail("cannot read " + arguments[0]);
    std::vector<std::string> entries;
    for (size_t i = 2; i < arguments.size(); ++i) {
        std::string script;
        if (!engine::ReadFile(arguments[i], script)) return Fail("cannot read " + arguments[i]);
        try {
            engine::Interpreter().Check(script, engine::FileNameOf(arguments[i]));
        } catch (const engine::ScriptError& error) { return Fail(error.what()); }
        entries.push_back(LuaFixData::Encrypt(hide, script));
    }
    const std::string signature = LuaFixData::SignAll(key, entries);
    if (signature.empty()) return Fail(arguments[0] + " holds no key");

    engine::JsonWriter json(true);
    json.BeginObject();
    json.Key("class").Write("LuaFixData");
    engine::WriteJson(json.Key("bytes"), entries);
    json.EndObject();
    if (!engine::WriteFile(arguments[1] + "/FixRecord.data", json.Text() + "\n") ||
        !engine::WriteFile(arguments[1] + "/FixRecord.signature", signature))
        return Fail("cannot write to " + arguments[1]);
    return 0;
}
