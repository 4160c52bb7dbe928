#include "client/shooter/characters/cha_state.h"

#include <algorithm>
#include <cmath>

#include "client/assets/asset_reference.h"
#include "client/shooter/characters/unit_anim.h"
#include "client/shooter/characters/unit_bind_manager.h"
#include "client/shooter/characters/unit_move.h"
#include "client/shooter/characters/unit_rotate.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/motion/tween.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using engine::SceneObject;
using engine::Transform;
using engine::Vec3;

namespace {

constexpr int waterEffect = 329;  // id of the ripples around characters that stand in water

// Finds a part of a character. Its root may have one of the kind, too, but that of the model below
// it counts.
template <class Part>
Ref<Part> PartOf(const Ref<SceneObject>& root) {
  std::vector<Ref<Part>> all = root->allInChildren<Part>(true);
  if (all.empty()) return none;
  return all.size() > 1 && all[0]->object() == root ? all[1] : all[0];
}

}  // namespace

void ChaState::Reset() {
  LUA_METHOD(Reset);
  if (hiders > 0) Hide(-hiders);
  for (const auto& [path, model] : _weaponObjCacheDict)
    engine::destroy(model ? model->object() : none);
  static_cast<ChaOneLife&>(*this) = ChaOneLife();
  CheckTwoGun();  // removes a second gun, too
  // Gives back the assets of weapons and animations. The first two belong to the character's body,
  // which stays.
  while (assetReferences.size() > 2) {
    assetReferences.back()->Release();
    assetReferences.pop_back();
  }
  if (transform) {
    engine::killAll(transform.lock());  // ends turns and fades of the last life
    engine::killAll(RotateNode());
    transform->setRotation(engine::Quat::identity);
  }
  if (_unitMove) _unitMove->canMove = true;  // the rules may have stopped the last life
  if (_unitRotate) _unitRotate->canRotate = true;
  ResetMaterial();
  ChangeSelectEffect(false);
  ChangeTimeEffect(false);
  if (_unitAnim) _unitAnim->Reset();
}

void ChaState::Retire() {
  LUA_METHOD(Retire);
  if (_isUse && !IsDead) MapEventShow::HpRecover(chaId);
  _isUse = false;  // so a model that comes late doesn't bring the character to life
  CancelAttack(true);
  for (const auto& [id, buff] : buffs) RemoveBuff(id, true);
  auto audio = ShootAudioManager::Instance();
  for (auto* loop : {&fillingBulletAudioSource, &moveForwardAudioSource, &moveBackAudioSource}) {
    audio->EndLoop(*loop);
  }
  if (bornEffect) std::exchange(bornEffect, none)->unUse = true;
  ShootEffectManager::Instance()->CloseAll(chaId);
  SetShadowCasting(false);
}

std::vector<Delegate<void()>> ChaState::TakeAnswers() {
  LUA_METHOD(TakeAnswers);
  std::vector<Delegate<void()>> all = answers_.TakeAll();
  for (auto& answer : faded_.TakeAll()) all.push_back(std::move(answer));
  all.push_back(std::exchange(_eventMoveToCallBack, {}));
  return all;
}

void ChaState::Destroy() {
  LUA_METHOD(Destroy);
  TakeAnswers();  // drops callbacks, which may refer to this character
  SetShadowCasting(false);
  if (transform) engine::destroy(transform->object());
  for (const auto& reference : std::exchange(assetReferences, {})) reference->Release();
  chaId = 0;  // whoever remembers the corpse finds nobody
}

// How a character begins

void ChaState::Init(CharacterInfo chaInfo, const Ref<PropertyInfo>& baseProp, bool use) {
  LUA_METHOD(Init, chaInfo, baseProp, use);
  SetBaseInfo(chaInfo, baseProp);
  _isUse = use;
  if (!use) return;
  AttrRecheck();
  InitResource();
  Born();
}

void ChaState::SetBaseInfo(CharacterInfo chaInfo, const Ref<PropertyInfo>& baseProp) {
  LUA_METHOD(SetBaseInfo, chaInfo, baseProp);
  characterInfo = chaInfo;
  _baseProp = baseProp;
}

void ChaState::InitResource() {
  LUA_METHOD(InitResource);
  ForceChangeHP(_prop->HPLimit());
}

void ChaState::SetAdditionalProp(const std::vector<Ref<PropertyInfo>>& props) {
  LUA_METHOD(SetAdditionalProp, props);
  _playerEquipProp = props;
  AttrRecheck();
  InitResource();
  InitBlood();
}

