#pragma once
#include <string>

#include "client/assets/held_asset.h"
#include "engine/assets/template.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace client {

// Stands on an object from which glowing tails fly to the place where a reward is
// collected. The object goes with its last tail, or at once if there is none, or with
// the panel. The rules hear of the end once.
class RewardFlight : public engine::Component {
 public:
  // Plays a burst, after which the object's own parts soon hide and the tails leave.
  void BurstOut(const std::string& baoPath, const std::string& tailPath, float hideIconTime);
  void SendTails(const std::string& tailPath);
  void End();

  engine::Vec3 from, to;
  float ctrlAngle = 0;  // degrees between the tails' curves and the straight line
  float tailMoveTime = 0, tailDelayTime = 0;  // seconds of a flight, and between two tails
  bool isThreefold = false;                   // a third tail flies straight between two on curves
  std::string arriveSoundPath;
  // `finishCb` is called when the last tail arrives, `tailCb` for each one before.
  Delegate<void()> tailCb, finishCb;
  BOOST_DESCRIBE_CLASS(RewardFlight, (engine::Component),
                       (from, to, ctrlAngle, tailMoveTime, tailDelayTime, isThreefold,
                        arriveSoundPath, tailCb, finishCb),
                       (), ())

 protected:
  void onDestroy() override;

 private:
  bool OnBurst(const Ref<engine::Template>& burst);
  bool OnTail(const Ref<engine::Template>& tail);
  void SendTail(const Ref<engine::Template>& tail, engine::Vec3 control, float delay,
                const Delegate<void()>& arrived);
  void ArriveTail();
  void ArriveLast();

  HeldAsset burst_, tail_;
  bool isOver_ = false;
};

}  // namespace client
