/*
 * Lays out the whole world in memory and then writes it as assets. Four bases are grown first, one
 * for each landscape. Each block then either points to its base or adds its own scenery to it, and
 * also gets its places, its blocked tiles and the tiles that things hold. The shores, levels,
 * index and map of blocked tiles follow. All of it is gathered through store in files_, and the
 * disk is touched only at the end of write.
 */
#include "tools/map_maker/world.h"

#include <algorithm>

#include "client/world/map/data/map_actor_block.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/data/map_data.h"
#include "engine/assets/template.h"
#include "engine/base/file.h"

namespace map_maker {

using client::MapQuadTree;
using engine::toInt;

namespace {

constexpr float levelSide = 100;
// In the index of blocks, this number and more mean a copy of another block.
constexpr int copyOf = 1000;
constexpr int firstPlace = 2000;

// Rounds down, not toward zero: -1 lies in tile -1, while 1 lies in tile 0.
int tileOf(float place) { return toInt(std::floor(place / tile)); }

// The key of the base is the block in the first two rows and columns with the same parities. Block
// 37 is in row 3 and column 7, so its key is 10 + 1 = 11. The parity of the block's number is that
// of its column because a row has an even number of blocks.
int baseKey(int block) { return block / blocksInARow % 2 * blocksInARow + block % 2; }

Vec2 centerOf(int tileX, int tileY) {
  return {(static_cast<float>(tileX) + 0.5f) * tile, (static_cast<float>(tileY) + 0.5f) * tile};
}

// Numbers the tiles row by row over the whole world. Tile (5, 3) of block 12 is in column 2 * 120
// + 5 = 245 and row 120 + 3 = 123, which gives 123 * 1200 + 245 = 147845.
int tileId(int block, int x, int y) {
  return block % blocksInARow * tilesInABlock + x +
         (block / blocksInARow * tilesInABlock + y) * tilesInARow;
}

// The middles of all edges of the roads. Models begin in the middle of their block.
std::vector<Vec2> pointsOf(const engine::Mesh& roads) {
  std::vector<Vec2> points;
  for (size_t i = 0; i < roads.triangles.size(); ++i) {
    const engine::Vec3& from = roads.vertices.at(roads.triangles[i]);
    // The third corner of a triangle leads back to its first. An edge that two triangles share is
    // listed twice.
    const engine::Vec3& to = roads.vertices.at(roads.triangles[i % 3 == 2 ? i - 2 : i + 1]);
    // Half a side is added to the middle, as growths count from the corner of the block: an edge
    // from -240 to -236 has its middle at 2.
    points.push_back(Vec2(from.x + to.x + side, from.z + to.z + side) / 2);
  }
  return points;
}

}  // namespace

// The plan is kept by reference and must outlive the World.
World::World(const Plan& plan, const Ref<client::MapActor>& kinds, const std::vector<int>& bands,
             const engine::Mesh& roads, std::string resources)
    : plan_(plan),
      kinds_(kinds),
      resources_(std::move(resources)),
      gardener_(plan.seed, kinds, pointsOf(roads)),
      trees_(kinds, bands) {
  client::MapConfigManager::Instance()->WorldSize = {tilesInARow, tilesInARow};
  blocked_->ClearAllBlock();
}

// The order matters: writeBlock and writeShores read bases_, the index needs the entry of each
// block in baseOf_, and the blocked bytes need the tiles of all blocks. As files are written last,
// an exception while the world is being made leaves those on disk as they were.
void World::write() {
  const int keys[] = {0, 1, blocksInARow, blocksInARow + 1};
  for (size_t i = 0; i < std::size(keys); ++i) writeBase(keys[i], landscapeOf(i));
  for (int i = 0; i < blocksInARow * blocksInARow; ++i) writeBlock(i);
  writeShores();
  for (const Level& level : plan_.levels) writeLevel(level);
  auto index = New<client::MapQuadTreeIndexConfig>();
  index->IndexConfig = baseOf_;
  store("MapQuadTreeIndexConfigs", index);
  store("Asset/MapGlobal.bytes", engine::toText(blocked_->BlockBytes()));
  for (const auto& [path, text] : files_) engine::writeFile(path, text);
}

template <class T>
void World::store(const std::string& name, const Ref<T>& asset) {
  std::string text = engine::toJson(*asset);
  // Puts the class in place of the opening brace. This needs an asset with at least one member, as
  // a comma follows the class.
  text.replace(0, 1, "{\"class\":\"" + engine::Type::of(*asset)->name + "\",");
  store("Asset/" + name + ".asset", text);
}
void World::store(const std::string& path, const std::string& text) {
  files_.emplace_back(resources_ + "/" + path, text);
}

Landscape World::landscapeOf(size_t place) const {
  Landscape landscape = plan_.landscapes.at(place);
  for (Growth growth : plan_.everywhere) {
    // The corner where the four landscapes meet, in the coordinates of each: (480, 480) for the
    // first, (0, 480) for the second, (480, 0) for the third and (0, 0) for the last.
    growth.home = Vec2{place % 2 == 0 ? side : 0, place < 2 ? side : 0};
    // Otherwise the same growth would have the same seed in all four landscapes.
    growth.seed += static_cast<unsigned>(place);
    landscape.grows.push_back(growth);
  }
  return landscape;
}

void World::writeBase(int key, const Landscape& landscape) {
  std::vector<ActorData> scenery = gardener_.grow(landscape.grows, 0, side, landscape.lakes);
  Base& base = bases_[key];
  base = {landscape, trees_.make(key, side, scenery)};
  for (const Lake& lake : landscape.lakes) {
    ActorData water;
    water.MapActorIdx = gardener_.kind(lake.kind)->Id;
    water.Position = {lake.center.x, 0, lake.center.y};
    // The scale is the width of the lake, so twice its radius.
    water.Scale = {2 * lake.radius, 1, 2 * lake.radius};
    water.Rotation = engine::Quat::identity;
    base.tree->WaterActors.push_back(water);
  }
  store("BaseMapQuadTree" + std::to_string(key), base.tree);
  // Blocks without scenery of their own name this ground, such as blocked_ground1011 for the key
  // 11.
  writeBlockedGround(copyOf + key, blockedTiles(scenery, landscape.lakes));
}

void World::writeBlock(int number) {
  int key = baseKey(number);
  const Base& base = bases_[key];
  std::vector<ActorData> scenery;
  // The base was made without a base under it, so its bodies are all of its scenery.
  for (const auto& body : base.tree->MSTBodies) scenery.push_back(body->AData);
  auto own = std::ranges::find(plan_.blocks, number, &OwnScenery::block);
  Ref<MapQuadTree> tree;
  if (own != plan_.blocks.end()) {
    // The scenery of the base is passed on, so that the new growths know what already stands
    // there.
    std::vector<ActorData> more =
        gardener_.grow(own->grows, 0, side, base.landscape.lakes, scenery);
    tree = trees_.make(number, side, more, base.tree);
    scenery.insert(scenery.end(), more.begin(), more.end());
    baseOf_.push_back(number);
  } else {
    // A copy carries no trees for the bands; its entry in the index leads to the base instead. It
    // still gets a tree object, because its places are its own.
    tree = trees_.make(number, side, {});
    tree->MapSTreeNodeLod.clear();
    baseOf_.push_back(copyOf + key);
  }
  trees_.addPlaces(tree, placesOf(number));
  std::string name = std::to_string(number);
  store("MapQuadTree" + name, tree);
  auto data = New<client::MapData>();
  data->MapTileNum = tilesInABlock * tilesInABlock;
  // The entry just added is the block's own number or that of the copied base, so the name fits a
  // ground that is stored in either case.
  data->BlockMeshName = "blocked_ground" + std::to_string(baseOf_.back());
  store("MapData" + name, data);
  Tiles blocked = blockedTiles(scenery, base.landscape.lakes);
  if (baseOf_.back() == number) writeBlockedGround(number, blocked);
  // Copies share the ground of their base, but the map of the world needs the tiles of each block
  // by themselves.
  for (int i = 0; i < std::ssize(blocked); ++i) {
    if (blocked[i]) blocked_->SetBlock(tileId(number, i % tilesInABlock, i / tilesInABlock), true);
  }
  writeHeldTiles(number, scenery);
}

// The plan's own places, and some by chance.
std::vector<Place> World::placesOf(int block) {
  Vec2 origin = Vec2(block % blocksInARow, block / blocksInARow) * side;
  std::vector<Place> places;
  for (const Place& place : plan_.places) {
    // The plan gives places in the coordinates of the world. Block 37 begins at (3360, 1440), so a
    // place at (3400, 1500) lies at (40, 60) in it.
    Vec2 at = place.at - origin;
    if (engine::Rect{0, 0, side, side}.contains(at)) places.push_back({place.id, at});
  }
  for (int i = 0; i < plan_.placesInBlock; ++i) {
    // Each block has its own run of numbers: with three places in each, block 5 has 2015 to 2017.
    // The check of the plan keeps these free, so the formula there must change along with this
    // one.
    places.push_back({firstPlace + block * plan_.placesInBlock + i,
                      {gardener_.between(0, side), gardener_.between(0, side)}});
  }
  return places;
}

World::Tiles World::blockedTiles(const std::vector<ActorData>& scenery,
                                 const std::vector<Lake>& lakes) const {
  Tiles blocked;
  for (int i = 0; i < tilesInABlock * tilesInABlock; ++i) {
    // A tile is under water if its middle is.
    blocked.push_back(isIn(lakes, centerOf(i % tilesInABlock, i / tilesInABlock)));
  }
  for (const ActorData& data : scenery) {
    if (!kinds_->GetMapActorInfoById(data.MapActorIdx)->IsBlockActor) continue;
    int x = tileOf(data.Position.x), y = tileOf(data.Position.z);
    // Things may stand beyond the edge. Without this test column -1 of row 1 would become index
    // 119, the last tile of row 0.
    const bool isBeyondEdge = std::min(x, y) < 0 || std::max(x, y) >= tilesInABlock;
    if (!isBeyondEdge) blocked.at(x + y * tilesInABlock) = true;
  }
  return blocked;
}

// A thing that holds a tile also covers the edges of those around it.
void World::writeHeldTiles(int block, const std::vector<ActorData>& scenery) {
  std::map<int, std::set<int>> givesWay;  // things that give way, by the tile that is held
  for (const ActorData& data : scenery) {
    // From here to the end of the loop, tile is the number of the thing's tile and hides the
    // constant for its size.
    int x = tileOf(data.Position.x), y = tileOf(data.Position.z), tile = tileId(block, x, y);
    for (int row : {-1, 0, 1}) {
      for (int column : {-1, 0, 1}) {
        int held = tile + column + row * tilesInARow;
        // One step left of column 0 comes out as column 1199 of the row before, which the distance
        // between the columns shows. Numbers below 0 lie before the first row.
        bool isOutside = std::abs(held % tilesInARow - tile % tilesInARow) > 1 || held < 0;
        if (!isOutside) givesWay[held].insert(tile);
      }
    }
  }
  auto table = New<client::MapActorBlock>();
  table->MapNum = block;
  for (const auto& [held, tiles] : givesWay) {
    table->ActorBlocks.push_back({held, {tiles.begin(), tiles.end()}});
  }
  store("MapActorBlock" + std::to_string(block), table);
}

// What is laid over ground where nobody may build: a strip for each row of blocked tiles. Models begin in
// the middle of their block.
void World::writeBlockedGround(int number, const Tiles& blocked) {
  std::string strips;
  for (int y = 0; y < tilesInABlock; ++y) {
    // The tile at end is free or past the edge, so the search goes on behind it. If tiles 3 to 5
    // are blocked, end is 6, the strip is 12 units long with its middle at 18 - 240 = -222, and x
    // goes on at 7.
    for (int x = 0, end; x < tilesInABlock; x = end + 1) {
      for (end = x; end < tilesInABlock && blocked[end + y * tilesInABlock];) ++end;
      if (end == x) continue;
      Vec2 center = (centerOf(x, y) + centerOf(end - 1, y)) * 0.5f - Vec2(side, side) * 0.5f;
      engine::StoredTransform strip{.position = {center.x, 0.1f, center.y},
                                    .rotation = {90, 0, 0},
                                    .scale = {static_cast<float>(end - x) * tile, tile, 1},
                                    .rect = {}};
      if (!strips.empty()) strips += ",";
      strips += R"({"transform":)" + engine::toJson(strip) +
                R"(,"components":[{"class":"MeshRenderer","mesh":"Meshes/Square",)"
                R"("sharedMaterials":["Materials/Block"]}]})";
    }
  }
  std::string name = "blocked_ground" + std::to_string(number);
  store("models/prefabs/" + name + ".asset",
        R"({"class":"Template","name":")" + name + R"(","children":[)" + strips + "]}");
}

// Obstacles where the lakes are. Ways lead round those, also far from what the player sees.
void World::writeShores() {
  std::string shores;
  for (int block = 0; block < blocksInARow * blocksInARow; ++block) {
    Vec2 origin = Vec2(block % blocksInARow, block / blocksInARow) * side;
    for (const Lake& lake : bases_.at(baseKey(block)).landscape.lakes) {
      // Unlike the blocked ground, the shores are one asset for all blocks, in coordinates that
      // count from the corner of the world.
      Vec2 center = origin + lake.center;
      engine::StoredTransform place{.position = {center.x, 0, center.y}, .rect = {}};
      if (!shores.empty()) shores += ",";
      shores += R"({"transform":)" + engine::toJson(place) +
                R"(,"components":[{"class":"NavigationObstacle","radius":)" +
                std::to_string(lake.radius) + "}]}";
    }
  }
  store("models/prefabs/shores.asset",
        R"({"class":"Template","name":"shores","children":[)" + shores + "]}");
}

// Its coordinates begin in the middle, and it has one tree for all heights.
void World::writeLevel(const Level& level) {
  auto data = New<client::MapData>();
  data->TerrainPrefabName = level.ground;
  data->IsHideTerrain = false;
  std::string number = std::to_string(level.id);
  store("LevelMapData" + number, data);
  std::vector<Growth> grows = level.grows;
  for (Growth& growth : grows) growth.offRoad = 0;  // levels have no roads
  std::vector<ActorData> scenery = gardener_.grow(grows, -levelSide / 2, levelSide / 2);
  // A level needs a maker of its own for the single band 0. Its places can still go through
  // trees_, as addPlaces doesn't use the bands.
  Ref<MapQuadTree> tree = TreeMaker(kinds_, {0}).make(-1, levelSide, scenery);
  trees_.addPlaces(tree, level.places);
  store("LevelMapQuadTree" + number, tree);
}

}  // namespace map_maker
