/*
 * Checks what can be seen of a building while it is built, hit, lit, given another model or joined
 * by an effect, and that its shadow is drawn anew. The class spawns one house, lets two seconds
 * pass for its model to come, and keeps that model's renderer. Tests change the house, let steps
 * go by, and read shader values from the renderer's block, or shader and queue from its shared
 * material. A test that turns to another model has to set renderer first, since value reads from
 * whatever it holds.
 */
#include "client/city/buildings/build_manifest.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/shadow_mananger.h"
#include "engine/frame/time.h"
#include "tests/city/building_fixture.h"

namespace client {
namespace {

using engine::Color;
using engine::Vec4;

// A test of one house that has its model.
class BuildingLooksTest : public BuildingTest {
 protected:
  BuildingLooksTest() {
    house = spawn(1, {});
    run(20);
    renderer = model(1)->get<engine::Renderer>();
  }
  template <class T = float>
  T value(const char* name) const {
    engine::ShaderValues values;
    renderer->getBlock(values);
    return values.get<T>(name);
  }
  std::string shader() const { return renderer->sharedMaterial()->shader()->name(); }
  int queue() const { return renderer->sharedMaterial()->queue(); }

  Ref<LCityBuilding> house;
  Ref<engine::Renderer> renderer;
};

TEST_F(BuildingLooksTest, ABuildingSiteGrowsUntilItsTimeIsOver) {
  house->BeginBuildingUpDate("City/House", "City/Site", 5, 10, true);
  EXPECT_EQ(shader(), "City/Site");
  EXPECT_EQ(queue(), 3600);
  run(20);
  // The site starts with 5 of 10 seconds gone; 20 steps add 2, which makes 7 / 10.
  EXPECT_NEAR(value("_Progress"), 0.7f, 0.01f);
  EXPECT_EQ(value("_ModelHeight"), 2);
  // The building site keeps its order of drawing until it ends.
  house->ChangeBuildingRenderQueue(false);
  EXPECT_EQ(queue(), 3600);
  run(40);
  // By now 5 + 2 + 4 = 11 seconds have gone, and the progress stops at 1.
  EXPECT_EQ(value("_Progress"), 1);
  house->BeginBuildingDowngrade("City/House", "City/Site", 5, 10, true);
  EXPECT_EQ(value("_VertexMotion"), 1);
  house->ResetBuildingUpdate();
  EXPECT_EQ(shader(), "City/House");
  EXPECT_EQ(queue(), 2000);
  engine.expectError("There is no shader City/Missing");
  house->BeginBuildingUpDate("City/House", "City/Missing", 5, 10, false);
  // Without the site's shader the building keeps its own and looks finished, with a progress of 1.
  EXPECT_EQ(shader(), "City/House");
  EXPECT_EQ(value("_Progress"), 1);
  house->SetBuildingScale(3);
  run(1);
  EXPECT_EQ(value("_ModelHeight"), 12);
  house->ResetBuildingUpdate();
  EXPECT_EQ(queue(), 2000);
}

TEST_F(BuildingLooksTest, ItsShadowIsDrawnAnewWheneverItLooksDifferent) {
  const std::string scaffold = "models/prefabs/tower";
  auto shadows = ShadowMananger::Instance();
  auto request = Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
  // The changes run in this order on the same house, so the scaffold is put up before it goes.
  const std::vector<std::pair<const char*, std::function<void()>>> changes{
      {"another model", [&] { house->BuildingLevelUP(1, 2); }},
      {"a turn", [&] { house->SetBuildingRotate(45); }},
      {"another size", [&] { house->SetBuildingScale(2); }},
      {"another place", [&] { house->ChangeBuildingIndex(1600, true); }},
      {"a part", [&] { house->SetBuildingTransVisiable("flag", false); }},
      {"without a shadow", [&] { house->SetBuildingHideShadow(true); }},
      {"elsewhere",
       [&] {
         house->SetCurPosition({1, 0, 1}, false);
       }},
      {"a scaffold", [&] { house->SetBuildStaging(true, scaffold, 1, false, 0); }},
      {"which goes", [&] { house->SetBuildStaging(false, scaffold, 1, false, 0); }},
      {"and comes back", [&] { house->SetBuildStaging(true, scaffold, 1, false, 0); }},
  };
  for (const auto& [name, change] : changes) {
    // Valid takes the request away when it is asked. The result is dropped here, so that the
    // request of the former change can't pass for one of the next.
    request->Valid();  // the last request is answered
    change();
    run(20);
    EXPECT_TRUE(request->Valid()) << name;
  }
}

// The shader comes when the site has ended, or when the building has.
TEST_F(BuildingLooksTest, AShaderThatComesTooLateChangesNothing) {
  // Keeps the callback in the global Arrived instead of loading anything, so that the test decides
  // when the shader comes.
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.ResManager, "AsynLoadShader", function(_, name, arrived) Arrived = arrived end))");
  auto arrive = [&] {
    auto arrived = Global<Delegate<void(Ref<engine::Shader>)>>("Arrived");
    arrived(engine::Shader::find("City/Site"));
  };
  house->BeginBuildingUpDate("City/House", "City/Site", 5, 10, true);
  house->ResetBuildingUpdate();
  arrive();
  EXPECT_EQ(shader(), "City/House");
  house->BeginBuildingUpDate("City/House", "City/Site", 5, 10, true);
  buildings->DeleteCityBuilding(1);
  house = spawn(2, {});
  // The new building has taken over the renderer of the deleted one. With another renderer the
  // check below would prove nothing.
  ASSERT_EQ(model(2)->get<engine::Renderer>(), renderer);
  arrive();
  EXPECT_EQ(shader(), "City/House");
  // A shader that comes in time is used, so the checks above don't pass merely because arrive has
  // no effect.
  house->BeginBuildingUpDate("City/House", "City/Site", 5, 10, true);
  arrive();
  EXPECT_EQ(shader(), "City/Site");
}

