/*
 * Sets a head icon up and takes it down, drives it in each frame and plays the steps that go with
 * attacks and locks. The play methods pass their lists to AddEffect, which gets step objects from
 * RoleHeadAnimManager and keeps them in animList_. TickSteps moves them on, and a step that begins
 * shows its own effect or calls back into PlayAnim or ShowArmEffect. Init must come first, since
 * update and AddEffect do nothing before it.
 */
#include "client/ui/panels/hud/role_head_anim.h"

#include "client/battle/armies/arm_effect_manager.h"
#include "client/ui/panels/hud/hud_manager.h"
#include "client/ui/panels/hud/role_head_anim_manager.h"
#include "engine/base/record.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace client {

LUA_EXPOSE(RoleHeadAnim::RoleHeadType);

RoleHeadAnim::RoleHeadAnim() {
  LUA_CONSTRUCTOR(RoleHeadAnim);
  join(engine::Pass::Update);
}

void RoleHeadAnim::Init() {
  LUA_METHOD(Init);
  // Set before the head is looked up, so an icon without a head still runs its steps.
  isInit_ = true;
  Ref<engine::Transform> head = headTrans;
  if (!head) return;
  const engine::Vec3 place = head->localPosition();
  initPos_ = {place.x, place.y, 0};  // z is left out, since a hidden head lies far back
  animator_ = head->object()->get<engine::Animator>();
}

void RoleHeadAnim::OnDestroyObj() {
  LUA_METHOD(OnDestroyObj);
  if (Ref<HudManager> hud = HudManager::InstanceIfAlive()) hud->UnResignAnim(id());
  isInit_ = isFight_ = false;
  animator_ = none;
  effectParent = headTrans = headTransFollow1 = lineTrans = none;
  // Destroy doesn't hand the steps back to the pool as Receive does. A second call, as from
  // onDestroy, finds the list empty.
  for (const auto& step : std::exchange(animList_, {})) step->Destroy();
}

void RoleHeadAnim::onDestroy() {
  LUA_METHOD(onDestroy);
  OnDestroyObj();
}

void RoleHeadAnim::update() {
  LUA_METHOD(update);
  if (!isInit_) return;
  TickSteps();
  constexpr int restingFrames = 5;
  if (isFight_ || isMoveBack_) {
    MoveHead();
  } else if (++tickCount_ > restingFrames) {
    // A resting head is laid to its place in every sixth resting frame: counts 1 to 5 pass, 6 is
    // over the limit and starts again from 0.
    tickCount_ = 0;
    isMonster_ ? ToMonsterInitPos() : ToUserInitPos();
  }
  Ref<engine::Transform> head = headTrans, follower = headTransFollow1;
  if (head && follower) follower->setLocalScale(head->localScale());
}

// Moves the running steps on. A step that ends leaves the list.
void RoleHeadAnim::TickSteps() {
  LUA_METHOD(TickSteps);
  for (size_t i = 0; i < animList_.size();) {
    Ref<RoleHeadAnimItem> step = animList_[i];
    step->Tick();
    // A step that ends in Tick erases itself through RemoveStep, and the next one moves into its
    // index. When B of A, B, C ends at index 1, C is there now, so i must stay.
    if (i < animList_.size() && animList_[i] == step) ++i;
  }
}

void RoleHeadAnim::PlayAttack(int skillNum) {
  LUA_METHOD(PlayAttack, skillNum);
  // skillNum may not exceed the number of sequences, since at() throws past the end. Zero or less
  // plays nothing.
  for (int i = 0; i < skillNum; ++i) AddEffect(attackPlayAnimList.at(i).list);
}

void RoleHeadAnim::PlayArmEffect(int skillNum) {
  LUA_METHOD(PlayArmEffect, skillNum);
  for (int i = 0; isArm_ && i < skillNum; ++i) AddEffect(attackArmPlayStarAnimList.at(i).list);
}

void RoleHeadAnim::PlayLock() {
  LUA_METHOD(PlayLock);
  AddEffect(lockPlayAnim.list);
}

void RoleHeadAnim::PlayRceiveAttack() {
  LUA_METHOD(PlayRceiveAttack);
  AddEffect(receiveAttackPlayAnim.list);
}

void RoleHeadAnim::AddEffect(const std::vector<AnimItem>& items) {
  LUA_METHOD(AddEffect, items);
  if (!isInit_) return;
  for (const AnimItem& item : items) {
    Ref<RoleHeadAnimItem> step =
        RoleHeadAnimManager::Instance()->GetSkillShowItem(item.animType, item.path);
    step->SetParent(effectParent);
    // A step from the pool may still hold its loaded effect, which has to stay hidden until the
    // delay is over.
    step->SetEffectShow(false);
    step->Show(Ref<RoleHeadAnim>(this), item.dealyTime, item.showTime);
    animList_.push_back(step);
  }
}

void RoleHeadAnim::ReceiveAnim() {
  LUA_METHOD(ReceiveAnim);
  // Receive calls RemoveStep on this icon. The list is moved out first, so that those calls don't
  // erase from the one being walked.
  for (const auto& step : std::exchange(animList_, {})) step->Receive();
}

void RoleHeadAnim::RemoveStep(const Ref<RoleHeadAnimItem>& step) {
  LUA_METHOD(RemoveStep, step);
  std::erase(animList_, step);
}

void RoleHeadAnim::PlayAnim(const std::string& path) {
  LUA_METHOD(PlayAnim, path);
  constexpr float fromItsBeginning = -1;
  if (Ref<engine::Animator> animator = animator_) {
    animator->play(engine::Animator::hash(path), fromItsBeginning);
  }
}

void RoleHeadAnim::ShowArmEffect(const std::string& path, float time) {
  LUA_METHOD(ShowArmEffect, path, time);
  ArmEffectManager::Instance()->ShowArmEffect(myId_, ArmEffectType::Common,
                                              "models/prefabs/" + path, 1, {time});
}

REGISTER_TYPE(RoleHeadAnim);

}  // namespace client
