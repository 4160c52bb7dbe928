#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/world/map/data/map_quad_tree.h"
#include "engine/base/record.h"
#include "engine/math/math.h"

namespace map_maker {

// GlobalConfig.lua tells the client the same.
constexpr int blocksInARow = 10, tilesInABlock = 120, tilesInARow = blocksInARow * tilesInABlock;
constexpr float tile = 4, side = tile * tilesInABlock;
constexpr int mostThings = client::MapQuadTree::FirstEmptyBody;  // a block holds no more

// The input: what grows where. Places are in units, in the coordinates of the block or level.
struct Growth {
  std::string kind;                // name of the plant in MapActor
  std::vector<std::string> oneOf;  // or several names, of which chance takes one for each plant
  int groups = 1, each = 1;
  float every = 0;                     // if set, there is one group in each square of so many units
  float spread = 0;                    // radius of a group
  float apart = 1;                     // distance from everything else
  float offRoad = 1.2f;                // distance from the middle of roads
  std::optional<engine::Vec2> around;  // where the only group lies; without it chance chooses
  std::optional<engine::Vec2> home;    // where room is left for a city and its neighbours
  unsigned seed = 0;  // the seed of this growth alone, so that changes of others don't move it

  // A wood is as dense as it can be where far more is tried than finds room.
  static constexpr engine::Limit limits[] = {{"groups"},
                                             {"each"},
                                             {"every", 0, side},
                                             {"spread", 0, side},
                                             {"around", -side / 2, side * 3 / 2}};
};
BOOST_DESCRIBE_STRUCT(Growth, (),
                      (kind, oneOf, groups, each, every, spread, apart, offRoad, around, home,
                       seed))

struct Lake {
  std::string kind;
  engine::Vec2 center;
  float radius = 0;

  // A lake across the edge of two landscapes stands in both, else one's trees grow in its water.
  static constexpr engine::Limit limits[] = {{"center", -side, side * 2}, {"radius", 0, side}};
};
BOOST_DESCRIBE_STRUCT(Lake, (), (kind, center, radius))

struct Landscape {
  std::vector<Growth> grows;
  std::vector<Lake> lakes;
};
BOOST_DESCRIBE_STRUCT(Landscape, (), (grows, lakes))

// A block with more than its landscape.
struct OwnScenery {
  int block = 0;
  std::vector<Growth> grows;

  static constexpr engine::Limit limits[] = {{"block", 0, blocksInARow* blocksInARow - 1}};
};
BOOST_DESCRIBE_STRUCT(OwnScenery, (), (block, grows))

// An empty place in the world that the rules know by its number.
struct Place {
  int id = 0;
  engine::Vec2 at;

  static constexpr engine::Limit limits[] = {{"at", -side, side* blocksInARow}};
};
BOOST_DESCRIBE_STRUCT(Place, (), (id, at))

struct Level {
  int id = 0;
  std::string ground;
  std::vector<Growth> grows;
  std::vector<Place> places;
};
BOOST_DESCRIBE_STRUCT(Level, (), (id, ground, grows, places))

struct Plan {
  unsigned seed = 0;
  std::vector<Landscape> landscapes;  // four landscapes, which repeat over the world, two by two
  // Grows in each landscape, but not where their corners meet: there the player lives.
  std::vector<Growth> everywhere;
  std::vector<OwnScenery> blocks;
  std::vector<Place> places;
  int placesInBlock = 0;  // number of further places in each block, counted from 2000 on
  std::vector<Level> levels;

  static constexpr engine::Limit limits[] = {{"placesInBlock", 0, mostThings}};
};
BOOST_DESCRIBE_STRUCT(Plan, (),
                      (seed, landscapes, everywhere, blocks, places, placesInBlock, levels))

}  // namespace map_maker
