#pragma once
#include "client/core/object.h"
#include "client/presentation/springs/collider_info.h"
#include "engine/scene/component.h"

namespace client {

// A sphere or capsule on a bone of a model, which keeps the particles of spring bones out, or in.
class DynamicBoneColliderJob : public engine::Component {
 public:
  enum class Direction { X, Y, Z };
  enum class Bound { Outside, Inside };

  // Hands the settings on. They count from the next time that the collider is switched on.
  void Apply();

  Direction m_Direction = Direction::Y;  // the axis of a capsule
  engine::Vec3 m_Center;                 // the middle, in the object's own space
  Bound m_Bound = Bound::Outside;
  float m_Radius = 0.5f;
  float m_Height = 0;  // height of a capsule; up to twice the radius it is a sphere
  BOOST_DESCRIBE_CLASS(DynamicBoneColliderJob, (engine::Component),
                       (m_Direction, m_Center, m_Bound, m_Radius, m_Height), (), ())
  BOOST_DESCRIBE_NESTED_ENUM(Direction, X, Y, Z)
  BOOST_DESCRIBE_NESTED_ENUM(Bound, Outside, Inside)

  ColliderInfo colliderInfo;

 protected:
  void wake() override;
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;
};

}  // namespace client
