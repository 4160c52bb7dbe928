#include "client/core/crypt.h"

#include <gtest/gtest.h>

#include <sstream>

#include "client/core/lua/lua_state.h"
#include "engine/base/log.h"

using namespace client;

namespace {

std::string Hex(const Bytes& bytes) { return Crypt::ToHex(bytes); }
Bytes Raw(const std::string& hex) { return Crypt::FromHex(hex); }

}  // namespace

TEST(Crypt, DigestsGiveThePublishedAnswers) {
  EXPECT_EQ(Crypt::StringMD5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Crypt::BytesMD5({}), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Hex(Crypt::SHA1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
  EXPECT_EQ(Hex(Crypt::HMAC_SHA1("key", "The quick brown fox jumps over the lazy dog")),
            "de7c9b85b8b78aa6bc8a7a36f70a90701c9db4d9");
  EXPECT_EQ(Hex(Crypt::HashKey("abc")), "8b5c880ba1179b1a");
  EXPECT_EQ(Hex(Crypt::HashKey("")), "05150000a7c6674e");
}

TEST(Crypt, HashesAStreamFromWhereItStands) {
  std::string text(200'000, 'x');
  std::istringstream stream("ab" + text);
  stream.seekg(2);
  EXPECT_EQ(Crypt::StreamMD5(stream), Crypt::StringMD5(text));
}

TEST(Crypt, CiphersGiveThePublishedAnswersAndTheWayBack) {
  Bytes aesKey = Raw("000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f");
  Bytes block = Raw("00112233445566778899aabbccddeeff");
  Bytes secret = Crypt::AESEncrypt(block, aesKey);
  EXPECT_EQ(secret.size(), 32u);  // a full block of padding follows a full block
  EXPECT_EQ(Hex(secret).substr(0, 32), "8ea2b7ca516745bfeafc49904b496089");

  Bytes desKey = Raw("133457799bbcdff1");
  EXPECT_EQ(Hex(Crypt::DesEncode(desKey, Raw("0123456789abcdef"))).substr(0, 16),
            "85e813540f0ab405");

  for (size_t size : {0, 1, 15, 16, 17}) {
    Bytes data(size, 7);
    EXPECT_EQ(Crypt::AESDecrypt(Crypt::AESEncrypt(data, aesKey), aesKey), data);
    EXPECT_EQ(Crypt::DesDecodeBase64(desKey, Crypt::DesEncodeBase64(desKey, data)), data);
  }
}

TEST(Crypt, CiphersRefuseWrongKeysAndDamagedData) {
  Bytes key(32, 1);
  Bytes secret = Crypt::AESEncrypt(Raw("0102"), key);
  EXPECT_ANY_THROW(Crypt::AESEncrypt({}, Bytes(5)));
  EXPECT_ANY_THROW(Crypt::DesEncode(Bytes(16), {}));
  EXPECT_ANY_THROW(Crypt::AESDecrypt(secret, Bytes(32, 2)));
  EXPECT_ANY_THROW(Crypt::AESDecrypt({}, key));
  Bytes firstBlock = Crypt::AESEncrypt(Raw("00112233445566778899aabbccddee02"), key);
  firstBlock.resize(16);
  EXPECT_ANY_THROW(Crypt::AESDecrypt(firstBlock, key));
  secret.pop_back();
  EXPECT_ANY_THROW(Crypt::AESDecrypt(secret, key));
}

TEST(Crypt, Base64) {
  EXPECT_EQ(Crypt::Base64Encode("héy"), "aMOpeQ==");
  EXPECT_EQ(Crypt::Base64Encode(Bytes{}), "");
  EXPECT_EQ(Crypt::Base64Encode(uint64_t{1}), "AQAAAAAAAAA=");
  EXPECT_EQ(Crypt::Base64DecodeToString("aMOp\neQ=="), std::tuple(true, "héy"));
  for (std::string wrong : {"%%%", "aMOpeQ", "aMOpeQ=", "a=Op", "===="}) {
    EXPECT_EQ(Crypt::Base64DecodeToString(wrong), std::tuple(false, wrong));
    EXPECT_ANY_THROW(Crypt::Base64Decode(wrong)) << wrong;
  }
}

TEST(Crypt, AnswersNoTextWithNoTextAndALogLine) {
  std::string log;
  engine::Log::setSink([&](const engine::Log::Line& line) { log += line.text; });
  EXPECT_EQ(Crypt::Base64Encode(std::optional<std::string>()), std::nullopt);
  engine::Log::setSink(nullptr);
  EXPECT_EQ(log, "Base64Encode fail ");
}

TEST(Crypt, HexadecimalAndUrlTexts) {
  EXPECT_EQ(Crypt::ToHex({0x0a, 0xff}), "0aff");
  EXPECT_EQ(Crypt::FromHex("0AfF"), (Bytes{0x0a, 0xff}));
  EXPECT_ANY_THROW(Crypt::FromHex("0af"));
  EXPECT_ANY_THROW(Crypt::FromHex("0g"));
  EXPECT_EQ(Crypt::UrlEncode("a b~é/"), "a%20b~%C3%A9%2F");
}

TEST(Crypt, KeyExchange) {
  constexpr uint64_t prime = 18446744073709551557u;
  EXPECT_EQ(Crypt::DHExchange(1), 5u);
  EXPECT_EQ(Crypt::DHExchange(2), 25u);
  EXPECT_EQ(Crypt::DHSecret(prime + 1, 1), 1u);
  EXPECT_EQ(Crypt::DHExchange(0x123456789abcdef), 4926914305408344449u);
  EXPECT_EQ(Hex(Crypt::HMAC64(0x0123456789abcdef, 0xfedcba9876543210)), "18b73471c83693c7");

  uint64_t mine = Crypt::Random();
  uint64_t theirs = Crypt::Random();
  EXPECT_NE(mine, theirs);
  EXPECT_EQ(Crypt::DHSecret(Crypt::DHExchange(mine), theirs),
            Crypt::DHSecret(Crypt::DHExchange(theirs), mine));
  EXPECT_EQ(Crypt::RandomKey().size(), 8u);
}

TEST(Crypt, JoinsTexts) {
  EXPECT_EQ(Crypt::ConcatString(std::vector{1, 2, 3}, ","), "1,2,3");
  EXPECT_EQ(Crypt::ConcatString(std::vector<std::string>{}, ","), "");
}

TEST(Crypt, ServesLua) {
  LuaState lua;
  Args results = lua.Run(R"(
    local Crypt = Client.Crypt
    local isText, text = Crypt.Base64DecodeToString("aMOpeQ==")
    return isText, text, Crypt.Base64Encode("héy"), Crypt.FromHex("00ff"), Crypt.BytesMD5("abc"),
           Crypt.StringMD5("abc"), pcall(Crypt.FromHex, "0"))",
                         "test");
  EXPECT_TRUE(results.Get<bool>(0));
  EXPECT_EQ(results.Get<std::string>(1), "héy");
  EXPECT_EQ(results.Get<std::string>(2), "aMOpeQ==");
  EXPECT_EQ(results.Get<Bytes>(3), (Bytes{0, 0xff}));
  EXPECT_EQ(results.Get<std::string>(4), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(results.Get<std::string>(5), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_FALSE(results.Get<bool>(6));
}
