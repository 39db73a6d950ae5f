// The exact bytes: both ends of the tests share this code, so they would agree on a mistake.
#include "game/net/transport/Framing.h"

#include "engine/io/Codec.h"
#include "game/net/transport/DH64.h"
#include "game/net/transport/KCP.h"

#include <gtest/gtest.h>

using namespace Tolvan::W5::Net;
using Tolvan::W5::Common::DH64;

TEST(Framing, Datagrams) {
    Hello hello{0x1122334455667788, 0x99aabbccddeeff00, "é"};
    EXPECT_EQ(engine::Hex(hello.Write()), "0000000000000000"
                                          "8877665544332211"
                                          "00ffeeddccbbaa99"
                                          "c3a9");
    EXPECT_EQ((Hello{1, 2, ""}.Write().size()), 24u);

    Welcome welcome{0x0102030405060708, 0x1122334455667788, 0x99aabbccddeeff00};
    EXPECT_EQ(engine::Hex(welcome.Write()), "0000000000000000"
                                            "01"
                                            "0807060504030201"
                                            "8877665544332211"
                                            "00ffeeddccbbaa99");
    EXPECT_EQ(engine::Hex(SessionKey(0x1122334455667788, 0x99aabbccddeeff00)), "887766554433221100ffeeddccbbaa99");

    std::string sent;
    Tolvan::W5::Core::KCP kcp(0x0102030405060708, [&](std::string_view datagram) { sent = datagram; });
    kcp.NoDelay(1, 200, 2, 1);
    kcp.WndSize(32, 256);
    kcp.Send("hi");
    kcp.Update(0x11223344);
    EXPECT_EQ(engine::Hex(sent), "0807060504030201"
                                 "51"
                                 "00"
                                 "0001"
                                 "44332211"
                                 "00000000"
                                 "00000000"
                                 "02000000"
                                 "6869");
}

TEST(Framing, EncryptedBodies) {
    std::string key = SessionKey(5, 6);
    for (auto [plain, cipher] : {std::pair(0, 16), {15, 16}, {16, 32}}) {
        std::string text(size_t(plain), 'x'), first, second, back;
        ASSERT_TRUE(Encrypt(key, text, first) && Encrypt(key, text, second));
        EXPECT_EQ(first.size(), size_t(16 + cipher));
        EXPECT_NE(first.substr(0, 16), second.substr(0, 16));
        ASSERT_TRUE(engine::AesDecrypt(key, first.substr(0, 16), first.substr(16), back));
        EXPECT_EQ(back, text);
        EXPECT_FALSE(Decrypt(SessionKey(5, 7), first, back = "") && back == text);
    }
    std::string plain;
    EXPECT_FALSE(Decrypt(key, std::string(16, 'x'), plain));
    EXPECT_FALSE(Decrypt(key, std::string(33, 'x'), plain));
}

TEST(DH64, AgreesWithArithmetic) {
    const uint64_t a = 0x123456789abcdef1, b = 0x7ffffffe00000001;
    EXPECT_EQ(DH64::PublicKey(a), 0x7c04e514a15e1bd1u);
    EXPECT_EQ(DH64::PublicKey(b), 0x56cf8aa635db944bu);
    EXPECT_EQ(DH64::Secret(b, DH64::PublicKey(a)), 0xff709526cb53a657u);
    EXPECT_EQ(DH64::Secret(a, DH64::PublicKey(b)), 0xff709526cb53a657u);
    EXPECT_EQ(DH64::Secret(2, DH64::p + 3), 9u);
    EXPECT_THROW(DH64::Secret(2, 0), std::runtime_error);
    EXPECT_THROW(DH64::Secret(2, DH64::p), std::runtime_error);
    EXPECT_THROW(DH64::Secret(0, 2), std::runtime_error);
}
