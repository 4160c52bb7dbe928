// Skills of heroes that move something through the scene: shots, missiles, the hero itself.
#include "client/core/lua/working_field.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/skill_class_type.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/math/random.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;

namespace {

Vec3 Muzzle(const Ref<ChaState>& character, const std::string& name) {
  return character->GetBindPointTRS(name)->position();
}
// The target, or none once it has joined the hero's side.
Ref<ChaState> Still(Side foes, const Ref<ChaState>& target) {
  return target && foes == target->characterInfo.camp ? target : none;
}
bool CanBeHit(const Ref<ChaState>& target) { return target && !target->IsCannotBeSelected(); }

}  // namespace

// A shot that goes from enemy to enemy, and bursts in the end.
class SkillSabreneActive : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    burst_ = bounce_ = NobodysBlow();
    bounce_.fixedDamage /= 2;
    bounce_.damagePer /= 2;
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!shot_ && (!CasterLives() || !Approach())) return;
    Advance(deltaTime);
    if (At(0)) Perform(info->skillAnimName);
    Ref<ChaState> target = Still(Foes(), lockSkillTarget);
    if (!shot_ && target) Face(PlaceOf(target) - PlaceOf(caster));
    if (At(configLogicTime1)) Launch();
    if (At(configLogicTime2)) LetGo();
    if (shot_) Fly(deltaTime);
  }

  // Seconds until the shot is fired, and until the hero may move on.
  float configLogicTime1 = 0.3f, configLogicTime2 = 1.33f;
  float configSpeed = 10, stayDuration = 0.2f;  // speed of the shot, and seconds at each enemy
  // How far the shot can go to the next enemy, and the reach of its burst.
  float configLogicRadius1 = 6, configLogicRadius2 = 2.5f;
  int ejectionMaxTimes = 4;  // how many enemies the shot hits before the burst
  // Named places where the shot leaves the hero, and where its hits show on enemies.
  std::string configBindPointName1 = "Muzzle", configBindPointName2 = "Body";
  std::string audioPath1 = "Audio/shoot_role0440_skill1_1";
  std::string audioPath2 = "Audio/shoot_role0440_skill1_2";
  std::string audioPath3 = "Audio/shoot_role0440_skill1_3";
  BOOST_DESCRIBE_CLASS(SkillSabreneActive, (BaseSkillObj),
                       (configLogicTime1, configLogicTime2, configSpeed, stayDuration,
                        configLogicRadius1, configLogicRadius2, ejectionMaxTimes,
                        configBindPointName1, configBindPointName2, audioPath1, audioPath2,
                        audioPath3),
                       (), ())

 private:
  void Launch() {
    LUA_METHOD(Launch);
    PlaySound(audioPath1);
    burst_.property = bounce_.property = caster->property()->Clone();
    Vec3 from = Muzzle(caster, configBindPointName1);
    Ref<ChaState> target = Still(Foes(), lockSkillTarget);
    Vec3 way = target ? OnGround(PlaceOf(target) - from) : caster->Forward();
    shot_ = taken.Effect(
        Look{info->resPath1, -1, configBindPointName1}.At(from, engine::lookRotation(way)));
  }

  // Moves the shot. After a rest or a hit it goes on with what is left of the frame.
  void Fly(float deltaTime) {
    LUA_METHOD(Fly, deltaTime);
    Ref<ChaState> target = Still(Foes(), lockSkillTarget);
    if (!target || hits_ == ejectionMaxTimes) return Burst();
    if (rest_ > deltaTime) {
      rest_ -= deltaTime;
      return;
    }
    if (rest_ > 0) {
      lockSkillTarget = Next(target);
      return Fly(deltaTime - std::exchange(rest_, 0));
    }
    constexpr float reach = 0.5f;
    Ref<LTransform> flying = shot_->effectLogicTRS;
    shot_->SetViewActive(true);
    // The way is measured along the ground, since a dead target may be sinking into it.
    Vec3 place = flying->position(), way = OnGround(PlaceOf(target) - place);
    float left = std::max(length(way) - reach, 0.f), step = configSpeed * deltaTime;
    Quat ahead = engine::lookRotation(way);
    flying->SetPositionAndRotation(place + normalized(way) * std::min(step, left), ahead);
    if (step < left) return;
    shot_->SetViewActive(false);
    rest_ = stayDuration;
    ++hits_;
    Look{info->resPath2, 1.3f, configBindPointName2}.On(target, ahead);
    PlaySound(audioPath2);
    bounce_.Hit(target);
    if (!isFinish) Fly(deltaTime - left / configSpeed);
  }

  // Another enemy near the last one, but never the last one in a list of several.
  Ref<ChaState> Next(const Ref<ChaState>& last) const {
    LUA_METHOD(Next, last);
    auto near = InCircle(Foes(), PlaceOf(last), configLogicRadius1);
    std::erase(near, last);
    return near.empty() ? none : near[engine::Random::range(0, static_cast<int>(near.size()) - 1)];
  }

  void Burst() {
    LUA_METHOD(Burst);
    PlaySound(audioPath3);
    Vec3 place = OnGround(shot_->effectLogicTRS->position());
    Look{.path = info->resPath3, .lifeTime = 2, .isSingle = true}.At(place);
    burst_.Hit(InCircle(Foes(), place, configLogicRadius2));
    Finish();
  }

  Strike bounce_, burst_;  // hits as strong as the hero was when he fired
  Ref<EffectEntity> shot_;
  int hits_ = 0;
  float rest_ = 0;  // seconds for which the shot still stays at an enemy
};
const Skills::Entry<SkillSabreneActive> sabrene(ESkillClassType::SabreneActiveSkill);

