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

// What belongs to one life of a pooled character. `ChaState::Reset` makes all of it anew, so
// nothing that stands here outlasts a life.
struct ChaOneLife {
  int unitGroupId = 0;

  // The character's life and strength
  Ref<ChaResource> resource = New<ChaResource>(1, 0, 0);
  int _shield = 0;
  Ref<PropertyInfo> _prop = New<PropertyInfo>();
  std::vector<Ref<PropertyInfo>> _playerEquipProp;
  bool IsDead = false, _burningDeath = false;
  // Seconds left of the birth, of the removal and of the immunity.
  float _bornDuration = 0, _removeDuration = 0, _immuneTime = 0;
  float _currLifeTime = 0;
  float beAttacked = 0;  // seconds left of the two that follow a wound

  // What the character does
  ChaControlState timelineControlState;  // what scripted scenes allow the character
  int holders = 0;                       // number of skills that keep the character from acting
  int hiders = 0;                        // number of those who hide the character
  ChaLife _attackTarget;
  float _attackCD = 0, _firePoseDuration = 0, _skillIntervalCD = 0, roarInterval = 0,
        changeAttackTargetCD = 0;  // seconds left until each of these may happen again
  bool _isSkilling = false;
  Weak<BaseSkillObj> busyWith;  // the skill that the character performs now
  OrderedMap<int, Ref<BaseSkillObj>> skills;
  OrderedMap<int, Ref<BaseBuffObj>> buffs;
  std::vector<ChaLife> subordinateList;

  // Where the character is sent
  bool _bEventControlMove = false;
  engine::Vec3 _moveByOrder, _eventMoveToOrder;
  Delegate<void()> _eventMoveToCallBack;
  engine::Vec3 _skillMoveToOrder;
  float _skillMoveSpeed = 0, _skillRotateToOrder = 0, _rotateToOrder = 0;
  std::vector<Ref<MovePreorder>> _additionalMove;

  bool isFadeToing = false;

  // The character's weapons
  bool IsFillingBullets = false, IsSwitchingWeapons = false;
  int _currUseWeaponIdx = 0;
  bool _useLightSaber = false;
  Ref<WeaponObj> _lightSaberObj;
  std::vector<Ref<WeaponObj>> _currWeaponObjList;
  std::vector<Ref<PropertyInfo>> _currUnlockWeaponPropertyList;
  std::unordered_map<std::string, Weak<engine::Transform>> _weaponObjCacheDict;  // weapons by path
  std::vector<Ref<BulletLauncher>> _bulletLauncherList;
  // Animator controllers by the path of their asset.
  std::unordered_map<std::string, Ref<engine::AnimatorController>> _aniControllerDict;
  std::string muzzleBindPointName;

  // How the character decides what to do
  int aiType = -1;  // EAIType of the character; -1: as configured
  int aiState = 0;  // EAIState, several at once
  bool AIEnabled = true;
  int LockAttackGroupId = 0;  // the only group that is attacked; 0: everybody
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
  // A stop on the way to where the level's script has sent the character: how long it has been
  // standing still, and where.
  struct Halt {
    engine::Vec3 place;
    float seconds = 0;
  };
  Halt halt_;
  std::string wantedAnimControll_;
  int askedForRevival_ = -1;  // frame in which the rules were last asked for a revival; -1: never
  engine::Vec3 placeOfDeath_;
};

}  // namespace client::Vorn::ShootingGame
