#pragma once
#include <deque>
#include <map>

#include "client/scene/view_port.h"
#include "client/world/fog/fog_anim_container.h"
#include "client/world/fog/fog_config.h"
#include "client/world/fog/fog_sel_container.h"

namespace client {

// What plays where fog is lifted or laid, and the marks for what the player has chosen, and for
// what is being explored.
struct FogEffects {
  void Start(const FogConfig& config, const Delegate<void()>& onCovered);
  void Stop();
  void Tick(float deltaTime);
  void TickCovers(float deltaTime);
  void HideAll();
  void CloseAllUnused();

  // Plays the lifting on those tiles of a fog point that are in view, a few in each frame.
  void Uncover(const std::vector<engine::Vec2i>& tiles, const ViewPort& view);
  // Plays the laying on the tiles that are in view. False when none is.
  bool Cover(engine::Vec2i point, const std::vector<engine::Vec2i>& tiles, const ViewPort& view);
  // Forgets a point that was lifted while it was being covered.
  void ForgetCover(engine::Vec2i point);
  // The fog points whose covering has ended.
  std::vector<engine::Vec2i> TakeCovered();

  Ref<FogSelContainer> NewMark() const;
  Ref<FogSelContainer> selected;
  std::map<int64_t, Ref<FogSelContainer>> explored;

 private:
  Ref<FogAnimContainer> NewAnimation(const char* name, const std::string& path, float delay) const;

  // A point of the client's grid that is being covered, and the tile whose animation ends last.
  struct Covering {
    engine::Vec2i point, tile;
  };

  FogConfig config_;
  Ref<FogAnimContainer> uncovers_, covers_;
  std::vector<Covering> coverings_;
  std::deque<engine::Vec2i> uncovered_;  // lifted tiles that wait for their turn
};

}  // namespace client
