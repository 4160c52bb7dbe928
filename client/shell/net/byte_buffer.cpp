/*
 * Keeps two positions in one array: the bytes from readerIndex_ up to writerIndex_ are written but
 * unread, and those from writerIndex_ on are free. The typed methods get their place from Read or
 * Write, which check the bounds and move the index on. DiscardReadBytes and Clear win back used
 * room, and Resize adds more.
 */
#include "client/shell/net/byte_buffer.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <stdexcept>

namespace client {

// Integers are copied in the machine's own byte order, which is the promised one only on a
// little-endian machine.
static_assert(std::endian::native == std::endian::little);

ByteBuffer::ByteBuffer(int capacity) : Buf(capacity) { LUA_CONSTRUCTOR(ByteBuffer, capacity); }

// The whole copy counts as written, so it can be read at once but leaves no room for writing.
ByteBuffer::ByteBuffer(const Bytes& buf) : Buf(buf), writerIndex_(static_cast<int>(buf.size())) {
  LUA_CONSTRUCTOR_N(2, ByteBuffer, buf);
}

int ByteBuffer::ReadableBytes() const {
  LUA_METHOD(ReadableBytes);
  return writerIndex_ - readerIndex_;
}

int ByteBuffer::WriteableBytes() const {
  LUA_METHOD(WriteableBytes);
  return Capacity() - writerIndex_;
}

int ByteBuffer::Capacity() const { LUA_GET(Capacity, static_cast<int>(Buf.size())); }
int ByteBuffer::ReaderIndex() const { LUA_GET(ReaderIndex, readerIndex_); }
int ByteBuffer::WriterIndex() const { LUA_GET(WriterIndex, writerIndex_); }

void ByteBuffer::WriterIndex(int index) {
  LUA_SET(WriterIndex, index);
  // Moving the index forward declares bytes as written that the caller has put into Buf directly.
  if (index < readerIndex_ || index > Capacity()) {
    throw std::out_of_range("ByteBuffer: nobody can write there");
  }
  writerIndex_ = index;
}

void ByteBuffer::MarkReaderIndex() {
  LUA_METHOD(MarkReaderIndex);
  markedReaderIndex_ = readerIndex_;
}

void ByteBuffer::ResetReaderIndex() {
  LUA_METHOD(ResetReaderIndex);
  // Clear and DiscardReadBytes don't adjust the mark, so it's good only as long as neither comes
  // between marking and resetting.
  readerIndex_ = markedReaderIndex_;
}

uint32_t ByteBuffer::ReadUInt() {
  LUA_METHOD(ReadUInt);
  uint32_t value;
  // Copying works at any address, while a cast pointer would need an aligned one.
  std::memcpy(&value, Read(sizeof value), sizeof value);
  return value;
}

uint16_t ByteBuffer::ReadUShort() {
  LUA_METHOD(ReadUShort);
  uint16_t value;
  std::memcpy(&value, Read(sizeof value), sizeof value);
  return value;
}

Bytes ByteBuffer::ReadBytes(int count) {
  LUA_METHOD(ReadBytes, count);
  const uint8_t* from = Read(count);
  return Bytes(from, from + count);
}

void ByteBuffer::WriteUInt(uint32_t value) {
  LUA_METHOD(WriteUInt, value);
  std::memcpy(Write(sizeof value), &value, sizeof value);
}

void ByteBuffer::WriteUShort(uint16_t value) {
  LUA_METHOD(WriteUShort, value);
  std::memcpy(Write(sizeof value), &value, sizeof value);
}

void ByteBuffer::WriteBytes(const Bytes& bytes) {
  LUA_METHOD(WriteBytes, bytes);
  WriteBytes(bytes, -1, -1);
}

void ByteBuffer::WriteBytes(const Bytes& bytes, int start, int count) {
  LUA_METHOD_N(2, WriteBytes, bytes, start, count);
  int size = static_cast<int>(bytes.size());
  if (start == -1 && count == -1) start = 0, count = size;
  // The subtraction avoids a sum that could overflow. Of 10 bytes, start 8 with count 3 is refused
  // because 8 > 7.
  if (start < 0 || count < 0 || start > size - count) {
    throw std::out_of_range("ByteBuffer: there are no such bytes to write");
  }
  std::copy_n(bytes.begin() + start, count, Write(count));
}

void ByteBuffer::Clear() {
  LUA_METHOD(Clear);
  readerIndex_ = writerIndex_ = 0;
}

void ByteBuffer::DiscardReadBytes() {
  LUA_METHOD(DiscardReadBytes);
  if (readerIndex_ == 0) return;
  if (writerIndex_ > std::ssize(Buf))
    throw std::out_of_range("ByteBuffer: Buf has become too short");
  int left = std::max(0, writerIndex_ - readerIndex_);  // reads may go past what was written
  // The two ranges may overlap, which memmove allows: with the reader at 2 and the writer at 10,
  // bytes 2 to 9 move to 0 to 7.
  std::memmove(Buf.data(), Buf.data() + readerIndex_, left);
  writerIndex_ = left;
  readerIndex_ = 0;
}

void ByteBuffer::Resize(int size) {
  LUA_METHOD(Resize, size);
  if (size < Capacity()) throw std::out_of_range("ByteBuffer: it can't shrink");
  Buf.resize(size);
}

// The place of the next bytes. Whatever the rules make of Capacity and its like, nobody
// reads or writes outside the buffer.
const uint8_t* ByteBuffer::Read(int count) {
  // The limit is the end of Buf and not writerIndex_, so callers ask ReadableBytes first.
  if (count < 0 || count > std::ssize(Buf) - readerIndex_) {
    throw std::out_of_range("ByteBuffer: read past the end");
  }
  const uint8_t* from = Buf.data() + readerIndex_;
  readerIndex_ += count;
  return from;
}

uint8_t* ByteBuffer::Write(int count) {
  // The count must not be negative; WriteBytes makes sure of that before it calls.
  if (count > std::ssize(Buf) - writerIndex_)
    throw std::out_of_range("ByteBuffer: write past the end");
  uint8_t* to = Buf.data() + writerIndex_;
  writerIndex_ += count;
  return to;
}

}  // namespace client
