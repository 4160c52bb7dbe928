/*
 * Checks the bytes that go to and come from the server. The encoder appends frames to its buffer,
 * plain or enciphered; the decoder collects bytes as they arrive and cuts complete messages out of
 * them. The directions differ: a sent frame starts with a length of two bytes, a received one with
 * four. The last tests check the ByteBuffer beneath both, also when Lua uses it.
 */
#include <gtest/gtest.h>

#include "client/core/crypt.h"
#include "client/core/lua/lua_state.h"
#include "client/core/settings.h"
#include "client/shell/net/net_define.h"
#include "client/shell/net/net_proto_decode_package_parser.h"
#include "client/shell/net/net_proto_encode_package_parser.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

// The number 0x0102 is 258, and its two bytes differ, so a swapped byte order would show.
Ref<NetSendPackage> Package(const Bytes& body, bool isExplicit = false) {
  auto package = New<NetSendPackage>();
  package->Num = 0x0102;
  package->BytesData = body;
  package->IsExplicit = isExplicit;
  return package;
}

// Stops at the writer index, since the buffer is larger than what was written to it.
std::string Written(const NetPackageParser& parser) {
  const ByteBuffer& buffer = *parser.GetBuffer();
  return Crypt::ToHex(Bytes(buffer.Buf.begin(), buffer.Buf.begin() + buffer.WriterIndex()));
}

class Encoding : public EngineTest {
 protected:
  Ref<NetProtoEncodePackageParser> encoder = New<NetProtoEncodePackageParser>();
};

TEST_F(Encoding, PlainFramesCarryFlagAndNumber) {
  encoder->Encode(Package({0xaa, 0xbb}));
  encoder->Encode(Package({0xaa, 0xbb}, true));
  // The first frame is the length 0008, a flag of four bytes, the number 0102 and the body: 4 + 2
  // + 2 = 8, without the length itself. An explicit package leaves the number out, which makes 6.
  EXPECT_EQ(Written(*encoder),
            "0008000000000102aabb"
            "000600000000aabb");
}

// The key of zeros and the nonce 0 give a stream that is known from the cipher's first test
// vectors.
TEST_F(Encoding, EncipheredFramesKeepTheirLengthInClear) {
  encoder->EncodeWithEncrypy(Package({0, 0}), Bytes(32), 0);
  EXPECT_EQ(Written(*encoder), "000876b8e0ada1f33d90");
  encoder->GetBuffer()->Clear();
  // The low 32 bits of this nonce are zero. Cut down to 32 bits it would equal the nonce 0 and
  // give the bytes below.
  encoder->EncodeWithEncrypy(Package({}, true), Bytes(32), int64_t{1} << 32);
  EXPECT_NE(Written(*encoder), "000476b8e0ad");  // all of the counter is in the nonce
  int length = 0;
  // EncodeBody returns the frame without its length field and reports the size separately.
  EXPECT_EQ(Crypt::ToHex(encoder->EncodeBody(0x0102, {0, 0}, Bytes(32), 0, length)),
            "76b8e0ada1f33d90");
  EXPECT_EQ(length, 8);
}

TEST_F(Encoding, RefusesOnlyWhatTheLengthFieldCannotHold) {
  engine.expectError("The message 258 is too long to be sent: 65530 bytes");
  engine.expectError("Send bytes size is larger then 32768");
  // The flag and number add 6 bytes: 65529 + 6 = 65535 is the most that two bytes can hold, and
  // one byte more is refused.
  EXPECT_TRUE(encoder->EncodeWithEncrypy(Package(Bytes(65529)), Bytes(32), 1));
  EXPECT_FALSE(encoder->EncodeWithEncrypy(Package(Bytes(65530)), Bytes(32), 2));
  EXPECT_TRUE(encoder->Encode(Package(Bytes(65531 - 8), true)));
  // The two accepted frames take 65535 + 2 and 65523 + 4 + 2 bytes. The refused one has left
  // nothing behind, so 6 bytes remain, too few for the next package.
  EXPECT_EQ(encoder->GetBuffer()->WriteableBytes(), 131072 - 65537 - 65529);
  EXPECT_FALSE(encoder->HasRoomFor(Package(Bytes(10))));
}

class Decoding : public EngineTest {
 protected:
  // What comes out when the bytes arrive, as "number:body".
  std::vector<std::string> Receive(const std::string& hex) {
    // The decoder lives on between calls, so a message may begin in one call and end in another.
    decoder->GetBuffer()->WriteBytes(Crypt::FromHex(hex));
    std::vector<Ref<NetReceivePackage>> packages;
    std::vector<std::string> texts;
    decoder->Decode(packages);
    for (const auto& one : packages) {
      texts.push_back(std::to_string(one->Num) + ":" + Crypt::ToHex(one->BytesData));
    }
    return texts;
  }
  using Texts = std::vector<std::string>;

  Ref<NetProtoDecodePackageParser> decoder = New<NetProtoDecodePackageParser>();
};

