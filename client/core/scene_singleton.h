#pragma once
#include "client/core/object.h"
#include "engine/scene/scene.h"

namespace client {

// A component of which the game uses one: the first that wakes. When none stands in the scene,
// `Instance` makes it, below a root object "Boot" that all of these share. It survives scene
// changes.
template <class T>
class SceneSingleton : public engine::Component {
 public:
  static Ref<T> Instance() {
    LUA_STATIC_GET(SceneSingleton, Instance);
    if (!instance_) instance_ = engine::findComponent<T>();
    if (!instance_) Build();
    return instance_;
  }
  // For teardown, which must not build it anew.
  static Ref<T> InstanceIfAlive() {
    LUA_STATIC(SceneSingleton, InstanceIfAlive);
    return instance_;
  }

  void Startup() { LUA_METHOD(Startup); }  // asking for `Instance` has done it all
  virtual void Init() { LUA_METHOD(Init); }
  virtual void Dispose() { LUA_METHOD(Dispose); }
  void DestroySelf() {
    LUA_METHOD(DestroySelf);
    Dispose();
    instance_ = none;
    engine::destroyNow(object());  // so that the next `Instance` is another
  }
  BOOST_DESCRIBE_CLASS(SceneSingleton, (engine::Component), (), (), ())

 protected:
  void wake() override {
    LUA_METHOD(wake);
    if (!instance_) instance_ = Weak<T>(static_cast<T*>(this));
    engine::keep(object());
    Init();
  }

 private:
  static void Build() {
    LUA_STATIC(SceneSingleton, Build);
    std::string name = engine::typeName(typeid(T));
    Ref<engine::SceneObject> own = engine::createObject(name.substr(name.rfind(':') + 1));
    instance_ = own->add<T>();
    Ref<engine::SceneObject> boot = engine::findObject("Boot");
    if (!boot) {
      boot = engine::createObject("Boot");
      engine::keep(boot);
    }
    own->transform()->setParent(boot->transform());
  }

  static inline Weak<T> instance_;
};

}  // namespace client
