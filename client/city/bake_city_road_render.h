#pragma once
#include <vector>

#include "client/core/singleton.h"
#include "client/world/map/pages/pause_bake_key.h"

namespace client {

// Draws the ground of the player's city, with its roads, into a texture that is cheap to show. Nothing
// draws it yet.
class BakeCityRoadRender : public Singleton<BakeCityRoadRender> {
 public:
  // By the quality level: whether, whether with the buildings' shadows, and the texture's size.
  static void ChangeConfig(bool enable, bool bakeShadow, int mapSize);
  void RefreshAll();
  // No bake while there are any.
  void AddPauseBakeKey(PauseBakeKey key);
  void RemovePauseBakeKey(PauseBakeKey key);

  static inline bool Enable = true;
  static inline bool isBakeShadow = false;
  static inline int size = 1024;
  BOOST_DESCRIBE_CLASS(BakeCityRoadRender, (Singleton<BakeCityRoadRender>),
                       (Enable, isBakeShadow, size), (), ())

 private:
  std::vector<PauseBakeKey> pauseKeys_;
};

}  // namespace client