// One aimed shot. A hero who loses the target while aiming may try again at once.
class SkillEagleActive : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    if (Ref<ChaState> target = Still(Foes(), lockSkillTarget))
      bodyRadius_ = target->characterInfo.bodyRadius;
    Perform(1);
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    Advance(deltaTime);
    Ref<ChaState> target = Still(Foes(), lockSkillTarget), user = caster;
    if (CanBeHit(target)) goal_ = PlaceOf(target);
    if (!hasFired_) {
      if (!CasterLives()) return GiveBack();
      if (!CanBeHit(target)) {
        GiveBack();
        return Finish();
      }
      if (At(0)) Aim(target);
      if (At(configLogicTime5)) {
        hasFired_ = true;
        Vec3 muzzle = Muzzle(user, "Muzzle");
        shot_ = taken.Effect(Look{info->resPath5, -1, "Muzzle", false, true}.At(
            muzzle, engine::lookRotation(OnGround(goal_ - muzzle))));
      } else {
        FaceGoal();
      }
    } else if (shot_) {
      Fly(target, deltaTime);
    }
    if (At(configAnimDuration1)) LetGo();
    if (hasFired_ && !shot_ && timeElapsed >= configAnimDuration1) isFinish = true;
  }

  // Seconds until the hero fires, and until he may move on.
  float configLogicTime5 = 1, configAnimDuration1 = 2;
  float bulletSpeed = 40;
  std::string audioPath1 = "Audio/shoot_role0070_skill1_1";
  std::string audioPath2 = "Audio/shoot_role0070_skill1_2";
  BOOST_DESCRIBE_CLASS(SkillEagleActive, (BaseSkillObj),
                       (configLogicTime5, configAnimDuration1, bulletSpeed, audioPath1, audioPath2),
                       (), ())

 private:
  void Aim(const Ref<ChaState>& target) {
    LUA_METHOD(Aim, target);
    PlaySound(audioPath1);
    taken.Effect(Look{info->resPath1, 1, "Muzzle", false, true}.On(caster));
    line_ = taken.Effect(Look{info->resPath2, 1, "Muzzle", false, true}.On(caster));
    taken.Effect(Look{info->resPath3, 1, "Body", false, true}.On(target, Quat::identity));
    Look{info->resPath4, 3, "Muzzle", false, true}.On(caster);
  }
  void FaceGoal() {
    LUA_METHOD(FaceGoal);
    Vec3 ahead = OnGround(goal_ - PlaceOf(caster));
    caster->transform->setForward(normalized(ahead));
    Face(ahead);  // the hero keeps that direction after the shot
    if (!line_ || line_->unUse) return;
    Vec3 way = OnGround(goal_ - Muzzle(caster, "Muzzle"));
    line_->effectLogicTRS->rotation(engine::lookRotation(way));
    line_->effectLogicTRS->localScale({1, 1, length(way)});
  }
  void Fly(const Ref<ChaState>& target, float deltaTime) {
    LUA_METHOD(Fly, target, deltaTime);
    Ref<LTransform> flying = shot_->effectLogicTRS;
    Vec3 way = normalized(OnGround(goal_ - flying->position()));
    Vec3 next = flying->position() + way * bulletSpeed * deltaTime;
    flying->position(next);
    flying->forward(way);
    if (bulletSpeed * deltaTime < length(OnGround(goal_ - next))) return;
    Vec3 place = goal_ - way * bodyRadius_;
    place.y = next.y;
    auto spark = Look{.path = info->resPath6, .lifeTime = 0.35f, .isSingle = true}.At(
        place, engine::lookRotation(-way));
    if (CanBeHit(target)) {
      PlaySound(audioPath2);
      if (spark) spark->effectLogicTRS->SetParent(target->transform, true);
      Blow().Hit(target);
    }
    std::exchange(shot_, none)->unUse = true;
  }
  // Ends the cooldown of this skill, which wasn't used after all.
  void GiveBack() const {
    LUA_METHOD(GiveBack);
    for (const auto& skill : *ShootSkillManager::Instance()->activeSkillList) {
      if (skill->info->id == info->id && Ref<ChaState>(skill->caster) == Ref<ChaState>(caster)) {
        skill->CD = 0;
        return;
      }
    }
  }

  Vec3 goal_;  // place where the target was last seen
  float bodyRadius_ = 0;
  bool hasFired_ = false;
  Ref<EffectEntity> line_, shot_;
};
const Skills::Entry<SkillEagleActive> eagle(ESkillClassType::EagleActiveSkill);

