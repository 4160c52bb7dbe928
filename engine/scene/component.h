#pragma once
#include <string>

#include "engine/base/entity.h"
#include "engine/base/turn.h"

namespace engine {

class CanvasElement;
class SceneObject;
class Transform;

// The parts of a frame that call components, in this order but for the first, which keeps its own
// pace. The camera has found its place by the end of the late updates. Whatever gets its place from
// what the camera shows comes after that.
enum class Pass { FixedStep, Update, Animation, LateUpdate, Follow };

// Base of what gives a scene object its behaviour. SceneObject::add makes a component and puts it
// in place; until it wakes it is a complete C++ object with nothing to do.
class Component : public Entity {
 public:
  // The object that the component belongs to. None before it is added and after its
  // object has gone.
  Ref<SceneObject> object() const;
  Ref<Transform> transform() const;
  std::string name() const override;
  void setName(const std::string& name) override;

  // The component's own switch, whatever its object's says.
  bool enabled() const { return enabled_; }
  void setEnabled(bool enabled);
  // Whether the component is enabled and its object active in the hierarchy.
  bool running() const { return running_; }

  // The component itself, when it is an element of the user interface; else nothing.
  virtual CanvasElement* canvasElement() { return nullptr; }
  BOOST_DESCRIBE_CLASS(Component, (Entity), (), (), ())

 protected:
  // The life of a component: these are called in this order. When one of them fails, the others are
  // called all the same.
  virtual void wake() {}      // called once, when the component's object is first active
  virtual void onEnable() {}  // called directly after waking, and at every later switching-on
  virtual void start() {}     // called once, at the beginning of the pass after waking
  // Called when the component is switched off, its object inactive, or soon destroyed.
  virtual void onDisable() {}
  virtual void onDestroy() {}  // called last, and not when the component never woke

  // Called once a frame (or fixed step) while the component runs, if its class joined that pass.
  virtual void fixedUpdate() {}
  virtual void update() {}
  virtual void animate() {}  // called for components to write poses, which late updates read
  virtual void lateUpdate() {}
  virtual void follow() {}  // places what stands on the screen where the camera shows its owner

  virtual void onLayer() {}  // the component's object moved to another layer
  virtual void onPause(bool /*paused*/) {}
  virtual void onQuit() {}

  // To be called in a constructor, for each pass that the class takes part in. All other passes
  // cost nothing per frame.
  void join(Pass pass) { passes_ |= 1 << static_cast<int>(pass); }
  // The component's place within each pass: lower numbers first, equal ones by id.
  void setOrder(int order) { order_ = order; }

  void die() override;

 private:
  friend class SceneObject;
  friend class Transform;
  friend class Passes;
  friend class Loop;

  // Calls back into the component. A failure is logged, and costs only this one call.
  template <class... A>
  void call(const char* place, void (Component::*callback)(A...), A... arguments);
  void logFailure(const char* place, const std::exception& failure);
  bool settled() const;
  // Wakes, enables or disables the component, as its own switch and its object ask for.
  void settle();
  void callDestroyed();

  SceneObject* object_ = nullptr;
  int order_ = 0;
  uint8_t passes_ = 0;
  uint8_t listed_ = 0;  // passes that have the component on their lists
  enum class Life : uint8_t { New, Awake, Ending, Over } life_ = Life::New;
  bool enabled_ = true;
  bool running_ = false;
  bool started_ = false;
};

template <class... A>
void Component::call(const char* place, void (Component::*callback)(A...), A... arguments) {
  Turn turn;
  try {
    (this->*callback)(arguments...);
  } catch (const std::exception& failure) {
    logFailure(place, failure);
  }
}

}  // namespace engine
