/*
 * Checks bullets from the shot to their return: how a flight ends in a hit, how many may be out at
 * once, and who may use a bullet that has come back. BulletsTest registers the bullet manager as a
 * module, so frames() moves it on. There fire() writes a rule into the shared skill config and
 * starts the attack, and hits go through AddEndEffect, which noteHits() swaps for a recorder
 * before any frame runs. The last tests put projectiles on scene objects, step the engine directly
 * and count arrivals through a delegate.
 */
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/bullets/arc.h"
#include "client/battle/soldiers/bullets/role_anim_effect_manager.h"
#include "client/battle/soldiers/bullets/role_effect_show_item.h"
#include "client/battle/soldiers/bullets/track_missile.h"
#include "client/battle/soldiers/bullets/trajectory.h"
#include "engine/scene/pace.h"
#include "tests/presentation/effect_test.h"

namespace client {
namespace {

using engine::Vec3;
using testing::IsEmpty;

TEST(Arc, LeadsFromWhereverItBeginsToItsEnd) {
  Arc arc({10, 1, 20}, {13, 3, 24}, 2);  // the arc's top is 5 above the ground
  // The ends lie 3 and 4 apart along the ground, so the way is 5 long and 2.5 is halfway: x is 10
  // + 1.5, z is 20 + 2. The straight line is 2 high there, and the arc adds 2 to make 4.
  arc.step(2.5f);
  EXPECT_EQ(arc.place, Vec3(11.5f, 4, 22));
  EXPECT_FALSE(arc.isOver());
  // Together 11.5 on a way of 5: the surplus is dropped, so the arc stops on its end and not
  // beyond it.
  arc.step(9);  // a single long frame
  EXPECT_EQ(arc.place, Vec3(13, 3, 24));
  EXPECT_TRUE(arc.isOver());
}

// Role 7 stands at 0, 1, 0; the enemy at 0, 1, 10 has a radius of 0.5.
class BulletsTest : public EffectTest {
 protected:
  BulletsTest() {
    Game::Instance()->RegisterModuleAndRun(bullets);
    shooter->InitTrans(soldier, 1);
    shooter->InitRoleId(7);
    shooter->SetEnmyPos({0, 1, 10}, 0, 0.5f);
    auto hit = New<AttachObj>();
    hit->targetType = "0";
    hit->attachEffect = "fx/bare";
    // Key 3 matches the attachId that fire() gives its bullets; that is how a bullet finds its hit
    // effect.
    SkillConfigManager::Instance()->_roleEffectAttachConfigDic = {{3, hit}};
  }

