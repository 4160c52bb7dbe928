/*
 * Runs chains of bones that swing after their model, and compares where they come to rest with
 * what the geometry demands. A Model is built switched off, the test sets the chain's fields, and
 * Start() switches it on, which is when the chain looks at its root. One shared manager turns
 * frame time into simulation steps, and chains and colliders get numbered places, so tests also
 * cover leftover time and reused places.
 */
#include <gtest/gtest.h>

#include <random>

#include "client/presentation/springs/dynamic_bone_collider_job.h"
#include "client/presentation/springs/dynamic_bone_job.h"
#include "client/presentation/springs/dynamic_bone_job_manager.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

using engine::Ref;
using engine::SceneObject;
using engine::Transform;
using engine::Vec3;

constexpr float frame = 1 / 30.f;

bool Near(const Vec3& a, const Vec3& b) { return distance(a, b) < 1e-3f; }

// A model with bones that hang down from each other, one unit long.
struct Model {
  Ref<SceneObject> object = engine::createObject("Model");
  std::vector<Ref<Transform>> bones;
  Ref<DynamicBoneJob> chain;

  // Bone 0 sits at the model's origin and each further bone hangs one unit under the last, so a
  // model of 4 has its tip at (0, -3, 0). The object is switched off before the chain is added, so
  // that it can't start before its fields are set. With Elasticity and Stiffness at 0, no pull
  // towards the pose disturbs the expected places.
  explicit Model(int length) {
    Ref<SceneObject> above = object;
    for (int i = 0; i < length; ++i) {
      above = engine::createObject("Bone", above);
      above->transform()->setLocalPosition({0, i ? -1.f : 0.f, 0});
      bones.push_back(above->transform());
    }
    object->setActive(false);
    chain = object->add<DynamicBoneJob>();
    chain->Root = bones[0];
    chain->Elasticity = chain->Stiffness = 0;
  }
  void Start() { object->setActive(true); }
  Vec3 Tip() const { return bones.back()->position(); }
};

class SpringBonesTest : public EngineTest {
 protected:
  static Ref<DynamicBoneColliderJob> Collider(const Vec3& place, float radius) {
    Ref<SceneObject> object = engine::createObject("Collider");
    object->transform()->setPosition(place);
    object->setActive(false);
    auto collider = object->add<DynamicBoneColliderJob>();
    collider->m_Radius = radius;
    object->setActive(true);
    return collider;
  }
};

TEST_F(SpringBonesTest, AChainFollowsItsForcesAndKeepsItsLength) {
  Model model(4);
  model.chain->Force = {0.05f, 0, 0};
  model.chain->Damping = 0.3f;
  model.Start();
  engine.step(frame);
  float first = model.Tip().x;
  EXPECT_GT(first, 0.01f);
  engine.steps(200, frame);
  // With a sideways force and nothing pulling down, the chain ends up level: three links of one
  // unit put the tip at x = 3.
  EXPECT_TRUE(Near(model.Tip(), {3, 0, 0}));
  for (int i = 1; i < 4; ++i) {
    EXPECT_NEAR(distance(model.bones[i]->position(), model.bones[i - 1]->position()), 1, 1e-3);
  }
  EXPECT_TRUE(Near(model.bones[0]->rotation() * -Vec3::up, Vec3::right));

  // Switching the chain off gives the bones their pose back at once, and later frames leave it
  // alone.
  model.chain->setEnabled(false);
  EXPECT_TRUE(Near(model.Tip(), {0, -3, 0}));
  engine.steps(3, frame);
  EXPECT_TRUE(Near(model.Tip(), {0, -3, 0}));
}