void ChaState::Born() {
  LUA_METHOD(Born);
  _bornDuration = characterInfo.bornDuration;
  if (!IsSetViewed) return;
  auto effects = ShootEffectManager::Instance();
  Ref<ChaState> self(this);
  if (ShootGameManager::Instance()->ActiveWater) {
    effects->CreateEffect(waterEffect, self, engine::Quat::identity, false);
  }
  if (characterInfo.bornEffectId > 0 && !bornEffect) {
    bornEffect =
        effects->CreateEffect(characterInfo.bornEffectId, self, transform->rotation(), false);
    if (bornEffect && characterInfo.chaType == EChaType::BossEnemy) {
      bornEffect->effectLogicTRS->layer(engine::Layers::number("ShootBoss"));
    }
  }
  ShootAudioManager::Instance()->PlaySound(characterInfo.bornAudio, none, true);
  if (_bornDuration <= 0) return;
  if (_unitAnim) _unitAnim->SetBorn();
  SetShadowCasting(false);
}

void ChaState::SetView(const Ref<SceneObject>& model) {
  LUA_METHOD(SetView, model);
  if (!model) return;
  IsSetViewed = true;
  model->transform()->setParent(transform, false);
  // The root is woken for a moment: a character that has gone meanwhile is asleep, and nobody finds
  // the parts of a sleeper.
  Ref<SceneObject> root = transform->object();
  bool wasAwake = root->active();
  root->setActive(true);
  synchronizedUnits();
  if (_unitAnim) _unitAnim->Init();
  InitRenderers();
  root->setActive(wasAwake);
  if (!_isUse) return;
  ShootEffectManager::Instance()->MoveToModel(Ref<ChaState>(this));
  for (const auto& weapon : std::vector(_currWeaponObjList)) LoadWeaponPrefab(weapon);
  if (IsDead) {  // the character died before its model came
    if (_unitAnim) _unitAnim->SetIsDead(true, _burningDeath);
    return;
  }
  Born();
  InitSkill();
}

void ChaState::synchronizedUnits() {
  LUA_METHOD(synchronizedUnits);
  Ref<SceneObject> root = transform->object();
  if (!_unitAnim) _unitAnim = PartOf<UnitAnim>(root);
  if (!_animator && _unitAnim) _animator = _unitAnim->animator;  // UnitAnim may know the animator
  if (!_animator) _animator = PartOf<engine::Animator>(root);
  if (!_bindPoints) _bindPoints = PartOf<UnitBindManager>(root);
  if (!_unitMove) _unitMove = PartOf<UnitMove>(root);
  Ref<UnitRotate> said = PartOf<UnitRotate>(root);
  if (_unitRotate || !said) return;
  // The whole character turns, with the speed that its model states.
  _unitRotate = root->getOrAdd<UnitRotate>();
  _unitRotate->rotateSpeed = said->rotateSpeed;
  _unitRotate->setEnabled(true);
  if (characterInfo.chaType == EChaType::Tower) {
    int axis = characterInfo.rotateAxis;
    _rotateNode = GetBindPointTRS("Separation");
    _unitRotate->SetRotateNode(_rotateNode, axis == 2   ? Vec3::forward
                                            : axis == 1 ? Vec3::right
                                                        : Vec3::up);
    if (_rotateNode != transform) {  // a turret may be mounted in any way
      transform->setRotation(engine::Quat::identity);
      _unitRotate->StandsAt(Heading(Forward()));
    }
    return _unitRotate->FaceTo(_rotateToOrder);
  }
  _unitRotate->RotateTo(_rotateToOrder);
}

void ChaState::InitPhysics() {
  LUA_METHOD(InitPhysics);
  if (!ShootGameManager::Instance()->EnablePhysics || !transform) return;
  _navMeshAgent = transform->object()->get<engine::NavigationAgent>();
  if (!_navMeshAgent) return;
  bool isWalkingEnemy = characterInfo.camp == ECamp::Enemy &&
                        characterInfo.chaType != EChaType::BossEnemy && characterInfo.aiType != 0;
  _navMeshAgent->radius = characterInfo.bodyRadius;
  _navMeshAgent->setEnabled(isWalkingEnemy);
}

void ChaState::InitBlood() {
  LUA_METHOD(InitBlood);
  if (HasBar()) ShowBlood();
}
// Whether the character has a life bar. Most have one only once they are hurt.
bool ChaState::HasBar() const {
  LUA_METHOD(HasBar);
  EChaType type = characterInfo.chaType;
  return type == EChaType::MainPlayer || type == EChaType::BossEnemy || type == EChaType::Other ||
         resource->hp < _prop->HPLimit();
}