// The hero vanishes, strikes three times beside the target, leaps back and fires two missiles.
class SkillDurmontActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives() || !Approach()) return;
    Advance(deltaTime);
    Ref<ChaState> target = Still(Foes(), lockSkillTarget);
    bool isThere = target && !target->IsDead;
    Ref<engine::Transform> body = caster->transform;
    if (At(0)) {
      Perform(1);
      home_ = body->position();
      leadsHome = true;
    }
    if (isThere) Face(PlaceOf(target) - body->position());
    if (At(configLogicTime1)) {
      PlaySound(audioPath1);
      hidden_.Hide(caster);
      taken.Take([this] { hidden_.GiveBack(); });
      Perform(2);
      Look{.path = info->resPath1, .lifeTime = 0.45f, .playDirect = true}.At(body->position(),
                                                                             body->rotation());
    }
    if (At(configLogicTime2)) {
      hidden_.GiveBack();
      if (isThere) {
        Vec3 there = PlaceOf(target), beside;  // a place beside the target, but not in a wall
        ShootGameManager::Instance()->mapInfo->GetPosByRay(
            there, there + normalized(body->position() - there) * 2, beside);
        body->setPosition(beside);
        isOverWall_ = !engine::Navigation::connects(beside, home_);
      }
      Look{.path = info->resPath2, .lifeTime = 2.2f, .playDirect = true}.On(caster);
      Perform(3);
      PlaySound(audioPath2);
    }
    for (float strike : configLogicTime5) {
      if (At(configLogicTime2 + strike) && isThere) Blow().Hit(target);
    }
    if (At(configLogicTime3)) {
      Perform(4);
      away_ = body->position();
      // The hero leaps back over a wall, but not over a fence that has risen since.
      if (!isOverWall_ && !engine::Navigation::connects(away_, home_)) home_ = away_;
      PlaySound(audioPath3);
    }
    float share = engine::divide(Within(configLogicTime3, configLogicTime3 + configLogicTime7),
                                 configLogicTime7, 0.0f);
    body->setPosition(body->position() + (home_ - away_) * share);
    if (At(configLogicTime8)) return Finish();
    if (At(configLogicTime4)) {
      if (!isThere) return Finish();
      Perform(5);
      Look{.path = info->resPath3, .lifeTime = 0.5f, .playDirect = true}.At(body->position(),
                                                                            body->rotation());
    }
    Fly(target, deltaTime);
    for (float shot : configLogicTime6) {
      if (At(configLogicTime4 + shot)) Fire(target);
    }
  }
  void DoDestroy() override {
    LUA_METHOD(DoDestroy);
    BaseSkillObj::DoDestroy();
    // A hero who is led away from behind a wall sets out from where he began, if a way leads to the goal
    // from there alone. Others are led through walls.
    Ref<ChaState> user = caster;
    if (!isOverWall_ || !user || !user->IsMainPlayer() || !user->IsLed()) return;
    using engine::Navigation;
    constexpr float beside = 5;  // the goal may be something that stands there
    Vec3 goal = Navigation::nearest(user->_eventMoveToOrder, beside).value_or(home_);
    bool isLockedIn =
        !Navigation::connects(PlaceOf(user), goal) && Navigation::connects(home_, goal);
    if (isLockedIn) user->transform->setPosition(home_);
  }

  // Moments when the hero vanishes, shows up, leaps back (3) and fires (4), seconds of the leap
  // (7), and the end (8).
  float configLogicTime1 = 0.167f, configLogicTime2 = 0.667f, configLogicTime3 = 2.034f;
  float configLogicTime4 = 2.367f, configLogicTime7 = 0.33f, configLogicTime8 = 4.867f;
  std::vector<float> configLogicTime5{0.15f, 0.35f, 1.05f},
      configLogicTime6{0.3f, 0.733f};  // moments of the blows, and of the shots
  float bulletSpeed = 20;
  std::string audioPath1 = "Audio/shoot_role0270_skill1_1";
  std::string audioPath2 = "Audio/shoot_role0270_skill1_2";
  std::string audioPath3 = "Audio/shoot_role0270_skill1_3";
  BOOST_DESCRIBE_CLASS(SkillDurmontActive, (BaseSkillObj),
                       (configLogicTime1, configLogicTime2, configLogicTime3, configLogicTime4,
                        configLogicTime5, configLogicTime6, configLogicTime7, configLogicTime8,
                        bulletSpeed, audioPath1, audioPath2, audioPath3),
                       (), ())

 private:
  void Fire(const Ref<ChaState>& target) {
    LUA_METHOD(Fire, target);
    Look{info->resPath4, 0.8f, "Muzzle2", false, true}.On(caster);
    missiles_.push_back(taken.Effect(Look{info->resPath5, -1, "Muzzle2", false, true}.At(
        Muzzle(caster, "Muzzle2"), caster->transform->rotation())));
    if (target && !target->IsDead) goal_ = PlaceOf(target);
  }
  void Fly(const Ref<ChaState>& target, float deltaTime) {
    LUA_METHOD(Fly, target, deltaTime);
    std::erase_if(missiles_, [&](const Ref<EffectEntity>& missile) {
      Ref<LTransform> flying = missile->effectLogicTRS;
      Vec3 place = flying->position(), next = place + flying->forward() * bulletSpeed * deltaTime;
      bool isThere = target && Utils::IsCircleIntersectLineSeg(goal_.x, goal_.z,
                                                               target->characterInfo.bodyRadius,
                                                               place.x, place.z, next.x, next.z);
      if (!isThere) {
        flying->position(next);
        return false;
      }
      missile->unUse = true;
      if (!target->IsDead)
        Look{.path = info->resPath6, .lifeTime = 0.6f, .playDirect = true}.On(target);
      Blow().Hit(target);
      return true;
    });
  }

  Takings hidden_;  // what hides the hero's body
  // Places where the hero began, from which he leaps back, and at which he aims.
  Vec3 home_, away_, goal_;
  bool isOverWall_ = false;  // the target stands behind a wall
  std::vector<Ref<EffectEntity>> missiles_;
};
const Skills::Entry<SkillDurmontActive> durmont(ESkillClassType::DurmontActiveSkill);

