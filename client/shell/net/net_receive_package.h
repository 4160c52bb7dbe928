#pragma once
#include "client/core/object.h"

namespace client {

// One message from the server.
class NetReceivePackage : public Object {
 public:
  uint16_t Num = 0;
  Bytes BytesData;
  BOOST_DESCRIBE_CLASS(NetReceivePackage, (Object), (Num, BytesData), (), ())
};

}  // namespace client
