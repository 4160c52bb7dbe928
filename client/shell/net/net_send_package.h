#pragma once
#include "client/core/object.h"

namespace client {

// One message to the server.
class NetSendPackage : public Object {
 public:
  uint32_t Flag = 0;
  uint16_t Num = 0;
  Bytes BytesData;
  bool IsExplicit = false;  // whether the message goes without its number
  BOOST_DESCRIBE_CLASS(NetSendPackage, (Object), (Flag, Num, BytesData, IsExplicit), (), ())
};

}  // namespace client
