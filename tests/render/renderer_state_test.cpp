/*
 * Checks what several owners do to the state of a renderer, mostly one wall with a stone material.
 * RenderEntity changes its material and shadows for a while and has to restore them,
 * TelmQualityFeature sets layers and shadows by quality level, and LightMapReferences brings a
 * scene's light, fog and water and takes them away again. The difficult cases are those where
 * owners overlap: a level that changes while shadows are hidden, a renderer that is destroyed, or
 * one scene that leaves after the next has come.
 */
#include "client/render/renderers/light_map_references.h"
#include "client/render/renderers/mesh_renderer_lightmap_data.h"
#include "client/render/renderers/render_entity.h"
#include "client/render/shadows/per_object_shadow_helper.h"
#include "client/scene/camera_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "engine/graphics/camera_settings.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

class RendererStateTest : public ClientTest {
 protected:
  RendererStateTest() {
    auto shader = New<engine::Shader>();
    shader->shader = "Stone";
    stone = New<engine::Material>(shader);
    wall->setSharedMaterial(stone);
  }

  // A model that looks different at each level.
  Ref<TelmQualityFeature> AddFeature() {
    // The model sleeps until its lists are filled and the wall hangs below it, so that waking
    // finds both.
    Ref<engine::SceneObject> model = engine::createAsleep("model");
    auto feature = model->add<TelmQualityFeature>();
    // One entry per level, with Low first, High third and Ultimate last. The 0 for Low isn't used
    // as a layer: the tests see 1 on the wall at that level.
    feature->RenderLayer = {0, 2, 4, 8};
    feature->CastShadow = {false, false, true, true};
    feature->ReceiveShadow = {false, true, true, true};
    wall->transform()->setParent(model->transform());
    engine::wakeTree(model);
    return feature;
  }

  // Initialised before the constructor's body, which gives it the stone material.
  Ref<engine::Renderer> wall = engine::createObject("wall")->add<engine::MeshRenderer>();
  Ref<engine::Material> stone;
};

TEST_F(RendererStateTest, TheSharedMaterialComesBackAfterTheLastChange) {
  // The 100 is added to the queue of the shared material while the queue is changed.
  auto entity = New<RenderEntity>(wall, 100);
  auto glass = New<engine::Shader>();
  glass->queue = 3000;

  entity->ChangeRenderQueue(true);
  EXPECT_FALSE(wall->receivesShadows);
  entity->EnableKeyWord("_GLOW", true);
  entity->ChangeRenderShader(glass, true);
  // 2000 of the stone plus 100. The queue of the new shader, 3000, must not replace it, though the
  // shader itself does change.
  EXPECT_EQ(wall->sharedMaterial()->queue(), 2100);
  EXPECT_EQ(wall->sharedMaterial()->shader(), glass);
  entity->ChangeRenderQueue(false);
  EXPECT_TRUE(wall->receivesShadows);
  EXPECT_EQ(wall->sharedMaterial()->queue(), 2000);
  entity->ChangeRenderShader(none, false);
  EXPECT_EQ(wall->sharedMaterial()->shader(), stone->shader());
  // Queue and shader are back, but the keyword is still on, so the wall keeps its own copy.
  EXPECT_NE(wall->sharedMaterial(), stone);
  EXPECT_TRUE(wall->sharedMaterial()->keyword("_GLOW"));
  entity->EnableKeyWord("_GLOW", false);
  // With the last change undone, the very material shared before returns, not an equal copy. Its
  // queue is still 2000, because the changes were made to the copy only.
  EXPECT_EQ(wall->sharedMaterial(), stone);
  EXPECT_EQ(stone->queue(), 2000);
}

TEST_F(RendererStateTest, AMissingShaderChangesNothing) {
  auto entity = New<RenderEntity>(wall, 100);
  entity->ChangeRenderShader(none, true);
  // Neither a missing shader nor the undoing of a change that was never made may leave a copy
  // behind.
  entity->ChangeRenderShader(New<engine::Shader>(), false);
  EXPECT_EQ(wall->sharedMaterial(), stone);
}

TEST_F(RendererStateTest, ATransparentCopyIsMadeOnce) {
  auto entity = New<RenderEntity>(wall, 100);
  entity->CheckTransparentMat();
  Ref<engine::Material> copy = wall->sharedMaterial();
  EXPECT_EQ(copy->queue(), 3000);
  EXPECT_EQ(copy->get<int>("_SrcBlend"), 5);
  EXPECT_EQ(copy->get<int>("_DstBlend"), 10);
  // Puts the stone back by hand. The second check must neither make another copy nor bring the
  // first one back.
  wall->setSharedMaterial(stone);
  entity->CheckTransparentMat();
  EXPECT_EQ(wall->sharedMaterial(), stone);
}

