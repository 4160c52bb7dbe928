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

// What skills and buffs do to other characters: find them, hit them, give them buffs and effects.
namespace client::Vorn::ShootingGame {

class BaseBuffObj;

// One of the sides that fight each other, or none, which nobody belongs to.
using Side = std::optional<ECamp>;

// All characters of a side who haven't fallen, and its heroes. The lists are copies, since whoever
// is on them may die or change sides while he is hit, and others may be born.
std::vector<Ref<ChaState>> Everyone(Side side);
std::vector<Ref<ChaState>> Heroes(Side side);  // the main player and the teammates

// All characters of a side who stand in an area and can be selected.
std::vector<Ref<ChaState>> InShape(Side side, const Shape& shape, engine::Vec3 place,
                                   float heading);
std::vector<Ref<ChaState>> InCircle(Side side, engine::Vec3 centre, float radius);
// Characters of a side around a place, the nearest one first, without the one whose chaId is
// `except`.
std::vector<Ref<ChaState>> Around(Side side, engine::Vec3 place, float radius, int except = 0);
// Characters of a side in a rectangle: `size` is x wide and z long, with the length along the
// heading.
std::vector<Ref<ChaState>> InBox(Side side, engine::Vec3 centre, engine::Vec3 size, float heading);

// A hit that can be dealt to several characters. Without an attacker it wakes none of his buffs and
// skills.
struct Strike {
  Ref<ChaState> attacker = none;
  Ref<PropertyInfo> property = none;  // the attacker's attributes at that moment
  int fixedDamage = 0;
  float damagePer = 0;
  EDamageType type = EDamageType::Attack;
  int damageId = 0;  // id for the statistics of the run

  void Hit(const Ref<ChaState>& target) const;
  void Hit(const std::vector<Ref<ChaState>>& targets) const;
};

// Keeps something from hitting the same character again too soon. `Lets` allows a hit and begins
// the pause.
class HitPause {
 public:
  // Whether the target may be hit now; the pause that follows usually lasts for ever.
  bool Lets(const Ref<ChaState>& target, float seconds = 1e9f);
  void Pass(float time);

 private:
  // Seconds left for each chaId. A time that has run out is below 0 for one frame, and tells how
  // late a hit in that frame comes.
  std::unordered_map<int, float> left_;
};

// Turns an amount for each second into whole numbers for each frame. The rest is kept for the next
// frame.
class Share {
 public:
  int Take(float perSecond, float seconds);

 private:
  float rest_ = 0;
};

// Gives buffs to the characters in some place for as long as they stay there.
class Crowd {
 public:
  // Called in each frame with the characters who are there now.
  void Soak(const std::vector<Ref<ChaState>>& here, const std::vector<int>& buffs,
            const Ref<ChaState>& giver);

 private:
  std::vector<ChaLife> all_;
};

// Things that circle around a character, evenly apart, one unit above the ground.
struct Ring {
  engine::Vec3 PlaceOf(int number, engine::Vec3 centre) const;
  // Puts one of the circling things in its place, where it stays beside the character until its
  // next turn, and points it along the circle. Answers the place.
  engine::Vec3 Move(const Ref<EffectEntity>& one, int number, const Ref<ChaState>& centre) const;

  int count = 0;
  engine::Vec3 ahead = engine::Vec3::forward;  // direction in which the first one began
  float radius = 0;
  float turn = 0;  // degrees that the ring has turned so far

 private:
  engine::Vec3 WayTo(int number) const;  // direction from the centre
};

// Makes a buff for a character, with its giver. Many buffs ask for the giver, such as a charge that
// spares his side.
Ref<BaseBuffObj> BuffFor(const Ref<ChaState>& target, int buffId, const Ref<ChaState>& giver);
// Gives a buff. False when the character doesn't take it, or the id is 0.
bool GiveBuff(const Ref<ChaState>& target, int buffId, const Ref<ChaState>& giver);

// An effect by its path, which can be shown at a place or on a character.
struct Look {
  std::string path;
  float lifeTime = 0;          // seconds; below 0 the effect lasts until it is closed
  std::string bindPoint = {};  // named place on a character's model
  bool isSingle = false;       // a character shows only one of them at a time
  bool playDirect = false;

  Ref<EffectEntity> At(engine::Vec3 place, engine::Quat rotation = engine::Quat::identity) const;
  Ref<EffectEntity> On(const Ref<ChaState>& character, engine::Quat rotation) const;
  // Shows the effect on a character, turned like him.
  Ref<EffectEntity> On(const Ref<ChaState>& character) const;
};

// Show an effect by its id: on a character, or at a place until it is closed. If the rules have no
// such effect, the second one still answers something that moves, though nobody sees it.
Ref<EffectEntity> ShowOn(int effectId, const Ref<ChaState>& one,
                         engine::Quat rotation = engine::Quat::identity);
Ref<EffectEntity> LastingEffect(int effectId, engine::Vec3 place);

void PlaySound(const std::string& audioPath);

// How much life a character has left, from 0 to 1. `ShareOf` answers `share` ten-thousandths of all
// its hit points.
float LifeOf(const Ref<ChaState>& one);
int ShareOf(const Ref<ChaState>& one, double share);
void Heal(const Ref<ChaState>& one, int amount);
// Whether an enemy can be killed at once, which bosses can't.
bool IsCommonFoe(const Ref<ChaState>& one, const Ref<ChaState>& other);
void ExecuteEnemy(const Ref<ChaState>& enemy);

}  // namespace client::Vorn::ShootingGame
