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

// A character of the shooting game: the hero, teammates, towers, enemies. It is pooled by its
// model, so whoever keeps one over frames keeps a ChaLife. The rules, skills and buffs read and
// write its fields: ChaOneLife has those of one life, this class those that stay with the model.
class ChaState : public IPoolElement, public ChaOneLife {
 public:
  // What the character is, and how its life begins (cha_state.cpp). CharacterManager calls these
  // methods in this order.
  void Reset();
  void Init(CharacterInfo chaInfo, const Ref<PropertyInfo>& baseProp, bool use);
  void SetBaseInfo(CharacterInfo chaInfo, const Ref<PropertyInfo>& baseProp);
  void InitResource();  // gives the character all its hit points
  void SetAdditionalProp(const std::vector<Ref<PropertyInfo>>& props);
  void Born();
  void SetView(const Ref<engine::SceneObject>& model);
  void synchronizedUnits();
  void InitPhysics();
  void InitBlood();
  void ShowLife(int life, bool notween) const;  // shows `life` on the life bar
  void InitSkill();
  void InitSkill(const std::vector<int>& skillIds);
  void Retire();  // ends what the character still does, before it goes back to its pool
  // Takes the callbacks of all who wait for the character.
  std::vector<Delegate<void()>> TakeAnswers();
  void Destroy() override;

  bool IsMainPlayer() const;
  bool IsHero() const;  // the main player or a teammate
  bool IsBorn() const;
  bool IsCannotBeSelected() const;
  Ref<PropertyInfo> property() const;
  int Shield() const;
  float immuneTime() const;
  void immuneTime(float time);  // makes the character immune; the longer time counts
  Ref<engine::Transform> RotateNode() const;
  engine::Vec3 Forward() const;
  Ref<engine::Transform> GetBindPointTRS(const std::string& key) const;

  // The character's frame, life and death (cha_state_frame.cpp).
  void DoUpdate(float deltaTime);
  void ModResource(const Ref<ChaResource>& value,
                   // Afterwards `value` holds the hit points that were really gained or lost.
                   bool burning);
  void ForceChangeHP(int hp);
  void Kill(bool hasRemoveAnim, bool ignoreResurrection);
  engine::Vec3 PlaceOfDeath() const;  // a living character answers its present place
  void MaxLifeTime(float deltaTime);
  void BornDurationUpdate(float deltaTime);
  void DeathRemoveDurationUpdate(float deltaTime);

  // The character's attacks (cha_state_combat.cpp).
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
  // The present target; none once it has fallen or changed sides.
  Ref<ChaState> GetAttackTarget() const;
  bool CheckCanAttack() const;
  bool AICheckAttackTargetDistnace();

  // Buffs and attributes (cha_state_buffs.cpp). A character carries one buff of each family; buffs
  // of a family have the same id / 100.
  bool HasBuff(int buffId) const;
  // The buff with this id; none while it hasn't begun.
  Ref<BaseBuffObj> GetBuffObj(int buffId) const;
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
  bool IsLed() const;  // the level's script has sent the character somewhere

  // How the character looks (cha_state_looks.cpp).
  void InitRenderers();
  void SetShadowCasting(bool cast);
  void ChangeSelectEffect(bool select);
  void ChangeTimeEffect(bool select);
  void SetAlpha(float alpha);
  void ResetMaterial();
  void FadeTo(float duration, const Delegate<void()>& action);
  void Hide(int by);  // adds a reason to hide the character, or takes one away
  void PlayEffect(int effectId, engine::Vec3 offest, const std::string& audioPath);
  bool PlayEventAnim(const std::string& animName, bool b);
  void SwitchAnimControll(const std::string& path, const Delegate<void()>& callBack);
  void ResetAnimControll();
  void PauseAnim();
  void ResumeAnim();

  // What the character's AI asks and does (cha_state_ai.cpp).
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

  // The character's weapons (cha_state_weapons.cpp).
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
  float StartFillingBullets();  // seconds of the reload; 0: none begins
  void FinishFillingBullets();
  void DiscontinueFillingBullets();

  int chaId = 0;  // id of the present life
  CharacterInfo characterInfo;
  Ref<PropertyInfo> _baseProp = New<PropertyInfo>();
  bool _isUse = false;

  // The character's model
  Weak<engine::Transform> transform;
  Delegate<void(Ref<ChaState>)> whenViewed;  // called when the model is there
  bool IsLoading = false, IsSetViewed = false;
  Weak<engine::Transform> _rotateNode;
  Weak<UnitMove> _unitMove;
  Weak<UnitAnim> _unitAnim;
  Weak<engine::Animator> _animator;
  Weak<UnitRotate> _unitRotate;
  Weak<UnitBindManager> _bindPoints;
  Weak<engine::NavigationAgent> _navMeshAgent;
  std::vector<Ref<Res::AssetReference>> assetReferences;

  // How the character looks and sounds
  Ref<EffectEntity> bornEffect;
  Ref<ShootAudioSourceObj> fillingBulletAudioSource, moveForwardAudioSource, moveBackAudioSource;
  std::vector<Ref<RenderEntity>> _objRenderes;
  Ref<engine::PropertyBlock> _objMPB;
  engine::Color _selectColor{2, 0.2f, 0, 1};
  bool _bSelect = false, _bTime = false;
  int _shadowDataId = 0;
  std::vector<Weak<engine::SkinnedRenderer>> tempSkinnedRenderList;
  std::vector<engine::Vec3> offsetPosList;  // places around the character for its followers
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
  float DistanceToFollowed() const;  // distance from the place beside the leader

  Answers answers_, faded_;
  std::vector<Weak<engine::Renderer>> shadowless_;  // parts that cast no shadow during a fade
  std::vector<Weak<engine::Renderer>> hidden_;
};
engine::Vec3 PlaceOf(const Ref<ChaState>& one);

}  // namespace client::Vorn::ShootingGame
