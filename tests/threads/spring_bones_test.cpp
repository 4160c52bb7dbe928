/*
 * Hangs equal chains of bones on forty models, half of them under a common parent, and lets them
 * swing for 40 frames while some are switched off. The chains that stay on must end at exactly the
 * same place, whichever worker moved them.
 */
#include <gtest/gtest.h>

#include "client/presentation/springs/dynamic_bone_collider_job.h"
#include "client/presentation/springs/dynamic_bone_job.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

using engine::SceneObject;

// A chain of some bones below the object.
Ref<DynamicBoneJob> Hang(const Ref<SceneObject>& object,
                         const Ref<DynamicBoneColliderJob>& collider) {
  Ref<SceneObject> bone = engine::createObject("Bone", object);
  Ref<SceneObject> root = bone;
  for (int i = 0; i < 5; ++i) {
    bone = engine::createObject("Bone", bone);
    bone->transform()->setLocalPosition({0, -1, 0});
  }
  // The object sleeps while the chain is set up, so that the chain starts with its root, force and
  // collider in place.
  object->setActive(false);
  auto chain = object->add<DynamicBoneJob>();
  chain->Root = root->transform();
  chain->Force = {0.05f, 0, 0};
  chain->Colliders = {collider};
  object->setActive(true);
  return chain;
}

TEST(SpringBones, ChainsOfOneAndOfManyModelsSwingOnAllWorkers) {
  CheckedEngine engine;
  auto collider = engine::createObject("Collider")->add<DynamicBoneColliderJob>();
  Ref<SceneObject> common = engine::createObject("Common");
  std::vector<Ref<DynamicBoneJob>> chains;
  for (int i = 0; i < 40; ++i) {
    Ref<SceneObject> object = engine::createObject("Model", i % 2 ? common : none);
    chains.push_back(Hang(object, collider));
  }
  for (int i = 0; i < 40; ++i) {
    // Chain i gets its state just before frame i, so every fifth one is switched off while the
    // others are moving.
    chains[i]->setEnabled(i % 5 != 0);
    engine.step(0.04);
  }
  auto tip = [&](int i) {
    Ref<engine::Transform> bone = chains[i]->Root;
    while (bone->childCount() > 0) bone = bone->child(0);
    return bone->position();
  };
  EXPECT_GT(tip(1).x, 1);
  // The exact comparison is meant: equal chains do the same arithmetic. Those switched off are
  // skipped.
  for (int i = 2; i < 40; ++i) EXPECT_TRUE(i % 5 == 0 || tip(i) == tip(1)) << i;
}

}  // namespace
}  // namespace client
