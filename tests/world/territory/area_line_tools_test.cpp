/*
 * Tests how the border of a set of land cells becomes the mesh of a band. In the direct tests,
 * cell keys become linked edges, the edges are followed loop by loop, and the resulting vertices
 * are written as rounded text to compare with expected lists, while the triangles are summed up to
 * an area. The request tests go through MakeAllianceAreaLine instead, where a callback delivers
 * the mesh, so its result may be read only after the pool has finished and the engine has stepped.
 * The last test looks at the links between edges alone.
 */
#include "client/world/territory/area_line_tools.h"

#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/core/threads/loom.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/pool.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Vec2;
using engine::Vec3;
using engine::Vec4;

// Cells of 20 by 20. The first one is where the outline begins.
struct Land {
  const char* name;
  std::vector<std::pair<int, int>> cells;

  std::vector<int> keys() const {
    std::vector<int> keys;
    for (auto [x, z] : cells) keys.push_back(GameUtility::TerritoryPosToKey(x, z));
    return keys;
  }
};
const Land cell{"cell", {{0, 0}}};
const Land corner{"L", {{0, 0}, {1, 0}, {0, 1}}};
// The hole gives this land a second loop: 12 edges outside and 4 around the hole, 16 in all, so
// the border is 320 long.
const Land ring{"ring", {{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}, {2, 2}}};

std::string number(float value) {
  value = std::round(value * 100) / 100;
  char text[32];
  // Rounding a tiny negative value leaves a negative zero, which would print as "-0" and spoil the
  // comparison: -0.001 becomes -0.1, then -0, and here 0.
  snprintf(text, sizeof text, "%g", value == 0 ? 0 : value);
  return text;
}

std::string text(const Vec3& vertex) { return number(vertex.x) + "," + number(vertex.z); }

// A line for each piece of that many vertices: x,z of each.
std::vector<std::string> places(const std::vector<Vec3>& vertices, size_t count) {
  // Rounds up, so that a shorter last piece gets its line too: 28 vertices in nines give (28 + 8)
  // / 9 = 4 lines, the last with one vertex.
  std::vector<std::string> lines((vertices.size() + count - 1) / count);
  for (size_t i = 0; i < vertices.size(); ++i) {
    lines[i / count] += (i % count ? " " : "") + text(vertices[i]);
  }
  return lines;
}

// Every triangle faces up, and together they cover the band once.
float area(const std::vector<Vec3>& vertices, const std::vector<int>& triangles) {
  float sum = 0;
  for (size_t i = 0; i < triangles.size(); i += 3) {
    // An index beyond the vertices makes at() throw, so the test fails instead of reading stray
    // memory.
    Vec3 a = vertices.at(triangles[i]), b = vertices.at(triangles[i + 1]),
         c = vertices.at(triangles[i + 2]);
    // Half the y of the cross product is the triangle's signed area seen from above. A flipped
    // triangle fails the check below, and an overlap makes the sum too large.
    float up = cross(b - a, c - a).y / 2;
    EXPECT_GE(up, 0);
    sum += up;
  }
  return sum;
}

using Loop = void (*)(std::vector<EdgeData>&, int, float length, LineMesh&);
// Builds each loop of the land once. The loop function marks the edges it follows as IsProcessed,
// so the next unmarked edge begins another loop; without the marks a loop would be built again
// from each of its edges. The length passed on is that of all loops together, not of the one being
// built.
LineMesh build(const Land& land, Loop loop) {
  LineMesh mesh;
  std::vector<EdgeData> edges = AreaLineTools::CalEdgePoints(land.keys(), 20);
  for (size_t id = 0; id < edges.size(); ++id) {
    if (!edges[id].IsProcessed) loop(edges, static_cast<int>(id), edges.size() * 20.0f, mesh);
  }
  return mesh;
}
// The band is 2 wide. The sharp builder takes no length, but the parameter has to stay so that the
// function fits Loop.
void sharp(std::vector<EdgeData>& edges, int id, float, LineMesh& mesh) {
  AreaLineTools::CreateLineMeshData(edges, id, {}, 2, 0, mesh);
}
void rounded(std::vector<EdgeData>& edges, int id, float length, LineMesh& mesh) {
  AreaLineTools::CreateLineMeshWithCurve(edges, id, {}, 2, 0, length, mesh);
}

