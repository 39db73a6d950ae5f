// The hot-fix scripts, which change how the game behaves (docs/scripts.md): each encrypted, in the order in which they
// run. Downloaded ones run only if a key that the client trusts has signed them all together; the signature is in a
// file beside them: "FixRecord.data" and "FixRecord.signature".
#pragma once
#include "engine/content/DataAsset.h"
#include "engine/script/Interpreter.h"

class LuaFixData : public engine::DataAsset {
public:
    std::vector<std::string> bytes;
    bool MayRun() const { return mayRun_; }

    void Fill(const engine::JsonValue& json, const engine::AssetFile& file) override;

    // What each script can use, including what earlier ones have defined. `self` is the game's `ResManager`.
    static engine::ScriptTable Environment(engine::Interpreter& lua, engine::Object& self);
    // Runs them in order, and calls `ran` after each. The first one that can't be read or fails ends the run: the
    // exception names its place in the list.
    void Run(engine::Interpreter& lua, const engine::ScriptTable& environment, const std::function<void()>& ran) const;

    // One entry, in Base64: a 16-byte initialisation vector, then the text. The key's first 16 characters count.
    static std::string Encrypt(std::string_view key, std::string_view script);
    static bool Decrypt(std::string_view key, std::string_view entry, std::string& script);

    // The signature of a whole list; all in Base64.
    static std::string SignAll(std::string_view privateKey, const std::vector<std::string>& entries);
    static bool IsSigned(const std::vector<std::string>& entries, std::string_view signature,
                         const std::vector<std::string>& publicKeys);

private:
    bool mayRun_ = false;
};
