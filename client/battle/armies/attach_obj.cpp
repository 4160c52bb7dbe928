#include "client/battle/armies/attach_obj.h"

namespace client {

LUA_EXPOSE(AttachObj);

}  // namespace client
