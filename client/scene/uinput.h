#pragma once
#include "client/core/manager_base.h"

namespace client {

// What the player's fingers do: press, drag, pinch. Nobody reads the touches yet.
class UInput : public ManagerBase<UInput> {
 public:
  bool isDrag() const;

  bool _isDrag = false;        // the finger has moved far enough
  bool banDragScreen = false;  // nobody hears of drags
  BOOST_DESCRIBE_CLASS(UInput, (ManagerBase<UInput>), (banDragScreen), (), ())
};

}  // namespace client
