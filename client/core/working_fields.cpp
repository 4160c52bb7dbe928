// Private fields of the client's core that the rules know by name.

#include "client/core/actions/action_sequence_manager.h"
#include "client/core/lua/working_field.h"
#include "client/core/lua_manager.h"
#include "client/core/pools/node_object_manager.h"
#include "client/core/pools/pool_base.h"
#include "client/core/timers/duration_timer.h"
#include "client/core/timers/repeat_timer.h"
#include "client/core/timers/timer_system.h"

using namespace client;

// The class comes first, then the name that the rules use, then the C++ member. The middle name
// must keep its spelling even if the member is renamed.
LUA_FIELD(ActionSequenceManager, _processCountOneceFrame, processCountOneceFrame_);

// Here one name serves both sides, so renaming such a member also changes the name that the rules
// must use.
LUA_FIELDS(LuaManager, tickTimer, funStart, funEnd, funUpdate);
LUA_FIELD(LuaManager, FuncGetLuaInt, funcGetLuaInt_);
LUA_FIELD(LuaManager, FuncGetLuaBool, funcGetLuaBool_);
LUA_FIELD(LuaManager, FuncGetLuaFloat, funcGetLuaFloat_);
LUA_FIELD(LuaManager, FuncGetLuaString, funcGetLuaString_);
LUA_FIELD(LuaManager, FuncGetLuaVector2, funcGetLuaVector2_);
LUA_FIELD(LuaManager, FuncGetLuaVector3, funcGetLuaVector3_);
LUA_FIELD(LuaManager, FuncGetLuaVector2Int, funcGetLuaVector2Int_);
LUA_FIELD(LuaManager, FuncGetLuaRect, funcGetLuaRect_);

LUA_FIELD(NodeObjectManager, _unUsePool, unUsePool_);

LUA_FIELDS(PoolBase, unUseMaxBase, creatIndex);

LUA_FIELDS(Timer, delay, delayTimer, isOver, isPause);
LUA_FIELDS(RepeatTimer, repeat, repeatTimer);
LUA_FIELDS(DurationTimer, duration, durationTimer);

// LuaManager lists a tickTimer as well; each entry names its class, so the two stay apart.
LUA_FIELDS(TimerSystem, waitAddTimer, tickTimer, timerId);
