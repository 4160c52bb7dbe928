#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/ui/graphic.h"

namespace client {

// A line through given points, with rings at both ends, beside an upright axis.
class ULineChatGraph : public engine::Graphic {
 public:
  // From 0 to 1 across the area inside its margins.
  void SetPosData(const std::vector<engine::Vec2>& points);

  float offsetDis = 15;                            // the margins
  engine::Color lineColor{0, 1, 252 / 255.0f, 1};  // of the axis
  std::vector<engine::Vec2> drawLines;             // the points, from its lower left corner
  BOOST_DESCRIBE_CLASS(ULineChatGraph, (engine::Graphic), (offsetDis, lineColor, drawLines), (),
                       (points_))

 protected:
  void wake() override;
  void onResize() override;
  void buildMesh(engine::VertexHelper& mesh) override;

 private:
  void PlacePoints();

  std::vector<engine::Vec2> points_;  // as they were given
};

}  // namespace client
