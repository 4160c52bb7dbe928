/*
 * Turns received bytes into messages. The buffer keeps an unfinished message between calls, so
 * Decode can be called after each receive, wherever the stream was split. The length limit comes
 * from a setting, read once at construction.
 */
#include "client/shell/net/net_proto_decode_package_parser.h"

#include "client/core/logger.h"
#include "client/core/settings.h"
#include "client/core/text/ustring_convert.h"
#include "client/core/threads/loom.h"
#include "client/shell/net/net_define.h"

namespace client {
namespace {

constexpr int numberSize = 2;

// Decode runs on the network thread, so the warning is queued with copies of its two numbers.
void WarnOfSize(uint16_t number, int size) {
  Loom::QueueOnMainThread([number, size] {
    Logger::LogWarning(" NetChannel Warning:The package {0} is larger than {1}, size:{2}",
                       {number, NetDefine::ByteBufferSize, size});
  });
}

int MostBytes() {
  constexpr int usual = 16 << 20;
  int wanted = 0;
  try {
    wanted = UStringConvert::StringToValue<int>(
        Settings::Text("serverMaxMessage", std::to_string(usual)));
  } catch (const std::invalid_argument&) {
    // A setting that is no number is told below, without its value.
  }
  // Text that is no number leaves 0 here and so ends in the default of 16777216 bytes. A limit
  // below 2 would refuse even a message with an empty body.
  if (wanted >= numberSize) return wanted;
  Logger::LogError("The setting \"serverMaxMessage\" must be a number of bytes; {0} count",
                   {usual});
  return usual;
}

}  // namespace

LUA_EXPOSE(NetDefine);
LUA_EXPOSE(NetReceivePackage);

NetProtoDecodePackageParser::NetProtoDecodePackageParser()
    : NetPackageParser(NetDefine::ByteBufferSize), maxLength_(MostBytes()) {
  LUA_CONSTRUCTOR(NetProtoDecodePackageParser);
}

void NetProtoDecodePackageParser::Decode(std::vector<Ref<NetReceivePackage>>& packages) {
  LUA_METHOD(Decode, packages);
  while (buffer_->ReadableBytes() >= PackageHeadSize) {
    buffer_->MarkReaderIndex();
    uint32_t length = ReverseValue(buffer_->ReadUInt());
    // Checked before the casts below: a length under 2 would make the body size negative. After a
    // throw the reader stands behind the length field, so decoding can't resume.
    if (length < numberSize || length > maxLength_) {
      throw std::runtime_error("The server sent a message of " + std::to_string(length) + " bytes");
    }
    if (buffer_->ReadableBytes() < static_cast<int>(length)) {
      // Goes back to the length field, so that the next call reads it again. With length 12 and
      // only 6 bytes behind it, the message waits.
      buffer_->ResetReaderIndex();
      break;
    }
    auto package = New<NetReceivePackage>();
    package->Num = ReverseValue(buffer_->ReadUShort());
    // The length counts the number too: 12 means a body of 10 bytes, 2 an empty one.
    int size = static_cast<int>(length) - numberSize;
    if (size > NetDefine::ByteBufferSize) WarnOfSize(package->Num, size);
    package->BytesData = buffer_->ReadBytes(size);
    packages.push_back(std::move(package));
  }
  buffer_->DiscardReadBytes();
}

}  // namespace client
