/*
 * Checks how a castle's building finds its gun node, turns it to an attacking army and fires. The
 * fixture enters army 9 directly in the ArmManager's tables, and begin() takes the tower through
 * its setup up to the first tick. From then on TickFightCity() moves it between WaitFindObj, while
 * the node is missing, and Playing. Towers come from the shared effect store, so a test that
 * starts a new fight retrieves the old one first.
 */
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/effects/p_city_effect_hub.h"
#include "client/castles/rcastle.h"
#include "tests/battle/attack_test.h"

namespace client {
namespace {

using engine::Vec3;
using Parallal::PCityEffectHub;

// Castle 1 at the origin is attacked by army 9, which stands to its right and has two soldiers.
class CityFightTest : public AttackTest {
 protected:
  CityFightTest() {
    // Whatever castle is asked for, the answer is this one, whose model is the `castle` object
    // below.
    LuaManager::Instance()->LoadString(R"(castle = Client.RCastle()
      Client.Replace(Client.CastleManager, "GetRCastle", function() return castle end))");
    Global<Ref<RCastle>>("castle")->Target(model->transform());
    for (const Ref<Soldier>& soldier : soldiers) {
      soldier->Enable();
      group->GetSoldier()->push_back(soldier);
    }
    // The two differ only in z, 0 and 1, which lets a test tell from the aim who is meant.
    soldiers[0]->transAgent->position({10, 1, 0});
    soldiers[1]->transAgent->position({10, 1, 1});
    army->GetArmGroup()->push_back(group);
    army->transAgent->position({10, 0, 0});
    ArmManager::Instance()->_aliveRArm[9] = army;
    auto leader = New<LArm>();
    leader->SetCurPosition({10, 0, 0}, false);
    ArmManager::Instance()->_aliveLArm[9] = leader;
    set(AnimType::Attack, {item(BulletType::levelBullet)});
    tower->InitRoleId(7);
    tower->InitEnmyUid(1, 9, 1);
  }

  // An empty axis is allowed, for tests that look only at the aim.
  void begin(const char* axis) {
    tower->InitBuildPlayData({"tower", "gun", axis, 0});
    tower->FindEnmySolider();
    tower->SetEnumPos();
    tower->PlayAnim();
    tower->TickFightCity();
  }
  // The names must match the ones in begin(), since the building looks for its node by them.
  Ref<engine::Transform> addTower() {
    auto node = engine::createObject("tower", model);
    node->transform()->setPosition({0, 3, 0});
    return engine::createObject("gun", node)->transform();
  }

  Ref<engine::SceneObject> model = engine::createObject("castle");
  std::array<Ref<Soldier>, 2> soldiers{New<Soldier>(), New<Soldier>()};
  Ref<RArmGroup> group = New<RArmGroup>();
  Ref<RArm> army = New<RArm>();
  Ref<PCityEffectHub> tower = effects->SpawnCityHub();
};

TEST_F(CityFightTest, ABuildingFiresAsSoonAsItsNodeIsThere) {
  begin("z");
  addTower();
  // 0.2 seconds are too short for the next search, 0.4 are enough.
  frames(2, 0.1f);
  tower->TickFightCity();
  EXPECT_EQ(tower->playStage, PCityEffectHub::PlayStage::WaitFindObj);
  frames(2, 0.1f);  // the building looks for its node again after 0.3 seconds
  tower->TickFightCity();
  EXPECT_EQ(tower->playStage, PCityEffectHub::PlayStage::Playing);
  frames(20, 0.02f);
  EXPECT_GT(copies(), 0);  // the first shot waits for no second cycle
  effects->Retrieve(tower);
  // The base fixture's hub holds a slot as well, so both must go back before all can be free.
  effects->Retrieve(hub);
  frames(20, 1);
  EXPECT_TRUE(isAllFree());
}

TEST_F(CityFightTest, ABuildingThatServesAnotherCastleFiresNoMore) {
  Ref<engine::Transform> node = addTower()->parent();
  begin("z");
  EXPECT_EQ(tower->playStage, PCityEffectHub::PlayStage::Playing);
  // The node still exists but no longer belongs to this castle, so the building has to let go of
  // it and search again.
  node->setParent(engine::createObject("other castle")->transform());
  for (int i = 0; i < 3; ++i) tower->TickFightCity();
  EXPECT_EQ(tower->playStage, PCityEffectHub::PlayStage::WaitFindObj);
  addTower();  // the castle has a new tower
  frames(4, 0.1f);
  tower->TickFightCity();
  EXPECT_EQ(tower->playStage, PCityEffectHub::PlayStage::Playing);
}

TEST_F(CityFightTest, ItsNodesTurnToTheArmy) {
  struct Case {
    const char* axis;
    Vec3 forward, up;
  };
  // The army stands towards +x. For "y" a quarter turn about y brings forward from z to x; for "x"
  // a quarter turn about x brings it down; for "z" the node keeps its default directions.
  for (const auto& [axis, forward, up] :
       {Case{"x", {0, -1, 0}, {0, 0, 1}}, Case{"y", {1, 0, 0}, {0, 1, 0}},
        Case{"z", {0, 0, 1}, {0, 1, 0}}}) {
    Ref<engine::Transform> gun = addTower();
    begin(axis);
    tower->TickFightCity();
    EXPECT_EQ(gun->forward(), forward) << axis;
    EXPECT_EQ(gun->up(), up) << axis;
    effects->Retrieve(tower);
    tower = effects->SpawnCityHub();
    tower->InitEnmyUid(1, 9, 1);
    // Removed at once, or the next round would have two towers of the same name under the castle.
    engine::destroyNow(gun->parent()->object());
  }
}

TEST_F(CityFightTest, ItsNodesTurnInTheNextFightAsInTheFirst) {
  Ref<engine::Transform> gun = addTower();
  gun->setLocalEulerAngles({10, 20, 30});
  army->transAgent->position({1, 0, 10});
  std::vector<Vec3> ways;
  // The gun keeps its turned pose between fights. If a fight built on that pose and not on the
  // original one, the ways would drift apart.
  for (int fight = 0; fight < 3; ++fight) {
    begin("x");
    tower->TickFightCity();
    ways.push_back(gun->forward());
    effects->Retrieve(tower);
    tower = effects->SpawnCityHub();
    tower->InitEnmyUid(1, 9, 1);
  }
  EXPECT_LT(distance(ways[0], ways[1]), 0.01f);
  EXPECT_LT(distance(ways[0], ways[2]), 0.01f);
}

TEST_F(CityFightTest, ItAimsAtOneSoldierUntilHeIsLost) {
  addTower();
  begin("");
  for (int left = 2; left > 0; --left) {  // the army still knows soldiers who have gone
    Vec3 aimed = tower->GetEnmyPos();
    EXPECT_EQ(aimed.x, 10);
    // The comparison gives the index: an aim at z = 1 means soldier 1, at z = 0 soldier 0.
    soldiers[aimed.z > 0.5f]->Disable();
    for (int i = 0; i < 20; ++i) tower->TickFightCity();
  }
  EXPECT_EQ(tower->GetEnmyPos(), Vec3());
  EXPECT_FALSE(HasTarget(tower->dataptr->dataptr())) << "it fires at nobody";
}

}  // namespace
}  // namespace client
