// All kinds of attacks, from the press of the button to the damage.
#include "client/shooter/characters/unit_rotate.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

using testing::IsEmpty;

class BulletsTest : public LevelTest {
 protected:
  static Ref<BulletManager> Bullets() { return BulletManager::Instance(); }
  // A beetle that bears a lot.
  static Ref<ChaState> Target(Vec3 place) {
    Ref<ChaState> target = Enemy(place);
    // The order matters: AttrRecheck works the limits out from _baseProp, and InitResource then
    // fills the beetle up to them. HurtOf counts down from this same 100000, so it makes sense
    // just for beetles made here.
    target->_baseProp->hp = 100000;
    target->AttrRecheck();
    target->InitResource();
    return target;
  }
  static int HurtOf(const Ref<ChaState>& one) { return 100000 - one->resource->hp; }
  // The scout's only weapon from now on, with this attack. He fires straight ahead.
  static Ref<BulletInfo> Arm(int gunType, int bullet, int distance = 12) {
    Know("Weapon", 1100,
         "{ gunType = " + std::to_string(gunType) + ", ballistic = { " + std::to_string(bullet) +
             " }, attackDistance = " + std::to_string(distance) +
             ", damagePer = { 10000, 10000, 10000 } }");
    Player()->characterInfo.bulletDirToTarget = 0;
    Player()->_currWeaponObjList.clear();
    CharacterManager::Instance()->AddWeapon(Player(), 1100);
    Player()->SwitchWeapon(0, false);
    Player()->characterInfo.bulletDirToTarget = 0;  // the player shoots where he looks
    // This is the record kept under the bullet's id, not a copy for the test: what is changed in
    // it holds for the shots that follow.
    return Bullets()->GetBulletInfoById(bullet);
  }
  void Fire(float seconds) {
    InputManager::Instance()->OnActivateAttack(0);
    Play(seconds);
    InputManager::Instance()->OnCancelAttack(0);
  }
  void FireOnce() {
    // A short press starts one attack, which goes on to its end after the release; the three
    // seconds let its bullet end too.
    Fire(0.1f);
    Play(3);
  }
};

// Rules that replace the end of a bullet or effect may keep it, and the frame still ends.
TEST_F(BulletsTest, TheRulesMayKeepWhatHasEnded) {
  Begin();
  Run("local game = Client.Vorn.ShootingGame "
      "Client.Replace(game.BulletManager, 'RemoveBulletObj', function() end) "
      "Client.Replace(game.ChaState, 'RemoveBuff', function() end)");
  Target({0, 0, 4});
  Arm(static_cast<int>(EGunType::Pistol), 1);
  FireOnce();
  EXPECT_THAT(*Bullets()->GetAllBulletObj(), testing::Not(IsEmpty()));
  Run("Client.Replace(Client.Vorn.ShootingGame.ShootEffectManager, '_CreateEffect', function() "
      "end)");
  FireOnce();
  EXPECT_TRUE(Player()->AddBuff(Buff(Player(), 7001)));
  Play(0.1f);
  // 7002 wants the place of 7001, which takes a RemoveBuff, and that does nothing now. AddBuff has
  // to give up and say false rather than try for ever.
  EXPECT_FALSE(Player()->AddBuff(Buff(Player(), 7002))) << "the weaker one stays";
  EXPECT_TRUE(Player()->HasBuff(7001));
}

// The pause between two hits counts from its own moment if the next hit comes at once, and else
// from that hit.
TEST_F(BulletsTest, ABulletSparesWhomItHitsForOnePause) {
  // The pause is 0.5 s and a frame 0.2 s. After 3 frames the pause is 0.1 s overdue, less than a
  // frame, so the next one is shortened to 0.4 s and the rhythm keeps. After 4 it is 0.3 s
  // overdue, more than a frame, so the next pause has its full 0.5 s, as after 9.
  for (auto [frames, left] : {std::pair{3, 0.4f}, {4, 0.5f}, {9, 0.5f}}) {
    SCOPED_TRACE(frames);
    auto bullet = New<BulletObj>();
    bullet->AddDamageCD(7, 0.5f);
    for (int frame = 0; frame < frames; ++frame) bullet->UpdateDamageCD(0.2f);
    EXPECT_FALSE(bullet->InDamageCD(7));
    bullet->AddDamageCD(7, 0.5f);
    EXPECT_NEAR(bullet->hitRecordsCD.at(0), left, 0.001f);
  }
}

