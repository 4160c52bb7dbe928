#include "client/core/lua/watch.h"

#include "client/core/lua/machine.h"

namespace client::lua {
namespace {

// Logs which line of the rules runs. Lua calls this between two of their steps, on their own
// thread.
void tellPlace(lua_State* L, lua_Debug*) {
  lua_sethook(L, nullptr, 0, 0);
  luaL_traceback(L, L, "The game has been waiting for the rules for seconds. They are here:", 0);
  tell(L, lua_tostring(L, -1));
  lua_pop(L, 1);
}

}  // namespace

Watch::Watch(Machine& machine) : thread_([this, &machine] { look(machine); }) {}

Watch::~Watch() {
  {
    std::lock_guard held(lock_);
    isOver_ = true;
  }
  end_.notify_all();
  thread_.join();
}

void Watch::look(Machine& machine) {
  std::unique_lock waiting(lock_);
  uint32_t before = 0, told = 0;
  while (!end_.wait_for(waiting, patience, [this] { return isOver_; })) {
    const uint32_t now = turns_.load(relaxed);
    const bool hangs = now == before && now % 2 == 1 && now != told;
    before = now;
    if (!hangs) continue;
    told = now;
    // The rules get a hook only now, as one would slow them down all the time. Lua allows setting
    // it from another thread.
    lua_sethook(machine.current, &tellPlace, LUA_MASKCOUNT, 1);
  }
}

}  // namespace client::lua
