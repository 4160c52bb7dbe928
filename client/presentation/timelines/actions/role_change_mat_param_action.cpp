/*
 * Each play collects the renderers anew, and each tick then samples the colour and number courses
 * at the share of the action's time that has passed. Writing and taking back go through the same
 * helper, which skips renderers that are gone. A stop forgets the renderers, so a second stop
 * changes nothing.
 */
#include "client/presentation/timelines/actions/role_change_mat_param_action.h"

namespace client {

using engine::Color;
using engine::ShaderName;
using engine::SkinnedRenderer;

namespace {

// An empty name gives no key, and the course without a key is skipped at each write.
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
  std::vector<Ref<SkinnedRenderer>> renderers = Renderers<SkinnedRenderer>();
  parts_.assign(renderers.begin(), renderers.end());
}

void RoleChangeMatParamAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  CacheCurMat();
  const float lasts = actionData->lastTime;
  // Without a length of its own the action lasts to the timeline's end: of 5 seconds with a delay
  // of 2, it gets 3.
  actionLastTime_ = lasts > 0 ? lasts : skillActionDuration - actionData->beginDelayTime;
}

template <class Change>
void RoleChangeMatParamAction::ChangeValues(Change change) {
  for (Ref<SkinnedRenderer> renderer : parts_) {
    if (!renderer) continue;
    // Reading the block first lets the renderer's other values go back unchanged.
    renderer->getBlock(values_);
    change();
    renderer->setBlock(values_);
  }
}

void RoleChangeMatParamAction::TickSkillAction(float escapleTime) {
  LUA_METHOD(TickSkillAction, escapleTime);
  float share = std::max((escapleTime - actionData->beginDelayTime) / actionLastTime_, 0.0f);
  // With a delay of 2 and a length of 4, second 3 gives 0.25. The negated test also catches the
  // NaN of 0 / 0.
  if (!(share < 1)) return;
  Color color = actionData->colorParams.evaluate(share);
  float value = actionData->cureParams.evaluate(share);
  ChangeValues([&] {
    if (colorKey_) values_.set(*colorKey_, engine::Vec4{color.r, color.g, color.b, color.a});
    if (curveKey_) values_.set(*curveKey_, value);
  });
}

// Lets the materials' own values show again, also when renderers get other materials later.
void RoleChangeMatParamAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  if (!actionData->bSaveChange) {
    ChangeValues([&] {
      if (colorKey_) values_.unset(*colorKey_);
      if (curveKey_) values_.unset(*curveKey_);
    });
  }
  parts_.clear();
}

}  // namespace client
