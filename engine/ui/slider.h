#pragma once
#include "engine/ui/changes.h"
#include "engine/ui/selectable.h"

namespace engine {

// The direction in which the value of a slider or scrollbar grows.
enum class Growth { Right, Left, Up, Down };
BOOST_DESCRIBE_ENUM(Growth, Right, Left, Up, Down)

// A control whose value a finger drags along a rail.
class RailControl : public Selectable, public DragHandler {
 public:
  virtual float value() const { return value_; }
  virtual void setValue(float value) { set(value, true); }
  // Sets the value. Every change of it comes here.
  virtual void set(float value, bool tell);
  virtual float share() const { return value_; }  // how far the value is between its ends, 0 to 1
  virtual void setShare(float share) { setValue(share); }

  void onPointerDown(PointerEvent& event) override;
  void onInitializePotentialDrag(PointerEvent& event) override { event.dragDistance = 0; }
  bool takesDrags() const override { return answers(); }
  void onDrag(PointerEvent& event) override;
  void afterRead();

  Weak<Transform> handle;  // the handle moves with the value
  Growth growth = Growth::Right;
  CallbackList<void(float value)> onChanged;
  BOOST_DESCRIBE_CLASS(RailControl, (Selectable), (handle, growth, onChanged), (), (value_))

 protected:
  void show() override;
  // The nearest value that the control may have.
  virtual float allowed(float value) const = 0;
  virtual Ref<Transform> rail() const;  // the rail; none where no finger moves the control

  float size_ = 0;  // the handle's length as a share of the rail

 private:
  void follow(const PointerEvent& event);

  float value_ = 0;
  float grip_ = 0;  // how far from the handle's middle the finger holds it, as a share of the rail
  Changes<float> changes_;
};

// A control for a value between two ends.
class Slider : public RailControl {
 public:
  float share() const override;
  void setShare(float share) override { setValue(lerp(min_, max_, share)); }
  float min() const { return min_; }
  float max() const { return max_; }
  void setLimits(float min, float max);
  bool whole() const { return whole_; }  // whether the slider allows only whole numbers
  void setWhole(bool whole);

  Weak<Transform> fill;  // the filled part grows with the value
  std::string slip() const;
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

// Shows which part of something long is in view, and moves it. The value may lie beyond its
// ends for a while.
class Scrollbar : public RailControl {
 public:
  Scrollbar() { size_ = 0.2f; }

  float size() const { return size_; }  // the handle's length as a share of the rail
  void setSize(float size);
  // Whether a finger holds the bar: then nothing glides on that the bar moves.
  bool held() const { return state() == State::Pressed; }

  int steps = 0;  // places where the bar can stand; 0 lets it stand everywhere
  BOOST_DESCRIBE_CLASS(Scrollbar, (RailControl), (steps), (), (size_))

 protected:
  float allowed(float value) const override;
};

}  // namespace engine
