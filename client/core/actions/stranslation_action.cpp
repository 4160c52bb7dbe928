/*
 * Moves along an arc by turning a direction around a centre, which is worked out anew at each
 * start.
 */
#include "client/core/actions/stranslation_action.h"

namespace client::GameAction {

STranslationAction::STranslationAction() { LUA_CONSTRUCTOR(STranslationAction); }

void STranslationAction::Begin() {
  LUA_METHOD(Begin);
  CalculatePoints();
  TranslationAction::Begin();
}

void STranslationAction::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!Advance(deltaTime)) return;
  MoveTo(center + engine::slerp(dir1, dir2, Progress()), lastDeltaTime >= Delay);
}

void STranslationAction::CalculatePoints() {
  LUA_METHOD(CalculatePoints);
  // From (0,0,0) to (2,0,0) the centre is (1,-0.2,0). At the midpoint itself the two directions
  // would be opposite and leave the arc's plane undefined.
  center = (From + To) * 0.5f - engine::Vec3{0, 0.2f, 0};
  dir1 = From - center;
  dir2 = To - center;
}

}  // namespace client::GameAction
