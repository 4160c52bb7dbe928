// Skills of the mayfly touch, a boss that uses its own minions.
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

// The boss walks to one of its minions, and then has it in its power.
class MinionSkill : public ReachingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Ref<ChaState> minion = lockSkillTarget;
    if (step < holds && !Fetch(minion)) return;
    Advance(deltaTime);
    Use(minion);
  }

  float configDistance2 = 15;  // how far away the boss looks for a minion
  float moveSpeedPer = 2;      // factor of the boss's speed on the way
  BOOST_DESCRIBE_CLASS(MinionSkill, (ReachingSkill), (configDistance2, moveSpeedPer), (), ())

 protected:
  static bool IsMinion(const Ref<ChaState>& one) {
    LUA_STATIC(MinionSkill, IsMinion, one);
    EChaType type = one->characterInfo.chaType;
    return !one->IsCannotBeSelected() &&
           (type == EChaType::NormalEnemy || type == EChaType::EliteEnemy);
  }
  // Characters of the boss's own side around it, the nearest one first.
  std::vector<Ref<ChaState>> Near() const {
    LUA_METHOD(Near);
    return Around(caster->characterInfo.camp, PlaceOf(caster), configDistance2, caster->chaId);
  }

  virtual Ref<ChaState> Choose(const std::vector<Ref<ChaState>>& around) const = 0;
  // Called in each frame once the boss holds a minion, which may have gone.
  virtual void Use(const Ref<ChaState>& minion) = 0;

 private:
  // Takes the next step to the minion, and chooses another one when that has gone. True when the
  // boss is there.
  bool Fetch(Ref<ChaState>& minion) {
    LUA_METHOD(Fetch, minion);
    constexpr float reach = 0.5f;
    if (!minion || minion->IsDead || minion->characterInfo.camp != caster->characterInfo.camp) {
      step = 0;
      minion = Choose(Near());
      lockSkillTarget = minion;
      if (!minion) {
        Finish();
        return false;
      }
      step = 1;
      KeepBusy();
      if (!std::exchange(isImmune_, true)) taken.Immunity(caster);
    }
    if (distance(PlaceOf(minion), PlaceOf(caster)) > reach) {
      caster->OrderSkillMoveTo(PlaceOf(minion), caster->property()->GetMoveSpeed(0) * moveSpeedPer);
      if (IsStuck()) Finish();
      return false;
    }
    caster->ClearSkillMoveTo();
    step = holds;
    taken.Hold(minion);
    return true;
  }

  static constexpr int holds = 2;  // value of `step` once the boss holds a minion

  bool isImmune_ = false;
};

// The boss devours a minion, and grows stronger.
class SkillMayflyTouchAI1 : public MinionSkill {
 public:
  bool MeetConditions() override {
    LUA_METHOD(MeetConditions);
    return ReachingSkill::MeetConditions() &&
           caster->resource->hp < caster->property()->HPLimit() * 0.5f &&
           std::ranges::any_of(Near(), [](const auto& one) { return !one->IsCannotBeSelected(); });
  }

  // Seconds until the skill ends, and until the minion dies.
  float configDuration1 = 1.867f, configDuration2 = 1.5f;
  float configEffectDuration1 = 0.95f, configEffectDuration2 = 1.5f;
  std::string configEffectBindPointName1, configEffectBindPointName2 = "Bone_mouth01";
  int buffId = 9701;
  std::string audioPath1 = "Audio/shoot_boss1004_skill1_1";
  std::string audioPath2 = "Audio/shoot_boss1004_skill1_2";
  BOOST_DESCRIBE_CLASS(SkillMayflyTouchAI1, (MinionSkill),
                       (configDuration1, configDuration2, configEffectDuration1,
                        configEffectDuration2, configEffectBindPointName1,
                        configEffectBindPointName2, buffId, audioPath1, audioPath2),
                       (), ())

 private:
  Ref<ChaState> Choose(const std::vector<Ref<ChaState>>& around) const override {
    LUA_METHOD(Choose, around);
    auto chosen = std::ranges::find_if(around, IsMinion);
    return chosen == around.end() ? none : *chosen;
  }
  void Use(const Ref<ChaState>& minion) override {
    LUA_METHOD(Use, minion);
    if (At(0)) {
      PlaySound(audioPath1);
      Perform(1);
      taken.Immunity(minion);
      Look{configEffect1, configEffectDuration1, configEffectBindPointName1}.On(caster);
    }
    if (At(0.7f)) {
      Look{configEffect2, configEffectDuration2, configEffectBindPointName2}.On(caster);
    }
    if (At(configDuration2) && minion) minion->Kill(false, false);
    if (At(configDuration1)) {
      PlaySound(audioPath2);
      Finish();
      GiveBuff(caster, buffId, caster);
    }
  }
};
const Skills::Entry<SkillMayflyTouchAI1> meal(ESkillClassType::MayflyTouchAISkill1);