TEST_F(BulletsTest, EachKindOfAttackHitsWhatItReachesAndEnds) {
  struct Case {
    const char* name;
    int bullet;
    EGunType gun;
    float near, far;  // distances of two beetles in a row
    bool hitsFar;
  };
  const Case cases[] = {{"ray", 1, EGunType::Pistol, 4, 6, false},
                        {"trailing", 2, EGunType::Rifles, 4, 6, false},
                        {"penetrating ray", 3, EGunType::Sniper, 4, 9, true},
                        {"lock", 4, EGunType::MeleeWeapons, 4, 6, false},
                        {"tracking", 5, EGunType::Howitzer, 4, 9, false},
                        {"front range", 6, EGunType::Flamethrower, 2, 3, true},
                        {"parabola", 7, EGunType::Howitzer, 5, 6, true},
                        {"charged", 9, EGunType::LaserGun, 1, 9, true}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    Begin();
    Arm(static_cast<int>(c.gun), c.bullet);
    // Both beetles in the row stand within the weapon's 12 units, so its distance isn't why the
    // far one is spared; the one behind shows that the attack has a direction.
    Ref<ChaState> near = Target({0, 0, c.near}), far = Target({0, 0, c.far}),
                  behind = Target({0, 0, -5});
    frames(30);
    Fire(2.5f);
    Play(3);
    EXPECT_GT(HurtOf(near), 0);
    EXPECT_EQ(HurtOf(far) > 0, c.hitsFar);
    EXPECT_EQ(HurtOf(behind), 0);
    EXPECT_TRUE(Bullets()->GetAllBulletObj()->empty());
    EXPECT_THAT(Bullets()->bulletLaunchers, IsEmpty());
    Level()->EndLevel();
    frame();
  }
}

TEST_F(BulletsTest, FlamesReachAsFarAtAnyFrameRate) {
  for (float rate : {10, 20, 60}) {
    SCOPED_TRACE(rate);
    Begin();
    Ref<BulletInfo> flames = Arm(static_cast<int>(EGunType::Flamethrower), 6);
    flames->virtualMoveSpeed = 20;
    flames->virtualLifeDistance = 3;
    Ref<ChaState> near = Target({0, 0, 2.5f}), far = Target({0, 0, 3.8f});
    frames(5);
    InputManager::Instance()->OnActivateAttack(0);
    // One second, whatever the rate. At 10 frames a second the flames move 20 * 0.1 = 2 units a
    // frame, so two frames make 4. Unless they are cut off at their 3 units, they burn the beetle
    // at 3.8, which is out of reach at finer steps.
    for (float i = 0; i < rate; ++i) frame(1 / rate);
    EXPECT_GT(HurtOf(near), 0);
    EXPECT_EQ(HurtOf(far), 0);
    Level()->EndLevel();
    frame();
  }
}

// Each kind of bullet is tried, with changes that the rules may make for a level.
TEST_F(BulletsTest, AnyAttackMayPushLackALookOrLastUntilItsEnd) {
  for (int bullet : {1, 2, 3, 4, 5, 6, 7, 9}) {
    SCOPED_TRACE(bullet);
    Begin();
    Ref<BulletInfo> info = Arm(0, bullet);
    // Equal bounds leave nothing to chance: a push is 0.3 units, from 2 to about 2.3, and the
    // check below asks for more than 2.2.
    info->repelInfo->repelMinDistance = info->repelInfo->repelMaxDistance = 0.3f;
    info->repelInfo->repelDuration = 0.1f;
    info->repelInfo->repelProbability = 100;
    info->effectSmokeInfo->prefabPath = "models/effects/tracer";
    // -1 makes both looks endless, so they have to go with their bullet; that is why the effects
    // are counted at the end.
    info->effectSmokeInfo->lifeTime = info->effectBulletInfo->lifeTime = -1;
    Know("RoleBaseEnemy", 3060,
         "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 300, "
         "bodyRadius = 0.5, canattackRepel = true }");
    for (const char* look : {"models/effects/beam", ""}) {
      info->effectBulletInfo->prefabPath = look;
      Ref<ChaState> target = Enemy({0, 0, 2}, 3060);
      frames(5);
      FireOnce();
      EXPECT_LT(target->resource->hp, target->property()->HPLimit()) << look;
      EXPECT_GT(target->transform->position().z, 2.2f) << look;
      EXPECT_THAT(*Bullets()->GetAllBulletObj(), IsEmpty()) << look;
      EXPECT_EQ(ShootEffectManager::Instance()->effects.size(), 0) << look;
      CharacterManager::Instance()->PoolClose(target);
      frame();
    }
    Level()->EndLevel();
    frame();
  }
}

