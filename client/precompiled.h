// Precompiled for every source file of the client. Sources still include what they use.
#pragma once
#include "client/core/object.h"
#include "engine/precompiled.h"
