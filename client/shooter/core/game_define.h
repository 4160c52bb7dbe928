#pragma once
#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// Numbers that the whole mini-game shares.
class GameDefine : public Object {
 public:
  // How bright what moves at full speed stays in bullet time.
  static inline float SINGLE_DARKNESS = 0;
  BOOST_DESCRIBE_CLASS(GameDefine, (Object), (SINGLE_DARKNESS), (), ())
};

}  // namespace client::Vorn::ShootingGame
