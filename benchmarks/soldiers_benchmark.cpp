// Armies: a frame of thousands of soldiers, and the commands that they give their models.
#include <benchmark/benchmark.h>

#include <list>
#include <optional>
#include <unordered_map>

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/actors/soldier_counter.h"
#include "client/battle/soldiers/anim/anim_queue_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/singletons.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "client/presentation/baked/sprite_baker_anim_controller.h"
#include "engine/math/random.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

using engine::Vec3;
using Vorn::Anim::AnimQueueManager;

// Half of the soldiers attack and half are targets, 2,500 each.
constexpr int soldiers = 5000, commands = 5000;
constexpr float frame = 0.03f;

// What a derived struct holds is destroyed before this destructor runs, and the engine after it,
// so the singletons are forgotten while the engine still exists.
struct Client {
  ~Client() { Singletons::ForgetAll(); }
  engine::TestEngine engine;
};

// A frame

Ref<engine::Transform> makeModel() {
  // Made at the first call and shared by all models, so thousands of men don't bring thousands of
  // materials.
  static const auto material = New<engine::Material>(New<engine::Shader>());
  auto root = engine::createObject("role"), body = engine::createObject("body", root);
  body->add<engine::MeshRenderer>()->setSharedMaterial(material);
  auto player = body->add<SpriteBakerAnimController>();
  for (AnimType type : {AnimType::Idle, AnimType::Run, AnimType::Attack}) {
    player->AnimFrameInfo.push_back(New<AnimationFrameInfo>(type, 0, 59, 60, 1));
  }
  root->add<BakeRoleController>();
  return root->transform();
}

// Where soldier `i` stands, and where its army goes.
Vec3 placeOf(int i) { return {static_cast<float>(i % 100), 0, static_cast<float>(i / 100)}; }
// Goes from 0 to 0.99 and starts over: frame 99 gives 0.99, frame 100 gives 0 again. So the army
// stays near its place however many iterations run.
Vec3 stepOf(int frameCount) { return {0.01f * static_cast<float>(frameCount % 100), 0, 0}; }

// The first half fights an army that the second half makes up.
struct Armies : Client {
  Armies() {
    engine::Layers::setName(9, GameDefine::INVISIBLE_LAYER);
    LuaManager::Instance()->ApplyNewLuaEnv();
    LuaManager::Instance()->LoadString(
        "Client.Replace(Client.FightManager, 'GetEnemyIsArm', function() return true end)");
    SoldierManager::Instance()->Start();
    auto models = New<SoldierManager::SoldierCounter>(soldiers);
    auto army = New<RArm>();
    auto group = New<RArmGroup>();
    army->GetArmGroup()->push_back(group);
    // Registered under 42, the same number that SetToAttack gets below. The group is still empty
    // here and fills up in the loop, through the same reference.
    ArmManager::Instance()->_aliveRArm[42] = army;
    for (int i = 0; i < soldiers; ++i) {
      // A reference into the vector, which the next emplace_back may move elsewhere, so it is used
      // only within this round.
      Ref<Soldier>& soldier = all.emplace_back();
      SoldierManager::Instance()->SpwanSoldier(-200, 1, 1, false, soldier, false);
      soldier->initScale = 1;
      soldier->SetOffectPos(placeOf(i));
      soldier->SetRootPos({});
      soldier->BindModel(makeModel(), true, models, true);
      if (i >= soldiers / 2) group->GetSoldier()->push_back(soldier);
    }
    // A loop of its own, since the attackers have the lower numbers: in the first loop they would
    // get their target while its group was still empty.
    for (int i = 0; i < soldiers / 2; ++i) {
      all[i]->SetSoldierStage(GameDefine::ArmRState::IN_FIGHT);
      all[i]->SetToAttack(42, 0);
      all[i]->PlayAttack();
    }
  }

  std::vector<Ref<Soldier>> all;
};

// Measures the client's own calls for each soldier and then one tick of the animation queue. The
// engine itself steps only once, before the loop.
void SoldiersFrame(benchmark::State& state) {
  Armies armies;
  armies.engine.step(frame);  // all frames are as long
  Ref<AnimQueueManager> queue = AnimQueueManager::Instance();
  int frameCount = 0;
  for (auto _ : state) {
    Vec3 step = stepOf(++frameCount);
    for (int i = 0; i < soldiers; ++i) {
      Soldier& soldier = *armies.all[i];
      soldier.Tick(frame);
      // Only the attackers have a fight to think about. The second half just moves and is aimed
      // at.
      if (i < soldiers / 2) soldier.FightLogicTick();
      soldier.SetRootPos(step);
      soldier.UpdateMoveDir(Vec3::right);
      soldier.Update();
    }
    // Once a frame and after all soldiers, so the commands they gave in this frame are already
    // waiting.
    queue->Tick(frame);
  }
}
BENCHMARK(SoldiersFrame)->Unit(benchmark::kMicrosecond);

// Plays the clips of a model, which a man only borrows: the next one when one is over, and shots at his enemy.
struct Player : Object {
  // Never runs out here: floats near 1e9 lie 64 apart, so taking off 0.03 leaves the value as it
  // is, and no next clip is ever due.
  float left = 1e9f;  // seconds of the clip
  Vec3 enemy;
};

