/*
 * Makes skills from their configuration, starts them and updates them until they finish. Slots in
 * activeSkillList wait behind buttons and are started by PlayActiveSkill; other skills come in
 * through PlaySkill. Both ways lead to Run, which puts a skill that started well into
 * runningSkillList. DoUpdate then gives the running skills their turns, and End or Fail takes them
 * out and returns what they have taken. A used slot gets a fresh object, so the running skill and
 * the one that cools down are separate.
 */
#include "client/shooter/content/shoot_skill_manager.h"

#include "client/core/lua_data_interface.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/content/skill_class_type.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/base/log.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(ESkillClassType);
LUA_EXPOSE(ESkillType);
LUA_EXPOSE(SkillReleaseType);
LUA_EXPOSE(SkillInfo);

namespace {

// The key of a skill's class. Passive skills and towers have one class each, all others that of
// their family.
int ClassOf(const SkillInfo& info) {
  switch (static_cast<ESkillType>(info.skillType)) {
    case ESkillType::Passive: return static_cast<int>(ESkillClassType::PassiveSkill);
    case ESkillType::Tower: return static_cast<int>(ESkillClassType::Tower);
    // Integer division drops the last two digits, so the ids 120301 and 120345 both give the key
    // 120300.
    default: return info.id / 100 * 100;
  }
}

// The skill that takes the place of a used one, with its whole cooldown.
Ref<BaseSkillObj> Fresh(const Ref<BaseSkillObj>& used) {
  Ref<BaseSkillObj> next = Skills::Make(used->skillClassType);
  next->CopyData(used);
  return next;
}

// Loads the effects and sounds of a skill.
void Prepare(const SkillInfo& info) {
  Skills::Prepare(ClassOf(info));
  for (const auto& look :
       {info.resPath1, info.resPath2, info.resPath3, info.resPath4, info.resPath5, info.resPath6})
    ShootEffectManager::Instance()->Prepare(look);
  for (const std::string& voice : info.heroVoicePath) ShootAudioManager::Instance()->Prepare(voice);
  for (int buff : {info.buffId1, info.buffId2, info.buffId3}) {
    // Loads the buff's effects, too.
    if (buff > 0) ShootBuffManager::Instance()->GetBuffConfigById(buff);
  }
}

}  // namespace

Ref<SkillInfo> ShootSkillManager::GetSkillConfigById(int skillInfoId) {
  LUA_METHOD(GetSkillConfigById, skillInfoId);
  // This has to be read before AskOnce, which may fill the cache; afterwards a new skill would
  // look like a known one and its effects and sounds wouldn't be prepared.
  bool isNew = !skillInfoCache.contains(skillInfoId);
  auto info = LuaDataInterface::AskOnce(skillInfoCache, "GetSkillNatvInfo", skillInfoId);
  // The blank configuration has the id 0, by which CreateSkillObjById recognises an unknown skill.
  if (!info) return New<SkillInfo>();
  if (isNew) Prepare(*info);
  return info;
}

// Returns none for an unknown id or a key without a class, so callers have to check the result.
// The slots pass true for `initial`, skills that are played directly pass false.
Ref<BaseSkillObj> ShootSkillManager::CreateSkillObjById(const Ref<ChaState>& chaState, int skillId,
                                                        bool initial) {
  LUA_METHOD(CreateSkillObjById, chaState, skillId, initial);
  Ref<SkillInfo> info = GetSkillConfigById(skillId);
  if (info->id == 0) return none;
  int key = ClassOf(*info);
  Ref<BaseSkillObj> skill = Skills::Make(key);
  if (!skill) {
    engine::Log::errorOnce("No class for the skill " + std::to_string(skillId));
    return none;
  }
  skill->Init(chaState, info, key, initial);
  return skill;
}

