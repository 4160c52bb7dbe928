/*
 * Finds characters, hits them, and gives them buffs, effects and sounds on behalf of skills and
 * buffs. Searches answer lists taken from CharacterManager, which a Strike then passes one by one
 * to DamageManager. Small helpers carry state from frame to frame: pauses between hits, fractions
 * of an amount, and who stood in a place. Their owner must call them in each frame with the time
 * or the characters of that frame.
 */
#include "client/shooter/content/strikes.h"

#include <algorithm>
#include <limits>

#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/frame/frame_rate.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;

std::vector<Ref<ChaState>> Everyone(Side side) {
  if (!side) return {};
  auto characters = CharacterManager::Instance();
  std::vector<Ref<ChaState>> all =
      *side == ECamp::Our ? characters->ourChars : characters->enemysChars;
  // Camps other than Our share one list, so the camp is compared again for each character. The
  // fallen are dropped here too.
  std::erase_if(all,
                [&](const auto& one) { return one->IsDead || one->characterInfo.camp != *side; });
  return all;
}
std::vector<Ref<ChaState>> Heroes(Side side) {
  std::vector<Ref<ChaState>> heroes = Everyone(side);
  std::erase_if(heroes, [](const auto& one) { return !one->IsHero(); });
  return heroes;
}
std::vector<Ref<ChaState>> InShape(Side side, const Shape& shape, Vec3 place, float heading) {
  if (!side) return {};
  // Unlike Around, this leaves nobody out and doesn't ask for the nearest first.
  return CharacterManager::Instance()->SearchTargetByPos(shape, place, heading, *side, 0, false);
}
std::vector<Ref<ChaState>> InCircle(Side side, Vec3 centre, float radius) {
  return InShape(side, Shape(radius), centre, 0);
}
std::vector<Ref<ChaState>> Around(Side side, Vec3 place, float radius, int except) {
  if (!side) return {};
  return CharacterManager::Instance()->SearchTargetByPos(Shape(radius), place, 0, *side, except,
                                                         true);
}
std::vector<Ref<ChaState>> InBox(Side side, Vec3 centre, Vec3 size, float heading) {
  return InShape(side, Shape(size), centre, heading);
}

void Strike::Hit(const Ref<ChaState>& target) const {
  auto sheet = property ? property : PropertyInfo::Empty();
  auto hit = DamageManager::Instance()->DoDamage(attacker, sheet, target, fixedDamage, damagePer,
                                                 type, false);
  // DoDamage may answer nothing, and then there is no record to carry the id.
  if (hit) hit->damageId = damageId;
}
void Strike::Hit(const std::vector<Ref<ChaState>>& targets) const {
  for (const auto& target : targets) Hit(target);
}

bool HitPause::Lets(const Ref<ChaState>& target, float seconds) {
  float& left = left_[target->chaId];
  if (left > 0) return false;
  // The delay of this hit is taken off the next pause, which keeps the rhythm: 0.5 seconds, begun
  // 0.02 late, leave 0.48. The result stays above 0, so that even a pause of 0 refuses a second
  // hit before the next Pass.
  left = std::max(seconds - engine::lateness(-left, seconds), std::numeric_limits<float>::min());
  return true;
}
void HitPause::Pass(float time) {
  // Erasing comes before counting down. A pause that falls from 0.01 to -0.02 in this call thus
  // stays for one frame, in which Lets can read the delay; the next call removes it unless Lets
  // has renewed it.
  std::erase_if(left_, [](const auto& one) { return one.second <= 0; });
  for (auto& [chaId, left] : left_) left -= time;
}

int Share::Take(float perSecond, float seconds) {
  rest_ += perSecond * seconds;
  // At 30 a second and 0.04 seconds a frame, 1.2 gives 1 and keeps 0.2; the next frame has 1.4,
  // gives 1 and keeps 0.4.
  int whole = engine::toInt(rest_);
  rest_ -= static_cast<float>(whole);
  return whole;
}