TEST_F(BulletsTest, WhateverFliesHitsWhereItIs) {
  struct Case {
    const char* name;
    int bullet;
    Shape shape;
    const char* look;
  };
  const Case cases[] = {{"arc", 7, Shape(1), ""},
                        {"straight", 2, Shape(1, 90), "models/effects/tracer"},
                        {"charged", 9, Shape(8, 60), ""}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    Begin();
    Ref<BulletInfo> info = Arm(6, c.bullet);
    info->shape = c.shape;
    info->effectBulletInfo->prefabPath = c.look;
    info->powerStorageMaxDamage = 0;  // a charge adds no damage
    Ref<ChaState> target = Target({0, 0, 6});
    frames(5);
    Fire(c.bullet == 9 ? 1.1f : 0.1f);
    Play(3);
    EXPECT_GT(HurtOf(target), 0);
    Level()->EndLevel();
    frame();
  }
}

TEST_F(BulletsTest, WhoeverTouchesTheMuzzleIsHitInTheFrameOfTheShot) {
  Begin();
  Arm(static_cast<int>(EGunType::Rifles), 2);
  Ref<ChaState> target = Target({0, 0, 1});
  frames(5);
  InputManager::Instance()->OnActivateAttack(0);
  // Stops in the frame in which the bullet appears, without playing on, so the hurt has to be
  // there already. If the bullet is gone again by then, the loop runs its 20 frames out.
  for (int i = 0; i < 20 && Bullets()->GetAllBulletObj()->empty(); ++i) frame();
  EXPECT_GT(HurtOf(target), 0);
}

TEST_F(BulletsTest, ALongBarrelHitsWhoStandsBesideIt) {
  for (int bullet : {2, 3, 9}) {
    Begin();
    Arm(6, bullet);
    frames(3);
    // The muzzle is now 2.5 ahead of the shooter and the beetle 1, so a bullet that counts from
    // the muzzle on would begin behind the beetle's back. The way from the shooter to the muzzle
    // has to count too.
    Player()->GetBindPointTRS("Muzzle")->setLocalPosition({0, 1, 2.5f});
    Ref<ChaState> target = Target({0, 0, 1});
    frames(3);
    FireOnce();
    EXPECT_GT(HurtOf(target), 0) << bullet;
    Level()->EndLevel();
    frame();
  }
}

// The ray ends at a hidden target, though its shooter still turns to it.
TEST_F(BulletsTest, ARayPointsAtItsTargetAsLongAsItIsSeen) {
  Begin();
  Arm(6, 3);
  Player()->characterInfo.bulletDirToTarget = 0.5f;
  Ref<ChaState> target = Target({3, 0, -5});
  frames(5);
  InputManager::Instance()->OnActivateAttack(0);
  int seen = 0;
  for (int i = 0; i < 10; ++i) {
    frame();
    for (const auto& [key, looks] : ShootEffectManager::Instance()->effects) {
      for (const auto& look : looks) {
        if (look->Path() != "models/effects/ray" || !look->effectTRS) continue;
        // Counted so that the loops can't pass by finding no ray at all.
        ++seen;
        Vec3 way = target->transform->position() - look->effectTRS->position();
        way.y = 0;
        EXPECT_LT(angle(look->effectTRS->forward(), way), 5) << i;
      }
    }
  }
  EXPECT_GT(seen, 3);
}

