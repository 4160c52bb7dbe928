#pragma once
#include "client/core/pools/pool_element.h"

namespace client {

// Elements of the user interface that follow one thing in the world. So far it only has its number.
class UpdateHUDScreenPosGroup : public IPoolElement {
 public:
  void Destroy() override;

  int64_t Index = 0;
  BOOST_DESCRIBE_CLASS(UpdateHUDScreenPosGroup, (IPoolElement), (Index), (), ())
};

}  // namespace client
