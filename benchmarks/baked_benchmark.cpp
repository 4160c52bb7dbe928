// Models of baked animation: copies that are drawn together, clips that begin, and crowds at rest.
#include <benchmark/benchmark.h>

#include "client/core/singletons.h"
#include "client/presentation/baked/instance_draw_manager.h"
#include "client/presentation/baked/sprite_baker_anim_controller.h"
#include "engine/frame/passes.h"
#include "engine/frame/time.h"
#include "engine/pipeline/frame_draws.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

using engine::ShaderName;

// The manager's tick over registered copies stands against the bare reading of their matrices,
// Play against plain writes to property blocks, and a LateUpdate pass over idle roles against two
// comparisons per role. Client supplies the engine and forgets the singletons at its end; Crowd
// builds the roles for the last two pairs. All building stays outside the timed loops.
constexpr int groups = 10, copies = 1000, plays = 1000, roles = 5000;

struct Client {
  // This body runs before engine is destroyed, so the singletons go while the engine still exists.
  ~Client() { Singletons::ForgetAll(); }
  engine::TestEngine engine;
};

Ref<engine::SceneObject> child(const Ref<engine::SceneObject>& parent, const char* name) {
  auto object = engine::createObject(name);
  object->transform()->setParent(parent->transform(), false);
  return object;
}

// Copies

std::vector<Ref<engine::Transform>> army() {
  std::vector<Ref<engine::Transform>> army;
  for (int i = 0; i < groups * copies; ++i) {
    army.push_back(engine::createObject("copy")->transform());
    // A square of 100 by 100: copy 250 stands at x 50, z 2.
    army.back()->setPosition({static_cast<float>(i % 100), 0, static_cast<float>(i / 100)});
  }
  return army;
}

void InstancedCopies(benchmark::State& state) {
  Client client;
  Ref<InstanceDrawManager> manager = InstanceDrawManager::Instance();
  auto mesh = New<engine::Mesh>();
  auto material = New<engine::Material>(New<engine::Shader>());
  int i = 0;
  for (const auto& place : army()) {
    // i rises within this line, so the tag uses the old value and the test below the new one. Copy
    // 999 gets tag "0", then i is 1000 and group 0 is converted, now that it is complete.
    std::string tag = std::to_string(i++ / copies);
    manager->Register(tag, mesh, material, place, New<engine::PropertyBlock>(), false);
    if (i % copies == 0) manager->ForceConvertAllToMPB(tag);
  }
  for (auto _ : state) {
    manager->Tick(0);
    engine::FrameDraws::forget();
  }
}
BENCHMARK(InstancedCopies);

void InstancedCopiesBare(benchmark::State& state) {
  Client client;
  std::vector<Ref<engine::Transform>> places = army();
  std::vector<std::vector<engine::Mat4>> all(groups, std::vector<engine::Mat4>(copies));
  for (auto _ : state) {
    // The pointer runs on through the groups. army() makes groups * copies transforms, exactly as
    // many as there are matrices, so it is not read past the end.
    const Ref<engine::Transform>* place = places.data();
    for (std::vector<engine::Mat4>& matrices : all) {
      for (engine::Mat4& matrix : matrices) matrix = (place++)->evenIfGone()->localToWorld();
      benchmark::DoNotOptimize(matrices.data());
    }
  }
}
BENCHMARK(InstancedCopiesBare);

// Clips

struct Crowd : Client {
  explicit Crowd(int count) {
    auto material = New<engine::Material>(New<engine::Shader>());
    for (int i = 0; i < count; ++i) {
      Ref<engine::SceneObject> body = child(engine::createObject("role"), "body");
      body->add<engine::MeshRenderer>()->setSharedMaterial(material);
      for (const char* shadow : {"Shadow", "SimpleShadow"}) {
        child(body, shadow)->add<engine::MeshRenderer>();
      }
      auto player = body->add<SpriteBakerAnimController>();
      // Idle takes frames 0 to 59 and Run 60 to 89. ClipsPlayedBare writes the 60 and 30 of Run by
      // hand and has to follow a change here.
      player->AnimFrameInfo = {New<AnimationFrameInfo>(AnimType::Idle, 0, 59, 60, 1),
                               New<AnimationFrameInfo>(AnimType::Run, 60, 89, 30, 1)};
      player->Init();
      players.push_back(player);
    }
    engine.step();
  }

