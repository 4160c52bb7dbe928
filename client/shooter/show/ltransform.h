#pragma once
#include <optional>
#include <vector>

#include "client/core/object.h"
#include "engine/motion/tween.h"
#include "engine/scene/transform.h"

namespace client::Vorn::ShootingGame {

// Where an effect is, also while its model is on its way. The model takes all of it over when it comes, and
// follows every change from then on.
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
  int layer() const;  // 0: the model's own
  void layer(int value);
  void SetPositionAndRotation(engine::Vec3 position, engine::Quat rotation);
  void SetActive(bool active);
  void SetParent(const Ref<engine::Transform>& parent, bool worldPositionStays);
  void BindTransform(const Ref<engine::Transform>& transform);
  // From where it is over these points, each in the same time. It may look where that leads.
  void DOPath(const std::vector<engine::Vec3>& path, float duration,
              const Delegate<void()>& completeBack);
  bool IsUnderWay() const;  // on its path
  // It stays so far from somebody, whichever way he turns, until it is put elsewhere.
  void KeepBeside(const Ref<engine::Transform>& whom, engine::Vec3 apart);
  void PointAt(engine::Vec3 place);  // from wherever it is carried
  void Follow();                     // its model does, once he has moved
  void Hold(bool on);                // there
  void Reset();
  // To another parent, where it is as far from that one. Not if it has been taken elsewhere.
  void MoveOver(const Ref<engine::Transform>& from, const Ref<engine::Transform>& to);
  // Its model goes to another one. This one stays where it is, and ends its path there.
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
  engine::Vec3 _localPostion;  // both below the parent
  engine::Quat _localRotaion;
  bool _active = true;
  engine::Vec3 apart_;  // from there
  std::optional<engine::Vec3> aim_;
  int _layer = 0, modelLayer_ = 0;
  engine::Vec3 _doPathStartPos;
  float _doPathTimeElapsed = 0;
  Ref<engine::Tween> tween_;
};

}  // namespace client::Vorn::ShootingGame
