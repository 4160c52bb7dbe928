#pragma once
#include "client/core/lua/value.h"  // included here, since LuaTable and Value hold each other
