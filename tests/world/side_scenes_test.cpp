// The battle of cards, and the cameras of the battle on a level's map and of the city editor.
#include "client/assets/held_asset.h"
#include "client/castles/castle_manager.h"
#include "client/presentation/sound/audio_listener_manager.h"
#include "client/shell/game.h"
#include "client/ui/panels/over_mask_ui_camera.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/side/card_camera_helper.h"
#include "client/world/scene/side/card_map_data.h"
#include "client/world/scene/side/card_skill_action_config.h"
#include "engine/media/audio.h"
#include "engine/scene/physics.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

using engine::SceneObject;
using testing::ElementsAre;

// Builds the cameras that the modes look for, enters a mode through the facade, moves fingers and
// notes the numbers of the events that the rules hear. Some tests put a hook of their own in place
// of this one, and heard then stays empty.
class SideScenesTest : public CameraTest {
 protected:
  // The strike names its actions by path, so loading it has to bring the other two. The actions
  // leave out most fields, which lets the last test see the defaults.
  SideScenesTest()
      : CameraTest({
            {"Works/Resources/cards/hit.asset",
             R"({"class": "CardActionDataBeHit", "actionTime": 0.5,
                 "hitData": {"bKeyPoint": true, "effectList": [{"bindPoint": "head"}]}})"},
            {"Works/Resources/cards/shake.asset", R"({"class": "CardActionDataCamera"})"},
            {"Works/Resources/cards/strike.asset",
             R"({"class": "CardSkillActionConfig", "actionList": ["cards/hit", "cards/shake"]})"},
        }) {
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      if (id == 9014 || id == 9050 || id == 9102) return;  // leaves out what only the camera tells
      heard.push_back(std::to_string(id));
      // The object under the finger, or something other than the card if the finger missed it.
      if (id == 10250) met = values.Get<Ref<SceneObject>>(1);
    };
  }

  void frames(int count = 1) {
    // Fifty frames make a second.
    for (int i = 0; i < count; ++i) engine.step(0.02);
  }
  std::vector<std::string> told() { return std::exchange(heard, {}); }

  static Ref<engine::Camera> addCamera(const std::string& name, const Ref<SceneObject>& parent) {
    return engine::createObject(name, parent)->add<engine::Camera>();
  }
  Ref<engine::Camera> stage() {
    // Name and parent matter, as the mode looks for the path CameraParent/Main Camera.
    Ref<engine::Camera> seen = addCamera("Main Camera", engine::createObject("CameraParent"));
    seen->transform()->setLocalPosition({0, 8, -8});
    return seen;
  }
  void enterCards() {
    // These modules run as if the world was left.
    Game::Instance()->UnRegisterModule(BigWorldInputManager::Instance());
    facade->ChangeSceneManager(ESceneType::CardGame);
    // Comes after the change of mode, since the numbers go to the mode that runs. Start is at
    // height 8, and the camera may move between 5 and 9.
    facade->SetCardCamParam({}, {0, 8, -8}, 5, 9, 1);
  }
  // Fingers go apart, or together.
  void pinch(float step, int steps) {
    Vec2 left{800, 540}, right{1100, 540};
    int one = engine::Input::press(left), two = engine::Input::press(right);
    // Both fingers have to be down for a frame before they move, so that there is a first distance
    // to compare with.
    frames();
    for (int i = 1; i <= steps; ++i) {
      // Counted from the start and not from the last place: a step of 2 has moved a finger by 120
      // after 60 frames. A negative step brings the fingers together.
      engine::Input::move(one, left - Vec2(step * i, 0));
      engine::Input::move(two, right + Vec2(step * i, 0));
      frames();
    }
    engine::Input::lift(one);
    engine::Input::lift(two);
    frames(2);
  }

  Ref<BigWorldManager> facade = BigWorldManager::Instance();
  Ref<SceneObject> met;
};

