/*
 * Derives from an action's kind where its resource lies and how it is described to authors. ToDesc
 * builds on ToString and adds only the parts that the action uses.
 */
#include "client/presentation/timelines/skill_action_data.h"

#include "client/core/text/ustring.h"

namespace client {

LUA_EXPOSE(SkillActionType);

std::string skillActionData::GetResPath() const {
  LUA_METHOD(GetResPath);
  // The authored name is relative to a folder that depends on the kind: a sound called hello
  // becomes audio/herovoice/hello. Kinds without a case, such as shaders, use the name as it
  // stands, which may be empty.
  switch (static_cast<SkillActionType>(actionType)) {
    case SkillActionType::PlayAnimation:
    case SkillActionType::AssignAnimation:
      return UString::Format("models/anim/{0}", {actionResName});
    case SkillActionType::PlayEffect: return UString::Format("models/prefabs/{0}", {actionResName});
    case SkillActionType::PlaySound: return UString::Format("audio/herovoice/{0}", {actionResName});
    case SkillActionType::ReplaceMat:
      return UString::Format("models/materials/{0}", {actionResName});
    default: return actionResName;
  }
}

std::string skillActionData::ToString() const {
  LUA_METHOD(ToString);
  switch (static_cast<SkillActionType>(actionType)) {
    case SkillActionType::PlayAnimation:
    case SkillActionType::AssignAnimation: return "动画";
    case SkillActionType::PlayEffect: return "特效";
    case SkillActionType::PlaySound: return "声音";
    case SkillActionType::TriggerEvent: return "事件";
    case SkillActionType::ReplaceShader: return "替换shader";
    case SkillActionType::ReplaceMat: return "替换材质";
    case SkillActionType::ChangeMatParams: return "修改参数";
    case SkillActionType::RotateTransform: return "旋转节点";
    case SkillActionType::PlayUIParticle: return "播放UIParticle特效";
    case SkillActionType::NodeVisible: return "控制节点的显隐";
    default: return "";
  }
}

std::string skillActionData::ToDesc() const {
  LUA_METHOD(ToDesc);
  // An event is described by boneName, the other kinds by their resource.
  bool isEvent = actionType == static_cast<int>(SkillActionType::TriggerEvent);
  std::string text =
      UString::Format("开始{0}秒之后，播放{1} {2}",
                      {beginDelayTime, ToString(), isEvent ? boneName : actionResName});
  if (bindBone) text += UString::Format("并绑定在{0}上", {boneName});
  // The two keys are independent: either, both or neither may add a clause, with the curve's
  // before the colour's.
  for (const std::string& key : {curveParamKey, colorParamKey}) {
    if (!key.empty()) text += UString::Format("修改{0}参数", {key});
  }
  // A lastTime of 0 or less means until the timeline ends, so no number of seconds is given. An
  // effect with delay 2 and lastTime 3 thus reads as starting after 2 seconds and lasting 3.
  if (lastTime > 0) text += UString::Format("持续{0}秒", {lastTime});
  return text;
}

}  // namespace client
