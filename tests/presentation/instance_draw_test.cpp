/*
 * Checks that copies of one mesh are gathered into few draws and that their values stay in step
 * with their places. The tests of the managers go the whole way: they register copies, tick the
 * manager, render a frame and read the recorded steps. The tests of a single group look at its
 * lists directly. A copy usually stands at an x equal to its speed, so a mix-up between values and
 * places shows in the numbers.
 */
#include <gmock/gmock.h>

#include "client/presentation/baked/instance_draw_manager.h"
#include "client/presentation/baked/instance_shadow_manager.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

class InstanceDrawTest : public ClientTest {
 protected:
  InstanceDrawTest() {
    engine::createObject("camera")->add<engine::Camera>();
    mesh->setName("soldier");
    material->setName("Cloth");
  }

  // Adds a copy that runs at this speed, a step to the right of the last one.
  int add(float speed, bool convert = true) {
    blocks.push_back(New<engine::PropertyBlock>());
    blocks.back()->set("_Speed", speed);
    places.push_back(engine::createObject("copy")->transform());
    places.back()->setPosition({speed, 0, 0});
    return models->Register("army", mesh, material, places.back(), blocks.back(), convert);
  }
  // The tick hands the copies over and so comes before the step that renders them. Steps that do
  // not draw the mesh named soldier are left out.
  std::vector<std::string> drawn() {
    models->Tick(0);
    engine.step();
    std::vector<std::string> steps;
    for (const engine::DrawnPass& pass : engine::Rendering::passes()) {
      for (const std::string& step : pass.steps) {
        if (step.starts_with("draw soldier")) steps.push_back(step);
      }
    }
    return steps;
  }

  Ref<engine::Mesh> mesh = New<engine::Mesh>();
  Ref<engine::Material> material = New<engine::Material>(New<engine::Shader>());
  std::vector<Ref<engine::PropertyBlock>> blocks;
  std::vector<Ref<engine::Transform>> places;
  Ref<InstanceDrawManager> models = InstanceDrawManager::Instance();
};

TEST_F(InstanceDrawTest, AGroupIsOneDraw) {
  // A registration without objects throws and leaves nothing behind: the next draw holds just the
  // one copy added after it.
  EXPECT_THROW(models->Register("army", none, none, none, none, true), engine::NoObject);
  add(1, false);
  EXPECT_THAT(drawn(), ElementsAre("draw soldier x 1 with Cloth, pass 0"));
  int second = add(2), third = add(3);
  // The place decides the key. Registering it again returns the old key and adds nothing, so three
  // copies are drawn below and not four.
  EXPECT_EQ(models->Register("army", mesh, material, places[1], none, true), second);
  auto together = AllOf(StartsWith("draw soldier x 3 with Cloth"), HasSubstr("_Speed = 3 numbers"));
  EXPECT_THAT(drawn(), ElementsAre(together));

  // The first key was not kept, but it equals the id of the copy's transform.
  for (int key : {places[0]->id(), second, third}) models->Unregister("army", key, true);
  // Marking or removing a key that is already gone must do nothing.
  models->SetInstanceDirty("army", second);
  models->Unregister("army", second, true);
  EXPECT_THAT(drawn(), IsEmpty());
}

TEST_F(InstanceDrawTest, MoreThan1023CopiesAreSeveralDraws) {
  // 1030 copies fill one draw of 1023 and leave 7 for a second.
  for (int i = 0; i < 1030; ++i) add(1, false);
  EXPECT_THAT(drawn(), ElementsAre("draw soldier x 1023 with Cloth, pass 0",
                                   "draw soldier x 7 with Cloth, pass 0"));
}

TEST_F(InstanceDrawTest, OnlySoldiersHaveShadows) {
  Write("resources/Shaders/Vorn/AnimSampler/AnimSamplerShadow.asset",
        R"({"class": "Shader", "shader": "Vorn/AnimSampler/AnimSamplerShadow"})");
  Ref<InstanceShadowManager> shadows = InstanceShadowManager::Instance();
  Ref<engine::Transform> place = engine::createObject("copy")->transform();
  shadows->Register("none", mesh, material, place, New<engine::PropertyBlock>(), ShadowType::NONE,
                    false);
  // drawn() ticks only the manager of the models, so the shadows need a tick of their own before
  // it.
  shadows->Tick(0);
  EXPECT_THAT(drawn(), IsEmpty());
  shadows->Register("army", mesh, material, place, New<engine::PropertyBlock>(),
                    ShadowType::SOLDIER, false);
  shadows->Tick(0);
  EXPECT_THAT(drawn(), ElementsAre("draw soldier x 1 with Cloth, pass 0"));
}

// The lists of values and matrices of one group.
class SoldierDrawDataTest : public EngineTest {
 protected:
  void add(int key, float speed) {
    auto block = New<engine::PropertyBlock>();
    block->set("_Speed", speed);
    Ref<engine::Transform> place = engine::createObject("copy")->transform();
    place->setPosition({speed, 0, 0});
    group->Add(key, block, place);
  }
  // Speeds as the shader gets them. Each copy stands at its speed, so places must show the same.
  std::vector<float> speeds() {
    // Reads the result of the last conversion and starts none, so the test has to convert first.
    // Element 12 of a matrix is its shift along x.
    auto speeds = group->ConvertMPB->get<std::vector<float>>("_Speed");
    std::vector<float> places;
    for (const engine::Mat4& matrix : group->ConvertAllMatrix()) places.push_back(matrix.m[12]);
    EXPECT_EQ(speeds, places);
    return speeds;
  }

  Ref<SoldierDrawData> group = New<SoldierDrawData>();
};

TEST_F(SoldierDrawDataTest, ValuesAndPlacesKeepOneOrder) {
  // In an empty group the full conversion leaves _Speed unset, while converting key 1, which the
  // group does not hold, sets it.
  EXPECT_FALSE(group->ConvertAllToMPB()->isSet("_Speed"));
  EXPECT_TRUE(group->ConvertToMPB(1)->isSet("_Speed"));
  // The keys come in as 5, 3, 9, but the lists are sorted by key.
  for (int key : {5, 3, 9}) add(key, static_cast<float>(key));
  group->ConvertAllToMPB();
  EXPECT_THAT(speeds(), ElementsAre(3, 5, 9));
  group->Remove(5);
  add(1, 1);
  add(7, 6);
  // Only key 1 is named, yet the whole list must be right: key 7 appears with its speed of 6, and
  // key 5 is gone.
  group->ConvertToMPB(1);  // the removed copies were never converted
  EXPECT_THAT(speeds(), ElementsAre(1, 3, 6, 9));

  // Index 3 is the copy with key 9, the last of the keys 1, 3, 7 and 9.
  group->RenderMPBlock[3]->set("_Speed", 10.f);
  group->TranDic[3]->setPosition({10, 0, 0});
  group->ConvertToMPB(9);
  EXPECT_THAT(speeds(), ElementsAre(1, 3, 6, 10));
}

TEST_F(SoldierDrawDataTest, ADestroyedCopyHasNoSizeUntilItIsTakenOut) {
  for (int key : {1, 2}) add(key, static_cast<float>(key));
  // The destroyed copy keeps its entry, filled with a default matrix. If it were left out, the
  // places after it would no longer match their values.
  engine::destroyNow(group->TranDic[0]->object());
  EXPECT_EQ(group->ConvertAllMatrix(),
            (std::vector{engine::Mat4(), group->TranDic[1]->localToWorld()}));
}

}  // namespace
}  // namespace client
