#pragma once
#include "client/ui/panels/tweens/utween.h"
#include "engine/ui/graphic.h"

namespace client {

// Fades its object with everything below, or only its own graphic when it has no canvas group.
class TweenAlpha : public UTween {
 public:
  float fromAlpha = 0, toAlpha = 0;
  BOOST_DESCRIBE_CLASS(TweenAlpha, (UTween), (fromAlpha, toAlpha), (), ())

 protected:
  void wake() override;
  Ref<engine::Tween> InitializedTweener() override;
  Ref<engine::Tween> InitializedBackTweener() override;
  void setFromState() override;
  void SetToState() override;

 private:
  void FindPicture();
  float Alpha() const;
  void Show(float alpha);
  Ref<engine::Tween> FadeTo(float alpha);

  Weak<engine::CanvasGroup> group_;
  Weak<engine::Graphic> graphic_;
};

}  // namespace client
