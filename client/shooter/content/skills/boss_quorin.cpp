// Skills of the boss Quorin.
#include "client/core/lua/working_field.h"
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/effect_entity.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;

// The boss marks a hero's place each second, and strikes there a second later.
class SkillQuorinAI1 : public GivingSkill {
 public:
  // The base class starts first. The first animation then begins right here, while the buff waits
  // for the first update.
  void DoStart() override {
    LUA_METHOD(DoStart);
    GivingSkill::DoStart();
    Perform(1);
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    // With these values the boss prepares until 1 s, bombards until 13.533 s and rests until 15 s.
    // Each phase is counted from the end of the one before, so lengthening one shifts those after
    // it.
    const float begins = configAnimDuration1, ends = begins + configAnimDuration2;
    if (At(0)) GiveBuff(caster, buffId, caster);
    if (At(begins)) {
      step = 1;
      Perform(2);
      PlaySound(audioPath1);
      aura_ = taken.Effect(
          Look{.path = configEffect1, .lifeTime = configEffectDuration1, .isSingle = true}.On(
              caster));
    }
    // The whole numbers below 12.533 are 1 to 12, so marks are due at 2, 3 and so on up to 13 s.
    // Each moment is tested on its own, so a long frame that passes two of them makes two marks.
    for (int second = 1; second < configAnimDuration2; ++second) {
      if (At(begins + second)) Mark();
    }
    if (At(ends)) {
      step = 2;
      Perform(3);
    }
    // This runs in every phase, because the mark of 13 s is due at about 14 s, when the
    // bombardment has ended. The rest has to be long enough for that strike, and the call stands
    // before Finish so that a strike due in the last frame still lands.
    StrikeMarks();
    if (At(ends + configAnimDuration3)) Finish();
  }

  float configAnimDuration1 = 1, configAnimDuration2 = 12.533f, configAnimDuration3 = 1.467f;
  float configEffectDuration1 = 12.533f, configEffectDuration2 = 2;
  float configLogicRadius1 = 1;  // reach of a strike
  std::string audioPath1 = "Audio/shoot_boss1001_skill01";
  std::string audioPath2 = "Audio/shoot_boss1001_skill02";
  // Only members listed here are visible to reflection, so a new public field has to be added to
  // the list.
  BOOST_DESCRIBE_CLASS(SkillQuorinAI1, (GivingSkill),
                       (configAnimDuration1, configAnimDuration2, configAnimDuration3,
                        configEffectDuration1, configEffectDuration2, configLogicRadius1,
                        audioPath1, audioPath2),
                       (), ())

 private:
  // The place is a copy, so the strike doesn't follow a hero who walks away.
  struct Target {
    Vec3 place;
    float time;  // time of the skill at which the strike comes
  };

  // The sound is heard even if there is nobody to mark. Characters that aren't born yet are left
  // out of the choice.
  void Mark() {
    LUA_METHOD(Mark);
    PlaySound(audioPath2);
    std::vector<Ref<ChaState>> alive = Everyone(Foes());
    std::erase_if(alive, [](const auto& one) { return !one->IsBorn(); });
    if (alive.empty()) return;
    Vec3 place =
        alive[engine::Random::range(0, static_cast<int>(alive.size()))]->transform->position();
    taken.Effect(
        Look{configEffect2, configEffectDuration2}.At(place, caster->transform->rotation()));
    // The second is counted from the frame that made the mark: one made at 2.02 s is due from 3.02
    // s on. StrikeMarks, which runs later in the same frame, therefore leaves it waiting.
    marks_.push_back({place, timeElapsed + 1});
  }
  void StrikeMarks() {
    LUA_METHOD(StrikeMarks);
    // The condition also does the striking. It is called once for each mark, and returning true
    // removes the mark, so none strikes twice. Enemies are looked up only now, so whoever has
    // stepped into the circle since is hit too.
    std::erase_if(marks_, [&](const Target& mark) {
      if (timeElapsed < mark.time) return false;
      Blow().Hit(InCircle(Foes(), mark.place, configLogicRadius1));
      return true;
    });
  }

  Ref<EffectEntity> aura_;
  std::vector<Target> marks_;
};
const Skills::Entry<SkillQuorinAI1> bombardment(ESkillClassType::QuorinAISkill1);

