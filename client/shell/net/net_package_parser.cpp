#include "client/shell/net/net_package_parser.h"

#include "client/shell/net/net_define.h"

namespace client {

NetPackageParser::NetPackageParser(int bufferSize) : _buffer(New<ByteBuffer>(bufferSize)) {
  LUA_CONSTRUCTOR(NetPackageParser, bufferSize);
}

Ref<ByteBuffer> NetPackageParser::GetBuffer() const {
  LUA_METHOD(GetBuffer);
  return _buffer;
}

int NetPackageParser::GetBufferCapacity() const {
  LUA_METHOD(GetBufferCapacity);
  return _buffer->Capacity();
}

int NetPackageParser::GetBufferWriterIndex() const {
  LUA_METHOD(GetBufferWriterIndex);
  return _buffer->WriterIndex();
}

int NetPackageParser::GetBufferWriteableBytes() const {
  LUA_METHOD(GetBufferWriteableBytes);
  return _buffer->WriteableBytes();
}

int NetPackageParser::GetBufferReadableBytes() const {
  LUA_METHOD(GetBufferReadableBytes);
  return _buffer->ReadableBytes();
}

void NetPackageParser::ClearBuffer() {
  LUA_METHOD(ClearBuffer);
  _buffer->Clear();
}

void NetPackageParser::SetDataSize(int count) {
  LUA_METHOD(SetDataSize, count);
  _buffer->WriterIndex(static_cast<int>(int64_t{count} + _buffer->WriterIndex()));
}

void NetPackageParser::Resize() {
  LUA_METHOD(Resize);
  Resize(static_cast<int>(_buffer->Capacity() * NetDefine::RESIZESCALE));
}

void NetPackageParser::Resize(int size) {
  LUA_METHOD_N(2, Resize, size);
  _buffer->Resize(size);
}

void NetPackageParser::Dispose() {
  LUA_METHOD(Dispose);
  _buffer->Clear();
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
