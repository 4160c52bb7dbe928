#pragma once
#include "client/core/object.h"
#include "client/core/singletons.h"
#include "engine/scene/component.h"

namespace client {

// A component of which the game uses one: the first that wakes. When none stands in the scene,
// `Instance` makes it, below a root object "Boot" that all scene singletons share. It survives
// scene changes. T's source file includes scene_singleton_bodies.h.
template <class T>
class SceneSingleton : public engine::Component {
 public:
  static Ref<T> Instance();
  // The component if there is one, for teardown, which must not build it anew.
  static Ref<T> InstanceIfAlive();

  void Startup();  // does nothing: asking for `Instance` has made the component
  virtual void Init();
  virtual void Dispose();
  void DestroySelf();
  BOOST_DESCRIBE_CLASS(SceneSingleton, (engine::Component), (), (), ())

 protected:
  void wake() override;

 private:
  static void Build();
  static void NeedBodies() {
    static_assert(HasBodies<SceneSingleton>,
                  "include client/core/scene_singleton_bodies.h in this source file");
  }

  static Weak<T> instance_;
};

}  // namespace client
