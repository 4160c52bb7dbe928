#include "client/shell/net/net_proto_decode_package_parser.h"

#include "client/core/logger.h"
#include "client/core/settings.h"
#include "client/core/text/ustring_convert.h"
#include "client/core/threads/loom.h"
#include "client/shell/net/net_define.h"

namespace client {
namespace {

constexpr int numberSize = 2;

void WarnOfSize(uint16_t number, int size) {
  Loom::QueueOnMainThread([number, size] {
    Logger::LogWarning(" NetChannel Warning:The package {0} is larger than {1}, size:{2}",
                       {number, NetDefine::ByteBufferSize, size});
  });
}

}  // namespace

LUA_EXPOSE(NetDefine);
LUA_EXPOSE(NetReceivePackage);

NetProtoDecodePackageParser::NetProtoDecodePackageParser()
    : NetPackageParser(NetDefine::ByteBufferSize),
      _maxLength(
          UStringConvert::StringToValue<int>(Settings::Text("serverMaxMessage", "16777216"))) {
  LUA_CONSTRUCTOR(NetProtoDecodePackageParser);
}

void NetProtoDecodePackageParser::Decode(std::vector<Ref<NetReceivePackage>>& packages) {
  LUA_METHOD(Decode, packages);
  while (_buffer->ReadableBytes() >= PackageHeadSize) {
    _buffer->MarkReaderIndex();
    uint32_t length = ReverseValue(_buffer->ReadUInt());
    if (length < numberSize || length > _maxLength) {
      throw std::runtime_error("The server sent a message of " + std::to_string(length) + " bytes");
    }
    if (_buffer->ReadableBytes() < static_cast<int>(length)) {
      _buffer->ResetReaderIndex();
      break;
    }
    auto package = New<NetReceivePackage>();
    package->Num = ReverseValue(_buffer->ReadUShort());
    int size = static_cast<int>(length) - numberSize;
    if (size > NetDefine::ByteBufferSize) WarnOfSize(package->Num, size);
    package->BytesData = _buffer->ReadBytes(size);
    packages.push_back(std::move(package));
  }
  _buffer->DiscardReadBytes();
}

}  // namespace client
