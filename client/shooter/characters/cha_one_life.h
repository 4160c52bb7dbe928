#pragma once
#include <unordered_map>

#include "client/core/collections/ordered_map.h"
#include "client/shooter/bullets/weapon_obj.h"
#include "client/shooter/characters/cha_life.h"
#include "client/shooter/characters/cha_records.h"
#include "client/shooter/characters/property_info.h"
#include "engine/base/describe.h"

namespace engine {
class AnimatorController;
}  // namespace engine

namespace client::Vorn::ShootingGame {

class BaseBuffObj;
class BaseSkillObj;
class BulletLauncher;

// What belongs to one life of a pooled character. `ChaState::Reset` makes all of it anew, so nothing that stands here
// outlasts a life.
struct ChaOneLife {
  int unitGroupId = 0;

  // Life and strength
  Ref<ChaResource> resource = New<ChaResource>(1, 0, 0);
  int _shield = 0;
  Ref<PropertyInfo> _prop = New<PropertyInfo>();
  std::vector<Ref<PropertyInfo>> _playerEquipProp;
  bool IsDead = false, _burningDeath = false;
  float _bornDuration = 0, _removeDuration = 0, _immuneTime = 0;  // seconds left
  float _currLifeTime = 0;
  float beAttacked = 0;  // seconds since which it was hurt, from 2 down

  // What it does
  ChaControlState timelineControlState;  // scripted scenes write it
  int holders = 0;                       // skills that keep it from doing anything,
  int hiders = 0;                        // or from being seen
  ChaLife _attackTarget;
  float _attackCD = 0, _firePoseDuration = 0, _skillIntervalCD = 0, roarInterval = 0,
        changeAttackTargetCD = 0;  // seconds left
  bool _isSkilling = false;
  Weak<BaseSkillObj> busyWith;  // its skill, if it performs one
  OrderedMap<int, Ref<BaseSkillObj>> skills;
  OrderedMap<int, Ref<BaseBuffObj>> buffs;
  std::vector<ChaLife> subordinateList;

  // Where it is sent
  bool _bEventControlMove = false;
  engine::Vec3 _moveByOrder, _eventMoveToOrder;
  Delegate<void()> _eventMoveToCallBack;
  engine::Vec3 _skillMoveToOrder;
  float _skillMoveSpeed = 0, _skillRotateToOrder = 0, _rotateToOrder = 0;
  std::vector<Ref<MovePreorder>> _additionalMove;

  bool isFadeToing = false;

  // Weapons
  bool IsFillingBullets = false, IsSwitchingWeapons = false;
  int _currUseWeaponIdx = 0;
  bool _useLightSaber = false;
  Ref<WeaponObj> _lightSaberObj;
  std::vector<Ref<WeaponObj>> _currWeaponObjList;
  std::vector<Ref<PropertyInfo>> _currUnlockWeaponPropertyList;
  std::unordered_map<std::string, Weak<engine::Transform>> _weaponObjCacheDict;  // models by path
  std::vector<Ref<BulletLauncher>> _bulletLauncherList;
  std::unordered_map<std::string, Ref<engine::AnimatorController>> _aniControllerDict;  // by path
  std::string muzzleBindPointName;

  // Its wits
  int aiType = -1;  // -1: that of its configuration
  int aiState = 0;  // EAIState, several at once
  bool AIEnabled = true;
  int LockAttackGroupId = 0;  // the only ones that it attacks
  float aiFollowInnerDistance = 1, aiFollowOuterDistance = 2,
        aiFollowInnerDistanceHasAttackTarget = 4, aiFollowOuterDistanceHasAttackTarget = 7;
  engine::Vec3 followOffset;
  ChaLife followTarget;
  engine::Vec3 autoBattleLastDir;
  bool autoBattleMoveLeft = false, autoBattleMoveBack = false, autoBattleMoveFront = false;
  int autoBattleMoveToIndex = 0;
  DESCRIBE_LONG(
      ChaOneLife, (),
      (unitGroupId, resource, _shield, _prop, _playerEquipProp, IsDead, _burningDeath,
       _bornDuration, _removeDuration, _immuneTime, _currLifeTime, beAttacked, timelineControlState,
       holders, hiders, _attackTarget, _attackCD, _firePoseDuration, _skillIntervalCD, roarInterval,
       changeAttackTargetCD, _isSkilling, skills, buffs, subordinateList, _bEventControlMove,
       _moveByOrder, _eventMoveToOrder, _eventMoveToCallBack, _skillMoveToOrder, _skillMoveSpeed,
       _skillRotateToOrder, _rotateToOrder, _additionalMove, isFadeToing),
      (IsFillingBullets, IsSwitchingWeapons, _currUseWeaponIdx, _useLightSaber, _lightSaberObj,
       _currWeaponObjList, _currUnlockWeaponPropertyList, _weaponObjCacheDict, _bulletLauncherList,
       _aniControllerDict, muzzleBindPointName, aiType, aiState, AIEnabled, LockAttackGroupId,
       aiFollowInnerDistance, aiFollowOuterDistance, aiFollowInnerDistanceHasAttackTarget,
       aiFollowOuterDistanceHasAttackTarget, followOffset, followTarget, autoBattleLastDir,
       autoBattleMoveLeft, autoBattleMoveBack, autoBattleMoveFront, autoBattleMoveToIndex))

 protected:
  // On its way where the script has sent it: how long it has been standing still, and where.
  struct Halt {
    engine::Vec3 place;
    float seconds = 0;
  };
  Halt halt_;
  std::string wantedAnimControll_;
  int askedForRevival_ = -1;  // in which frame the rules were
  engine::Vec3 placeOfDeath_;
};

}  // namespace client::Vorn::ShootingGame
