/*
 * Checks how people stand, walk and perform: workers, whom a city's manager leads by number, and
 * characters of the tutorial. The fixture founds a city on a grid 55 cells wide, and Count() makes
 * callbacks that add to told whenever an action reports its end. A test gives an order, lets
 * frames pass, and compares told with the worker's cell, place or clip. Models load while frames
 * pass too, so what concerns a body must wait for arrive().
 */
#include "client/castles/city_worker_manager.h"
#include "client/castles/guide_role_manager.h"
#include "client/castles/skin_mesh_city_role.h"
#include "client/castles/worker_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "tests/battle/soldier_test.h"

namespace client {
namespace {

using engine::Vec2;
using engine::Vec3;

// An empty city of the player's own with people of role 7, and a smith whose model has bones.
class PeopleTest : public SoldierTest {
 protected:
  static constexpr int64_t worker = 1, other = 2;

  PeopleTest() {
    Write("Works/Resources/people/smith.asset",
          R"({"class": "Template", "name": "Smith", "children":
      [{"name": "body", "components": [{"class": "MotionActorSkillActonMgr"}]}]})");
    // The replaced functions only write down in played which clip was asked for, and keep its
    // callback in finished. A test ends a clip at the moment it chooses by calling finished().
    LuaManager::Instance()->LoadString(R"(
      played = ""
      Client.Replace(Client.BaseSkillActionMgr, "PlayModelSkill", function(_, type, finish)
        played, finished = played .. type .. " ", finish
      end)
      Client.Replace(Client.BaseSkillActionMgr, "DestoryAllRes", function() played = played .. "stop " end)
    )");
    Game::Instance()->RegisterModuleAndRun(WorkerManager::Instance());
    Game::Instance()->RegisterModuleAndRun(GuideRoleManager::Instance());
    Found();
  }

  // Also called a second time, to found a new city after the first was destroyed. The new root,
  // table and manager share nothing with the former ones.
  void Found() {
    root = engine::createObject("city")->transform();
    root->setPosition({100, 0, 100});
    buildings = New<CityBuildingBuilder::Table>();
    city = New<CityWorkerManager>(7, root, true, buildings);
    city->InitPathsData(55);
    city->OnBuildingChange();
  }
  // Cells are numbered row by row: cell(20, 21) is 21 * 55 + 20 = 1175.
  static int cell(int column, int row) { return row * 55 + column; }

  Ref<CityRole> Spawn(int64_t uid, int place = cell(20, 20), const std::string& skin = "") {
    city->SpawnCityRole(uid, 5, skin, place, 7, 2, Vec3::one, 0.1f, {}, 90);
    // A worker stays hidden until he is made active, so most tests do it at once.
    city->SetWorkerActive(uid, true);
    return city->GetCityRole(uid);
  }
  // Building 5, which stands in people's way on 3 x 3 cells.
  void Build(int place) {
    // The content has no models for houses, and without these lines the errors that follow would
    // fail the test.
    engine.expectError("Failed to load asset object : models/prefabs/citybuild");
    engine.expectError("Failed to load asset object : models/prefabs/selected_build");
    auto house = New<LCityBuilding>();
    house->buildingIndex(place);
    // A size of 4 blocks 3 cells each way. A house at cell(21, 19) covers columns 21 to 23 and
    // rows 19 to 21.
    house->buildingSize = {4, 4};
    (*buildings)[5] = house;
    // The city shares the table but must be told of a change before it plans ways around the
    // house.
    city->OnBuildingChange();
  }
  static bool IsSeen(const Ref<RoleActor>& role) {
    // The body is the first child, which exists only once the model has come. It can be hidden by
    // its layer or by being inactive, so both are asked.
    auto body = role->target()->child(0)->object();
    return body->layer() == 0 && body->activeInHierarchy();
  }
  Delegate<void()> Count() {
    return [this] { ++told; };
  }