TEST_F(RendererStateTest, ADestroyedRendererIsLeftAlone) {
  // One entity loses its renderer after it was made, the other never had one. Both must get
  // through every call below without touching a renderer.
  auto entity = New<RenderEntity>(wall, 100), empty = New<RenderEntity>(none, 100);
  engine::destroyNow(wall->object());
  for (const auto& one : {entity, empty}) {
    one->ChangeRenderQueue(true);
    one->ChangeRenderShader(New<engine::Shader>(), true);
    one->EnableKeyWord("_GLOW", true);
    one->ChangeRenderShadowPass(true);
    one->CheckTransparentMat();
    one->ResetShareMat();
    EXPECT_FALSE(one->IsTelmQualityFeature());
  }
}

// Such as a roof, in whose place the walls below cast the shadow.
TEST_F(RendererStateTest, ItGetsBackOnlyTheShadowsThatItHad) {
  for (bool had : {true, false}) {
    // Set before the entity is made, so that these are the values it finds and has to restore.
    wall->castsShadows = wall->receivesShadows = had;
    auto look = New<RenderEntity>(wall, 100);
    for (bool hides : {true, false}) {
      look->HideShadow(hides);
      look->ChangeRenderQueue(hides);
      // After hiding, both shadows are off. After showing, they equal had, so a wall that had none
      // before must not gain any.
      EXPECT_EQ(wall->castsShadows, had && !hides);
      EXPECT_EQ(wall->receivesShadows, had && !hides);
    }
  }
}

TEST_F(RendererStateTest, ShadowsOfABetterQualityStay) {
  Ref<GameQuality> quality = GameQuality::Instance();
  AddFeature();
  for (bool isAmid : {false, true}) {  // the quality changes before the look does, or meanwhile
    // At Low the feature switches both shadows off, and the entity is made in that state. High
    // allows both, so restoring what was found at the start would be wrong here.
    quality->SwitchLevel(QualityLevel::Low);
    auto look = New<RenderEntity>(wall, 100);
    if (!isAmid) quality->SwitchLevel(QualityLevel::High);
    look->HideShadow(true);
    look->ChangeRenderQueue(true);
    // In the first round the level is High already and this only repeats it. In the second the
    // level changes while the shadows are hidden, and the later restoring must give way to it.
    quality->SwitchLevel(QualityLevel::High);
    look->HideShadow(false);
    look->ChangeRenderQueue(false);
    EXPECT_TRUE(wall->castsShadows && wall->receivesShadows) << isAmid;
  }
}

TEST_F(RendererStateTest, AModelFollowsTheQualityLevel) {
  Ref<GameQuality> quality = GameQuality::Instance();
  quality->SwitchLevel(QualityLevel::Low);
  Ref<TelmQualityFeature> feature = AddFeature();
  EXPECT_EQ(wall->renderingLayers, 1);
  EXPECT_FALSE(wall->castsShadows);
  quality->SwitchLevel(QualityLevel::High);
  EXPECT_EQ(wall->renderingLayers, 4);
  EXPECT_TRUE(wall->castsShadows);

  wall->renderingLayers = 32;  // the layer that the wall's shadow pass wants
  quality->SwitchLevel(QualityLevel::High);
  // Choosing the same level again doesn't write the layers, so the 32 set by somebody else
  // survives. ForeUpdateCurQuality writes them regardless and brings back the 4.
  EXPECT_EQ(wall->renderingLayers, 32);
  feature->ForeUpdateCurQuality();
  EXPECT_EQ(wall->renderingLayers, 4);

  // While disabled, the feature misses the change to Ultimate and the wall stays at 4. Enabling it
  // catches up to 8.
  feature->setEnabled(false);
  quality->SwitchLevel(QualityLevel::Ultimate);
  EXPECT_EQ(wall->renderingLayers, 4);
  feature->setEnabled(true);
  EXPECT_EQ(wall->renderingLayers, 8);
  engine::destroyNow(wall->object());
  // The feature still counts the destroyed wall among its model, and the change of level must pass
  // over it.
  quality->SwitchLevel(QualityLevel::Low);
}

TEST_F(RendererStateTest, AModelShowsItsFirstLevelToo) {
  // Chosen before the model exists, so no change follows that could set the look; waking alone has
  // to do it.
  GameQuality::Instance()->SwitchLevel(QualityLevel::High);
  AddFeature();
  EXPECT_EQ(wall->renderingLayers, 4);
}

TEST_F(RendererStateTest, AModelWithoutRenderersGetsItsLookOnceItHasSome) {
  Ref<TelmQualityFeature> feature = engine::createObject("empty")->add<TelmQualityFeature>();
  // The same layer for every level, so the result doesn't depend on the current one.
  feature->RenderLayer = {16, 16, 16, 16};
  feature->Refresh();
  // There is no level 7 in the four entries and no renderer to change, so this must do nothing.
  feature->UpdateFeature(7, true);
  wall->transform()->setParent(feature->transform());
  // The wall came after Refresh, so the feature has to look for renderers again here.
  feature->UpdateCurQuality(false);
  EXPECT_EQ(wall->renderingLayers, 16);
}