// A fan of shots that go through everybody.
class SkillQuorinAI2 : public ReachingSkill {
 public:
  // Fire fills shots_, and the loop moves the new shots in that same frame. The boss is let go at
  // 1.5 s, but the skill goes on until the shots have flown their full distance.
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    if (At(0)) Perform(4);
    if (At(configLogicTime)) Fire();
    if (At(configAnimDuration1)) LetGo();
    for (const auto& [look, way] : shots_) {
      // Hits are tested only where the step ends. At speed 5 a frame of 0.1 s moves a shot by 0.5,
      // less than its reach of 0.8, so the circles overlap. Much faster shots would leave gaps
      // between them.
      Vec3 place = look->effectLogicTRS->position() + way * speed * deltaTime;
      look->effectLogicTRS->position(place);
      for (const auto& one : InCircle(Foes(), place, radius)) {
        // All shots share hit_, so an enemy standing where two of them overlap is hit by one
        // alone.
        if (!hit_.Lets(one)) continue;
        PlaySound(audioPath2);
        Blow().Hit(one);
        Look{configEffect3, configEffectLifeTime3, configEffectBindName3, true}.On(one,
                                                                                   Quat::identity);
      }
    }
    // One counter serves all shots, since they start together at the same speed. It runs only once
    // there are shots: 30 at speed 5 takes 6 s, so the skill ends about 6.5 s after it began.
    if (!shots_.empty() && (bulletMoveDistance += speed * deltaTime) > maxDistance) {
      isFinish = true;
    }
  }

  // Seconds until the boss fires, and until it may move on.
  float configLogicTime = 0.5f, configAnimDuration1 = 1.5f;
  int count = 4, angle = 51;  // number of shots, and degrees between the outer ones
  float speed = 5, maxDistance = 30, radius = 0.8f;  // speed, way and reach of the shots
  float bulletMoveDistance = 0;                      // how far the shots have flown
  float configEffectLifeTime1 = 1, configEffectLifeTime2 = -1, configEffectLifeTime3 = 1;
  std::string configEffectBindName1 = "Muzzle2", configEffectBindName2 = "Muzzle2";
  std::string configEffectBindName3 = "Body";
  std::string audioPath1 = "Audio/shoot_boss1001_skill2";
  std::string audioPath2 = "Audio/shoot_boss1001_skill3_1";
  BOOST_DESCRIBE_CLASS(SkillQuorinAI2, (ReachingSkill),
                       (configLogicTime, configAnimDuration1, count, angle, speed, maxDistance,
                        radius, bulletMoveDistance, configEffectLifeTime1, configEffectLifeTime2,
                        configEffectLifeTime3, configEffectBindName1, configEffectBindName2,
                        configEffectBindName3, audioPath1, audioPath2),
                       (), ())

 private:
  void Fire() {
    LUA_METHOD(Fire);
    step = 1;
    Look{configEffect1, configEffectLifeTime1, configEffectBindName1, true}.On(caster);
    PlaySound(audioPath1);
    Vec3 muzzle = caster->GetBindPointTRS(configEffectBindName2)->position();
    for (int i = 0; i < count; ++i) {
      // Whole numbers are used throughout: 51 - 25 - 17 * i gives 26, 9, -8 and -25 degrees for
      // four shots. The max keeps a single shot from dividing by zero.
      int degrees = angle - angle / 2 - angle / std::max(count - 1, 1) * i;
      shots_.emplace_back(taken.Effect(Look{configEffect2, configEffectLifeTime2}.At(muzzle)),
                          Turned(caster->Forward(), static_cast<float>(degrees)));
    }
  }

  std::vector<std::pair<Ref<EffectEntity>, Vec3>> shots_;  // shots and their directions
  HitPause hit_;                                           // hits each enemy only once
};
const Skills::Entry<SkillQuorinAI2> fan(ESkillClassType::QuorinAISkill2);

