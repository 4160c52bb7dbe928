#pragma once
#include "client/ui/widgets/lists/uscroll_rect.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client::Vorn::UI {

// Moves the content of a scroll area step by step to a place, or as near to it as the area lets it
// rest. The content slows down as it comes near, and also stops where something holds it back.
struct GlideStep {
  GlideStep(UScrollRect& area, engine::Vec2 goal)
      : goal(goal), way(area.BeginWay({&area, [&area, goal] { area.PutContent(goal); }})) {}

  // Makes a step of the glide. False when it was the last one. In a frame without length nothing
  // moves.
  bool operator()(UScrollRect& area) {
    if (!area.IsOn(way)) return false;
    float seconds = engine::Time::unscaledDelta();
    if (seconds <= 0) return true;
    engine::Ref<engine::Transform> content = area.content;
    engine::Vec2 at = content->anchoredPosition();
    if (at == last) return false;
    last = at;
    area.stopMovement();
    const engine::Vec2 end = area.RestNear(goal);
    at = lerp(at, end, engine::approach(10 * engine::tunedFrame, seconds));
    bool near = dot(end - at, end - at) < 0.25f;
    content->setAnchoredPosition(near ? end : at);
    return !near;
  }

  engine::Vec2 goal;
  int way;
  engine::Vec2 last{-1000, -10000};
};

}  // namespace client::Vorn::UI
