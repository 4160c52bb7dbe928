// What shows of an army, as it follows from the army's state.
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/core/game_define.h"

namespace client {

using engine::Vec3;

namespace {

void End(const Ref<EffectAudioActor>& sound) {
  auto audio = EffectAudioManager::InstanceIfAlive();
  if (audio) audio->ReleasePersistentEffectAudio(sound, true);
}

}  // namespace

void RArm::Show() {
  LUA_METHOD(Show);
  isToShow_ = false;
  if (!_lArm()) return;
  ShowSoldiers();
  ShowMoveEffect();
  CheckShowFightEffect();
  CheckPlayBattleSound();
  CheckPlayRunSound();
  ShowArena();
}

void RArm::ShowInNextFrame() {
  LUA_METHOD(ShowInNextFrame);
  isToShow_ = true;
}
bool RArm::IsToShow() const {
  LUA_METHOD(IsToShow);
  return isToShow_ && IsEnable();
}

// Whether the army can be seen. Whatever hides an army is asked here.
bool RArm::IsSeen() const {
  LUA_METHOD(IsSeen);
  Ref<LArm> army = _lArm();
  return army && army->isShowSolider && !army->isStealth() && !isStealthCanShow_;
}

bool RArm::HasMoved() const {
  LUA_METHOD(HasMoved);
  return isChangePos_ || isUpdateDir_ || isUpdateScale_;
}
bool RArm::HasOldSoldiers() const {
  LUA_METHOD(HasOldSoldiers);
  return look_.soldiers != (IsSeen() ? currFormat_ : Format::None) && !KeepsSoldiers();
}

// Exchanges the soldiers when another level of detail is due. The new ones fade in
// while the former fade out; fog and the edge of the screen cover them at once.
void RArm::ShowSoldiers() {
  LUA_METHOD(ShowSoldiers);
  constexpr float atOnce = -1, fadeOut = 0.5f;
  // Asks again in the next frame, when what replaces the soldiers may be there.
  if (KeepsSoldiers()) ShowInNextFrame();
  if (!HasOldSoldiers()) return;
  bool areNew = groupList_->empty();
  look_.soldiers = IsSeen() ? currFormat_ : Format::None;
  if (IsNear()) return areNew ? InitSoldier() : ChangeFormation();
  float time = IsSeen()               ? ArmManager::Instance()->GetSoliderHideTime()
               : _lArm()->isStealth() ? fadeOut
                                      : atOnce;
  DeleteGroup(time);
  RushBoxSize();
}

bool RArm::KeepsSoldiers() const {
  LUA_METHOD(KeepsSoldiers);
  return false;
}
bool RArm::AwaitsSoldiers() const {
  LUA_METHOD(AwaitsSoldiers);
  bool hasSome = false;
  for (const Ref<RArmGroup>& group : *groupList_) {
    for (const Ref<Soldier>& soldier : *group->GetSoldier()) {
      if (soldier->IsResReady()) return false;
      hasSome = true;
    }
  }
  return hasSome;
}
bool RArm::IsNear() const {
  LUA_METHOD(IsNear);
  return look_.soldiers && look_.soldiers != Format::None && look_.soldiers != Format::Disable;
}

// Replaces one effect of the army with another. While the player leaves the world,
// effects may have ended before armies do.
void RArm::Wear(std::string& worn, ArmEffectType type, const std::string& path) {
  LUA_METHOD(Wear, worn, type, path);
  if (worn == path) return;
  std::string former = std::exchange(worn, path);
  Ref<ArmEffectManager> effects = ArmEffectManager::InstanceIfAlive();
  if (!effects) return;
  if (!former.empty()) effects->Reveive(ArmId(), former, false);
  if (!path.empty()) effects->ShowArmEffect(ArmId(), type, path, 1, {});
}

void RArm::ShowMoveEffect() {
  LUA_METHOD(ShowMoveEffect);
  if (!RaisesDust()) return ReceiveMoveEffect();
  Wear(look_.dust, ArmEffectType::MoveEffect, curMoveEffectPath_);
}
void RArm::ReceiveMoveEffect() {
  LUA_METHOD(ReceiveMoveEffect);
  Wear(look_.dust, ArmEffectType::MoveEffect, "");
}
void RArm::ChangeMoveEffect(const std::string& path) {
  LUA_METHOD(ChangeMoveEffect, path);
  if (path.empty()) return;
  curMoveEffectPath_ = path;
  ShowInNextFrame();
}

bool RArm::RaisesDust() {
  LUA_METHOD(RaisesDust);
  constexpr float slowest = 0.1f;
  Ref<LArm> army = _lArm();
  if (!army || !IsNear() || HaveAllFallen() || !IsWalking() || army->Speed < slowest) return false;
  if (army->AType == ArmType::NEWCITYHUMEN) return false;
  if (army->AType == ArmType::MONSTER && !army->isInFighting) return false;
  return !IsContainSoldierType(static_cast<int>(SoldierType::Fly), true);
}

bool RArm::IsWalking() const {
  LUA_METHOD(IsWalking);
  return _curRState == Stage::WALK || _curRState == Stage::FightMove;
}

// The kind of soldier whose mark hangs over a fight: that of the first group with foot
// soldiers. The mark stays when they fall.
int RArm::FindFightEffectType() const {
  LUA_METHOD(FindFightEffectType);
  for (const Ref<RArmGroup>& group : *groupList_) {
    for (SoldierType type : {SoldierType::Infantry, SoldierType::Zombie}) {
      if (group->CheckHaveSoldierType(static_cast<int>(type))) return static_cast<int>(type);
    }
  }
  return 0;
}

void RArm::CheckShowFightEffect() {
  LUA_METHOD(CheckShowFightEffect);
  if (bShowFightEffectTypeIndex_ == 0) bShowFightEffectTypeIndex_ = FindFightEffectType();
  bool isMarked =
      IsNear() && !HaveAllFallen() && GetArmIsFighting() && GetArmType() != ArmType::NEWCITYHUMEN;
  int mark = isMarked ? bShowFightEffectTypeIndex_ : 0;
  int former = std::exchange(look_.mark, mark);
  Ref<ArmEffectManager> effects = ArmEffectManager::InstanceIfAlive();
  if (former == mark || !effects) return;
  if (former > 0) effects->HideArmFightEffect(former, ArmId());
  if (mark > 0) effects->ShowArmFightEffect(mark, ArmId(), ArmEffectType::EnmyEffect, 1);
}

// The ground that an army keeps free of castles.

void RArm::ShowCastleCollisionArena(bool visible) {
  LUA_METHOD(ShowCastleCollisionArena, visible);
  bShowCollisionArena_ = visible;
  isArenaFree_ = true;
  ShowInNextFrame();
}

// Shows the ground that the army keeps free of castles. A hidden army keeps it, too,
// but fingers don't find the army.
void RArm::ShowArena() {
  LUA_METHOD(ShowArena);
  Ref<LArm> army = _lArm();
  if (boxCollider_) boxCollider_->setEnabled(CheckBoxShow() && army->isShowSolider);
  int size = 0;
  if (bShowCollisionArena_) {
    size = std::get<1>(ArmManager::Instance()->GetPlaceArmArena(army->luaArmType, 0));
  }
  army->collisionSize = size;
  KeptGround::Shape ground;
  if (size > 0 && IsSeen()) ground = {GameDefine::CASTLEARENA_PATH, static_cast<float>(size)};
  if (ground.size != arena_.shape().size) arena_.Change(ground);
  arena_.Show(Target(), this, [](RArm& army) { army.ShowCollisionState(army.isArenaFree_); });
}

void RArm::ShowCollisionState(bool vaild) {
  LUA_METHOD(ShowCollisionState, vaild);
  isArenaFree_ = vaild;
  arena_.ShowState(vaild);
}

// Sounds of an army. Soldiers of one role share one sound.

void RArm::CheckPlayBattleSound() {
  LUA_METHOD(CheckPlayBattleSound);
  bool fights = _curRState == Stage::IN_FIGHT || _curRState == Stage::FightMove;
  if (!fights || !ArmManager::Instance()->IsShowAudio()) return CloseAllBattleSound();
  PlayLoops(playingFightSound_, AudioGroup::War, RolesThatFight());
}

// The roles whose fight is heard. Infantry that still walks doesn't fight, nor do those behind it.
std::set<int> RArm::RolesThatFight() const {
  LUA_METHOD(RolesThatFight);
  std::set<int> roles;
  for (const Ref<RArmGroup>& group : *groupList_) {
    for (const Ref<Soldier>& soldier : *group->GetSoldier()) {
      bool isInfantry = soldier->Type == static_cast<int>(SoldierType::Infantry);
      if (isInfantry && _curRState == Stage::FightMove) return roles;
      roles.insert(soldier->ID());
    }
  }
  return roles;
}

void RArm::CheckPlayRunSound() {
  LUA_METHOD(CheckPlayRunSound);
  if (!IsWalking() || !ArmManager::Instance()->IsShowAudio()) return CloseAllRunSound();
  std::set<int> roles;
  for (const Ref<RArmGroup>& group : *groupList_) {
    for (const Ref<Soldier>& soldier : *group->GetSoldier()) roles.insert(soldier->ID());
  }
  PlayLoops(playingRunSound_, AudioGroup::March, roles);
}

// Plays the loops of these roles and ends all others. While the player leaves the world
// there may be no sounds any more.
void RArm::PlayLoops(Sounds& sounds, AudioGroup group, const std::set<int>& roles) {
  LUA_METHOD(PlayLoops, sounds, group, roles);
  std::erase_if(sounds, [&roles](const auto& playing) {
    if (roles.contains(playing.first)) return false;
    End(playing.second);
    return true;
  });
  for (int role : roles) {
    if (!sounds.contains(role)) PlayLoop(sounds, group, role);
  }
}

void RArm::PlayLoop(Sounds& sounds, AudioGroup group, int role) {
  LUA_METHOD(PlayLoop, sounds, group, role);
  Ref<SkillConfigManager> tables = SkillConfigManager::Instance();
  std::string path =
      group == AudioGroup::War ? tables->GetRoleAttackSound(role) : tables->GetRoleRunSound(role);
  auto audio = EffectAudioManager::InstanceIfAlive();
  if (!audio || path.empty()) return;
  Ref<EffectAudioActor> sound = audio->SpwanPersistentEffectAudio(group, path, 0, none, true);
  if (!sound) return;
  if (!sound->ArmyAudioSource) return End(sound);
  sound->ArmyAudioSource->SetRoot(Target(), Vec3());
  sounds[role] = sound;
}

void RArm::CloseAllBattleSound() {
  LUA_METHOD(CloseAllBattleSound);
  PlayLoops(playingFightSound_, AudioGroup::War, {});
}
void RArm::CloseAllRunSound() {
  LUA_METHOD(CloseAllRunSound);
  PlayLoops(playingRunSound_, AudioGroup::March, {});
}

}  // namespace client
