#include "client/shell/net/net_package_parser.h"

#include "client/shell/net/net_define.h"

namespace client {

NetPackageParser::NetPackageParser(int bufferSize) : _buffer(New<ByteBuffer>(bufferSize)) {
  LUA_CONSTRUCTOR(NetPackageParser, bufferSize);
}

void NetPackageParser::Resize() {
  LUA_METHOD(Resize);
  _buffer->Resize(static_cast<int>(_buffer->Capacity() * NetDefine::RESIZESCALE));
}

uint32_t NetPackageParser::ReverseValue(uint32_t value) {
  LUA_STATIC(NetPackageParser, ReverseValue, value);
  return __builtin_bswap32(value);
}

uint16_t NetPackageParser::ReverseValue(uint16_t value) {
  LUA_STATIC_N(2, NetPackageParser, ReverseValue, value);
  return __builtin_bswap16(value);
}

}  // namespace client
