#pragma once
#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "engine/base/callback.h"
#include "engine/graphics/camera.h"
#include "engine/motion/ease.h"
#include "engine/scene/transform.h"

namespace engine {

BOOST_DEFINE_ENUM_CLASS(Repeat, Restart, Yoyo, Incremental)

// Takes a value from where it is to somewhere else, over game time. A tween whose owner is part of
// a screen, and so a rectangle, also plays while a menu pauses the game. Tweens play by themselves
// from the frame's next step of tweens on. They run in order of creation, so of two on one value
// the later one wins. When its owner is destroyed a tween ends without a word. Once it has ended it
// is gone: its handle answers "not active", and calls do nothing.
//
//   moveTo(transform, place, 0.5f)->ease(Ease::Linear)->onComplete(done);
class Tween : public Object {
 public:
  // Settings of a tween, to be made before it first runs. Each answers the tween.
  Ref<Tween> delay(float seconds);
  Ref<Tween> ease(Ease ease);
  Ref<Tween> loops(int rounds, Repeat how = Repeat::Restart);  // -1 repeats the tween without end
  Ref<Tween> owner(const Ref<Entity>& owner);
  Ref<Tween> byRealTime();  // the tween also plays while a menu pauses or slows the game
  Ref<Tween> onStart(Callback<void()> callback);
  Ref<Tween> onStep(Callback<void()> callback);
  Ref<Tween> onComplete(Callback<void()> callback);

  void play() { paused_ = false; }
  void pause() { paused_ = true; }
  virtual void restart();  // the tween's delay begins anew, too
  // Shows the value that the tween has at this moment, and pauses it there. Reaching the end counts
  // as completing.
  void goTo(float seconds);

  // How long the tween has played, in seconds. A start callback sees 0, or the moment to which the
  // tween was sent.
  float position() const { return time_; }
  bool isActive() const { return active_; }
  bool isPlaying() const { return active_ && !paused_; }
  bool done() const { return !active_; }  // routines can wait for a tween by this name
  BOOST_DESCRIBE_CLASS(Tween, (Object), (), (), ())

 protected:
  explicit Tween(float duration) : duration_(secondsOf(duration)) {}
  // Times without end, or that are no number, count as 0: somebody has divided by a speed of 0.
  static float secondsOf(float time) { return std::isfinite(time) ? std::max(0.0f, time) : 0; }

  // Reads the value from which the tween starts, when it first runs after its delay.
  virtual void begin() = 0;
  // Shows the value at a share of the way; above 1 in later rounds that go on where the
  // last one ended.
  virtual void show(float way) = 0;
  virtual void showMoment(int round, float share);
  virtual float duration() const { return duration_; }

 private:
  friend class Sequence;
  friend struct Tweens;
  friend void kill(const Ref<Tween>& tween, bool complete);
  friend void stepTweens();

  float total() const;
  bool abandoned() const { return owned_ && !owner_; }
  // Whether the sequence that the tween belongs to may play it.
  bool mayPlay() const { return !paused_ && !killed_ && !abandoned(); }
  void step(float seconds);
  void send(float time);  // shows a moment at once, without playing the way there
  void seek(float time);
  void complete();
  virtual void end();

  float duration_;
  Ease ease_ = Ease::Default;
  int rounds_ = 1;
  Repeat repeat_ = Repeat::Restart;
  float delay_ = 0, waited_ = 0, time_ = 0;
  bool active_ = true, paused_ = false, begun_ = false;
  bool sent_ = false;
  bool inSequence_ = false, killed_ = false;
  bool owned_ = false, byRealTime_ = false;
  Weak<Entity> owner_;
  Callback<void()> onStart_, onStep_, onComplete_;
};

// Tweens, pauses and callbacks on one line of time. Tweens in a sequence keep their own callbacks,
// and play only with it: a paused one plays from then on, too, and an endless one plays once.
class Sequence final : public Tween {
 public:
  Sequence() : Tween(0) {}
  void restart() override;

  Ref<Sequence> insert(float at, const Ref<Tween>& tween);
  Ref<Sequence> append(const Ref<Tween>& tween);  // adds the tween at the sequence's present end
  Ref<Sequence> appendInterval(float seconds);
  Ref<Sequence> insertCallback(float at, Callback<void()> callback);
  Ref<Sequence> appendCallback(Callback<void()> callback);
  BOOST_DESCRIBE_CLASS(Sequence, (Tween), (), (), ())

