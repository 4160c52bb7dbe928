#pragma once
#include "engine/ui/changes.h"
#include "engine/ui/selectable.h"

namespace engine {

// Where the value of a slider or bar grows.
enum class Growth { Right, Left, Up, Down };
BOOST_DESCRIBE_ENUM(Growth, Right, Left, Up, Down)

// A value between two ends, which a finger drags.
class Slider : public Selectable, public DragHandler {
 public:
  virtual float value() const { return value_; }
  virtual void setValue(float value) { set(value, true); }
  float share() const;  // of the way from the lower end to the upper one
  void setShare(float share) { setValue(lerp(min_, max_, share)); }
  float min() const { return min_; }
  float max() const { return max_; }
  void setLimits(float min, float max);
  bool whole() const { return whole_; }  // only whole numbers
  void setWhole(bool whole);

  void onPointerDown(PointerEvent& event) override;
  void onInitializePotentialDrag(PointerEvent& event) override { event.dragDistance = 0; }
  bool takesDrags() const override { return answers(); }
  void onDrag(PointerEvent& event) override;
  void afterRead();

  Weak<Transform> fill;    // grows with the value
  Weak<Transform> handle;  // goes with it
  Growth growth = Growth::Right;
  CallbackList<void(float value)> onChanged;
  BOOST_DESCRIBE_CLASS(Slider, (Selectable), (fill, handle, growth, onChanged), (),
                       (min_, max_, whole_, value_))

 protected:
  void onEnable() override;
  // Every change of the value comes here.
  virtual void set(float value, bool tell);
  // The nearest value that it may have.
  virtual float allowed(float value) const;

 private:
  void stayWithin();
  void follow(const PointerEvent& event);
  void show();

  float min_ = 0, max_ = 1;
  bool whole_ = false;
  float value_ = 0;
  float grip_ = 0;  // where the finger holds the handle, as a share of the way
  Changes<float> changes_;
};

// Shows which part of something long is in view, and moves it.
class Scrollbar : public Selectable, public DragHandler {
 public:
  virtual float value() const { return value_; }
  virtual void setValue(float value) { set(value, true); }
  float size() const { return size_; }  // of the handle, 0 to 1
  void setSize(float size);
  virtual void set(float value, bool tell);
  // By a finger, under which nothing glides on that it moves.
  bool held() const { return state() == State::Pressed; }

  void onPointerDown(PointerEvent& event) override;
  void onInitializePotentialDrag(PointerEvent& event) override { event.dragDistance = 0; }
  bool takesDrags() const override { return answers(); }
  void onDrag(PointerEvent& event) override;
  void afterRead();

  Weak<Transform> handle;
  Growth growth = Growth::Right;
  int steps = 0;  // places where it can stand; 0 everywhere
  CallbackList<void(float value)> onChanged;
  BOOST_DESCRIBE_CLASS(Scrollbar, (Selectable), (handle, growth, steps, onChanged), (),
                       (value_, size_))

 protected:
  void onEnable() override;

 private:
  void follow(const PointerEvent& event);
  void show();

  float value_ = 0, size_ = 0.2f;
  float grip_ = 0;
  Changes<float> changes_;
};

}  // namespace engine
