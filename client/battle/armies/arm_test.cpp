/*
 * Lays out armies of its own, marches them about and sets them to fight. Creating goes through
 * Begin, which deletes the armies of the last test and sets N, and then through Spawn, which notes
 * each new uid in `arms`. Marches and fights work from that list, so without created armies there
 * is nobody to lead. GotoInit and RandomMove also take the side of their square from N, which must
 * therefore fit the number of armies.
 */
#include "client/battle/armies/arm_test.h"

#include <algorithm>

#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm_jobs_light.h"
#include "client/core/threads/task_manager.h"
#include "client/core/threads/thread_task_master.h"
#include "client/scene/camera_manager.h"
#include "client/shell/net/game_time_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/math/random.h"

namespace client::PressureTest {

using engine::Random;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr int step = 6;       // distance between neighbouring armies
constexpr int inARow = 10;    // armies in a row
constexpr float height = 60;  // the camera's height over the test

void LookAtThem() {
  auto camera = CameraManager::Instance()->GetCurCameraController();
  if (camera) camera->LookAtPosAndTarget(ArmTest::initPos, height);
}

// The first group of formations that isn't made for fallen armies.
int UsualGroup() {
  constexpr int ofTheFallen = 2;
  int first = 0;
  for (const auto& [id, group] : ArmConfigManager::Instance()->_formationGroupData) {
    // A `first` of 0 means that none was found yet. The lowest id wins whatever the order of the
    // table, and 0 comes back if no group fits.
    if (group.formatType != ofTheFallen && (first == 0 || id < first)) first = id;
  }
  return first;
}

void Begin(int side) {
  ArmTest::DestroyArm();
  // Must follow DestroyArm, which sets N to 0.
  ArmTest::N = side;
  auto camera = CameraManager::Instance()->GetCurCameraController();
  if (camera) camera->SetTargetHeight(height, LookAtThem, none);
}

void Spawn(ArmType type, int group, Vec3 place) {
  // Test uids lie between those of local castles and those of the server.
  constexpr int64_t firstUid = 1'000'000;
  constexpr int men = 600;
  // DestroyArm leaves `guid` as it is, so a later test doesn't use the uids of an earlier one
  // again. The first is 1,000,001.
  int64_t uid = firstUid + ++ArmTest::guid;
  ArmManager::Instance()->SpwanArmByForamt(uid, place, type, group, men, 0, false, {0, 1}, false);
  ArmTest::arms.push_back(uid);
}

Vec2 PlaceOf(int64_t uid) { return Vector3Ext::xz(ArmManager::Instance()->GetArmPos(uid)); }

void March(int64_t uid, Vec2 goal, float speed) {
  double now = GameTimeManager::Instance()->GetServerTime();
  ArmManager::Instance()->MoveArmy(uid, {PlaceOf(uid), goal}, speed, now, 0);
}

// Sends an army to a random point, both of whose coordinates lie in the range.
void MarchAnywhere(int64_t uid, int from, int to) {
  constexpr float speed = 1.5f;
  float x = Random::range(from, to), y = Random::range(from, to);
  March(uid, {x, y}, speed);
}

void MoveBy(bool jobs, bool workers) {
  // Both flags outlast the march, so each call sets both: JobsMove after ThreadMove has to switch
  // the workers off again.
  RArmJobsLight::isUSE_JOBS = jobs;
  ThreadTaskMaster::isUSE_SLAVE = workers;
  ArmTest::StartMove();
}

}  // namespace

void ArmTest::CreateArm(int n, ArmType type) {
  Begin(n);
  int group = UsualGroup();
  for (int i = 0; i < n; ++i) {
    for (int j = 0; j < n; ++j) Spawn(type, group, Vec3(step * (i + 1), 0, step * (j + 1)));
  }
}

void ArmTest::Create2Arm(ArmType type) {
  // Four a side makes 16 places, enough for GotoInit to lead all ten armies.
  Begin(4);
  int group = UsualGroup();
  for (int k = 0; k < inARow; ++k) Spawn(type, group, Vec3(step, 0, step * (1 + 4 * k)));
}

void ArmTest::CreateSpecialArm(ArmType type, const std::vector<int>& groups,
                               const std::vector<ArmType>& types) {
  Begin(4);
  for (int k = 0; k < inARow; ++k) {
    // Both coordinates run 6, 18, 30 and so on up to 114.
    float place = step * (1 + 2 * k);
    Spawn(types.empty() ? type : types[k % types.size()],
          groups.empty() ? UsualGroup() : groups[k % groups.size()], {place, 0, place});
  }
}

void ArmTest::DestroyArm() {
  for (int64_t uid : std::exchange(arms, {})) ArmManager::Instance()->DeleteArmAtOnce(uid);
  N = 0;
}

void ArmTest::GotoInit() {
  constexpr float between = 2, speed = 2;
  // With N = 3, army 5 goes to row 1, column 2, which is the point (8, 10). The limit of N * N
  // also keeps the loop from dividing by N while N is 0.
  for (int i = 0; i < std::min<int>(arms.size(), N * N); ++i) {
    March(arms[i], Vec2(step + between * (i / N), step + between * (i % N)), speed);
  }
  LookAtThem();
}

void ArmTest::StartMove() {
  constexpr float speed = 1.5f;
  for (int64_t uid : arms) March(uid, PlaceOf(uid) + Vec2(10, 10), speed);
}
void ArmTest::ClassicMove() { MoveBy(false, false); }
void ArmTest::JobsMove() { MoveBy(true, false); }
void ArmTest::ThreadMove() { MoveBy(false, true); }

void ArmTest::AutoMove() {
  // The old value of the flag decides, so a second call while it is set starts no second routine.
  if (!std::exchange(isAutoMove, true)) TaskManager::CreateTask(RandomMove2(), none);
}
void ArmTest::StopMove() {
  isAutoMove = false;
  GotoInit();
}

engine::Routine ArmTest::RandomMove2() {
  constexpr float rest = 2.5f;
  while (isAutoMove) {
    for (int i = 0; i < std::min<int>(arms.size(), 2); ++i) {
      // Army 0 stays between 0 and 6 on both axes, army 1 between 6 and 12, so each has a square
      // of its own.
      MarchAnywhere(arms[i], step * i, step * (i + 1));
    }
    co_await engine::seconds(rest);
  }
  co_await engine::nextFrame();
}
engine::Routine ArmTest::RandomMove() {
  constexpr float rest = 1.5f;
  while (isAutoMove) {
    for (int i = 0; i < std::min<int>(arms.size(), N * N); ++i) {
      MarchAnywhere(arms[i], 0, step * (N + 1));
    }
    co_await engine::seconds(rest);
  }
  co_await engine::nextFrame();
}

void ArmTest::StartFight() {
  // Pairs the armies from both ends inwards: of ten, 0 meets 9 and 4 meets 5. With an odd number
  // the middle one gets no enemy.
  for (size_t k = 0; k < arms.size() / 2; ++k) {
    BigWorldManager::Instance()->SpwanFight(arms[k], true, arms[arms.size() - 1 - k], true);
  }
}
void ArmTest::StopFight() {
  for (int64_t uid : arms) BigWorldManager::Instance()->DeleteFight(uid);
}

}  // namespace client::PressureTest