TEST_F(BulletsTest, WhateverFliesCanBeSeenUntilItEnds) {
  for (float reach : {15.0f, 0.0f}) {  // a bullet without a reach goes when its look ends
    SCOPED_TRACE(reach);
    Begin();
    Ref<BulletInfo> info = Arm(0, 2);
    // At 4 units a second the bullet covers about 8 units in two seconds, less than its reach of
    // 15, while its look is meant for 1 s. So the bullet has to keep its look alive. With a reach
    // of 0 it is the other way round: the look ends after 1 s and takes the bullet along.
    info->bulletSpeed = 4;
    info->bulletLifeDistance = reach;
    info->effectBulletInfo->lifeTime = 1;
    frames(5);
    Fire(0.1f);
    Play(2);
    const auto& flying = *Bullets()->GetAllBulletObj();
    EXPECT_EQ(flying.size() > 0, reach > 0);
    for (const auto& one : flying) EXPECT_TRUE(one->effectBullet->effectTRS);
    Level()->EndLevel();
    frame();
  }
}

TEST_F(BulletsTest, ATrailFollowsWhateverFlies) {
  for (int bullet : {2, 5, 7}) {  // bullets that fly straight on, after their target, and in an arc
    SCOPED_TRACE(bullet);
    Begin();
    Ref<BulletInfo> info = Arm(0, bullet);
    info->effectSmokeInfo->prefabPath = "models/effects/exhaust";
    // Short, so that the trail would go out during a longer flight if the bullet didn't keep it.
    info->effectSmokeInfo->lifeTime = 0.3f;
    Target({0, 0, 10});
    frames(5);
    Fire(0.1f);
    int flying = 0;
    for (int i = 0; i < 30; ++i) {
      frame();
      for (const auto& one : *Bullets()->GetAllBulletObj()) {
        if (one->isDestroy) continue;
        ++flying;
        EXPECT_FALSE(one->effectSmoke->unUse);
        EXPECT_LT(distance(one->effectSmoke->effectLogicTRS->position(),
                           one->effectBullet->effectLogicTRS->position()),
                  1);
      }
    }
    EXPECT_GT(flying, 0);
    Level()->EndLevel();
    frame();
  }
}

TEST_F(BulletsTest, AnEndlessLookOfEachCycleEndsWithIt) {
  Begin();
  Ref<BulletInfo> info = Arm(0, 2);
  for (const auto& look : {info->effectOnAnimStart, info->effectOnFireInfo}) {
    look->prefabPath = "models/effects/beam";
    look->lifeTime = -1;
  }
  // With two looks in each cycle, ten endless ones would pile up if a cycle didn't end its own.
  Fire(1);  // five cycles of the attack
  Play(3);
  EXPECT_EQ(ShootEffectManager::Instance()->effects.size(), 0);
}

TEST_F(BulletsTest, FlamesThatSpreadWithASpeedBelowZeroBurnOut) {
  Begin();
  Arm(static_cast<int>(EGunType::Flamethrower), 6)->virtualMoveSpeed = -1;
  Fire(1);
  Play(3);
  EXPECT_THAT(*Bullets()->GetAllBulletObj(), IsEmpty());
}

TEST_F(BulletsTest, ABulletPassesThroughAsManyAsItMayAndMeetsTheNearestFirst) {
  Begin();
  // At 400 a frame of 1/60 s takes the bullet 6.7 units on, further than from the first beetle to
  // the last, so it can meet several in one step and has to take them by distance. They are born
  // farthest first, so the order of birth would give the wrong answer.
  for (auto [speed, times] : {std::pair{25, 1}, {25, 3}, {400, 1}, {400, 3}}) {
    SCOPED_TRACE(testing::Message() << speed << " " << times);
    Ref<BulletInfo> info = Arm(2, 2);
    info->penetrationTimes = info->life = times;
    info->totalTime = 3;
    info->bulletSpeed = static_cast<float>(speed);
    std::vector<Ref<ChaState>> row;
    for (float z : {7, 6, 5, 4})
      row.insert(row.begin(), Target({0, 0, z}));  // the nearest is the last one born
    frames(3);
    FireOnce();
    for (int i = 0; i < 4; ++i) {
      EXPECT_EQ(HurtOf(row[i]) > 0, i < times) << i;
      row[i]->Kill(false, false);
    }
    frames(3);
  }
}

