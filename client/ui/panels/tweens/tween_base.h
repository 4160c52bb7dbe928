#pragma once
#include "client/core/object.h"
#include "engine/motion/tween.h"
#include "engine/ui/graphic.h"

namespace client {

// Plays one fixed animation of its own object while it is enabled. It takes no part in groups.
class TweenBase : public engine::Component {
 public:
  virtual void Play() = 0;
  virtual void Kill();  // where it is, without a callback

  float duration = 0, delay = 0;  // seconds
  engine::Ease ease = engine::Ease::Default;
  bool IsAwakePlay = false;  // each time that it is enabled
  BOOST_DESCRIBE_CLASS(TweenBase, (engine::Component), (duration, delay, ease, IsAwakePlay), (), ())

 protected:
  void onEnable() override;
  void onDisable() override;
  // In place of the last one.
  void Launch(const Ref<engine::Tween>& tween);

 private:
  Ref<engine::Tween> tween_;
};

class TweenLocalPos : public TweenBase {
 public:
  void Play() override;
  void SetAction(const Delegate<void()>& callback);

  engine::Vec3 start, end;
  Delegate<void()> callBack;  // once, at the end
  BOOST_DESCRIBE_CLASS(TweenLocalPos, (TweenBase), (start, end, callBack), (), ())
};

// Of a graphic's colour.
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
  int loopCount = 0;          // -1: without end
  Delegate<void()> finishCb;  // once, at the end
  BOOST_DESCRIBE_CLASS(TweenToScale, (TweenBase), (start, end, loopType, loopCount, finishCb), (),
                       ())
};

}  // namespace client
