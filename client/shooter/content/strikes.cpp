#include "client/shooter/content/strikes.h"

#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/core/character_manager.h"
#include "client/shooter/events/shoot_audio_manager.h"
#include "client/shooter/events/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;

std::vector<Ref<ChaState>> Everyone(ECamp side) {
  auto characters = CharacterManager::Instance();
  return side == ECamp::Our ? characters->ourChars : characters->enemysChars;
}
std::vector<Ref<ChaState>> Heroes() {
  std::vector<Ref<ChaState>> heroes = Everyone(ECamp::Our);
  std::erase_if(heroes, [](const auto& one) {
    EChaType type = one->characterInfo.chaType;
    return type != EChaType::MainPlayer && type != EChaType::TeamPlayer;
  });
  return heroes;
}
std::vector<Ref<ChaState>> InCircle(ECamp side, Vec3 centre, float radius) {
  return CharacterManager::Instance()->SearchTargetByPos(Shape(radius), centre, 0, side, 0, false);
}
std::vector<Ref<ChaState>> InBox(ECamp side, Vec3 centre, Vec3 size, float heading) {
  return CharacterManager::Instance()->SearchTargetByPos(Shape(size), centre, heading, side, 0,
                                                         false);
}

void Strike::Hit(const Ref<ChaState>& target) const {
  auto sheet = property ? property : PropertyInfo::Empty();
  auto hit = DamageManager::Instance()->DoDamage(attacker, sheet, target, fixedDamage, damagePer,
                                                 type, false);
  if (hit) hit->damageId = damageId;
}
void Strike::Hit(const std::vector<Ref<ChaState>>& targets) const {
  for (const auto& target : targets) Hit(target);
}

bool HitPause::Lets(const Ref<ChaState>& target) {
  return left.try_emplace(target->chaId, seconds).second;
}
void HitPause::Pass(float time) {
  for (auto& [chaId, rest] : left) rest -= time;
  std::erase_if(left, [](const auto& one) { return one.second <= 0; });
}

Vec3 Ring::PlaceOf(int number, Vec3 centre) const {
  float degrees = turn - 360.0f / count * number;
  return centre + engine::angleAxis(degrees, Vec3::up) * ahead * radius + Vec3::up;
}

bool GiveBuff(const Ref<ChaState>& target, int buffId, const Ref<ChaState>& releaser) {
  if (buffId == 0) return false;
  auto buff = ShootBuffManager::Instance()->CreateBuffObj(target, buffId);
  buff->releaser = releaser;
  return target->AddBuff(buff);
}

Ref<EffectEntity> Look::At(Vec3 place, Quat rotation) const {
  auto info = New<EffectInfo>(path, bindPoint, lifeTime, isSingle);
  return ShootEffectManager::Instance()->CreateEffect(info, place, rotation, playDirect, 0);
}
Ref<EffectEntity> Look::On(const Ref<ChaState>& character, Quat rotation) const {
  auto info = New<EffectInfo>(path, bindPoint, lifeTime, isSingle);
  return ShootEffectManager::Instance()->CreateEffect(info, character, rotation, playDirect);
}
Ref<EffectEntity> Look::On(const Ref<ChaState>& character) const {
  return On(character, character->transform->rotation());
}

void PlaySound(const std::string& audioPath) {
  ShootAudioManager::Instance()->PlaySound(audioPath, none, true);
}

float LifeOf(const Ref<ChaState>& one) {
  return engine::divide(static_cast<float>(one->resource->hp), one->property()->HPLimit(), 0.0f);
}
bool IsCommonEnemy(const Ref<ChaState>& one) {
  return one && one->characterInfo.camp == ECamp::Enemy &&
         one->characterInfo.chaType != EChaType::BossEnemy;
}
void ExecuteEnemy(const Ref<ChaState>& enemy) {
  ShootEffectManager::Instance()->CreateEffect(347, enemy, Quat::identity, false);
  enemy->Kill(true, false);
}

}  // namespace client::Vorn::ShootingGame
