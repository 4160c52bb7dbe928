#pragma once
#include "client/core/object.h"

namespace client {

// Sizes of the server connection, in bytes.
class NetDefine {
 public:
  // The first size of the receive buffer. Longer bodies draw a warning.
  static constexpr int ByteBufferSize = 524288;
  static constexpr int SendBufferSize = 131072;
  static constexpr int MaxSendSize = 32768;   // longer enciphered frames draw an error line
  static constexpr double RESIZESCALE = 1.5;  // the factor by which the receive buffer grows
  BOOST_DESCRIBE_CLASS(NetDefine, (), (ByteBufferSize, SendBufferSize, MaxSendSize, RESIZESCALE),
                       (), ())
};

}  // namespace client
