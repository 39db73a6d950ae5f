// How the two ends of a session pack what they send.
//
// A datagram that begins with 8 zero bytes controls the session: the client's hello, the server's answer to it, or a
// command that closes the session. Any other begins with its conversation's number and belongs to `KCP`, which carries
// messages: one flag byte and a body that may be compressed and encrypted.
#pragma once
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace Tolvan::W5::Net {

constexpr size_t MaxDatagram = 1400;    // the largest that either end accepts
constexpr uint32_t SafeDatagram = 1232; // the largest that it sends: a tunnel may silently drop longer ones
constexpr size_t MaxMessage = 16 << 20; // the largest body after unpacking

struct Hello { // the client's first datagram
    uint64_t public1 = 0, public2 = 0;
    std::string token;

    std::string Write() const;
    bool Read(std::string_view datagram);
};

struct Welcome { // the server's answer: the conversation's number, and its half of the keys
    static constexpr size_t Size = 33;
    uint64_t conversation = 0, public1 = 0, public2 = 0;

    std::string Write() const;
    bool Read(std::string_view datagram);
    bool Answers(uint64_t hellosPublic1) const;
};

// On a slow line, the answer to the first hello arrives after the third was sent. So a conversation's number has the
// lower half of the first public value in the hello that opened it. Other servers may number theirs as they like.
uint64_t NumberConversation(uint64_t hellosPublic1);

bool IsControl(std::string_view datagram); // 8 zero bytes and at least one more
std::string ControlDatagram(uint8_t command);

std::string SessionKey(uint64_t secret1, uint64_t secret2);

// The body of an encrypted message: a fresh initialisation vector, then the cipher text. Both functions append to their
// last argument; Decrypt fails for anything that wasn't encrypted with the same key.
bool Encrypt(std::string_view key, std::string_view plain, std::string& body);
bool Decrypt(std::string_view key, std::string_view body, std::string& plain);

} // namespace Tolvan::W5::Net
