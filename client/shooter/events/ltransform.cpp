/*
 * Gives game logic a place, rotation, scale, layer and active flag that work with or without a
 * scene object behind them. Until BindTransform is called the values live in the fields, with
 * local ones beside them while there is a parent. Binding writes them to the scene transform; from
 * then on setters write through and position is read back from it. HandOver passes the scene
 * transform on to another LTransform, while Reset clears the values but keeps it bound.
 */
#include "client/shooter/events/ltransform.h"

#include "client/shooter/core/utils.h"
#include "client/shooter/events/shoot_effect_manager.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Transform;
using engine::Vec3;

Vec3 LTransform::position() const {
  LUA_GET(position);
  // The bound transform comes first, then the parent, then the field. An unbound object therefore
  // moves along with its parent, since its place is worked out from the local one at each call.
  if (Ref<Transform> bound = bindTransform_) {
    // isInWorld_ promises that the root's matrix is the identity, so the local position equals the
    // world position and can be used directly.
    return isInWorld_ ? bound->localPosition() : bound->position();
  }
  return parent_ ? parent_->toWorld(localPostion_) : position_;
}
void LTransform::position(Vec3 value) {
  LUA_SET(position, value);
  position_ = value;
  if (Ref<Transform> bound = bindTransform_) {
    isInWorld_ ? bound->setLocalPosition(value) : bound->setPosition(value);
  } else if (parent_) {
    localPostion_ = parent_->toLocal(value);
  }
}
Quat LTransform::rotation() const {
  LUA_GET(rotation);
  // Read from the field, unlike position: a turn made directly on the bound transform, or by the
  // parent, does not show here.
  return rotation_;
}
void LTransform::rotation(Quat value) {
  LUA_SET(rotation, value);
  rotation_ = value;
  if (bindTransform_) {
    bindTransform_->setRotation(value);
  } else if (parent_) {
    localRotaion_ = inverse(parent_->rotation()) * value;
  }
}
Vec3 LTransform::forward() const {
  LUA_GET(forward);
  return rotation_ * Vec3::forward;
}
void LTransform::forward(Vec3 value) {
  LUA_SET(forward, value);
  rotation(engine::lookRotation(value));
}
Vec3 LTransform::localScale() const {
  LUA_GET(localScale);
  return localScale_;
}
void LTransform::localScale(Vec3 value) {
  LUA_SET(localScale, value);
  localScale_ = value;
  if (bindTransform_) bindTransform_->setLocalScale(value);
}
int LTransform::layer() const {
  LUA_GET(layer);
  return layer_;
}
void LTransform::layer(int value) {
  LUA_SET(layer, value);
  layer_ = value;
  // Compared first, so that ChangeLayer is called only for a real change.
  if (bindTransform_ && value != bindTransform_->object()->layer()) {
    Utils::ChangeLayer(bindTransform_->object(), value, true);
  }
}

void LTransform::SetPositionAndRotation(Vec3 position, Quat rotation) {
  LUA_METHOD(SetPositionAndRotation, position, rotation);
  this->position(position);
  this->rotation(rotation);
}
void LTransform::SetActive(bool active) {
  LUA_METHOD(SetActive, active);
  active_ = active;
  if (bindTransform_) bindTransform_->object()->setActive(active);
}

void LTransform::SetParent(const Ref<Transform>& parent, bool worldPositionStays) {
  LUA_METHOD(SetParent, parent, worldPositionStays);
  // A new parent may be placed anywhere, so the shortcut is off until SetInWorld has checked its
  // root.
  isInWorld_ = false;
  if (Ref<Transform> bound = bindTransform_) {
    // Once bound, the scene transform carries the parent itself.
    parent_ = none;
    return bound->setParent(parent, worldPositionStays);
  }
  // Read before parent_ changes, so the world place is kept; worldPositionStays matters only for a
  // bound transform. From (5, 0, 0) under an unturned, unscaled parent at (2, 0, 0), the local
  // place becomes (3, 0, 0). The parent must not be null here.
  Vec3 place = position();
  parent_ = parent;
  localPostion_ = parent->toLocal(place);
  localRotaion_ = inverse(parent->rotation()) * rotation_;
}
void LTransform::SetInWorld(const Ref<Transform>& root) {
  LUA_METHOD(SetInWorld, root);
  SetParent(root, true);
  // Must follow SetParent, which clears the flag. The comparison is exact, because even a small
  // offset would make local and world positions differ.
  isInWorld_ = engine::ExactEqual()(root->localToWorld(), engine::Mat4::identity);
}

