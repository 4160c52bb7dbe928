// Hits and healings from their request to what they change.
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// A hit has two steps: Hit puts a request to the DamageManager and gives back its DamageInfo,
// which a test may still change, for example with a weaponId, and Resolve works off what has
// gathered. The sums below start from 1000 life for the hero and 100 for a plain enemy.
class DamageTest : public LevelTest {
 protected:
  static Ref<DamageInfo> Hit(const Ref<ChaState>& attacker, const Ref<ChaState>& defender,
                             int amount, bool isHeal = false,
                             EDamageType type = EDamageType::Attack) {
    return DamageManager::Instance()->DoDamage(attacker, PropertyInfo::Empty(), defender, amount, 0,
                                               type, isHeal);
  }
  static void Resolve() { DamageManager::Instance()->DoUpdate(); }
  static void Sheet(const Ref<ChaState>& one, auto change) {
    change(*one->_baseProp);
    one->AttrRecheck();
  }
};

// A buff that heals its bearer by one whenever he is hurt, and tells what hurt him.
class Diary : public BaseBuffObj {
 public:
  void OnBeHurtBefore(const Ref<DamageInfo>& info) override {
    hits.push_back(info->fixedDamage);
    // A heal passes through here, too. Answered with another heal, it would go on without end.
    if (info->isHeal) return;
    DamageManager::Instance()->DoDamage(none, PropertyInfo::Empty(), caster, 1, 0,
                                        EDamageType::Skill, true);
  }
  std::vector<int> hits;
  BOOST_DESCRIBE_CLASS(Diary, (BaseBuffObj), (hits), (), ())
};

// The newest request is taken first, and one made meanwhile is newer still, so each heal comes
// before the next older hit. The life is 1000 - 60 + 3 = 943.
TEST_F(DamageTest, TheLatestHitCountsFirstAndWhatItCausesNext) {
  Begin();
  auto diary = Buff<Diary>(Player(), 100);
  Player()->AddBuff(diary);
  for (int amount : {10, 20, 30}) Hit(none, Player(), amount);
  Resolve();
  EXPECT_EQ(diary->hits, (std::vector<int>{30, 1, 20, 1, 10, 1}));
  EXPECT_EQ(Player()->resource->hp, 943);
}

// A buff whose bearer hurts himself with each hit that he takes.
class Fury : public BaseBuffObj {
 public:
  void OnBeHurtBefore(const Ref<DamageInfo>&) override {
    // The buff's own stop, so that endless hits fail the expectation below instead of hanging the
    // test.
    constexpr int endless = 20000;
    if (++hits == endless) return;
    DamageManager::Instance()->DoDamage(none, PropertyInfo::Empty(), caster, 0, 0,
                                        EDamageType::Skill, false);
  }
  int hits = 0;
  BOOST_DESCRIBE_CLASS(Fury, (BaseBuffObj), (hits), (), ())
};

TEST_F(DamageTest, HitsThatCauseEachOtherComeToAnEnd) {
  engine.expectError("Hits that cause each other without end");
  Begin();
  auto fury = Buff<Fury>(Player(), 100);
  Player()->AddBuff(fury);
  Hit(none, Player(), 10);
  Resolve();
  EXPECT_LT(fury->hits, 20000);
}

// Life has to be lowered before the news goes out, or the rule's heal would be overwritten: 1000 -
// 600 + 100 = 500. The handler removes itself first, since its heal is news as well.
TEST_F(DamageTest, RulesThatHealAtAHitHearTheLifeThatIsLeft) {
  Begin();
  Run(R"(OnNews = function(id, key)
    if key ~= Client.Vorn.ShootingGame.ShootingShowEventKey.ShootHPChange then return end
    OnNews = nil
    local game = Client.Vorn.ShootingGame
    game.ShootGameManager.Instance:GetPlayer():ModResource(game.ChaResource(100, 0, 0), false)
  end)");
  for (int i = 0; i < 2; ++i) Hit(none, Player(), 300);
  frame();
  EXPECT_EQ(Player()->resource->hp, 500);
  const std::string one = std::to_string(Player()->chaId) + " 1 ";
  EXPECT_TRUE(Shown(Show::ShootHPChange).back().starts_with(one + "500 "));
}