 protected:
  void begin() override {}
  void show(float) override {}
  void showMoment(int round, float share) override;
  float duration() const override { return length_; }

 private:
  struct Item {
    float at;
    Ref<Tween> tween;
    Callback<void()> callback;
    bool over = false;
  };
  void add(Item item);
  void showRound(int round, float share);
  void showForth(float time);
  void showBack(float time);
  void play(Tween& tween, float time);
  void end() override;

  std::vector<Item> items_;  // parts of the sequence in order of time
  float length_ = 0;
  int round_ = 0;
};
Ref<Sequence> sequence();

// Ends a tween: as it stands and without a callback, or at its end with the callback. The
// tween may be none.
void kill(const Ref<Tween>& tween, bool complete = false);
// Ends all tweens of an owner.
void killAll(const Ref<Entity>& owner);

namespace detail {

template <class T>
class ValueTween final : public Tween {
 public:
  ValueTween(std::function<T()> get, std::function<void(const T&)> set, const T& to, float duration)
      : Tween(duration), get_(std::move(get)), set_(std::move(set)), to_(to) {}

 protected:
  void begin() override { from_ = get_(); }
  void show(float way) override { set_(way == 1 ? to_ : lerpUnclamped(from_, to_, way)); }

 private:
  std::function<T()> get_;
  std::function<void(const T&)> set_;
  T from_{}, to_;
};

Ref<Tween> launch(const Ref<Tween>& tween);

}  // namespace detail

// Makes a tween of any float, vector or colour that can be read and set.
template <class T>
Ref<Tween> tweenTo(std::function<T()> get, std::function<void(const T&)> set,
                   const std::type_identity_t<T>& to, float duration) {
  return detail::launch(New<detail::ValueTween<T>>(std::move(get), std::move(set), to, duration));
}

// Tweens of transforms and cameras. The transform or camera is the owner.
Ref<Tween> moveTo(const Ref<Transform>& what, const Vec3& position, float duration);
Ref<Tween> moveLocalTo(const Ref<Transform>& what, const Vec3& position, float duration);
Ref<Tween> moveAnchoredTo(const Ref<Transform>& what, const Vec2& position, float duration);
Ref<Tween> sizeTo(const Ref<Transform>& what, const Vec2& size, float duration);
Ref<Tween> scaleTo(const Ref<Transform>& what, const Vec3& scale, float duration);
// Turn a transform by degrees: the shortest way to a rotation in the world or below the parent, or
// by angles added to the local ones.
Ref<Tween> turnTo(const Ref<Transform>& what, const Vec3& degrees, float duration);
Ref<Tween> turnLocalTo(const Ref<Transform>& what, const Vec3& degrees, float duration);
Ref<Tween> turnLocalBy(const Ref<Transform>& what, const Vec3& degrees, float duration);
Ref<Tween> fieldOfViewTo(const Ref<Camera>& what, float degrees, float duration);

// Moves a transform from where it stands through all points at an even speed, in straight
// lines or one curve.
struct PathOptions {
  bool curved = false;
  bool turns = false;  // the transform looks where it goes
};
Ref<Tween> moveAlong(const Ref<Transform>& what, std::vector<Vec3> points, float duration,
                     PathOptions options = {});
// Moves a transform along straight lines, while it looks at the point where it will be after a
// further share of the whole way.
Ref<Tween> moveLookingAhead(const Ref<Transform>& what, std::vector<Vec3> points, float duration,
                            float ahead);

// How a transform shakes, or swings back from a blow. Both end exactly where they began. The
// strength is for each axis; `vibrato` counts the swings in a second.
struct Shaking {
  Vec3 strength;
  int vibrato = 10;
  float randomness = 90;  // degrees by which each swing may leave the line of the last one
  float elasticity = 1;   // how far a blow swings to the other side
  bool fadesOut = true;
};
Ref<Tween> shakePosition(const Ref<Transform>& what, float duration, const Shaking& shaking);
Ref<Tween> punchScale(const Ref<Transform>& what, float duration, const Shaking& shaking);

// Moves all tweens on by a frame. The frame loop calls this.
void stepTweens();

// How many tweens and sequences the game expects to run at once.
struct TweenCapacity {
  int tweens = 200, sequences = 50;
};
inline TweenCapacity tweenCapacity;

}  // namespace engine