  std::vector<Ref<SpriteBakerAnimController>> players;
};

void ClipsPlayed(benchmark::State& state) {
  Crowd crowd(plays);
  auto clip = AnimType::Idle;
  for (auto _ : state) {
    for (const auto& player : crowd.players) player->Play(clip, 0, 1, AnimLayer::Layer0);
    // Switching makes each round ask for another clip than the round before.
    clip = clip == AnimType::Idle ? AnimType::Run : AnimType::Idle;
  }
}
BENCHMARK(ClipsPlayed);

void ClipsPlayedBare(benchmark::State& state) {
  // Static, so that the lambda below can use it without a capture.
  static const std::array<ShaderName, 9> names{
      "_BeginTime", "_StartFrame",   "_FrameCount",   "_Speed",
      "_Fresnel",   "_FresnelColor", "_FresnelPower", "_GlobalDarknessEnabled",
      "_AlphaScale"};
  Crowd crowd(plays);
  struct Drawn {
    Ref<engine::MeshRenderer> renderer;
    // The blocks are made once and kept, so the loop measures writes and not the making of blocks.
    Ref<engine::PropertyBlock> block = New<engine::PropertyBlock>();
  };
  std::vector<std::pair<Drawn, Drawn>> all;
  for (const auto& player : crowd.players) {
    Ref<engine::Transform> shadow = player->transform()->find("SimpleShadow");
    all.push_back({{player->object()->get<engine::MeshRenderer>()},
                   {shadow->object()->get<engine::MeshRenderer>()}});
  }
  auto write = [](engine::PropertyBlock& block) {
    block.set(names[0], engine::Time::now());
    block.set(names[1], 60);
    block.set(names[2], 30);
    block.set(names[3], 1.0f);
    block.set(names[4], 0);
    block.set(names[5], engine::Color::white);
    block.set(names[6], 0.0f);
    block.set(names[7], 1.0f);
  };
  for (auto _ : state) {
    for (auto& [model, shadow] : all) {
      model.block->clear();
      write(*model.block);
      model.renderer->setBlock(*model.block);
      write(*shadow.block);
      shadow.block->set(names[8], 1.0f);
      shadow.renderer->setBlock(*shadow.block);
    }
  }
}
BENCHMARK(ClipsPlayedBare);

// Rest

void RolesAtRest(benchmark::State& state) {
  Crowd crowd(roles);
  for (auto _ : state) engine::Passes::run(engine::Pass::LateUpdate);
}
BENCHMARK(RolesAtRest);

void RolesAtRestBare(benchmark::State& state) {
  Crowd crowd(roles);
  struct Role {
    // Raw pointers spare the loop the counting of references. They own nothing, so crowd must live
    // as long as they are used.
    const engine::Transform *place, *shadow;
    float alpha = 1;
  };
  std::vector<Role> all;
  for (const auto& player : crowd.players) {
    all.push_back({player->transform().get(), player->transform()->find("SimpleShadow").get()});
  }
  int moved = 0;
  for (auto _ : state) {
    for (const Role& role : all) {
      if (std::abs(role.shadow->position().y - 0.02f) > 1e-4f) ++moved;
      // At height 0 the alpha is 1, as stored; at 2.5 it would be 0.5. Nothing is written to the
      // role, and moved just keeps the tests from being optimised away.
      if (1 - role.place->position().y / 5 != role.alpha) ++moved;
    }
    benchmark::DoNotOptimize(moved);
  }
}
BENCHMARK(RolesAtRestBare);

}  // namespace
}  // namespace client
