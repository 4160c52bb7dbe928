/*
 * Orders come in through MoveBy, which only stores them, and DoUpdate spends them: it turns the
 * stored speeds into one step of the model's place and then clears both. So a character that
 * should keep moving needs a new MoveBy before each update. While canMove is false, MoveBy and
 * DoUpdate return at once.
 */
#include "client/shooter/characters/unit_move.h"

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "engine/frame/frame_rate.h"
#include "engine/scene/transform.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

void UnitMove::MoveBy(Vec3 velocity, Vec3 forceMove) {
  LUA_METHOD(MoveBy, velocity, forceMove);
  if (!canMove) return;
  this->velocity = velocity;
  this->forceMove = forceMove;
}

void UnitMove::DoUpdate(float deltaTime, const Ref<ChaState>& chaState) {
  LUA_METHOD(DoUpdate, deltaTime, chaState);
  if (!canMove || (velocity == Vec3() && forceMove == Vec3())) return;
  if (chaState->IsMainPlayer()) {
    // In each frame the speed changes by this share of what is missing, but at least by so much.
    constexpr float share = 0.2f, least = 0.2f;
    float speed = length(velocity), gap = std::abs(lastMoveDistance - speed);
    // A last speed of 0 means there is nothing to blend from, so a start takes the ordered speed
    // at once.
    if (lastMoveDistance != 0) {
      // With a last speed of 5 and an order of 3 the gap is 2. If approach gives 0.2 and
      // tunedFrames 1, the change is 0.4 and the speed becomes 3 + 1.6 = 4.6.
      float change = std::max(gap * engine::approach(share, deltaTime),
                              least * engine::tunedFrames(deltaTime));
      speed += std::copysign(std::max(gap - change, 0.0f), lastMoveDistance - speed);
      velocity = normalized(velocity) * speed;
    }
    lastMoveDistance = speed;
  }

  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  Ref<engine::Transform> place = chaState->transform;
  Vec3 from = place->position(), to = from + OnGround(velocity) * deltaTime;
  if (map && chaState->IsMainPlayer()) {
    map->FixTargetPosition(from, bodyRadius, to, static_cast<int>(moveType),
                           ignoreBorder && moveType == MoveType::fly, to);
  }
  place->setPosition(to);
  // The push starts from `to`, the place after the walk and its correction.
  if (map && forceMove != Vec3()) {
    Vec3 pushed;
    map->GetPosByRay(to, to + OnGround(forceMove) * deltaTime, pushed);
    place->setPosition(pushed);
  }
  velocity = forceMove = {};
}

void UnitMove::StopMoving() {
  LUA_METHOD(StopMoving);
  velocity = {};
}
void UnitMove::DisableMove() {
  LUA_METHOD(DisableMove);
  StopMoving();
  canMove = false;
}
void UnitMove::EnableRotate() {
  LUA_METHOD(EnableRotate);
  canMove = true;
}
Vec3 UnitMove::GetMoveDirection() const {
  LUA_METHOD(GetMoveDirection);
  return velocity;
}
bool UnitMove::hitObstacle() const { LUA_GET(hitObstacle, false); }

REGISTER_TYPE(UnitMove);

}  // namespace client::Vorn::ShootingGame
