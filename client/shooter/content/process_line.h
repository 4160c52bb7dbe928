#pragma once
#include "client/core/object.h"
#include "engine/graphics/renderer.h"

namespace client::Vorn::ShootingGame {

// A line from a skill's caster to its goal, whose end looks different when it lies beyond reach.
class ProcessLine : public engine::Component {
 public:
  void SetLineData(float length, float process);  // `process` is the share beyond reach

  float accuracy = 1;  // how many patterns the line has in a unit of length
  BOOST_DESCRIBE_CLASS(ProcessLine, (engine::Component), (accuracy), (), ())
};

}  // namespace client::Vorn::ShootingGame
