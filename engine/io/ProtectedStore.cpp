#include "engine/io/ProtectedStore.h"

#include "engine/base/Log.h"
#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "engine/io/KeptFile.h"
#include "engine/io/Preferences.h"
#include <memory>
#include <openssl/evp.h>
#include <utility>

namespace engine {

constexpr std::string_view Mark = "protected:1:";
constexpr size_t KeySize = 32, VectorSize = 12, TagSize = 16;

namespace {
struct DeviceKey {
    std::string folder, bytes;
    bool onDisk = false, copied = false;
    bool isNew = false; // created in this run

    std::string Path() const { return folder + "/key"; }
};
DeviceKey& Current() {
    static auto& key = *new DeviceKey; // the preferences may still be written while static objects are destroyed
    return key;
}
} // namespace

// The key is followed by its hash, because a damaged key looks like any other. Earlier versions had no hash.
static bool ReadKey(const std::string& text, std::string& key) {
    const std::string bytes = text.substr(0, KeySize);
    if (bytes.size() < KeySize || (text.size() > KeySize && text.substr(KeySize) != Sha1Hex(bytes))) return false;
    key = bytes;
    return true;
}

static const std::string& Key() {
    DeviceKey& key = Current();
    if (!key.bytes.empty() && key.folder == GetFolders().persistent) return key.bytes;
    Preferences::Save(); // the previous folder's preferences need its key
    key = {GetFolders().persistent, ""};
    if (!key.folder.empty()) {
        bool whole = false;
        KeptFile::Read(key.Path(), [&](const std::string& text) {
            whole = text.size() > KeySize;
            return ReadKey(text, key.bytes);
        });
        key.onDisk = !key.bytes.empty();
        key.copied = whole && FileExists(key.Path() + ".copy");
    }
    if (key.bytes.empty()) {
        key.bytes = SecureRandom(KeySize);
        key.isNew = true;
    }
    ProtectedStore::KeepKey(key.folder);
    return key.bytes;
}

bool ProtectedStore::KeepKey(const std::string& folder) {
    DeviceKey& key = Current();
    if (key.bytes.empty() || folder.empty() || key.folder != folder) return true;
    if (!FileExists(key.Path())) key.onDisk = key.copied = false; // it has been deleted
    if (key.copied) return true;
    const std::string text = key.bytes + Sha1Hex(key.bytes);
    for (int time = 0; time < 2; ++time) { // the second write turns the first into the copy
        key.copied = KeptFile::Write(key.Path(), text);
        key.onDisk = key.onDisk || key.copied;
    }
    return key.onDisk;
}

// AES-256 in Galois/Counter mode, which detects every change.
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
    // Reported once: otherwise an unused secret would be reported at every start.
    if (std::exchange(Current().isNew, false)) KeptFile::Report(Mishap::SecretsLost);
    return "";
}

static std::string Name(std::string_view id) { return "Secret_" + std::string(id); }

bool ProtectedStore::Put(std::string_view id, std::string_view secret) {
    Preferences::SetText(Name(id), Protect(secret));
    return Preferences::Save();
}

std::string ProtectedStore::Get(std::string_view id) { return Unprotect(Preferences::GetText(Name(id))); }

void ProtectedStore::Delete(std::string_view id) {
    Preferences::Delete(Name(id));
    Preferences::Save();
}

} // namespace engine
