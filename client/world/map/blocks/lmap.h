#pragma once
#include "client/scene/lactor.h"

namespace client {

// Where a block of the map lies. Its id is the block's, its place the block's centre.
class LMap : public LActor {
 public:
  LMap();
  BOOST_DESCRIBE_CLASS(LMap, (LActor), (), (), ())
};

}  // namespace client
