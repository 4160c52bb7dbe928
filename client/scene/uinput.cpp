#include "client/scene/uinput.h"

#include "client/core/manager_bodies.h"

namespace client {

bool UInput::isDrag() const {
  LUA_GET(isDrag);
  return _isDrag && !banDragScreen;
}

}  // namespace client

template class client::ManagerBase<client::UInput>;
