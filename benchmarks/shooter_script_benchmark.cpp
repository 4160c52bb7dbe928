// A frame of a level's script, beside its questions to areas and groups alone; and a frame of a thousand effects,
// beside the same changes of bare scene objects that are used again.
#include <benchmark/benchmark.h>

#include <unordered_map>

#include "client/core/lua_manager.h"
#include "client/core/singletons.h"
#include "client/shooter/layout/dynamic_collider_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Quat;
using engine::SceneObject;
using engine::Transform;
using engine::Vec3;

constexpr float frame = 0.05f;

// 200 triggers that don't fire, half of them on areas and half on groups, and 10 events that wait.
struct Script {
  static constexpr int triggers = 200, running = 10;

  Script() {
    LuaManager::Instance()->ApplyNewLuaEnv();
    auto layout = New<MapDynamicScriptObj>();
    for (int i = 0; i < triggers / 2; ++i) {
      layout->collider.push_back(New<MapDynamicCollider>());
      layout->collider.back()->id = 4000 + i;
      layout->units.push_back(New<MapDynamicUnit>());
      layout->units.back()->unitGroupId = 1 + i;
    }
    ShootGameManager::Instance()->mapInfo = New<MapInfo>(layout);
    areas->dynamicColliders = ShootGameManager::Instance()->mapInfo->colliderList;
    units->dynamicUnits = ShootGameManager::Instance()->mapInfo->unitList;

    auto script = New<MapEventTriggerScirptObj>();
    for (int i = 0; i < triggers + running; ++i) {
      MapEventTriggerConfig trigger;
      trigger.eventId = i + 1;
      trigger.triggerType = i >= triggers ? EMapEventTriggerType::Wait
                            : i % 2       ? EMapEventTriggerType::ColliderEnter
                                          : EMapEventTriggerType::EnemyGroupKilled;
      trigger.ColliderEnter_ColliderId = 4000 + i / 2;
      trigger.EnemyGroupKilled_GroupId = 1 + i / 2;
      trigger.model.nodes.resize(2);
      trigger.model.nodes[0].doEvent = EMapEventDoType::Talk;
      trigger.model.nodes[1].doEvent = EMapEventDoType::WaitEventNodeComplete;
      script->triggers.push_back(trigger);
    }
    events->LoadMapEvent(script);
    events->StartEvent();
    for (int i = 0; i < running; ++i) events->TriggerWaitEvent(triggers + i + 1);
  }
  ~Script() { Singletons::ForgetAll(); }

  engine::TestEngine engine;
  Ref<MapEventManager> events = MapEventManager::Instance();
  Ref<DynamicColliderManager> areas = DynamicColliderManager::Instance();
  Ref<DynamicUnitManager> units = DynamicUnitManager::Instance();
};

void ScriptFrame(benchmark::State& state) {
  Script script;
  for (auto _ : state) script.events->DoUpdate(frame);
}
BENCHMARK(ScriptFrame)->Unit(benchmark::kMicrosecond);

void ScriptFrameBare(benchmark::State& state) {
  Script script;
  for (auto _ : state) {
    for (int i = 0; i < Script::triggers / 2; ++i) {
      benchmark::DoNotOptimize(script.areas->GetColliderById(4000 + i));
      benchmark::DoNotOptimize(script.units->IsUnitGroupDead(1 + i));
    }
  }
}
BENCHMARK(ScriptFrameBare)->Unit(benchmark::kMicrosecond);

constexpr int effects = 1000, changed = 30;  // each lives for a second
constexpr int kinds = 50;                    // of as many effects each as a pool keeps

void EffectsFrame(benchmark::State& state) {
  engine::TestEngine engine;
  LuaManager::Instance()->ApplyNewLuaEnv();
  {
    Ref<ShootEffectManager> manager = ShootEffectManager::Instance();
    ShootEffectManager::effectSwitch = false;  // the models are made here
    std::vector<Ref<EffectInfo>> infos;
    for (int i = 0; i < kinds; ++i) {
      infos.push_back(New<EffectInfo>("effects/kind_" + std::to_string(i), "", -1.0f, false));
    }
    size_t made = 0;
    auto make = [&] {
      auto effect = manager->CreateEffect(infos[made++ % kinds], {}, Quat::identity, true, 0);
      if (!effect->IsBindTransform()) {
        effect->BindTransform(engine::createObject("effect")->transform());
      }
    };
    for (int i = 0; i < effects; ++i) make();
    const auto& all = *manager->effects.find(0);  // the oldest first
    float x = 0;
    for (auto _ : state) {
      x += 0.01f;
      for (const auto& one : all) one->effectLogicTRS->position({x, 0, 0});
      for (int i = 0; i < changed; ++i) all[i]->unUse = true;
      manager->DoUpdate(frame);
      for (int i = 0; i < changed; ++i) make();
    }
    ShootEffectManager::effectSwitch = true;
  }
  Singletons::ForgetAll();
}
BENCHMARK(EffectsFrame)->Unit(benchmark::kMicrosecond);

// Skills move an effect before its model has come, so its place is a thing of its own. An effect may keep beside a
// character until it is moved.
struct Place : Object {
  Vec3 position;
  Weak<Transform> model, beside;

  void Move(Vec3 to) {
    beside = none;
    position = to;
    if (Ref<Transform> shown = model) shown->setPosition(to);
  }
};

// An effect that is over waits among those of its kind until the next one is wanted. Its model may have gone with
// the character that wore it, and comes home if not.
struct Effect : Object {
  std::string path;
  Ref<Place> place = New<Place>();
  float age = 0, speed = 1, life = -1;
  bool isOver = false;
};

void EffectsFrameBare(benchmark::State& state) {
  engine::TestEngine engine;
  Ref<SceneObject> home = engine::createObject("home", engine::createObject("root"));
  Ref<Transform> homePlace = home->transform();
  std::vector<Ref<Effect>> all;
  std::unordered_map<std::string, std::vector<Ref<Effect>>> idle;
  std::vector<std::string> paths;
  for (int i = 0; i < kinds; ++i) paths.push_back("effects/kind_" + std::to_string(i));
  size_t made = 0;
  auto make = [&] {
    const std::string& path = paths[made++ % kinds];
    std::vector<Ref<Effect>>& waiting = idle[path];
    if (waiting.empty()) {
      waiting.push_back(New<Effect>());
      waiting.back()->path = path;
      waiting.back()->place->model = engine::createObject("effect", home)->transform();
    }
    Ref<Effect> one = std::move(waiting.back());
    waiting.pop_back();
    one->isOver = false;
    one->age = 0;
    one->speed = 1;
    Ref<Transform> model = one->place->model;
    model->object()->setActive(true);
    one->place->Move({});
    model->setRotation(Quat::identity);
    model->setLocalScale(Vec3::one);
    all.push_back(std::move(one));
  };
  for (int i = 0; i < effects; ++i) make();
  float x = 0;
  for (auto _ : state) {
    x += 0.01f;
    for (const auto& one : all) one->place->Move({x, 0, 0});
    for (int i = 0; i < changed; ++i) all[i]->isOver = true;
    std::erase_if(all, [&](const Ref<Effect>& one) {
      one->age += one->speed * frame;
      if (!one->isOver && (one->life < 0 || one->age < one->life)) return false;
      if (Ref<Transform> model = one->place->model) {
        model->object()->setActive(false);
        model->setParent(homePlace);
        idle[one->path].push_back(one);
      }
      return true;
    });
    for (int i = 0; i < changed; ++i) make();
  }
}
BENCHMARK(EffectsFrameBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client::Vorn::ShootingGame