TEST_F(SpringBonesTest, AChainThatIsPutElsewhereHangsStill) {
  Model model(4);
  model.Start();
  for (float x : {3.0f, 900.0f}) {  // the model is moved before its first frame, and later
    // The jump from 3 to 900 must not fling the chain: the tip is in place in the same frame and
    // still there ten frames later, so no speed was left over. The move by a single unit further
    // down does make it lag.
    model.object->transform()->setPosition({x, 0, 0});
    engine.step(frame);
    EXPECT_TRUE(Near(model.Tip(), {x, -3, 0}));
    engine.steps(10, frame);
    EXPECT_TRUE(Near(model.Tip(), {x, -3, 0}));
  }
  // The bones are carried along with the model.
  model.object->transform()->setPosition({901, 0, 0});
  engine.step(frame);
  EXPECT_FALSE(Near(model.Tip(), {901, -3, 0}));
}

TEST_F(SpringBonesTest, GravityThatThePoseAlreadyShowsDoesNotCount) {
  for (float size : {0.5f, 1.f, 2.f}) {
    Model model(3);
    model.object->transform()->setLocalScale(Vec3::one * size);
    model.chain->Gravity = {0, -0.1f, 0};
    // The slanted last bone would be pulled straight if gravity counted in full. Upside down it
    // does count: the links measure 1 + 1.118, so the tip hangs near -2.118 * size, below the
    // limit of -1.9 * size.
    model.bones[2]->setLocalPosition({0.5f, -1, 0});
    model.Start();
    Vec3 pose = model.Tip();
    engine.steps(100, frame);
    EXPECT_TRUE(Near(model.Tip(), pose)) << size;
    model.object->transform()->setEulerAngles({0, 0, 180});
    engine.steps(300, frame);
    EXPECT_LT(model.Tip().y, -1.9f * size) << size;
  }
}

TEST_F(SpringBonesTest, StepsFollowTheClock) {
  struct Case {
    float rate;
    std::vector<float> frames;
    float left;  // time that isn't simulated yet
  };
  // At 30 steps a second, a step takes 0.0333 s. One frame of 0.06 allows one step and leaves
  // 0.0267; a second one brings 0.0867, enough for two steps, and leaves 0.02. A frame of 0.02 is
  // too short and is kept whole, while a rate of 0 keeps nothing.
  const Case cases[] = {{30, {0.06f}, 0.0267f},
                        {30, {0.06f, 0.06f}, 0.02f},
                        {30, {0.2f}, 0},
                        {30, {0.02f}, 0.02f},
                        {0, {0.2f}, 0}};
  Model model(2);
  model.Start();
  Ref<DynamicBoneJobManager> manager = DynamicBoneJobManager::Instance();
  for (const Case& one : cases) {
    manager->m_UpdateRate = one.rate;
    manager->m_Time = 0;
    for (float seconds : one.frames) engine.step(seconds);
    EXPECT_NEAR(manager->m_Time, one.left, 1e-3f);
  }
}

TEST_F(SpringBonesTest, InAFrameWithoutAStepAChainMovesWithItsObject) {
  Model model(3);
  model.chain->Force = {0.05f, 0, 0};
  model.Start();
  engine.step(frame);
  Vec3 tip = model.Tip();
  model.object->transform()->setPosition({0, 0, 5});
  // A millisecond is too short for a step, so the tip doesn't swing, yet it has to shift by the
  // same 5 units as its object.
  engine.step(0.001f);
  EXPECT_TRUE(Near(model.Tip(), tip + Vec3{0, 0, 5}));
}

// The test looks at the chain two fifths of a second after its object has set off.
TEST_F(SpringBonesTest, AChainSwingsAlikeAtAnyFrameRate) {
  float usual = 0;
  // 30 stands first because its lag is what the other rates are measured against. Each run covers
  // 0.4 s, so the object ends at x = 0.8, after 4 frames at rate 10 and 48 at rate 120.
  for (int rate : {30, 10, 15, 60, 120}) {
    Model model(3);
    model.chain->Damping = 0.1f;
    model.Start();
    engine.steps(4, frame);
    DynamicBoneJobManager::Instance()->m_Time = 0;
    for (int i = 1; i <= rate * 2 / 5; ++i) {
      model.object->transform()->setPosition({2.0f * i / rate, 0, 0});
      engine.step(1.0 / rate);
    }
    float lag = model.object->transform()->position().x - model.Tip().x;
    if (rate == 30) usual = lag;
    // A chain stuck to its object would lag alike at any rate; this rules it out.
    EXPECT_GT(lag, 0.1f);
    EXPECT_NEAR(lag, usual, 0.05f) << rate;
  }
}

