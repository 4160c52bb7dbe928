#pragma once
#include "client/scene/ractor.h"
#include "engine/graphics/renderer.h"

namespace client {

namespace Vorn::Res {
class AssetReference;
}

// Shows one block of a map. So far that is its ground: its own terrain, or an empty object where a baked
// page shows it.
class RMap : public RActor {
 public:
  RMap();
  void Start() override;
  void Disable() override;

  virtual void LoadRes();
  void CreateGo(const std::string& prefabName);
  virtual void OnMapLoaded();         // it has a ground
  virtual void OnMapTerrainLoaded();  // its own terrain came, or won't
  // At once when it already has.
  void RegisterTerrainLoadedHandler(const Delegate<void(int mapId)>& handler);
  void WorldTransformPositionChange(engine::Vec3 postion) override;

  bool IsIgnoreVTTerrain = false;  // it brings its own terrain also while pages are shown
  DelegateList<void(int)> OnMapTerrainLoadedListener;
  BOOST_DESCRIBE_CLASS(RMap, (RActor), (IsIgnoreVTTerrain, OnMapTerrainLoadedListener), (), ())

 protected:
  void SetTarget(const Ref<engine::Transform>& target);

  Weak<engine::Renderer> terrainRender_;
  int defaultLayer_ = 0;  // of the terrain

 private:
  Ref<Vorn::Res::AssetReference> mapAsset_;
  bool isTerrainLoaded_ = false;
};

}  // namespace client
