#pragma once
#include "client/core/pools/pool_element.h"
#include "client/shooter/characters/answers.h"
#include "client/shooter/characters/cha_one_life.h"
#include "client/shooter/characters/character_info.h"
#include "client/shooter/show/shoot_audio_source_obj.h"
#include "engine/graphics/property_block.h"
#include "engine/scene/scene.h"

namespace engine {
class Animator;
class NavigationAgent;
class Renderer;
class SkinnedRenderer;
}  // namespace engine
namespace client {
class RenderEntity;
}
namespace client::Vorn::Res {
class AssetReference;
}

namespace client::Vorn::ShootingGame {

class EffectEntity;
class UnitAnim;
class UnitBindManager;
class UnitMove;
class UnitRotate;

// A character of the mini-game: the hero, teammates, towers, enemies. It is pooled by its model; whoever keeps
// one over frames keeps a ChaLife. The rules, skills and buffs read and write its fields: those of one life, and below
// those that stay with the model.
class ChaState : public IPoolElement, public ChaOneLife {
 public:
  // What it is, and how it begins (cha_state.cpp). CharacterManager calls these in this order.
  void Reset();
  void Init(CharacterInfo chaInfo, const Ref<PropertyInfo>& baseProp, bool use);
  void SetBaseInfo(CharacterInfo chaInfo, const Ref<PropertyInfo>& baseProp);
  void InitResource();  // full of life
  void SetAdditionalProp(const std::vector<Ref<PropertyInfo>>& props);
  void Born();
  void SetView(const Ref<engine::SceneObject>& model);
  void synchronizedUnits();
  void InitPhysics();
  void InitBlood();
  void ShowLife(int life, bool notween) const;  // on its bar
  void InitSkill();
  void InitSkill(const std::vector<int>& skillIds);
  void Retire();  // ends what it still does, before it goes back to its pool
  std::vector<Delegate<void()>> TakeAnswers();  // of all who wait for what it does
  void Destroy() override;

  bool IsMainPlayer() const;
  bool IsHero() const;  // the player's, or a mate
  bool IsBorn() const;
  bool IsCannotBeSelected() const;
  Ref<PropertyInfo> property() const;
  int Shield() const;
  float immuneTime() const;
  void immuneTime(float time);  // the longer one counts
  Ref<engine::Transform> RotateNode() const;
  engine::Vec3 Forward() const;
  Ref<engine::Transform> GetBindPointTRS(const std::string& key) const;

  // Its frame, life and death (cha_state_frame.cpp).
  void DoUpdate(float deltaTime);
  void ModResource(const Ref<ChaResource>& value,
                   bool burning);  // afterwards value holds what was left of it
  void ForceChangeHP(int hp);
  void Kill(bool hasRemoveAnim, bool ignoreResurrection);
  engine::Vec3 PlaceOfDeath() const;  // or where it is, while it lives
  void MaxLifeTime(float deltaTime);
  void BornDurationUpdate(float deltaTime);
  void DeathRemoveDurationUpdate(float deltaTime);

  // Attacks (cha_state_combat.cpp).
  bool IsAttacking() const;
  bool IsMultistageAttacking() const;
  bool IsInPowerStorage() const;
  bool IsInAttackInterval() const;  // an attack ends about now, or there is none
  bool IsFirePose() const;
  float AttackCD() const;
  void AttackCD(float seconds);
  ChaControlState controlState() const;
  bool IsConfusion() const;
  bool IsSkilling() const;
  void IsSkilling(bool skilling);
  bool IsSkillIntervalCD() const;
  void PlaySkillAnim(int skillAnim);
  void StopSkill();
  void StartAttack();
  void CancelAttack(bool force);
  void RemoveBulletLauncher(const Ref<BulletLauncher>& bulletLauncher);
  void SetAttackTarget(const Ref<ChaState>& target);
  Ref<ChaState> GetAttackTarget() const;  // none once it has fallen or changed sides
  bool CheckCanAttack() const;
  bool AICheckAttackTargetDistnace();

  // Buffs and attributes (cha_state_buffs.cpp). It carries one buff of each family, which is their id / 100.
  bool HasBuff(int buffId) const;
  Ref<BaseBuffObj> GetBuffObj(int buffId) const;  // one that has begun
  bool AddBuff(const Ref<BaseBuffObj>& buffObj);
  void RemoveBuff(int buffId, bool forceRemoveEffect);
  void UpdateSkillBuff(float deltaTime);
  void AttrRecheck();

  // Moves and turns (cha_state_moves.cpp). An order to move holds for one frame.
  void OrderMoveBy(engine::Vec3 move);
  void OrderRotateTo(float degree);
  void OrderEventMoveTo(engine::Vec3 target, const Delegate<void()>& callBack);
  void OrderSkillMoveTo(engine::Vec3 target, float speed);
  void ClearSkillMoveTo();
  void OrderSkillRotateTo(float degree);
  void ClearSkillRotateTo();
  void AddForceMove(const Ref<MovePreorder>& movePreorder);
  void RotateToDir(engine::Vec3 point, float duration, const Delegate<void()>& callBack);
  void ForcedMoveAndRotate();
  bool IsLed() const;  // the level's script has sent it somewhere

