#pragma once
#include "client/core/object.h"
#include "engine/graphics/renderer.h"

namespace client::Vorn::ShootingGame {

// A line from who aims to where, whose end looks different when it lies beyond reach.
class ProcessLine : public engine::Component {
 public:
  void SetLineData(float length, float process);  // the share beyond reach

  float accuracy = 1;  // patterns to a unit of length
  BOOST_DESCRIBE_CLASS(ProcessLine, (engine::Component), (accuracy), (), ())
};

}  // namespace client::Vorn::ShootingGame
