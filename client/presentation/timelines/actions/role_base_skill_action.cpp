/*
 * Carries an action through its life: PreLoadRes fetches the asset, PlayAction arms the action,
 * RunSkillAction is called with the elapsed time and starts, ticks and finishes it, and DestoryRes
 * lets the asset go. Subclasses fill in the steps OnResPrepare, PlayActionImmediate,
 * TickSkillAction and StopPlayAction. A table shared by all actions records who last took a clip
 * player or voice, so that an action which was replaced doesn't stop its successor.
 */
#include "client/presentation/timelines/actions/role_base_skill_action.h"

#include <unordered_map>

#include "client/assets/asset_system.h"
#include "client/core/slips.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/base/log.h"

namespace client {
namespace {

// Which action has a clip player or voice, by the id of that. Models may share one.
std::unordered_map<int, const RoleBaseSkillAction*>& Performers() {
  // Never deleted, so that actions destroyed while the program exits still find the table.
  static auto& performers = *new std::unordered_map<int, const RoleBaseSkillAction*>;
  return performers;
}

}  // namespace

RoleBaseSkillAction::RoleBaseSkillAction(const Ref<engine::Component>& owner,
                                         const Ref<skillActionData>& data, float duration)
    : RoleBaseSkillAction(none, owner, data, duration) {
  LUA_CONSTRUCTOR(RoleBaseSkillAction, owner, data, duration);
}

RoleBaseSkillAction::RoleBaseSkillAction(const Ref<engine::ClipPlayer>& animation,
                                         const Ref<engine::Component>& owner,
                                         const Ref<skillActionData>& data, float duration)
    : InstanceObj(owner), animation(animation), actionData(data), skillActionDuration(duration) {
  LUA_CONSTRUCTOR_N(2, RoleBaseSkillAction, animation, owner, data, duration);
}

// Gives up what the action has taken. The clip player may have gone before.
RoleBaseSkillAction::~RoleBaseSkillAction() {
  // Searches by action, not by id, as one action may have taken several stages. An entry left
  // behind would point to a destroyed action.
  std::erase_if(Performers(), [this](const auto& one) { return one.second == this; });
}

// How actions load what they need.

void RoleBaseSkillAction::PreLoadRes() {
  LUA_METHOD(PreLoadRes);
  if (bResOk || bResFail || asset_) return;
  // An empty name ends as a failed load, so a subclass that needs no asset has to override this
  // method.
  if (actionData->actionResName.empty()) return AssetLoadFinish(none);
  asset_.Load(actionData->GetResPath(), this, [this](const Ref<engine::Entity>& asset) {
    AssetLoadFinish(asset);
    return bResOk;
  });
}

void RoleBaseSkillAction::AssetLoadFinish(const Ref<engine::Entity>& asset) {
  LUA_METHOD(AssetLoadFinish, asset);
  const std::string path = actionData->GetResPath();
  if (!asset)
    Vorn::Res::AssetSystem::TellMissing(
        path, " 资源加载失败： " + path + " (the performance wants an asset that is missing)");
  // OnResPrepare runs only with an asset. Afterwards exactly one of the two flags is set.
  bResOk = asset && engine::guarded(path, [&] { OnResPrepare(asset); });
  bResFail = !bResOk;
}

void RoleBaseSkillAction::OnResPrepare(const Ref<engine::Entity>& asset) {
  LUA_METHOD(OnResPrepare, asset);
}

void RoleBaseSkillAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  ++loads_;
  // With both flags cleared and the asset released, PreLoadRes can load anew.
  bResOk = bResFail = false;
  asset_.Release();
}

bool RoleBaseSkillAction::CheckResFail() const {
  LUA_METHOD(CheckResFail);
  return bResFail;
}

// How actions are played.

void RoleBaseSkillAction::PlayAction(bool bLoop) {
  LUA_METHOD(PlayAction, bLoop);
  // Only a failed load blocks play. One still under way doesn't, so subclasses check for
  // themselves that they have what they need.
  if (bResFail) return;
  // Lets an action that has finished start again.
  runState = skillRunState::None;
  crosses_ = bLoop;
  EnterAction();
}

void RoleBaseSkillAction::RunSkillAction(float escapleTime) {
  LUA_METHOD(RunSkillAction, escapleTime);
  if (bResFail || escapleTime < actionData->beginDelayTime || runState == skillRunState::Finish)
    return;
  if (runState == skillRunState::None) {
    runState = skillRunState::Runing;
    PlayActionImmediate(crosses_);
  }
  // Checked in the same call as the start, so a long frame that jumps past the end starts and
  // stops the action at once.
  if (!IsOver(escapleTime)) return TickSkillAction(escapleTime);
  runState = skillRunState::Finish;
  StopPlayAction();
}

bool RoleBaseSkillAction::IsOver(float escapleTime) const {
  LUA_METHOD(IsOver, escapleTime);
  // With a delay of 0.5, a `lastTime` of 1 and a duration of 3, the action runs from 0.5 to 1.5.
  // With a `lastTime` of 0 it runs until 3.
  const float begin = actionData->beginDelayTime, lasts = actionData->lastTime;
  bool isOver = escapleTime >= skillActionDuration || (lasts > 0 && escapleTime >= begin + lasts);
  return isOver && runState == skillRunState::Runing;
}

void RoleBaseSkillAction::ExitAction() {
  LUA_METHOD(ExitAction);
  // This also reaches actions that never started or have already finished, so StopPlayAction must
  // bear being called without a start and twice.
  if (!bResFail) StopPlayAction();
}

void RoleBaseSkillAction::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  runSpeed = speed;
}

void RoleBaseSkillAction::EnterAction() { LUA_METHOD(EnterAction); }
void RoleBaseSkillAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
}
void RoleBaseSkillAction::TickSkillAction(float escapleTime) {
  LUA_METHOD(TickSkillAction, escapleTime);
}
void RoleBaseSkillAction::StopPlayAction() { LUA_METHOD(StopPlayAction); }

void RoleBaseSkillAction::Take(const Ref<engine::Component>& stage) {
  LUA_METHOD(Take, stage);
  // Replaces an earlier performer without telling it; that one learns of it when its Leave returns
  // false.
  Performers()[stage->id()] = this;
}

bool RoleBaseSkillAction::Leave(const Ref<engine::Component>& stage) {
  LUA_METHOD(Leave, stage);
  auto performer = Performers().find(stage->id());
  // A stage that nobody has taken counts as free to stop.
  if (performer == Performers().end()) return true;
  if (performer->second != this) return false;
  Performers().erase(performer);
  return true;
}

Ref<engine::Transform> RoleBaseSkillAction::Node() const {
  LUA_METHOD(Node);
  Ref<engine::Transform> node = UIHelper::FindChild(actionData->boneName, InstanceObj->transform());
  if (!node)
    TellSlip("A timeline of " + InstanceObj->name() + " names its part " + actionData->boneName +
             ", which isn't there");
  return node;
}

}  // namespace client
