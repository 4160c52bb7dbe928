// A frame of 300 plates that follow the world, with 3 rectangles each, beside the same projections and
// writes; and a change of detail level over 256 elements, beside 256 tweens.
#include <benchmark/benchmark.h>

#include "benchmarks/world_view.h"
#include "client/scene/camera_messages.h"
#include "client/ui/panels/hud/hud_manager.h"
#include "client/ui/panels/hud/hud_tween_alpha_manager.h"

namespace client {
namespace {

using engine::Transform;
using engine::Vec3;

// Measures two jobs of the HUD, each beside a version that calls the engine directly. For the
// plates, World holds 300 places and a flat list of rectangles; the manager follows them through
// registered groups, the bare loop projects and writes by itself. For the change of level, 256
// canvas groups fade in and out, either through messages to the tween manager or through tweens
// made by hand.
constexpr int plates = 300, rectangles = 3, elements = 256;

struct World : WorldView {
  World() {
    hud->SetScaleFactory(none, 1, 1);
    for (int i = 0; i < plates; ++i) {
      // The plates form a grid of 20 by 15: plate 0 stands at (480, 0, 480), plate 299 at (499, 0,
      // 494).
      places.push_back({480 + static_cast<float>(i % 20), 0, 480 + static_cast<float>(i / 20)});
      for (int j = 0; j < rectangles; ++j) {
        // Rectangles are stored plate after plate, so those of plate i begin at i * rectangles.
        // Both benchmarks count on that.
        rects.push_back(engine::createObject("plate", canvas)->transform());
        rects.back()->makeRect();
      }
    }
  }

  Ref<HudManager> hud = HudManager::Instance();
  // Made in the initializer, as the constructor's body already needs it as the parent of the
  // plates.
  Ref<engine::SceneObject> canvas = [] {
    Ref<engine::SceneObject> made = engine::createObject("canvas");
    made->transform()->makeRect();
    return made;
  }();
  std::vector<Vec3> places;
  std::vector<Ref<Transform>> rects;
};

void PlatesFollow(benchmark::State& state) {
  World world;
  for (int i = 0; i < plates; ++i) {
    Ref<UpdateHUDScreenPosGroup> group = world.hud->GetHUDFollow();
    group->SetUidAndType(0, static_cast<int>(UpdateHUDScreenPosGroup::HudType::followPos));
    // Plate 2 gets the rectangles 6 to 8.
    auto first = world.rects.begin() + i * rectangles;
    group->AddTrackPos(static_cast<int>(UpdateHUDScreenPosGroup::PosType::anchPos),
                       {first, first + rectangles}, world.places[i]);
    world.hud->RegisterHUDFollow(group);
    group->SetHUDVisible(true);
  }
  for (auto _ : state) world.hud->LateUpdate(0);
  // Checked after the loop, since only LateUpdate moves the rectangles. If the last one is still
  // at zero, the time would say nothing.
  if (world.rects.back()->anchoredPosition() == engine::Vec2())
    state.SkipWithError("Nothing moves");
}
BENCHMARK(PlatesFollow)->Unit(benchmark::kMicrosecond);

void PlatesFollowBare(benchmark::State& state) {
  World world;
  for (auto _ : state) {
    for (int i = 0; i < plates; ++i) {
      // One projection serves all three rectangles of a plate.
      Vec3 seen = world.camera->worldToViewport(world.places[i]);
      for (int j = 0; j < rectangles; ++j) {
        Transform& rect = *world.rects[i * rectangles + j];
        // Viewport coordinates run from 0 to 1 across the screen, so the middle (0.5, 0.5) becomes
        // (960, 540).
        rect.setAnchoredPosition({seen.x * 1920, seen.y * 1080});
        rect.setLocalScale(Vec3::one);
      }
    }
  }
}
BENCHMARK(PlatesFollowBare)->Unit(benchmark::kMicrosecond);

std::vector<Ref<engine::CanvasGroup>> groups() {
  std::vector<Ref<engine::CanvasGroup>> made;
  for (int i = 0; i < elements; ++i) {
    made.push_back(engine::createObject("element")->add<engine::CanvasGroup>());
  }
  return made;
}

// There and back, with a frame of the fades.
void LevelChanges(benchmark::State& state) {
  engine::TestEngine engine;
  auto manager = engine::createObject("manager")->add<HudTweenAlphaManager>();
  for (const auto& group : groups()) manager->Enter(group->transform(), none, group, 3, 5);
  // One message is used throughout; its level is set anew before each post.
  auto change = New<LodIdChange>();
  for (auto _ : state) {
    // Level 4 lies between the bounds 3 and 5 given to Enter and level 6 beyond them, so each post
    // crosses a bound.
    for (int level : {4, 6}) {
      change->lodId = level;
      EventManager::Instance()->PostMessage(EEventType::LodChange, change);
      engine::stepTweens();
    }
  }
  Singletons::ForgetAll();
}
BENCHMARK(LevelChanges)->Unit(benchmark::kMicrosecond);

void LevelChangesBare(benchmark::State& state) {
  engine::TestEngine engine;
  std::vector<Ref<engine::CanvasGroup>> all = groups();
  // Holds the latest tween of each element, and nothing before the first round.
  std::vector<Ref<engine::Tween>> tweens(elements);
  for (auto _ : state) {
    for (float alpha : {1.0f, 0.0f}) {
      for (int i = 0; i < elements; ++i) {
        // The former tween has to go first, or two of them would write to the same alpha.
        kill(tweens[i]);
        // The lambdas hold plain pointers, which stay valid because the list of all groups
        // outlives the loop.
        engine::CanvasGroup* group = all[i].get();
        tweens[i] = engine::tweenTo<float>([group] { return group->alpha; },
                                           [group](float now) { group->alpha = now; }, alpha, 0.4f);
        // Whoever has faded is switched off.
        engine::SceneObject* element = group->object().get();
        // Fading in waits 0.1 seconds and leaves the object switched on; fading out starts at once
        // and switches it off when it is done.
        tweens[i]
            ->owner(all[i])
            ->ease(engine::Ease::InOutCubic)
            ->delay(alpha > 0 ? 0.1f : 0)
            ->onComplete({all[i], [element, alpha] { element->setActive(alpha > 0); }});
      }
      engine::stepTweens();
    }
  }
}
BENCHMARK(LevelChangesBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client
