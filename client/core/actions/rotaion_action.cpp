#include "client/core/actions/rotaion_action.h"

#include <cmath>

#include "engine/math/math.h"

namespace client::GameAction {

RotaionAction::RotaionAction() { LUA_CONSTRUCTOR(RotaionAction); }

void RotaionAction::Begin() {
  LUA_METHOD(Begin);
  current = From;
}

void RotaionAction::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!Advance(deltaTime)) return;
  float begin = isRevert ? To : From;
  float end = isRevert ? From : To;
  current = engine::lerp(begin, end, Progress());
  // Between large numbers rounding may never bring the value that close to its end, so time ends
  // the change, too.
  if (std::abs(end - current) >= 0.001f && lastDeltaTime < Delay) {
    OnValueChangedHanler();
    return;
  }
  current = end;
  OnActionDone();
}

float RotaionAction::Current() const { LUA_GET(Current, current); }

}  // namespace client::GameAction