void ShootSkillManager::AddActiveSkill(const Ref<ChaState>& chaState, int skillId) {
  LUA_METHOD(AddActiveSkill, chaState, skillId);
  if (skillId <= 0) return;
  auto skill = CreateSkillObjById(chaState, skillId, true);
  if (!skill) return;
  if (Is(skill->info->skillType, ESkillType::Active) && skill->info->releaseType == 0) {
    engine::Log::error("The skill " + std::to_string(skillId) + " doesn't tell how it is aimed");
  }
  // The place in this list is the index that PlayActiveSkill gets, so the order of adding decides
  // which button a skill has.
  activeSkillList->push_back(skill);
  if (auto aim = ShootSkillReleaseManager::InstanceIfAlive()) aim->PreLoadResByType();
}

void ShootSkillManager::AddSlots(const Ref<ChaState>& chaState, const std::vector<int>& skillIds) {
  LUA_METHOD(AddSlots, chaState, skillIds);
  if (chaState->characterInfo.camp != ECamp::Our) return;  // only the player's side has buttons
  // Collects the skills that this character already has in slots, so that a later call with the
  // same ids doesn't add them again. The same skill in another character's slot doesn't count.
  std::vector<int> known;
  for (const auto& skill : *activeSkillList) {
    if (Ref<ChaState>(skill->caster) == chaState) known.push_back(skill->info->id);
  }
  for (int id : skillIds) {
    if (id <= 0 || std::ranges::count(known, id)) continue;
    // Guarded one by one, so a skill that fails to load doesn't keep the others from their slots.
    engine::guarded({"skill", id}, [&] {
      auto type = static_cast<ESkillType>(GetSkillConfigById(id)->skillType);
      if (type == ESkillType::Active || type == ESkillType::Tower) AddActiveSkill(chaState, id);
    });
  }
}

// The skill joins the list after its start, so skills that DoStart itself plays stand before it. A
// failed start goes straight to Fail and the skill is not listed.
void ShootSkillManager::Run(const Ref<BaseSkillObj>& skill) {
  LUA_METHOD(Run, skill);
  skill->CompleteAim();
  if (engine::guarded("start of skill", [&] { skill->DoStart(); })) {
    runningSkillList.push_back(skill);
  } else {
    Fail(skill);
  }
}

// An index without a slot does nothing. The release data must be set before Run, which completes
// the aim and starts the skill. Afterwards the slot is refilled only if it still holds this skill,
// since the start may have changed the list.
void ShootSkillManager::PlayActiveSkill(int index, const Ref<ChaState>& lockTarget,
                                        engine::Vec3 position, engine::Quat rotation) {
  LUA_METHOD(PlayActiveSkill, index, lockTarget, position, rotation);
  Ref<BaseSkillObj> skill = GetActiveSkillDataByIndex(index);
  if (!skill) return;
  skill->SetReleaseData(lockTarget, position, rotation);
  Run(skill);
  // The next skill behind the button is made after the start, since buffs that this one has given
  // its caster count for the cooldown.
  if (GetActiveSkillDataByIndex(index) == skill) (*activeSkillList)[index] = Fresh(skill);
}

void ShootSkillManager::PlaySkill(const Ref<ChaState>& chaState, const std::vector<int>& skillIds) {
  LUA_METHOD_N(3, PlaySkill, chaState, skillIds);
  for (int id : skillIds) {
    if (id != 0) PlaySkill(chaState, id);
  }
}
// The returned skill need not be running: it may have failed at its start, or be an active skill
// or tower, which the call below doesn't start. A null character is let through, for skills
// without a caster.
Ref<BaseSkillObj> ShootSkillManager::PlaySkill(const Ref<ChaState>& chaState, int skillId) {
  LUA_METHOD_N(2, PlaySkill, chaState, skillId);
  if (chaState && !chaState->IsInUse) return none;  // characters that have gone use no skills
  Ref<BaseSkillObj> skill = CreateSkillObjById(chaState, skillId, false);
  if (skill) PlaySkill(skill);
  return skill;
}
void ShootSkillManager::PlaySkill(const Ref<BaseSkillObj>& skillObj) {
  LUA_METHOD(PlaySkill, skillObj);
  auto type = static_cast<ESkillType>(skillObj->info->skillType);
  // Active skills and towers wait behind their buttons.
  if (type == ESkillType::Active || type == ESkillType::Tower) return;
  // ChaId tells a caster that has gone from one that was never there: with the id 0 the skill runs
  // without a caster.
  if (!skillObj->caster && skillObj->caster.ChaId() != 0) return;  // the skill's caster has gone
  Ref<BaseSkillObj> skill = skillObj;  // held, since only the caster's list may have kept it
  Run(skill);
  Ref<ChaState> caster = skill->caster;
  // The used object goes on running while the caster's list gets a new one under the same id. The
  // caster is looked up after Run, since the skill may have removed it.
  if (type == ESkillType::AIActive && caster) caster->skills[skill->info->id] = Fresh(skill);
}

