#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "client/shooter/characters/character_info.h"
#include "client/shooter/characters/damage_manager.h"
#include "client/shooter/characters/sides.h"
#include "client/shooter/content/takings.h"
#include "client/shooter/layout/shape.h"
#include "engine/math/math.h"

// What skills and buffs do to others.
namespace client::Vorn::ShootingGame {

class BaseBuffObj;

// A side as FoesOf tells it: no side has nobody.
using Side = std::optional<ECamp>;

// Everybody of a side who hasn't fallen, and its heroes. These lists are the caller's: whoever is on them may die or
// change sides while he is hit, and others may be born.
std::vector<Ref<ChaState>> Everyone(Side side);
std::vector<Ref<ChaState>> Heroes(Side side);  // the player and his mates

// All of that side who stand in an area and can be selected.
std::vector<Ref<ChaState>> InShape(Side side, const Shape& shape, engine::Vec3 place,
                                   float heading);
std::vector<Ref<ChaState>> InCircle(Side side, engine::Vec3 centre, float radius);
// The nearest one first, without the one of that chaId.
std::vector<Ref<ChaState>> Around(Side side, engine::Vec3 place, float radius, int except = 0);
// x wide and z long, with the length along the heading.
std::vector<Ref<ChaState>> InBox(Side side, engine::Vec3 centre, engine::Vec3 size, float heading);

// A hit as its giver deals it to one after the other. Nobody's hit wakes no buff or skill of an attacker.
struct Strike {
  Ref<ChaState> attacker = none;
  Ref<PropertyInfo> property = none;  // the attacker's of that moment
  int fixedDamage = 0;
  float damagePer = 0;
  EDamageType type = EDamageType::Attack;
  int damageId = 0;  // under which the run counts it

  void Hit(const Ref<ChaState>& target) const;
  void Hit(const std::vector<Ref<ChaState>>& targets) const;
};

// Spares for a while whom it let through.
class HitPause {
 public:
  bool Lets(const Ref<ChaState>& target, float seconds = 1e9f);  // for ever
  void Pass(float time);

 private:
  // Seconds, by chaId. Below 0 for one frame, which may hit again that much late.
  std::unordered_map<int, float> left_;
};

// What so much in a second comes to in a frame, in whole numbers: the rest is kept for the next one.
class Share {
 public:
  int Take(float perSecond, float seconds);

 private:
  float rest_ = 0;
};

// Who stands somewhere, and has these buffs for as long.
class Crowd {
 public:
  // In each frame those who are here now.
  void Soak(const std::vector<Ref<ChaState>>& here, const std::vector<int>& buffs,
            const Ref<ChaState>& giver);

 private:
  std::vector<ChaLife> all_;
};

// Things that circle around somebody, evenly apart, one unit above the ground.
struct Ring {
  engine::Vec3 PlaceOf(int number, engine::Vec3 centre) const;
  // Puts one there, where it stays beside him until its next turn. Answers the place.
  engine::Vec3 Move(const Ref<EffectEntity>& one, int number, const Ref<ChaState>& centre) const;

  int count = 0;
  engine::Vec3 ahead = engine::Vec3::forward;  // where the first one began
  float radius = 0;
  float turn = 0;  // degrees so far
};

// A buff for somebody, from somebody: many ask who has given them, as the charge that spares its giver's side.
Ref<BaseBuffObj> BuffFor(const Ref<ChaState>& target, int buffId, const Ref<ChaState>& giver);
// False when the character doesn't take it. 0 is none.
bool GiveBuff(const Ref<ChaState>& target, int buffId, const Ref<ChaState>& giver);

// An effect by its path, at a place or on a character. A life time below 0 lasts until it is closed.
struct Look {
  std::string path;
  float lifeTime = 0;          // seconds
  std::string bindPoint = {};  // where on a character
  bool isSingle = false;       // a character has one of them at a time
  bool playDirect = false;

  Ref<EffectEntity> At(engine::Vec3 place, engine::Quat rotation = engine::Quat::identity) const;
  Ref<EffectEntity> On(const Ref<ChaState>& character, engine::Quat rotation) const;
  Ref<EffectEntity> On(const Ref<ChaState>& character) const;  // turned as it is
};

// One by its id, and one that lasts until it is closed: without a look of the rules it moves, and nobody sees it.
Ref<EffectEntity> ShowOn(int effectId, const Ref<ChaState>& one,
                         engine::Quat rotation = engine::Quat::identity);
Ref<EffectEntity> LastingEffect(int effectId, engine::Vec3 place);

void PlaySound(const std::string& audioPath);

// The share of its hit points that it has, and so many ten-thousandths of all of them.
float LifeOf(const Ref<ChaState>& one);
int ShareOf(const Ref<ChaState>& one, double share);
void Heal(const Ref<ChaState>& one, int amount);
// Bosses can't be killed at once.
bool IsCommonFoe(const Ref<ChaState>& one, const Ref<ChaState>& other);
void ExecuteEnemy(const Ref<ChaState>& enemy);

}  // namespace client::Vorn::ShootingGame
