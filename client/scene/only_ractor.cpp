/*
 * Drives a single model through transAgent, a transform proxy that keeps the actor's place,
 * rotation and scale whether or not there is a model. Apart from a local position, what the
 * transform setters are told reaches the proxy even without a model, and the getters read it back
 * from there. Update and SyncTRS carry changes of the proxy over to the model.
 */
#include "client/scene/only_ractor.h"

#include "engine/scene/scene_object.h"

namespace client {

using engine::Quat;
using engine::Transform;
using engine::Vec3;

OnlyRActor::OnlyRActor() { LUA_CONSTRUCTOR(OnlyRActor); }

Ref<Transform> OnlyRActor::target() const { LUA_GET(target, target_); }
// Only stores the model. A waiting handler is told by OnResLoaded, which is a call of its own.
void OnlyRActor::target(const Ref<Transform>& model) {
  LUA_SET(target, model);
  target_ = model;
}

bool OnlyRActor::IsResReady() const {
  LUA_METHOD(IsResReady);
  // Asks the virtual getter, so an override of it decides here too.
  return static_cast<bool>(target());
}

void OnlyRActor::SetResLoadedHandler(const Delegate<void()>& callBack) {
  LUA_METHOD(SetResLoadedHandler, callBack);
  onResLoaded_ = callBack;
  if (callBack && IsResReady()) OnResLoaded();
}
void OnlyRActor::OnResLoaded() {
  LUA_METHOD(OnResLoaded);
  onResLoaded_();
}

void OnlyRActor::Start() {
  LUA_METHOD(Start);
  Actor::Start();
  isVisible_ = true;
}

void OnlyRActor::Enable() {
  LUA_METHOD(Enable);
  Actor::Enable();
  SetVisible(true);
}

// The model is moved away and not switched off, so isVisible_ keeps its value. The earlier place
// isn't stored here, and a position has to be set again after Enable. The handler is forgotten as
// well.
void OnlyRActor::Disable() {
  LUA_METHOD(Disable);
  Actor::Disable();
  transAgent->position(inVisiblePos);  // the next update takes the model there
  onResLoaded_ = none;
}

void OnlyRActor::Update() {
  LUA_METHOD(Update);
  if (HasChanged(*transAgent) && target_) SyncTRS();
}

void OnlyRActor::SyncTRS() {
  LUA_METHOD(SyncTRS);
  transAgent->SyncTRS(target_, false);
}

void OnlyRActor::Destroy() {
  LUA_METHOD(Destroy);
  if (Ref<Transform> model = target(); model && !holdTarget) engine::destroy(model->object());
  children_.clear();
  parent_ = none;
  Actor::Destroy();
}

void OnlyRActor::SetTargetRoot(const Ref<Transform>& parent) {
  LUA_METHOD(SetTargetRoot, parent);
  if (Ref<Transform> model = target()) model->setParent(parent);
  parent_ = parent;
}
// With a model its actual parent counts, which other code may have changed since SetTargetRoot.
// Without one the answer is the remembered parent, or none if that has gone.
Ref<Transform> OnlyRActor::GetTargetRoot() const {
  LUA_METHOD(GetTargetRoot);
  Ref<Transform> model = target();
  return model ? model->parent() : parent_.lock();
}

void OnlyRActor::SetPosition(Vec3 pos, bool isLocal) {
  LUA_METHOD(SetPosition, pos, isLocal);
  if (!isLocal) {
    transAgent->position(pos);
    if (target_) SyncTRS();  // moves the model at once, with whatever else has changed
  } else if (target_) {
    // The model takes the local place first, because its parent decides which world place this is,
    // and the proxy then copies the result. Under an unturned, unscaled parent at x = 10, a local
    // x of 2 gives the proxy 12.
    target_->setLocalPosition(pos);
    transAgent->position(target_->position());
  }
}
Vec3 OnlyRActor::GetPosition() const {
  LUA_METHOD(GetPosition);
  return transAgent->position();
}

void OnlyRActor::SetRotation(Quat rot) {
  LUA_METHOD(SetRotation, rot);
  if (target_) target_->setRotation(rot);
  transAgent->rotation(rot);
}
Quat OnlyRActor::GetRotation() const {
  LUA_METHOD(GetRotation);
  return transAgent->rotation();
}

void OnlyRActor::SetLocalRotation(Quat rot) {
  LUA_METHOD(SetLocalRotation, rot);
  if (target_) target_->setLocalRotation(rot);
  transAgent->localRotation(rot);
}
Quat OnlyRActor::GetLocalRotation() const {
  LUA_METHOD(GetLocalRotation);
  return transAgent->localRotation();
}

void OnlyRActor::SetLocalScale(Vec3 scale) {
  LUA_METHOD(SetLocalScale, scale);
  if (target_) target_->setLocalScale(scale);
  transAgent->localScale(scale);
}
Vec3 OnlyRActor::GetLocalScale() const {
  LUA_METHOD(GetLocalScale);
  return transAgent->localScale();
}

Vec3 OnlyRActor::GetForward() const {
  LUA_METHOD(GetForward);
  return transAgent->forward();
}

void OnlyRActor::SetTargetName(const std::string& name) { LUA_METHOD(SetTargetName, name); }
void OnlyRActor::SetTransformName(const std::string& name) {
  LUA_METHOD(SetTransformName, name);
  if (Ref<Transform> model = target()) model->object()->setName(name);
}
std::string OnlyRActor::GetTargetName() const {
  LUA_METHOD(GetTargetName);
  return transformName_;
}

// Without a model only the flag is kept, and the base target setter doesn't apply it later.
void OnlyRActor::SetVisible(bool isVisible) {
  LUA_METHOD(SetVisible, isVisible);
  if (Ref<Transform> model = target()) model->object()->setActive(isVisible);
  isVisible_ = isVisible;
}

void OnlyRActor::SetLayer(int layer) {
  LUA_METHOD(SetLayer, layer);
  for (const Weak<Transform>& child : children_) {
    if (child) child->object()->setLayer(layer);
  }
}

void OnlyRActor::SetChild(const Ref<Transform>& child) {
  LUA_METHOD(SetChild, child);
  if (Ref<Transform> model = target()) child->setParent(model);
}

LUA_DESCRIBE(OnlyRActor);

}  // namespace client
