/*
 * Takes requests for a border, builds each on a worker and hands the finished band to the main
 * thread. MakeAllianceAreaLine queues a request, ProcessSpawnLineQueue takes it out, and
 * CreateAreaLine turns its cells into linked edges with CalEdgePoints, then adds one band per loop
 * of edges. The lock guards the queue and not the building, so several workers may build at once.
 * Init has to come first: without a queue each request is refused.
 */
#include "client/world/territory/area_line_tools.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "client/world/map/data/map_config_manager.h"

namespace client {

using engine::Vec2;

namespace {

// Answers who waits for a line that can't be made.
void Refuse(const AreaLineTools::LineCallback& callBack) {
  // The answer is queued and not given on the spot, since Refuse also runs on workers.
  Loom::QueueOnMainThread([callBack] { callBack({}, {}, {}, {}, 0); });
}

// Edges by the point where they begin, or end. Two edges meet there where cells touch only with
// their corners.
using EdgesAt = std::unordered_map<Vec2, std::vector<int>, engine::ExactHash, engine::ExactEqual>;

void Link(std::vector<EdgeData>& edges, int first, int second) {
  edges[first].NextEdge = second;
  edges[second].PreEdge = first;
}

// Links an edge with those before and after it. Where two loops meet in a point, each goes on along
// its own cell.
void MakeEdgeConnect(std::vector<EdgeData>& edges, int id, EdgesAt& beginEdgeDic,
                     EdgesAt& endEdgeDic) {
  const EdgeData& edge = edges[id];
  // The lookups further down may add entries to both maps, but an unordered_map doesn't move its
  // values, so these references stay valid.
  std::vector<int>& besideBegin = beginEdgeDic[edge.Begin];
  std::vector<int>& besideEnd = endEdgeDic[edge.End];
  besideBegin.push_back(id);
  besideEnd.push_back(id);
  auto fits = [&](int other, bool loopsMeet) {
    // Cells (0, 0) and (1, 1) of size 1 touch only in the point (1, 1), where two edges end. The
    // upper side of the first cell then goes on with the right side of its own cell. Where just
    // one edge ends, the next may belong to another cell, as along a straight border.
    return !loopsMeet || edges[other].BelongTileId == edge.BelongTileId;
  };
  for (int next : beginEdgeDic[edge.End]) {
    if (fits(next, besideEnd.size() > 1)) Link(edges, id, next);
  }
  for (int previous : endEdgeDic[edge.Begin]) {
    if (fits(previous, besideBegin.size() > 1)) Link(edges, previous, id);
  }
}

}  // namespace

void AreaLineTools::Init() {
  LUA_STATIC(AreaLineTools, Init);
  std::lock_guard held(lock_);
  spawnLineData_.emplace();
}

void AreaLineTools::Clear() {
  LUA_STATIC(AreaLineTools, Clear);
  std::lock_guard held(lock_);
  spawnLineData_.reset();
}

void AreaLineTools::MakeAllianceAreaLine(AreaLineEnum areaLineEnum, MapAreaLineEnum lineStyle,
                                         const std::vector<int>& tileIds, float tiling, float span,
                                         engine::Color color, const LineCallback& callBack) {
  LUA_STATIC(AreaLineTools, MakeAllianceAreaLine, areaLineEnum, lineStyle, tileIds, tiling, span,
             color, callBack);
  int tileSize = engine::toInt(MapConfigManager::Instance()->TerritorySize);
  if (tileSize <= 0) {
    Logger::LogError("AreaLineTools: there is no border, since a cell of land has the size " +
                     std::to_string(tileSize));
    return Refuse(callBack);
  }
  {
    // The block gives the lock back before a worker starts, as TakeLineData needs the same lock.
    std::lock_guard held(lock_);
    if (!spawnLineData_) return Refuse(callBack);
    spawnLineData_->push_back(
        {areaLineEnum, lineStyle, tileIds, tileSize, tiling, span, color, callBack});
  }
  Loom::RunAsync(&AreaLineTools::ProcessSpawnLineQueue);
}

// Builds the lines that wait. Who waits for one is answered also when it fails.
void AreaLineTools::ProcessSpawnLineQueue() {
  LUA_STATIC(AreaLineTools, ProcessSpawnLineQueue);
  while (std::optional<LineData> line = TakeLineData()) {
    try {
      // CreateAreaLine gets a copy, because it moves the callback out of its request; the one held
      // here must still be whole for Refuse.
      CreateAreaLine(*line);
    } catch (const std::exception& failure) {
      Logger::LogError("AreaLineTools exception:" + engine::describe(failure));
      Refuse(line->callBack);
    }
  }
}

std::optional<AreaLineTools::LineData> AreaLineTools::TakeLineData() {
  LUA_STATIC(AreaLineTools, TakeLineData);
  std::lock_guard held(lock_);
  if (!spawnLineData_ || spawnLineData_->empty()) return {};
  LineData line = std::move(spawnLineData_->front());
  spawnLineData_->pop_front();
  return line;
}

void AreaLineTools::CreateAreaLine(LineData line) {
  LUA_STATIC(AreaLineTools, CreateAreaLine, line);
  if (!line.callBack || line.tileIds.empty()) return;
  constexpr float height = GameDefine::AllianceAreaLineWorldHeight;
  std::vector<EdgeData> edges = CalEdgePoints(line.tileIds, line.tileSize);
  // Each edge is one side of a cell, so two cells of size 10 side by side have 6 edges and a
  // length of 60.
  float length = static_cast<float>(edges.size()) * line.tileSize;
  LineMesh mesh;
  for (int id = 0; id < static_cast<int>(edges.size()); ++id) {
    if (edges[id].IsProcessed) continue;  // the edge's loop has its band already
    if (line.areaLineEnum == AreaLineEnum::Circle) {
      CreateLineMeshWithCurve(edges, id, line.color, line.span, height, length, mesh);
    } else {
      CreateLineMeshData(edges, id, line.color, line.span, height, mesh);
    }
  }
  // This is 1 for Broken alone; Solid and Broken_Solid both give 0.
  float broken = line.mapAreaLineEnum == MapAreaLineEnum::Broken;
  for (engine::Vec4& uv : mesh.UVs) uv = {uv.x, uv.y, line.tiling * length, broken};
  Loom::QueueOnMainThread([callBack = std::move(line.callBack), mesh = std::move(mesh), length] {
    callBack(mesh.Vertix, mesh.Triangles, mesh.UVs, mesh.LineColor, length);
  });
}

std::vector<EdgeData> AreaLineTools::CalEdgePoints(const std::vector<int>& tileIds, int tileSize) {
  LUA_STATIC(AreaLineTools, CalEdgePoints, tileIds, tileSize);
  std::vector<EdgeData> edges;
  if (tileIds.empty() || tileSize <= 0) return edges;
  const std::unordered_set<int> land(tileIds.begin(), tileIds.end());
  std::unordered_set<int> visited;
  EdgesAt beginEdgeDic, endEdgeDic;
  // Cells to visit, the next one last. Land may have several parts, one after the other.
  std::vector<int> toVisit(tileIds.rbegin(), tileIds.rend());
  while (!toVisit.empty()) {
    int tile = toVisit.back();
    toVisit.pop_back();
    if (!visited.insert(tile).second) continue;
    auto [x, z] = GameUtility::TerritoryKeyToPos(tile);
    // Neighbours work out a shared corner from the same whole numbers: with size 10, the right of
    // cell 2 and the left of cell 3 are both 3 * 10. The points are equal to the bit, which the
    // exact hash of EdgesAt relies on.
    auto corner = [&, x = x, z = z](int right, int up) {
      return Vec2{static_cast<float>(x + right), static_cast<float>(z + up)} *
             static_cast<float>(tileSize);
    };
    struct Side {
      int x, z;  // cell of the neighbour
      Vec2 begin, end, normal;
    };
    const Side sides[] = {
        {x - 1, z, corner(0, 0), corner(0, 1), {1, 0}},   // left side
        {x, z + 1, corner(0, 1), corner(1, 1), {0, -1}},  // upper side
        {x + 1, z, corner(1, 1), corner(1, 0), {-1, 0}},  // right side
        {x, z - 1, corner(1, 0), corner(0, 0), {0, 1}},   // lower side
    };
    size_t firstNew = toVisit.size();
    for (const Side& side : sides) {
      // A cell in column or row 0 has no neighbour there and gets an edge, whatever key a position
      // below 0 would have.
      bool onGrid = side.x >= 0 && side.z >= 0;
      int neighbour = GameUtility::TerritoryPosToKey(side.x, side.z);
      if (onGrid && land.contains(neighbour)) {
        if (!visited.contains(neighbour)) toVisit.push_back(neighbour);
        continue;
      }
      int id = static_cast<int>(edges.size());
      Vec2 forward = engine::normalized(side.end - side.begin);
      edges.push_back({side.begin, side.end, side.normal, -1, -1, false, id, forward, tile});
      MakeEdgeConnect(edges, id, beginEdgeDic, endEdgeDic);
    }
    // The last entry is visited first, so the new ones are turned round to visit the left
    // neighbour before the others.
    std::reverse(toVisit.begin() + firstNew, toVisit.end());
  }
  return edges;
}

}  // namespace client
