#include "client/shell/sdk/nosdk.h"

namespace client {

void NOSDK::Init() {
  LUA_METHOD(Init);
  isInited = true;
}

}  // namespace client
