#include "platform/system/crypto.h"

#include <gtest/gtest.h>

namespace Pellix {
namespace {

Bytes Hex(std::string_view digits) {
  Bytes bytes;
  for (size_t i = 0; i < digits.size(); i += 2) {
    bytes.push_back(static_cast<uint8_t>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16)));
  }
  return bytes;
}

TEST(Crypto, MatchesPublishedTestVectors) {
  EXPECT_EQ(Crypto::ToHex(Crypto::Sha256(AsBytes("abc"))),
            "BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD");
  EXPECT_EQ(
      Crypto::ToHex(Crypto::HmacSha256(AsBytes("Jefe"), AsBytes("what do ya want for nothing?"))),
      "5BDCC146BF60754E6A042426089575C75A003F089D2739839DEC58B964EC3843");
  EXPECT_EQ(
      Crypto::ToHex(Crypto::DeriveKeySlowly("pleaseletmein", AsBytes("SodiumChloride"), 16384)),
      "7023BDCB3AFD7348461C06CD81FD38EBFDA8FBBA904F8E3EA9B543F6545DA1F2");
  EXPECT_EQ(Crypto::Crc32(AsBytes("123456789")), 0xCBF43926U);
  const Bytes cipher = Crypto::AesCbcEncrypt(
      Hex("603DEB1015CA71BE2B73AEF0857D77811F352C073B6108D72D9810A30914DFF4"),
      Hex("000102030405060708090A0B0C0D0E0F"), Hex("6BC1BEE22E409F96E93D7E117393172A"));
  EXPECT_EQ(Crypto::ToHex(ByteView(cipher).first(16)), "F58C4C04D6E5F1BA779EABFB5F7BFBD6");
}

TEST(Crypto, DecryptsWhatItEncryptedAndRejectsWrongSizes) {
  const Bytes key = Crypto::RandomBytes(32);
  const Bytes vector = Crypto::RandomBytes(16);
  for (const std::string text : {"", "short", "exactly 16 bytes"}) {
    const Bytes cipher = Crypto::AesCbcEncrypt(key, vector, AsBytes(text));
    EXPECT_EQ(AsText(Crypto::AesCbcDecrypt(key, vector, cipher)), text);
    EXPECT_THROW(Crypto::AesCbcDecrypt(key, vector, ByteView(cipher).first(cipher.size() - 1)),
                 CryptoError);
  }
  EXPECT_THROW(Crypto::AesCbcEncrypt(ByteView(key).first(5), vector, {}), CryptoError);
  EXPECT_THROW(Crypto::AesCbcEncrypt(key, ByteView(vector).first(5), {}), CryptoError);
}

TEST(Crypto, ReadsAndWritesBase64) {
  const struct {
    const char* bytes;
    const char* text;
  } cases[] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF", "+/8="}};
  for (const auto& c : cases) {
    EXPECT_EQ(Crypto::ToBase64(AsBytes(c.bytes)), c.text);
    EXPECT_EQ(AsText(Crypto::FromBase64(c.text)), c.bytes);
  }
  EXPECT_EQ(Crypto::ToBase64Url(AsBytes("\xFB\xFF")), "-_8");
  for (const char* bad : {"Zg=", "Z===", "====", "Zm 9", "Zm9\xC3", "Zg==Zg=="}) {
    EXPECT_THROW(Crypto::FromBase64(bad), CryptoError) << bad;
  }
}

}  // namespace
}  // namespace Pellix
