/*
 * Declares the component that passes pointer events of the maze board to the rules, and a static
 * helper for the colour of tiles. The engine calls the lower-case handlers, which hand the event
 * on to the upper-case methods, where the work is done. The component's one field of its own is
 * the id that goes out with the events.
 */
#pragma once
#include "client/core/object.h"
#include "engine/scene/transform.h"
#include "engine/ui/pointer.h"

namespace client {

// Tells the rules of clicks and drags on the board of the maze.
class ShootMazeRaycastHelper : public engine::Component,
                               public engine::ClickHandler,
                               public engine::DragHandler {
 public:
  void OnPointerClick(engine::PointerEvent& event);
  void OnBeginDrag(engine::PointerEvent& event);
  void OnDrag(engine::PointerEvent& event);
  void OnEndDrag(engine::PointerEvent& event);
  void onPointerClick(engine::PointerEvent& event) override {
    LUA_METHOD(onPointerClick, event);
    OnPointerClick(event);
  }
  void onBeginDrag(engine::PointerEvent& event) override {
    LUA_METHOD(onBeginDrag, event);
    OnBeginDrag(event);
  }
  void onDrag(engine::PointerEvent& event) override {
    LUA_METHOD(onDrag, event);
    OnDrag(event);
  }
  void onEndDrag(engine::PointerEvent& event) override {
    LUA_METHOD(onEndDrag, event);
    OnEndDrag(event);
  }

  int id = 0;  // the board's id, which the rules get with each event
  BOOST_DESCRIBE_CLASS(ShootMazeRaycastHelper, (engine::Component), (id), (), ())
};

// Holds no state; the tile to tint comes in with the call.
class ShootMazeTileColorHelper : public Object {
 public:
  static void ChangeTileDark(const Ref<engine::Transform>& trs, bool dark);
  BOOST_DESCRIBE_CLASS(ShootMazeTileColorHelper, (Object), (), (), ())
};

}  // namespace client
