// Skills of bosses that announce where they will strike.
#include "client/core/lua/working_field.h"
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/content/skills/performed_skill.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/effect_entity.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Random;
using engine::Vec3;

// The boss spits three globs. Each leaves a pool whose buffs last as long as somebody stands in it.
class SkillBigBugAI : public PerformedSkill<ReachingSkill> {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (step == 0 && !CasterLives()) return;
    Advance(deltaTime);
    Ref<ChaState> user = caster;
    if (user) {
      if (At(configLogicTime1))
        Look{.path = configEffect1, .lifeTime = 2, .isSingle = true}.On(user);
      constexpr int globs = 3;
      for (int i = 0; i < globs; ++i) {
        if (!At(configLogicTime2 + configLogicInterval * i)) continue;
        Spit(user, i);
        if (i == globs - 1) LetGo();
      }
    }
    for (Pool& pool : pools_) {
      if (!At(pool.opens)) continue;
      step = 1;
      if (&pool == &pools_.front()) PlaySound(audioPath2);
      Look{configEffect4, poolTime}.At(pool.place);
      Blow().Hit(InCircle(Foes(), pool.place, configLogicRadius1));
    }
    if (step == 1) WatchPools();
  }

  // Moments at which the boss spits, and at which the first glob flies.
  float configLogicTime1 = 0.9f, configLogicTime2 = 0.95f;
  float configLogicInterval = 0.1f;                // seconds between two globs
  float configLogicDuration = 1.2f;                // seconds that a glob flies
  float configLogicRadius1 = 2;                    // radius of a pool
  int configBuffId1 = 9401, configBuffId2 = 9501;  // buffs of whoever stands in a pool
  std::string bindPointName = "Muzzle";
  std::string audioPath1 = "Audio/shoot_boss1003_skill01_1";
  std::string audioPath2 = "Audio/shoot_boss1003_skill01_2";
  BOOST_DESCRIBE_CLASS(SkillBigBugAI, (PerformedSkill),
                       (configLogicTime1, configLogicTime2, configLogicInterval,
                        configLogicDuration, configLogicRadius1, configBuffId1, configBuffId2,
                        bindPointName, audioPath1, audioPath2),
                       (), ())

 private:
  static constexpr float poolTime = 6;
  struct Pool {
    Vec3 place;
    float opens;  // time of the skill at which the pool opens
  };
  // Where a glob goes: to the hero of its number if he is near, else to a place near the target.
  Vec3 Goal(const Ref<ChaState>& user, size_t number) const {
    LUA_METHOD(Goal, user, number);
    std::vector<Ref<ChaState>> ours = Everyone(Foes());
    Vec3 own = PlaceOf(user);
    if (number < ours.size()) {
      Vec3 place = ours[number]->transform->position();
      if (distance(place, own) < info->releaseDistance) return place;
    }
    Ref<ChaState> target = user->GetAttackTarget();
    float x = static_cast<float>(Random::range(-5, 5)),
          z = static_cast<float>(Random::range(-5, 5));
    return (target ? PlaceOf(target) : own) + Vec3{x, 0, z};
  }
  void Spit(const Ref<ChaState>& user, int number) {
    LUA_METHOD(Spit, user, number);
    if (number == 0) PlaySound(audioPath1);
    Vec3 goal = Goal(user, number), mouth = user->GetBindPointTRS(bindPointName)->position();
    const float flight = configLogicDuration;
    taken.Effect(Look{configEffect3, flight}.At(goal));
    Vec3 end{goal.x, 1, goal.z}, top = (mouth + end) / 2 + Vec3{0, 15, 0};
    auto glob = taken.Effect(Look{configEffect2, flight}.At(mouth, user->transform->rotation()));
    glob->effectLogicTRS->looksAhead = true;
    glob->effectLogicTRS->DOPath(Utils::Bezier2Path(mouth, top, end, 8), flight,
                                 {this, [glob] { glob->unUse = true; }});
    pools_.push_back({OnGround(goal), timeElapsed + flight - 0.5f});
  }

  void WatchPools() {
    LUA_METHOD(WatchPools);
    std::erase_if(pools_, [&](const Pool& pool) { return timeElapsed >= pool.opens + poolTime; });
    if (pools_.empty()) isFinish = true;
    auto soaked = Everyone(Foes());
    std::erase_if(soaked, [&](const auto& one) {
      return one->IsCannotBeSelected() || std::ranges::none_of(pools_, [&](const Pool& pool) {
               float apart = distance(PlaceOf(one), pool.place) - one->characterInfo.bodyRadius;
               return timeElapsed >= pool.opens && apart < configLogicRadius1;
             });
    });
    soaked_.Soak(soaked, {configBuffId1, configBuffId2}, caster);
  }

  std::vector<Pool> pools_;
  Crowd soaked_;
};
const Skills::Entry<SkillBigBugAI> globs(ESkillClassType::BigBugAISkill);

