// Private fields that the rules know by name.

#include "client/core/actions/action_sequence_manager.h"
#include "client/core/lua/working_field.h"
#include "client/core/lua_manager.h"
#include "client/core/pools/node_object_manager.h"
#include "client/core/pools/pool_base.h"
#include "client/core/timers/duration_timer.h"
#include "client/core/timers/repeat_timer.h"
#include "client/core/timers/timer_system.h"

LUA_FIELD(client::ActionSequenceManager, _processCountOneceFrame, processCountOneceFrame_);

LUA_FIELD(client::LuaManager, _tickTimer, tickTimer_);
LUA_FIELD(client::LuaManager, _funStart, funStart_);
LUA_FIELD(client::LuaManager, _funEnd, funEnd_);
LUA_FIELD(client::LuaManager, _funUpdate, funUpdate_);
LUA_FIELD(client::LuaManager, FuncGetLuaInt, funcGetLuaInt_);
LUA_FIELD(client::LuaManager, FuncGetLuaBool, funcGetLuaBool_);
LUA_FIELD(client::LuaManager, FuncGetLuaFloat, funcGetLuaFloat_);
LUA_FIELD(client::LuaManager, FuncGetLuaString, funcGetLuaString_);
LUA_FIELD(client::LuaManager, FuncGetLuaVector2, funcGetLuaVector2_);
LUA_FIELD(client::LuaManager, FuncGetLuaVector3, funcGetLuaVector3_);
LUA_FIELD(client::LuaManager, FuncGetLuaVector2Int, funcGetLuaVector2Int_);
LUA_FIELD(client::LuaManager, FuncGetLuaRect, funcGetLuaRect_);

LUA_FIELD(client::NodeObjectManager, _unUsePool, unUsePool_);

LUA_FIELD(client::PoolBase, _unUseMaxBase, unUseMaxBase_);
LUA_FIELD(client::PoolBase, _creatIndex, creatIndex_);

LUA_FIELD(client::Timer, _delay, delay_);
LUA_FIELD(client::Timer, _delayTimer, delayTimer_);
LUA_FIELD(client::Timer, _isOver, isOver_);
LUA_FIELD(client::Timer, _isPause, isPause_);
LUA_FIELD(client::RepeatTimer, _repeat, repeat_);
LUA_FIELD(client::RepeatTimer, _repeatTimer, repeatTimer_);
LUA_FIELD(client::DurationTimer, _duration, duration_);
LUA_FIELD(client::DurationTimer, _durationTimer, durationTimer_);

LUA_FIELD(client::TimerSystem, _waitAddTimer, waitAddTimer_);
LUA_FIELD(client::TimerSystem, _tickTimer, tickTimer_);
LUA_FIELD(client::TimerSystem, _timerId, timerId_);
