#include "client/shell/net/net_proto_encode_package_parser.h"

#include <sodium.h>

#include <stdexcept>

#include "client/core/logger.h"
#include "client/shell/net/net_define.h"

namespace client {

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
  if (key.size() != crypto_stream_chacha20_KEYBYTES)
    throw std::invalid_argument("The key has a wrong size");
  int length = WriteFrame(package, static_cast<uint32_t>(counter));
  if (length == 0) return false;
  uint8_t* sequence = _buffer->Buf.data() + _buffer->WriterIndex() - length;
  uint8_t nonce[crypto_stream_chacha20_NONCEBYTES];
  static_assert(sizeof nonce == sizeof counter);
  std::memcpy(nonce, &counter, sizeof nonce);  // least significant byte first
  crypto_stream_chacha20_xor(sequence, sequence, length, nonce, key.data());
  if (length > NetDefine::MaxSendSize) Logger::LogError("Send bytes size is larger then 32768");
  return true;
}

bool NetProtoEncodePackageParser::HasRoomFor(const Ref<NetSendPackage>& package) const {
  LUA_METHOD(HasRoomFor, package);
  constexpr int head = 8;
  size_t room = _buffer->WriteableBytes();
  return _buffer->ReadableBytes() == 0 || package->BytesData.size() + head <= room;
}

int NetProtoEncodePackageParser::WriteFrame(const Ref<NetSendPackage>& package,
                                            uint32_t firstWord) {
  LUA_METHOD(WriteFrame, package, firstWord);
  const Bytes& body = package->BytesData;
  size_t length = body.size() + (package->IsExplicit ? 4 : 6);
  if (length > std::numeric_limits<uint16_t>::max()) {
    Logger::LogError("The message {0} is too long to be sent: {1} bytes",
                     {package->Num, body.size()});
    return 0;
  }
  _buffer->WriteUShort(ReverseValue(static_cast<uint16_t>(length)));
  _buffer->WriteUInt(ReverseValue(firstWord));
  if (!package->IsExplicit) _buffer->WriteUShort(ReverseValue(package->Num));
  _buffer->WriteBytes(body);
  return static_cast<int>(length);
}

}  // namespace client
