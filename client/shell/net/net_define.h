#pragma once

namespace client {

// Sizes of the server connection, in bytes.
class NetDefine {
 public:
  static constexpr int ByteBufferSize =
      524288;  // the receive buffer at first; longer bodies draw a warning
  static constexpr int SendBufferSize = 131072;
  static constexpr int MaxSendSize = 32768;   // longer enciphered frames draw an error line
  static constexpr double RESIZESCALE = 1.5;  // by which the receive buffer grows
};

}  // namespace client
