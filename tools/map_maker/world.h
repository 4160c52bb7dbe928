#pragma once
#include <map>
#include <set>

#include "client/world/map/data/map_global.h"
#include "engine/graphics/mesh.h"
#include "tools/map_maker/trees.h"

namespace map_maker {

// Lays the world out and writes the assets of its blocks and levels.
class World {
 public:
  World(const Plan& plan, const Ref<client::MapActor>& kinds, const std::vector<int>& bands,
        const engine::Mesh& roads, std::string resources);
  void write();

 private:
  using Tiles = std::vector<bool>;  // the tiles of one block
  struct Base {
    Landscape landscape;
    Ref<client::MapQuadTree> tree;
  };

  Landscape landscapeOf(size_t place) const;
  void writeBase(int key, const Landscape& landscape);
  void writeBlock(int number);
  void writeBlockedGround(int number, const Tiles& blocked);
  void writeShores();
  void writeHeldTiles(int block, const std::vector<ActorData>& scenery);
  void writeLevel(const Level& level);
  std::vector<Place> placesOf(int block);
  Tiles blockedTiles(const std::vector<ActorData>& scenery, const std::vector<Lake>& lakes) const;
  template <class T>
  void store(const std::string& name, const Ref<T>& asset);
  void store(const std::string& path, const std::string& text);

  const Plan& plan_;
  const Ref<client::MapActor> kinds_;
  const std::string resources_;
  Gardener gardener_;
  TreeMaker trees_;
  std::map<int, Base> bases_;  // by the number of the first block with that landscape
  Ref<client::MapGlobal> blocked_ = New<client::MapGlobal>();
  std::vector<std::pair<std::string, std::string>> files_;  // what is written once all is made
  std::vector<int> baseOf_;  // each block's base, as the index of blocks stores it
};

}  // namespace map_maker
