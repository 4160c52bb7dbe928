// Skills and buffs that fail at any moment cost nobody but themselves.
#include "client/shooter/content/shoot_skill_manager.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// The order counts: AHitCountsWhoeverFailsAtIt takes whatever comes after BeHurtBefore for a
// moment that broken skills don't hear of.
enum class Moment { HitBefore, BeHurtBefore, HitAfter, BeHurtAfter, Stack, Ready, Frame };

// The moment in which a skill or buff fails.
struct Broken {
  void Ask(Moment now) const {
    if (now == moment) throw std::runtime_error("broken");
  }
  Moment moment{};
};
class BrokenBuff : public BaseBuffObj, public Broken {
 public:
  void OnHitBefore(const Ref<DamageInfo>&) override { Ask(Moment::HitBefore); }
  void OnBeHurtBefore(const Ref<DamageInfo>&) override { Ask(Moment::BeHurtBefore); }
  void OnHitAfter(const Ref<DamageInfo>&, int&) override { Ask(Moment::HitAfter); }
  void OnBeHurtAfter(const Ref<DamageInfo>&, int&) override { Ask(Moment::BeHurtAfter); }
  void UpdateStack(int) override { Ask(Moment::Stack); }
  void DoUpdate() override { Ask(Moment::Frame); }
  BOOST_DESCRIBE_CLASS(BrokenBuff, (BaseBuffObj), (), (), ())
};
class BrokenSkill : public BaseSkillObj, public Broken {
 public:
  void OnHitBefore(const Ref<DamageInfo>&) override { Ask(Moment::HitBefore); }
  void OnBeHurtBefore(const Ref<DamageInfo>&) override { Ask(Moment::BeHurtBefore); }
  void DoUpdate(float) override { Ask(Moment::Frame); }
  bool MeetConditions() override {
    Ask(Moment::Ready);
    return false;
  }
  BOOST_DESCRIBE_CLASS(BrokenSkill, (BaseSkillObj), (), (), ())
};
// A skill that is over at once, and begins again.
class EndlessSkill : public BaseSkillObj {
 public:
  void DoUpdate(float) override { isFinish = true; }
  void DoDestroy() override {
    // The successor starts from within the end of this one, while the manager is still busy with
    // it. The stop at 1000 ends the chain if the manager plays them all in one frame, so the test
    // fails instead of hanging.
    if (++lives == 1000) return;
    auto next = New<EndlessSkill>();
    next->Init(caster, info);
    ShootSkillManager::Instance()->PlaySkill(next);
  }
  static inline int lives = 0;
  BOOST_DESCRIBE_CLASS(EndlessSkill, (BaseSkillObj), (), (), ())
};
// A buff that comes after the broken ones, and must hear all the same.
class Witness : public BaseBuffObj {
 public:
  void OnBeHurtAfter(const Ref<DamageInfo>&, int& amount) override { hurt += amount; }
  int hurt = 0;
  BOOST_DESCRIBE_CLASS(Witness, (BaseBuffObj), (hurt), (), ())
};

class BrokenSkillsTest : public LevelTest {
 protected:
  void SetUp() override {
    Begin();
    enemy = Enemy({0, 0, 9});
    frames(5);
  }
  Ref<BrokenBuff> GiveBroken(const Ref<ChaState>& bearer, Moment moment) {
    auto buff = Buff<BrokenBuff>(bearer, 200);
    // Room for more than one, as WhoGivesABuffAgainGoesOn gives the buff twice to reach
    // UpdateStack. The moment is set before AddBuff, since the bearer may call the buff from then
    // on.
    buff->buffInfo.maxStack = 3;
    buff->moment = moment;
    bearer->AddBuff(buff);
    return buff;
  }
  Ref<BrokenSkill> Learn(const Ref<ChaState>& one, ESkillType type, Moment moment) {
    auto skill = New<BrokenSkill>();
    skill->Init(one, New<SkillInfo>());
    skill->info->skillType = static_cast<int>(type);
    skill->moment = moment;
    // The slot is the number in the line "skill 5" that the tests expect.
    one->skills[5] = skill;
    return skill;
  }
  void Hit() {
    DamageManager::Instance()->DoDamage(Player(), PropertyInfo::Empty(), enemy, 10, 0,
                                        EDamageType::Attack, false);
    // The manager's update is called by hand, so the hit is settled without a whole frame, in
    // which other things would happen too.
    DamageManager::Instance()->DoUpdate();
  }
  Ref<ChaState> enemy;
};

