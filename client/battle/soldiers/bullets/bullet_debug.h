#pragma once
#include "client/battle/soldiers/bullets/role_effect_base.h"
#include "engine/scene/component.h"

namespace client {

// Shows a bullet to whoever inspects its object.
class BulletDebug : public engine::Component {
 public:
  static constexpr std::string_view notStored[] = {"bullet"};

  Weak<RoleEffectBase> bullet;
  BOOST_DESCRIBE_CLASS(BulletDebug, (engine::Component), (bullet), (), ())
};

}  // namespace client
