/*
 * Checks how the camera's height picks a band and what follows from it: the LodChange messages,
 * the size and visibility of actors, and the models of trees. The fixture writes small map
 * settings and models, loads the world's configuration and records the bands that are told. A test
 * starts LodManager itself, so that it can place the camera or add kinds first. After climbTo the
 * camera rests for five frames, whereas a direct call of FollowCamera moves on without a frame in
 * which a model could arrive. Bands change at 20 and 50, models at 30 and 60.
 */
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "client/core/threads/loom.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/animate_lod/animate_lod_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_adapter_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using ActorType = GameDefine::LodActorType;

// Three bands (0 to 20, 50 and 200) and a kind of tree that grows, then gives way to a wood.
class LodTest : public ClientTest {
 protected:
  LodTest() {
    Write("resources/Asset/MapLod.asset", R"({"class": "MapLod",
      "LodDatas": [{"Min": 0, "Max": 20}, {"Min": 20, "Max": 50},
                   {"Min": 50, "Max": 200, "Id": 2, "ShadowOpVal": 3}],
      "LodResChangeHeight": [{"HeightPoint": 0}, {"HeightPoint": 30}, {"HeightPoint": 60}]})");
    // An oak's size runs with the height inside the band: at 10, halfway through band 0, it is 1 +
    // 10 / 20 = 1.5. In band 2 a wood takes its place. The wood itself is hidden in band 0 and
    // shown in band 2.
    Write("resources/Asset/MapActor.asset", R"({"class": "MapActor", "MapActorInfos": [
      {"ATypeName": "Oak", "PrefabName": "oak", "Id": 5,
       "_LCScale": [{"LodId": 0, "Min": 1, "Max": 2}, {"LodId": 1, "Min": 2, "Max": 4}],
       "_LCReplace": [{"LodId": 2, "ActorName": "Wood"}], "_IndexList": [1, 0, 1, 1, 2, 0],
       "LodResChangeHPDatas": [{"Id": 1, "LodLv": 1}]},
      {"ATypeName": "Wood", "PrefabName": "wood", "Id": 6,
       "_LCVisible": [{"LodId": 0, "IsVisible": false}, {"LodId": 2, "IsVisible": true}],
       "_LCNone": [{"LodId": 1}], "_IndexList": [3, 0, 0, 0, 3, 1],
       "LodResChangeHPDatas": [{"Id": 0, "LodLv": 0}]}]})");
    for (const char* tree : {"0", "1", "10", "11"}) {
      Write(std::string("resources/Asset/BaseMapQuadTree") + tree + ".asset",
            R"({"class": "MapQuadTree"})");
    }
    Write("resources/Asset/MapQuadTreeIndexConfigs.asset",
          R"({"class": "MapQuadTreeIndexConfig"})");
    Write("resources/Asset/MapVTConfig.asset", R"({"class": "MapVTConfig"})");
    Write("resources/Asset/MapGlobal.bytes", "");
    // There is an oak_LOD1 but no wood_LOD1, so a wood has no coarser model until a test writes
    // one.
    for (const char* model : {"oak", "oak_LOD1", "wood"}) {
      Write(std::string("Works/Resources/models/prefabs/") + model + ".asset",
            std::string(R"({"class": "Template", "name": ")") + model + R"("})");
    }
    engine.finishAll = true;
    StartResourceMode();
    Loom::Initialize();
    Ref<engine::SceneObject> object =
        engine::createObject("Main Camera", engine::createObject("camera"));
    camera = object->add<engine::Camera>()->transform();
    MapConfigManager::Instance()->MapCellCount = {10, 10};
    MapConfigManager::Instance()->LoadWorldBaseConfig(WorldEnum::BigWorld,
                                                      [this] { ready = true; });
    frames(5);
    MapConfigManager::Instance()->MaxCameraHeight = 200;
    camera->setPosition({0, 10, 0});
    CameraManager::Instance()->LoadCamera(CamEnum::BIGWORLD);
    EventManager::Instance()->AddListener(EEventType::LodChange,
                                          {camera, [this](const Ref<IMessage>& message) {
                                             bands.push_back(refCast<LodIdChange>(message)->lodId);
                                           }});
    LodAdapterManager::Instance()->Start();
  }

  void Start() {
    lods->Start();
    frames(5);
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) engine.step();
  }
  void climbTo(float height) {
    camera->setPosition({0, height, 0});
    frames(5);
  }
  // Posts just the message. The camera stays where it is, so a test has to move it separately if
  // the dive is to arrive.
  void dive(float target, bool begins, bool stopped = false) {
    auto message = New<LodDiveMsg>();
    message->TargetPos.y = target;
    message->IsDive = begins;
    message->IsStop = stopped;
    EventManager::Instance()->PostMessage(EEventType::CamDiveEvent, message);
  }

  Ref<LodManager> lods = LodManager::Instance();
  Ref<engine::Transform> camera;
  bool ready = false;
  std::vector<int> bands;  // bands in the order in which they were told
};