  // Fires such a bullet in each cycle of 4 seconds.
  Ref<BulletItem> fire(BulletType type, float maxTime = 10) {
    auto item = New<BulletItem>();
    item->bulletType = type;
    item->objPath = "fx/fire";
    item->speed = 10;
    item->maxTime = maxTime;
    item->attachId = "3";
    // The missile turns ever faster.
    if (type == BulletType::missileBullet) item->otherParm.otherParm3 = 5;
    auto action = New<RoleAction>();
    action->bulletItem = {none, item};  // the rules may leave an effect out
    SkillConfigManager::Instance()->_roleEffectConfigDic = {{7, {{AnimType::Attack, action}}}};
    shooter->ChangeAnim(AnimType::Attack, 4, 0, 1, 1);
    // The rule holds this same item, so a test can still change its speed or path before the first
    // frame.
    return item;
  }
  void noteHits() {
    // The replacement returns nothing, so no hit effect appears while hits are being noted.
    LuaManager::Instance()->LoadString(R"(hits = {}
      Client.Replace(Client.RoleAnimEffect, "AddEndEffect", function(self, path, place)
        hits[#hits + 1] = place
      end))");
  }
  static std::vector<Vec3> hits() { return Global<std::vector<Vec3>>("hits"); }
  static std::vector<std::string> burningModels() {
    std::vector<std::string> names;
    // The root goes with the module, so this must not be called once the manager is unregistered.
    Ref<engine::SceneObject> root = engine::findObject("RoleAnimEffectRoot");
    for (const auto& flame : root->allInChildren<engine::Emitter>(true)) {
      if (flame->isPlaying()) names.push_back(flame->object()->name());
    }
    return names;
  }

  // Must stay above `shooter`, which is drawn from it: members are initialised in the order of
  // their declaration.
  Ref<RoleAnimEffectManager> bullets = RoleAnimEffectManager::Instance();
  Ref<TransAgent> soldier = [] {
    auto place = New<TransAgent>();
    place->position({0, 1, 0});
    return place;
  }();
  Ref<RoleAnimEffect> shooter = bullets->SpwanEffectC();
};

TEST_F(BulletsTest, EveryKindThatFliesHitsWhatItIsFiredAt) {
  noteHits();
  for (BulletType kind :
       {BulletType::levelBullet, BulletType::paraBullet, BulletType::missileBullet,
        BulletType::laserBullet, BulletType::tailBullet}) {
    Ref<BulletItem> item = fire(kind);
    if (kind == BulletType::laserBullet) item->speed = 0.5f;
    // At speed 10 the 10 units to the enemy take about one second, and the next shot is due only
    // after 4, so 3.5 seconds hold exactly one hit.
    frames(35, 0.1f);
    ASSERT_EQ(hits().size(), 1u) << static_cast<int>(kind);
    EXPECT_LT(distance(hits()[0], {0, 1, 10}), 1.5f) << static_cast<int>(kind);
    // Both the notes and what is left of this kind have to go, or they would count for the next
    // kind.
    LuaManager::Instance()->LoadString("hits = {}");
    shooter->TryForceClearEffect(true);
  }
}

TEST_F(BulletsTest, AMissileHitsASingleSoldierWhoHasNoRadius) {
  noteHits();
  // Without a radius the target is a bare point, which a turning missile can pass by a little in
  // steps of 0.1 seconds. It still has to count as one hit.
  shooter->SetEnmyPos({0, 1, 10}, 0, 0);
  fire(BulletType::missileBullet);
  frames(35, 0.1f);
  EXPECT_EQ(hits().size(), 1u);
}

TEST_F(BulletsTest, WithoutAnEnemyTheyHitNothing) {
  noteHits();
  shooter->InitArmId(5);  // a new army makes the shooter forget his enemy
  for (BulletType kind : {BulletType::levelBullet, BulletType::paraBullet, BulletType::laserBullet,
                          BulletType::tailBullet}) {
    fire(kind);
    // Two seconds are twice the flight to the former enemy, so a hit on him would show.
    frames(20, 0.1f);
    shooter->TryForceClearEffect(true);
  }
  EXPECT_THAT(hits(), IsEmpty());
}

TEST_F(BulletsTest, AModelIsLoadedOnceAndPlaysWhileItsBulletShows) {
  fire(BulletType::levelBullet);
  frames(5, 0.1f);
  EXPECT_EQ(burningModels().size(), 3u);
  // At 2.5 seconds the bullet has landed and its emitters rest. At 4.3 the second shot is in the
  // air, and again 3 emitters play, not 6.
  frames(20, 0.1f);
  EXPECT_THAT(burningModels(), IsEmpty());
  frames(18, 0.1f);  // the next cycle of the attack
  EXPECT_EQ(burningModels().size(), 3u);
  bool success = false;
  auto other = bullets->GetSkillShowItem(BulletType::levelBullet, "fx/fire", success);
  EXPECT_TRUE(success);
  bullets->ReceiveSkillShowItem(other);
  Game::Instance()->UnRegisterModule(bullets);
  frames(1);
  EXPECT_FALSE(engine::findObject("RoleAnimEffectRoot"));
}

TEST_F(BulletsTest, OfOneModelOnlyAFewFlyAtATime) {
  bool success = false;
  auto take = [&] { return bullets->GetSkillShowItem(BulletType::showEffect, "fx/fire", success); };
  for (int round = 0; round < 2; ++round) {  // bullets that come from the pool count, too
    std::vector<Ref<RoleEffectBase>> taken;
    while (auto bullet = take()) taken.push_back(bullet);
    // The 21st request gives null and sets `success` to false. The limit counts per model, so
    // fx/bare is still idle.
    EXPECT_EQ(taken.size(), 20u);
    EXPECT_FALSE(success);
    EXPECT_TRUE(bullets->CheckIdle(BulletType::showEffect, "fx/bare"));
    for (const auto& bullet : taken) {
      Ref<RoleEffectShowItem> item = refCast<RoleEffectShowItem>(bullet);
      item->ResetSimpData(1, "fx/fire", {}, {}, 1);
      item->Receive();
    }
  }
  // All 20 are back by now, so this null does not come from the limit: the manager hands out
  // nothing for this kind.
  EXPECT_FALSE(bullets->GetSkillShowItem(BulletType::lastingEffect, "fx/fire", success));
}

TEST_F(BulletsTest, AnEmitterStaysUntilItsLastBulletHasGone) {
  fire(BulletType::levelBullet);
  frames(5, 0.1f);
  // The bullet is about halfway when its emitter is given back. The emitter stays in use until
  // both the flight and the hit effect are over.
  shooter->Recieve();
  frames(1, 0.1f);
  EXPECT_TRUE(shooter->IsInUse);
  frames(20, 0.1f);  // long enough for the hit effect to end
  EXPECT_FALSE(shooter->IsInUse);
}

TEST_F(BulletsTest, BulletsThatLoseTheirEnemyFinishAloneAndComeBack) {
  for (BulletType kind :
       {BulletType::levelBullet, BulletType::missileBullet, BulletType::paraBullet,
        BulletType::laserBullet, BulletType::tailBullet, BulletType::showEffect}) {
    fire(kind, kind == BulletType::showEffect ? -1 : 3);
    frames(3, 0.1f);
    shooter->SetRoleAnimEndLock();
    shooter->TryForceClearEffect(true);
    // Six seconds outlast the 3 that the flying kinds are allowed, so even a bullet that finds no
    // enemy is over.
    frames(60, 0.1f);
    std::vector<Ref<RoleEffectBase>> taken;
    bool success = false;
    // Draining the pool proves the return: a bullet still out would leave fewer than 20 to take.
    while (auto bullet = bullets->GetSkillShowItem(kind, "fx/fire", success)) {
      taken.push_back(bullet);
    }
    EXPECT_EQ(taken.size(), 20u) << static_cast<int>(kind);
  }
}

TEST_F(BulletsTest, TheSameAttackBeginsOnTheNextEnemy) {
  noteHits();
  fire(BulletType::levelBullet);
  shooter->SetRoleAnimEndLock();
  shooter->SetEnmyPos({0, 1, 5}, 0, 0.5f);
  // No frame runs between the two starts of the attack, and 2 seconds are less than a cycle, so
  // both starts together may yield only one hit.
  shooter->ChangeAnim(AnimType::Attack, 4, 0, 1, 1);
  frames(20, 0.1f);
  EXPECT_EQ(hits().size(), 1u);
}

TEST_F(BulletsTest, ATrailHitsInALongFrame) {
  noteHits();
  fire(BulletType::tailBullet);
  // Each frame covers 7 units, so the second would carry the trail to 14, past the enemy. The hit
  // is still placed at the near edge of his radius, 10 - 0.5 = 9.5.
  frames(2, 0.7f);
  EXPECT_EQ(hits(), std::vector{Vec3(0, 1, 9.5f)});
}

TEST_F(BulletsTest, ARuleThatFailsForAHitEndsTheBulletAllTheSame) {
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.RoleAnimEffect, "AddEndEffect", function() error("no hit") end))");
  engine.expectError("no hit");
  fire(BulletType::levelBullet);
  // 3.9 seconds stop just short of the second shot, so the single log entry shows that the failed
  // hit is not tried again in later frames.
  frames(39, 0.1f);
  EXPECT_EQ(engine.log().size(), 1u);
}

TEST_F(BulletsTest, AMissingModelIsReportedOnce) {
  engine.expectError("fx/none");
  fire(BulletType::levelBullet)->objPath = "fx/none";
  // 20 seconds span five cycles of the attack, yet the model is reported for the first alone.
  frames(200, 0.1f);
  EXPECT_EQ(engine.log().size(), 1u);
}

// The rules may take and destroy as many bullets as they like.
TEST_F(BulletsTest, WhatTheRulesTakeOrDestroyCountsNoLonger) {
  // 50 rounds go far beyond the limit of 20. If one bullet a round stayed counted, AddEndEffect
  // would soon return nil and the call on it would raise an error. The extra parentheses in the
  // first call cut its results to one, so only the bullet is passed on.
  LuaManager::Instance()->LoadString(R"(
    local bullets = Client.RoleAnimEffectManager.Instance
    for i = 1, 50 do
      bullets:ReceiveSkillShowItem((bullets:GetSkillShowItem(1, "fx/fire")))
      local shooter = bullets:SpwanEffectC()
      shooter:AddEndEffect("fx/fire", {}, -1, {}, 1):Destroy()
      shooter:AddEndEffect("fx/fire", {}, -1, {}, 1)
      shooter:Destroy()
      shooter = bullets:SpwanEffectC()
      shooter:AddEndEffect("fx/fire", {}, -1, {}, 1)
      bullets:DeleteEffectC(shooter)
      assert(not shooter:AddEndEffect("fx/fire", {}, -1, {}, 1))
    end)");
}

TEST_F(BulletsTest, ABulletThatFailsAtItsEndComesBack) {
  auto effect = shooter->AddEndEffect("fx/fire", {}, -1, {}, 1);
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.RoleEffectBase, "SetTargetShow", function() error("no end") end))");
  engine.expectError("no end");
  // Deleting the shooter ends his effect, which runs into the error; the effect must be released
  // regardless.
  bullets->DeleteEffectC(shooter);
  EXPECT_FALSE(effect->IsInUse);
}

