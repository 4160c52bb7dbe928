#pragma once
#include "client/battle/soldiers/bullets/role_anim_effect.h"

namespace client {

// Fires the effects of a whole city. So far it does what every emitter does.
class CityAnimEffect : public RoleAnimEffect {
 public:
  CityAnimEffect();
  BOOST_DESCRIBE_CLASS(CityAnimEffect, (RoleAnimEffect), (), (), ())
};

}  // namespace client
