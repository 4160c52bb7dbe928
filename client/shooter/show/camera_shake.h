#pragma once
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

struct CameraShakeInfo {
  int id = 0;
  std::string desc;
  float duration = 0;  // seconds that the shake lasts
  engine::Vec3 strength;
  int vibrato = 10;  // number of swings; of two shakes, the one with more of them wins
  bool fadeOut = false;
};
BOOST_DESCRIBE_STRUCT(CameraShakeInfo, (), (id, desc, duration, strength, vibrato, fadeOut))

class CameraShakeScriptObj : public engine::Record {
 public:
  std::vector<CameraShakeInfo> cameraShakeInfos;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(CameraShakeScriptObj, (engine::Record), (cameraShakeInfos), (), ())
};

}  // namespace client::Vorn::ShootingGame