TEST_F(LodTest, AJumpEntersEachBandAndTellsTheLast) {
  ASSERT_TRUE(ready);
  Start();
  EXPECT_EQ(lods->GetCurLodID(), 0);
  EXPECT_THAT(bands, ElementsAre(0)) << "for those who have stayed from the last world";
  bands.clear();
  // From 10 to 100 the camera passes over band 1 within one frame, and listeners hear of band 2
  // alone.
  camera->setPosition({0, 100, 0});
  frames(1);
  EXPECT_EQ(lods->GetCurLodID(), 2);
  EXPECT_THAT(bands, ElementsAre(2));
  climbTo(10);
  EXPECT_THAT(bands, ElementsAre(2, 0));
}

// As the borders of land, clouds and the ground's pages do. The camera may stand where the last visit has left it.
TEST_F(LodTest, WhoStartsAfterItHearsOfTheFirstBand) {
  camera->setPosition({0, 100, 0});
  lods->Start();
  // Forgets what was told during Start. Band 2 has to be told in the frames after it, or those who
  // subscribe later would not learn where the camera is.
  bands.clear();
  frames(2);
  EXPECT_THAT(bands, ElementsAre(2));
}

// Those of the last world may be off.
TEST_F(LodTest, TheFirstBandHasItsShadows) {
  ShadowMananger::Instance()->RenderShadow(false);
  Start();
  EXPECT_TRUE(
      Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params()->supportsMainLightShadows);
}

TEST_F(LodTest, TheCityIsEditedFromNearHoweverHighTheWorldsCameraIs) {
  Start();
  climbTo(100);
  // This camera stands at 10, in band 0, while the world's stays at 100. Switching the mode there
  // and back therefore tells 0, then 2.
  Ref<engine::SceneObject> near = engine::createObject("editCityCamera");
  near->add<engine::Camera>()->transform()->setPosition({0, 10, 0});
  bands.clear();
  for (CamEnum mode : {CamEnum::EDITORCITYBUILDING, CamEnum::BIGWORLD}) {
    CameraManager::Instance()->LoadCamera(mode);
    CameraManager::Instance()->SetCameraVisible(true);
    frames(5);
  }
  EXPECT_THAT(bands, ElementsAre(0, 2));
}

// The camera rests in a band, or a zoom ends while its bands are still entered.
TEST_F(LodTest, ActorsHaveTheSizeOfWhereTheCameraRests) {
  Start();
  climbTo(35);
  float size = 0;
  for (auto [band, least] : {std::pair(0, 1.f), {1, 2.f}, {2, 3.f}}) {
    lods->InitScaleAction(band, ActorType::Monster, least, least + 1);
    lods->RegisterActionActor(band, ActorType::Monster,
                              [&](LodChangeBehaviourEnum, const auto& now) { size = now->Scale; });
  }
  // 35 is halfway from 20 to 50, so the size is halfway from 2 to 3. Further down, 125 is halfway
  // from 50 to 200 and gives 3.5, and the editor's camera at 10 gives 1.5 in band 0.
  EXPECT_FLOAT_EQ(size, 2.5f);
  // No frame runs between these heights, so the camera changes bands faster than the engine steps.
  // The last height alone must decide the size.
  for (float height : {10.f, 60.f, 90.f, 125.f}) {
    camera->setPosition({0, height, 0});
    lods->FollowCamera();
  }
  frames(5);
  EXPECT_FLOAT_EQ(size, 3.5f);
  engine::createObject("editCityCamera")
      ->add<engine::Camera>()
      ->transform()
      ->setPosition({0, 10, 0});
  CameraManager::Instance()->LoadCamera(CamEnum::EDITORCITYBUILDING);
  frames(5);
  EXPECT_FLOAT_EQ(size, 1.5f);
}

