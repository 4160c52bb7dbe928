#pragma once
#include <string>

#include "engine/device/device.h"
#include "engine/frame/input.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "tests/engine_fixture.h"

// The screens that players hold in their hands, and what they see and touch there. A test of a panel or a control
// asks where on each of them something stands, and presses with a finger:
//
//   for (const Screen& screen : screens) {
//     SCOPED_TRACE(screen.name);
//     take(screen);
//     ...  // opens the panel
//     EXPECT_TRUE(isOnScreen(button));
//     tap(engine, middleOf(button));
//   }
namespace client {

struct Screen {
  std::string name;
  engine::Vec2i pixels;
  float cutOut = 0;  // width of the cut-out at the screen's left side
};
inline const Screen screens[] = {{"common", {1920, 1080}},
                                 {"wide", {2520, 1080}},
                                 {"narrow", {1024, 768}},
                                 {"notched", {2340, 1080}, 100}};

inline void take(const Screen& screen) {
  engine::Device& device = engine::device();
  device.screen = screen.pixels;
  device.safeArea = {screen.cutOut, 0, static_cast<float>(screen.pixels.x) - screen.cutOut,
                     static_cast<float>(screen.pixels.y)};
}

// What a rectangle of the user interface covers, in pixels.
inline engine::Rect onScreen(const engine::Ref<engine::Transform>& place) {
  auto corners = place->worldCorners();
  return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}
inline engine::Vec2 middleOf(const engine::Ref<engine::Transform>& place) {
  return onScreen(place).center();
}
// Whether all of a rectangle is on the screen, beside the cut-out.
inline bool isOnScreen(const engine::Ref<engine::Transform>& place) {
  constexpr float rounding = 0.5f;
  engine::Rect seen = onScreen(place), room = engine::device().safeArea;
  return seen.width > 0 && seen.height > 0 && seen.x >= room.x - rounding &&
         seen.y >= room.y - rounding && seen.right() <= room.right() + rounding &&
         seen.top() <= room.top() + rounding;
}

inline void tap(engine::TestEngine& engine, engine::Vec2 at) {
  int finger = engine::Input::press(at);
  engine.step(0.01);
  engine::Input::lift(finger);
  engine.step(0.01);
}

}  // namespace client
