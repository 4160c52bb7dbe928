/*
 * Keeps the place, rotation, scale and layer of an effect, with or without a model. The setters
 * store a value here and pass it on to the bound model; while there is none, a parent carries the
 * place in its local coordinates. BindTransform brings the stored state to a new model, and
 * HandOver passes the model to another LTransform. DOPath and KeepBeside both build on position(),
 * and Follow has to be called again and again for the model to keep up with its companion and its
 * aim.
 */
#include "client/shooter/show/ltransform.h"

#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Transform;
using engine::Vec3;

// The first source that exists wins: the companion, then the model, then the parent, then the
// stored place.
Vec3 LTransform::position() const {
  LUA_GET(position);
  if (Ref<Transform> whom = beside_) return whom->position() + apart_;
  if (Ref<Transform> bound = _bindTransform) return bound->position();
  return _parent ? _parent->toWorld(_localPostion) : _position;
}
void LTransform::position(Vec3 value) {
  LUA_SET(position, value);
  // Whoever sets a place ends KeepBeside with it, and so does each step of a path.
  beside_ = none;
  _position = value;
  if (Ref<Transform> bound = _bindTransform) {
    bound->setPosition(value);
  } else if (_parent) {
    _localPostion = _parent->toLocal(value);
  }
}
Quat LTransform::rotation() const { LUA_GET(rotation, _rotation); }
void LTransform::rotation(Quat value) {
  LUA_SET(rotation, value);
  _rotation = value;
  if (Ref<Transform> bound = _bindTransform) {
    bound->setRotation(value);
  } else if (_parent) {
    _localRotaion = inverse(_parent->rotation()) * value;
  }
}
Vec3 LTransform::forward() const { LUA_GET(forward, _rotation * Vec3::forward); }
void LTransform::forward(Vec3 value) {
  LUA_SET(forward, value);
  rotation(engine::lookRotation(value));
}
Vec3 LTransform::localScale() const { LUA_GET(localScale, _localScale); }
void LTransform::localScale(Vec3 value) {
  LUA_SET(localScale, value);
  _localScale = value;
  if (Ref<Transform> bound = _bindTransform) bound->setLocalScale(value);
}
int LTransform::layer() const { LUA_GET(layer, _layer); }
void LTransform::layer(int value) {
  LUA_SET(layer, value);
  _layer = value;
  if (_bindTransform && value != _bindTransform->object()->layer()) {
    Utils::ChangeLayer(_bindTransform->object(), value, true);
  }
}

void LTransform::SetPositionAndRotation(Vec3 position, Quat rotation) {
  LUA_METHOD(SetPositionAndRotation, position, rotation);
  this->position(position);
  this->rotation(rotation);
}
void LTransform::SetActive(bool active) {
  LUA_METHOD(SetActive, active);
  _active = active;
  if (Ref<Transform> bound = _bindTransform) bound->object()->setActive(active);
}

void LTransform::SetParent(const Ref<Transform>& parent, bool worldPositionStays) {
  LUA_METHOD(SetParent, parent, worldPositionStays);
  if (Ref<Transform> bound = _bindTransform) {
    _parent = none;
    return bound->setParent(parent, worldPositionStays);
  }
  // Read before `_parent` changes, because position() may still go through the former parent.
  Vec3 place = position();
  _parent = parent;
  _localPostion = parent->toLocal(place);
  _localRotaion = inverse(parent->rotation()) * _rotation;
}

void LTransform::KeepBeside(const Ref<Transform>& whom, Vec3 apart) {
  LUA_METHOD(KeepBeside, whom, apart);
  position(whom->position() + apart);
  // Set only after the call of position(), which clears `beside_`.
  beside_ = whom;
  apart_ = apart;
}
void LTransform::PointAt(Vec3 place) {
  LUA_METHOD(PointAt, place);
  aim_ = place;
}
void LTransform::Follow() {
  LUA_METHOD(Follow);
  // Moves the model directly, since position(value) would end KeepBeside. The aim comes second, as
  // its direction depends on the place reached here.
  if (beside_ && _bindTransform) _bindTransform->setPosition(position());
  if (aim_) forward(*aim_ - position());
}

