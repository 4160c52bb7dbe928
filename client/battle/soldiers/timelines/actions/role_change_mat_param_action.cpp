/*
 * Moves a colour and a number of the model's material along curves without changing the material
 * itself: the values go into each renderer's block. PlayActionImmediate notes the starting values
 * and the length, TickSkillAction writes the present ones, and StopPlayAction writes the noted
 * ones back unless the change is saved.
 */
#include "client/battle/soldiers/timelines/actions/role_change_mat_param_action.h"

namespace client {

using engine::Color;
using engine::Material;
using engine::ShaderName;
using engine::SkinnedRenderer;

namespace {

std::optional<ShaderName> KeyOf(const std::string& name) {
  return name.empty() ? std::nullopt : std::optional<ShaderName>(name);
}

}  // namespace

RoleChangeMatParamAction::RoleChangeMatParamAction(const Ref<engine::Component>& owner,
                                                   const Ref<skillActionData>& data, float duration)
    : RoleBaseSkillAction(owner, data, duration),
      colorKey_(KeyOf(data->colorParamKey)),
      curveKey_(KeyOf(data->curveParamKey)) {
  LUA_CONSTRUCTOR(RoleChangeMatParamAction, owner, data, duration);
}

void RoleChangeMatParamAction::PreLoadRes() {
  LUA_METHOD(PreLoadRes);
  bResOk = true;
}

void RoleChangeMatParamAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  RoleBaseSkillAction::DestoryRes();
  parts_.clear();
}

void RoleChangeMatParamAction::CacheCurMat() {
  LUA_METHOD(CacheCurMat);
  parts_.clear();
  for (const Ref<SkinnedRenderer>& renderer : Renderers<SkinnedRenderer>()) {
    Part part{renderer, {}, 0};
    // Read from the material and not from the block, so stopping returns to the material's own
    // values.
    Ref<Material> material = renderer->sharedMaterial();
    if (material && colorKey_) part.color = material->get<Color>(*colorKey_);
    if (material && curveKey_) part.value = material->get<float>(*curveKey_);
    parts_.push_back(part);
  }
}

void RoleChangeMatParamAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  CacheCurMat();
  const float lasts = actionData->lastTime;
  // A lastTime of 0 or less means up to the end of the skill: 3 seconds with a delay of 0.5 leave
  // 2.5.
  actionLastTime_ = lasts > 0 ? lasts : skillActionDuration - actionData->beginDelayTime;
}

template <class Change>
void RoleChangeMatParamAction::ChangeValues(Change change) {
  for (const Part& part : parts_) {
    Ref<SkinnedRenderer> renderer = part.renderer;
    if (!renderer) continue;
    // The block is read first, so values under other keys stay in it.
    renderer->getBlock(values_);
    change(part);
    renderer->setBlock(values_);
  }
}

void RoleChangeMatParamAction::TickSkillAction(float escapleTime) {
  LUA_METHOD(TickSkillAction, escapleTime);
  float share = std::max((escapleTime - actionData->beginDelayTime) / actionLastTime_, 0.0f);
  // From a share of 1 on, the last written values stay. The negated test also returns on NaN,
  // which 0 / 0 gives when the length is 0.
  if (!(share < 1)) return;
  Color color = actionData->colorParams.evaluate(share);
  float value = actionData->cureParams.evaluate(share);
  ChangeValues([&](const Part&) {
    if (colorKey_) values_.set(*colorKey_, engine::Vec4{color.r, color.g, color.b, color.a});
    if (curveKey_) values_.set(*curveKey_, value);
  });
}

void RoleChangeMatParamAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  if (actionData->bSaveChange) return;
  ChangeValues([&](const Part& part) {
    if (colorKey_) values_.set(*colorKey_, part.color);
    if (curveKey_) values_.set(*curveKey_, part.value);
  });
}

}  // namespace client