TEST_F(BrokenSkillsTest, AHitCountsWhoeverFailsAtIt) {
  engine.expectError("buff 200");
  engine.expectError("skill 5");
  auto witness = Buff<Witness>(enemy, 300);
  int hits = 0;
  for (Moment moment :
       {Moment::HitBefore, Moment::BeHurtBefore, Moment::HitAfter, Moment::BeHurtAfter}) {
    // Whoever strikes hears OnHitBefore and OnHitAfter, whoever is struck the other two, so the
    // broken one goes to the side that is called.
    bool isAttackers = moment == Moment::HitBefore || moment == Moment::HitAfter;
    Ref<ChaState> bearer = isAttackers ? Player() : enemy;
    GiveBroken(bearer, moment);
    enemy->AddBuff(witness);
    Hit();
    // The full 10 have to arrive each time. The first two moments bring two hits, one for the buff
    // and one for the skill, the last two bring one each, so the witness ends at 60.
    EXPECT_EQ(witness->hurt, 10 * ++hits);
    EXPECT_FALSE(bearer->HasBuff(200));

    if (moment > Moment::BeHurtBefore) continue;
    Ref<BaseSkillObj> skill = Learn(bearer, ESkillType::Passive, moment);
    ShootSkillManager::Instance()->PlaySkill(skill);
    // The skill holds its bearer while it runs. When it fails, the hold has to go with it, or the
    // bearer could no longer move.
    skill->taken.Hold(bearer);
    Hit();
    EXPECT_EQ(witness->hurt, 10 * ++hits);
    EXPECT_FALSE(skill->isRunning);
    EXPECT_TRUE(bearer->controlState().canMove);
    EXPECT_TRUE(ShootSkillManager::Instance()->runningSkillList.empty());
  }
}

TEST_F(BrokenSkillsTest, WhatFailsInItsFrameEndsAlone) {
  engine.expectError("buff 200");
  engine.expectError("skill");
  enemy->AddBuff(Buff<Witness>(enemy, 300));
  GiveBroken(enemy, Moment::Frame)->buffInfo.firestTick = true;
  auto skills = ShootSkillManager::Instance();
  // The broken skill is started before the healthy one, whose turn mustn't be lost when the first
  // drops out of the list.
  skills->PlaySkill(Learn(enemy, ESkillType::Passive, Moment::Frame));
  skills->PlaySkill(Player(), 911001);
  Player()->IsSkilling(true);
  frames(2);
  EXPECT_FALSE(enemy->HasBuff(200));
  EXPECT_TRUE(enemy->HasBuff(300));
  ASSERT_EQ(skills->runningSkillList.size(), 1u);
  EXPECT_EQ(skills->runningSkillList[0]->info->id, 911001);
}

TEST_F(BrokenSkillsTest, ASkillThatBeginsAgainAndAgainLetsTheFrameEnd) {
  auto skill = New<EndlessSkill>();
  skill->Init(Player(), New<SkillInfo>());
  ShootSkillManager::Instance()->PlaySkill(skill);
  frame();
  EXPECT_LT(EndlessSkill::lives, 1000);
}

TEST_F(BrokenSkillsTest, WhoGivesABuffAgainGoesOn) {
  engine.expectError("buff 200");
  GiveBroken(enemy, Moment::Stack);
  frame();
  // The first call puts the buff on; the second finds it there and fails in UpdateStack. The
  // caller mustn't see the exception, and the buff goes.
  EXPECT_NO_THROW(GiveBroken(enemy, Moment::Stack));
  EXPECT_FALSE(enemy->HasBuff(200));
}

TEST_F(BrokenSkillsTest, AMonsterForgetsASkillThatCannotTellWhetherItIsReady) {
  engine.expectError("skill 5");
  Ref<ChaState> beetle = Enemy({0, 0, 9}, 3001);
  Learn(beetle, ESkillType::AIActive, Moment::Ready);
  // Two seconds give the beetle many chances to ask MeetConditions. The skill has to go after its
  // first failure, so the log holds its line once, and the beetle walks on from 9 to below 8.5.
  Play(2);
  EXPECT_TRUE(beetle->skills.empty());
  EXPECT_LT(beetle->transform->position().z, 8.5f) << "it hunts the scout all the same";
  EXPECT_EQ(std::ranges::count_if(
                engine.log(),
                [](const auto& line) { return line.text.find("skill 5") != std::string::npos; }),
            1);
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