TEST_F(LodTest, ATreeBeginsAnewWithoutTheSizeAndTurnOfItsFormerLife) {
  Start();
  Ref<MapTreeManager> trees = MapTreeManager::Instance();
  for (int life = 0; life < 2; ++life) {
    Ref<MapTreeActor> tree;
    trees->SpwanTree(5, "oak", false, tree, false);
    EXPECT_EQ(tree->GetLocalScale().x, 1);
    EXPECT_EQ(tree->GetRotation(), engine::Quat::identity);
    // Leaves a size and a turn behind for the next round, in which a deleted tree may be handed
    // out again and has to look new.
    tree->SetLocalScale(engine::Vec3::one * 2);
    tree->SetLocalRotation(engine::fromEuler({0, 90, 0}));
    EXPECT_EQ(tree->GetForward(), engine::Vec3::right);
    tree->SetPosition({3, 0, 4}, false);
    tree->SetVisible(false);
    EXPECT_EQ(tree->GetPosition(), engine::Vec3(3, 0, 4));
    trees->DeleteTree(5, tree);
  }
}

// A glide ends with tiny steps, the more so the more frames a second has.
TEST_F(LodTest, TheShortestWayOntoABorderCountsOnceTheCameraRests) {
  Start();
  // The step from here is just 0.05 and must not be dropped as too small: it reaches 50, and a
  // climb to that border enters band 2.
  climbTo(49.95f);
  climbTo(50);
  EXPECT_EQ(lods->GetCurLodID(), 2);
}

TEST_F(LodTest, AZoomFromTheBorderOfTwoBandsMissesNone) {
  camera->setPosition({0, 60, 0});
  Start();
  // Bands 1 and 2 share the border at 50. Coming down to it enters the lower band, while a climb
  // to it enters the upper one.
  climbTo(50);
  EXPECT_EQ(lods->GetCurLodID(), 1);
  climbTo(250);  // climbs above all bands
  climbTo(100);
  EXPECT_EQ(lods->GetCurLodID(), 2);
}

TEST_F(LodTest, AKindKeepsItsLookFromBandToBand) {
  Start();
  EXPECT_TRUE(lods->IsActorVisible(5));
  EXPECT_FALSE(lods->IsActorVisible(6));
  Ref<MapTreeActor> tree;
  MapTreeManager::Instance()->SpwanTree(5, "oak", false, tree, false);
  tree->AdjustCurLod();
  frames(5);
  EXPECT_EQ(tree->LodAssetName(), "oak");
  climbTo(35);
  // No setting of the band names actor 6, so it starts visible.
  EXPECT_TRUE(lods->IsActorVisible(6));
  // The oak's setting for band 2 names the wood, so the same actor shows another model here and
  // gets its own back further down.
  climbTo(100);
  EXPECT_EQ(tree->LodAssetName(), "wood");
  EXPECT_TRUE(lods->IsActorVisible(6));
  climbTo(35);
  EXPECT_EQ(tree->LodAssetName(), "oak");
}

