#pragma once
#include <deque>
#include <mutex>
#include <optional>
#include <vector>

#include "client/core/object.h"
#include "engine/math/math.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(AreaLineEnum, Angle, Circle)  // a border's corners are sharp, or rounded

// `Broken_Solid` lines are broken near the ground and solid from high up.
BOOST_DEFINE_ENUM_CLASS(MapAreaLineEnum, Solid, Broken, Broken_Solid)

// One side of a cell that lies on the border. Such edges run clockwise around their land, seen from
// above. Points are x and z of the ground.
struct EdgeData {
  engine::Vec2 Begin, End;
  engine::Vec2 Normal;              // direction into the land
  int PreEdge = -1, NextEdge = -1;  // ids of the neighbours in its loop
  bool IsProcessed = false;         // some band runs along the edge
  int Id = 0;                       // the edge's place in the list of edges
  engine::Vec2 Forward;
  int BelongTileId = 0;  // key of the cell
};
BOOST_DESCRIBE_STRUCT(EdgeData, (),
                      (Begin, End, Normal, PreEdge, NextEdge, IsProcessed, Id, Forward,
                       BelongTileId))

// The band along a border.
struct LineMesh {
  std::vector<engine::Vec3> Vertix;
  // x and y run along the border and across it; then come the border's length in patterns, and 1
  // for broken lines.
  std::vector<engine::Vec4> UVs;
  std::vector<int> Triangles;
  std::vector<engine::Color> LineColor;
};
BOOST_DESCRIBE_STRUCT(LineMesh, (), (Vertix, UVs, Triangles, LineColor))

// Turns cells of the territory grid into the band just inside their border, on a worker.
class AreaLineTools {
 public:
  using LineCallback =
      Delegate<void(const std::vector<engine::Vec3>& vertices, const std::vector<int>& triangles,
                    const std::vector<engine::Vec4>& uvs, const std::vector<engine::Color>& colors,
                    float length)>;

  static void Init();
  static void Clear();  // requests that wait are never built
  // Calls back on the main thread, with the band and the length of the whole border. A request that
  // fails is logged, and calls back with an empty band.
  static void MakeAllianceAreaLine(AreaLineEnum areaLineEnum, MapAreaLineEnum lineStyle,
                                   const std::vector<int>& tileIds, float tiling, float span,
                                   engine::Color color, const LineCallback& callBack);

  // The steps of building a band. Edges know each other by their place in the list.
  static std::vector<EdgeData> CalEdgePoints(const std::vector<int>& tileIds, int tileSize);
  // Both add the band along the loop that an edge belongs to (area_line_tools_bands.cpp). Rounded
  // corners need the length of all loops together, and sides longer than four times the span.
  static void CreateLineMeshData(std::vector<EdgeData>& edges, int beginEdgeId, engine::Color color,
                                 float span, float height, LineMesh& mesh);
  static void CreateLineMeshWithCurve(std::vector<EdgeData>& edges, int beginEdgeId,
                                      engine::Color color, float span, float height,
                                      float outLineLength, LineMesh& mesh);
  // Adds the bands of all loops of a list: their inner corners stay sharp. Nobody uses this yet.
  static void CreateLineMeshWithInnerAngleOutterCurve(std::vector<EdgeData>& edges, float span,
                                                      float height,
                                                      std::vector<engine::Vec3>& vertices,
                                                      std::vector<int>& triangles,
                                                      std::vector<engine::Vec2>& uvs);

  // Where two lines cross, through two points each; zero for parallel ones.
  static engine::Vec2 IntersectionPointOfLines(engine::Vec2 a1, engine::Vec2 a2, engine::Vec2 b1,
                                               engine::Vec2 b2);
  // Points on an edge, at the distance `span` from its ends.
  static void CreateBezierPoint(EdgeData edge, Out<engine::Vec2> begin, Out<engine::Vec2> end,
                                float span);
  static void CreateBezierPoint(engine::Vec2 dir, engine::Vec2& point, float span);
  static void CreateBezierPoint_Begin(EdgeData edge, Out<engine::Vec2> begin, float span);
  static void CreateBezierPoint_End(EdgeData edge, Out<engine::Vec2> end, float span);
  // count + 1 points of an arc between two directions along the axes.
  static std::vector<engine::Vec2> MakeBezierCurvePoints(engine::Vec2 startPos, engine::Vec2 endPos,
                                                         engine::Vec2 startTangentN,
                                                         engine::Vec2 endTangentN, int count);
  BOOST_DESCRIBE_CLASS(AreaLineTools, (), (), (), ())

 private:
  struct LineData {
    AreaLineEnum areaLineEnum;
    MapAreaLineEnum mapAreaLineEnum;
    std::vector<int> tileIds;
    int tileSize;  // side of a cell, in world units
    float tiling, span;
    engine::Color color;
    LineCallback callBack;
  };

  static void ProcessSpawnLineQueue();
  static std::optional<LineData> TakeLineData();
  static void CreateAreaLine(LineData line);

  static inline std::mutex lock_;
  // Requests that wait; none: nothing is built.
  static inline std::optional<std::deque<LineData>> spawnLineData_;
};

}  // namespace client