TEST_F(BulletsTest, WhatTheRulesGiveBackMayAtOnceServeAnotherEmitter) {
  Ref<RoleAnimEffect> second = bullets->SpwanEffectC();
  second->SetRoleAnimSpeed(1);
  shooter->SetRoleAnimSpeed(1);
  auto effect = shooter->AddEndEffect("fx/fire", {}, -1, {}, 1);
  effect->Receive();
  EXPECT_EQ(second->AddEndEffect("fx/fire", {}, 1, {}, 1), effect);
  // The effect now belongs to `second`, so clearing its former owner must not end it. It lives out
  // its 1 second: still in use at 0.8, free at 1.2.
  shooter->TryClearEffect();
  frames(8, 0.1f);
  EXPECT_TRUE(effect->IsInUse);
  frames(4, 0.1f);
  EXPECT_FALSE(effect->IsInUse);
}

TEST_F(BulletsTest, ADestroyedEmitterFiresNoMore) {
  fire(BulletType::levelBullet);
  frames(5, 0.1f);
  shooter->Destroy();
  frames(1, 0.1f);
  // An attack started on a destroyed emitter must have no effect, even though the rule is still in
  // the config.
  shooter->ChangeAnim(AnimType::Attack, 4, 0, 1, 1);
  frames(50, 0.1f);
  EXPECT_THAT(burningModels(), IsEmpty());
}

