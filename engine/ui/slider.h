#pragma once
#include "engine/ui/changes.h"
#include "engine/ui/selectable.h"

namespace engine {

// Where the value of a slider or bar grows.
enum class Growth { Right, Left, Up, Down };
BOOST_DESCRIBE_ENUM(Growth, Right, Left, Up, Down)

// A value that a finger drags along a rail.
class RailControl : public Selectable, public DragHandler {
 public:
  virtual float value() const { return value_; }
  virtual void setValue(float value) { set(value, true); }
  // Every change of the value comes here.
  virtual void set(float value, bool tell);
  virtual float share() const { return value_; }  // of the way from the lower end to the upper one
  virtual void setShare(float share) { setValue(share); }

  void onPointerDown(PointerEvent& event) override;
  void onInitializePotentialDrag(PointerEvent& event) override { event.dragDistance = 0; }
  bool takesDrags() const override { return answers(); }
  void onDrag(PointerEvent& event) override;
  void afterRead();

  Weak<Transform> handle;  // goes with the value
  Growth growth = Growth::Right;
  CallbackList<void(float value)> onChanged;
  BOOST_DESCRIBE_CLASS(RailControl, (Selectable), (handle, growth, onChanged), (), (value_))

 protected:
  void show() override;
  // The nearest value that it may have.
  virtual float allowed(float value) const = 0;
  virtual Ref<Transform> rail() const;  // none where no finger moves it

  float size_ = 0;  // of the handle, as a share of the rail

 private:
  void follow(const PointerEvent& event);

  float value_ = 0;
  float grip_ = 0;  // where the finger holds the handle, as a share of the way
  Changes<float> changes_;
};

// Between two ends.
class Slider : public RailControl {
 public:
  float share() const override;
  void setShare(float share) override { setValue(lerp(min_, max_, share)); }
  float min() const { return min_; }
  float max() const { return max_; }
  void setLimits(float min, float max);
  bool whole() const { return whole_; }  // only whole numbers
  void setWhole(bool whole);

  Weak<Transform> fill;  // grows with the value
  BOOST_DESCRIBE_CLASS(Slider, (RailControl), (fill), (), (min_, max_, whole_))

 protected:
  float allowed(float value) const override;
  Ref<Transform> rail() const override;
  void show() override;

 private:
  void stayWithin();

  float min_ = 0, max_ = 1;
  bool whole_ = false;
};

// Shows which part of something long is in view, and moves it. That may lie beyond its end for a while.
class Scrollbar : public RailControl {
 public:
  Scrollbar() { size_ = 0.2f; }

  float size() const { return size_; }  // of the handle, 0 to 1
  void setSize(float size);
  // By a finger, under which nothing glides on that it moves.
  bool held() const { return state() == State::Pressed; }

  int steps = 0;  // places where it can stand; 0 everywhere
  BOOST_DESCRIBE_CLASS(Scrollbar, (RailControl), (steps), (), (size_))

 protected:
  float allowed(float value) const override;
};

}  // namespace engine
