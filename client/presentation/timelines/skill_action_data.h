#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/math/curve.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(SkillActionType, None, PlayAnimation, PlayEffect, PlaySound, TriggerEvent,
                        ReplaceShader, ReplaceMat, ChangeMatParams, RotateTransform, PlayUIParticle,
                        NodeVisible, AssignAnimation)

// One timed action of a timeline, as an artist has made it. Nobody changes it once it
// is loaded. Each kind of action reads the fields that it needs; where a field means
// something else to a kind, the kind's class tells.
class skillActionData : public Object {
 public:
  std::string GetResPath() const;
  // Describe the action for authors: its kind, and all of it in one line.
  std::string ToString() const;
  std::string ToDesc() const;

  int actionType = 0;         // a SkillActionType; any other number does nothing
  float beginDelayTime = 0;   // seconds from the timeline's start to the action's
  float lastTime = -1;        // seconds; 0 or less: until the timeline ends
  std::string actionResName;  // a clip, effect, voice, shader or material
  bool bindBone = false;      // whether the action changes the named node alone
  std::string boneName;
  float speed = 1;  // how fast a clip plays
  // Names of shader values, and their course over the action's time from 0 to 1.
  std::string colorParamKey;
  engine::Gradient colorParams;
  std::string curveParamKey;
  engine::Curve cureParams;
  engine::Vec3 vec3Param1, vec3Param2;
  bool bSaveChange = false;  // whether the action's changes stay
  static constexpr engine::Limit limits[] = {{"actionType", 0, 11}};
  BOOST_DESCRIBE_CLASS(skillActionData, (Object),
                       (actionType, beginDelayTime, lastTime, actionResName, bindBone, boneName,
                        speed, colorParamKey, colorParams, curveParamKey, cureParams, vec3Param1,
                        vec3Param2, bSaveChange),
                       (), ())
};

}  // namespace client