// A ring of orbs around the boss that widens and narrows, twice.
class SkillQuorinAI3 : public ReachingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    // The pauses need the time of each frame, because Lets is given damageCD below and may allow
    // the same enemy again.
    hit_.Pass(deltaTime);
    if (At(0)) Perform(5);
    if (At(configLogicTime)) Release();
    if (At(configAnimDuration1)) LetGo();
    // In the frame of the release the ring moves only for the time since then: if a frame of 0.033
    // s ends at 0.653 s, that is 0.02 s.
    if (!orbs_.empty()) Turn(std::min(deltaTime, timeElapsed - configLogicTime));
  }

  // Seconds until the orbs begin, and until the boss may move on.
  float configLogicTime = 0.633f, configAnimDuration1 = 1.5f;
  float oneRevolutionTime = 10;  // seconds in which the ring turns once
  float expansionSpeed = 2, expansionMaxDistance = 11, expansionMinDistance = 2;
  int expansionTimes = 2;                // how often the ring still widens
  bool isExpansion = true;               // the ring widens now
  float radius = 0.8f, damageCD = 0.3f;  // reach of an orb; seconds between two hits
  float configEffectLifeTime1 = -1, configEffectLifeTime2 = 1;
  std::string configEffectBindName2 = "Body";
  std::string audioPath1 = "Audio/shoot_boss1001_skill3";
  std::string audioPath2 = "Audio/shoot_boss1001_skill3_1";
  BOOST_DESCRIBE_CLASS(SkillQuorinAI3, (ReachingSkill),
                       (configLogicTime, configAnimDuration1, oneRevolutionTime, expansionSpeed,
                        expansionMaxDistance, expansionMinDistance, expansionTimes, isExpansion,
                        radius, damageCD, configEffectLifeTime1, configEffectLifeTime2,
                        configEffectBindName2, audioPath1, audioPath2),
                       (), ())

 private:
  void Release() {
    LUA_METHOD(Release);
    step = 1;
    PlaySound(audioPath1);
    ring_.ahead = caster->Forward();
    // The ring starts at its lower limit. That doesn't count as a return, since the limit is
    // tested only while the ring narrows.
    ring_.radius = expansionMinDistance;
    for (int i = 0; i < ring_.count; ++i) {
      orbs_.push_back(taken.Effect(
          Look{configEffect1, configEffectLifeTime1}.At(ring_.PlaceOf(i, PlaceOf(caster)))));
    }
  }
  void Turn(float deltaTime) {
    LUA_METHOD(Turn, deltaTime);
    // With 10 s for a full turn this is 36 degrees per second, whatever the radius.
    ring_.turn += 360 / oneRevolutionTime * deltaTime;
    ring_.radius += (isExpansion ? expansionSpeed : -expansionSpeed) * deltaTime;
    for (int i = 0; i < ring_.count; ++i) {
      // ring_.count must not grow after Release, which made one orb for each index; at() would
      // throw for a missing one.
      Vec3 place = ring_.Move(orbs_.at(i), i, caster);
      for (const auto& one : InCircle(Foes(), place, radius)) {
        if (!hit_.Lets(one, damageCD)) continue;
        PlaySound(audioPath2);
        Blow().Hit(one);
        Look{configEffect2, configEffectLifeTime2, configEffectBindName2, true}.On(one,
                                                                                   Quat::identity);
      }
    }
    if (isExpansion && ring_.radius >= expansionMaxDistance) {
      // What went beyond the limit is turned back, so no time is lost: 11.04 becomes 10.96. The
      // orbs show it in the next frame.
      ring_.radius = 2 * expansionMaxDistance - ring_.radius;
      isExpansion = false;
    } else if (!isExpansion && ring_.radius <= expansionMinDistance) {
      ring_.radius = 2 * expansionMinDistance - ring_.radius;
      isExpansion = true;
      // Each way takes 9 / 2 = 4.5 s, so the second return, which ends the skill, comes about 18 s
      // after the release.
      if (--expansionTimes <= 0) isFinish = true;
    }
  }

  std::vector<Ref<EffectEntity>> orbs_;
  Ring ring_{.count = 5};
  HitPause hit_;
};
const Skills::Entry<SkillQuorinAI3> ring(ESkillClassType::QuorinAISkill3);

}  // namespace client::Vorn::ShootingGame

LUA_FIELD(client::Vorn::ShootingGame::SkillQuorinAI1, effect, aura_);
LUA_FIELD(client::Vorn::ShootingGame::SkillQuorinAI3, bullets, orbs_);
// The count lies inside ring_, hence the extra pointer to the member. A script has to change it
// before Release for it to alter the number of orbs.
LUA_FIELD(client::Vorn::ShootingGame::SkillQuorinAI3, count, ring_,
          &client::Vorn::ShootingGame::Ring::count);