TEST_F(BuildingLooksTest, AHitFlashesAndEndsWhenItIsWeakest) {
  renderer->sharedMaterial()->set("_EmissionColor", Vec4{1, 2, 3, 4});
  house->OnBuildingHit(true, 0.1f, true);
  EXPECT_EQ(value<Color>("_FresnelColor"), GameDefine::CITY_HIT_COLOR);
  EXPECT_EQ(value<Vec4>("_EmissionColor"), Vec4());
  run(4);
  // The flash swings with cos(4 * t): after 0.4 seconds that is cos(1.6), about -0.03, so alpha is
  // about 0.49. It is weakest at pi / 4, about 0.785 seconds. Though a hit of 0.1 seconds was
  // asked for, it ends there, after a step of 0.385 more.
  EXPECT_NEAR(value<Color>("_FresnelColor").a, 0.5f + 0.5f * std::cos(1.6f), 0.01f);
  engine.step(0.385);
  buildings->Tick(0.385f);
  EXPECT_EQ(value("_Fresnel"), 0);
  EXPECT_EQ(value<Vec4>("_EmissionColor"), Vec4(1, 2, 3, 4));
}

TEST_F(BuildingLooksTest, AHitIsOverInTimeAlsoInLongFrames) {
  house->OnBuildingHit(true, 0.1f, false);
  // No step falls on the weakest moment at 0.785 seconds: they go from 0.7 to 0.8, where the flash
  // would be growing again. The hit has to end once that moment has passed.
  run(8);
  EXPECT_EQ(value("_Fresnel"), 0);
}

TEST_F(BuildingLooksTest, ANewHitLastsThoughTheFormerOneIsEnding) {
  house->OnBuildingHit(true, 0.1f, false);
  // After 0.2 seconds the first hit has outlasted its 0.1 but is still fading. The second has to
  // call off that ending, and after two of its three seconds it still shows.
  run(2);
  house->OnBuildingHit(true, 3, false);
  run(20);
  EXPECT_EQ(value("_Fresnel"), 1);
}