// The boss strikes six places around it, two at a time.
class SkillZeltorMechaActive : public MonsterSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    if (At(0)) {
      PlaySound(audioPath1);
      Perform(1);
      Look{configEffect1, configEffectDuration1}.On(caster);
      ChoosePlaces();
    }
    if (At(configAnimDuration1)) LetGo();
    const float warning = configEffectDuration2;
    for (int pair = 0; pair < 3; ++pair) {
      float marks = configLogicTime.at(pair);
      for (Vec3 place : {places_.at(2 * pair), places_.at(2 * pair + 1)}) {
        if (At(marks)) taken.Effect(Look{configEffect2, warning}.At(place));
        if (!At(marks + warning)) continue;
        PlaySound(audioPath2);
        Look{configEffect3, configEffectDuration3}.At(place);
        Blow().Hit(InCircle(Foes(), place, configLogicRadius2));
      }
    }
    if (At(configLogicTime.at(2) + warning)) Finish();
  }

  float configAnimDuration1 = 2.5f;
  // Moments of the skill at which the boss marks two places each.
  std::vector<float> configLogicTime{2.2f, 2.7f, 3.2f};
  float configLogicRadius = 8, configLogicRadius1 = 12;  // farthest distance of the places
  float configLogicRadius2 = 1.5f;  // reach of a strike, and nearest distance of the places
  float configEffectDuration1 = 2.5f, configEffectDuration2 = 1, configEffectDuration3 = 1.5f;
  std::string audioPath1 = "Audio/shoot_boss3001_skill1_1";
  std::string audioPath2 = "Audio/shoot_boss3001_skill1_2";
  BOOST_DESCRIBE_CLASS(SkillZeltorMechaActive, (MonsterSkill),
                       (configAnimDuration1, configLogicTime, configLogicRadius, configLogicRadius1,
                        configLogicRadius2, configEffectDuration1, configEffectDuration2,
                        configEffectDuration3, audioPath1, audioPath2),
                       (), ())

 private:
  // Chooses a place in each of six directions, as far as the ground goes there. They are struck in
  // random order, but for the one ahead, which comes last.
  void ChoosePlaces() {
    LUA_METHOD(ChoosePlaces);
    constexpr int count = 6;
    Vec3 own = PlaceOf(caster);
    for (int i = 0; i < count; ++i) {
      Vec3 way = Turned(caster->Forward(), 60.0f * i), end;
      ShootGameManager::Instance()->mapInfo->GetPosByRay(
          own, own + way * Random::range(configLogicRadius, configLogicRadius1), end);
      float free = distance(end, own);
      Vec3 place = own + way * Random::range(std::min(configLogicRadius2, free),
                                             std::max(configLogicRadius2, free));
      places_.insert(places_.begin() + Random::range(0, static_cast<int>(places_.size())), place);
    }
  }

  std::vector<Vec3> places_;
};
const Skills::Entry<SkillZeltorMechaActive> mecha(ESkillClassType::ZeltorMechaAISkill);

}  // namespace client::Vorn::ShootingGame

LUA_FIELD(client::Vorn::ShootingGame::SkillZeltorMechaActive, targetPosList, places_);
LUA_FIELD(client::Vorn::ShootingGame::SkillZeltorMechaActive, configEffectPath1, configEffect1);
LUA_FIELD(client::Vorn::ShootingGame::SkillZeltorMechaActive, configEffectPath2, configEffect2);
LUA_FIELD(client::Vorn::ShootingGame::SkillZeltorMechaActive, configEffectPath3, configEffect3);
