// Side scenes and rewards on the sample's content, begun and ended in any order.
#include "client/presentation/rewards/coin_fly_effect.h"
#include "client/presentation/rewards/lucky_wheel_tween.h"
#include "client/presentation/rewards/recruit_tween.h"
#include "tests/play_fixture.h"

namespace client {
namespace {

using engine::SceneObject;

// Plays at random, with calls that come in no sensible order. The play methods draw a number and
// do nothing for those without a case, so that what has begun gets frames to go on. Everything
// hangs on one random source, which makes a run repeatable by its seed.
class SideScenesPlay : public PlayTest {
 protected:
  SideScenesPlay() {
    for (const char* scene : {"scenes/cards", "scenes/rewards"}) {
      // Added to what is open, so panel and hall can be found side by side.
      engine::openScene(scene, engine::Opening::Add);
    }
    frames(5);
    panel = engine::findObject("Rewards");
    hall = engine::findObject("Recruit");
    // The originals never play. Copies of them do, and can be destroyed and made anew as often as
    // needed.
    panel->setActive(false);
    hall->setActive(false);
  }

  void playScenes() {
    switch (number(12)) {
      case 0:
      case 1:
        // Leaves the old mode first, then enters one of two. Two numbers lead here, so that
        // changes of mode come more often than the other calls.
        facade->ExitSceneManager();
        return facade->ChangeSceneManager(chance(2) ? ESceneType::BigWorld : ESceneType::CardGame);
      case 2: return facade->ExitSceneManager();
      case 3: return facade->SetCardCamParam({}, {0, 8, -8}, 5, 9, 1);
      default: break;
    }
    // Modes that lie over the world need its camera.
    if (facade->CurWorldMode() != MapMode::Bigworld || !cameras()->GetBigWorldCamera()) return;
    // Drawn without regard to the present state, so a mode may be left that was never entered or
    // entered twice.
    bool enter = chance(2);
    switch (number(12)) {
      case 0: return facade->ChangeCardCamera(enter);
      case 1: return facade->ChangePVEModel(enter);
      case 2: return facade->ChangeEditorModel(enter, chance(2));
      default: break;
    }
  }

  void playRewards() {
    // The old copy may go while its coins still fly or its wheel turns, which is one of the things
    // to try out.
    if (!shown || chance(40)) {
      engine::destroy(shown);
      shown = engine::copy(panel);
      shown->setActive(true);
    }
    // The calls below also reach a panel that is switched off.
    if (chance(10)) shown->setActive(!shown->active());
    auto fly = shown->transform()->find("Fly")->object()->get<CoinFlyEffect>();
    Ref<SceneObject> coin = shown->transform()->find("Coin")->object();
    Vec3 from{place().x, place().y, 0}, to{place().x, place().y, 0};
    Delegate<void()> after = [this] {
      // An effect that ends may begin another one from within its callback, even on a new copy of
      // the panel.
      if (goesOn && chance(3)) playRewards();
    };
    auto wheel = shown->transform()->find("Wheel")->object()->get<LuckyWheelTween>();
    std::string tail = "models/effects/" + std::string(chance(5) ? "missing" : "beam");
    switch (number(12)) {
      case 0:
      case 1:
        // Play hands its callback two values, while the shared one takes none.
        return fly->Play(coin, "models/textures/coin", "", "", "audio/btn_click", from, to,
                         number(12), chance(2), chance(2), [after](int, auto) { after(); },
                         {50, 50});
      case 2: return fly->StopPlay();
      case 3: return fly->Destroy();
      case 4:
        return fly->PlayGfxWithIcon(coin, "models/textures/coin", "audio/btn_click", from, to,
                                    "models/effects/blow", tail, after, after, "00FF00");
      case 5: return fly->PlayGfx(from, to, tail, "audio/btn_click", after);
      case 6: return wheel->StartRotate(static_cast<float>(number(800)), after);
      case 7: return wheel->StopRotate();
      default: break;
    }
  }

  void playRecruits() {
    // As with the panel, the hall may vanish in the middle of a tween and is then replaced.
    if (!visited || chance(60)) {
      engine::destroy(visited);
      visited = engine::copy(hall);
      visited->setActive(true);
    }
    Ref<RecruitTween> recruit = visited->get<RecruitTween>();
    Delegate<void()> after = [this] {
      if (goesOn && chance(3)) playRecruits();
    };
    switch (number(9)) {
      case 0: return recruit->ResetPosition();
      case 1: return recruit->SetContinueRecruit(chance(2), chance(2));
      case 2: return recruit->PlayGetRewardTween(number(8), after);
      case 3: return recruit->PlayTenGetRewardTween(number(8), number(8), number(8), after);
      // Begins at -1, so an index before the first effect is tried as well.
      case 4: return recruit->ShowEffectByIndex(number(5) - 1, number(8), after);
      case 5: return recruit->SetCameraVisible(chance(2));
      case 6: return recruit->Test();
      default: break;
    }
  }
  static Ref<CameraManager> cameras() { return CameraManager::Instance(); }

  bool goesOn = true;            // whether callbacks begin further scenes
  Ref<SceneObject> panel, hall;  // objects of which copies play
  Ref<SceneObject> shown, visited;
};

// For a longer play set SIDE_SCENES_FRAMES=100000, for another one SIDE_SCENES_SEED=2.
TEST_F(SideScenesPlay, AnythingMayEndAnythingElse) {
  // The default seed is fixed, so a failure comes again on the next run.
  random.seed(setting("SIDE_SCENES_SEED", 1));
  // One of the tails that playRewards picks has no asset, and its failed load must not fail the
  // test.
  engine.expectError("models/effects/missing");
  for (int i = setting("SIDE_SCENES_FRAMES", 1500); i-- > 0;) {
    // Drawn anew for each frame, so a model may arrive after the object that asked for it has
    // ended.
    engine.finishAll = chance(2);  // models come at once or late
    if (chance(8)) playScenes();
    playFingers();
    playRewards();
    playRecruits();
    frame();
  }
  // Has to come first: the calls below may end effects, and their callbacks would otherwise begin
  // new ones.
  goesOn = false;
  engine::Input::reset();
  facade->ExitSceneManager();
  engine::destroy(shown);
  engine::destroy(visited);
  engine.finishAll = true;
  // Gives whatever is still loading or fading the time to end before the count.
  frames(200);
  // An effect that is still held here was begun and never given back.
  EXPECT_THAT(held("models/effects"), testing::IsEmpty());
  EXPECT_FALSE(cameras()->GetCurCamera());
}

}  // namespace
}  // namespace client
