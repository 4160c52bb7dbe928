/*
 * Wraps one byte buffer whose reader and writer index are shared by the parsers built on it and
 * whoever takes it through GetBuffer. Nothing here locks, so a parser must be used by one thread
 * at a time.
 */
#include "client/shell/net/net_package_parser.h"

#include "client/shell/net/net_define.h"

namespace client {

NetPackageParser::NetPackageParser(int bufferSize) : buffer_(New<ByteBuffer>(bufferSize)) {
  LUA_CONSTRUCTOR(NetPackageParser, bufferSize);
}

Ref<ByteBuffer> NetPackageParser::GetBuffer() const {
  LUA_METHOD(GetBuffer);
  return buffer_;
}

int NetPackageParser::GetBufferCapacity() const {
  LUA_METHOD(GetBufferCapacity);
  return buffer_->Capacity();
}

int NetPackageParser::GetBufferWriterIndex() const {
  LUA_METHOD(GetBufferWriterIndex);
  return buffer_->WriterIndex();
}

int NetPackageParser::GetBufferWriteableBytes() const {
  LUA_METHOD(GetBufferWriteableBytes);
  return buffer_->WriteableBytes();
}

int NetPackageParser::GetBufferReadableBytes() const {
  LUA_METHOD(GetBufferReadableBytes);
  return buffer_->ReadableBytes();
}

void NetPackageParser::ClearBuffer() {
  LUA_METHOD(ClearBuffer);
  buffer_->Clear();
}

void NetPackageParser::SetDataSize(int count) {
  LUA_METHOD(SetDataSize, count);
  // The index is absolute, so the count is added to it: 50 bytes behind index 100 give 150.
  buffer_->WriterIndex(static_cast<int>(int64_t{count} + buffer_->WriterIndex()));
}

void NetPackageParser::Resize() {
  LUA_METHOD(Resize);
  // A fraction is cut off. The receive buffer goes from 524288 to 786432 bytes.
  Resize(static_cast<int>(buffer_->Capacity() * NetDefine::RESIZESCALE));
}

void NetPackageParser::Resize(int size) {
  LUA_METHOD_N(2, Resize, size);
  buffer_->Resize(size);
}

void NetPackageParser::Dispose() {
  LUA_METHOD(Dispose);
  buffer_->Clear();
}

// The swap is its own inverse, so reading and writing use the same call: 1 becomes 0x01000000 and
// back.
uint32_t NetPackageParser::ReverseValue(uint32_t value) {
  LUA_STATIC(NetPackageParser, ReverseValue, value);
  return __builtin_bswap32(value);
}

uint16_t NetPackageParser::ReverseValue(uint16_t value) {
  LUA_STATIC_N(2, NetPackageParser, ReverseValue, value);
  return __builtin_bswap16(value);
}

}  // namespace client