// Each answer is news again and asks for another hit of 1. Worked off within the same frame they
// would not end, so one comes per frame.
TEST_F(DamageTest, AHitWithWhichRulesAnswerComesInTheNextFrame) {
  Begin();
  Run(R"(OnNews = function(id, key)
    local game = Client.Vorn.ShootingGame
    if key ~= game.ShootingShowEventKey.ShootHPChange then return end
    local hero = game.ShootGameManager.Instance:GetPlayer()
    game.DamageManager.Instance:DoDamage(nil, nil, hero, 1, 0, game.EDamageType.Skill, false)
  end)");
  Hit(none, Player(), 100);
  for (int life : {900, 899, 898}) {
    frame();
    EXPECT_EQ(Player()->resource->hp, life);
  }
}

// The first hit worked off kills, as 500 is more than the enemy's 100 life. The other two find him
// dead and count neither as kills nor in the weapon's record. The partner, now of the hero's side,
// is no killed monster either.
TEST_F(DamageTest, ADeadEnemyIsKilledOnce) {
  Begin();
  Ref<ChaState> partner = Enemy({5, 0, 9});
  CharacterManager::Instance()->ChangeChaCamp(partner, ECamp::Our);
  Hit(none, partner, 500);
  Ref<ChaState> enemy = Enemy({0, 0, 9});
  for (int i = 0; i < 3; ++i) Hit(Player(), enemy, 500)->weaponId = 1001;
  Resolve();
  EXPECT_EQ(DamageManager::Instance()->KillMonsterCount(), 1);
  ASSERT_EQ(DamageManager::Instance()->GetLevelDamageInfo().size(), 1);
  EXPECT_EQ(DamageManager::Instance()->GetLevelDamageInfo()[0]->damageCount, 1);
}

TEST_F(DamageTest, TheFallenHaveNeitherLifeNorABar) {
  Begin();
  Ref<ChaState> enemy = Enemy({0, 0, 9});
  // This is half of the damage, so the shot of 100 would give its dead owner 50 life.
  Sheet(enemy, [](PropertyInfo& sheet) { sheet.leechPer = 5000; });
  enemy->Kill(true, false);
  Shown(Show::ShootHPChange);
  Hit(enemy, Player(), 100);  // the last shot of the fallen enemy arrives
  frames(3);
  EXPECT_EQ(Player()->resource->hp, 900);
  EXPECT_EQ(enemy->resource->hp, 0);
  EXPECT_TRUE(Shown(Show::ShootHPChange, enemy->chaId).empty());
}

// A value of 1e18 does not fit an int, nor would the sum of four hits cut to the greatest int. The
// total has to stop there rather than wrap into the negative.
TEST_F(DamageTest, TotalsOfAnyFormulaStayRight) {
  Begin();
  LuaManager::Instance()->LoadString("function DamageValue() return 1e18 end");
  Ref<ChaState> enemy = Enemy({0, 0, 9});
  for (int i = 0; i < 4; ++i) {
    // A dead enemy's hits do not count, so the total would not grow after the first one.
    enemy->IsDead = false;
    Hit(Player(), enemy, 1)->weaponId = 1001;
    Resolve();
  }
  EXPECT_EQ(DamageManager::Instance()->GetLevelDamageInfo()[0]->totalDamage,
            std::numeric_limits<int>::max());
}

// The formula gives 10 - 50 = -40, which plainly subtracted would raise life to 540. At 500 there
// is room for such a gain to show.
TEST_F(DamageTest, StrongArmourHealsNobody) {
  Begin();
  LuaManager::Instance()->LoadString("function DamageValue(info) return info.fixedDamage - 50 end");
  Player()->ForceChangeHP(500);
  Hit(none, Player(), 10);
  Resolve();
  EXPECT_EQ(Player()->resource->hp, 500);
}