// Shows the life bar. The fallen have none, nor have those who leave, or enemies who hide for a
// while.
void ChaState::ShowBlood() const {
  LUA_METHOD(ShowBlood);
  if (IsDead || !_isUse || (_prop->cannotBeSelected > 0 && !IsMainPlayer())) return;
  ShowLife(resource->hp, false);
}
void ChaState::ShowLife(int life, bool notween) const {
  LUA_METHOD(ShowLife, life, notween);
  MapEventShow::HpChange(chaId, static_cast<int>(characterInfo.chaType), life, _prop->HPLimit(),
                         characterInfo.hpUIHeigth, characterInfo.hpUIWidth, Shield(), notween);
}

void ChaState::InitSkill() {
  LUA_METHOD(InitSkill);
  if (!IsSetViewed) return;
  InitSkill({characterInfo.skillId1, characterInfo.skillId2, characterInfo.skillId3,
             characterInfo.activeSkillId});
  ShootBuffManager::Instance()->JudgeAddPassiveBuff(Ref<ChaState>(this));
}
void ChaState::InitSkill(const std::vector<int>& skillIds) {
  LUA_METHOD_N(2, InitSkill, skillIds);
  auto manager = ShootSkillManager::Instance();
  Ref<ChaState> self(this);
  for (int id : skillIds) {
    if (id <= 0 || skills.contains(id)) continue;
    auto keep = [&](const Ref<BaseSkillObj>& skill) {
      if (skill) skills[id] = skill;
    };
    engine::guarded({"skill", id}, [&] {
      switch (static_cast<ESkillType>(manager->GetSkillConfigById(id)->skillType)) {
        case ESkillType::Passive: manager->PlaySkill(self, id); break;
        case ESkillType::AIActive: keep(manager->CreateSkillObjById(self, id, true)); break;
        case ESkillType::PassiveCondition: keep(manager->PlaySkill(self, id)); break;
        default: break;
      }
    });
  }
  manager->AddSlots(self, skillIds);  // buttons for the skills that the player uses
}

// Questions about a character

bool ChaState::IsMainPlayer() const {
  LUA_GET(IsMainPlayer);
  return characterInfo.chaType == EChaType::MainPlayer;
}
bool ChaState::IsHero() const {
  LUA_GET(IsHero);
  return IsMainPlayer() || characterInfo.chaType == EChaType::TeamPlayer;
}
bool ChaState::IsBorn() const {
  LUA_GET(IsBorn);
  const bool isUnseen = !IsSetViewed && !IsLoading;  // the model is missing, and performs no birth
  return _bornDuration <= 0 || isUnseen;
}
bool ChaState::IsCannotBeSelected() const {
  LUA_GET(IsCannotBeSelected);
  return _prop->cannotBeSelected > 0 || characterInfo.cannotBeSelected || !IsBorn() || IsDead;
}
Ref<PropertyInfo> ChaState::property() const { LUA_GET(property, _prop); }
int ChaState::Shield() const { LUA_GET(Shield, std::max(_shield, 0)); }
float ChaState::immuneTime() const { LUA_GET(immuneTime, _immuneTime); }
void ChaState::immuneTime(float time) {
  LUA_SET(immuneTime, time);
  _immuneTime = time <= 0 ? 0 : std::max(_immuneTime, time);
}
Ref<Transform> ChaState::RotateNode() const {
  LUA_GET(RotateNode);
  return _rotateNode ? _rotateNode.lock() : transform.lock();
}
Vec3 ChaState::Forward() const {
  LUA_GET(Forward);
  Ref<Transform> node = RotateNode();
  // The turret of a tower may lie on its back, and turn about its own forward axis. Then its barrel
  // points down its `up`.
  bool lies = characterInfo.chaType == EChaType::Tower && std::abs(node->up().y) < 0.5f;
  return lies ? -node->up() : node->forward();
}
Ref<Transform> ChaState::GetBindPointTRS(const std::string& key) const {
  LUA_METHOD(GetBindPointTRS, key);
  if (!_bindPoints) return transform;
  return _bindPoints->GetBindPointByKey(Ref<ChaState>(const_cast<ChaState*>(this)), key);
}

Vec3 PlaceOf(const Ref<ChaState>& one) { return one->transform->position(); }

}  // namespace client::Vorn::ShootingGame
