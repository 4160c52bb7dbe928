#pragma once
#include "client/shell/net/byte_buffer.h"

namespace client {

// What both directions of the server connection share: the buffer between frames and
// socket. Integers on the wire are big-endian.
class NetPackageParser : public Object {
 public:
  explicit NetPackageParser(int bufferSize);

  Ref<ByteBuffer> GetBuffer() const;
  int GetBufferCapacity() const;
  int GetBufferWriterIndex() const;
  int GetBufferWriteableBytes() const;
  int GetBufferReadableBytes() const;
  void ClearBuffer();
  void SetDataSize(int count);  // tells that `count` bytes were put behind the writer index
  void Resize();                // lets the buffer grow by RESIZESCALE
  void Resize(int size);
  void Dispose();

  static uint32_t ReverseValue(uint32_t value);
  static uint16_t ReverseValue(uint16_t value);
  BOOST_DESCRIBE_CLASS(NetPackageParser, (Object), (), (), ())

 protected:
  const Ref<ByteBuffer> buffer_;
};

}  // namespace client
