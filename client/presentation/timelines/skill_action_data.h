#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/math/curve.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(SkillActionType, None, PlayAnimation, PlayEffect, PlaySound, TriggerEvent,
                        ReplaceShader, ReplaceMat, ChangeMatParams, RotateTransform, PlayUIParticle,
                        NodeVisible, AssignAnimation)

// One timed action of a timeline, as an artist has made it. Nobody writes it once it is loaded. Each kind
// of action reads the fields that it needs; where one means something else to a kind, its class tells.
class skillActionData : public Object {
 public:
  std::string GetResPath() const;
  std::string ToString() const;  // for authors: its kind,
  std::string ToDesc() const;    // and all of it in a line

  int actionType = 0;         // a SkillActionType; any other number does nothing
  float beginDelayTime = 0;   // seconds after the timeline's start
  float lastTime = -1;        // seconds; 0 or less: until the timeline ends
  std::string actionResName;  // clip, effect, voice, shader or material
  bool bindBone = false;      // acts on the named node alone
  std::string boneName;
  float speed = 1;            // of a clip
  std::string colorParamKey;  // shader values, and their course over the action's time from 0 to 1
  engine::Gradient colorParams;
  std::string curveParamKey;
  engine::Curve cureParams;
  engine::Vec3 vec3Param1, vec3Param2;
  bool bSaveChange = false;  // what it changed stays
  BOOST_DESCRIBE_CLASS(skillActionData, (Object),
                       (actionType, beginDelayTime, lastTime, actionResName, bindBone, boneName,
                        speed, colorParamKey, colorParams, curveParamKey, cureParams, vec3Param1,
                        vec3Param2, bSaveChange),
                       (), ())
};

}  // namespace client