TEST_F(SpringBonesTest, AChainStandsStillWhileItsObjectIsPaused) {
  Model model(4);
  model.chain->Force = {0.05f, 0, 0};
  model.Start();
  engine.steps(3, frame);
  engine::setPace(model.object, 0);
  Vec3 tip = model.Tip();
  engine.steps(10, frame);
  EXPECT_TRUE(Near(model.Tip(), tip));
  engine::setPace(model.object, 1);
  engine.steps(3, frame);
  EXPECT_FALSE(Near(model.Tip(), tip));
}

TEST_F(SpringBonesTest, ScaledModelsSwingInTheirSize) {
  struct Case {
    Vec3 model, bone;
    float length;
  };
  // Lengths are those of the hanging pose: the model scaled by (1, 2, 1) still measures 6 when it
  // has swung out along x. The scale of bone 1 spares its own link to bone 0 and changes the two
  // below: 1 + 0.5 + 0.5 = 2, and 1 + 2 + 2 = 5.
  for (const Case& one : {Case{{2, 2, 2}, Vec3::one, 6}, Case{{1, 2, 1}, Vec3::one, 6},
                          Case{Vec3::one, {0.5f, 0.5f, 0.5f}, 2}, Case{Vec3::one, {1, 2, 1}, 5}}) {
    Model model(4);
    model.object->transform()->setLocalScale(one.model);
    model.bones[1]->setLocalScale(one.bone);
    model.chain->Force = {0.05f, 0, 0};
    model.chain->Damping = 0.5f;
    model.Start();
    engine.steps(500, frame);
    EXPECT_TRUE(Near(model.Tip(), {one.length, 0, 0})) << one.length << " " << model.Tip().x;
  }
}

TEST_F(SpringBonesTest, AModelThatGrowsSwingsLikeOneThatWasLarge) {
  Model grown(4), large(4);
  large.object->transform()->setLocalScale(Vec3::one * 2);
  for (Model* model : {&grown, &large}) {
    model->chain->Force = {0.05f, 0, 0};
    model->chain->Elasticity = 0.1f;
    model->Start();
  }
  engine.steps(10, frame);
  grown.object->transform()->setLocalScale(Vec3::one * 2);
  engine.steps(500, frame);
  EXPECT_TRUE(Near(grown.Tip(), large.Tip())) << grown.Tip().x << " " << large.Tip().x;
}

TEST_F(SpringBonesTest, ABoneWithTwoChildrenKeepsItsTurn) {
  Model model(3);
  // With two children there is no single direction for the bone to turn to, so it is moved but not
  // turned.
  engine::createObject("Second", model.bones[1]->object())
      ->transform()
      ->setLocalPosition({1, 0, 0});
  model.chain->Force = {0.05f, 0, 0};
  model.Start();
  engine.steps(200, frame);
  EXPECT_TRUE(Near(model.bones[1]->position(), {1, 0, 0}));
  EXPECT_TRUE(model.bones[1]->localRotation() == engine::Quat::identity);
}