TEST_F(SideScenesTest, APinchMovesTheCardsCameraOnItsLineBetweenTheHeights) {
  Ref<engine::Camera> seen = stage();
  enterCards();
  EXPECT_EQ(cameras->GetCurCamera(), seen);
  // (8 - 5) / (10 - 5) = 0.6 of the way, which gives 8 + 13.2 = 21.2.
  EXPECT_NEAR(seen->fieldOfView, 8 + 22 * 0.6f, 1e-3);  // at a height of 8 between 5 and 10
  pinch(2, 60);
  Vec3 low = seen->transform()->localPosition();
  EXPECT_GE(low.y, 5);
  EXPECT_LT(low.y, 5.5f);
  // The camera started at y = 8 and z = -8, and has to stay on that line while it sinks.
  EXPECT_NEAR(low.z, -low.y, 1e-3);
  // The fingers start 300 apart and end 100 apart, so they don't cross.
  pinch(-1, 100);
  Vec3 high = seen->transform()->localPosition();
  EXPECT_LE(high.y, 9);
  EXPECT_GT(high.y, 8.5f);
  pinch(100, 1);  // a quick hand on a slow phone
  // One frame asks for far more than the range allows, and the camera has to stop right at its
  // end.
  EXPECT_FLOAT_EQ(seen->transform()->localPosition().y, 5);
  pinch(-100, 1);
  EXPECT_FLOAT_EQ(seen->transform()->localPosition().y, 9);
  high = seen->transform()->localPosition();

  // Freezing and locking are tried one after the other. Either alone has to hold the camera, and
  // the place is compared exactly.
  facade->FreezeCamMove(true);
  pinch(2, 10);
  facade->FreezeCamMove(false);
  facade->LockCameraPos(true);
  pinch(2, 10);
  EXPECT_EQ(seen->transform()->localPosition(), high);

  facade->LockCameraPos(false);
  bool there = false;
  facade->MoveCameraToHeight(
      6, [&] { there = true; }, none);
  // Two seconds are enough for the move to end and to call back.
  frames(100);
  EXPECT_TRUE(there);
  EXPECT_NEAR(seen->transform()->localPosition().y, 6, 0.1f);
}

TEST_F(SideScenesTest, TheRulesHearWhichCardAFingerMeets) {
  Ref<engine::Camera> seen = stage();
  Ref<SceneObject> card = engine::createObject("card");
  card->add<engine::BoxCollider>();
  // The second visit shows that the mode listens to fingers again after it was left.
  for (int visit = 0; visit < 2; ++visit) {
    enterCards();
    // From (0, 8, -8) a view 45 degrees down meets the card at the origin, right at the middle of
    // the screen.
    seen->transform()->setEulerAngles({45, 0, 0});
    // Needed on the second visit too, as the first one ends with the card in layer 2.
    card->setLayer(17);  // the card may lie in any layer
    told();
    int finger = engine::Input::press({960, 540});
    frames();
    EXPECT_EQ(met, card);
    for (int i = 1; i < 3; ++i) {
      engine::Input::move(finger, {960.0f + 20 * i, 540});
      frames();
    }
    engine::Input::lift(finger);
    frames();
    // The press gives the first two, the two moves one 10251 each, and the lift the last.
    EXPECT_THAT(told(), ElementsAre("10250", "9044", "10251", "10251", "10252"));

    card->setLayer(2);  // rays pass this layer
    engine::Input::press({960, 540});
    frames();
    EXPECT_NE(met, card);
    told();
    facade->ExitSceneManager();  // the mode ends while a finger is down
    // Nobody may hear of the finger that is still down once the mode has ended.
    frames();
    EXPECT_EQ(cameras->GetCurCameraEnum(), CamEnum::NONE);
    EXPECT_TRUE(told().empty());
    // Takes away the finger that was never lifted, or the next visit would begin with it.
    engine::Input::reset();
    frames(2);
  }
}

TEST_F(SideScenesTest, ACardStaysUnderItsFingerWhileAPinchMovesTheCamera) {
  Ref<engine::Camera> seen = stage();
  enterCards();
  seen->transform()->setEulerAngles({45, 0, 0});
  Vec3 place;
  // Replaces the hook of the fixture to catch the point in the world where the card should lie.
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args& values) {
    if (id == 10251) place = values.Get<Vec3>(0);
  };
  int finger = engine::Input::press({960, 740});
  frames();
  engine::Input::move(finger, {1000, 740});
  frames();
  int other = engine::Input::press({1300, 740});
  frames();
  // Taken after the second finger is down, so the difference below comes from the pinch alone.
  float height = seen->transform()->position().y;
  engine::Input::move(other, {1320, 740});
  frames();
  EXPECT_NE(seen->transform()->position().y, height);
  // Sent back through the moved camera, the point has to land within a pixel of the first finger.
  // A point from before the camera's move would miss it.
  Vec3 point = seen->worldToScreen(place);
  EXPECT_LT(distance(Vec2(point.x, point.y), Vec2(1000, 740)), 1);
}