// The kind's size is the same for actors that have stood there all the time, and for those that
// have just come into view.
TEST_F(LodTest, AKindHasOneSizeWhereverTheCameraCameFrom) {
  auto plain = [](int band) {
    auto behaviour = New<LodChangeBehaviour>();
    behaviour->LodId = band;
    return behaviour;
  };
  auto grows = New<LodChangeScale>();
  grows->LodId = 1;
  grows->Min = 2;
  grows->Max = 4;
  auto bush = New<MapActorInfo>();
  bush->ATypeName = bush->PrefabName = "oak";
  bush->Id = 9;
  // One behaviour for each band, in their order. The bush grows in band 1 alone: above it the size
  // stays at the upper end, 4, and below it is the plain 1, both for a bush that was there before
  // and for one just planted.
  bush->LCBehaviour = {plain(0), grows, plain(2)};
  bush->LodResChangeHPDatas = {{0, LodResChangeLODLV::Defualt}};
  Ref<MapActor> kinds = MapConfigManager::Instance()->GetMapActor();
  kinds->MapActorInfos.push_back(bush);
  kinds->InitRunTimeData();
  Start();
  std::vector<float> sizes;
  auto plant = [&](const std::string& name) {
    Ref<MapTreeActor> tree;
    MapTreeManager::Instance()->SpwanTree(9, "oak", false, tree, false);
    tree->SetTargetName(name);
    tree->AdjustCurLod();
  };
  auto note = [&](const std::string& name) {
    sizes.push_back(engine::findObject(name)->transform()->localScale().x);
  };
  plant("first");
  for (float height : {100.f, 10.f}) {
    climbTo(height);
    std::string name = "at " + std::to_string(height);
    plant(name);
    note("first");
    note(name);
  }
  EXPECT_THAT(sizes, ElementsAre(4, 4, 1, 1));
}

TEST_F(LodTest, KindsWithoutABehaviourMayStandAnywhere) {
  Ref<MapActor> kinds = MapConfigManager::Instance()->GetMapActor();
  auto lake = New<MapActorInfo>();
  lake->ATypeName = lake->PrefabName = "lake";
  lake->Id = 7;
  // Put first, so that the kinds with behaviours come after one that has none and must still get
  // theirs.
  kinds->MapActorInfos.insert(kinds->MapActorInfos.begin(), lake);
  Start();
  climbTo(100);
  EXPECT_TRUE(lods->IsActorVisible(7));
  std::vector<std::string> replaced;
  for (int kind : {5, 6}) {
    auto tree = New<MapTreeActor>();
    tree->Start();
    tree->MapActorId = kind;
    tree->AdjustCurLod();
    replaced.push_back(tree->LastReplacePrefabName);
    tree->Destroy();
  }
  EXPECT_THAT(replaced, ElementsAre("wood", ""));
}

// A wood has stood for some of these trees, others had another size in their last life.
TEST_F(LodTest, ATreeNearTheGroundShowsItsFinestModelInItsOwnSize) {
  Start();
  Ref<MapTreeManager> trees = MapTreeManager::Instance();
  auto plant = [&](float size) {
    Ref<MapTreeActor> tree;
    trees->SpwanTree(5, "oak", false, tree, false);
    tree->SetTargetName("tree");
    // This size is the tree's own and ends up on the model, which is the child object. The size
    // that the kind has in a band is set on the parent instead.
    tree->SetLocalScale(engine::Vec3::one * size);
    tree->AdjustCurLod();
    frames(5);
    return tree;
  };
  auto model = [] { return engine::findObject("tree")->children().at(0); };
  Ref<MapTreeActor> tree = plant(3);
  for (float height : {35.f, 100.f, 35.f, 10.f}) climbTo(height);
  EXPECT_EQ(model()->name(), "oak(Clone)");
  EXPECT_EQ(model()->transform()->localScale().x, 3);
  tree->UpdateLod(1);  // this level's model never comes
  trees->DeleteTree(5, tree);
  // The deleted actor is handed out again, the very same object, and must show neither the level
  // last asked for nor the old size of 3.
  EXPECT_EQ(plant(1), tree);
  EXPECT_EQ(model()->name(), "oak(Clone)");
  EXPECT_EQ(model()->transform()->localScale().x, 1);
}

TEST_F(LodTest, WhatIsPlantedHighUpHasTheModelOfThatHeight) {
  Start();
  climbTo(35);  // the settings of this band don't mention woods
  // 35 lies between 30 and 60, in the second level of models. The oak has a file for that level;
  // the wood has none and shows the one model it has.
  for (auto [kind, model, shown] : {std::tuple(5, "oak", "oak_LOD1"), {6, "wood", "wood"}}) {
    auto tree = New<MapTreeActor>();
    tree->Start();
    tree->MapActorId = kind;
    tree->TargetName = model;
    tree->SetTargetName(model);
    tree->AdjustCurLod();
    frames(5);
    auto models = engine::findObject(model)->children();
    ASSERT_EQ(models.size(), 1) << model;
    EXPECT_EQ(models[0]->name(), std::string(shown) + "(Clone)");
    tree->Destroy();
  }
}