// Edges in a straight line are joined, so the L has 6 sides from 8 edges. Sides share no vertices:
// a corner such as 0,20 is there once for each side it ends. The hole is followed the other way
// round from the outside, which keeps the land on the same hand, and so its inner points, at 18
// and 42, fall on land as well.
TEST(AreaLineTools, SharpBandsHaveAPieceForEachStraightSide) {
  struct {
    Land land;
    // For the L, the border of 160 times the width of 2 counts the 2 by 2 square at each of the
    // five outward corners twice and misses the one at the inward corner, hence 320 - 20 + 4 =
    // 304.
    float area;
    std::vector<std::string> sides;  // end, inner end, inner begin, begin
  } cases[] = {
      {cell,
       400 - 256,
       {"0,20 2,18 2,2 0,0", "20,20 18,18 2,18 0,20", "20,0 18,2 18,18 20,20",
        "0,0 2,2 18,2 20,0"}},
      {corner,
       160 * 2 - 5 * 4 + 4,
       {"0,40 2,38 2,2 0,0", "20,40 18,38 2,38 0,40", "20,20 18,18 18,38 20,40",
        "40,20 38,18 18,18 20,20", "40,0 38,2 38,18 40,20", "0,0 2,2 38,2 40,0"}},
      {ring,
       (60 * 60 - 56 * 56) + (24 * 24 - 20 * 20),
       {"0,60 2,58 2,2 0,0", "60,60 58,58 2,58 0,60", "60,0 58,2 58,58 60,60", "0,0 2,2 58,2 60,0",
        "20,20 18,18 18,42 20,40", "40,20 42,18 18,18 20,20", "40,40 42,42 42,18 40,20",
        "20,40 18,42 42,42 40,40"}},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.land.name);
    LineMesh mesh = build(one.land, sharp);
    EXPECT_EQ(places(mesh.Vertix, 4), one.sides);
    EXPECT_FLOAT_EQ(area(mesh.Vertix, mesh.Triangles), one.area);
  }
}