TEST_F(SpringBonesTest, CollidersKeepParticlesOutOrIn) {
  struct Case {
    Vec3 center;
    float radius, height;
    DynamicBoneColliderJob::Bound bound;
    float particleRadius;
    Vec3 from, to;
  };
  using enum DynamicBoneColliderJob::Bound;
  // Height 0 makes a sphere: from outside the particle is put at 0.5 + 0.1 = 0.6, from inside at 1
  // - 0.2 = 0.8. The capsule of height 2 round y = 1 has its axis from 0.5 to 1.5, as the height
  // includes the round ends: a particle at 1.4 is pushed sideways, those at 1.6 and 0.4 leave
  // through the ends, to 2 and 0.
  const Case cases[] = {
      {{}, 0.5f, 0, Outside, 0.1f, {0.3f, 0, 0}, {0.6f, 0, 0}},
      {{}, 0.5f, 0, Outside, 0.1f, {0.7f, 0, 0}, {0.7f, 0, 0}},
      {{}, 1, 0, Inside, 0.2f, {0, 3, 0}, {0, 0.8f, 0}},
      {{0, 1, 0}, 0.5f, 2, Outside, 0, {0.1f, 1.4f, 0}, {0.5f, 1.4f, 0}},
      {{0, 1, 0}, 0.5f, 2, Outside, 0, {0, 1.6f, 0}, {0, 2, 0}},
      {{0, 1, 0}, 0.5f, 2, Outside, 0, {0, 0.4f, 0}, {0, 0, 0}},
      {{}, 0.5f, 2, Inside, 0.1f, {2, 0.2f, 0}, {0.4f, 0.2f, 0}},
  };
  for (const Case& one : cases) {
    ColliderInfo info;
    info.Direction = 1;
    info.Center = one.center;
    info.Radius = one.radius;
    info.Height = one.height;
    info.Bound = static_cast<int>(one.bound);
    info.LossyScale = Vec3::one;
    Vec3 place = one.from;
    EXPECT_EQ(ColliderShape(info).Collide(place, one.particleRadius), !Near(one.from, one.to));
    EXPECT_TRUE(Near(place, one.to)) << place.x << " " << place.y;
  }
}

TEST_F(SpringBonesTest, CollidersTakeThePlacesOfThoseThatAreGone) {
  Model model(2);
  model.chain->Force = {1, 0, 0};
  Ref<DynamicBoneColliderJob> first = Collider({0.7f, -0.7f, 0}, 0.3f);
  model.chain->Colliders = {first};
  model.Start();
  engine.steps(3, frame);
  first->setEnabled(false);
  engine.step(frame);
  for (int i = 0; i < 5; ++i) {
    engine::destroyNow(first->object());
    engine.step(frame);
    first = Collider({0.7f, -0.7f, 0}, 0.3f);
    engine.step(frame);
    // The freed place 0 is taken again in each round. The new collider lies on the tip's path,
    // about 0.99 from the root, so a chain that still looked at place 0 could be caught by it.
    EXPECT_EQ(first->colliderInfo.Index, 0);
  }
  engine.steps(100, frame);
  EXPECT_TRUE(Near(model.Tip(), {1, 0, 0}));  // no chain names the new colliders
}

TEST_F(SpringBonesTest, OnlyRegisteredCollidersOfAChainCountAndWhileTheyAreOn) {
  Model model(2);
  Ref<DynamicBoneColliderJob> near = Collider({0.7f, -0.7f, 0}, 0.3f);
  // This collider and the one without a chain lie on the tip's arc before near, so the tip would
  // be stopped too early if either of them counted.
  Ref<DynamicBoneColliderJob> off = Collider({0.4f, -0.9f, 0}, 0.3f);
  off->object()->setActive(false);
  Collider({0.2f, -1, 0}, 0.1f);  // a collider that no chain names
  model.chain->Colliders = {off, near, none};
  model.chain->Force = {0.02f, 0, 0};
  model.chain->Damping = 0.5f;
  model.Start();
  engine.steps(100, frame);
  EXPECT_NEAR(distance(model.Tip(), {0.7f, -0.7f, 0}), 0.3f, 0.03f);
  destroy(near->object());
  engine.steps(500, frame);
  EXPECT_TRUE(Near(model.Tip(), Vec3::right));
}

TEST_F(SpringBonesTest, EndParticlesStandBehindTheLastBoneAndForExcludedOnes) {
  struct Case {
    float endLength;
    Vec3 endOffset;
    bool excluded;
    int particles;
    float length;
  };
  // An end particle adds one to the count and its own distance to the length: 2 + 0.5, or 2 + 2
  // for the offset. An excluded bone takes its particle and its link away, and the end particle
  // then follows bone 1.
  const Case cases[] = {{0, {}, false, 3, 2},
                        {0.5f, {}, false, 4, 2.5f},
                        {0, {0, -2, 0}, false, 4, 4},
                        {0, {}, true, 2, 1},
                        {0.5f, {}, true, 3, 1.5f}};
  for (const Case& one : cases) {
    Model model(3);
    model.chain->EndLength = one.endLength;
    model.chain->EndOffset = one.endOffset;
    if (one.excluded) model.chain->Exclusions = {model.bones[2]};
    model.Start();
    EXPECT_EQ(model.chain->ParticleCount, one.particles);
    EXPECT_NEAR(model.chain->BoneTotalLength, one.length, 1e-3f);
  }
}

