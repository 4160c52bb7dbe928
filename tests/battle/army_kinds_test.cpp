// How the kinds of armies differ, and what else of the client goes by armies.
#include "client/battle/armies/arm_test.h"
#include "client/battle/armies/rarm_jobs_light.h"
#include "client/core/threads/thread_task_master.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/lines/line_path_manager.h"
#include "tests/battle/army_test.h"

namespace client {
namespace {

using PressureTest::ArmTest;

// The tests call the army managers directly and then read the result back from the army's view,
// its collider or its position. box() needs an army that already has a view, so ready() or its
// like comes first.
class ArmyKindsTest : public ArmyTest {
 protected:
  // How large the army's box is, which fingers hit.
  float box(int64_t uid) const {
    return armies->GetRArmy(uid)->Target()->object()->get<engine::BoxCollider>()->size.x;
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) SoldierTest::frames(1);
  }
  Ref<BigWorldManager> world = BigWorldManager::Instance();
};

// One army passes through the three bands without being made anew, so its soldiers and its box
// have to change on the living army. MONSTER, for one, goes from 2 soldiers of scale 1 in band 2
// to 4 of scale 2 in band 7, and to none in band 8.
TEST_F(ArmyKindsTest, EachKindShowsInItsOwnWayFromAboveAndFromAfar) {
  struct Look {
    int soldiers;
    float box, scale;
  };
  // A count of 0 means that no soldiers show. The box doesn't follow from that count: NEWCITYHUMEN
  // shows 4 soldiers and still has a box of size 0.
  struct {
    ArmType kind;
    // As seen in the bands 2, 7 and 8; from the farther two armies show twice as large.
    Look near, far, farthest;
  } cases[] = {
      {ArmType::HUMEN, {2, 4, 1}, {0, 0, 0}, {0, 0, 0}},
      {ArmType::Gather, {2, 4, 1}, {0, 0, 0}, {0, 0, 0}},
      {ArmType::MONSTER, {2, 4, 1}, {4, 3, 2}, {0, 0, 0}},
      {ArmType::NEWHUMEN, {4, 3, 1}, {4, 3, 2}, {4, 3, 2}},
      {ArmType::NEWCITYHUMEN, {4, 0, 1}, {4, 0, 1}, {4, 0, 1}},
      {ArmType::ENDLESSHUMEN, {4, 0, 0.65f}, {4, 0, 0.65f}, {4, 0, 0.65f}},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(static_cast<int>(one.kind));
    look(4);
    armies->SetArmScale(1);
    for (int life : {1, 2}) {  // the second army takes over the view of the first
      ready(life, {}, 1, 40, one.kind);
      for (auto [band, scale, expected] :
           {std::tuple{2, 1, one.near}, {7, 2, one.far}, {8, 2, one.farthest}}) {
        look(band);
        armies->SetArmScale(scale);
        arrive();
        EXPECT_EQ(men(life).size(), expected.soldiers) << band;
        EXPECT_EQ(box(life), expected.box) << band;
        // Without soldiers the scale in the table is only a filler, so it isn't compared.
        if (expected.soldiers > 0) {
          EXPECT_EQ(armies->GetRArmy(life)->GetSoldierScale(), expected.scale) << band;
        }
      }
      // The army goes first, then band and scale return to 4 and 1. Otherwise the second army
      // would begin in band 8 at scale 2 and not as the first one did.
      armies->DeleteArmAtOnce(life);
      look(4);
      armies->SetArmScale(1);
    }
  }
  engine.expectError("There is no such kind of army");
  EXPECT_FALSE(muster(3, {}, 1, 40, ArmType::End));
}

// One model stands for an army seen from afar. It comes before the soldiers go, and goes when one
// of them is there.
TEST_F(ArmyKindsTest, AnArmyIsSeenAllTheTimeWhileThePlayerZooms) {
  armies->_lodModelPath("models/prefabs/gfx_common_dust");
  ready(1);
  // The first transform under the root whose name starts with "Dust" decides, even if it is
  // inactive. No such transform counts as no model.
  auto isFarModelThere = [] {
    for (const Ref<engine::Transform>& one :
         ArmEffectManager::Instance()->ArmRoot()->allInChildren<engine::Transform>()) {
      if (one->object()->name().starts_with("Dust")) return one->object()->activeInHierarchy();
    }
    return false;
  };
  auto isSoldierThere = [this] {
    for (const Ref<RArmGroup>& group : *armies->GetRArmy(1)->GetArmGroup()) {
      for (const Ref<Soldier>& soldier : *group->GetSoldier()) {
        if (soldier->IsResReady()) return true;
      }
    }
    return false;
  };
  // Either of the two may show during a change, or both, but never neither. After ten frames the
  // overlap has to be over: band 7 leaves only the model, band 4 only the soldiers.
  for (int band : {7, 4, 7, 4}) {
    look(band);
    for (int i = 0; i < 10; ++i) {
      frames(1);
      EXPECT_TRUE(isFarModelThere() || isSoldierThere()) << "band " << band << ", frame " << i;
    }
    EXPECT_EQ(isFarModelThere(), band == 7);
    EXPECT_EQ(isSoldierThere(), band == 4);
  }
}

// The far model can't be loaded here, so no model ever arrives to take over. The groups of
// soldiers must be emptied all the same and not wait for it.
TEST_F(ArmyKindsTest, SoldiersGoAlsoWhereNothingCanStandForThemFromAfar) {
  armies->_lodModelPath("lost");
  engine.expectError("Failed to load asset object : lost");
  ready(1);
  EXPECT_FALSE(armies->GetRArmy(1)->GetArmGroup()->empty());
  look(7);
  frames(10);
  EXPECT_TRUE(armies->GetRArmy(1)->GetArmGroup()->empty());
}

TEST_F(ArmyKindsTest, ALegionTakesNewMenAndIsPutFromBlockToBlock) {
  ready(7, {}, 1, 40, ArmType::ENDLESSHUMEN);
  // With 1 and 40 this kind shows 4 men, as the table of the first test has it. With 3 and 120 it
  // shows 12, one frame after the update.
  world->UpdateGatherArm(7, 3, 120, 0, {}, {}, {}, {}, -1);
  frames(1);
  EXPECT_EQ(men(7).size(), 12);
  world->SetEndlessArmyPos(7, {5, 0, 6});
  EXPECT_EQ(armies->GetArmPos(7), Vec3(5, 0, 6));
  // There is no army 8, and no check follows: the call merely has to come back without an error.
  world->SetEndlessArmyPos(8, {5, 0, 6});
}

TEST_F(ArmyKindsTest, ALineFollowsTheWayThatAnArmyWalksIfItBeginsNear) {
  Run(R"(
    Client.Replace(Client.LinePathManager, "DrawPath", function(_, uid, kind, points)
      drawn = ""
      for _, point in ipairs(points) do drawn = drawn .. string.format("%.1f,%.0f ", point.x, point.y) end
    end)
  )");
  muster(7, {1, 0, 0});
  armies->MoveArmy(7, {{0, 0}, {50, 0}, {50, 50}}, 1, 10000, 0);
  using Points = std::vector<Vec2>;
  // The army's way begins where it stands, keeps the corner at (50, 0) and ends where the given
  // line ends, at 40, not at the 50 to which the army walks.
  const std::string own = "1.0,0 50.0,0 50.0,40 ";
  // Each row after the first changes one thing: the beginning, the kind of line, the owner, the
  // points, the army. The row without points follows one that drew something, so its "" shows that
  // DrawPath was called with an empty list and not skipped.
  struct {
    int64_t uid;
    Points points;
    MarchLineType kind;
    bool isOwn;
    std::string drawn;
  } cases[] = {
      {7, {{4.9f, 0}, {50, 40}}, MarchLineType::SelfMarchLine, true, own},
      {7, {{5.1f, 0}, {50, 40}}, MarchLineType::SelfMarchLine, true, "5.1,0 50.0,40 "},
      {7, {{4.9f, 0}, {50, 40}}, MarchLineType::PreLookLine, true, "4.9,0 50.0,40 "},
      {7, {{4.9f, 0}, {50, 40}}, MarchLineType::SelfMarchLine, false, "4.9,0 50.0,40 "},
      {7, {}, MarchLineType::SelfMarchLine, true, ""},
      {8, {{4.9f, 0}, {50, 40}}, MarchLineType::SelfMarchLine, true, "4.9,0 50.0,40 "},
  };
  for (const auto& one : cases) {
    world->DrawPath(one.uid, one.points, 0, one.kind, LineArrowType::None, 1, 1, one.isOwn, 0);
    EXPECT_EQ(Global("drawn"), one.drawn);
  }
}

TEST_F(ArmyKindsTest, DevelopersFillTheGroundWithArmies) {
  ArmTest::StartFight();
  ArmTest::GotoInit();  // there are no armies yet
  ArmTest::CreateArm(3, ArmType::MONSTER);
  // This is a copy, so the uids of the first nine armies stay at hand when ArmTest makes others
  // later on.
  std::vector<int64_t> square = ArmTest::arms;
  ASSERT_EQ(square.size(), 9);
  EXPECT_EQ(armies->GetArmPos(square[5]), Vec3(12, 0, 18));

  for (auto march : {ArmTest::JobsMove, ArmTest::ThreadMove, ArmTest::ClassicMove}) {
    // The start is taken anew for each way of marching, so the ground won by the one before
    // doesn't count for the next.
    Vec3 from = armies->GetArmPos(square[0]);
    march();
    frames(10);
    EXPECT_GT(armies->GetArmPos(square[0]).x, from.x + 0.5f);
  }
  // ClassicMove came last and has to leave both switches off. They belong to their classes and not
  // to an army, so they would hold for whatever marches next.
  EXPECT_FALSE(RArmJobsLight::isUSE_JOBS || ThreadTaskMaster::isUSE_SLAVE);
  ArmTest::StartFight();
  EXPECT_EQ(fights->GetEnemyUid(square[1]), square[7]);
  ArmTest::StopFight();
  EXPECT_FALSE(fights->IsInFight(square[1]));

  ArmTest::AutoMove();
  Vec3 first = armies->GetArmPos(square[0]);
  frames(30);
  EXPECT_NE(armies->GetArmPos(square[0]), first);
  ArmTest::StopMove();
  frames(300);
  // The sixth army doesn't return to (12, 0, 18), where it was created. The 300 frames give it
  // time to come to rest, as the position is compared exactly.
  EXPECT_EQ(armies->GetArmPos(square[5]), Vec3(8, 0, 10));

  ArmTest::CreateSpecialArm(ArmType::HUMEN, {1, 3}, {});
  // Making the special armies removes the earlier ones, so the old uid finds nothing.
  EXPECT_FALSE(armies->GetArmy(square[0]));
  EXPECT_EQ(armies->GetArmy(ArmTest::arms[9])->formatGroupId, 3);
  ArmTest::Create2Arm(ArmType::HUMEN);
  EXPECT_EQ(armies->GetArmPos(ArmTest::arms[9]), Vec3(6, 0, 222));
  ArmTest::DestroyArm();
  EXPECT_TRUE(armies->_aliveRArm.empty());
}

}  // namespace
}  // namespace client
