#include "engine/io/ProtectedStore.h"

#include "engine/base/Log.h"
#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include <memory>
#include <openssl/evp.h>

namespace engine {

constexpr std::string_view Mark = "protected:1:";
constexpr size_t KeySize = 32, VectorSize = 12, TagSize = 16;

static const std::string& Key() {
    static std::string key, folder;
    if (!key.empty() && folder == GetFolders().persistent) return key;
    folder = GetFolders().persistent;
    std::string path = folder + "/key";
    if (!folder.empty() && ReadFile(path, key, KeySize) && key.size() == KeySize) return key;
    key = SecureRandom(KeySize);
    if (!folder.empty() && !WriteFile(path, key, true)) LogError("The key of the protected store can't be written");
    return key;
}

// AES-256 in Galois counter mode, which notices every change.
static bool Cipher(bool encrypt, std::string_view vector, std::string_view in, std::string& out, char* tag) {
    auto bytes = [](std::string_view s) { return reinterpret_cast<const unsigned char*>(s.data()); };
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    out.resize(in.size());
    auto* to = reinterpret_cast<unsigned char*>(out.data());
    int count = 0, rest = 0;
    return context &&
           EVP_CipherInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, bytes(Key()), bytes(vector), encrypt) &&
           EVP_CipherUpdate(context.get(), to, &count, bytes(in), int(in.size())) &&
           (encrypt || EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, TagSize, tag)) &&
           EVP_CipherFinal_ex(context.get(), to + count, &rest) &&
           (!encrypt || EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, TagSize, tag));
}

std::string ProtectedStore::Protect(std::string_view text) {
    if (text.empty()) return "";
    std::string vector = SecureRandom(VectorSize), hidden, tag(TagSize, '\0');
    if (!Cipher(true, vector, text, hidden, tag.data())) throw std::runtime_error("a secret can't be protected");
    return std::string(Mark) + Base64Encode(vector + tag + hidden);
}

std::string ProtectedStore::Unprotect(std::string_view stored) {
    if (!stored.starts_with(Mark)) return std::string(stored);
    std::string bytes, text;
    if (Base64Decode(stored.substr(Mark.size()), bytes) && bytes.size() > VectorSize + TagSize) {
        std::string_view all = bytes;
        if (Cipher(false, all.substr(0, VectorSize), all.substr(VectorSize + TagSize), text, bytes.data() + VectorSize))
            return text;
    }
    LogWarning("A protected value can't be read with this device's key");
    return "";
}

static std::string Name(std::string_view id) { return "Secret_" + std::string(id); }

void ProtectedStore::Put(std::string_view id, std::string_view secret) {
    Preferences::SetText(Name(id), Protect(secret));
    Preferences::Save();
}

std::string ProtectedStore::Get(std::string_view id) { return Unprotect(Preferences::GetText(Name(id))); }

void ProtectedStore::Delete(std::string_view id) {
    Preferences::Delete(Name(id));
    Preferences::Save();
}

} // namespace engine