TEST_F(SideScenesTest, ACardThatAThumbAtTheSideHoldsIsLetGoForTheNextOne) {
  stage();
  enterCards();
  told();
  // The thumb rests near the edge and holds a card first.
  int thumb = engine::Input::press({30, 540}), finger = 0;
  frames(2);
  finger = engine::Input::press({960, 540});
  frames(2);
  engine::Input::lift(finger);
  frames(2);
  engine::Input::lift(thumb);
  frames(2);
  // The second finger ends the thumb's card before it takes its own, so there are two whole
  // rounds. Lifting the thumb at the end tells nothing more.
  EXPECT_THAT(told(), ElementsAre("10250", "9044", "10252", "10250", "9044", "10252"));
}

TEST_F(SideScenesTest, TheRulesMayLeaveWhenTheyHearOfATouch) {
  stage();
  for (int visit = 0; visit < 2; ++visit) {
    enterCards();
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args&) {
      // The mode ends from inside its own report of the touch, so whatever follows in that frame
      // has to cope with being left.
      if (id == 10250) facade->ExitSceneManager();
    };
    int finger = engine::Input::press({960, 540});
    // The second frame comes with the finger still down and the mode gone.
    frames(2);
    EXPECT_EQ(cameras->GetCurCameraEnum(), CamEnum::NONE);
    engine::Input::lift(finger);
    frames(2);
  }
}

TEST_F(SideScenesTest, ACardSceneWithoutACameraSaysWhatItFinds) {
  // The message names the path that was searched, the same that stage builds.
  engine.expectError("[CardCamera]物体：CameraParent/Main Camera ,[场景]");
  enterCards();
  frames(2);
  EXPECT_FALSE(cameras->GetCurCamera());
  facade->ExitSceneManager();
}

// The scenes of cards and levels stay open when the player leaves them.
TEST_F(SideScenesTest, CardsAndLevelsFindTheirOwnCameraAgain) {
  std::map<CamEnum, Ref<engine::Camera>> own;
  for (int visit = 0; visit < 3; ++visit) {
    for (CamEnum mode : {CamEnum::Card, CamEnum::Shoot}) {
      // The second camera gets the same name and path as the first, and both stay. A search by
      // name alone could give a mode the camera of the other.
      if (visit == 0) own[mode] = stage();
      cameras->LoadCamera(mode);
      EXPECT_EQ(cameras->GetCurCamera(), own[mode]);
      cameras->SetCameraVisible(false);
      cameras->DeleteCamera(mode);
    }
  }
}

