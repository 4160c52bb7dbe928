// Skills of the mayfly touch, which uses its own minions.
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/core/shoot_game_manager.h"
#include "client/shooter/core/utils.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;

// Walks to a minion, which then is in its power.
class MinionSkill : public ReachingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Ref<ChaState> minion = lockSkillTarget;
    if (!holds_ && !Fetch(minion)) return;
    Advance(deltaTime);
    Use(minion);
  }
  BOOST_DESCRIBE_CLASS(MinionSkill, (ReachingSkill), (), (), ())

 protected:
  static bool IsMinion(const Ref<ChaState>& one) {
    LUA_STATIC(MinionSkill, IsMinion, one);
    EChaType type = one->characterInfo.chaType;
    return !one->IsCannotBeSelected() &&
           (type == EChaType::NormalEnemy || type == EChaType::EliteEnemy);
  }
  // Of its own side, the nearest one first.
  std::vector<Ref<ChaState>> Near() const {
    LUA_METHOD(Near);
    return Around(caster->characterInfo.camp, caster->transform->position(), 15, caster->chaId);
  }

  virtual Ref<ChaState> Choose(const std::vector<Ref<ChaState>>& around) const = 0;
  virtual void Use(const Ref<ChaState>& minion) = 0;  // in each frame; it may have gone

 private:
  // True when it is there.
  bool Fetch(Ref<ChaState>& minion) {
    LUA_METHOD(Fetch, minion);
    constexpr float reach = 0.5f;
    if (!minion || minion->IsDead || minion->characterInfo.camp != caster->characterInfo.camp) {
      minion = Choose(Near());
      lockSkillTarget = minion;
      if (!minion) {
        Finish();
        return false;
      }
      KeepBusy();
      if (!std::exchange(isImmune_, true)) taken.Immunity(caster);
    }
    if (distance(minion->transform->position(), caster->transform->position()) > reach) {
      caster->OrderSkillMoveTo(minion->transform->position(),
                               caster->property()->GetMoveSpeed(0) * 2);
      if (IsStuck()) Finish();
      return false;
    }
    caster->ClearSkillMoveTo();
    holds_ = true;
    taken.Hold(minion);
    return true;
  }

  bool isImmune_ = false, holds_ = false;
};

// Devours it, and grows stronger.
class SkillMayflyTouchAI1 : public MinionSkill {
 public:
  bool MeetConditions() override {
    LUA_METHOD(MeetConditions);
    return ReachingSkill::MeetConditions() &&
           caster->resource->hp < caster->property()->HPLimit() * 0.5f &&
           std::ranges::any_of(Near(), [](const auto& one) { return !one->IsCannotBeSelected(); });
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    MinionSkill::DoUpdate(deltaTime);
  }
  BOOST_DESCRIBE_CLASS(SkillMayflyTouchAI1, (MinionSkill), (), (), ())

 private:
  Ref<ChaState> Choose(const std::vector<Ref<ChaState>>& around) const override {
    LUA_METHOD(Choose, around);
    auto chosen = std::ranges::find_if(around, IsMinion);
    return chosen == around.end() ? none : *chosen;
  }
  void Use(const Ref<ChaState>& minion) override {
    LUA_METHOD(Use, minion);
    if (At(0)) {
      PlaySound("Audio/shoot_boss1004_skill1_1");
      Perform(1);
      taken.Immunity(minion);
      Look{info->resPath1, 0.95f}.On(caster);
    }
    if (At(0.7f)) Look{info->resPath2, 1.5f, "Bone_mouth01"}.On(caster);
    if (At(1.5f) && minion) {
      minion->immuneTime(0);
      minion->timelineControlState = ChaControlState::origin;
      minion->Kill(false, false);
    }
    if (At(1.867f)) {
      PlaySound("Audio/shoot_boss1004_skill1_2");
      Finish();
      GiveBuff(caster, 9701);
    }
  }
};
const Skills::Entry<SkillMayflyTouchAI1> meal(ESkillClassType::MayflyTouchAISkill1);

