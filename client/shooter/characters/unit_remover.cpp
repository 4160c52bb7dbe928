/*
 * Each fixed step is first taken off `duration`; with one second or less left, the object is
 * lowered by that same length, so it sinks one unit in a second.
 */
#include "client/shooter/characters/unit_remover.h"

#include "client/shooter/characters/cha_state.h"
#include "engine/frame/time.h"
#include "engine/scene/transform.h"

namespace client::Vorn::ShootingGame {

UnitRemover::UnitRemover() {
  LUA_CONSTRUCTOR(UnitRemover);
  join(engine::Pass::FixedStep);
}

void UnitRemover::fixedUpdate() {
  LUA_METHOD(fixedUpdate);
  float step = engine::Time::fixedDelta();
  duration -= step;
  if (duration <= 1) transform()->setPosition(transform()->position() - engine::Vec3{0, step, 0});
}

REGISTER_TYPE(UnitRemover);

}  // namespace client::Vorn::ShootingGame