TEST_F(BulletsTest, ABulletMeetsOnlyWhomItsShooterFights) {
  Begin();
  Arm(3, 3);  // this bullet passes through everybody
  std::map<ECamp, Ref<ChaState>> row;
  for (ECamp side : {ECamp::Our, ECamp::Neutral, ECamp::Enemy}) {
    // Since C++17 the right side is evaluated before row[side] makes its entry, so the size is
    // still 0 at first and they stand at 4, 5 and 6, with the enemy last. The bullet has to pass
    // two whom it mustn't hurt to reach him.
    row[side] = Target({0, 0, 4.0f + row.size()});
    CharacterManager::Instance()->ChangeChaCamp(row[side], side);
  }
  frames(3);
  FireOnce();
  for (const auto& [side, one] : row) EXPECT_EQ(HurtOf(one) > 0, side == ECamp::Enemy);
}

TEST_F(BulletsTest, ASplashHurtsNeighboursWhileTheBulletHasLife) {
  Begin();
  for (int life : {1, 9}) {
    Ref<BulletInfo> info = Arm(2, 2);
    info->life = life;
    info->rangDamageRadius = 3;
    info->totalTime = 3;
    // The neighbour is about 2.06 from the beetle that is hit, within the radius of 3, and the
    // third is 9 away. With life 1 the hit itself uses the bullet up and leaves nothing for the
    // splash; with 9 there is enough.
    Ref<ChaState> hit = Target({0, 0, 6}), beside = Target({2, 0, 6.5f}), away = Target({9, 0, 6});
    frames(3);
    FireOnce();
    EXPECT_GT(HurtOf(hit), 0);
    EXPECT_EQ(HurtOf(beside) > 0, life > 1);
    EXPECT_EQ(HurtOf(away), 0);
    for (const auto& one : {hit, beside, away}) one->Kill(false, false);
    frames(3);
  }
}

TEST_F(BulletsTest, ABulletHitsAsTheWeaponThatHasFiredIt) {
  Know(
      "Weapon", 1101,
      "{ gunType = 8, ballistic = { 7 }, attackDistance = 12, damagePer = { 10000 }, fixedDamage = "
      "500 }");
  Begin("", "", "useWeaponsIdList = { 1101, 1001 }");
  Ref<ChaState> target = Target({0, 0, 9});
  frames(30);
  Fire(0.3f);
  // The switch has to come while the shot is in the air, so one bullet must be flying here. The
  // fixed damage of 500 and the id in the damage record both have to be those of weapon 1101.
  ASSERT_EQ(Bullets()->GetAllBulletObj()->size(), 1);
  Player()->SwitchWeapon();
  Play(3);
  EXPECT_GE(HurtOf(target), 500);
  auto verified = DamageManager::Instance()->GetLevelDamageInfo();
  ASSERT_EQ(verified.size(), 1);
  EXPECT_EQ(verified[0]->weaponid, 1101);
}

TEST_F(BulletsTest, AFullChargeHitsHarder) {
  Begin();
  Arm(6, 9);
  Ref<ChaState> target = Target({0, 0, 1});
  frames(3);
  FireOnce();
  int weak = HurtOf(target);
  Fire(1.1f);
  Play(3);
  EXPECT_GT(weak, 0);
  // This is the second hit alone: with weak = 100 it should be 300, give or take 50. weak has to
  // be above 0, or 0 against 0 would pass.
  EXPECT_NEAR(HurtOf(target) - weak, 3 * weak, weak / 2);
  EXPECT_FALSE(Shown(Show::powerStorageProcess).empty());
  EXPECT_FALSE(Shown(Show::closePowerStorage).empty());
}

TEST_F(BulletsTest, AShotgunGivesTheBuffThatItsBearerBrings) {
  Begin();
  Know("Buff", 601, "{ buffType = 1, duration = 5, args = { 6, -3000 } }");
  Player()->_baseProp->shotgunDamageAddBuffId = 601;
  Arm(static_cast<int>(EGunType::Shotgun), 2);
  Ref<ChaState> target = Target({0, 0, 1});
  frames(3);
  FireOnce();
  // The buff lasts 5 s and FireOnce plays about 3.1 s, so it is still on.
  EXPECT_TRUE(target->HasBuff(601));
}