TEST_F(BuildingLooksTest, AHitIsOverWhenTheModelForAnotherHeightComes) {
  Ref<LCityBuilding> keep = spawn(2, {.index = 1520, .main = true});
  run(10);
  keep->OnBuildingHit(true, 0.1f, false);
  run(100);
  keep->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::ONCHANGEBUILDMODEL), {false});
  Ref<RBuildingView> afar = buildings->GetRBuilding(2)->worldLodBuilding;
  for (int i = 0; i < 20 && !afar->GetRoot(); ++i) run(1);
  renderer = afar->GetRoot()->get<engine::Renderer>();
  EXPECT_EQ(value("_Fresnel"), 0);
}

TEST_F(BuildingLooksTest, AfterADarkHitEachPartGlowsAsBefore) {
  ModelParts parts;
  // The two parts glow differently, so one glow remembered for both would give one of them the
  // wrong value back.
  for (float glow : {1.0f, 2.0f}) {
    auto part = engine::createObject("part")->add<engine::MeshRenderer>();
    part->setSharedMaterial(New<engine::Material>());
    part->sharedMaterial()->set("_EmissionColor", Vec4{glow, 0, 0, 1});
    parts.Add(part, 0);
  }
  HitFlash flash;
  flash.Begin(0, true);
  flash.Show(parts);
  flash.End(parts, true);
  for (const auto& part : parts.looks) {
    Ref<engine::Renderer> renderer = part->entityRender();
    EXPECT_EQ(renderer->blockNumber("_Fresnel"), 0);
    engine::ShaderValues values;
    renderer->getBlock(values);
    EXPECT_EQ(values.get<Vec4>("_EmissionColor"),
              renderer->sharedMaterial()->get<Vec4>("_EmissionColor"));
  }
}

TEST_F(BuildingLooksTest, ItsLightsGoOutWhileTheyAreBanned) {
  Ref<engine::Light> light = model(1)->get<engine::Light>();
  EXPECT_EQ(light->layers, 1);
  EXPECT_EQ(value("_Night"), 1);
  castles->bBanBuildingLight = true;
  // The light waits for one second, and _Night fades after that. So at 0.9 seconds the light is
  // still on, at 1.6 it is off with _Night about half way, and at 2.6 _Night is 0.
  house->SetBuildingLight(false, 1);
  run(9);
  EXPECT_EQ(light->layers, 1);
  run(7);
  EXPECT_EQ(light->layers, 0);
  EXPECT_NEAR(value("_Night"), 0.5f, 0.21f);
  run(10);
  EXPECT_EQ(value("_Night"), 0);
  castles->bBanBuildingLight = false;
  house->SetBuildingLight(true, 0);
  house->SetBuildingLight(false, 1);  // of two wishes for the light the later one counts
  house->SetBuildingLight(true, 0);
  run(30);
  EXPECT_EQ(light->layers, 1);
  root->object()->setActive(false);  // while nobody sees the house, its lights change at once
  castles->bBanBuildingLight = true;
  // Again a delay of one second is given, but no step passes before the checks, so it must not
  // count here.
  house->SetBuildingLight(false, 1);
  EXPECT_EQ(light->layers, 0);
  EXPECT_EQ(value("_Night"), 0);
}

TEST_F(BuildingLooksTest, ALargerModelStaysDarkThoughTheLastOneWasLightingUp) {
  house = spawn(2, {.index = 1520});
  // After half a second the first model is still lighting up, so the ban and the new model come in
  // the middle of that.
  run(5);
  castles->bBanBuildingLight = true;
  house->ChangeBuildingModel(2);
  run(30);
  renderer = model(2)->get<engine::Renderer>();
  EXPECT_EQ(value("_Night"), 0);
}