void LTransform::BindTransform(const Ref<Transform>& transform) {
  LUA_METHOD(BindTransform, transform);
  bindTransform_ = transform;
  // The model's own layer is noted before layer() below may change it; Reset and HandOver put it
  // back.
  modelLayer_ = transform->object()->layer();
  if (parent_) {
    transform->setParent(parent_);
    transform->setLocalPosition(localPostion_);
    transform->setLocalRotation(localRotaion_);
  } else {
    transform->setPosition(position_);
    transform->setRotation(rotation_);
  }
  transform->setLocalScale(localScale_);
  // A layer of 0 means none was chosen, and the model keeps its own.
  if (layer_ > 0) layer(layer_);
  if (transform->object()->active() != active_) transform->object()->setActive(active_);
}

void LTransform::DOPath(const std::vector<Vec3>& path, float duration,
                        const Delegate<void()>& completeBack) {
  LUA_METHOD(DOPath, path, duration, completeBack);
  // An empty path has no last point to go to, so it completes at once without a tween.
  if (path.empty()) return completeBack();
  doPathStartPos_ = position();
  doPathTimeElapsed_ = 0;
  // Holds the object weakly, so a running tween does not keep it alive and does nothing once it is
  // gone.
  auto show = [self = Weak<LTransform>(this), path, duration](const float& seconds) {
    if (!self) return;
    self->doPathTimeElapsed_ = seconds;
    // Each leg gets the same share of time, whatever its length. With 4 points, a duration of 2
    // and 0.75 seconds gone, 0.75 * 4 / 2 = 1.5: halfway from path[0] to path[1]. A duration of 0
    // gives the number of points, which leads straight to the last one.
    float passed = engine::divide(seconds * path.size(), duration, static_cast<float>(path.size()));
    size_t segment = engine::toInt(passed);
    if (segment >= path.size()) return self->position(path.back());
    Vec3 from = segment == 0 ? self->doPathStartPos_ : path[segment - 1];
    self->position(lerp(from, path[segment], passed - segment));
  };
  auto seconds = [self = Weak<LTransform>(this)] { return self ? self->doPathTimeElapsed_ : 0; };
  tween_ = engine::tweenTo<float>(seconds, show, duration, duration)
               ->owner(ShootEffectManager::Instance())  // it ends with the level
               ->onComplete(completeBack);
}

void LTransform::Reset() {
  LUA_METHOD(Reset);
  position_ = {};
  rotation_ = Quat::identity;
  localScale_ = {};
  parent_ = none;
  // Must come before layer_ is cleared, as the test depends on it.
  if (layer_ > 0) layer(modelLayer_);
  layer_ = 0;
  // A path still running would go on moving the object after the reset.
  kill(std::exchange(tween_, none));
}

void LTransform::HandOver(const Ref<LTransform>& next) {
  LUA_METHOD(HandOver, next);
  // Takes the last world place from the scene transform or the parent while they are still
  // attached, so that position() keeps answering with it afterwards.
  position_ = position();
  parent_ = none;
  // Done while the transform is still bound, so next receives the model on its own layer.
  if (layer_ > 0) layer(modelLayer_);
  isInWorld_ = false;
  next->active_ = active_;
  next->modelLayer_ = modelLayer_;
  // The transform passes over as it stands; the place, rotation and scale fields of next are not
  // applied to it.
  next->bindTransform_ = std::exchange(bindTransform_, none);
}

}  // namespace client::Vorn::ShootingGame