// Projectiles that stand in a scene

class PlacedProjectilesTest : public ClientTest {
 protected:
  Delegate<void()> arrive = [this] { ++arrivals; };
  Ref<engine::SceneObject> object = engine::createObject("arrow");
  int arrivals = 0;
};

TEST_F(PlacedProjectilesTest, AMissileTurnsToItsPlaceAndIsSwitchedOff) {
  auto missile = object->add<TrackMissile>();
  missile->endPos = {8, 0.5f, 3};
  missile->StartPlay(arrive);
  // Ends at the first arrival, or after 8 seconds if there is none.
  for (int i = 0; i < 400 && arrivals == 0; ++i) engine.step(0.02);
  EXPECT_EQ(arrivals, 1);
  EXPECT_FALSE(object->active());
  // The missile is not set onto its goal at the end, so only nearness can be checked.
  EXPECT_LT(distance(object->transform()->position(), missile->endPos), 2.4f);
}

TEST_F(PlacedProjectilesTest, AFastMissileArrivesInLongFrames) {
  auto missile = object->add<TrackMissile>();
  missile->endPos = {0, 0, 10};
  // At 60 a frame of 0.1 seconds covers 6 units, so the goal at 10 falls between two steps and
  // must be noticed in passing.
  missile->CurrentVelocity = 60;
  missile->StartPlay(arrive);
  engine.steps(4, 0.1);
  EXPECT_EQ(arrivals, 1);
}

TEST_F(PlacedProjectilesTest, ProjectilesStandStillInAPause) {
  auto missile = object->add<TrackMissile>();
  auto other = engine::createObject("arrow", object);
  auto arrow = other->add<Trajectory>();
  missile->StartPlay(arrive);
  arrow->Fire({0, 2, 0}, {10, 2, 0}, arrive);
  engine.steps(2, 0.1);
  // The second arrow is a child of `object`, so a pace of 0 on the parent has to hold for it as
  // well.
  engine::setPace(object, 0);
  Vec3 place = object->transform()->position(), arrowPlace = other->transform()->position();
  engine.steps(20, 0.1);
  EXPECT_EQ(object->transform()->position(), place);
  EXPECT_EQ(other->transform()->position(), arrowPlace);
}

TEST_F(PlacedProjectilesTest, AnArrowRisesAndArrivesOnce) {
  auto arrow = object->add<Trajectory>();
  arrow->addSpeed = 0;
  arrow->Fire({0, 2, 0}, {10, 2, 0}, arrive);
  EXPECT_EQ(arrow->GetAngleToStop({}, {0, 0, -1}), 180);
  // Half a second brings the arrow to the middle, 5 of 10, where it is 1 above the line between
  // its ends.
  engine.steps(5, 0.1);
  EXPECT_EQ(object->transform()->position(), Vec3(5, 3, 0));
  engine.steps(10, 0.1);
  EXPECT_EQ(arrivals, 1);
  arrow->Fire({0, 2, 0}, {0, 7, 0}, arrive);  // the arrow flies straight up
  // The ground distance is zero here, so the arrow arrives within 0.2 seconds, and the flight must
  // not divide by that distance.
  engine.steps(2, 0.1);
  EXPECT_EQ(arrivals, 2);
  EXPECT_EQ(object->transform()->position(), Vec3(0, 7, 0));
}

}  // namespace
}  // namespace client
