#include "game/net/transport/Framing.h"

#include "engine/io/Codec.h"
#include "game/net/transport/Bytes.h"

namespace Tolvan::W5::Net {

static constexpr size_t VectorSize = 16;

bool IsControl(std::string_view datagram) { return datagram.size() > 8 && Get<uint64_t>(datagram, 0) == 0; }

std::string ControlDatagram(uint8_t command) {
    std::string datagram(8, '\0');
    Put(datagram, command);
    return datagram;
}

std::string Hello::Write() const {
    std::string datagram(8, '\0');
    Put(datagram, public1);
    Put(datagram, public2);
    return datagram + token;
}

bool Hello::Read(std::string_view datagram) {
    if (datagram.size() < 24 || !IsControl(datagram)) return false;
    public1 = Get<uint64_t>(datagram, 8);
    public2 = Get<uint64_t>(datagram, 16);
    token = datagram.substr(24);
    return true;
}

std::string Welcome::Write() const {
    std::string datagram = ControlDatagram(1);
    Put(datagram, conversation);
    Put(datagram, public1);
    Put(datagram, public2);
    return datagram;
}

bool Welcome::Read(std::string_view datagram) {
    if (datagram.size() < Size || !IsControl(datagram) || datagram[8] != 1) return false;
    conversation = Get<uint64_t>(datagram, 9);
    public1 = Get<uint64_t>(datagram, 17);
    public2 = Get<uint64_t>(datagram, 25);
    return true;
}

bool Welcome::Answers(uint64_t hellosPublic1) const { return uint32_t(conversation) == uint32_t(hellosPublic1); }

uint64_t NumberConversation(uint64_t hellosPublic1) {
    const uint64_t upper = Get<uint32_t>(engine::SecureRandom(4), 0);
    return upper << 32 | uint32_t(hellosPublic1);
}

std::string SessionKey(uint64_t secret1, uint64_t secret2) {
    std::string key;
    Put(key, secret1);
    Put(key, secret2);
    return key;
}

bool Encrypt(std::string_view key, std::string_view plain, std::string& body) {
    std::string vector = engine::SecureRandom(VectorSize), cipher;
    if (!engine::AesEncrypt(key, vector, plain, cipher)) return false;
    body += vector;
    body += cipher;
    return true;
}

bool Decrypt(std::string_view key, std::string_view body, std::string& plain) {
    std::string read;
    if (body.size() <= VectorSize ||
        !engine::AesDecrypt(key, body.substr(0, VectorSize), body.substr(VectorSize), read))
        return false;
    plain += read;
    return true;
}

} // namespace Tolvan::W5::Net
