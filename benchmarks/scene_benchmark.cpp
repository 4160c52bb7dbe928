// Thousands of actors: a frame of them, and a change of the level of detail.
#include <benchmark/benchmark.h>

#include <functional>

#include "client/scene/dynamic_actor.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

using engine::Vec3;

// Times two kinds of work on many actors: a frame in which a tenth of 1000 walkers move, and a new
// scale for 10,000 trees. Each has a bare counterpart. For the walkers that is a small class
// hierarchy with the same Tick and Update calls; for the trees it is a direct loop over the actors
// instead of a call to the manager for each kind. Every fixture holds a TestEngine that exists
// before its actors, since they create scene objects.
constexpr int actors = 1000, moved = 100;

class Walker : public DynamicActor {
 public:
  Walker() : root_(engine::createObject("walker")->transform()) {}
  Ref<engine::Transform> Root() const override { return root_; }
  bool RootIsValid() const override { return true; }
  BOOST_DESCRIBE_CLASS(Walker, (DynamicActor), (), (), ())

 private:
  // Weak, so a walker does not keep its scene object alive.
  Weak<engine::Transform> root_;
};

void ActorsTenthMoves(benchmark::State& state) {
  engine::TestEngine engine;
  std::vector<Ref<Walker>> walkers;
  for (int i = 0; i < actors; ++i) walkers.push_back(New<Walker>());
  float x = 0;
  for (auto _ : state) {
    x += 0.1f;
    // The stride is 1000 / 100 = 10, so walkers 0, 10, 20 and so on move. Since x grows with each
    // pass, they get a new position each time.
    for (int i = 0; i < actors; i += actors / moved) walkers[i]->transAgent->position({x, 0, 0});
    for (const auto& walker : walkers) {
      walker->Tick(0.01f);
      walker->Update();
    }
  }
}
BENCHMARK(ActorsTenthMoves);

// Each may have an action, and moves its model once a frame, however often it is moved itself.
struct Bare {
  virtual ~Bare() = default;
  virtual void Tick(float seconds) {
    if (action) action(seconds);
  }
  virtual void Update() {
    // The exchange clears the mark as it reads it, so several calls of MoveTo before an Update
    // cost one setPosition, with the last place.
    if (std::exchange(hasMoved, false)) model->setPosition(place);
  }

  void MoveTo(Vec3 to) {
    place = to;
    hasMoved = true;
  }

  std::function<void(float)> action;
  Ref<engine::Transform> model = engine::createObject("walker")->transform();
  Vec3 place;
  bool hasMoved = false;
};
// If all were of one class, the compiler would see it, and no call would be virtual.
struct OtherBare : Bare {
  void Tick(float seconds) override { benchmark::DoNotOptimize(seconds); }
  void Update() override { benchmark::DoNotOptimize(this); }
};

void ActorsTenthMovesBare(benchmark::State& state) {
  engine::TestEngine engine;
  std::vector<std::unique_ptr<Bare>> all;
  // One object of the other class is enough to mix the types; the loop starts at 1 to keep the
  // total at 1000.
  all.push_back(std::make_unique<OtherBare>());
  for (int i = 1; i < actors; ++i) all.push_back(std::make_unique<Bare>());
  float x = 0;
  for (auto _ : state) {
    x += 0.1f;
    for (int i = 0; i < actors; i += actors / moved) all[i]->MoveTo({x, 0, 0});
    for (const auto& one : all) {
      one->Tick(0.01f);
      one->Update();
    }
  }
}
BENCHMARK(ActorsTenthMovesBare);

// A band that scales 100 kinds of trees, of which 10,000 stand.
constexpr int kinds = 100, trees = 10000;

struct Wood {
  Wood() {
    for (int i = 0; i < trees; ++i) {
      Ref<MapTreeActor> tree;
      // The remainder deals the kinds out in turn, 100 trees to each. The manager hands the new
      // actor back through tree, and it is kept for the bare loop.
      manager->SpwanTree(i % kinds, "", false, tree, false);
      all.push_back(tree);
    }
  }
  ~Wood() { manager->End(); }

  engine::TestEngine engine;
  Ref<MapTreeManager> manager = MapTreeManager::Instance();
  std::vector<Ref<MapTreeActor>> all;
  Ref<ActionReslut> result = New<ActionReslut>();
};

void BandChange(benchmark::State& state) {
  Wood wood;
  for (auto _ : state) {
    // A different scale in each pass, so that no tree is asked for the value it already has.
    wood.result->Scale += 0.001f;
    for (int kind = 0; kind < kinds; ++kind) {
      wood.manager->OnProcesssLodAction(LodChangeBehaviourEnum::SCALE, LodState::Enter, kind,
                                        wood.result);
    }
  }
}
BENCHMARK(BandChange);

void BandChangeBare(benchmark::State& state) {
  Wood wood;
  for (auto _ : state) {
    wood.result->Scale += 0.001f;
    for (const auto& tree : wood.all) tree->ProcessLodRet(wood.result);
  }
}
BENCHMARK(BandChangeBare);

}  // namespace
}  // namespace client