TEST_F(BulletsTest, AHomingBulletWithoutATargetFliesOnUntilItMeetsSomebody) {
  for (bool isMet : {true, false}) {
    SCOPED_TRACE(isMet);
    Begin();
    Arm(8, 5);
    Ref<ChaState> target = Target({0, 0, 9});
    frames(3);
    Fire(0.3f);
    CharacterManager::Instance()->PoolClose(target);
    Ref<ChaState> stranger = Target({isMet ? 0.0f : 5.0f, 0, 9});
    // The pool hands out the same object again, so the bullet's old target seems to live on at a
    // new place. The bullet has to see that this is somebody else and fly straight on, which hits
    // the stranger in its way at x = 0 and misses the one at x = 5.
    ASSERT_EQ(stranger, target);
    Play(0.3f);
    EXPECT_FALSE(Bullets()->GetAllBulletObj()->empty());
    Play(4);
    EXPECT_TRUE(Bullets()->GetAllBulletObj()->empty());
    EXPECT_EQ(HurtOf(stranger) > 0, isMet);
    Level()->EndLevel();
    frame();
  }
}

TEST_F(BulletsTest, AFastHomingBulletDoesNotFlyPastItsTarget) {
  Begin();
  // 200 units a second is 3.3 in a frame of 1/60 s, so testing just the ends of each step could
  // miss a beetle between them.
  Arm(8, 5)->bulletSpeed = 200;
  Ref<ChaState> target = Target({0, 0, 9});
  frames(3);
  FireOnce();
  EXPECT_GT(HurtOf(target), 0);
  EXPECT_TRUE(Bullets()->GetAllBulletObj()->empty());
}

TEST_F(BulletsTest, WallsStopBulletsOrThrowThemBack) {
  for (auto [speed, bounces] : {std::pair{20, false}, {400, false}, {20, true}}) {
    SCOPED_TRACE(speed);
    // The yard has a wall, 6 wide, at z = 6.
    Begin("", "", "boxcolliderPath = 'models/prefabs/shoot_yard_walls'");
    Ref<BulletInfo> info = Arm(2, 2);
    info->totalTime = 3;
    info->bulletLifeDistance = 40;
    info->bulletSpeed = static_cast<float>(speed);
    // The wall at 6 stands before the one at 9. With a body radius of 5 the one at -7 begins at
    // -2, so a bullet thrown back gets there after about 6 + 2 = 8 units more than reach the
    // wall's near side alone would need, well within its 40.
    Ref<ChaState> hidden = Target({0, 0, 9}), behind = Target({0, 0, -7});
    hidden->characterInfo.bodyRadius = 2;  // so large that no shot misses them
    behind->characterInfo.bodyRadius = 5;
    frames(3);
    Player()->SetAttackTarget(none);
    Player()->_unitRotate->DisableRotate();  // the player shoots straight ahead
    Player()->_baseProp->trailingEjectionWall = bounces;
    Player()->AttrRecheck();
    FireOnce();
    EXPECT_EQ(HurtOf(hidden), 0);
    EXPECT_EQ(HurtOf(behind) > 0, bounces);
    Level()->EndLevel();
    frame();
  }
}

TEST_F(BulletsTest, WhoeverLeansAgainstAWallIsHitFromNearby) {
  Begin("", "", "boxcolliderPath = 'models/prefabs/shoot_yard_walls'");
  Arm(2, 2);
  // Shooter and beetle are 0.91 apart, and the wall is about half a unit behind the beetle, so the
  // wall mustn't swallow the bullet before the beetle counts.
  Ref<ChaState> target = Target({0, 0, 5.51f});
  Player()->transform->setPosition({0, 0, 4.6f});
  frames(3);
  FireOnce();
  EXPECT_GT(HurtOf(target), 0);
}

