/*
 * Keeps a component's callbacks in step with its own switch and its object's state. Switching and
 * destruction both go through settle(), which compares running_ with what is asked for and does
 * nothing when they agree. life_ only moves forward here, so waking and onDestroy each happen at
 * most once.
 */
#include "engine/scene/component.h"

#include "engine/base/log.h"
#include "engine/frame/loop.h"
#include "engine/frame/passes.h"
#include "engine/frame/routine.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/ui/pointer.h"

namespace engine {

Ref<SceneObject> Component::object() const { return Ref<SceneObject>(object_); }

Ref<Transform> Component::transform() const { return object_ ? object_->transform() : none; }

std::string Component::name() const { return object_ ? object_->name() : ownName(); }

void Component::setName(const std::string& name) {
  object_ ? object_->setName(name) : Entity::setName(name);
}

void Component::setEnabled(bool enabled) {
  requireMainThread();
  enabled_ = enabled;
  settle();
}

void Component::logFailure(const char* place, const std::exception& failure) {
  Log::exception(typeName(typeid(*this)) + "." + place + " of " + name(), failure);
}

bool Component::settled() const {
  bool active = object_ && object_->activeInHierarchy_;
  // Once the loop is quitting, a component that never woke is left asleep.
  bool mustWake = active && life_ == Life::New && !Loop::quitting();
  return !mustWake && running_ == (active && life_ == Life::Awake && enabled_);
}

void Component::settle() {
  if (settled()) return;
  if (life_ == Life::New) {
    life_ = Life::Awake;
    call("wake", &Component::wake);
    if (settled()) return;  // by waking, the component may have switched itself off or on
  }
  // Flipped before the callbacks, so that a setEnabled from inside one is judged against the new
  // state.
  running_ = !running_;
  if (running_) {
    Passes::add(*this);
    call("onEnable", &Component::onEnable);
  } else {
    Passes::someoneLeft();
    Pointers::letGo(*this);
    call("onDisable", &Component::onDisable);
  }
}

void Component::callDestroyed() {
  settle();  // a callback may destroy the tree while this component isn't switched off yet
  // Over is set before the callback, so a nested call finds it and doesn't run onDestroy again.
  Life before = std::exchange(life_, Life::Over);
  if (before == Life::Awake || before == Life::Ending) call("onDestroy", &Component::onDestroy);
}

void Component::die() {
  if (object_) {
    // Callbacks of a dying component may switch it on again: that counts no more.
    if (life_ == Life::New) life_ = Life::Over;
    // settled() wants a component running only while it is Awake, so from Ending it can only be
    // switched off.
    if (life_ == Life::Awake) life_ = Life::Ending;
    setEnabled(false);
    stopAll(*this);
    callDestroyed();
    if (object_) object_->detach(*this);
  }
  markGone();
}

}  // namespace engine