TEST_F(SpringBonesTest, AChainKeepsItsFirst32Particles) {
  engine.expectError("only the first 32 particles");
  Model model(40);
  model.chain->Force = {0.01f, 0, 0};
  model.Start();
  engine.steps(5, frame);
  EXPECT_EQ(model.chain->ParticleCount, 32);
  EXPECT_GT(model.bones[31]->position().x, 0.01f);
  EXPECT_TRUE(Near(model.bones[39]->localPosition(), {0, -1, 0}));
}

TEST_F(SpringBonesTest, ARootThatComesLaterCountsFromTheNextSwitchingOn) {
  Model model(3);
  model.chain->Root = none;
  model.chain->Force = {0.05f, 0, 0};
  model.Start();
  model.chain->Root = model.bones[0];
  engine.steps(3, frame);
  EXPECT_EQ(model.Tip().x, 0);
  model.chain->setEnabled(false);
  model.chain->setEnabled(true);
  engine.steps(3, frame);
  EXPECT_GT(model.Tip().x, 0.01f);
}

TEST_F(SpringBonesTest, ABoneThatWasMovedElsewhereSwingsNoMore) {
  Model model(4);
  model.chain->Force = {0.05f, 0, 0};
  model.Start();
  engine.steps(3, frame);
  model.bones[2]->setParent(none);
  Vec3 place = model.bones[2]->position();
  engine.steps(3, frame);
  EXPECT_TRUE(Near(model.bones[2]->position(), place));
  destroy(model.bones[1]->object());
  engine.steps(3, frame);
}

// Whatever happens to chains within a frame, those that are on swing as if they had never been off.
TEST_F(SpringBonesTest, ChainsMayComeAndGoInAnyOrderWithinAFrame) {
  // The fixed seed makes each run go through the same sequence, so a failure can be repeated.
  std::mt19937 random(1);
  std::vector<std::optional<Model>> models(6);
  auto renew = [&](size_t i) {
    models[i].emplace(3 + static_cast<int>(i) % 3);
    models[i]->chain->Force = {0.05f, 0, 0};
    models[i]->chain->Damping = 0.5f;
    models[i]->Start();
  };
  for (int round = 0; round < 300; ++round) {
    // Up to seven changes fall between two frames. An empty slot gets a new model; otherwise 0 and
    // 2 switch the chain off, 1 and 3 switch it on, and 4 destroys the model with either of the
    // two calls.
    for (int calls = random() % 8; calls > 0; --calls) {
      size_t i = random() % models.size();
      if (!models[i]) {
        renew(i);
      } else if (int what = random() % 5; what < 4) {
        models[i]->chain->setEnabled(what % 2);
      } else {
        random() % 2 ? destroy(models[i]->object) : destroyNow(models[i]->object);
        models[i].reset();
      }
    }
    engine.step(frame);
  }
  engine.steps(500, frame);
  std::vector<int> indices;
  for (const auto& model : models) {
    if (!model) continue;
    float length = model->bones.size() - 1.f;
    bool on = model->chain->enabled();
    EXPECT_TRUE(Near(model->Tip(), on ? Vec3{length, 0, 0} : Vec3{0, -length, 0}));
    if (on) indices.push_back(model->chain->headInfo.HeadIndex);
  }
  std::ranges::sort(indices);
  ASSERT_GE(indices.size(), 2u);
  // The heads must fill their places without gaps: three chains that are on have 0, 1 and 2.
  for (size_t i = 0; i < indices.size(); ++i) EXPECT_EQ(indices[i], i);
}

}  // namespace
}  // namespace client
