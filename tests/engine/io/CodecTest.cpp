#include "engine/io/Codec.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Codec, KnownAnswers) {
    EXPECT_EQ(Md5Hex("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Sha1Hex("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Hex(Crc32Bytes("123456789")), "cbf43926");

    std::string bytes, plain;
    ASSERT_TRUE(Base64Decode("AAECAwQFBgcICQoLDA0ODwRtpgaz2jKPlcSt7DKLb0Y=", bytes));
    std::string_view all = bytes;
    ASSERT_TRUE(AesDecrypt("abcdefghijklmnop", all.substr(0, 16), all.substr(16), plain));
    EXPECT_EQ(plain, "return 1");
}

TEST(Codec, Base64) {
    const char* cases[][2] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xff\xfe\xfd", "//79"}};
    for (auto& [plain, text] : cases) {
        std::string back = "?";
        EXPECT_EQ(Base64Encode(plain), text);
        EXPECT_TRUE(Base64Decode(text, back)) << text;
        EXPECT_EQ(back, plain);
    }
    std::string out;
    EXPECT_TRUE(Base64Decode("Zm\r\n9v", out));
    for (auto text : {"Zg", "Zg=", "Z===", "====", "Zg==Zg==", "Zm=v", "Zm9-"})
        EXPECT_FALSE(Base64Decode(text, out)) << text;
}

TEST(Codec, GzipBothWaysAndBounded) {
    std::string plain, out;
    for (int i = 0; i < 20000; ++i) plain += std::to_string(i * 7919);
    std::string packed = GzipCompress(plain);
    EXPECT_LT(packed.size(), plain.size());
    EXPECT_TRUE(GzipDecompress(packed, plain.size(), out));
    EXPECT_EQ(out, plain);
    EXPECT_FALSE(GzipDecompress(packed, plain.size() - 1, out));
    EXPECT_TRUE(out.empty());
    EXPECT_FALSE(GzipDecompress(packed.substr(0, packed.size() - 9), plain.size(), out)); // cut short
    packed[packed.size() / 2] ^= 1;
    EXPECT_FALSE(GzipDecompress(packed, plain.size(), out));
    EXPECT_FALSE(GzipDecompress("", 10, out));
    EXPECT_TRUE(GzipDecompress(GzipCompress(""), 0, out));
    EXPECT_TRUE(GzipDecompress(GzipCompress("ab") + GzipCompress("cd"), 4, out));
    EXPECT_EQ(out, "abcd");
}

TEST(Codec, AesRefusesWhatIsDamaged) {
    std::string key = SecureRandom(16), vector = SecureRandom(16), cipher, plain;
    for (size_t size : {0, 1, 15, 16, 17, 1000}) {
        std::string text(size, 'x');
        ASSERT_TRUE(AesEncrypt(key, vector, text, cipher));
        EXPECT_EQ(cipher.size(), size / 16 * 16 + 16);
        ASSERT_TRUE(AesDecrypt(key, vector, cipher, plain));
        EXPECT_EQ(plain, text);
    }
    EXPECT_FALSE(AesDecrypt(key, vector, cipher.substr(1), plain));
    EXPECT_FALSE(AesDecrypt(key, vector, "", plain));
    EXPECT_FALSE(AesDecrypt("short", vector, cipher, plain));
}

TEST(Codec, Signatures) {
    std::string secret = SecureRandom(32), open = SigningPublicKey(secret), signature = Sign(secret, "text");
    EXPECT_TRUE(SignatureValid(open, "text", signature));
    EXPECT_FALSE(SignatureValid(open, "Text", signature));
    EXPECT_FALSE(SignatureValid(SigningPublicKey(SecureRandom(32)), "text", signature));
    EXPECT_FALSE(SignatureValid(open, "text", ""));
    EXPECT_FALSE(SignatureValid("", "text", signature));
}
