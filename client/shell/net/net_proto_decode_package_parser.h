#pragma once
#include "client/shell/net/net_package_parser.h"
#include "client/shell/net/net_receive_package.h"

namespace client {

// Cuts the server's stream into messages: a 32-bit length, the message number and the body.
class NetProtoDecodePackageParser : public NetPackageParser {
 public:
  NetProtoDecodePackageParser();

  // Appends every whole message, and keeps the rest for the next call. A length that
  // can't be true throws; the messages before it are in the list.
  void Decode(std::vector<Ref<NetReceivePackage>>& packages);

  static constexpr int PackageHeadSize = 4;  // size of the length field
  BOOST_DESCRIBE_CLASS(NetProtoDecodePackageParser, (NetPackageParser), (PackageHeadSize), (), ())

 private:
  // The greatest length that counts as true: the bytes after the length field.
  const uint32_t maxLength_;
};

}  // namespace client
