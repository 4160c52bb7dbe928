/*
 * Moves between two points at a pace read from a curve. Both ways to start check for a curve
 * first; without one they log an error and leave the action's state as it was.
 */
#include "client/core/actions/curve_translation_action.h"

#include "client/core/logger.h"

namespace client::GameAction {

CurveTranslationAction::CurveTranslationAction() { LUA_CONSTRUCTOR(CurveTranslationAction); }

void CurveTranslationAction::Start() {
  LUA_METHOD(Start);
  if (HasCurve()) TranslationAction::Start();
}

void CurveTranslationAction::DelayStart(float seconds) {
  LUA_METHOD(DelayStart, seconds);
  if (HasCurve()) TranslationAction::DelayStart(seconds);
}

void CurveTranslationAction::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!Advance(deltaTime)) return;
  // The last tick mostly overshoots, such as 1.1 seconds of 1, so the share of time is clamped
  // before the curve is asked.
  float share = AnimCurve.evaluate(engine::clamp01(Progress()));
  // Time alone ends the move, because a curve may reach the end value early and leave it again.
  MoveTo(engine::lerp(From, To, share), lastDeltaTime >= Delay);
}

bool CurveTranslationAction::HasCurve() const {
  LUA_METHOD(HasCurve);
  if (!AnimCurve.keys.empty()) return true;
  Logger::LogError("CurveTranslationAction error:AnimCurve is null");
  return false;
}

}  // namespace client::GameAction