TEST_F(BulletsTest, TheBladeGoesOnToItsNextStageWhileItsButtonIsHeld) {
  Begin();
  Ref<ChaState> target = Target({0, 0, 1.5f}), other = Enemy({9, 0, 9});
  CharacterManager::Instance()->AddWeapon(other, 1008);
  frames(3);
  auto input = [] { return InputManager::Instance(); };
  input()->OnActivateLightSaberAttack(0);
  std::set<int> stages;
  for (int i = 0; i < 40; ++i) {
    // The other one is told to attack in each frame but holds no button, so his attack has to stay
    // at stage 0 while the player's goes through 0, 1 and 2.
    other->StartAttack();
    frame();
    ASSERT_TRUE(other->IsMultistageAttacking());
    EXPECT_EQ(other->_bulletLauncherList[0]->CurrMultistageIndex(), 0) << "it isn't his button";
    ASSERT_TRUE(Player()->IsMultistageAttacking());
    stages.insert(Player()->_bulletLauncherList[0]->CurrMultistageIndex());
  }
  EXPECT_EQ(stages, (std::set{0, 1, 2}));
  int hurt = HurtOf(target);
  EXPECT_GT(hurt, 0);
  input()->OnCancelLightSaberAttack(0);
  Play(2);
  EXPECT_FALSE(Player()->IsAttacking());
  Player()->OrderMoveBy({1, 0, 0});  // a step puts the weapon away
  frame();
  // The level and the player each tell the current weapon, and both have to be back at 1001.
  EXPECT_EQ(Level()->GetWeaponidByIsCur(true), 1001);
  EXPECT_EQ(Player()->GetCurrWeaponObj(false)->WeaponInfo()->id, 1001);
}

TEST_F(BulletsTest, ABuffMayTakeTheBladeItsNextStroke) {
  Begin();
  frames(3);
  auto input = [] { return InputManager::Instance(); };
  input()->OnActivateLightSaberAttack(0);
  frames(3);
  ASSERT_TRUE(Player()->IsMultistageAttacking());
  Ref<BulletLauncher> stroke = Player()->_bulletLauncherList[0];
  while (stroke->timeElapsed < stroke->bulletInfo()->nextStageStartTime) frame();
  frame();  // the next one is to follow
  // The next stroke is already settled when the stages vanish from the launcher's record, so the
  // launcher has to look again before it goes on, or it would reach into an empty list.
  stroke->_bulletInfo->multistageInfos.clear();
  Play(1);
  input()->OnCancelLightSaberAttack(0);
  Play(2);
  EXPECT_FALSE(Player()->IsAttacking());
}

TEST_F(BulletsTest, AnAttackThatFiresNothingEndsWithItsCycle) {
  Begin();
  // 0.9 comes after the end of the attack.
  for (std::vector<float> times : {std::vector<float>{}, {0.9f}}) {
    // With no moment that comes in time there is no shot to wait for, so the end of the cycle has
    // to end the attack.
    Arm(2, 2)->fireTimeList = times;
    Fire(0.3f);
    Play(0.5f);
    EXPECT_FALSE(Player()->IsAttacking());
  }
}

TEST_F(BulletsTest, WhatAWeaponFiresTogetherEndsTogether) {
  Begin();
  for (int magazine : {1, 2, 3}) {
    SCOPED_TRACE(magazine);
    Know("Weapon", 1110 + magazine,
         "{ gunType = 1, ballistic = { 2, 2 }, damagePer = { 10000 }, attackDistance = 12, "
         "ammunitionTime = 0.5, ammunitionNumber = " +
             std::to_string(magazine) + " }");
    Player()->_currWeaponObjList.clear();
    CharacterManager::Instance()->AddWeapon(Player(), 1110 + magazine);
    Player()->SwitchWeapon(0, false);
    frames(5);
    FireOnce();
    Level()->FinishFillingBullets();
    Play(2);
    Ref<WeaponObj> weapon = Player()->GetCurrWeaponObj(false);
    // An attack fires two bullets. A magazine of 1 pays for one of them, 2 and 3 pay for both, so
    // the counts are 1, 2 and 2. The bullet that got no shot has to end like the other, or the
    // scout would attack for ever.
    EXPECT_EQ(weapon->launchCount, std::min(magazine, 2));
    EXPECT_FALSE(Player()->IsAttacking());
  }
}

TEST_F(BulletsTest, ABurstHasAllItsShotsOnASlowPhone) {
  Begin();
  // The moments are 0.02 s apart, so a frame of 1/30 s can take in two of them and one of 0.1 s
  // all four. Whatever has come due in a frame has to be fired in it, not one shot a frame.
  Arm(1, 2)->fireTimeList = {0.01f, 0.03f, 0.05f, 0.07f};
  FireOnce();
  EXPECT_EQ(Player()->GetCurrWeaponObj(false)->launchCount, 4);
}

