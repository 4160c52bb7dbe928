// Everything that loads: kinds of assets, bundles and the resources that ship with the application.
#pragma once
#include "engine/asset.h"
#include "engine/builtin.h"
#include "engine/bundle.h"
#include "engine/template.h"

namespace engine {

// Clears away loaded assets that nobody holds.
inline void unloadUnused() { Bundle::unloadUnused(); }

}  // namespace engine
