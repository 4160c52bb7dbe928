// What goes with an army: dust, the mark over a fight, sounds, and the ground that it keeps free of castles.
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/core/game_define.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec3;

// While the world is left, effects end before fights and armies do.
void RArm::ShowEffect(ArmEffectType type, const std::string& path) {
  LUA_METHOD(ShowEffect, type, path);
  if (auto effects = ArmEffectManager::InstanceIfAlive())
    effects->ShowArmEffect(ArmId(), type, path, 1, {});
}
void RArm::HideEffect(const std::string& path) {
  LUA_METHOD(HideEffect, path);
  if (auto effects = ArmEffectManager::InstanceIfAlive()) effects->Reveive(ArmId(), path, false);
}

void RArm::ShowMoveEffect() {
  LUA_METHOD(ShowMoveEffect);
  constexpr float slowest = 0.1f;
  Ref<LArm> army = _lArm();
  // An army slower than 0.1 counts as standing and raises no dust.
  if (!army || army->AType == ArmType::NEWCITYHUMEN || army->Speed < slowest) return;
  if (currFormat_ == Format::Disable) return;
  // Monsters raise dust only in a fight, even if they move fast enough outside one.
  if (army->AType == ArmType::MONSTER && !army->isInFighting) return;
  if (IsContainSoldierType(static_cast<int>(SoldierType::Fly), true)) return;  // they raise no dust
  ShowEffect(ArmEffectType::MoveEffect, curMoveEffectPath_);
}

void RArm::ReceiveMoveEffect() {
  LUA_METHOD(ReceiveMoveEffect);
  HideEffect(curMoveEffectPath_);
}

void RArm::ChangeMoveEffect(const std::string& path) {
  LUA_METHOD(ChangeMoveEffect, path);
  if (path.empty() || path == curMoveEffectPath_) return;
  // The old dust is found by its path, so it must go before the member is overwritten. The new
  // path is kept even if ShowMoveEffect then decides against showing it; a later call will use it.
  ReceiveMoveEffect();
  curMoveEffectPath_ = path;
  ShowMoveEffect();
}

// By the first group with foot soldiers.
int RArm::FindFightEffectType() const {
  LUA_METHOD(FindFightEffectType);
  for (const Ref<RArmGroup>& group : *groupList_) {
    // The order of the groups counts more than the order of these types. If group 0 has only
    // zombies and group 1 has infantry, the answer is Zombie.
    for (SoldierType type : {SoldierType::Infantry, SoldierType::Zombie}) {
      if (group->CheckHaveSoldierType(static_cast<int>(type))) return static_cast<int>(type);
    }
  }
  // Zero means that no kind was found, and makes CheckShowFightEffect search again at its next
  // call.
  return 0;
}

void RArm::CheckShowFightEffect() {
  LUA_METHOD(CheckShowFightEffect);
  // The kind is searched for until one is found and then kept until Disable. So hiding names the
  // same kind as showing did, even if the groups have changed in between.
  if (bShowFightEffectTypeIndex_ == 0) bShowFightEffectTypeIndex_ = FindFightEffectType();
  if (bShowFightEffectTypeIndex_ < 1) return;
  bool isNear = currFormat_ != Format::Disable && GetArmType() != ArmType::NEWCITYHUMEN;
  bool shows = isNear && GetArmIsFighting();
  if (std::exchange(bShowFightEffect_, shows) == shows) return;
  Ref<ArmEffectManager> effects = ArmEffectManager::InstanceIfAlive();
  if (!effects) return;
  if (shows) {
    effects->ShowArmFightEffect(bShowFightEffectTypeIndex_, ArmId(), ArmEffectType::EnmyEffect, 1);
  } else {
    effects->HideArmFightEffect(bShowFightEffectTypeIndex_, ArmId());
  }
}

void RArm::ShowCastleCollisionArena(bool visible) {
  LUA_METHOD(ShowCastleCollisionArena, visible);
  constexpr Vec3 aboveGround{0, 0.01f, 0};
  Ref<LArm> army = _lArm();
  if (!army) return;
  // Set before CheckBoxShow reads it below, and before a load starts, because the load looks at it
  // again when it ends.
  bShowCollisionArena_ = visible;
  int size = std::get<1>(ArmManager::Instance()->GetPlaceArmArena(army->luaArmType, 0));
  // Done before the size is tested, so the collider follows the request even for an army whose
  // arena has size 0.
  if (boxCollider_) boxCollider_->setEnabled(CheckBoxShow());
  if (size == 0) return;
  // Once the model is there it is never loaded again here. Hiding shrinks it to scale 0.
  if (castleArena_) return SizeArena(visible ? size : 0);
  // Hiding needs no work before the model has come, since the cleared flag makes the callback turn
  // it away. A second request to show relies on the load that has already begun.
  if (!visible || arenaAsset_) return;
  arenaAsset_.Load(GameDefine::CASTLEARENA_PATH, this,
                   [this, size, aboveGround](const Ref<engine::Template>& model) {
                     // The arena may have been hidden, or the object lost, while the model was
                     // loading. Disable clears the flag too, which keeps a pooled view from
                     // reaching SizeArena without an army.
                     if (!model || !bShowCollisionArena_ || !Target()) return false;
                     castleArena_ = engine::copy(model, Target()->object())->transform();
                     // Lifted by 0.01 so that it doesn't lie level with the ground.
                     castleArena_->setLocalPosition(GameDefine::CITY_OFFSET_View + aboveGround);
                     SizeArena(size);
                     ShowCollisionState(true);
                     return true;
                   });
}