// Men come and go one by one, so each is an object, and tells those who aim at it where it goes. All models have
// one home.
struct Man : Object {
  // The enemy is empty until the man aimed at has moved for the first time. The references in the
  // list are weak, so aiming at someone keeps nobody alive.
  Vec3 place, direction = Vec3::forward;
  std::optional<Vec3> enemy;
  std::vector<Weak<Man>> aiming;
  Ref<engine::Transform> model = makeModel();
  Ref<Player> player = New<Player>();
};

// The same frame with plain objects: each man moves, tells his place to those who aim at him,
// turns, and writes position and rotation to his model.
void SoldiersFrameBare(benchmark::State& state) {
  Client client;
  Ref<engine::Transform> home = engine::createObject("home")->transform();
  std::vector<Ref<Man>> all;
  for (int i = 0; i < soldiers; ++i) {
    all.push_back(New<Man>());
    all[i]->model->setParent(home);
  }
  for (int i = 0; i < soldiers / 2; ++i) {
    // As the client chooses.
    all[engine::Random::range(soldiers / 2, soldiers)]->aiming.push_back(all[i]);
  }
  int frameCount = 0;
  for (auto _ : state) {
    Vec3 step = stepOf(++frameCount);
    for (int i = 0; i < soldiers; ++i) {
      Man& man = *all[i];
      if (man.player) man.player->left -= frame;
      // Worked out anew from the number and the step instead of added up, so rounding errors don't
      // gather over many frames.
      man.place = placeOf(i) + step;
      for (const Weak<Man>& each : man.aiming) {
        // Holds the man while he is written to; null means that he is gone, and he is skipped.
        Ref<Man> other = each;
        if (!other) continue;
        other->enemy = man.place;
        if (other->player) other->player->enemy = man.place;
      }
      // Attackers come before their targets in this loop, so they turn to where the enemy was a
      // frame ago. In the first frame they know no place yet and face right, as the second half
      // does in every frame.
      if (man.enemy) {
        Vec3 way = *man.enemy - man.place;
        // A man who is nearly turned keeps his direction, which saves the slerp. Otherwise he goes
        // 0.15 of the remaining way each frame, so he turns fast at first and then ever more
        // slowly.
        if (engine::angle(man.direction, way) > 3) {
          man.direction = engine::slerp(man.direction, way, 0.15f);
        }
      } else {
        man.direction = Vec3::right;
      }
      man.model->setPosition(man.place);
      man.model->setRotation(engine::lookRotation(man.direction));
    }
  }
}
BENCHMARK(SoldiersFrameBare)->Unit(benchmark::kMicrosecond);

// Commands: of five one takes the place of another, and one of ten is dropped.

struct Model : Object, Vorn::Anim::IPlayIdle {
  // Counts the calls and hands the count to DoNotOptimize, so that the compiler can't drop the
  // work.
  void Idle(bool, bool) override { benchmark::DoNotOptimize(++played); }
  int played = 0;
};
// 4,000 models for 5,000 commands: commands 4,000 to 4,999 go to models 0 to 999 again and meet an
// older one there.
constexpr int models = commands * 4 / 5;

std::vector<Ref<Model>> makeModels() {
  std::vector<Ref<Model>> all;
  for (int i = 0; i < models; ++i) all.push_back(New<Model>());
  return all;
}

void CommandsQueued(benchmark::State& state) {
  Client client;
  std::vector<Ref<Model>> all = makeModels();
  Ref<AnimQueueManager> queue = AnimQueueManager::Instance();
  // As high as the number of commands, so that this limit doesn't hold any back for a later tick.
  queue->maxExcuteCountPerFrame = commands;
  for (auto _ : state) {
    for (int i = 0; i < commands; ++i) queue->AddPlayIdle(i % models, all[i % models]);
    // Drops the commands of models 0, 10, 20 and so on, 400 of 4,000, which leaves 3,600 to play.
    for (int i = 0; i < models; i += 10) queue->Release(i);
    queue->Tick(frame);
  }
}
BENCHMARK(CommandsQueued)->Unit(benchmark::kMicrosecond);

// The same queue from a list, which keeps the order, and a map from each uid to its place in the
// list. Both must always hold the same uids.
void CommandsQueuedBare(benchmark::State& state) {
  struct Command {
    int uid;
    Ref<Vorn::Anim::IPlayIdle> action;
  };
  Client client;
  std::vector<Ref<Model>> all = makeModels();
  std::list<Command> waiting;
  // Iterators of a list stay valid while other elements come and go, so they can be stored here;
  // those of a vector could not.
  std::unordered_map<int, std::list<Command>::iterator> places;
  for (auto _ : state) {
    for (int i = 0; i < commands; ++i) {
      int uid = i % models;
      // Leaves an entry that is already there alone and says so in isNew. A repeated uid then
      // overwrites its command in place and keeps its earlier turn in the queue.
      auto [place, isNew] = places.try_emplace(uid);
      if (isNew) {
        place->second = waiting.insert(waiting.end(), {uid, all[uid]});
      } else {
        *place->second = {uid, all[uid]};
      }
    }
    for (int i = 0; i < models; i += 10) {
      // Needs no test for the end: every uid below 4,000 was queued just above and none has been
      // played yet.
      auto place = places.find(i);
      waiting.erase(place->second);
      places.erase(place);
    }
    while (!waiting.empty()) {
      // Moved out and removed from both containers before it plays. An entry left in the map would
      // point to an erased element, and the next iteration would write through it.
      Command command = std::move(waiting.front());
      waiting.pop_front();
      places.erase(command.uid);
      command.action->Idle(true, true);
    }
  }
}
BENCHMARK(CommandsQueuedBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client
