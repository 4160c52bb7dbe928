// A frame with 200 chains of 32 particles and 200 colliders, in one step and in three, beside the same
// arithmetic over flat arrays on as many workers.
#include <benchmark/benchmark.h>

#include <cmath>
#include <latch>
#include <thread>

#include "client/presentation/springs/dynamic_bone_job.h"
#include "client/presentation/springs/dynamic_bone_job_manager.h"
#include "engine/base/pool.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace {

using engine::Quat;
using engine::Vec3;

constexpr int chains = 200, bones = 32;
constexpr float damping = 0.1f, elasticity = 0.1f, stiffness = 0.1f, boneRadius = 0.05f,
                radius = 0.5f;
constexpr Vec3 force{0.01f, 0, 0}, boneOffset{0, -0.1f, 0}, colliderPlace{1, -1, 0};

void SpringBones(benchmark::State& state) {
  engine::TestEngine engine;
  for (int i = 0; i < chains; ++i) {
    engine::Ref<engine::SceneObject> model = engine::createObject("Model"), bone = model;
    model->transform()->setPosition({static_cast<float>(i), 0, 0});
    auto ball = engine::createObject("Ball", model);
    ball->transform()->setLocalPosition(colliderPlace);
    auto collider = ball->add<client::DynamicBoneColliderJob>();
    model->setActive(false);
    auto chain = model->add<client::DynamicBoneJob>();
    for (int j = 0; j < bones; ++j) {
      bone = engine::createObject("Bone", bone);
      bone->transform()->setLocalPosition(boneOffset);
      if (j == 0) chain->Root = bone->transform();
    }
    chain->Force = force;
    chain->Radius = boneRadius;
    chain->Colliders = {collider};
    model->setActive(true);
  }
  float seconds =
      (state.range(0) + 0.01f) / client::DynamicBoneJobManager::Instance()->m_UpdateRate;
  for (auto _ : state) {
    client::DynamicBoneJobManager::Instance()->m_Time = 0;
    engine.step(seconds);
  }
}
BENCHMARK(SpringBones)->Arg(1)->Arg(3)->Unit(benchmark::kMicrosecond)->UseRealTime();

struct Bone {
  Vec3 restPosition, localPosition, position, now, before;
  Quat restTurn, localTurn, turn;
  bool touched;
};
using Chain = std::array<Bone, bones>;

void Step(Chain& chain, const Vec3& ball) {
  for (int i = 1; i < bones; ++i) {
    Bone& bone = chain[i];
    Vec3 speed = bone.now - bone.before;
    bone.before = bone.now;
    bone.now += speed * (1 - damping) + force;
    bone.touched = false;
  }
  for (int i = 1; i < bones; ++i) {
    Bone &bone = chain[i], &parent = chain[i - 1];
    Vec3 rest = parent.now + parent.turn * bone.localPosition;
    bone.now += (rest - bone.now) * elasticity;
    float restLength = distance(bone.position, parent.position);
    Vec3 way = rest - bone.now;
    float far = length(way), farthest = restLength * (1 - stiffness) * 2;
    if (far > farthest) bone.now += way * ((far - farthest) / far);
    Vec3 away = bone.now - ball;
    constexpr float reach = radius + boneRadius;
    if (float squared = dot(away, away); squared > 0 && squared < reach * reach) {
      bone.now = ball + away * (reach / std::sqrt(squared));
      bone.touched = true;
    }
    Vec3 back = parent.now - bone.now;
    if (far = length(back); far > 0) bone.now += back * ((far - restLength) / far);
  }
}

void Swing(Chain& chain, const Vec3& place, int64_t steps) {
  for (int i = 0; i < bones; ++i) {
    Bone& bone = chain[i];
    bone.localPosition = bone.restPosition;
    bone.localTurn = bone.restTurn;
    bone.position = i ? chain[i - 1].position + chain[i - 1].turn * bone.localPosition : place;
    bone.turn = i ? chain[i - 1].turn * bone.localTurn : bone.localTurn;
  }
  chain[0].now = chain[0].position;
  for (; steps > 0; --steps) Step(chain, place + colliderPlace);
  for (int i = 1; i < bones; ++i) {
    Bone &bone = chain[i], &parent = chain[i - 1];
    parent.turn = fromTo(parent.turn * bone.localPosition, bone.now - parent.now) * parent.turn;
    bone.turn = parent.turn * bone.localTurn;
    bone.position = bone.now;
  }
  for (int i = bones - 1; i > 0; --i) {
    Quat back = inverse(chain[i - 1].turn);
    chain[i].localPosition = back * (chain[i].position - chain[i - 1].position);
    chain[i].localTurn = back * chain[i].turn;
  }
}

void SpringBonesBare(benchmark::State& state) {
  std::vector<Chain> all(chains);
  for (Chain& chain : all) {
    for (Bone& bone : chain) {
      bone.restPosition = boneOffset;
      bone.restTurn = Quat::identity;
    }
  }
  const int workers = std::thread::hardware_concurrency();
  for (auto _ : state) {
    auto part = [&](int number) {
      for (int i = number; i < chains; i += workers) {
        Swing(all[i], {static_cast<float>(i), 0, 0}, state.range(0));
      }
    };
    std::latch done(workers - 1);
    for (int i = 1; i < workers; ++i) {
      engine::runOnPool([&, i] {
        part(i);
        done.count_down();
      });
    }
    part(0);
    done.wait();
  }
}
BENCHMARK(SpringBonesBare)->Arg(1)->Arg(3)->Unit(benchmark::kMicrosecond)->UseRealTime();

}  // namespace
