#pragma once
#include "engine/frame/time.h"
#include "engine/scene/transform.h"

namespace client::Vorn::UI {

// The steps of a content on its way to a place. It slows down as it comes near, and also ends where
// something holds the content back.
struct GlideStep {
  explicit GlideStep(engine::Vec2 goal) : goal(goal) {}

  // False when this was the last one. A frame without length is none.
  bool operator()(const engine::Ref<engine::Transform>& content) {
    float seconds = engine::Time::delta();
    if (seconds <= 0) return true;
    engine::Vec2 at = content->anchoredPosition();
    if (at == last) return false;
    last = at;
    at = lerp(at, goal, seconds * 10);
    bool near = dot(goal - at, goal - at) < 0.25f;
    content->setAnchoredPosition(near ? goal : at);
    return !near;
  }

  engine::Vec2 goal;
  engine::Vec2 last{-1000, -10000};
};

}  // namespace client::Vorn::UI