TEST_F(DamageTest, AnImmuneHeroIsOnlyHealed) {
  Begin();
  Player()->ForceChangeHP(500);
  Player()->immuneTime(0.5f);
  Hit(none, Player(), 100);
  Hit(none, Player(), 30, true);
  Resolve();
  EXPECT_EQ(Player()->resource->hp, 530);
}

// Shares are parts of 10000, and a changed sheet stays for later hits. The attack adds 1% of 5000
// life: 40 + 50 = 90. The skill does its 40 alone. A quarter of 7 is 1.75, leeched as 1. The limit
// cuts 450 to a fifth of 1000, so 501 becomes 301.
TEST_F(DamageTest, SheetsChangeWhatAHitDoes) {
  Begin();
  Ref<ChaState> enemy = Enemy({0, 0, 9});
  Sheet(enemy, [](PropertyInfo& sheet) { sheet.hp = 5000; });
  enemy->InitResource();
  Player()->ForceChangeHP(500);
  Sheet(Player(), [](PropertyInfo& sheet) { sheet.normalAttackWithTargetHPPer = 100; });
  Hit(Player(), enemy, 40);
  Resolve();
  EXPECT_EQ(enemy->resource->hp, 4910);
  Hit(Player(), enemy, 40, false, EDamageType::Skill);
  Resolve();
  EXPECT_EQ(enemy->resource->hp, 4870);

  Sheet(Player(), [](PropertyInfo& sheet) { sheet.leechPer = 2500; });
  Hit(Player(), enemy, 7, false, EDamageType::Skill);
  Resolve();
  EXPECT_EQ(Player()->resource->hp, 501);
  Sheet(Player(), [](PropertyInfo& sheet) { sheet.injuredPerLimit = 2000; });
  Hit(enemy, Player(), 450);
  Resolve();
  EXPECT_EQ(Player()->resource->hp, 301);
}

TEST_F(DamageTest, ACriticalHitIsWorthHalfAsMuchAgain) {
  Begin();
  auto sheet = New<PropertyInfo>();
  // Twice the full 10000 leaves nothing to chance: 40 becomes 60, and 100 life becomes 40.
  sheet->critPer = 20000;
  Ref<ChaState> enemy = Enemy({0, 0, 9});
  DamageManager::Instance()->DoDamage(Player(), sheet, enemy, 40, 0, EDamageType::Attack, false);
  Resolve();
  EXPECT_EQ(enemy->resource->hp, 40);
}

TEST_F(DamageTest, OnlyAnEnemysHitDrawsAttention) {
  Begin();
  Player()->ForceChangeHP(500);
  Hit(Player(), Player(), 10, true);
  Resolve();
  EXPECT_FALSE(Player()->GetAttackTarget());
  Ref<ChaState> enemy = Enemy({0, 0, 30});
  Hit(enemy, Player(), 10);
  Resolve();
  EXPECT_EQ(Player()->GetAttackTarget(), enemy);
}

TEST_F(DamageTest, ARuleThatFailsCostsItsOwnHit) {
  Begin();
  // The former function still serves the other hits. The error comes up in Resolve and must not
  // stop the hits that wait behind it: 1000 - 10 - 20 = 970.
  Run("sample = DamageValue DamageValue = function(info, heal) "
      "if info.fixedDamage == 13 then error('no 13') end return sample(info, heal) end");
  for (int amount : {10, 13, 20}) Hit(none, Player(), amount);
  engine.expectError("no 13");
  Resolve();
  EXPECT_EQ(Player()->resource->hp, 970);
}

// The first amount has to set both ends: a least hit that began at 0 would stay 0.
TEST_F(DamageTest, AWeaponKnowsItsBestAndWorstHit) {
  DamageVerify record(1001, 2001);
  for (int amount : {5, 3, 9}) record.AddOneDamage(amount);
  EXPECT_EQ(record.totalDamage, 17);
  EXPECT_EQ(record.damageCount, 3);
  EXPECT_EQ(record.maxDamage, 9);
  EXPECT_EQ(record.minDamage, 3);
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