TEST_F(RendererStateTest, ALevelBringsItsLightAndTakesItAway) {
  GameQuality::Instance()->SwitchLevel(QualityLevel::Low);
  engine::sceneLook().ambient = engine::SceneLook::Ambient::Gradient;  // the world's light
  // Asleep until all fields are set, since the light is applied as the scene wakes and steps.
  Ref<engine::SceneObject> scene = engine::createAsleep("scene");
  auto look = scene->add<LightMapReferences>();
  auto light = engine::createObject("sun")->add<engine::Light>();
  light->transform()->setEulerAngles({50, 20, 0});
  look->textures = {New<engine::Texture>(), New<engine::Texture>()};
  look->fog = look->activeWater = true;
  look->ambientMode = engine::SceneLook::Ambient::Flat;
  look->mainLight = light;
  look->_tempRT = engine::RenderTexture::temporary({64, 64});
  wall->transform()->setParent(scene->transform());
  auto place = wall->object()->add<MeshRendererLightmapData>();
  place->meshRenderer = wall;
  place->LightmapIndex = 1;
  place->LightmapScaleOffset = {0.5f, 0.5f, 0.25f, 0};
  // It gets no meshRenderer, and is expected to switch itself off.
  auto lost = wall->object()->add<MeshRendererLightmapData>();
  engine::wakeTree(scene);
  engine.step();

  const engine::SceneLook& now = engine::sceneLook();
  ASSERT_EQ(now.lightmaps.size(), 2u);
  // Each texture makes one lightmap, at the same index; the wall below refers to the second one.
  EXPECT_EQ(now.lightmaps[1].shadowMask, look->textures[1]);
  EXPECT_TRUE(now.fog);
  EXPECT_EQ(now.ambient, engine::SceneLook::Ambient::Flat);
  EXPECT_EQ(wall->lightmap, 1);
  EXPECT_EQ(wall->lightmapPlace, place->LightmapScaleOffset);
  EXPECT_FALSE(lost->enabled());
  EXPECT_EQ(PerObjectShadowHelper::Instance()->mainLightDirection, (engine::Vec3{50, 20, 0}));
  auto level = Vorn::ShootingGame::ShootGameManager::Instance();
  EXPECT_FALSE(level->ActiveWater);  // the phone is too weak for water
  GameQuality::Instance()->SwitchLevel(QualityLevel::Normal);
  // The water wish was kept while the level was Low, so a better level turns it on without the
  // scene being loaded again.
  EXPECT_TRUE(level->ActiveWater);

  engine::destroyNow(scene);
  // The light from before the scene returns, along with empty lightmaps and no fog.
  EXPECT_EQ(now.ambient, engine::SceneLook::Ambient::Gradient);
  EXPECT_TRUE(now.lightmaps.empty());
  EXPECT_FALSE(now.fog);
}

TEST_F(RendererStateTest, TheNextLevelKeepsItsLightWhenTheLastOneGoes) {
  auto last = engine::createObject("last")->add<LightMapReferences>();
  last->activeWater = true;
  engine.step();
  EXPECT_TRUE(
      Vorn::ShootingGame::ShootGameManager::Instance()->ActiveWater);  // water needs no lightmaps
  auto next = engine::createObject("next")->add<LightMapReferences>();
  next->textures = {New<engine::Texture>(), New<engine::Texture>()};
  next->fog = true;
  engine.step();
  // The older scene goes when the newer one has already set its light. Clearing up now must leave
  // the two lightmaps and the fog of the newer one.
  engine::destroyNow(last->object());
  EXPECT_EQ(engine::sceneLook().lightmaps.size(), 2u);
  EXPECT_TRUE(engine::sceneLook().fog);
}

TEST_F(RendererStateTest, WaterIsAFeatureOfTheLevelsCamera) {
  auto look = engine::createObject("scene")->add<LightMapReferences>();
  look->SetWaterSetting(true);  // there is no camera yet
  EXPECT_TRUE(Vorn::ShootingGame::ShootGameManager::Instance()->ActiveWater);
  engine::createObject("Main Camera", engine::createObject("camera"))->add<engine::Camera>();
  Ref<CameraManager> cameras = CameraManager::Instance();
  cameras->LoadCamera(CamEnum::BIGWORLD);
  // Repeated because the first call had no camera whose features it could change; it only noted
  // the wish in the level's manager.
  look->SetWaterSetting(true);
  auto settings = cameras->GetCurCamera()->object()->get<engine::CameraSettings>();
  // Only the bit with the value 8 is compared, so the other features of the camera may have any
  // state.
  EXPECT_EQ(settings->features & 8, 8u);
  look->SetWaterSetting(false);
  EXPECT_EQ(settings->features & 8, 0u);
}

}  // namespace
}  // namespace client
