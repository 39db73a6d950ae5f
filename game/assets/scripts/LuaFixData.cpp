#include "game/assets/scripts/LuaFixData.h"

#include "engine/base/Format.h"
#include "engine/io/Codec.h"
#include "engine/object/Class.h"
#include "game/data/DataTool.h"
#include "game/platform/ClientSettings.h"

CLASS(LuaFixData, Base<engine::DataAsset>, Member<&LuaFixData::bytes>);

void LuaFixData::Fill(const engine::JsonValue& json, const engine::AssetFile& file) {
    DataAsset::Fill(json, file);
    std::string signature;
    mayRun_ = file.source.Trusted() || (file.Beside(".signature", signature) &&
                                        IsSigned(bytes, signature, ClientSettings::Inst().scriptSigners));
}

// ---- running

engine::ScriptTable LuaFixData::Environment(engine::Interpreter& lua, engine::Object& self) {
    engine::ScriptTable environment = lua.NewTable(), fallback = lua.NewTable();
    fallback.Set("__index", lua.Globals());
    environment.SetMetatable(fallback);
    environment.Set("self", &self);
    return environment;
}

void LuaFixData::Run(engine::Interpreter& lua, const engine::ScriptTable& environment,
                     const std::function<void()>& ran) const {
    std::string text;
    for (size_t i = 0; i < bytes.size(); ++i) {
        try {
            if (!Decrypt(ClientSettings::Inst().luakey, bytes[i], text))
                throw engine::ScriptError("it can't be decrypted");
            lua.Run(text, "LuaFix", environment);
            ran();
        } catch (const std::exception& error) {
            throw engine::ScriptError(engine::Format("script {0} of {1}: {2}", i + 1, bytes.size(), error.what()));
        }
    }
}

// ---- one entry

std::string LuaFixData::Encrypt(std::string_view key, std::string_view script) {
    std::string bytes;
    if (!DataTool::EncryptUnSafe(key.substr(0, 16), script, bytes))
        throw std::runtime_error("the key of the scripts needs 16 characters");
    return engine::Base64Encode(bytes);
}

bool LuaFixData::Decrypt(std::string_view key, std::string_view entry, std::string& script) {
    std::string bytes;
    script.clear();
    return engine::Base64Decode(entry, bytes) && DataTool::DecryptUnSafe(key.substr(0, 16), bytes, script);
}

// ---- the whole list

// Returns the text that is signed. It contains the entries' lengths, so that no two lists give the same text.
static std::string Whole(const std::vector<std::string>& entries) {
    std::string whole = "FixRecord " + std::to_string(entries.size()) + "\n";
    for (auto& entry : entries) whole += std::to_string(entry.size()) + " " + entry + "\n";
    return whole;
}

std::string LuaFixData::SignAll(std::string_view privateKey, const std::vector<std::string>& entries) {
    std::string key;
    return engine::Base64Decode(privateKey, key) ? engine::Base64Encode(engine::Sign(key, Whole(entries))) : "";
}

bool LuaFixData::IsSigned(const std::vector<std::string>& entries, std::string_view signature,
                          const std::vector<std::string>& publicKeys) {
    std::string raw, key;
    if (!engine::Base64Decode(signature, raw)) return false;
    for (auto& known : publicKeys)
        if (engine::Base64Decode(known, key) && engine::SignatureValid(key, Whole(entries), raw)) return true;
    return false;
}
