#pragma once
#include <optional>
#include <vector>

#include "client/core/lua/value.h"
#include "client/scene/actor.h"
#include "engine/math/math.h"

namespace client {

class LFight;

// A skill in a fight, as the rules tell of it: both sides, and the ground that it strikes.
class LSkill : public Actor {
 public:
  // The kinds of ground that a skill strikes. A circle's values are its centre's x and
  // z and its radius; those of a sector the x and z of its apex and of its aim, its
  // radius, and half its angle in degrees.
  static constexpr int NoArea = -1, Circle = 1, Sector = 2;
  // A circle's centre, or where a sector aims. None for other kinds of ground, or when
  // values are missing.
  static std::optional<engine::Vec3> AimPoint(int areaType, const std::vector<float>& area);

  void UpdataSkillData(int skillId, int areaType, const std::vector<float>& area);
  void UpdataFightData(const Ref<LFight>& fight);
  void SendMessage(int message, const Args& ps);
  void SetMessageHandler(const Delegate<void(int message, const Args& ps)>& handler);
  // Where the struck ground begins, and where it aims. Both are zero when the skill
  // strikes no ground.
  engine::Vec3 GetAreaShowPos() const;
  engine::Vec3 GetApplyAreaShowPos() const;
  float Reach() const;  // the radius of the struck ground
  void Disable() override;

  int64_t attackUid = 0, releaserUid = 0;  // the unit whose fight it is, and its main enemy
  bool attackIsArm = false, releaserIsArm = false;
  int skillID = 0;
  int areaType = NoArea;
  std::vector<float> skillAreaData;
  Delegate<void(int message, const Args& ps)> messageHandler;
  BOOST_DESCRIBE_CLASS(LSkill, (Actor),
                       (attackUid, releaserUid, attackIsArm, releaserIsArm, skillID, areaType,
                        skillAreaData, messageHandler),
                       (), ())
};

}  // namespace client