// The first pair of each loop, then for each side the pairs of its first corner and of its end: the
// border's place, then the inner one.
TEST(AreaLineTools, RoundBandsShareTheVerticesBetweenTheirSides) {
  struct {
    Land land;
    // Slightly less than the sharp band, as each corner, outward or inward, costs 0.032: for the
    // cell 144 - 4 * 0.032 = 143.872.
    float area;
    std::vector<size_t> sides;  // number of sides of each loop
    std::vector<std::string> lines;
  } cases[] = {
      {cell,
       143.872f,
       {4},
       {"4,0 4,2",
        "1.02,0.02 3.02,2.02 0.43,0.13 2.43,2.13 0.13,0.43 2.13,2.43 0.02,1.02 2.02,3.02 0,4 2,4 "
        "0,16 2,16",
        "0.02,18.98 2.02,16.98 0.13,19.57 2.13,17.57 0.43,19.87 2.43,17.87 1.02,19.98 3.02,17.98 "
        "4,20 4,18 16,20 16,18",
        "18.98,19.98 16.98,17.98 19.57,19.87 17.57,17.87 19.87,19.57 17.87,17.57 19.98,18.98 "
        "17.98,16.98 20,16 18,16 20,4 18,4",
        "19.98,1.02 17.98,3.02 19.87,0.43 17.87,2.43 19.57,0.13 17.57,2.13 18.98,0.02 16.98,2.02 "
        "16,0 16,2 4,0 4,2"}},
      {corner,
       303.808f,
       {6},
       {"4,0 4,2",
        "1.02,0.02 3.02,2.02 0.43,0.13 2.43,2.13 0.13,0.43 2.13,2.43 0.02,1.02 2.02,3.02 0,4 2,4 "
        "0,36 2,36",
        "0.02,38.98 2.02,36.98 0.13,39.57 2.13,37.57 0.43,39.87 2.43,37.87 1.02,39.98 3.02,37.98 "
        "4,40 4,38 16,40 16,38",
        "18.98,39.98 16.98,37.98 19.57,39.87 17.57,37.87 19.87,39.57 17.87,37.57 19.98,38.98 "
        "17.98,36.98 20,36 18,36 20,22 18,22",
        "20.02,21.02 18.02,19.02 20.13,20.43 18.13,18.43 20.43,20.13 18.43,18.13 21.02,20.02 "
        "19.02,18.02 22,20 22,18 36,20 36,18",
        "38.98,19.98 36.98,17.98 39.57,19.87 37.57,17.87 39.87,19.57 37.87,17.57 39.98,18.98 "
        "37.98,16.98 40,16 38,16 40,4 38,4",
        "39.98,1.02 37.98,3.02 39.87,0.43 37.87,2.43 39.57,0.13 37.57,2.13 38.98,0.02 36.98,2.02 "
        "36,0 36,2 4,0 4,2"}},
      {ring,
       639.744f,
       {4, 4},
       {"4,0 4,2",
        "1.02,0.02 3.02,2.02 0.43,0.13 2.43,2.13 0.13,0.43 2.13,2.43 0.02,1.02 2.02,3.02 0,4 2,4 "
        "0,56 2,56",
        "0.02,58.98 2.02,56.98 0.13,59.57 2.13,57.57 0.43,59.87 2.43,57.87 1.02,59.98 3.02,57.98 "
        "4,60 4,58 56,60 56,58",
        "58.98,59.98 56.98,57.98 59.57,59.87 57.57,57.87 59.87,59.57 57.87,57.57 59.98,58.98 "
        "57.98,56.98 60,56 58,56 60,4 58,4",
        "59.98,1.02 57.98,3.02 59.87,0.43 57.87,2.43 59.57,0.13 57.57,2.13 58.98,0.02 56.98,2.02 "
        "56,0 56,2 4,0 4,2",
        "22,40 22,42",
        "21.02,39.98 19.02,41.98 20.43,39.87 18.43,41.87 20.13,39.57 18.13,41.57 20.02,38.98 "
        "18.02,40.98 20,38 18,38 20,22 18,22",
        "20.02,21.02 18.02,19.02 20.13,20.43 18.13,18.43 20.43,20.13 18.43,18.13 21.02,20.02 "
        "19.02,18.02 22,20 22,18 38,20 38,18",
        "38.98,20.02 40.98,18.02 39.57,20.13 41.57,18.13 39.87,20.43 41.87,18.43 39.98,21.02 "
        "41.98,19.02 40,22 42,22 40,38 42,38",
        "39.98,38.98 41.98,40.98 39.87,39.57 41.87,41.57 39.57,39.87 41.57,41.87 38.98,39.98 "
        "40.98,41.98 38,40 38,42 22,40 22,42"}},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.land.name);
    LineMesh mesh = build(one.land, rounded);
    EXPECT_FLOAT_EQ(area(mesh.Vertix, mesh.Triangles), one.area);
    std::vector<std::string> lines;
    auto next = mesh.Vertix.begin();
    for (size_t sides : one.sides) {
      auto first = next, sidesBegin = next + 2;
      // Each side adds six pairs, five for its corner and one for its end, so a loop of four sides
      // has 2 + 4 * 12 = 50 vertices.
      next = sidesBegin + sides * 12;
      for (const std::string& line : places({first, sidesBegin}, 2)) lines.push_back(line);
      for (const std::string& line : places({sidesBegin, next}, 12)) lines.push_back(line);
    }
    EXPECT_EQ(next, mesh.Vertix.end());
    EXPECT_EQ(lines, one.lines);
  }
}

// How far along the border the pattern is at every pair.
std::string pattern(const LineMesh& mesh, size_t first, size_t count) {
  std::string text;
  for (size_t i = first; i < first + count; ++i) {
    // Even vertices lie on the border and odd ones inside. Both of a pair must be equally far
    // along, or the pattern would slant; y alone tells them apart.
    const Vec4 &border = mesh.UVs.at(2 * i), &inside = mesh.UVs.at(2 * i + 1);
    EXPECT_EQ(border, (Vec4{inside.x, 1, 0, 0}));
    EXPECT_EQ(inside.y, 0);
    char number[32];
    // Six digits are kept here, since two decimals would hide the small steps within a corner.
    snprintf(number, sizeof number, "%g ", border.x);
    text += number;
  }
  return text;
}

// The values are shares of the length given to the builder. A side of the cell is 20 of 80, so
// pair 6, where the first side ends, is at 0.25. In the L, pair 18 ends the third side, after 40 +
// 20 + 20 of 160, which is 0.5.
TEST(AreaLineTools, ThePatternRunsAlongTheWholeBorder) {
  LineMesh one = build(cell, rounded), three = build(corner, rounded),
           around = build(ring, rounded);
  EXPECT_EQ(pattern(one, 0, 7), "0 0.0375 0.045 0.0525 0.06 0.09 0.25 ");
  EXPECT_EQ(pattern(one, 24, 1), "1 ");
  EXPECT_EQ(pattern(three, 18, 7), "0.5 0.505437 0.509188 0.512938 0.516688 0.5237 0.625 ");
  EXPECT_EQ(pattern(around, 24, 2), "0.75 0 ");  // the pattern begins anew at the hole
  // The hole is 80 of the ring's 320, so its last pair is at 0.25 and not at 1; the outer loop's
  // 240 give the 0.75 above.
  EXPECT_EQ(pattern(around, 49, 1), "0.25 ");
}