TEST_F(LodTest, TheNextVisitKnowsTheFilesOfAnUpdate) {
  auto hasCoarseWood = [] { return LodAdapterManager::Instance()->FilesOf("wood")[1].exists; };
  // Asks once before the file is written, so that the answer is already known to be no and End has
  // to make the manager look again.
  EXPECT_FALSE(hasCoarseWood());
  Write("Works/Resources/models/prefabs/wood_LOD1.asset", R"({"class": "Template"})");
  LodAdapterManager::Instance()->End();
  EXPECT_TRUE(hasCoarseWood());
}

TEST_F(LodTest, AModelStaysUntilTheNextOneStands) {
  Start();
  auto tree = New<MapTreeActor>();
  tree->Start();
  tree->MapActorId = 5;
  tree->TargetName = "oak";
  tree->SetTargetName("tree");
  tree->AdjustCurLod();
  frames(5);
  auto models = [&] {
    std::vector<std::string> names;
    for (const auto& child : engine::findObject("tree")->children()) names.push_back(child->name());
    return names;
  };
  EXPECT_THAT(models(), ElementsAre("oak(Clone)"));
  // Asks for the next model without running a frame, so the old one must still stand: otherwise
  // the tree would vanish until the load is done.
  tree->UpdateLod(1);
  EXPECT_THAT(models(), ElementsAre("oak(Clone)"));
  frames(5);
  EXPECT_THAT(models(), ElementsAre("oak_LOD1(Clone)"));
  // Two wishes in a row: the first must not come in late and leave a second child.
  tree->UpdateLod(0);
  tree->UpdateLod(1);  // the next level is wanted before the other one has come
  frames(5);
  EXPECT_THAT(models(), ElementsAre("oak_LOD1(Clone)"));
  tree->Destroy();
  frames(2);
}

// From afar as from near: neither an oak of a wood's size nor the other way round.
TEST_F(LodTest, WhatStandsUntilTheNextModelHasComeNeverGrows) {
  Start();
  Ref<MapTreeActor> tree;
  MapTreeManager::Instance()->SpwanTree(5, "oak", false, tree, false);
  tree->SetTargetName("tree");
  tree->AdjustCurLod();
  frames(5);
  std::vector<std::string> seen;
  auto look = [&] {
    auto place = engine::findObject("tree")->transform();
    seen.push_back(place->child(0)->name() + " " +
                   std::to_string(place->localScale().x).substr(0, 3));
  };
  look();
  // One look comes before the frames and one after them. Right after the jump the oak must keep
  // its 1.5, since 4.0, the upper end of band 1, is meant for the wood and would make the oak
  // shoot up. Model and size then change together.
  for (float height : {100.f, 10.f}) {
    camera->setPosition({0, height, 0});
    lods->FollowCamera();
    look();
    frames(5);
    look();
  }
  // The oak is still in memory as the camera comes back.
  EXPECT_THAT(seen, ElementsAre("oak(Clone) 1.5", "oak(Clone) 1.5", "wood(Clone) 4.0",
                                "oak(Clone) 1.5", "oak(Clone) 1.5"));
}

TEST_F(LodTest, NobodyKeepsAnActorThatHasChangedItsKind) {
  auto tree = New<LodRActor>();
  tree->Start();
  tree->CurMapActorId(5);
  tree->LodAssetName("oak");
  tree->LodAvailable(true);
  tree->CurMapActorId(6);
  tree->Destroy();
  // The exchange empties tree, and the reference it returns dies with the statement. The weak one
  // stays filled only if the actor is still held elsewhere, for example under its first kind, 5.
  Weak<LodRActor> watched = std::exchange(tree, none);
  EXPECT_FALSE(watched);
}

