/*
 * Describes a slide between two positions in the parent's space; UTween handles the plays, the
 * delay and the callbacks at the end.
 */
#pragma once
#include "client/ui/panels/tweens/utween.h"

namespace client {

// Moves it below its parent.
class TweenLocalPosition : public UTween {
 public:
  engine::Vec3 from, to;
  BOOST_DESCRIBE_CLASS(TweenLocalPosition, (UTween), (from, to), (), ())

 protected:
  Ref<engine::Tween> InitializedTweener() override;
  Ref<engine::Tween> InitializedBackTweener() override;
  void setFromState() override;
  void SetToState() override;
};

}  // namespace client