TEST_F(Decoding, CutsTheStreamWhereverItWasSplit) {
  // The length 4 covers the number 0007 and the body 0102. The 5 bytes after it are an unfinished
  // message; they move to the front of the buffer, which is why the reader index is 0.
  EXPECT_EQ(Receive("0000000400070102"
                    "0000000300"),
            Texts{"7:0102"});
  EXPECT_EQ(decoder->GetBuffer()->ReadableBytes(), 5);
  EXPECT_EQ(decoder->GetBuffer()->ReaderIndex(), 0);
  // 08ff completes the waiting message 8, the next one has the length 2 and so no body, and three
  // bytes of another length stay behind.
  EXPECT_EQ(Receive("08ff"
                    "000000020009"
                    "000000"),
            (Texts{"8:ff", "9:"}));
  EXPECT_EQ(Receive("02"), Texts{});
  EXPECT_EQ(Receive("000a"), Texts{"10:"});
}

TEST_F(Decoding, ThrowsForLengthsThatCannotBe) {
  Settings::Set("serverMaxMessage", "100");
  // Lengths 0 and 1 can't hold the number of two bytes, and 0x65 is 101, one above the limit. 0x64
  // below is just allowed and waits for its bytes.
  for (const char* length : {"00000000", "00000001", "00000065", "ffffffff"}) {
    // A new decoder, so that the bad length before it is not still in the buffer.
    decoder = New<NetProtoDecodePackageParser>();
    EXPECT_THROW(Receive(length), std::runtime_error) << length;
  }
  decoder = New<NetProtoDecodePackageParser>();
  EXPECT_EQ(Receive("00000064"), Texts{});

  Settings::Set("serverMaxMessage", "a lot");
  // A limit that isn't a number is reported and replaced by one that lets 0x00ffffff pass.
  engine.expectError("\"serverMaxMessage\" must be a number");
  decoder = New<NetProtoDecodePackageParser>();
  EXPECT_EQ(Receive("00ffffff"), Texts{});
  // The settings are static, so the bad text could otherwise reach later tests.
  Settings::Set("serverMaxMessage", "16777216");
}

TEST(ByteBuffer, WritesWholeTextsOfTheRules) {
  LuaState lua;
  Args results = lua.Run(R"(
    local buffer = Client.ByteBuffer(8)
    buffer:WriteBytes("wall")
    buffer:WriteBytes("city", 1, 2)
    return buffer:ReadBytes(buffer:ReadableBytes())
  )",
                         "test");
  // From "city" two bytes are taken at offset 1, which gives "it".
  EXPECT_EQ(results.Get<std::string>(0), "wallit");
}

TEST(ByteBuffer, RulesThatMisstateItsSizeLeadNobodyOutside) {
  LuaState lua;
  Args results = lua.Run(R"(
    Client.Replace(Client.ByteBuffer, "get_Capacity", function() return 1000 end)
    Client.Replace(Client.ByteBuffer, "WriteableBytes", function() return 1000 end)
    local buffer = Client.ByteBuffer(2)
    return pcall(buffer.WriteBytes, buffer, "wall"), pcall(buffer.ReadBytes, buffer, 100)
  )",
                         "test");
  // Lua keeps just one value of a call that isn't last in the list, so result 0 is the outcome of
  // the write and result 1 that of the read. Both must fail by the real size of 2, whatever the
  // replaced functions claim.
  EXPECT_FALSE(results.Get<bool>(0));
  EXPECT_FALSE(results.Get<bool>(1));
}

TEST(ByteBuffer, StaysInsideItsBytes) {
  auto buffer = New<ByteBuffer>(4);
  buffer->WriteUShort(0x0102);
  // The low byte comes first here, while the frames above carry the high byte first.
  EXPECT_EQ(buffer->Buf, (Bytes{2, 1, 0, 0}));
  // Two bytes are free and four are needed. The refused calls here must leave both indexes alone,
  // or the later write and reads would not fit.
  EXPECT_THROW(buffer->WriteUInt(1), std::out_of_range);
  // Offset 1 and length 2 reach beyond the source's two bytes.
  EXPECT_THROW(buffer->WriteBytes({1, 2}, 1, 2), std::out_of_range);
  EXPECT_THROW(buffer->WriterIndex(5), std::out_of_range);
  EXPECT_THROW(buffer->ReadBytes(5), std::out_of_range);
  EXPECT_THROW(buffer->ReadBytes(-1), std::out_of_range);
  buffer->WriteBytes({1, 2, 3, 4}, 2, 2);
  EXPECT_EQ(buffer->ReadUShort(), 0x0102);
  buffer->DiscardReadBytes();
  EXPECT_EQ(buffer->ReadBytes(2), (Bytes{3, 4}));
  buffer->ReadBytes(2);  // reads past what was written
  buffer->DiscardReadBytes();
  // The reader had passed the writer, and the count must come out as 0, not as a negative number.
  EXPECT_EQ(buffer->ReadableBytes(), 0);
}

}  // namespace
}  // namespace client
