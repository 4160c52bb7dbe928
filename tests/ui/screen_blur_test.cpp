/*
 * Drives blur panels over a fixture scene and follows the life of the blurred picture: a request
 * leads to a camera grab, then to the callback, then to a texture in the panel's RawImage. The
 * callbacks write names into heard, which Take empties, and Textures counts live render textures
 * to show whether a picture is shared or given back. The engine has to be stepped after a request:
 * the callback is due by the first step and the picture by the second. Later tests end captures
 * early, remove cameras and mix operations at random.
 */
#include "client/ui/panels/uscreen_blur.h"

#include <random>

#include "client/core/engine_object_extensions.h"
#include "client/render/quality/game_quality.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/graphics/camera_settings.h"
#include "engine/pipeline/rendering.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

using engine::RenderTexture;
using engine::SceneObject;
using testing::ElementsAre;
using testing::IsEmpty;
using Vorn::UI::UScreenBlur;

// Panels over the world, whose pictures are shared.
class ScreenBlurTest : public CameraTest {
 protected:
  // Sharing is on unless a test changes it. The second map camera also carries CameraSettings, so
  // a search by that component alone would find more than one camera. heard is emptied last,
  // because setting up the scene may already have written to it, and the tests compare its exact
  // content.
  ScreenBlurTest() {
    Share(true);
    camera->object()->add<engine::CameraSettings>();
    uiCamera->setTag("UICamera");
    uiCamera->add<engine::Camera>();
    uiCamera->add<engine::CameraSettings>()->kind = engine::CameraSettings::Kind::Overlay;
    Ref<SceneObject> other = engine::createObject("Camera_0001_map");  // the camera of another mode
    other->add<engine::Camera>();
    other->add<engine::CameraSettings>();
    engine::createObject("MainLight_0001_map")->add<engine::Light>();
    heard.clear();
  }
  ~ScreenBlurTest() override { cameras->Destroy(); }  // also ends the picture that the panels share

  // The setting lives in the Lua state, so it can change while panels already hold pictures; the
  // random test does just that.
  static void Share(bool shares) {
    LuaManager::Instance()->LoadString("Config.IsPanelNeedCacheCapture = " +
                                       std::string(shares ? "true" : "false"));
  }
  // The manifest sits on the root and the RawImage with the blur on a child, so the tests destroy
  // panelRoot to take the whole panel away, not the object that the blur is on.
  static Ref<UScreenBlur> Panel() {
    Ref<SceneObject> panel = engine::createObject("panel");
    panel->transform()->makeRect();
    panel->add<UI::StaticBindComponent::UIPrefabManifest>();
    Ref<SceneObject> background = engine::createObject("blur", panel);
    background->transform()->makeRect();
    background->transform()->setSizeDelta({640, 360});
    background->add<engine::RawImage>();
    auto blur = background->add<UScreenBlur>();
    blur->BlurMat = New<engine::Material>();
    return blur;
  }
  static Ref<engine::Texture> Shown(const Ref<UScreenBlur>& blur) {
    return blur->object()->get<engine::RawImage>()->texture();
  }
  // Counts whatever render textures are alive, whoever holds them, so a temporary one that was not
  // returned shows up just as a picture does.
  static size_t Textures() { return engine::liveObjects<RenderTexture>().size(); }
  std::vector<std::string> Take() { return std::exchange(heard, {}); }

  Ref<SceneObject> uiCamera = engine::createObject("ui camera");
};

TEST_F(ScreenBlurTest, ShowsWhatIsBehindThePanelWithoutThePanel) {
  Ref<UScreenBlur> blur = Panel();
  auto panel = blur->panelRoot->get<UI::StaticBindComponent::UIPrefabManifest>();
  // Two requests before the first step: the later one takes the place of the earlier, whose
  // callback is dropped, so only "grabbed" is heard.
  panel->CaptureScreenBlur(note("replaced"));
  panel->CaptureScreenBlur(note("grabbed"));
  engine.step();
  EXPECT_THAT(Take(), ElementsAre("grabbed"));
  // Between the grab and the picture the panel does not count as active, and the camera has no
  // listener left over from the capture.
  EXPECT_FALSE(EngineObjectExtensions::IsUIAcitive(blur->panelRoot.lock()));
  EXPECT_TRUE(camera->onPicture.empty());
  engine.step();
  EXPECT_EQ(Shown(blur)->width, 640);
  EXPECT_EQ(Textures(), 1u);

  int smallest = 640, steps = 0;
  for (const engine::DrawnPass& pass : engine::Rendering::passes()) {
    if (pass.name != "ScreenBlur") continue;
    ++steps;
    // sizeof counts the closing zero, so 8 characters are skipped: the seven of "texture" and one
    // separator. stoi then reads the width and stops at the first character that is not a digit.
    smallest = std::min(smallest, std::stoi(pass.targets.at(0).substr(sizeof "texture")));
  }
  // That makes 93 passes. The narrowest target, 20, is the picture's width of 640 halved five
  // times.
  EXPECT_EQ(steps, 1 + 30 * 3 + 2);
  EXPECT_EQ(smallest, 20);
}

