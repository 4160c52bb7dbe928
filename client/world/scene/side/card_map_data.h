#pragma once
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/math.h"

namespace client {

// A battlefield of cards, as stored. Angles and fields of view are in degrees.
class CardMapData : public engine::Record {
 public:
  std::string sceneResName;
  // The camera as the deployment opens, during it, and during the battle.
  engine::Vec3 cameraStartPos;
  float cameraStartFov = 0;
  engine::Vec3 cameraStartAngle;
  engine::Vec3 cameraFormationPos;
  float cameraFormationFov = 0;
  engine::Vec3 cameraFormationAngle;
  engine::Vec3 cameraPos;
  float cameraFov = 0;
  engine::Vec3 cameraAngle;
  engine::Vec3 teamCenter;  // the middle of both sides
  // Each side: where it looks, where its units stand, and its middle without the front row.
  engine::Vec3 attackDir;
  std::vector<engine::Vec3> attackPos = std::vector<engine::Vec3>(5);
  engine::Vec3 attackTeamCenter;
  engine::Vec3 defendDir;
  std::vector<engine::Vec3> defendPos = std::vector<engine::Vec3>(5);
  engine::Vec3 defendTeamCenter;
  BOOST_DESCRIBE_CLASS(CardMapData, (engine::Record),
                       (sceneResName, cameraStartPos, cameraStartFov, cameraStartAngle,
                        cameraFormationPos, cameraFormationFov, cameraFormationAngle, cameraPos,
                        cameraFov, cameraAngle, teamCenter, attackDir, attackPos, attackTeamCenter,
                        defendDir, defendPos, defendTeamCenter),
                       (), ())
  static constexpr engine::OlderName olderNames[] = {{"carmeraAngle", "cameraAngle"}};
};

}  // namespace client
