#pragma once
#include "client/core/object.h"
#include "engine/ui/graphic.h"

namespace client {

// A pie chart of two parts, one of them pulled out, over their shadows.
class UPieChatGraph : public engine::Graphic {
 public:
  // Sets the share of the part that is pulled out, from 0 to 1, and both colours.
  void setRateAngle(float rate, const engine::Color& sectorColor, const engine::Color& otherColor);

  float offsetDis = 15;           // the width of the chart's margins
  float sectorOffsetRadius = 10;  // how far the one part of the pie is pulled out
  float shadowOffset = 5;
  engine::Color sectorColor{1, 0, 0, 1};
  engine::Color otherColor{1, 235 / 255.0f, 4 / 255.0f, 1};
  engine::Color shadowColor{0, 0, 0, 30 / 255.0f};
  float smoothness = 20;  // the length of a step on the pie's circle
  int drawAngle = 45;     // degrees of the part of the pie that is pulled out
  BOOST_DESCRIBE_CLASS(UPieChatGraph, (engine::Graphic),
                       (offsetDis, sectorOffsetRadius, shadowOffset, sectorColor, otherColor,
                        shadowColor, smoothness, drawAngle),
                       (), ())

 protected:
  void wake() override;
  void buildMesh(engine::VertexHelper& mesh) override;

 private:
  float otherAngle_ = 0;
  engine::Vec2 sectorPos_, shadowOffsetPos_;
};

}  // namespace client