TEST_F(SideScenesTest, InvisibleGroundFollowsTheCameraOfALevelsBattle) {
  // Has to be set before the mode begins. A bound of 10 inside a map of 100 leaves 10 to 90, a
  // view area of 80 by 80.
  LuaManager::Instance()->LoadString(R"(
    local vec2 = Client.engine.Vec2
    Config.LevelMapWorldSize, Config.LevelMapWorldBound = vec2(100, 100), vec2(10, 10)
    Config.GetPvpCameraHeightArea = vec2(5, 20)
  )");
  Ref<engine::Camera> seen = addCamera("editCityCamera", none);
  // The camera is switched off in its scene, and the mode has to find it all the same.
  seen->object()->setActive(false);
  seen->transform()->setPosition({50, 10, 40});
  facade->ChangePVEModel(true);
  frames();
  Ref<SceneCameraController> moves = cameras->GetCurCameraController();
  EXPECT_EQ(moves->_viewArea, (engine::Rect{10, 10, 80, 80}));
  EXPECT_EQ(moves->MaxCameraHeight, 20);

  // The world has ground of this name, too, under its own camera.
  Ref<engine::BoxCollider> box;
  for (const auto& one : engine::allComponents<engine::BoxCollider>()) {
    // The height tells the box of this mode from the one of the world.
    if (one->transform()->position().y == -1000) box = one;
  }
  ASSERT_TRUE(box);
  ViewPort view = cameras->GetCurViewPort();
  EXPECT_EQ(box->size, Vec3(view.Size.x, view.Size.y, 0));
  EXPECT_EQ(box->transform()->position(), Vec3(view.Center.x, -1000, view.Center.y));
  EXPECT_TRUE(view.Contain(Vec2(50, 49)));
  Vec3 before = box->transform()->position();
  // Half a unit is too little for the ground to follow, two units are enough. That spares moving
  // the box for tiny steps.
  seen->transform()->setPosition({50.5f, 10, 40});
  frames();
  EXPECT_EQ(box->transform()->position(), before);
  seen->transform()->setPosition({52, 10, 40});
  frames();
  EXPECT_NEAR(box->transform()->position().x, before.x + 2, 1e-3);

  facade->ChangePVEModel(false);
  // The box is gone only after a step.
  engine.step();
  EXPECT_FALSE(box);
}

TEST_F(SideScenesTest, TheCityEditorFindsItsGroundOnEveryVisit) {
  Ref<engine::Camera> seen = addCamera("editCityCamera", none);
  Ref<engine::AudioListener> ears = seen->object()->add<engine::AudioListener>();
  Ref<SceneObject> ground = engine::createObject("p1001_terrain");
  for (int visit = 0; visit < 3; ++visit) {
    // Switched on again before each visit, to see that the mode silences the scene's own listener
    // every time.
    ears->setEnabled(true);
    facade->ChangeEditorModel(true, false);
    EXPECT_EQ(cameras->GetCurCamera(), seen);
    EXPECT_FALSE(ears->enabled());
    // The ground stays in the scene between visits, so a collider added on each of them would pile
    // up.
    EXPECT_EQ(ground->all<engine::BoxCollider>().size(), 1u);
    EXPECT_EQ(ground->layer(), engine::Layers::number("TerrianLayer"));
    facade->ChangeEditorModel(false, false);
  }
}

// From a battle straight to the city's editor and back, each with a scene of its own; or asked before the scene is there.
TEST_F(SideScenesTest, AModeFindsTheCameraOfItsNewScene) {
  for (int visit = 0; visit < 3; ++visit) {
    cameras->LoadCamera(CamEnum::PVEBATTLE);
    // No camera is there yet. The failed search must not be remembered, as the same mode is asked
    // again right after.
    EXPECT_FALSE(cameras->GetCurCamera());
    Ref<engine::Camera> seen = addCamera("editCityCamera", none);
    cameras->LoadCamera(CamEnum::PVEBATTLE);
    EXPECT_EQ(cameras->GetCurCamera(), seen);
    // Changes the mode while the camera still lives; then its scene goes, and the next visit must
    // not get the dead camera.
    cameras->LoadCamera(CamEnum::EDITORCITYBUILDING);
    // At once and not at the end of a frame, since no frame passes before the next visit searches.
    engine::destroyNow(seen->object());
  }
}

// However high the player was over the world before.
TEST_F(SideScenesTest, CitiesAreWholeInTheirEditorInBattlesAndInTheTutorial) {
  addCamera("editCityCamera", none);
  Ref<CastleManager> castles = CastleManager::Instance();
  // Leaves the castles as they are high over the world, where models are scaled and cities
  // gathered.
  castles->citylodStates = static_cast<int>(LodChangeStates::LeScaleReplaceModel);
  castles->curCameraFov = 1;
  for (CamEnum mode : {CamEnum::EDITORCITYBUILDING, CamEnum::PVEBATTLE, CamEnum::ENDLESSLAND,
                       CamEnum::GUIDEWORLD}) {
    SCOPED_TRACE(static_cast<int>(mode));
    cameras->LoadCamera(mode);
    EXPECT_TRUE(castles->WantedLook().isCity);
    EXPECT_EQ(castles->WantedLook().gathered, 0);
    EXPECT_NEAR(castles->GetCurCastleReplaceScale(102), 0.7f, 1e-3);
    cameras->DeleteCamera(mode);
    // The world's look returns with the end of the mode: the state set above was put aside and not
    // overwritten.
    EXPECT_FALSE(castles->WantedLook().isCity);
    EXPECT_EQ(castles->WantedLook().gathered, 100);
    EXPECT_GT(castles->GetCurCastleReplaceScale(102), 1);
  }
}