void LTransform::MoveOver(const Ref<Transform>& from, const Ref<Transform>& to) {
  LUA_METHOD(MoveOver, from, to);
  // A bound model knows its parent itself; SetParent clears `_parent` in that case.
  Ref<Transform> bound = _bindTransform, parent = bound ? bound->parent() : _parent.lock();
  if (parent != from || from == to) return;
  // Taken before the change of parent. With `from` at x = 1 and the effect at x = 3 the distance
  // is 2, so a `to` at x = 10 puts the effect at x = 12.
  Vec3 apart = position() - from->position();
  SetParent(to, true);
  position(to->position() + apart);
}

void LTransform::BindTransform(const Ref<Transform>& transform) {
  LUA_METHOD(BindTransform, transform);
  _bindTransform = transform;
  // Noted before the effect's layer is applied below, so that Reset and HandOver can give the
  // model its own layer back.
  modelLayer_ = transform->object()->layer();
  if (_parent) {
    transform->setParent(_parent);
    transform->setLocalPosition(_localPostion);
    transform->setLocalRotation(_localRotaion);
  } else {
    transform->setPosition(_position);
    transform->setRotation(_rotation);
  }
  transform->setLocalScale(_localScale);
  if (_layer > 0) layer(_layer);
  if (transform->object()->active() != _active) transform->object()->setActive(_active);
}

void LTransform::DOPath(const std::vector<Vec3>& path, float duration,
                        const Delegate<void()>& completeBack) {
  LUA_METHOD(DOPath, path, duration, completeBack);
  // Without points there is nothing to divide the time by, so the path counts as complete at once.
  if (path.empty()) return completeBack();
  _doPathStartPos = position();
  _doPathTimeElapsed = 0;
  // Holds the LTransform weakly, since its own `tween_` keeps this function and a strong Ref would
  // close a cycle.
  auto show = [self = Weak<LTransform>(this), path, duration](const float& seconds) {
    if (!self) return;
    self->_doPathTimeElapsed = seconds;
    float passed = engine::divide(seconds * path.size(), duration, static_cast<float>(path.size()));
    // With 4 points in 2 seconds, 0.625 seconds give 1.25: a quarter of the way from path[0] to
    // path[1]. At the end 4 is cut to segment 3, whose share is then 1, so the effect stops
    // exactly on the last point.
    size_t segment = std::min<size_t>(engine::toInt(passed), path.size() - 1);
    Vec3 from = segment == 0 ? self->_doPathStartPos : path[segment - 1], to = path[segment];
    self->position(lerp(from, to, std::min(passed - segment, 1.0f)));
    if (self->looksAhead && from != to) self->forward(normalized(to - from));
  };
  // The tween runs over seconds and not over places. It has to stay linear, or the stretches would
  // no longer take the same time.
  auto seconds = [self = Weak<LTransform>(this)] { return self ? self->_doPathTimeElapsed : 0; };
  tween_ = engine::tweenTo<float>(seconds, show, duration, duration)
               ->ease(engine::Ease::Linear)
               ->owner(ShootEffectManager::Instance())  // the path ends with the level
               ->onComplete(completeBack);
}

bool LTransform::IsUnderWay() const {
  LUA_METHOD(IsUnderWay);
  return tween_ && tween_->isActive();
}
void LTransform::Hold(bool on) {
  LUA_METHOD(Hold, on);
  if (tween_) on ? tween_->pause() : tween_->play();
}

void LTransform::Reset() {
  LUA_METHOD(Reset);
  beside_ = none;
  aim_.reset();
  looksAhead = false;
  _position = {};
  _rotation = Quat::identity;
  _localScale = {};
  _parent = none;
  // Has to come before `_layer` becomes 0, since a layer above 0 is the sign that the model's own
  // was replaced.
  if (_layer > 0) layer(modelLayer_);
  _layer = 0;
  kill(std::exchange(tween_, none));
}

void LTransform::HandOver(const Ref<LTransform>& next) {
  LUA_METHOD(HandOver, next);
  // Stores the place in the world while companion, parent and model can still tell it; afterwards
  // position() has only `_position` to go by.
  _position = position();
  _parent = beside_ = none;
  // Done while the model is still bound, because layer() could not reach it after the exchange
  // below.
  if (_layer > 0) layer(modelLayer_);
  next->_active = _active;
  next->modelLayer_ = modelLayer_;
  next->_bindTransform = std::exchange(_bindTransform, none);
}

}  // namespace client::Vorn::ShootingGame