TEST_F(ScreenBlurTest, APartOfAPanelShowsWhatIsBehindThatPart) {
  engine::device().screen = {1600, 900};
  auto view = uiCamera->get<engine::Camera>();
  view->orthographic = true;
  view->orthographicSize = 450;  // a unit for each pixel
  // The camera looks at the middle of the screen and sees 450 units up and down, thus 0 to 900 in
  // height and 0 to 1600 in width.
  uiCamera->transform()->setPosition({800, 450, -10});
  for (const Ref<UScreenBlur>& blur :
       {Panel(), Panel()}) {  // the second panel gets the first one's picture
    // The 640 by 360 panel is centred here, so its left edge is at 480 - 320 = 160 and its lower
    // edge at 270 - 180 = 90. Divided by 1600 and 900 both give 0.1, and the size gives 640 / 1600
    // = 360 / 900 = 0.4.
    blur->transform()->setPosition({480, 270, 0});
    blur->manualReset(none);
    engine.steps(3);
    engine::Rect part = blur->object()->get<engine::RawImage>()->uvRect();
    EXPECT_NEAR(part.x, 0.1, 1e-4);
    EXPECT_NEAR(part.y, 0.1, 1e-4);
    EXPECT_NEAR(part.width, 0.4, 1e-4);
    EXPECT_NEAR(part.height, 0.4, 1e-4);
  }
}

TEST_F(ScreenBlurTest, PanelsOverOneViewShareAPictureUntilTheLastOneGivesItBack) {
  Ref<UScreenBlur> first = Panel(), second = Panel();
  first->manualReset(none);
  second->manualReset(none);  // both panels grab a picture, but only one of them is kept
  engine.steps(2);
  Ref<engine::Texture> picture = Shown(first);
  EXPECT_EQ(Shown(second), picture);
  EXPECT_EQ(Textures(), 1u);
  // Asking again while the picture is held brings the callback but no new picture.
  first->manualReset(note("there"));
  engine.step();
  EXPECT_EQ(Shown(first), picture);
  EXPECT_THAT(Take(), ElementsAre("there"));

  first->ReleaseCapture();
  frames(20);
  // The Ref does not keep the texture alive: it turns false once the texture is destroyed. Here it
  // must still hold, because the second panel has not given the picture back.
  EXPECT_TRUE(picture);
  engine::destroy(second->panelRoot.lock());
  frames(20);
  EXPECT_FALSE(picture);
}

TEST_F(ScreenBlurTest, APictureGoesBackToTheModeThatKeepsIt) {
  Ref<UScreenBlur> blur = Panel();
  blur->manualReset(none);
  engine.steps(2);
  Ref<engine::Texture> picture = Shown(blur);
  cameras->LoadCamera(CamEnum::GUIDEWORLD);
  // The picture was taken in BIGWORLD but is released while GUIDEWORLD is current. It must still
  // find its way back, or it would outlive its last user.
  blur->ReleaseCapture();
  cameras->LoadCamera(CamEnum::BIGWORLD);
  frames(20);
  EXPECT_FALSE(picture);

  cameras->DeleteCamera(CamEnum::BIGWORLD);  // the login deletes the world's camera, too
  // The second round asks again after a request that found no camera, so a failed capture must not
  // leave a state behind that blocks or leaks.
  for (int i = 0; i < 2; ++i) {
    blur->manualReset(none);
    engine.steps(2);
    // Without a camera nothing is grabbed, and the former picture is gone.
    EXPECT_EQ(Textures(), 0u);
  }
}

TEST_F(ScreenBlurTest, APanelThatStaysAsTheWorldEndsKeepsItsPicture) {
  Ref<UScreenBlur> blur = Panel();
  blur->manualReset(none);
  engine.steps(2);
  cameras->DeleteCamera(CamEnum::BIGWORLD);
  EXPECT_TRUE(Shown(blur));
  // The mode that kept the picture is gone by now, so the panel's own end has to free it, and a
  // single step is enough for that.
  engine::destroy(blur->panelRoot.lock());
  engine.step();
  EXPECT_EQ(Textures(), 0u);
}

// Whatever ends a capture, its callback comes once, and no texture stays.
TEST_F(ScreenBlurTest, ACaptureMayEndAtAnyMoment) {
  const std::pair<const char*, void (*)(const Ref<UScreenBlur>&)> endings[] = {
      {"released", [](const Ref<UScreenBlur>& blur) { blur->ReleaseCapture(); }},
      {"switched off", [](const Ref<UScreenBlur>& blur) { blur->setEnabled(false); }},
      {"destroyed", [](const Ref<UScreenBlur>& blur) { destroyNow(blur->panelRoot.lock()); }},
  };
  // With 0, 1 and 2 steps the end falls before the grab, between the callback and the picture, and
  // after the picture is shown. The three endings make nine cases.
  for (int frames = 0; frames < 3; ++frames) {
    for (const auto& [name, end] : endings) {
      SCOPED_TRACE(name + std::to_string(frames));
      Ref<UScreenBlur> blur = Panel();
      blur->manualReset(note("grabbed"));
      engine.steps(frames);
      end(blur);
      engine.steps(3);
      EXPECT_THAT(Take(), ElementsAre("grabbed"));
      // After "destroyed" the blur is already gone and the Ref is false; the other two endings
      // leave a panel to clear away before the textures are counted.
      if (blur) engine::destroy(blur->panelRoot.lock());
      // The loop variable hides the fixture's method of the same name, hence the this.
      this->frames(20);
      EXPECT_EQ(Textures(), 0u);
      heard.clear();  // forgets what the camera has told
    }
  }
}

