// Plates over armies, castles and marks, in the hands of rules that forget nothing and check nothing.
#include "client/battle/armies/arm_type.h"
#include "client/ui/panels/hud/hud_manager.h"
#include "client/world/scene/marks/mark_manager.h"
#include "engine/ui/canvas.h"
#include "tests/play_fixture.h"

namespace client {
namespace {

// Supplies random moves for units, groups of plates and the view, and a check that a fresh plate
// still works after them. The moves deliberately ignore whether a unit or plate exists, so deletes
// and changes also hit what is gone.
class HudPlay : public PlayTest {
 protected:
  using Follow = UpdateHUDScreenPosGroup;

  HudPlay() {
    Run("World.Ready = function() World.ready = true end");
    screen->add<engine::Canvas>();
    screen->transform()->makeRect();
  }

  static constexpr int unitCount = 4;  // armies, castles and marks by the same uids
  const Vec3 middle{2400, 0, 2400};

  // Keeps the units within 20 of the middle, so they stay close to where the camera is sent.
  Vec3 ground() {
    return middle +
           Vec3(static_cast<float>(number(40) - 20), 0, static_cast<float>(number(40) - 20));
  }
  Ref<engine::Transform> plate() {
    Ref<engine::Transform> made = engine::createObject("plate", screen)->transform();
    made->makeRect();
    made->setAnchorMin({0, 0});
    made->setAnchorMax({0, 0});
    return made;
  }

  void playUnits() {
    // Only the uids 2001 to 2004 occur, so a spawn often meets a unit that exists and a delete
    // often hits one that a group follows.
    int64_t uid = 2001 + number(unitCount);
    Vec3 place = ground();
    switch (number(7)) {
      case 0: return facade->DeleteArmy(uid, chance(2));
      case 1: return facade->DeleteCastle(uid);
      case 2: return MarkManager::Instance()->DeleteMark(uid);
      case 3:
        return void(MarkManager::Instance()->SpawnMark(uid, 1, {place.x, place.z}, 0, chance(2)));
      case 4: return void(facade->SpawnCastle(uid, 1, place, chance(2), 102, none, 1, 1, 10));
      default:
        return facade->SpwanArmyByFormat(uid, 1, 40, 0, ArmType::HUMEN, place, chance(2), {1, 0},
                                         false);
    }
  }
  void playGroup(Ref<Follow>& group) {
    // An empty slot is just filled and registered in this call. Changes to the group begin with a
    // later call.
    if (!group) {
      group = HudManager::Instance()->GetHUDFollow();
      return facade->RegisterHUDFollow(group);
    }
    switch (number(10)) {
      case 0:
        // The slot is emptied in the same step, so no later move touches the unregistered group,
        // and the slot gets a new one next time.
        HudManager::Instance()->UnRegisterHUDFollow(std::exchange(group, none)->Index);
        return;
      case 1: return group->Clear();
      case 2:
      case 3: return group->SetUidAndType(2001 + number(unitCount), 1 + number(6));
      case 4:
      case 5: return group->AddTrackPos(1 + number(2), {plate(), plate()}, {0, 3, 0});
      case 6:
        // The plates destroyed here may still belong to a group, which then has to cope with dead
        // ones. Without children there is nothing to pick.
        if (int count = screen->transform()->childCount()) {
          engine::destroy(screen->transform()->child(number(count))->object());
        }
        return;
      default: group->SetHUDVisible(!chance(4));
    }
  }
  void playView() {
    if (chance(10)) facade->MoveCameraToPosImmediate(ground(), 8 + static_cast<float>(number(190)));
    if (chance(20))
      engine::device().screen = chance(2) ? engine::Vec2i(2048, 1536) : engine::Vec2i(2520, 1080);
    if (chance(20)) HudManager::Instance()->SetScaleFactory(screen->transform(), 1, 1);
  }

  // Whatever happened before, the next plate shows where its army does.
  void checkNextPlate() {
    // This uid lies outside those of playUnits(), so no random move can delete or replace the
    // army.
    const int64_t uid = 77;
    facade->MoveCameraToPosImmediate(middle, 20);
    // playView() may have left a scale tied to the screen's transform, which would shift the plate
    // against the expected position.
    HudManager::Instance()->SetScaleFactory(none, 1, 1);
    facade->SpwanArmyByFormat(uid, 1, 40, 0, ArmType::HUMEN, middle, true, {1, 0}, false);
    Ref<Follow> group = HudManager::Instance()->GetHUDFollow();
    Ref<engine::Transform> shown = plate();
    group->SetUidAndType(uid, static_cast<int>(Follow::HudType::arm));
    group->AddTrackPos(static_cast<int>(Follow::PosType::anchPos), {shown}, {});
    facade->RegisterHUDFollow(group);
    group->SetHUDVisible(true);
    frames(3);
    EXPECT_LT(engine::length(shown->anchoredPosition() - facade->GetArmyClientScreenPos(uid)), 1);
    HudManager::Instance()->UnRegisterHUDFollow(group->Index);
    // The army, the group and the plate all go again, so the check can be repeated during the same
    // play.
    facade->DeleteArmy(uid, true);
    engine::destroy(shown->object());
  }

  Ref<engine::SceneObject> screen = engine::createObject("screen");
};

// For a longer play set HUD_FRAMES=100000, for another one HUD_SEED=2.
TEST_F(HudPlay, PlatesMayChangeAndGoAtAnyMoment) {
  // The same seed repeats the same play, which makes a failure reproducible.
  random.seed(setting("HUD_SEED", 1));
  // The groups keep their plates across leaveWorld(), so the canvas that holds them must survive
  // it too.
  engine::keep(screen);
  std::vector<Ref<Follow>> groups(6);
  for (int i = setting("HUD_FRAMES", 300); i-- > 0;) {
    if (chance(150)) leaveWorld();
    if (visitsWorld()) {
      playUnits();
      playView();
      if (chance(100)) checkNextPlate();
    }
    playGroup(groups[number(6)]);  // groups of elements also change between two visits to the world
    playGroup(groups[number(6)]);
    frame();
    // Stops at the first failure, before further moves bury its cause.
    if (HasFailure()) return;
  }
  enterWorld();
  checkNextPlate();
  leaveWorld();
  for (const char* text : {"null select empty", "已经注册 id="}) {
    // Whether these errors occur depends on the random moves, so each is expected only if it was
    // really logged.
    if (engine.logged(text)) engine.expectError(text);
  }
}

}  // namespace
}  // namespace client
