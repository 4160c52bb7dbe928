#pragma once
#include <vector>

#include "client/presentation/effects/telm_gfx_player.h"
#include "engine/graphics/renderer.h"

namespace client {

// Stands on the template of each building's model and names what the client changes in it.
class BuildManifest : public engine::Component {
 public:
  void InitGfxPlayer();
  void PlayGfxPlayer(int Quality);
  void StopGfxPlayer();

  engine::Vec3 PrefabSize = engine::Vec3::one;
  std::vector<Weak<engine::Renderer>> _buldingsRenderes;
  std::vector<int> _dynamicRenderIndex;  // indices of the renderers whose shadows are never kept
  std::vector<Weak<TelmToolkit::TelmGFXPlayer>> _GfxPlayers;
  BOOST_DESCRIBE_CLASS(BuildManifest, (engine::Component),
                       (PrefabSize, _buldingsRenderes, _dynamicRenderIndex, _GfxPlayers), (), ())
};

}  // namespace client