Ref<BaseSkillObj> ShootSkillManager::GetActiveSkillDataByIndex(int index) const {
  LUA_METHOD(GetActiveSkillDataByIndex, index);
  bool isSlot = index >= 0 && index < static_cast<int>(activeSkillList->size());
  return isSlot ? (*activeSkillList)[index] : none;
}

bool ShootSkillManager::CheckSkillReleaseDistance(const Ref<BaseSkillObj>& skillObj) const {
  LUA_METHOD(CheckSkillReleaseDistance, skillObj);
  Ref<ChaState> caster = skillObj->caster, target = caster ? caster->GetAttackTarget() : none;
  float reach = skillObj->info->releaseDistance;
  if (!target || reach <= 0) return false;
  float distance = engine::distance(PlaceOf(caster), PlaceOf(target));
  // Measures to the edge of the target's body: at a distance of 5.5 with a body radius of 1, 4.5
  // is left, which is within a reach of 5. Exactly 5 would not be.
  return distance - target->characterInfo.bodyRadius < reach;
}

void ShootSkillManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  // The cooldowns of the slots run on below 0; nothing here stops them at it.
  for (const auto& skill : *activeSkillList) skill->CD -= deltaTime;
  // Those that begin meanwhile have their turn at once, but they may begin each other without end.
  size_t due = runningSkillList.size() + 100;
  // With 3 skills running at the beginning, at most 103 turns are given in this frame. The size is
  // read anew each time because skills may join or leave during a turn.
  for (size_t i = 0; due-- > 0 && i < runningSkillList.size();) {
    Ref<BaseSkillObj> skill = runningSkillList[i];
    bool fine = engine::guarded("skill", [&] { skill->DoUpdate(deltaTime); });
    if (fine && !skill->isFinish) {
      ++i;
      continue;
    }
    // End normally erases the skill, so the next one moves to index i and the index must not
    // advance.
    fine ? End(skill) : Fail(skill);
    // The rules may have kept the skill in the list.
    bool stays = i < runningSkillList.size() && runningSkillList[i] == skill;
    // Steps past a skill that is still listed; otherwise it would use up the remaining turns of
    // this frame.
    if (stays) ++i;
  }
}

void ShootSkillManager::End(const Ref<BaseSkillObj>& skill) {
  LUA_METHOD(End, skill);
  // The skill leaves the list before DoDestroy, so whatever that starts or ends finds the list
  // without it.
  std::erase(runningSkillList, skill);
  skill->isRunning = false;
  // Guarded, so that what the skill has taken is given back even if DoDestroy fails.
  engine::guarded("end of skill", [&] { skill->DoDestroy(); });
  skill->taken.GiveBack();
}
void ShootSkillManager::Fail(const Ref<BaseSkillObj>& skill) {
  LUA_METHOD(Fail, skill);
  // LetGo has to run before End, which then cleans up as for a skill that finished normally.
  skill->LetGo();
  End(skill);
}

void ShootSkillManager::Dispose() {
  LUA_METHOD(Dispose);
  // The list is moved out first, because End erases from runningSkillList and would otherwise
  // disturb this loop.
  for (const auto& skill : std::exchange(runningSkillList, {})) End(skill);
  activeSkillList->clear();
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::ShootSkillManager>;