// The hero dashes ahead and back again, through everybody.
class SkillUlvessalActive : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    taken.Immunity(caster);
    CompleteDirection();
    looks_ = {info->resPath1, info->resPath2, info->resPath3};
    auto stronger = caster->GetBuffObj(104601);
    if (!stronger) return;
    addBuffId = stronger->Arg(0);
    colliderBox.x *= 2;
    finalDamagePer = stronger->Arg(1) / 10000.0f + 1;
    auto effects = ShootEffectManager::Instance();
    if (auto look = effects->GetEffectInfoByConfigId(354)) looks_[0] = look->prefabPath;
    if (auto look = effects->GetEffectInfoByConfigId(355)) looks_[2] = look->prefabPath;
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    switch (step_) {
      case Step::Start:
        if (At(0)) Begin();
        if (At(configAnimDuration1)) {
          line_ = PlaceOf(caster);
          Next(Step::Out, 2);
        }
        break;
      case Step::Out: {
        Vec3 place = line_, way = releaseRotate * Vec3::forward;
        ShootGameManager::Instance()->mapInfo->GetPosByRay(
            place, place + way * speed * Within(0, configAnimDuration2), line_);
        caster->transform->setPosition(line_);
        HitAround(place);
        if (!At(configAnimDuration2)) break;
        HitAround(line_);
        PlaySound(audioPath3);
        hit_.clear();
        Next(Step::Turn, 3);
        break;
      }
      case Step::Turn:
        if (!At(configAnimDuration3)) break;
        effects_[0]->unUse = true;
        effects_[2] = taken.Effect(Look{looks_[2], -1}.On(caster));
        Next(Step::Back, 4);
        break;
      case Step::Back: {
        Vec3 place = PlaceOf(caster);
        HitAround(place);
        Vec3 next = place + clampLength(home_ - place, speed * deltaTime);
        bool isHome = next == home_;
        isHome |= ShootGameManager::Instance()->mapInfo->GetPosByRay(place, next, next);
        caster->transform->setPosition(next);  // the way may end at a fence that has risen since
        if (!At(configAnimDuration4) && !isHome) break;
        HitAround(PlaceOf(caster));
        PlaySound(audioPath4);
        if (effects_[2]) effects_[2]->unUse = true;
        Next(Step::End, 5);
        break;
      }
      case Step::End:
        if (At(configAnimDuration5)) Finish();
        break;
    }
    taken.Loop(audioPath2, step_ == Step::Out || step_ == Step::Back);
  }

  // Seconds until the dash begins, of the way out, the turn, the way back, and the rest.
  float configAnimDuration1 = 0.333f, configAnimDuration2 = 1, configAnimDuration3 = 1.367f;
  float configAnimDuration4 = 1, configAnimDuration5 = 0.667f;
  float speed = 12;
  Vec3 colliderBox{1, 0, 3};  // size of the box around the hero in which enemies are hit
  int addBuffId = 0;          // buff for enemies that are hit; 0: none
  float finalDamagePer = 1;   // factor of the damage
  std::string audioPath1 = "Audio/shoot_role0410_skill1_1";
  std::string audioPath2 = "Audio/shoot_role0410_skill1_2";
  std::string audioPath3 = "Audio/shoot_role0410_skill1_3";
  std::string audioPath4 = "Audio/shoot_role0410_skill1_4";
  BOOST_DESCRIBE_CLASS(SkillUlvessalActive, (BaseSkillObj),
                       (configAnimDuration1, configAnimDuration2, configAnimDuration3,
                        configAnimDuration4, configAnimDuration5, speed, colliderBox, addBuffId,
                        finalDamagePer, audioPath1, audioPath2, audioPath3, audioPath4),
                       (), ())

 private:
  enum class Step { Start, Out, Turn, Back, End };

  void Begin() {
    LUA_METHOD(Begin);
    home_ = PlaceOf(caster);
    leadsHome = true;
    Perform(1);
    Face(releaseRotate * Vec3::forward);
    effects_[0] = taken.Effect(Look{looks_[0], -1}.On(caster));
    effects_[1] = taken.Effect(Look{looks_[1], -1, "Part"}.On(caster));
    PlaySound(audioPath1);
  }
  void Next(Step step, int animation) {
    LUA_METHOD(Next, step, animation);
    step_ = step;
    Perform(animation);
    Restart();
  }
  // Hits the enemies around the hero, each once on each way.
  void HitAround(Vec3 place) {
    LUA_METHOD(HitAround, place);
    Strike blow = NobodysBlow();
    blow.fixedDamage = engine::toInt(finalDamagePer * blow.fixedDamage);
    blow.damagePer = std::trunc(finalDamagePer * blow.damagePer);
    for (const auto& enemy : InBox(Foes(), place, colliderBox, toEuler(releaseRotate).y)) {
      if (std::ranges::count(hit_, enemy->chaId)) continue;
      hit_.push_back(enemy->chaId);
      blow.Hit(enemy);
      if (addBuffId > 0) GiveBuff(enemy, addBuffId, caster);
    }
  }

  Step step_{};
  // Where the hero began, and where he has come to on his way out. He goes on from there, so that
  // the player's stick can't lead him aside.
  Vec3 home_, line_;
  std::array<std::string, 3> looks_;
  Ref<EffectEntity> effects_[3];
  std::vector<int> hit_;  // chaIds of enemies that were hit on this way
};
const Skills::Entry<SkillUlvessalActive> ulvessa(ESkillClassType::UlvessaActiveSkill);

}  // namespace client::Vorn::ShootingGame

