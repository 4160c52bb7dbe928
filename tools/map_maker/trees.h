#pragma once
#include "client/world/map/data/map_quad_tree.h"
#include "tools/map_maker/gardener.h"

namespace map_maker {

// Builds the trees in which views look up what stands on a block.
class TreeMaker {
 public:
  TreeMaker(Ref<client::MapActor> kinds, std::vector<int> bands)
      : kinds_(std::move(kinds)), bands_(std::move(bands)) {}

  // One tree for each band, with the bodies of the base tree, if there is one, ahead of the block's own.
  Ref<client::MapQuadTree> make(int number, float side, const std::vector<ActorData>& own,
                                const Ref<client::MapQuadTree>& base = none) const;
  // The empty places: user data and position.
  void addPlaces(const Ref<client::MapQuadTree>& block, const std::vector<Place>& places) const;

 private:
  enum class Part { None, OneInAWood, All };
  Part partOf(int kind, int band) const;  // how much of a kind of things shows in a band
  std::vector<int> seenFrom(int band, const std::vector<Ref<client::MapSTreeBody>>& bodies) const;

  Ref<client::MapActor> kinds_;
  std::vector<int> bands_;
};

}  // namespace map_maker