TEST_F(ScreenBlurTest, WithoutAPictureTheCallbackComesAtOnce) {
  Ref<UScreenBlur> blur = Panel();
  GameQuality::Instance()->SetUIBlur(false);
  blur->manualReset(note("not allowed"));
  engine.step();
  EXPECT_FALSE(
      blur->object()->get<engine::RawImage>()->enabled());  // an empty picture would hide the view
  // Blurring is allowed again, so that the next request fails for its own reason, the missing
  // world cameras, and not for this one.
  GameQuality::Instance()->SetUIBlur(true);
  for (const auto& one : engine::allComponents<engine::CameraSettings>()) {
    if (one->object() != uiCamera) engine::destroyNow(one);
  }
  blur->manualReset(note("nothing to see"));
  engine.step();
  blur->object()->setActive(false);
  blur->manualReset(note("hidden"));

  engine.expectError("uicamera no find");
  engine::destroyNow(uiCamera);
  Ref<UScreenBlur> blind = Panel();
  engine.step();
  // No step follows this request, so "blind" can be in the list below only if the callback came
  // inside the call.
  blind->manualReset(note("blind"));
  EXPECT_THAT(Take(), ElementsAre("not allowed", "nothing to see", "hidden", "blind"));

  engine.expectError("uicamera no find");
  blind = Panel();
  // Here the request comes before the first step of the new panel. The callback must not get lost,
  // and the panel must end up active although it has no picture.
  blind->manualReset(note("before it starts"));
  engine.step();
  EXPECT_THAT(Take(), ElementsAre("before it starts"));
  EXPECT_TRUE(EngineObjectExtensions::IsUIAcitive(blind->panelRoot.lock()));
}

TEST_F(ScreenBlurTest, APictureComesThoughItsCallbackFails) {
  Ref<UScreenBlur> blur = Panel();
  blur->manualReset([] { throw std::runtime_error("a fault in the rules"); });
  // Announced after the request and before the steps, since the callback runs, and throws, while
  // the engine steps.
  engine.expectError("a fault in the rules");
  engine.steps(2);
  EXPECT_EQ(Shown(blur)->width, 640);
  EXPECT_EQ(Textures(), 1u);  // the other texture has gone back to its pool
}

TEST_F(ScreenBlurTest, PlayedAtRandomEveryCallbackComesAndNoPictureStays) {
  struct Played {
    Ref<UScreenBlur> blur;
    // Shared with the callback, so a late call still writes to a living number after the slot has
    // moved on to a new panel.
    std::shared_ptr<int> waiting;
  };
  std::vector<Played> panels(3);
  // The fixed seed makes each run play the same sequence. An added or removed draw shifts all that
  // follow it.
  std::mt19937 random(7);
  auto chance = [&](int of) { return random() % of == 0; };
  for (int i = 0; i < 1500; ++i) {
    Played& panel = panels[random() % panels.size()];
    if (!panel.blur) panel = {Panel(), std::make_shared<int>(0)};
    if (chance(3)) {
      *panel.waiting = 1;  // a later request takes the place of an earlier one
      panel.blur->manualReset([waiting = panel.waiting] { *waiting = 0; });
    }
    if (chance(4)) panel.blur->ReleaseCapture();
    if (chance(9)) panel.blur->setEnabled(!panel.blur->enabled());
    if (chance(15)) destroy(panel.blur->panelRoot.lock());
    if (chance(10)) cameras->LoadCamera(chance(2) ? CamEnum::GUIDEWORLD : CamEnum::BIGWORLD);
    if (chance(30)) cameras->DeleteCamera(cameras->GetCurCameraEnum());
    if (chance(50)) Share(chance(2));
    if (chance(2)) engine.step();
    cameras->Step(0.1f);
  }
  // Requests still under way get time to finish before the counters are checked. A slot that was
  // never drawn has no counter.
  engine.steps(3);
  for (const Played& panel : panels) {
    EXPECT_TRUE(!panel.waiting || *panel.waiting == 0);
    if (panel.blur) engine::destroy(panel.blur->panelRoot.lock());
  }
  engine.step();
  // Each mode is made current for 2 seconds, because a picture goes back to the mode that keeps it
  // and may wait there until that mode runs again.
  for (CamEnum mode : {CamEnum::GUIDEWORLD, CamEnum::BIGWORLD}) {
    cameras->LoadCamera(mode);
    for (int i = 0; i < 20; ++i) cameras->Step(0.1f);
  }
  EXPECT_EQ(Textures(), 0u);
}

}  // namespace
}  // namespace client