  Ref<engine::Transform> root;
  Ref<CityBuildingBuilder::Table> buildings;
  Ref<CityWorkerManager> city;
  int told = 0;
};

TEST_F(PeopleTest, AWorkerStandsOnHisCellAndWalksAsFastAsHisWayAllows) {
  Ref<CityRole> role = Spawn(worker);
  arrive();
  EXPECT_EQ(role->target()->parent(), root);
  EXPECT_EQ(role->target()->forward(), Vec3::right);
  EXPECT_EQ(role->target()->child(0)->localPosition(), Vec3(0, 0.1f, 0));
  std::vector<Vec3> way = city->GetPathList(cell(20, 20), cell(20, 21));
  // A worker's place is local to the city's root, as are the points of a way.
  EXPECT_EQ(role->target()->localPosition(), way[0]);

  // This part of the way leads across cells.
  way.push_back(city->GetPathList(cell(21, 22), cell(21, 22))[0]);
  role->excuteMoveAction(way, Count(), {0, 0, 0});
  // A walking worker counts as being on the cell he is heading for, not on the one he leaves.
  EXPECT_EQ(city->GetRoleCurIndex(worker), cell(20, 21));
  frames(4);
  EXPECT_EQ(city->GetRoleCurIndex(worker), cell(20, 21));
  frames(2);
  EXPECT_EQ(city->GetRoleCurIndex(worker), cell(21, 22));
  city->SetWorkerActive(worker, false);
  frames(20);  // a hidden worker stands still
  city->SetWorkerActive(worker, true);
  frames(6);
  // Two frames earlier and two later enclose the arrival. Had the 20 hidden frames counted, he
  // would have arrived long before.
  EXPECT_EQ(told, 0);
  frames(2);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(role->target()->localPosition(), way[2]);
  city->ResumeMove(worker);  // walks the last part of the way again
  frames(9);
  EXPECT_EQ(told, 2);
}

TEST_F(PeopleTest, WorkersWalkFollowStopAndGoOn) {
  Ref<CityRole> leader = Spawn(worker), follower = Spawn(other, cell(20, 15));
  EXPECT_TRUE(city->workerMoveAction(worker, cell(20, 30), Count(), {0.5f, 0, 0}, -1));
  EXPECT_TRUE(city->workerMoveAction(other, cell(20, 18), Count(), {}, -1));
  city->TrackMaster(other, worker);
  // A worker told to follow himself must simply keep his own way.
  city->TrackMaster(worker, worker);
  city->PlayIdle(worker);
  Vec3 before, after;
  city->GetWorkerWorldPos(worker, before);
  frames(3);
  city->GetWorkerWorldPos(worker, after);
  // PlayIdle() stops him on the spot but keeps his way, which ResumeMove() takes up again.
  EXPECT_EQ(before, after);
  city->ResumeMove(worker);
  frames(90);
  EXPECT_EQ(told, 2);
  Vec2 end, same;
  EXPECT_TRUE(city->GetWorkerPos(worker, end) && city->GetWorkerPos(other, same));
  EXPECT_EQ(end, same);  // the offset of the way's end counts

  city->workerMoveAction(worker, cell(25, 30), Count(), {}, -1);
  city->ImmediateMoveFinish(worker);
  EXPECT_EQ(city->GetRoleCurIndex(worker), cell(25, 30));
  // Finishing a move at once puts the worker at its end without telling it, so told stays at 2.
  EXPECT_EQ(told, 2);
  city->workerMoveAction(worker, cell(26, 30), Count(), {}, -1);
  frames(2);
  city->PlayIdle(worker);  // the worker stops between the last two cells
  city->ImmediateMoveFinish(worker);
  EXPECT_EQ(leader->target()->localPosition(), city->GetPathList(cell(26, 30), cell(26, 30))[0]);
  city->workerMoveAction(other, cell(25, 30), Count(), {}, -1);
  city->TrackMaster(other, worker);  // turns to a worker who stands still
  frames(30);
  // Following someone drops the follower's own order silently: he was sent elsewhere, yet its end
  // isn't told.
  EXPECT_EQ(told, 2);
}

TEST_F(PeopleTest, AWorkerWhoIsCalledElsewhereDoesNotJump) {
  Ref<CityRole> role = Spawn(worker);
  city->workerMoveAction(worker, cell(20, 30), Count(), {}, -1);
  // The first new goal comes in the middle of a walk, the second after the worker was stopped. In
  // both cases the new way must begin where he stands, not at the middle of a cell.
  for (int goal : {cell(30, 20), cell(20, 20)}) {
    frames(8);
    Vec3 before = role->target()->localPosition();
    city->workerMoveAction(worker, goal, Count(), {}, -1);
    EXPECT_EQ(role->target()->localPosition(), before);
    city->PlayIdle(worker);
  }
  city->ResumeMove(worker);
  frames(90);
  // Of three orders only the last tells its end; a replaced one is dropped without a word.
  EXPECT_EQ(told, 1);
  EXPECT_EQ(city->GetRoleCurIndex(worker), cell(20, 20));
}

// A way begins in the middle of its first cell.
TEST_F(PeopleTest, AWorkerGoesOnFromBesideTheMiddleOfHisCell) {
  city->SpawnCityRole(worker, 5, "", cell(20, 20), 7, 2, Vec3::one, 0, {0.4f, -0.4f}, 0);
  city->SetWorkerActive(worker, true);
  Ref<engine::Transform> role = city->GetCityRole(worker)->target();
  // The first way starts beside the middle because of the spawn offset, the second because the
  // first one ended with an offset of its own.
  for (int goal : {cell(22, 20), cell(24, 20)}) {
    Vec3 before = role->localPosition();
    city->workerMoveAction(worker, goal, none, {0.3f, 0, 0.3f}, -1);
    EXPECT_EQ(role->localPosition(), before);
    frames(30);
  }
}

// The houses of a small city stand further inside.
TEST_F(PeopleTest, AWorkerComesBackFromBesideASmallCity) {
  // The length is shared by the whole program, so the former value is kept and put back at the end
  // for the tests that follow.
  const int former = std::exchange(GameDefine::CITY_BUILD_SET_LENGTH, 35);
  city->InitPathsData(35);
  city->OnBuildingChange();
  Ref<CityRole> role = Spawn(worker);
  // He first walks out to row 4 and then back to row 20. Cells are still numbered with 55 to a
  // row, though the city is smaller.
  for (int place : {cell(20, 4), cell(20, 20)}) {
    Vec3 before = role->target()->localPosition();
    city->workerMoveAction(worker, place, none, {}, -1);
    EXPECT_EQ(role->target()->localPosition(), before);
    frames(90);
    EXPECT_EQ(city->GetRoleCurIndex(worker), place);
  }
  GameDefine::CITY_BUILD_SET_LENGTH = former;
}

TEST_F(PeopleTest, AWorkerGoesRoundAHouseThatIsBuiltOnHisWay) {
  for (int away : {3, 0}) {  // cells between the worker's next step and the new house
    SCOPED_TRACE(away);
    Ref<CityRole> role = Spawn(worker);
    told = 0;
    city->workerMoveAction(worker, cell(30, 20), Count(), {0.5f, 0, 0}, -1);
    // Taken before the house is built: the new way must still end at this very point, including
    // the offset of 0.5.
    Vec3 goal = role->movingPaths.back();
    frames(5);
    // With his next cell in column 23, a distance of 3 puts the house on columns 26 to 28. A
    // distance of 0 puts it right on the cell he is stepping to.
    int left = role->curIndex % 55 + away;
    Build(cell(left, 19));
    for (int i = 0; i < 100 && told == 0; ++i) {
      frames(1);
      int x = city->GetRoleCurIndex(worker) % 55, y = city->GetRoleCurIndex(worker) / 55;
      // Asked after each frame, so that even a short cut through the house would be noticed.
      EXPECT_FALSE(x >= left && x < left + 3 && y >= 19 && y < 22) << x << ", " << y;
    }
    EXPECT_EQ(told, 1);
    EXPECT_EQ(role->target()->localPosition(), goal);
    // The second round needs a free way and a fresh worker, so the house leaves the table and the
    // city is told.
    city->DeleteCityRole(worker);
    buildings->erase(5);
    city->OnBuildingChange();
  }
}

TEST_F(PeopleTest, AWorkerTakesHisLastStepThoughAHouseIsBuiltThere) {
  Spawn(worker);
  city->workerMoveAction(worker, cell(21, 20), Count(), {}, -1);
  // The house covers columns 21 to 23, and with them the goal. As no other way leads there, the
  // worker finishes the step and tells it.
  Build(cell(21, 19));
  frames(10);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(city->GetRoleCurIndex(worker), cell(21, 20));
}

TEST_F(PeopleTest, WorkersTurnWithinTheirCity) {
  root->setEulerAngles({0, 45, 0});
  Ref<CityRole> role = Spawn(worker);
  // The city's 45 degrees and the worker's own 90 add up to 135; a turn set later is local as
  // well.
  EXPECT_NEAR(role->target()->eulerAngles().y, 135, 0.01f);
  city->UpdateRoleAngle(worker, {0, 90, 0});
  frames(1);
  EXPECT_NEAR(role->target()->eulerAngles().y, 135, 0.01f);
}

TEST_F(PeopleTest, TheEndOfAClipIsToldUnlessAnotherOneOrTheWorkersEndComesFirst) {
  using Play = void (CityWorkerManager::*)(int64_t, const Delegate<void()>&);
  const std::pair<Play, AnimType> clips[] = {
      {&CityWorkerManager::PlayIdleA, AnimType::IdleA},
      {&CityWorkerManager::PlayRunEnd, AnimType::RunEnd},
      {&CityWorkerManager::PlayRunStart, AnimType::RunStart},
      {&CityWorkerManager::PlayDrill, AnimType::training},
      {&CityWorkerManager::PlayDrillA, AnimType::TrainingA},
      {&CityWorkerManager::PlayDeath, AnimType::Death},
  };
  for (auto [play, clip] : clips) {  // the clips are asked for before the worker has a model
    // Adding 10 keeps these numbers apart from worker and other, and the clip's value keeps them
    // apart from each other.
    int64_t newcomer = 10 + static_cast<int>(clip);
    Spawn(newcomer);
    (*city.*play)(newcomer, Count());
    arrive();
    EXPECT_EQ(city->GetCityRole(newcomer)->GetCurrRoleAnim(), clip);
  }
  frames(10);
  // One call for each clip: an order given before the model came is kept and carried out with it.
  EXPECT_EQ(told, static_cast<int>(std::size(clips)));
  Spawn(worker);
  arrive();
  for (auto [play, clip] : clips) {
    told = 0;
    (*city.*play)(worker, Count());
    EXPECT_EQ(city->GetCityRole(worker)->GetCurrRoleAnim(), clip);
    frames(7);
    // After 7 frames the clip still runs, and after 9 it has ended. The check thus shows that the
    // end is told neither at once nor twice.
    EXPECT_EQ(told, 0) << static_cast<int>(clip);
    frames(2);
    EXPECT_EQ(told, 1) << static_cast<int>(clip);
    (*city.*play)(worker, Count());
    city->PlayWalk(worker);
    frames(10);
    // The walk cut the second play short, so its end isn't told and the count stays at 1.
    EXPECT_EQ(told, 1) << static_cast<int>(clip);
  }
  city->PlayDrill(worker, Count());
  city->DeleteCityRole(worker);
  Spawn(worker);
  frames(10);
  // Still the 1 from the loop above: the deleted worker's drill doesn't reach the new worker of
  // the same number.
  EXPECT_EQ(told, 1);
}

TEST_F(PeopleTest, ADeletedWorkerLivesAgainWithHisModelAndWithoutHisWay) {
  Ref<CityRole> role = Spawn(worker);
  arrive();
  city->workerMoveAction(worker, cell(30, 20), Count(), {}, -1);
  city->SetWorkerQueue(worker, true);
  // The fade, the queue and the way are all under way when the worker is deleted, and none of them
  // may show in his next life.
  role->ToSetToTransparent(1, 0, 1, Count());
  city->DeleteCityRole(worker);
  // A deleted worker isn't destroyed but waits far away from the city to be used again.
  EXPECT_EQ(role->target()->position(), Vec3(-10000, 0, -10000));
  EXPECT_FALSE(city->GetCityRole(worker));
  EXPECT_EQ(city->GetRoleCurIndex(worker), -1);

  EXPECT_EQ(Spawn(other, cell(10, 30)), role);
  city->PlayDrill(other, none);
  EXPECT_EQ(role->GetCurrRoleAnim(), AnimType::training);
  // One child means that the former model was kept and no second one was loaded beside it.
  EXPECT_EQ(role->target()->childCount(), 1);
  EXPECT_TRUE(IsSeen(role));
  // There must be nothing to resume, or he would set out on the way of the worker he was before.
  city->ResumeMove(other);
  frames(20);
  EXPECT_EQ(city->GetRoleCurIndex(other), cell(10, 30));
  EXPECT_EQ(told, 0);

  city->DeleteCityRole(other);
  Ref<CityRole> smith = Spawn(worker, cell(20, 20), "people/smith");
  EXPECT_NE(smith, role);  // a new role, though it has the same number
  // The time adds up to 130 * 0.5 + 13 * 1 = 78. By then the unused role has been destroyed, while
  // the smith, who is in use, lives on.
  frames(130, 0.5f);
  frames(13, 1);
  EXPECT_TRUE(role->IsDestroyed());
  EXPECT_FALSE(smith->IsDestroyed());
}

TEST_F(PeopleTest, AWorkerIsHiddenUntilTheRulesShowHimAlsoInAFormerOnesBody) {
  for (int64_t uid : {worker, other}) {
    city->SpawnCityRole(uid, 5, "", cell(20, 20), 7, 2, Vec3::one, 0, {}, 0);
    Ref<CityRole> role = city->GetCityRole(uid);
    arrive();
    EXPECT_FALSE(IsSeen(role));
    city->SetWorkerActive(uid, true);
    EXPECT_TRUE(IsSeen(role));
    city->DeleteCityRole(uid);
  }
}

TEST_F(PeopleTest, AModelThatComesTooLateFitsTheNextWorker) {
  Ref<CityRole> role = Spawn(worker);
  city->DeleteCityRole(worker);
  // The model arrives while its role waits for a next worker, and is kept there.
  arrive();
  city->SpawnCityRole(other, 5, "", cell(20, 20), 7, 2, Vec3::one, 0.5f, {}, 90);
  EXPECT_EQ(city->GetCityRole(other), role);
  // The height is that of the new worker, not the 0.1 with which the model was first asked for.
  EXPECT_EQ(role->target()->child(0)->localPosition().y, 0.5f);
}

TEST_F(PeopleTest, ASkinnedWorkerPerformsWhatItsArtistsAuthored) {
  Spawn(worker, cell(20, 20), "people/smith");
  city->PlayWalk(worker);
  city->PlayAttack(worker);
  city->PlayRunStart(worker, none);
  city->PlayMeshSkillIndex(worker, 3, none);
  city->PlayMeshSkillIndex(worker, 4, Count());  // the model has no such clip
  frames(2);
  // A clip the model lacks tells its end all the same, or rules that wait for it would hang. The
  // exchange also sets told back to 0 for the next check.
  EXPECT_EQ(std::exchange(told, 0), 1);
  city->PlayDrill(worker, Count());  // the model can't drill either
  frames(2);
  EXPECT_EQ(std::exchange(told, 0), 1);
  city->PlayMotionAnimIndex(worker, 9, Count(), none);
  // The last two entries, 3 and 9, are the clips asked for by number. Neither index 4 nor the
  // drill left an entry.
  EXPECT_EQ(Global("played"), "0 5 1 6 3 9 ");
  LuaManager::Instance()->LoadString("finished()");
  EXPECT_EQ(told, 1);
  city->DeleteCityRole(worker);
  EXPECT_EQ(Global("played"), "0 5 1 6 3 9 stop ");
  Spawn(other, cell(20, 20), "people/smith");
  // The clip belongs to a worker who is gone, so its end must not be told again.
  LuaManager::Instance()->LoadString("finished()");
  EXPECT_EQ(told, 1);
  engine.expectError("Failed to load asset object : people/nobody");
  engine.expectError("nobody looks like people/nobody");
  // A worker without a model still exists for the rules, so later orders find him.
  EXPECT_TRUE(Spawn(3, cell(20, 20), "people/nobody"));
}

// The model rests while the city is hidden.
TEST_F(PeopleTest, TheEndOfWhatASkinnedWorkerPerformsIsToldThoughNobodySeesHim) {
  Spawn(worker, cell(20, 20), "people/smith");
  // In the first round the city is hidden while the clip plays, in the second before it is asked
  // for. Either way the end is told within two frames.
  for (bool begins : {true, false}) {
    root->object()->setActive(begins);
    city->PlayMeshSkillIndex(worker, 1, Count());
    frames(2);
    EXPECT_EQ(told, begins ? 0 : 1);
    root->object()->setActive(false);
    frames(2);
    EXPECT_EQ(told, 1);
    root->object()->setActive(true);
    LuaManager::Instance()->LoadString("finished()");
    // The clip's real end comes late here and must not be told a second time.
    EXPECT_EQ(std::exchange(told, 0), 1);
  }
}

TEST_F(PeopleTest, WorkersOutliveTheirCityAndWalkInTheNextOne) {
  Ref<CityRole> role = Spawn(worker);
  Spawn(other);  // the other worker's model is still on its way when the city goes
  frames(1, 0.01f);
  city->workerMoveAction(worker, cell(30, 20), Count(), {}, -1);
  engine::destroy(root->object());
  engine::finishDestroying();
  frames(55);
  // The walk goes on to its end though the city's root is gone, so rules that wait for the arrival
  // are answered.
  EXPECT_EQ(told, 1);
  Ref<CityWorkerManager> gone = city;
  // Orders to a manager whose city is gone must do no harm, and it takes in no new workers.
  gone->PlayDrill(worker, Count());
  gone->workerMoveAction(worker, cell(20, 20), Count(), {}, -1);
  gone->SpawnCityRole(3, 5, "", 0, 7, 2, Vec3::one, 0, {}, 0);
  EXPECT_FALSE(gone->GetCityRole(3));

  Found();
  EXPECT_FALSE(city->GetCityRole(worker));
  Spawn(worker, cell(12, 20));
  Spawn(other);
  arrive();
  for (int64_t uid : {worker, other}) {
    EXPECT_EQ(city->GetCityRole(uid)->target()->parent(), root);
    EXPECT_TRUE(IsSeen(city->GetCityRole(uid)));
    EXPECT_FALSE(gone->GetCityRole(uid));
  }
  // Both cities had a worker 1. Deleting him through the old manager must leave the new city's
  // worker where he is.
  gone->DeleteCityRole(worker);
  EXPECT_EQ(city->GetRoleCurIndex(worker), cell(12, 20));

  // The next castle has the same root, so its city takes the place of the last one.
  gone =
      std::exchange(city, New<CityWorkerManager>(8, root, true, New<CityBuildingBuilder::Table>()));
  EXPECT_FALSE(city->GetCityRole(worker));
  Spawn(worker, cell(30, 20));
  EXPECT_EQ(city->GetRoleCurIndex(worker), cell(30, 20));
  EXPECT_FALSE(gone->GetCityRole(worker));
  city->Disable();
  // Disabling a city takes its workers off the root, because the next city may use the same one.
  EXPECT_NE(city->GetCityRole(worker)->target()->parent(), root) << "he shows in the next city";
  EXPECT_FALSE(city->workerMoveAction(worker, cell(20, 20), none, {}, -1));
  EXPECT_TRUE(city->GetPathList(0, 1).empty());
}

// Characters of the tutorial

TEST_F(PeopleTest, ACharacterWalksAtItsSpeed) {
  Ref<GuideRoleManager> characters = GuideRoleManager::Instance();
  Ref<GuideRole> role = characters->SpawnGuideRole(1, 7, {5, 0, 5}, 90, 2);
  // A number in use gives back the same character, and the new place is ignored, as the position
  // below shows.
  EXPECT_EQ(characters->SpawnGuideRole(1, 8, {}, 0, 1), role);
  arrive();
  EXPECT_TRUE(IsSeen(role));
  EXPECT_EQ(characters->GetGuideRolePosById(1), Vec3(5, 0, 5));
  role->MoveToTarget({{0, 0, 0}}, 5, Count());  // a way of one point leads nowhere
  EXPECT_EQ(std::exchange(told, 0), 1);
  // The parts are 5, 0 and 4 long, which takes 9 / 5 = 1.8 at speed 5: not done after 17 frames,
  // but after 19. The doubled point must neither cost time nor spoil the direction.
  role->MoveToTarget({{0, 0, 0}, {3, 0, 4}, {3, 0, 4}, {3, 0, 0}}, 5, Count());
  frames(9);
  // Heading from the origin to (3, 0, 4), a distance of 5, gives 3 / 5 and 4 / 5.
  EXPECT_EQ(role->target()->forward(), Vec3(0.6f, 0, 0.8f));
  frames(8);
  EXPECT_EQ(told, 0);
  EXPECT_EQ(role->target()->forward(), -Vec3::forward);
  frames(2);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(characters->GetGuideRolePosById(1), Vec3(3, 0, 0));
  std::vector<Vec3> winding;  // a way of many short parts takes no longer
  // These are 100 parts of 0.1 each, 10 in sum, which takes 2 at speed 5. One part per frame would
  // take 100 frames, so a frame must be able to pass several points.
  for (int i = 0; i <= 100; ++i) winding.push_back({0, 0, static_cast<float>(i) / 10});
  role->MoveToTarget(winding, 5, Count());
  frames(18);
  EXPECT_EQ(told, 1);
  frames(3);
  EXPECT_EQ(told, 2);
  role->MoveToTarget(winding, 5, Count());
  role->MoveToTarget({{0, 0, 0}, {0, 0, 1}}, 5, Count());  // the new way ends the last one
  // Unlike a worker, a character tells the end of a way that a new one replaces, and does so at
  // once.
  EXPECT_EQ(told, 3);
  frames(6);
  EXPECT_EQ(told, 4);
  engine.expectError("9 , Not Find GuideRole!");
  EXPECT_FALSE(characters->GetGuideRole(9));
}

TEST_F(PeopleTest, ACharacterPlaysWhatTheRulesAskFor) {
  Ref<GuideRole> role = GuideRoleManager::Instance()->SpawnGuideRole(1, 7, {5, 0, 5}, 0, 1);
  arrive();
  for (AnimType clip : {AnimType::Walk, AnimType::IdleB, AnimType::IdleC, AnimType::Attack}) {
    // Each clip has to cut short a death that has just begun, so no death's end is ever told.
    role->PlayDeath(Count());
    BigWorldManager::Instance()->PlayGuideRoleAnim(1, static_cast<int>(clip));
    EXPECT_EQ(role->GetCurrRoleAnim(), clip);
  }
  frames(30);
  EXPECT_EQ(told, 0);  // the character doesn't die
}

TEST_F(PeopleTest, ACharacterFadesOnceItsModelHasCome) {
  Ref<GuideRole> role = GuideRoleManager::Instance()->SpawnGuideRole(1, 7, {5, 0, 5}, 0, 1);
  role->ToSetToTransparent(1, 0, 0.5f, Count());
  arrive();
  // The fade was asked for before the model came and has not run out meanwhile; it still takes its
  // 0.5 from then on.
  EXPECT_EQ(told, 0);
  frames(20);
  EXPECT_EQ(told, 1);
}

TEST_F(PeopleTest, ADeletedCharacterIsHiddenAndTheNextOneKnowsNothingOfIt) {
  Ref<GuideRoleManager> characters = GuideRoleManager::Instance();
  Ref<GuideRole> role = characters->SpawnGuideRole(1, 7, {5, 0, 5}, 0, 1);
  role->MoveToTarget({{0, 0, 0}, {9, 0, 0}}, 1, Count());
  characters->DeleteGuideRole(1);
  arrive();  // the deleted character's model comes only now
  EXPECT_FALSE(IsSeen(role));
  EXPECT_EQ(characters->SpawnGuideRole(2, 7, {7, 0, 7}, 0, 1), role);
  BigWorldManager::Instance()->PlayGuideRoleAnim(2, static_cast<int>(AnimType::Run));
  EXPECT_EQ(role->GetCurrRoleAnim(), AnimType::Run);
  frames(20);
  EXPECT_TRUE(IsSeen(role));
  // The way of the deleted character was 9 long at speed 1, so 20 frames of it would have moved
  // the new one away from his place.
  EXPECT_EQ(characters->GetGuideRolePosById(2), Vec3(7, 0, 7));
  EXPECT_EQ(told, 0);
}

}  // namespace
}  // namespace client
