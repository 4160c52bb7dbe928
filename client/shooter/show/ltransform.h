#pragma once
#include <optional>
#include <vector>

#include "client/core/object.h"
#include "engine/motion/tween.h"
#include "engine/scene/transform.h"

namespace client::Vorn::ShootingGame {

// Place, rotation, scale and layer of an effect, also while its model is loading. The model takes
// all of them over when it comes, and follows every change from then on.
class LTransform : public Object {
 public:
  engine::Vec3 position() const;
  void position(engine::Vec3 value);
  engine::Quat rotation() const;
  void rotation(engine::Quat value);
  engine::Vec3 forward() const;
  void forward(engine::Vec3 value);
  engine::Vec3 localScale() const;
  void localScale(engine::Vec3 value);
  int layer() const;  // layer of the effect; 0 for the model's own
  void layer(int value);
  void SetPositionAndRotation(engine::Vec3 position, engine::Quat rotation);
  void SetActive(bool active);
  void SetParent(const Ref<engine::Transform>& parent, bool worldPositionStays);
  void BindTransform(const Ref<engine::Transform>& transform);
  // Moves the effect from its place over these points, each stretch in the same time. With
  // `looksAhead` the effect turns the way it moves.
  void DOPath(const std::vector<engine::Vec3>& path, float duration,
              const Delegate<void()>& completeBack);
  bool IsUnderWay() const;  // whether the effect is on its path
  // Keeps the effect at this distance from somebody, whichever way he turns, until it is put
  // elsewhere.
  void KeepBeside(const Ref<engine::Transform>& whom, engine::Vec3 apart);
  void PointAt(engine::Vec3 place);  // lets the effect point there, wherever it is carried
  void Follow();                     // moves the model along, once the characters have moved
  void Hold(bool on);                // stops the effect on its path, or lets it go on
  void Reset();
  // Moves the effect to another parent, at the same distance from that one. Does nothing if the
  // effect has left the first parent meanwhile.
  void MoveOver(const Ref<engine::Transform>& from, const Ref<engine::Transform>& to);
  // Gives the model to another LTransform. This one stays where it is, and ends its path there.
  void HandOver(const Ref<LTransform>& next);
  BOOST_DESCRIBE_CLASS(LTransform, (Object),
                       (_position, _rotation, _localScale, _localPostion, _localRotaion, _active,
                        _bindTransform, _parent, _layer, _doPathStartPos, _doPathTimeElapsed),
                       (), ())
  bool looksAhead = false;

 private:
  engine::Vec3 _position;
  Weak<engine::Transform> beside_;
  Weak<engine::Transform> _bindTransform, _parent;
  engine::Quat _rotation;
  engine::Vec3 _localScale = engine::Vec3::one;
  engine::Vec3 _localPostion;  // place and rotation below the parent
  engine::Quat _localRotaion;
  bool _active = true;
  engine::Vec3 apart_;  // the effect's distance from `beside_`
  std::optional<engine::Vec3> aim_;
  int _layer = 0, modelLayer_ = 0;
  engine::Vec3 _doPathStartPos;
  float _doPathTimeElapsed = 0;
  Ref<engine::Tween> tween_;
};

}  // namespace client::Vorn::ShootingGame
