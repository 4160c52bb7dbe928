/*
 * Hands each request on to all the players and joins their separate endings into one. Players are
 * initialized once, by whichever comes first: waking, a play or a question about a skill. Loops
 * that may set off foreign code run over copies of the player list, so a change to the list does
 * not upset them.
 */
#include "client/presentation/timelines/base_skill_action_mgr.h"

#include "client/presentation/springs/dynamic_bone_job.h"
#include "engine/scene/scene_object.h"

namespace client {

void BaseSkillActionMgr::wake() {
  LUA_METHOD(wake);
  // The flag is set before the players are initialized, so a nested call returns at once.
  if (std::exchange(bInit_, true)) return;
  for (const Ref<ModelSkillPlayer>& player : skillPlayers) player->Initilize(Ref(this));
  // Spring bones are switched off, since the clips move these bones.
  for (const Ref<DynamicBoneJob>& bones : object()->all<DynamicBoneJob>()) bones->setEnabled(false);
}

void BaseSkillActionMgr::onEnable() {
  LUA_METHOD(onEnable);
  for (const Ref<ModelSkillPlayer>& player : std::vector(skillPlayers)) player->GoOn();
}

void BaseSkillActionMgr::onDestroy() {
  LUA_METHOD(onDestroy);
  DestoryAllRes(true);
}

void BaseSkillActionMgr::PlayModelSkill(int skillType, const Delegate<void()>& allPlayFinshCb,
                                        const Delegate<void()>& preparePlayCb, bool finishPlayIdle,
                                        const Delegate<void(float)>& updatePlayCb) {
  LUA_METHOD(PlayModelSkill, skillType, allPlayFinshCb, preparePlayCb, finishPlayIdle,
             updatePlayCb);
  wake();
  // On an inactive object no part begins, so the finish callback is not called either.
  if (!object()->activeInHierarchy()) return;
  auto ended = [=, this, count = size_t{0}](const Ref<ModelSkillPlayer>&) mutable {
    // With three players the first two endings return here, and the third goes on to the finish.
    if (++count < skillPlayers.size()) return;
    // Idling starts before the callback, so a performance that the callback begins is not replaced
    // by the idle.
    if (finishPlayIdle) PlayIdle(none);
    allPlayFinshCb();
  };
  ModelSkillPlayer::FinishCallback report(this, ended);
  std::vector<std::pair<Ref<ModelSkillPlayer>, int>> parts;
  for (const Ref<ModelSkillPlayer>& player : skillPlayers) {
    // The play counts of all parts are noted before the first begins. If a callback of the first
    // part makes the second play something else, its count differs and the loop leaves it alone.
    parts.emplace_back(player, player->plays());
  }
  for (const auto& [player, plays] : parts) {
    // The rules, who have heard of the first part, may let this one play something else.
    if (player->plays() != plays) continue;
    player->PlaySkillByEnum(skillType, report, preparePlayCb, updatePlayCb);
  }
}

void BaseSkillActionMgr::PlayIdle(const Delegate<void()>& preparePlayCb) {
  // The base has no idle of its own; a kind of model that idles overrides this.
  LUA_METHOD(PlayIdle, preparePlayCb);
}

bool BaseSkillActionMgr::IsHaveSkill(int skillType) {
  LUA_METHOD(IsHaveSkill, skillType);
  wake();
  return std::ranges::any_of(skillPlayers, [skillType](const Ref<ModelSkillPlayer>& player) {
    return player->IsHaveSkill(skillType);
  });
}

void BaseSkillActionMgr::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  if (speed == runSpeed) return;
  runSpeed = speed;
  for (const Ref<ModelSkillPlayer>& player : skillPlayers) player->SetRunSpeed(speed);
}

void BaseSkillActionMgr::DestoryAllRes(bool DestroyAll) {
  LUA_METHOD(DestoryAllRes, DestroyAll);
  for (const Ref<ModelSkillPlayer>& player : std::vector(skillPlayers)) {
    player->Destory(DestroyAll);
  }
}

REGISTER_TYPE(BaseSkillActionMgr);

}  // namespace client
