#pragma once
#include <random>

#include "client/scene/actor_data.h"
#include "client/scene/lod/map_actor.h"
#include "tools/map_maker/plan.h"

namespace map_maker {

using client::ActorData;
using client::New;
using client::none;
using client::Ref;
using engine::Vec2;

// Chooses the place, the size and the turn of everything that grows: by chance, but the same for the same
// seed on every machine.
class Gardener {
 public:
  Gardener(unsigned seed, Ref<client::MapActor> kinds, std::vector<Vec2> roads)
      : dice_(seed), kinds_(std::move(kinds)), roads_(std::move(roads)) {}

  // On a square of ground from `low` to `high`. Nothing stands in a lake, or in what was there before.
  std::vector<ActorData> grow(const std::vector<Growth>& plants, float low, float high,
                              const std::vector<Lake>& lakes = {},
                              const std::vector<ActorData>& before = {});
  float between(float low, float high);
  Ref<client::MapActorInfo> kind(const std::string& name) const;

 private:
  void growGroup(const Growth& growth, const engine::Rect& square, const std::vector<Lake>& lakes,
                 std::vector<ActorData>& grown);
  Vec2 near(Vec2 center, float radius);
  int kindOf(const Growth& growth);
  bool isOffRoad(const Growth& growth, Vec2 place) const;
  ActorData plant(int kind, Vec2 place);

  std::mt19937 dice_;
  Ref<client::MapActor> kinds_;
  const std::vector<Vec2> roads_;  // points of the roads, which are the same on each block
};

bool isIn(const std::vector<Lake>& lakes, Vec2 place);

}  // namespace map_maker
