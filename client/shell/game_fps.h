#pragma once
#include "client/core/object.h"
#include "engine/component.h"

namespace client {

// Measures the frame rate.
class GameFPS : public engine::Component {
 public:
  GameFPS();

  float FPS() const;
  // Ends the watch for an overloaded device, which nothing starts yet.
  void ExistAnalysis();

  static inline Weak<GameFPS> Instance;
  BOOST_DESCRIBE_CLASS(GameFPS, (engine::Component), (Instance), (), ())

 protected:
  void start() override;
  void update() override;

 private:
  double _lastInterval = 0;  // real time at which counting began
  int _frames = 0;
  float _fps = 0;
};

}  // namespace client