TEST_F(BulletsTest, AShotWhoseMomentIsBelowZeroComesOnceInEachCycle) {
  Begin();
  Ref<BulletInfo> rifle = Arm(2, 2);
  for (float moment : {0.0f, -1.0f}) {
    rifle->fireTimeList = {moment};
    int before = Player()->GetCurrWeaponObj(false)->launchCount;
    Fire(1);
    Play(1);
    // One second holds five cycles, so five shots. A moment of 0 or -1 has passed in whatever
    // frame one looks, so it has to be ticked off once a cycle instead of being fired again and
    // again.
    EXPECT_EQ(Player()->GetCurrWeaponObj(false)->launchCount, before + 5) << moment;
  }
}

TEST_F(BulletsTest, AnAttackerLungesAsSoonAsHeShould) {
  for (float moment : {0.0f, 0.1f}) {
    Begin();
    Ref<BulletInfo> info = Arm(7, 4);
    info->moveDistance = 1.5f;
    info->moveStartTime = moment;
    // The lunge that starts at 0.1 s ends at 0.3 s, after the button is let go, so the release
    // mustn't cut it short of its 1.5 units.
    info->moveTimeDuration = 0.2f;
    float before = Player()->transform->position().z;
    FireOnce();
    EXPECT_NEAR(Player()->transform->position().z, before + 1.5f, 0.1f) << moment;
    Level()->EndLevel();
    frame();
  }
}

TEST_F(BulletsTest, AVolleySpreadsAndSpendsOneShot) {
  Begin();
  Player()->_baseProp->rifleScattering = true;
  Player()->AttrRecheck();
  int before = Level()->GetBulletNumByIsCur(true);
  // A single look for all bullets makes no difference.
  Bullets()->GetBulletInfoById(2)->effectBulletInfo->isSingle = true;
  Fire(0.2f);
  std::vector<int> directions;
  for (const auto& bullet : *Bullets()->GetAllBulletObj()) {
    // The angle from straight ahead, rounded, as a computed direction may lie a little beside the
    // whole degree.
    directions.push_back(static_cast<int>(std::lround(
        std::atan2(bullet->direction.x, bullet->direction.z) * engine::radiansToDegrees)));
  }
  EXPECT_EQ(directions, (std::vector<int>{0, -30, 30}));
  const auto& bullets = *Bullets()->GetAllBulletObj();
  ASSERT_EQ(bullets.size(), 3);
  EXPECT_NE(bullets[0]->effectBullet, bullets[1]->effectBullet);
  EXPECT_EQ(Level()->GetBulletNumByIsCur(true), before - 1);
}

TEST_F(BulletsTest, AttacksThatCannotBeCostALineAtTheBeginning) {
  engine.expectError("gunList[0]: it has no stages");
  engine.expectError("gunList[1]: it has no stages, or one that takes no time");
  // Written before Begin, as the lines come when the level begins. 21 names no stages and 22 gives
  // no time, while 23 has both a duration and a moment to fire. The number in gunList[] is the
  // place in this list, not the id.
  Write("level0/resources/asset/shoot_bullet_config.asset",
        R"({ "class": "BulletInfoScriptObj", "gunList": [
    { "id": 21, "virtualGunType": "MeleeMultistageAttack", "totalTime": 1 },
    { "id": 22, "virtualGunType": "Trailing" }, { "id": 23, "totalTime": 1, "fireTimeList": [0.1] }] })");
  Begin();
  for (int id : {21, 22}) {
    Know("Weapon", 1100 + id,
         "{ gunType = 1, ballistic = { " + std::to_string(id) + " }, attackDistance = 9 }");
    CharacterManager::Instance()->CollectWeapon(Player(), 1100 + id);
    Fire(0.5f);
    EXPECT_FALSE(Player()->IsAttacking());
  }
  // A weapon that has no damage for its stage deals the fixed one.
  engine.expectError("weapon 1123 has no damagePer for stage 0");
  Know("Weapon", 1123, "{ gunType = 1, ballistic = { 23 }, attackDistance = 9, fixedDamage = 7 }");
  CharacterManager::Instance()->CollectWeapon(Player(), 1123);
  Ref<ChaState> target = Target({0, 0, 5});
  frames(3);
  Fire(0.3f);
  Play(1);
  // A press of 0.3 s within a cycle of 1 s, with its one moment at 0.1 s, makes one shot, so 7 is
  // the fixed damage dealt once.
  EXPECT_EQ(HurtOf(target), 7);
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