// Lifts it, and throws it at its target.
class SkillMayflyTouchAI2 : public MinionSkill {
 public:
  bool MeetConditions() override {
    LUA_METHOD(MeetConditions);
    if (!ReachingSkill::MeetConditions()) return false;
    Vec3 goal = caster->GetAttackTarget()->transform->position();
    return std::ranges::any_of(Near(), [&](const auto& one) {
      return !one->IsCannotBeSelected() &&
             distance(one->transform->position(), goal) > leastDistance;
    });
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    MinionSkill::DoUpdate(deltaTime);
  }
  BOOST_DESCRIBE_CLASS(SkillMayflyTouchAI2, (MinionSkill), (), (), ())

 private:
  static constexpr float leastDistance = 3, lift = 0.55f;

  // The first that is to be preferred, else the farthest.
  Ref<ChaState> Choose(const std::vector<Ref<ChaState>>& around) const override {
    LUA_METHOD(Choose, around);
    Ref<ChaState> chosen;
    for (const auto& one : around) {
      float apart = distance(one->transform->position(), caster->transform->position());
      if (!IsMinion(one) || apart < leastDistance) continue;
      chosen = one;
      if (one->characterInfo.prioritySearch) break;
    }
    return chosen;
  }

  void Use(const Ref<ChaState>& minion) override {
    LUA_METHOD(Use, minion);
    if (!minion) return Finish();
    // Where the target is, or last stood.
    if (Ref<ChaState> target = caster->GetAttackTarget()) goal_ = target->transform->position();
    if (At(0)) {
      taken.Cover(minion);
      if (!goal_) goal_ = minion->transform->position();
      Vec3 way = *goal_ - caster->transform->position();
      taken.Turn(caster, toEuler(engine::lookRotation(way)).y);
      PlaySound("Audio/shoot_boss1004_skill2_1");
    } else if (timeElapsed < lift) {
      caster->ClearSkillRotateTo();
      Perform(2);
    }
    if (At(lift)) {
      Look{info->resPath1, 0.75f}.On(caster);
      Look{info->resPath2, 1}.On(minion);
      from_ = minion->transform->position();
      // It comes down, whatever becomes of its thrower.
      taken.Take(minion, [from = from_](ChaState& one) {
        Vec3 place = one.transform->position(), ground;
        if (place.y <= from.y) return;  // it has landed
        ShootGameManager::Instance()->mapInfo->GetPosByRay(from, {place.x, 0, place.z}, ground);
        one.transform->setPosition(ground);
      });
    }
    if (At(lift + 1.833f)) LetGo();
    if (timeElapsed >= lift) Fly(minion);
  }

  void Fly(const Ref<ChaState>& minion) {
    LUA_METHOD(Fly, minion);
    if (!goal_) return;
    constexpr float speed = 8;
    constexpr int points = 10;
    Vec3 way = *goal_ - from_, high{0, 10, 0};
    float flight = length(way) / speed, flown = timeElapsed - lift;
    if (flown >= flight) return Land(minion);
    auto path = Utils::Bezier3Path(from_, from_ + way / 10 + high, *goal_ - way / 10 + high, *goal_,
                                   points);
    float passed = flown / flight * points;
    int segment = engine::toInt(passed);
    minion->transform->setPosition(
        lerp(segment == 0 ? from_ : path.at(segment - 1), path.at(segment), passed - segment));
  }
  void Land(const Ref<ChaState>& minion) {
    LUA_METHOD(Land, minion);
    if (!goal_) return;
    PlaySound("Audio/shoot_boss1004_skill2_2");
    Look{info->resPath3, 3}.At(*goal_);
    minion->transform->setPosition(*goal_);
    Blow().Hit(InCircle(Foes(), *goal_, minion->characterInfo.bodyRadius));
    Finish();
  }

  std::optional<Vec3> goal_;
  Vec3 from_;
};
const Skills::Entry<SkillMayflyTouchAI2> toss(ESkillClassType::MayflyTouchAISkill2);

}  // namespace client::Vorn::ShootingGame