// These modes share one camera, which draws the user interface or leaves that to another.
TEST_F(SideScenesTest, TheCityEditorTheEndlessLandAndBattlesHaveTheirOwnLightAndSound) {
  Ref<engine::Camera> seen = addCamera("editCityCamera", none), ui = addCamera("ui", none);
  seen->transform()->setPosition({50, 10, 40});
  for (const Ref<engine::Camera>& one : {seen, ui}) one->object()->add<engine::CameraSettings>();
  seen->object()->add<OverMaskUICamera>();
  cameras->SetUICamera(ui);
  Ref<SceneObject> sun = engine::createObject("battleLight");
  sun->add<engine::Light>();
  // Starts dark, so a light that is on was switched on by a battle.
  sun->setActive(false);
  AudioListenerManager::Instance()->Start();
  auto look = [&](bool isBattle) {
    facade->SetCameraActive(true, true);
    Vec3 ear = engine::findObject("[AudioListenerManager]")->transform()->position();
    // Sound is heard from where the current camera is, whichever mode has just begun or ended.
    EXPECT_EQ(ear, cameras->GetCurCamera()->transform()->position());
    EXPECT_EQ(sun->active(), isBattle);
  };
  // The second round shows that light and listener are found again after all modes were left.
  for (int visit = 0; visit < 2; ++visit) {
    SCOPED_TRACE(visit);
    facade->ChangeEditorModel(true, true);
    look(false);
    facade->ChangeEditorModel(false, true);
    look(false);
    facade->ChangePVEModel(true);
    look(true);
    facade->ChangePVEModel(false);
    look(false);
    facade->ChangeEndlessModel(true, true);
    look(true);
    facade->ChangeEndlessModel(false, true);
    look(false);
  }

  // The preview draws the map into a texture. If the shared camera kept that target, the battle
  // would go there and not to the screen.
  facade->ChangeEndlessModel(true, true);
  EXPECT_TRUE(facade->PreviewWorldMap({90, 20, 90}, {64, 32}));
  facade->ChangePVEModel(true);
  EXPECT_FALSE(seen->target);  // the player sees the battle
}

// What the rules read of stored battles.

TEST_F(SideScenesTest, StoredBattlesKeepTheirOlderNames) {
  // The stored text spells the angle differently from the field, and has to be read nevertheless.
  // The list that is given replaces the default, here by two places, while the absent one keeps
  // its five.
  auto map = engine::fromJson<CardMapData>(
      R"({"carmeraAngle": {"x": 46}, "attackPos": [{"x": 1}, {"x": 2}]})");
  EXPECT_EQ(map->cameraAngle.x, 46);
  EXPECT_EQ(map->attackPos.size(), 2u);
  EXPECT_EQ(map->defendPos, std::vector<Vec3>(5));
}

TEST_F(SideScenesTest, SkillsOfCardsLoadWithAllTheirActions) {
  HeldAsset held;
  // The path is given without the resource folder and the ending of the file.
  auto skill = held.LoadNow<CardSkillActionConfig>("cards/strike");
  ASSERT_TRUE(skill);
  // Stops here on failure, as the casts below read both entries.
  ASSERT_EQ(skill->actionList.size(), 2u);
  auto hit = refCast<CardActionDataBeHit>(skill->actionList[0]);
  ASSERT_TRUE(hit);
  // The file gives neither this type nor the scale below, so both come from the class.
  EXPECT_EQ(hit->actionType, 1);
  EXPECT_TRUE(hit->hitData.bKeyPoint);
  EXPECT_EQ(hit->hitData.effectList.at(0).scale, 1);
  EXPECT_EQ(refCast<CardActionDataCamera>(skill->actionList[1])->vibrato, Vec3::one);
}

}  // namespace
}  // namespace client
