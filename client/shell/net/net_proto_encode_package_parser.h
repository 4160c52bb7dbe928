#pragma once
#include "client/shell/net/net_package_parser.h"
#include "client/shell/net/net_send_package.h"

namespace client {

// Writes messages to the server as frames: a 16-bit length, and behind it the flag word, the
// message number and the body. In enciphered frames a counter takes the place of the flag word.
class NetProtoEncodePackageParser : public NetPackageParser {
 public:
  NetProtoEncodePackageParser();

  // Each of these appends one frame. A body too long for the length field is refused,
  // with false and an error line.
  bool Encode(const Ref<NetSendPackage>& package);
  bool EncodeWithEncrypy(const Ref<NetSendPackage>& package, const Bytes& key, int64_t counter);

  // The bytes behind the length field of an enciphered frame, made without a buffer.
  // The second form is that of an explicit message.
  Bytes EncodeBody(uint16_t number, const Bytes& body, const Bytes& key, int64_t counter,
                   Out<int> length);
  Bytes EncodeBody(const Bytes& body, const Bytes& key, int64_t counter, Out<int> length);

  // Whether this message fits behind the others. The first always does, even if it will be refused.
  bool HasRoomFor(const Ref<NetSendPackage>& package) const;
  BOOST_DESCRIBE_CLASS(NetProtoEncodePackageParser, (NetPackageParser), (), (), ())

 private:
  // Writes a frame, and answers how many bytes follow the length field; 0 when the
  // message is refused.
  int WriteFrame(const Ref<NetSendPackage>& package, uint32_t firstWord);
};

}  // namespace client
