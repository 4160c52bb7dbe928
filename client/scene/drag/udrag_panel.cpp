/*
 * Shifts layers of artwork along x while a finger drags, then eases them back frame by frame. The
 * flag reset_ decides who moves them: onBeginDrag clears it, so that update leaves the layers to
 * the finger; onEndDrag sets it; Rest clears it again. start has to record beginPos before that,
 * since the way back aims there.
 */
#include "client/scene/drag/udrag_panel.h"

#include <cmath>

#include "client/shell/game_settings.h"
#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/scene/transform.h"

namespace client {

using engine::PointerEvent;
using engine::Vec2;

namespace {

// The layers, without those whose artwork is gone.
std::vector<dragMoveLayer>& Present(std::vector<dragMoveLayer>& layers) {
  // Erases from the panel's own list, so a lost layer is gone for good and the loops can use
  // rectTrans unchecked.
  std::erase_if(layers, [](const dragMoveLayer& layer) { return !layer.rectTrans; });
  return layers;
}

}  // namespace

UDragPanel::UDragPanel() {
  LUA_CONSTRUCTOR(UDragPanel);
  join(engine::Pass::Update);
}

void UDragPanel::start() {
  LUA_METHOD(start);
  for (dragMoveLayer& layer : Present(dragLayers)) {
    layer.beginPos = layer.rectTrans->anchoredPosition();
  }
}

void UDragPanel::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  reset_ = false;
  beginPos_ = event.pressedAt;
}

void UDragPanel::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  for (dragMoveLayer& layer : Present(dragLayers)) {
    Vec2 place = layer.rectTrans->anchoredPosition();
    // The finger's way in the panel's units, since the panel may be drawn larger or
    // smaller than designed.
    Ref<engine::Transform> panel = layer.rectTrans->parent();
    // At a panel scale of 2, a movement of 10 gives a way of 5; a layer with dragSpeed 0.5 then
    // moves by 2.5.
    const float way = engine::divide(event.movement.x, panel ? panel->lossyScale().x : 1);
    layer.rectTrans->setAnchoredPosition({place.x + way * layer.dragSpeed, place.y});
  }
}

void UDragPanel::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  // Set ahead of the return below, so the layers spring back after short and canceled drags, too.
  reset_ = true;
  float way = event.position.x - beginPos_.x;
  // With a screen 1000 wide and a limit of 0.5, a way of 250 gives exactly 0.5 and turns nothing;
  // it takes more.
  if (event.canceled || std::abs(way) / (GameSettings::GetScreenWidth() * 0.5f) <= switchLimit)
    return;
  way < 0 ? turnRight() : turnLeft();
}

void UDragPanel::update() {
  LUA_METHOD(update);
  if (!reset_) return;
  constexpr float near = 0.1f;
  bool moved = false;
  for (dragMoveLayer& layer : Present(dragLayers)) {
    Vec2 place = layer.rectTrans->anchoredPosition();
    if (std::abs(place.x - layer.beginPos.x) <= near) continue;
    moved = true;
    float share = layer.dragSpeed * 10 * engine::tunedFrame;
    float x = engine::lerp(place.x, layer.beginPos.x,
                           engine::approach(share, engine::Time::unscaledDelta()));
    layer.rectTrans->setAnchoredPosition({x, place.y});
  }
  // Easing leaves small remainders, so once each layer is within 0.1 along x, Rest sets the exact
  // places and ends the work.
  if (!moved) Rest();
}

void UDragPanel::onEnable() {
  LUA_METHOD(onEnable);
  if (reset_) Rest();  // nobody saw the rest of the layers' way back
}

void UDragPanel::Rest() {
  LUA_METHOD(Rest);
  reset_ = false;
  for (dragMoveLayer& layer : Present(dragLayers)) {
    layer.rectTrans->setAnchoredPosition(layer.beginPos);
  }
}

REGISTER_TYPE(UDragPanel);

}  // namespace client