// The curve lies on the outer side of each bend, with a sharp point opposite. At an inward corner
// the two change places: the L keeps 20,20 sharp on the border and curves from 18,20 to 20,18 on
// the land. A curve takes one width from each side here, and a corner has 7 vertices, so the cell
// has 28.
TEST(AreaLineTools, BandsCanBeRoundOutsideAndSharpInside) {
  struct {
    Land land;
    float area;
    std::vector<std::string> lines;
  } cases[] = {
      {cell,
       143.0349f,
       {"2,2 2,0 1.02,0.02 0.43,0.13 0.13,0.43 0.02,1.02 0,2 0,18 2,18",
        "0.02,18.98 0.13,19.57 0.43,19.87 1.02,19.98 2,20 18,20 18,18 18.98,19.98 19.57,19.87",
        "19.87,19.57 19.98,18.98 20,18 20,2 18,2 19.98,1.02 19.87,0.43 19.57,0.13 18.98,0.02",
        "18,0"}},
      {corner,
       302.5523f,
       {"2,2 2,0 1.02,0.02 0.43,0.13 0.13,0.43 0.02,1.02 0,2 0,38 2,38",
        "0.02,38.98 0.13,39.57 0.43,39.87 1.02,39.98 2,40 18,40 18,38 18.98,39.98 19.57,39.87",
        "19.87,39.57 19.98,38.98 20,38 20,20 18,20 18.02,19.02 18.13,18.43 18.43,18.13 19.02,18.02",
        "20,18 38,20 38,18 38.98,19.98 39.57,19.87 39.87,19.57 39.98,18.98 40,18 40,2",
        "38,2 39.98,1.02 39.87,0.43 39.57,0.13 38.98,0.02 38,0"}},
      {ring,
       638.0698f,
       {"2,2 2,0 1.02,0.02 0.43,0.13 0.13,0.43 0.02,1.02 0,2 0,58 2,58",
        "0.02,58.98 0.13,59.57 0.43,59.87 1.02,59.98 2,60 58,60 58,58 58.98,59.98 59.57,59.87",
        "59.87,59.57 59.98,58.98 60,58 60,2 58,2 59.98,1.02 59.87,0.43 59.57,0.13 58.98,0.02",
        "58,0 20,40 20,42 19.02,41.98 18.43,41.87 18.13,41.57 18.02,40.98 18,40 20,20",
        "18,20 18.02,19.02 18.13,18.43 18.43,18.13 19.02,18.02 20,18 40,20 40,18 40.98,18.02",
        "41.57,18.13 41.87,18.43 41.98,19.02 42,20 40,40 42,40 41.98,40.98 41.87,41.57 41.57,41.87",
        "40.98,41.98 40,42"}},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.land.name);
    std::vector<EdgeData> edges = AreaLineTools::CalEdgePoints(one.land.keys(), 20);
    std::vector<Vec3> vertices;
    std::vector<int> triangles;
    std::vector<Vec2> uvs;
    AreaLineTools::CreateLineMeshWithInnerAngleOutterCurve(edges, 2, 0, vertices, triangles, uvs);
    EXPECT_EQ(places(vertices, 9), one.lines);
    EXPECT_NEAR(area(vertices, triangles), one.area, 0.001f);
    // This compares pointers, which works because the case was copied from cell together with its
    // name pointer.
    if (one.land.name != cell.name) continue;
    for (size_t i = 0; i < uvs.size();
         ++i) {  // the corners of the inner side are the only ones there
      // The middle of the cell is 10,10, so only 2,2, 2,18, 18,2 and 18,18 are 8 away from it on
      // both axes.
      bool inside = std::abs(vertices[i].x - 10) == 8 && std::abs(vertices[i].z - 10) == 8;
      EXPECT_EQ(uvs[i], (inside ? Vec2{0, 0} : Vec2{1, 1}));
    }
  }
}

// Requests, from the main thread and back to it.
class AreaLineRequestTest : public ClientTest {
 protected:
  AreaLineRequestTest() {
    Loom::Initialize();
    // The size lives in a shared instance that a test may change, so it is set anew each time.
    MapConfigManager::Instance()->TerritorySize = 20;
    AreaLineTools::Init();
  }
  ~AreaLineRequestTest() override { AreaLineTools::Clear(); }