// The boss lifts a minion, and throws it at its target.
class SkillMayflyTouchAI2 : public MinionSkill {
 public:
  bool MeetConditions() override {
    LUA_METHOD(MeetConditions);
    if (!ReachingSkill::MeetConditions()) return false;
    Vec3 goal = caster->GetAttackTarget()->transform->position();
    return std::ranges::any_of(Near(), [&](const auto& one) {
      return !one->IsCannotBeSelected() && distance(PlaceOf(one), goal) > configDistance3;
    });
  }

  // Seconds that the boss takes to throw a minion, and to lift it before that.
  float configDuration1 = 1.833f, configDuration2 = 0.55f;
  float configDistance3 = 3;  // minions that are nearer aren't thrown
  float configSpeed = 8;      // speed of the throw
  float configEffectDuration1 = 0.75f, configEffectDuration2 = 1, configEffectDuration3 = 3;
  std::string configEffectBindPointName1, configEffectBindPointName2;
  Vec3 startPos;  // place where the throw begins
  std::string audioPath1 = "Audio/shoot_boss1004_skill2_1";
  std::string audioPath2 = "Audio/shoot_boss1004_skill2_2";
  BOOST_DESCRIBE_CLASS(SkillMayflyTouchAI2, (MinionSkill),
                       (configDuration1, configDuration2, configDistance3, configSpeed,
                        configEffectDuration1, configEffectDuration2, configEffectDuration3,
                        configEffectBindPointName1, configEffectBindPointName2, startPos,
                        audioPath1, audioPath2),
                       (), ())

 private:
  // Chooses the first minion that is to be preferred, else the farthest one.
  Ref<ChaState> Choose(const std::vector<Ref<ChaState>>& around) const override {
    LUA_METHOD(Choose, around);
    Ref<ChaState> chosen;
    for (const auto& one : around) {
      float apart = distance(PlaceOf(one), PlaceOf(caster));
      if (!IsMinion(one) || apart < configDistance3) continue;
      chosen = one;
      if (one->characterInfo.prioritySearch) break;
    }
    return chosen;
  }

  void Use(const Ref<ChaState>& minion) override {
    LUA_METHOD(Use, minion);
    if (!minion) return Finish();
    const float lift = configDuration2;
    // The throw goes to where the target is, or last stood.
    if (Ref<ChaState> target = caster->GetAttackTarget()) goal_ = PlaceOf(target);
    if (At(0)) {
      taken.Cover(minion);
      if (!goal_) goal_ = PlaceOf(minion);
      Face(*goal_ - PlaceOf(caster));
      PlaySound(audioPath1);
    } else if (timeElapsed < lift) {
      caster->ClearSkillRotateTo();
      Perform(2);
    }
    if (At(lift)) {
      step = 3;
      Look{configEffect1, configEffectDuration1, configEffectBindPointName1}.On(caster);
      Look{configEffect2, configEffectDuration2, configEffectBindPointName2}.On(minion);
      startPos = PlaceOf(minion);
      // The minion comes down, whatever becomes of the boss.
      taken.Take(minion, [from = startPos](ChaState& one) {
        Vec3 place = one.transform->position(), ground;
        if (place.y <= from.y) return;  // the minion has landed
        ShootGameManager::Instance()->mapInfo->GetPosByRay(from, OnGround(place), ground);
        one.transform->setPosition(ground);
      });
    }
    if (At(lift + configDuration1)) LetGo();
    if (timeElapsed >= lift) Fly(minion);
  }

  void Fly(const Ref<ChaState>& minion) {
    LUA_METHOD(Fly, minion);
    if (!goal_) return;
    constexpr int points = 10;
    Vec3 way = *goal_ - startPos, high{0, 10, 0};
    float flight = length(way) / configSpeed, flown = timeElapsed - configDuration2;
    if (flown >= flight) return Land(minion);
    auto path = Utils::Bezier3Path(startPos, startPos + way / 10 + high, *goal_ - way / 10 + high,
                                   *goal_, points);
    float passed = flown / flight * points;
    int segment = engine::toInt(passed);
    minion->transform->setPosition(
        lerp(segment == 0 ? startPos : path.at(segment - 1), path.at(segment), passed - segment));
  }
  void Land(const Ref<ChaState>& minion) {
    LUA_METHOD(Land, minion);
    if (!goal_) return;
    PlaySound(audioPath2);
    Look{configEffect3, configEffectDuration3}.At(*goal_);
    minion->transform->setPosition(*goal_);
    Blow().Hit(InCircle(Foes(), *goal_, minion->characterInfo.bodyRadius));
    Finish();
  }

  std::optional<Vec3> goal_;
};
const Skills::Entry<SkillMayflyTouchAI2> toss(ESkillClassType::MayflyTouchAISkill2);

}  // namespace client::Vorn::ShootingGame