// Needs both an army and a loaded model; the callers see to that.
void RArm::SizeArena(int size) {
  LUA_METHOD(SizeArena, size);
  Ref<LArm> army = _lArm();
  army->collisionSize = size;
  // With size 4 and soldiers showing, the scale is 4. If the army hides its soldiers the model
  // shrinks to 0, while collisionSize stays 4.
  castleArena_->setLocalScale(Vec3::one * (army->isShowSolider ? size : 0.0f));
}

void RArm::ShowCollisionState(bool vaild) {
  LUA_METHOD(ShowCollisionState, vaild);
  constexpr engine::Color red{1, 0, 0, 1};
  auto renderer =
      castleArena_ ? castleArena_->object()->inChildren<engine::MeshRenderer>(true) : none;
  // Nothing can be coloured until the model has come, which is why the load itself sets the first
  // colour.
  if (!renderer) return;
  engine::ShaderValues values;
  // The present values are read first, so that writing them back changes only the colour.
  renderer->getBlock(values);
  values.set("_Color", vaild ? engine::Color::white : red);
  renderer->setBlock(values);
}

// Soldiers of one role share one sound. Infantry that walks on ends its own.
void RArm::CheckPlayBattleSound() {
  LUA_METHOD(CheckPlayBattleSound);
  if (!isInitSoldier_) return;
  // Battle sounds belong to these two stages; the first call in another stage ends them all.
  if (_curRState != Stage::IN_FIGHT && _curRState != Stage::FightMove) return CloseAllBattleSound();
  for (const Ref<RArmGroup>& group : *groupList_) {
    for (const Ref<Soldier>& soldier : *group->GetSoldier()) {
      int role = soldier->ID();
      bool isInfantry = soldier->Type == static_cast<int>(SoldierType::Infantry);
      if (isInfantry && _curRState == Stage::FightMove) return CloseSound(playingFightSound_, role);
      PlayLoop(playingFightSound_, AudioGroup::War, role,
               SkillConfigManager::Instance()->GetRoleAttackSound(role));
    }
  }
}

// Goes through all soldiers, but PlayLoop turns away a role that already sounds. Thirty soldiers
// of two roles thus start two loops at most.
void RArm::CheckPlayRunSound() {
  LUA_METHOD(CheckPlayRunSound);
  if (!isInitSoldier_) return;
  if (_curRState != Stage::WALK && _curRState != Stage::FightMove) return CloseAllRunSound();
  for (const Ref<RArmGroup>& group : *groupList_) {
    for (const Ref<Soldier>& soldier : *group->GetSoldier()) {
      int role = soldier->ID();
      PlayLoop(playingRunSound_, AudioGroup::March, role,
               SkillConfigManager::Instance()->GetRoleRunSound(role));
    }
  }
}

// A world that ends has no sounds any more.
void RArm::PlayLoop(Sounds& sounds, AudioGroup group, int role, const std::string& path) {
  LUA_METHOD(PlayLoop, sounds, group, role, path);
  auto audio = EffectAudioManager::InstanceIfAlive();
  // A role that already has a loop keeps it, so this may be called again and again without
  // stacking sounds.
  if (!audio || path.empty() || sounds.contains(role)) return;
  if (!ArmManager::Instance()->IsShowAudio()) return;
  Ref<EffectAudioActor> sound = audio->SpwanPersistentEffectAudio(group, path, 0, none, true);
  if (!sound) return;
  // Given back at once and not entered in the map, so the role can try again at the next call.
  if (!sound->ArmyAudioSource) return audio->ReleasePersistentEffectAudio(sound, true);
  // Rooted at the army's object with no offset, so the sound belongs to the army and not to one
  // soldier.
  sound->ArmyAudioSource->SetRoot(Target(), Vec3());
  sounds[role] = sound;
}

// The role is passed by value, because the callers take it from the very entry that is erased
// here.
void RArm::CloseSound(Sounds& sounds, int role) {
  LUA_METHOD(CloseSound, sounds, role);
  auto found = sounds.find(role);
  if (found == sounds.end()) return;
  Ref<EffectAudioActor> sound = found->second;
  // Erased even when the audio manager is gone. The loops that close all sounds run until the map
  // is empty and would otherwise never end.
  sounds.erase(found);
  auto audio = EffectAudioManager::InstanceIfAlive();
  if (audio) audio->ReleasePersistentEffectAudio(sound, true);
}

void RArm::CloseAllBattleSound() {
  LUA_METHOD(CloseAllBattleSound);
  // Starts from the first entry each time, since CloseSound has just erased the former one.
  while (!playingFightSound_.empty()) {
    CloseSound(playingFightSound_, playingFightSound_.begin()->first);
  }
}
void RArm::CloseAllRunSound() {
  LUA_METHOD(CloseAllRunSound);
  while (!playingRunSound_.empty()) CloseSound(playingRunSound_, playingRunSound_.begin()->first);
}

}  // namespace client