  // How it looks (cha_state_looks.cpp).
  void InitRenderers();
  void SetShadowCasting(bool cast);
  void ChangeSelectEffect(bool select);
  void ChangeTimeEffect(bool select);
  void SetAlpha(float alpha);
  void ResetMaterial();
  void FadeTo(float duration, const Delegate<void()>& action);
  void Hide(int by);  // by one more, or one less
  void PlayEffect(int effectId, engine::Vec3 offest, const std::string& audioPath);
  bool PlayEventAnim(const std::string& animName, bool b);
  void SwitchAnimControll(const std::string& path, const Delegate<void()>& callBack);
  void ResetAnimControll();
  void PauseAnim();
  void ResumeAnim();

  // What its AI asks and does (cha_state_ai.cpp).
  int AIType();
  void AIType(int type);
  void SetAIEnable(bool enable);
  bool AICheckIsDie() const;
  bool AICheckIsInAttackInterval() const;
  bool AIPlaySkill(const Ref<BaseSkillObj>& skillObj);
  void AIPlayDie();
  void AIPlayIdle();
  void AIMoveTo(engine::Vec3 point, bool cancelAttack);
  void AIPlayMoveToAttackTarget();
  void AIPlayMoveToFollowTarget();
  bool AICheckFollowTargetStart() const;
  bool AICheckFollowTargetEnd() const;
  bool AICheckFollowAttackTargetEnd();
  void SetFollowTarget(const Ref<ChaState>& target);
  Ref<ChaState> GetFollowTarget() const;
  engine::Vec3 GetRandomOffsetPos(engine::Vec3 position);

  // Weapons (cha_state_weapons.cpp).
  Ref<WeaponObj> GetCurrWeaponObj(bool ignoreLightSaber) const;
  Ref<WeaponObj> GetWeaponInfoByIsCru(bool isCur) const;
  void AddWeapon(const Ref<WeaponInfo>& weaponInfo, const Ref<PropertyInfo>& weaponProp);
  void CollectWeapon(const Ref<WeaponInfo>& weaponInfo, const Ref<PropertyInfo>& weaponProp);
  void CollectWeapon(const Ref<WeaponInfo>& weaponInfo, const Ref<PropertyInfo>& weaponProp,
                     bool createCollectWeaponEvent);
  void SwitchWeapon(int index, bool playerCall);
  bool SwitchWeapon();
  void SwitchLightsaber(bool useLightSaber, bool switchWeapon, bool pinchOff);
  void LoadWeaponPrefab(const Ref<WeaponObj>& weaponObj);
  void SwitchWeaponGO(const std::string& modelPath);
  void CheckTwoGun();
  void SwitchWeaponAnim();
  void AddUnlockWeaponPropertyIdList(const Ref<PropertyInfo>& prop);
  void PassiveFillingBullets();
  float StartFillingBullets();  // seconds that it takes, 0 when it doesn't begin
  void FinishFillingBullets();
  void DiscontinueFillingBullets();

  int chaId = 0;  // another one in each life
  CharacterInfo characterInfo;
  Ref<PropertyInfo> _baseProp = New<PropertyInfo>();
  bool _isUse = false;

  // Its model
  Weak<engine::Transform> transform;
  Delegate<void(Ref<ChaState>)> whenViewed;  // its maker waits for it
  bool IsLoading = false, IsSetViewed = false;
  Weak<engine::Transform> _rotateNode;
  Weak<UnitMove> _unitMove;
  Weak<UnitAnim> _unitAnim;
  Weak<engine::Animator> _animator;
  Weak<UnitRotate> _unitRotate;
  Weak<UnitBindManager> _bindPoints;
  Weak<engine::NavigationAgent> _navMeshAgent;
  std::vector<Ref<Res::AssetReference>> assetReferences;

  // How it looks and sounds
  Ref<EffectEntity> bornEffect;
  Ref<ShootAudioSourceObj> fillingBulletAudioSource, moveForwardAudioSource, moveBackAudioSource;
  std::vector<Ref<RenderEntity>> _objRenderes;
  Ref<engine::PropertyBlock> _objMPB;
  engine::Color _selectColor{2, 0.2f, 0, 1};
  bool _bSelect = false, _bTime = false;
  int _shadowDataId = 0;
  std::vector<Weak<engine::SkinnedRenderer>> tempSkinnedRenderList;
  std::vector<engine::Vec3> offsetPosList;  // around it, for its followers
  BOOST_DESCRIBE_CLASS(ChaState, (IPoolElement, ChaOneLife),
                       (chaId, characterInfo, _baseProp, _isUse, transform, IsLoading, IsSetViewed,
                        _rotateNode, _unitMove, _unitAnim, _animator, _unitRotate, _bindPoints,
                        _navMeshAgent, assetReferences, bornEffect, fillingBulletAudioSource,
                        moveForwardAudioSource, moveBackAudioSource, _objRenderes, _objMPB,
                        _selectColor, _bSelect, _bTime, _shadowDataId, tempSkinnedRenderList,
                        offsetPosList),
                       (), ())

 private:
  void ShowBlood() const;
  void Rest();
  void EndEventMove();
  bool WalkAsLed();
  void TakeRenderers(const Ref<engine::SceneObject>& part);
  void HideRenderers(const Ref<engine::SceneObject>& part);
  bool HasBar() const;
  float DistanceToFollowed() const;  // beyond its place beside whom it follows

  Answers answers_, faded_;
  std::vector<Weak<engine::Renderer>> shadowless_;  // while they fade
  std::vector<Weak<engine::Renderer>> hidden_;
};
engine::Vec3 PlaceOf(const Ref<ChaState>& one);

}  // namespace client::Vorn::ShootingGame