  // Makes one request and sees it through: the worker has to finish first, and the step then lets
  // the main thread take the result. A request can end without an answer, so meshes may hold fewer
  // entries than there were requests.
  void request(const std::vector<int>& tiles, MapAreaLineEnum look = MapAreaLineEnum::Solid,
               float span = 2) {
    AreaLineTools::MakeAllianceAreaLine(
        AreaLineEnum::Circle, look, tiles, 0.5f, span, {1, 0, 0, 1},
        [this](auto& vertices, auto& triangles, auto& uvs, auto& colors, float length) {
          // LineMesh has its UVs before its triangles, unlike the arguments of the callback.
          meshes.push_back({vertices, uvs, triangles, colors});
          lengths.push_back(length);
        });
    engine::waitForPool();
    engine.step();
  }

  std::vector<LineMesh> meshes;
  std::vector<float> lengths;
};

TEST_F(AreaLineRequestTest, AllLoopsComeInOneBand) {
  request(ring.keys(), MapAreaLineEnum::Broken);
  request({0, GameUtility::TerritoryPosToKey(1, 1)}, MapAreaLineEnum::Broken_Solid);
  EXPECT_EQ(lengths,
            (std::vector<float>{320, 160}));  // cells that meet in a corner have a loop each
  EXPECT_EQ(meshes[0].Vertix.size(), 100u);
  EXPECT_FLOAT_EQ(area(meshes[0].Vertix, meshes[0].Triangles), 639.744f);
  // The last pair ends the hole, 80 of 320. The third value is the length times the 0.5 passed by
  // request(), 320 * 0.5 = 160, and the fourth is 1 for a broken line but 0 for Broken_Solid
  // below.
  EXPECT_EQ(meshes[0].UVs.back(), (Vec4{0.25f, 0, 160, 1}));
  EXPECT_EQ(meshes[1].UVs.back(), (Vec4{0.5f, 0, 80, 0}));
  EXPECT_EQ(meshes[0].LineColor, std::vector(100, engine::Color{1, 0, 0, 1}));
  EXPECT_FLOAT_EQ(meshes[0].Vertix[0].y, 0.01f);
}

TEST_F(AreaLineRequestTest, WhatCannotBeBuiltCostsNobodyElse) {
  engine.expectError("AreaLineTools exception:");
  request(cell.keys(), MapAreaLineEnum::Solid, 5);  // four spans leave nothing of the side
  request({});
  ASSERT_EQ(meshes.size(), 1u);  // who waits for the first line is told that there is none
  EXPECT_TRUE(meshes[0].Vertix.empty());
  // An ordinary request must still be answered after the failure before it.
  request(cell.keys());
  EXPECT_EQ(meshes.size(), 2u);
  engine.expectError("a cell of land has the size 0");
  MapConfigManager::Instance()->TerritorySize = 0;
  request(cell.keys());
  // Back to a valid size, so that the next request meets only the cleared tools.
  MapConfigManager::Instance()->TerritorySize = 20;
  AreaLineTools::Clear();
  request(cell.keys());
  ASSERT_EQ(meshes.size(), 4u);
  EXPECT_TRUE(meshes[2].Vertix.empty() && meshes[3].Vertix.empty());
  EXPECT_TRUE(AreaLineTools::CalEdgePoints(cell.keys(), 0).empty());
}

// Where two loops of one land meet in a point, each keeps to its own cell.
TEST(AreaLineTools, LoopsThatMeetInAPointStayApart) {
  // A ring without one corner cell: the hole touches the outside there.
  Land open{"open", {{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}}};
  std::vector<EdgeData> edges = AreaLineTools::CalEdgePoints(open.keys(), 20);
  // Seven cells have 28 sides, and each of the 6 pairs of neighbours hides two of them, which
  // leaves 16.
  ASSERT_EQ(edges.size(), 16u);
  for (const EdgeData& edge : edges) {
    // NextEdge serves as an index, and PreEdge has to lead back, so the loops can be followed both
    // ways.
    const EdgeData& next = edges.at(edge.NextEdge);
    EXPECT_EQ(next.PreEdge, edge.Id);
    EXPECT_EQ(next.Begin, edge.End);
    // Cells 2,1 and 1,2 touch at 40,40, where two edges end and two begin, so the place alone does
    // not tell which one follows. Elsewhere the tile may change, as where a straight side runs on
    // into the neighbouring cell.
    EXPECT_TRUE(!(edge.End == Vec2{40, 40}) || next.BelongTileId == edge.BelongTileId);
  }
}

}  // namespace
}  // namespace client