TEST_F(BuildingLooksTest, ItsNextModelIsLitAsTheLastOneWas) {
  auto isLit = [&](const Ref<engine::SceneObject>& shown) {
    renderer = shown->get<engine::Renderer>();
    return value("_Night") == 1 && shown->get<engine::Light>()->layers == 1;
  };
  // A weak reference turns null once the old model is gone, which ends the loop below; from then
  // on model(1) is the new one.
  Weak<engine::SceneObject> former = model(1);
  house->ChangeBuildingModel(2);
  while (former) run(1);
  EXPECT_TRUE(isLit(model(1)));

  Ref<LCityBuilding> keep = spawn(2, {.index = 1520, .main = true});
  run(20);
  castles->citylodStates = static_cast<int>(LodChangeStates::LeMax);
  keep->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::ONCHANGEBUILDMODEL), {false});
  Ref<RBuildingView> fromAfar = buildings->GetRBuilding(2)->worldLodBuilding;
  while (!fromAfar->GetRoot()) run(1);
  EXPECT_TRUE(isLit(fromAfar->GetRoot()));
}

TEST_F(BuildingLooksTest, AnEffectFollowsItsBuildingOverAllOthers) {
  std::string path = "models/prefabs/smoke";
  house->PlayBuildingEffect(path, Vec3::one);
  // One effect shows, with the size that was wanted last.
  house->PlayBuildingEffect(path, Vec3::one * 3);
  run(10);
  Ref<engine::SceneObject> root = model(1)->parent();
  ASSERT_EQ(root->children().size(), 2u);
  Ref<engine::SceneObject> holder = root->children().back();
  auto smoke = holder->children().front()->get<engine::Renderer>();
  EXPECT_EQ(smoke->transform()->localScale(), Vec3::one * 3);
  house->ChangeBuildingRenderQueue(true);
  EXPECT_EQ(smoke->sharedMaterial()->queue(), 3600);
  house->SetBuildSpace({4, 6});
  constexpr float cell = GameDefine::CITY_PER_GRIDE_LENGTH;
  Vec3 place = smoke->transform()->position() - root->transform()->position();
  // The effect stands in the middle of the building's space: half of 4 by 6 cells is 2 by 3.
  EXPECT_LT(engine::distance(place, {2 * cell, 0, 3 * cell}), 1e-3f);
  house->StopBuildingEffect(path);
  // Stopping hides the holder but keeps it, so playing the effect again shows it at once, without
  // a step in between.
  EXPECT_FALSE(holder->active());
  house->PlayBuildingEffect(path, Vec3::one * 2);
  EXPECT_TRUE(holder->active());
  EXPECT_EQ(smoke->transform()->localScale(), Vec3::one * 2);
  engine.expectError("Failed to load asset object");
  house->PlayBuildingEffect("models/prefabs/nothing", Vec3::one);
  run(10);
  buildings->DeleteCityBuilding(1);
  run(1);
  // The model alone is left under the root; nothing remains of either effect.
  EXPECT_EQ(root->children().size(), 1u);
}

TEST_F(BuildingLooksTest, AnEffectThatBeginsWhileTheCastleIsSeenFromAfarShowsInTheCity) {
  castles->citylodStates = static_cast<int>(LodChangeStates::LeMax);
  Ref<LCityBuilding> castle = spawn(2, {.main = true});
  castle->PlayBuildingEffect("models/prefabs/smoke", Vec3::one);
  castle->PlayBuildingEffect("models/prefabs/house", Vec3::one);
  // Stopped before it could show, this effect must not come up later together with the smoke.
  castle->StopBuildingEffect("models/prefabs/house");
  run(10);
  Ref<engine::Transform> root = node(2)->transform()->find("model");
  // That one child is the model for the far view; the smoke waits until the castle is seen from
  // near.
  EXPECT_EQ(root->childCount(), 1);
  castles->citylodStates = static_cast<int>(LodChangeStates::LeMaxExpandCity);
  castle->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::ONCHANGEBUILDMODEL), {true});
  run(20);
  ASSERT_EQ(root->childCount(), 3);  // the root has both models
  // The third child is the holder of the smoke, which has been loaded into it by now.
  EXPECT_EQ(root->child(2)->childCount(), 1);
}

}  // namespace
}  // namespace client
