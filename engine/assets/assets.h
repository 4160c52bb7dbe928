// Everything that loads: kinds of assets, bundles and the resources that ship with the application.
#pragma once
#include "engine/assets/asset.h"
#include "engine/assets/builtin.h"
#include "engine/assets/bundle.h"
#include "engine/assets/template.h"

namespace engine {

// Frees loaded assets that nobody holds.
inline void unloadUnused() { Bundle::unloadUnused(); }

// Who can offer a missing sprite atlas listens here. In this engine atlases come with what uses
// them, so nobody is ever asked.
using AtlasAnswer = Callback<void(const Ref<Asset>& atlas)>;
CallbackList<void(const std::string& tag, const AtlasAnswer& answer)>& atlasWanted();

}  // namespace engine
