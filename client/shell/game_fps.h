#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/scene/component.h"

namespace client {

// Measures the frame rate. While the rules want it, it also watches for a device that
// can't keep up, and tells everybody once.
class GameFPS : public engine::Component {
 public:
  DEFINE_NESTED_ENUM(FPSState, Normal, Overload)

  GameFPS();

  float FPS() const;
  FPSState CurFPSSate() const;

  // Begins and ends the watch for an overload. The rules tell below how many frames a
  // second is slow, and how many such seconds in a row are an overload.
  void EnterAnalysis();
  void ExistAnalysis();
  // True announces an overload, but not while the game saves power; false announces its end.
  void CalCurFpsState(bool flag);

  // Counts a frame.
  void CalFPS();

  static inline Weak<GameFPS> Instance;
  BOOST_DESCRIBE_CLASS(GameFPS, (engine::Component), (Instance), (), ())

 protected:
  void start() override;
  void update() override;
  void onPause(bool paused) override;

 private:
  void BeginAnalysis();
  bool IsSlowByIntention() const;
  void WatchSecond();

  // All times here are real time.
  static constexpr double _updateInterval = 0.5;  // seconds between two measurements
  double lastInterval_ = 0;
  int frames_ = 0;
  float fps_ = 0;

  bool isAnalysis_ = false;
  FPSState fpsState_ = FPSState::Normal;
  int analysisDelay_ = 10;
  float curDeviceOverloadFps_ = 30;
  int lastTotalFps_ = 0;  // frames in the present second
  double lastAnalysisTime_ = 0;
  int lowFpsTimes_ = 0;  // slow seconds in a row
};

}  // namespace client