void Crowd::Soak(const std::vector<Ref<ChaState>>& here, const std::vector<int>& buffs,
                 const Ref<ChaState>& giver) {
  // If A and B were here and now B and C are, then B and C get the buffs and A loses them. An
  // empty list takes them from everybody who was here, so a last call with one is needed when the
  // place vanishes. Those who no longer exist are skipped.
  auto before = std::exchange(all_, {here.begin(), here.end()});
  for (int buff : buffs) {
    for (const auto& one : here) GiveBuff(one, buff, giver);
    for (const Ref<ChaState> one : before) {
      if (one && !std::ranges::count(here, one)) one->RemoveBuff(buff, false);
    }
  }
}

// Numbers count from 0, and count must not be 0. With 4 things and a turn of 30, number 1 stands
// at 30 - 90 = -60 degrees.
Vec3 Ring::WayTo(int number) const { return Turned(ahead, turn - 360.0f / count * number); }
Vec3 Ring::PlaceOf(int number, Vec3 centre) const {
  return centre + WayTo(number) * radius + Vec3::up;
}

Vec3 Ring::Move(const Ref<EffectEntity>& one, int number, const Ref<ChaState>& centre) const {
  // A centre of zero turns the place into an offset from the character, which is what keeps the
  // thing beside him as he walks.
  one->effectLogicTRS->KeepBeside(centre->transform, PlaceOf(number, {}));
  one->effectLogicTRS->forward(Turned(WayTo(number), 90));
  return one->effectLogicTRS->position();
}

Ref<BaseBuffObj> BuffFor(const Ref<ChaState>& target, int buffId, const Ref<ChaState>& giver) {
  auto buff = ShootBuffManager::Instance()->CreateBuffObj(target, buffId);
  buff->releaser = giver;
  return buff;
}
bool GiveBuff(const Ref<ChaState>& target, int buffId, const Ref<ChaState>& giver) {
  // An id of 0 stands for no buff and must be caught before one is made.
  return buffId != 0 && target->AddBuff(BuffFor(target, buffId, giver));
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

Ref<EffectEntity> ShowOn(int effectId, const Ref<ChaState>& one, Quat rotation) {
  return ShootEffectManager::Instance()->CreateEffect(effectId, one, rotation, false);
}
Ref<EffectEntity> LastingEffect(int effectId, Vec3 place) {
  auto effect =
      ShootEffectManager::Instance()->CreateEffect(effectId, place, Quat::identity, false);
  // Callers move the effect without asking whether it exists, so an empty one takes the place of a
  // missing one.
  if (!effect) {
    effect = New<EffectEntity>();
    effect->effectLogicTRS->position(place);
  }
  effect->LifeTime(-1);
  return effect;
}

void PlaySound(const std::string& audioPath) {
  ShootAudioManager::Instance()->PlaySound(audioPath, none, true);
}

float LifeOf(const Ref<ChaState>& one) {
  return engine::divide(static_cast<float>(one->resource->hp), one->property()->HPLimit(), 0.0f);
}
int ShareOf(const Ref<ChaState>& one, double share) {
  // A share of 1500 of 2000 hit points is 300. The product is a double, so it can't overflow an
  // int before the division.
  return engine::toInt(share * one->property()->HPLimit() / 10000);
}
void Heal(const Ref<ChaState>& one, int amount) {
  DamageManager::Instance()->DoDamage(none, PropertyInfo::Empty(), one, amount, 0,
                                      EDamageType::Skill, true);
}
bool IsCommonFoe(const Ref<ChaState>& one, const Ref<ChaState>& other) {
  return IsFoe(one, other) && other->characterInfo.chaType != EChaType::BossEnemy;
}
void ExecuteEnemy(const Ref<ChaState>& enemy) {
  // Bosses aren't spared here; IsCommonFoe has to be asked beforehand.
  ShowOn(347, enemy);
  enemy->Kill(true, false);
}

}  // namespace client::Vorn::ShootingGame