LUA_FIELD(client::Vorn::ShootingGame::SkillSabreneActive, configFixedDamage1, bounce_,
          &client::Vorn::ShootingGame::Strike::fixedDamage);
LUA_FIELD(client::Vorn::ShootingGame::SkillSabreneActive, configDamagePer1, bounce_,
          &client::Vorn::ShootingGame::Strike::damagePer);
LUA_FIELD(client::Vorn::ShootingGame::SkillSabreneActive, configFixedDamage2, burst_,
          &client::Vorn::ShootingGame::Strike::fixedDamage);
LUA_FIELD(client::Vorn::ShootingGame::SkillSabreneActive, configDamagePer2, burst_,
          &client::Vorn::ShootingGame::Strike::damagePer);
LUA_FIELD(client::Vorn::ShootingGame::SkillSabreneActive, currEjectionTimes, hits_);
LUA_FIELD(client::Vorn::ShootingGame::SkillSabreneActive, effectEntity, shot_);
LUA_FIELD(client::Vorn::ShootingGame::SkillEagleActive, lockTargetPos, goal_);
LUA_FIELD(client::Vorn::ShootingGame::SkillEagleActive, bodyRadius, bodyRadius_);
LUA_FIELD(client::Vorn::ShootingGame::SkillEagleActive, effectLine, line_);
LUA_FIELD(client::Vorn::ShootingGame::SkillEagleActive, effectBullet, shot_);
LUA_FIELD(client::Vorn::ShootingGame::SkillDurmontActive, oldPos, home_);
LUA_FIELD(client::Vorn::ShootingGame::SkillDurmontActive, bulletTargetPos, goal_);
LUA_FIELD(client::Vorn::ShootingGame::SkillDurmontActive, bulletEffectList, missiles_);
LUA_FIELD(client::Vorn::ShootingGame::SkillUlvessalActive, originPosition, home_);
LUA_FIELD(client::Vorn::ShootingGame::SkillUlvessalActive, chaIdList, hit_);
