#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/ui/graphic.h"

namespace client {

// A chart with a line through given points, rings at both its ends, and an upright axis beside it.
class ULineChatGraph : public engine::Graphic {
 public:
  // Sets the line's points, from 0 to 1 across the area inside the margins.
  void SetPosData(const std::vector<engine::Vec2>& points);

  float offsetDis = 15;                            // the width of the chart's margins
  engine::Color lineColor{0, 1, 252 / 255.0f, 1};  // the colour of the axis
  std::vector<engine::Vec2> drawLines;  // the line's points, from the chart's lower left corner
  BOOST_DESCRIBE_CLASS(ULineChatGraph, (engine::Graphic), (offsetDis, lineColor, drawLines), (),
                       (points_))

 protected:
  void wake() override;
  void onResize() override;
  void buildMesh(engine::VertexHelper& mesh) override;

 private:
  void PlacePoints();

  std::vector<engine::Vec2> points_;  // the points as they were given, from 0 to 1
};

}  // namespace client
