/*
 * Writes messages as frames into the send buffer: a 16-bit length, a 32-bit word, the message
 * number unless the package is explicit, and the body. Encode puts the package's flag into the
 * word; EncodeWithEncrypy puts the counter there and enciphers all but the length with ChaCha20.
 * EncodeBody builds the same enciphered bytes apart from the buffer and without a length.
 */
#include "client/shell/net/net_proto_encode_package_parser.h"

#include <sodium.h>

#include <stdexcept>

#include "client/core/logger.h"
#include "client/shell/net/net_define.h"

namespace client {
namespace {

const uint8_t* CheckedKey(const Bytes& key) {
  if (key.size() == crypto_stream_chacha20_KEYBYTES) return key.data();
  throw std::invalid_argument("The key has a wrong size");
}

// Works in place, and the same call deciphers. The keystream depends on key and counter alone, so
// a counter must not be used twice with one key.
void Encipher(uint8_t* sequence, size_t length, const uint8_t* key, int64_t counter) {
  uint8_t nonce[crypto_stream_chacha20_NONCEBYTES];
  static_assert(sizeof nonce == sizeof counter);
  std::memcpy(nonce, &counter, sizeof nonce);  // the counter's least significant byte comes first
  crypto_stream_chacha20_xor(sequence, sequence, length, nonce, key);
}

}  // namespace

LUA_EXPOSE(NetSendPackage);

NetProtoEncodePackageParser::NetProtoEncodePackageParser()
    : NetPackageParser(NetDefine::SendBufferSize) {
  LUA_CONSTRUCTOR(NetProtoEncodePackageParser);
}

bool NetProtoEncodePackageParser::Encode(const Ref<NetSendPackage>& package) {
  LUA_METHOD(Encode, package);
  return WriteFrame(package, package->Flag) > 0;
}

bool NetProtoEncodePackageParser::EncodeWithEncrypy(const Ref<NetSendPackage>& package,
                                                    const Bytes& key, int64_t counter) {
  LUA_METHOD(EncodeWithEncrypy, package, key, counter);
  // Checked before anything is written, since a throw after WriteFrame would leave a plain frame
  // in the buffer.
  const uint8_t* bareKey = CheckedKey(key);
  int length = WriteFrame(package, static_cast<uint32_t>(counter));
  if (length == 0) return false;
  // The frame ends at the writer index, so going back by its length finds the 32-bit word. The two
  // length bytes before it stay plain.
  Encipher(buffer_->Buf.data() + buffer_->WriterIndex() - length, length, bareKey, counter);
  if (length > NetDefine::MaxSendSize) Logger::LogError("Send bytes size is larger then 32768");
  return true;
}

Bytes NetProtoEncodePackageParser::EncodeBody(uint16_t number, const Bytes& body, const Bytes& key,
                                              int64_t counter, Out<int> length) {
  LUA_METHOD(EncodeBody, number, body, key, counter, length);
  // The number goes in front with its high byte first, as WriteFrame puts it.
  Bytes numbered{static_cast<uint8_t>(number >> 8), static_cast<uint8_t>(number)};
  numbered.insert(numbered.end(), body.begin(), body.end());
  return EncodeBody(numbered, key, counter, length);
}

Bytes NetProtoEncodePackageParser::EncodeBody(const Bytes& body, const Bytes& key, int64_t counter,
                                              Out<int> length) {
  LUA_METHOD_N(2, EncodeBody, body, key, counter, length);
  Bytes sequence;
  // The low 32 bits of the counter, high byte first: 258 gives 0, 0, 1, 2. In the nonce the same
  // counter starts with 2, 1.
  for (int shift : {24, 16, 8, 0}) sequence.push_back(static_cast<uint8_t>(counter >> shift));
  sequence.insert(sequence.end(), body.begin(), body.end());
  Encipher(sequence.data(), sequence.size(), CheckedKey(key), counter);
  length = static_cast<int>(sequence.size());
  return sequence;
}

bool NetProtoEncodePackageParser::HasRoomFor(const Ref<NetSendPackage>& package) const {
  LUA_METHOD(HasRoomFor, package);
  // Length 2, word 4 and number 2. An explicit message needs 2 fewer.
  constexpr int head = 8;
  size_t room = buffer_->WriteableBytes();
  // An empty buffer takes any message, or one larger than the buffer would be refused forever.
  return buffer_->ReadableBytes() == 0 || package->BytesData.size() + head <= room;
}

int NetProtoEncodePackageParser::WriteFrame(const Ref<NetSendPackage>& package,
                                            uint32_t firstWord) {
  LUA_METHOD(WriteFrame, package, firstWord);
  const Bytes& body = package->BytesData;
  // The length leaves out its own two bytes: a body of 10 gives 16, and 18 bytes are written. The
  // longest numbered body is thus 65529 bytes, the longest explicit one 65531.
  size_t length = body.size() + (package->IsExplicit ? 4 : 6);
  if (length > std::numeric_limits<uint16_t>::max()) {
    Logger::LogError("The message {0} is too long to be sent: {1} bytes",
                     {package->Num, body.size()});
    // Nothing has been written yet. A real frame has at least length 4, so 0 can stand for
    // refusal.
    return 0;
  }
  buffer_->WriteUShort(ReverseValue(static_cast<uint16_t>(length)));
  buffer_->WriteUInt(ReverseValue(firstWord));
  if (!package->IsExplicit) buffer_->WriteUShort(ReverseValue(package->Num));
  buffer_->WriteBytes(body);
  return static_cast<int>(length);
}

}  // namespace client
