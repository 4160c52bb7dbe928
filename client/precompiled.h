// Precompiled for every source file of the client. Sources still include what they use.
#pragma once
#include "client/assets/held_asset.h"
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/precompiled.h"
