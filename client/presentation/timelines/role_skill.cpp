/*
 * Turns the data of a timeline into action objects and drives them as a group. The player first
 * calls PrePareLoadRes and polls skillResIsOk, then calls PlaySkill once per round and RunSkill
 * with the growing time, and ExitSkill when the model goes over to something else. An action can
 * reach the rules, which may end the play from within, so ExitSkill counts exits_ up and the
 * running steps compare it.
 */
#include "client/presentation/timelines/role_skill.h"

#include "client/presentation/timelines/actions/play_lua_event_action.h"
#include "client/presentation/timelines/actions/play_ui_particle_action.h"
#include "client/presentation/timelines/actions/role_assign_animation_action.h"
#include "client/presentation/timelines/actions/role_audio_action.h"
#include "client/presentation/timelines/actions/role_change_mat_action.h"
#include "client/presentation/timelines/actions/role_change_mat_param_action.h"
#include "client/presentation/timelines/actions/role_change_shader_action.h"
#include "client/presentation/timelines/actions/role_effect_action.h"
#include "client/presentation/timelines/actions/role_node_visible_action.h"
#include "client/presentation/timelines/actions/rotate_transform_action.h"
#include "engine/base/log.h"
#include "engine/base/turn.h"

namespace client {
namespace {

// Only the first three kinds work with the clip player. A number without a case gives none, which
// the constructor leaves out, so such an entry does nothing.
Ref<RoleBaseSkillAction> MakeAction(const Ref<engine::ClipPlayer>& animation,
                                    const Ref<engine::Component>& owner,
                                    const Ref<skillActionData>& data, float duration) {
  switch (static_cast<SkillActionType>(data->actionType)) {
    case SkillActionType::PlayAnimation:
      return New<RoleAnimationAction>(animation, owner, data, duration);
    case SkillActionType::AssignAnimation:
      return New<RoleAssignAnimationAction>(animation, owner, data, duration);
    case SkillActionType::TriggerEvent:
      return New<PlayLuaEventAction>(animation, owner, data, duration);
    case SkillActionType::PlayEffect: return New<RoleEffectAction>(owner, data, duration);
    case SkillActionType::PlaySound: return New<RoleAudioAction>(owner, data, duration);
    case SkillActionType::ReplaceShader: return New<RoleChangeShaderAction>(owner, data, duration);
    case SkillActionType::ReplaceMat: return New<RoleChangeMatAction>(owner, data, duration);
    case SkillActionType::ChangeMatParams:
      return New<RoleChangeMatParamAction>(owner, data, duration);
    case SkillActionType::RotateTransform: return New<RotateTransformAction>(owner, data, duration);
    case SkillActionType::PlayUIParticle: return New<PlayUIParticleAction>(owner, data, duration);
    case SkillActionType::NodeVisible: return New<RoleNodeVisibleAction>(owner, data, duration);
    default: return none;
  }
}

}  // namespace

RoleSkill::RoleSkill(const Ref<engine::ClipPlayer>& animation, const Ref<engine::Component>& owner,
                     const Ref<RoleSkillData>& data)
    : skillData(data) {
  LUA_CONSTRUCTOR(RoleSkill, animation, owner, data);
  // The order of the data is kept, and with it the order in which actions run. Each action also
  // gets the timeline's duration, as one with a lastTime of 0 or less goes on until the end.
  for (const Ref<skillActionData>& one : data->skillActions) {
    if (auto action = MakeAction(animation, owner, one, data->duration))
      skillActions.push_back(action);
  }
}

// Calls all actions. One that fails doesn't keep the others from their turn.
template <class Call>
void RoleSkill::ForActions(Call call) {
  Ref<RoleSkill> keep(this);  // kept, since what the rules hear may make them destroy the model
  for (const Ref<RoleBaseSkillAction>& action : skillActions) {
    engine::guarded(skillData->name, [&] { call(*action); });
  }
}

// Calls all actions until the play ends. An event may make the rules play something else on the
// model, which ends this play at once: so they hear of it before the next action.
template <class Call>
void RoleSkill::Step(Call call) {
  ForActions([&, exits = exits_](RoleBaseSkillAction& action) {
    engine::OwnTurn turn;
    // If the second of three actions makes the rules exit this skill, the count differs from the
    // one taken at the start, and the third is skipped.
    if (exits == exits_) call(action);
  });
}

void RoleSkill::PrePareLoadRes() {
  LUA_METHOD(PrePareLoadRes);
  ForActions([](RoleBaseSkillAction& action) { action.PreLoadRes(); });
}

bool RoleSkill::skillResIsOk() const {
  LUA_METHOD(skillResIsOk);
  // A timeline without actions is ready at once. A failed load counts as finished, since the
  // player would otherwise wait for it forever.
  return std::ranges::all_of(skillActions, [](const Ref<RoleBaseSkillAction>& action) {
    return action->bResOk || action->CheckResFail();
  });
}

void RoleSkill::PlaySkill() {
  LUA_METHOD(PlaySkill);
  ForActions([this](RoleBaseSkillAction& action) { action.PlayAction(skillData->bLoop); });
  // Time 0 is run right away, because the player's next call comes a frame later at the earliest
  // and actions without a delay would start late.
  RunSkill(0);
}

// Runs all actions. Those that are over end first, since the next ones may change the
// same part of the model.
void RoleSkill::RunSkill(float escapleTime) {
  LUA_METHOD(RunSkill, escapleTime);
  // Each Step takes its own count when it begins. Without this one, the second pass would start
  // from the new count and run every action of a play that has just ended.
  const int exits = exits_;
  Step([escapleTime](RoleBaseSkillAction& action) {
    if (action.IsOver(escapleTime)) action.RunSkillAction(escapleTime);
  });
  if (exits != exits_) return;
  // Actions that are over are run here once more with the same time, so RunSkillAction has to bear
  // a repeated call.
  Step([escapleTime](RoleBaseSkillAction& action) { action.RunSkillAction(escapleTime); });
}

float RoleSkill::GetDurcation() const {
  LUA_METHOD(GetDurcation);
  // In timeline seconds, without regard to the run speed: at speed 2 and pace 1, a duration of 3
  // is over after 1.5 seconds.
  return skillData->duration;
}

void RoleSkill::ExitSkill() {
  LUA_METHOD(ExitSkill);
  // Counted before the actions exit, so that a Step under way stops even if an exit reaches the
  // rules. The exits themselves go through ForActions, so none is skipped.
  ++exits_;
  ForActions([](RoleBaseSkillAction& action) { action.ExitAction(); });
}

void RoleSkill::Destory() {
  LUA_METHOD(Destory);
  ForActions([](RoleBaseSkillAction& action) { action.DestoryRes(); });
}

void RoleSkill::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  // This tells only the actions; the time passed to RunSkill is already scaled by the player.
  ForActions([speed](RoleBaseSkillAction& action) { action.SetRunSpeed(speed); });
}

}  // namespace client
