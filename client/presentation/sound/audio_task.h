#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Runs the routines of one layer, so that they can be stopped together. Does nothing by itself.
class AudioTask : public engine::Component {
 public:
  AudioTask();
  BOOST_DESCRIBE_CLASS(AudioTask, (engine::Component), (), (), ())

 protected:
  void start() override;
  void update() override;
};

// An empty component that stands for the sounds where the rules look for one.
class AudioManagerComponent : public engine::Component {
 public:
  BOOST_DESCRIBE_CLASS(AudioManagerComponent, (engine::Component), (), (), ())
};

}  // namespace client
