#pragma once
#include "client/core/object.h"

namespace client {

// Bytes that are written at one end and read from the other. Integers are little-endian. The buffer
// grows only when it is told to: a write that doesn't fit throws, and so does a read past the end.
class ByteBuffer : public Object {
 public:
  explicit ByteBuffer(int capacity);
  explicit ByteBuffer(const Bytes& buf);  // makes a buffer to read from

  int ReadableBytes() const;
  int WriteableBytes() const;
  int Capacity() const;
  int ReaderIndex() const;
  int WriterIndex() const;
  void WriterIndex(int index);  // for those who write into the buffer themselves

  void MarkReaderIndex();
  void ResetReaderIndex();
  // These methods read as far as ReadableBytes tells.
  uint32_t ReadUInt();
  uint16_t ReadUShort();
  Bytes ReadBytes(int count);

  void WriteUInt(uint32_t value);
  void WriteUShort(uint16_t value);
  void WriteBytes(const Bytes& bytes);
  // Writes `count` bytes from `start` on; both -1 for all.
  void WriteBytes(const Bytes& bytes, int start, int count);

  void Clear();
  // Moves unread bytes to the front.
  void DiscardReadBytes();
  void Resize(int size);

  Bytes Buf;
  BOOST_DESCRIBE_CLASS(ByteBuffer, (Object), (Buf), (), ())

 private:
  // Where the next bytes are read or written. The index moves on behind them.
  const uint8_t* Read(int count);
  uint8_t* Write(int count);

  int readerIndex_ = 0;
  int writerIndex_ = 0;
  int markedReaderIndex_ = 0;
};

}  // namespace client
