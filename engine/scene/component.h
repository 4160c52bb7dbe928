#pragma once
#include <string>

#include "engine/base/entity.h"

namespace engine {

class CanvasElement;
class SceneObject;
class Transform;

// The parts of a frame that call components, in this order but for the first, which keeps its own pace. The camera
// has found its place by the end of the late updates: what has its place from what the camera shows comes after that.
enum class Pass { FixedStep, Update, Animation, LateUpdate, Follow };

// Base of what gives a scene object its behaviour. Made and put in place by SceneObject::add; until
// it wakes it is a complete C++ object with nothing to do.
class Component : public Entity {
 public:
  // None before it is added and after its object has gone.
  Ref<SceneObject> object() const;
  Ref<Transform> transform() const;
  std::string name() const override;
  void setName(const std::string& name) override;

  // The component's own switch.
  bool enabled() const { return enabled_; }
  void setEnabled(bool enabled);
  // Enabled, and its object active in the hierarchy.
  bool running() const { return running_; }

  // Itself, when it is an element of the user interface.
  virtual CanvasElement* canvasElement() { return nullptr; }
  BOOST_DESCRIBE_CLASS(Component, (Entity), (), (), ())

 protected:
  // The life of a component, in this order. Each call is guarded on its own.
  virtual void wake() {}       // once, when its object is first active
  virtual void onEnable() {}   // directly after waking, and at every later switching-on
  virtual void start() {}      // once, at the beginning of the next pass
  virtual void onDisable() {}  // switched off, its object inactive, or about to be destroyed
  virtual void onDestroy() {}  // last; not called when it never woke

  // Called once a frame (or fixed step) while it runs, if the class joined that pass.
  virtual void fixedUpdate() {}
  virtual void update() {}
  virtual void animate() {}  // writes poses, which late updates read
  virtual void lateUpdate() {}
  virtual void follow() {}  // what stands on the screen where the camera shows its owner

  virtual void onLayer() {}  // its object moved to another layer
  virtual void onPause(bool /*paused*/) {}
  virtual void onQuit() {}

  // A constructor names the passes that its class takes part in. All others cost nothing per frame.
  void join(Pass pass) { passes_ |= 1 << static_cast<int>(pass); }
  // Place within each pass: lower numbers first, equal ones by id.
  void setOrder(int order) { order_ = order; }

  void die() override;

 private:
  friend class SceneObject;
  friend class Transform;
  friend class Passes;
  friend class Loop;

  // Guarded; a failure costs this one call.
  template <class... A>
  void call(const char* place, void (Component::*callback)(A...), A... arguments);
  void logFailure(const char* place, const std::exception& failure);
  bool settled() const;
  // Wakes, enables or disables it, as its own switch and its object ask for.
  void settle();
  void callDestroyed();

  SceneObject* object_ = nullptr;
  int order_ = 0;
  uint8_t passes_ = 0;
  uint8_t listed_ = 0;  // the passes that have it on their lists
  enum class Life : uint8_t { New, Awake, Ending, Over } life_ = Life::New;
  bool enabled_ = true;
  bool running_ = false;
  bool started_ = false;
};

template <class... A>
void Component::call(const char* place, void (Component::*callback)(A...), A... arguments) {
  try {
    (this->*callback)(arguments...);
  } catch (const std::exception& failure) {
    logFailure(place, failure);
  }
}

}  // namespace engine