TEST_F(LodTest, UpAndDownWithinAMomentEndsWhereItBegan) {
  Start();
  Ref<MapTreeActor> tree;
  MapTreeManager::Instance()->SpwanTree(5, "oak", false, tree, false);
  tree->SetTargetName("tree");
  tree->AdjustCurLod();
  frames(5);
  camera->setPosition({0, 100, 0});
  // Band 2 calls for the wood, but no frame passes before the camera is back. The wood must then
  // neither replace the oak nor stand beside it.
  lods->FollowCamera();
  climbTo(10);
  frames(5);
  EXPECT_EQ(lods->GetCurLodID(), 0);
  EXPECT_EQ(LodAdapterManager::Instance()->CurResLodId(), 0);
  auto models = engine::findObject("tree")->children();
  ASSERT_EQ(models.size(), 1);
  EXPECT_EQ(models[0]->name(), "oak(Clone)");
}

TEST_F(LodTest, ASubscriberThatFailsHoldsNobodyUp) {
  Start();
  lods->InitScaleAction(1, ActorType::Castle, 1, 3);
  int told = 0;
  engine.expectError("a castle without a model");
  // Fails when told of the size. It subscribed first, so the two messages to the second subscriber
  // and the news of band 1 show that its failure has stopped neither.
  lods->RegisterActionActor(1, ActorType::Castle,
                            [](LodChangeBehaviourEnum kind, const Ref<ActionReslut>&) {
                              if (kind == LodChangeBehaviourEnum::SCALE)
                                throw engine::Error("a castle without a model");
                            });
  lods->RegisterActionActor(1, ActorType::Castle,
                            [&](LodChangeBehaviourEnum, const Ref<ActionReslut>&) { ++told; });
  climbTo(35);
  EXPECT_EQ(told, 2);
  EXPECT_THAT(bands, ElementsAre(0, 1));
}

TEST_F(LodTest, ADiveTellsItsTargetFirstAndTheRestNotAtAll) {
  climbTo(100);
  Start();
  bands.clear();
  // The band of the goal is told as the dive begins, with the camera still at 100. The arrival at
  // 30 then adds no message.
  dive(30, true);
  EXPECT_THAT(bands, ElementsAre(1));
  EXPECT_EQ(lods->GetCurLod()->Id, 1);
  camera->setPosition({0, 30, 0});
  dive(30, false);
  frames(5);
  EXPECT_THAT(bands, ElementsAre(1));
  dive(10, true);
  // The goal at 10 had band 0 told, but the camera never left 30, so the next frame tells band 1
  // again.
  dive(40, false, true);  // the dive is stopped where the camera was
  frames(1);
  EXPECT_THAT(bands, ElementsAre(1, 0, 1));
  climbTo(100);
  EXPECT_EQ(bands.back(), 2);
}

TEST_F(LodTest, WhoHeardOfADiveThatTheWorldDidNotFollowIsPutRight) {
  Start();
  climbTo(35);
  // While this is set, the band told by the dive stands, though the camera stays at 35. Once it is
  // cleared, the next frames tell band 1, where the camera really is.
  lods->IsIgnoreUpdateMessage = true;  // a picture of another place is made
  dive(100, true);
  dive(100, false);
  frames(2);
  EXPECT_EQ(bands.back(), 2);
  lods->IsIgnoreUpdateMessage = false;
  frames(2);
  EXPECT_EQ(bands.back(), 1);
}

TEST_F(LodTest, MovingActorsSubscribeToTheirKind) {
  Start();
  lods->InitScaleAction(1, ActorType::Castle, 1, 3);
  std::vector<float> scales;
  // The id is needed to unsubscribe. 0 stands for a subscription that failed, as at the end of
  // this test.
  int id = lods->RegisterActionActor(1, ActorType::Castle,
                                     [&](LodChangeBehaviourEnum, const Ref<ActionReslut>& result) {
                                       scales.push_back(result->Scale);
                                     });
  EXPECT_NE(id, 0);
  climbTo(35);
  // Halfway through band 1 the size is 1 + (35 - 20) / 30 * 2 = 2.
  EXPECT_THAT(scales, ElementsAre(1, testing::FloatEq(2)));
  lods->UnregisterActionActor(1, ActorType::Castle, id);
  climbTo(45);
  EXPECT_EQ(scales.size(), 2);
  engine.expectError("RegisterActionActor failed lodId:0, lodActorType:Monster");
  EXPECT_EQ(lods->RegisterActionActor(0, ActorType::Monster, none), 0);
}

}  // namespace
}  // namespace client
