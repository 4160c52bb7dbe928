#pragma once
#include "client/core/lua/value.h"  // LuaTable and Value hold each other
