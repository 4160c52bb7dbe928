#pragma once
#include "client/core/object.h"
#include "engine/motion/tween.h"
#include "engine/ui/graphic.h"

namespace client {

// Plays one fixed animation of its own object while the component is enabled. It takes no part in
// the groups of panels.
class TweenBase : public engine::Component {
 public:
  virtual void Play() = 0;
  virtual void Kill();  // stops the animation where it is, without a callback

  float duration = 0, delay = 0;  // length and delay of the animation, in seconds
  engine::Ease ease = engine::Ease::Default;
  bool IsAwakePlay = false;  // plays each time that the component is enabled
  BOOST_DESCRIBE_CLASS(TweenBase, (engine::Component), (duration, delay, ease, IsAwakePlay), (), ())

 protected:
  void onEnable() override;
  void onDisable() override;
  // Starts an animation in place of the last one.
  void Launch(const Ref<engine::Tween>& tween);

 private:
  Ref<engine::Tween> tween_;
};

class TweenLocalPos : public TweenBase {
 public:
  void Play() override;
  void SetAction(const Delegate<void()>& callback);

  engine::Vec3 start, end;
  Delegate<void()> callBack;  // called once, at the end of the animation
  BOOST_DESCRIBE_CLASS(TweenLocalPos, (TweenBase), (start, end, callBack), (), ())
};

// Changes a graphic's colour.
class TweenToAlpha : public TweenBase {
 public:
  void Play() override;

  float start = 0, end = 0;
  BOOST_DESCRIBE_CLASS(TweenToAlpha, (TweenBase), (start, end), (), ())
};

class TweenToScale : public TweenBase {
 public:
  TweenToScale();
  void Play() override;

  float start = 0, end = 0;
  engine::Repeat loopType = engine::Repeat::Restart;
  int loopCount = 0;          // how often the animation plays; -1 for without end
  Delegate<void()> finishCb;  // called once, at the end of the animation
  BOOST_DESCRIBE_CLASS(TweenToScale, (TweenBase), (start, end, loopType, loopCount, finishCb), (),
                       ())
};

}  // namespace client
