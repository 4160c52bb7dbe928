// A frame with 200 chains of 32 particles and 200 colliders, in one step and in three, beside the same
// arithmetic over flat arrays, for bones that stand in a scene, too.
#include <benchmark/benchmark.h>

#include <cmath>

#include "client/presentation/springs/dynamic_bone_job.h"
#include "client/presentation/springs/dynamic_bone_job_manager.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform_jobs.h"
#include "engine/testing.h"

namespace {

using engine::Quat;
using engine::Vec3;

constexpr int chains = 200, bones = 32;
// The first radius is that of a particle, the second that of the ball it may run into.
constexpr float boneRadius = 0.05f, radius = 0.5f;
constexpr Vec3 force{0.01f, 0, 0}, boneOffset{0, -0.1f, 0}, colliderPlace{1, -1, 0};

engine::Ref<engine::SceneObject> Model(int number) {
  engine::Ref<engine::SceneObject> model = engine::createObject("Model");
  model->transform()->setPosition({static_cast<float>(number), 0, 0});
  return model;
}
engine::Ref<engine::SceneObject> BoneBelow(const engine::Ref<engine::SceneObject>& parent) {
  engine::Ref<engine::SceneObject> bone = engine::createObject("Bone", parent);
  bone->transform()->setLocalPosition(boneOffset);
  return bone;
}

// Measures whole engine steps with the client's component on each chain. Each model has its own
// ball, and its chain collides with that one only.
void SpringBones(benchmark::State& state) {
  engine::TestEngine engine;
  for (int i = 0; i < chains; ++i) {
    engine::Ref<engine::SceneObject> model = Model(i), bone = model;
    auto ball = engine::createObject("Ball", model);
    ball->transform()->setLocalPosition(colliderPlace);
    auto collider = ball->add<client::DynamicBoneColliderJob>();
    // Inactive while the component gets its root, force and colliders, so that it starts with all
    // of them set.
    model->setActive(false);
    auto chain = model->add<client::DynamicBoneJob>();
    for (int j = 0; j < bones; ++j) {
      bone = BoneBelow(bone);
      if (j == 0) chain->Root = bone->transform();
    }
    chain->Force = force;
    chain->Radius = boneRadius;
    chain->Colliders = {collider};
    model->setActive(true);
  }
  // Slightly more than the wanted number of intervals, so that rounding can't lose a step. At a
  // rate of 60, three steps would take 3.01 / 60, about 0.0502 seconds.
  float seconds =
      (state.range(0) + 0.01f) / client::DynamicBoneJobManager::Instance()->m_UpdateRate;
  engine.step(seconds);  // they join
  for (auto _ : state) {
    // Otherwise the extra hundredth of an interval would add up, and about every hundredth
    // iteration would do one step more.
    client::DynamicBoneJobManager::Instance()->m_Time = 0;
    engine.step(seconds);
  }
}
BENCHMARK(SpringBones)->Arg(1)->Arg(3)->Unit(benchmark::kMicrosecond)->UseRealTime();

// The local values are the pose read from the object, position and turn its place in the world,
// now and before the simulated particle in this step and the last. A parent's index is lower than
// the bone's own, except for bone 0, which names itself.
struct Bone {
  engine::Transform* object = nullptr;
  int parent = 0;
  float damping = 0.1f, elasticity = 0.1f, stiffness = 0.1f, inert = 0, friction = 0,
        radius = boneRadius;
  Vec3 restPosition = boneOffset, localPosition, scale = Vec3::one, position, now, before;
  Quat restTurn = Quat::identity, localTurn, turn;
  bool touched = false;
};
struct Chain {
  std::array<Bone, bones> all;
  Vec3 place, placeBefore, move, push = force;
  float weight = 1, size = 1;
};

// One step of the simulation. The first pass moves all particles by their speed and the force; the
// second corrects them from the root down, so each is measured against a parent that is already
// corrected. Bone 0 is left out, as Swing ties it to the chain's place.
void Step(Chain& chain, const Vec3& ball) {
  for (int i = 1; i < bones; ++i) {
    Bone& bone = chain.all[i];
    // No speed is stored: it is the way gone since the last step. Shifting both now and before by
    // along moves the particle without making it faster.
    Vec3 speed = bone.now - bone.before, along = chain.move * bone.inert;
    // Friction counts only in the step after a touch. At most 1, so that it can stop a particle
    // but not turn it back.
    float damping = bone.touched ? std::min(bone.damping + bone.friction, 1.f) : bone.damping;
    bone.before = bone.now + along;
    bone.now += speed * (1 - damping) + chain.push + along;
    bone.touched = false;
  }
  for (int i = 1; i < bones; ++i) {
    Bone &bone = chain.all[i], &parent = chain.all[bone.parent];
    Vec3 rest = parent.now + parent.turn * scaled(bone.localPosition, bone.scale);
    bone.now += (rest - bone.now) * bone.elasticity;
    // With weight 1 a stiffness of 0.1 stays 0.1; with weight 0 it becomes 1, which makes farthest
    // 0 and holds the bone at its rest place.
    float stiffness = 1 + (bone.stiffness - 1) * chain.weight;
    float restLength = distance(bone.position, parent.position);
    Vec3 way = rest - bone.now;
    // With a length of 0.1 and a stiffness of 0.1 this is 0.1 * 0.9 * 2 = 0.18. A bone 0.2 away is
    // pulled back by 0.02.
    float far = length(way), farthest = restLength * (1 - stiffness) * 2;
    if (far > farthest) bone.now += way * ((far - farthest) / far);
    Vec3 away = bone.now - ball;
    float reach = radius + bone.radius * chain.size;
    // Compares squares, so the root is taken only on a hit. A particle exactly in the centre has
    // no direction to be pushed in and would divide by zero.
    if (float squared = dot(away, away); squared > 0 && squared < reach * reach) {
      bone.now = ball + away * (reach / std::sqrt(squared));
      bone.touched = true;
    }
    Vec3 back = parent.now - bone.now;
    // Comes last, so the distance to the parent ends up exact, even if that moves the particle a
    // little after the ball has pushed it.
    if (far = length(back); far > 0) bone.now += back * ((far - restLength) / far);
  }
}

// Before the clips write their poses.
void Rest(Chain& chain) {
  // Swing reads its pose from the same objects that it writes to. Without this reset, the result
  // of one frame would count as the pose of the next.
  for (Bone& bone : chain.all) {
    bone.object->setLocalPosition(bone.restPosition);
    bone.object->setLocalRotation(bone.restTurn);
  }
}

// Reads the pose, moves the particles, turns the bones towards them and writes the result back as
// local values.
void Swing(Chain& chain, int64_t steps) {
  chain.move = chain.place - std::exchange(chain.placeBefore, chain.place);
  for (int i = 0; i < bones; ++i) {
    Bone &bone = chain.all[i], &parent = chain.all[bone.parent];
    bone.localPosition = bone.object->localPosition();
    bone.localTurn = bone.object->localRotation();
    // Runs from the root down, since each bone builds on its parent's place and turn. Bone 0 takes
    // the chain's place.
    bone.position =
        i ? parent.position + parent.turn * scaled(bone.localPosition, bone.scale) : chain.place;
    bone.turn = i ? parent.turn * bone.localTurn : bone.localTurn;
  }
  chain.all[0].now = chain.all[0].position;
  for (; steps > 0; --steps) Step(chain, chain.place + colliderPlace);
  for (int i = 1; i < bones; ++i) {
    Bone &bone = chain.all[i], &parent = chain.all[bone.parent];
    Vec3 rest = parent.turn * scaled(bone.localPosition, bone.scale);
    // Turns the parent so that the bone's rest direction points to where its particle went. The
    // bone's own turn follows from that, so it has to be worked out afterwards.
    parent.turn = fromTo(rest, bone.now - parent.now) * parent.turn;
    bone.turn = parent.turn * bone.localTurn;
    bone.position = bone.now;
  }
  for (int i = bones - 1; i > 0; --i) {
    Bone &bone = chain.all[i], &parent = chain.all[bone.parent];
    Quat back = inverse(parent.turn);
    // Takes off the parent's turn and then the scale. One axis is enough only because the scale is
    // the same on all three.
    bone.object->setLocalPosition(back * (bone.position - parent.position) / bone.scale.x);
    bone.object->setLocalRotation(back * bone.turn);
  }
}

void SpringBonesBare(benchmark::State& state) {
  engine::TestEngine engine;
  engine::TransformList roots;
  std::vector<Chain> all(chains);
  for (int i = 0; i < chains; ++i) {
    engine::Ref<engine::SceneObject> bone = Model(i);
    all[i].place = bone->transform()->position();
    for (int j = 0; j < bones; ++j) {
      bone = BoneBelow(bone);
      all[i].all[j].object = bone->transform().get();
      all[i].all[j].parent = std::max(j - 1, 0);
    }
    // Added in the order of the chains, since the index that comes with a root below picks its
    // chain.
    roots.add(engine::Ref(all[i].all[0].object));
  }
  auto onAll = [&](auto&& act) {
    // Each call touches only its own chain, so none needs a lock. The wait lets all chains finish
    // Rest before the first Swing reads a pose.
    parallelTransforms(roots, [&](int index, engine::Transform&) { act(all[index]); }).wait();
  };
  for (auto _ : state) {
    onAll(Rest);
    onAll([&](Chain& chain) { Swing(chain, state.range(0)); });
  }
}
// Counts real time, since work done on other threads would not show in the processor time of this
// one.
BENCHMARK(SpringBonesBare)->Arg(1)->Arg(3)->Unit(benchmark::kMicrosecond)->UseRealTime();

}  // namespace
