#pragma once
#include "client/world/map/blocks/rmap.h"

namespace client {

// Shows one block of the world map.
class RBigWorldMap : public RMap {
 public:
  RBigWorldMap();
  void Start() override;
  void Disable() override;

  void LoadRes() override;
  void OnMapLoaded() override;
  void OnMapVtTerrrainChange();  // without pages it needs its own terrain
  // Whether its own terrain is drawn.
  void SetRenderActive(bool isActive);
  BOOST_DESCRIBE_CLASS(RBigWorldMap, (RMap), (), (), ())

 private:
  bool isTerrainRenderActive_ = true;
};

}  // namespace client
