/*
 * Carries one reward to its target by sending copies of a tail effect along curves, with an
 * optional burst at the start. BurstOut or SendTails loads the effects, OnTail sends the tails,
 * and the arrival of the last one leads to End. End also runs when no tail can be loaded or the
 * object is destroyed, and only its first call has an effect. The places, times and callbacks have
 * to be set before the tails are sent.
 */
#include "client/presentation/rewards/reward_flight.h"

#include "client/core/engine_object_extensions.h"
#include "client/core/game_utility/bezier.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/timers/timer_system.h"
#include "client/presentation/rewards/coin_fly_effect.h"
#include "client/presentation/sound/audio_manager.h"
#include "engine/base/log.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace {

constexpr int pieces = 10;     // straight pieces of a tail's way
constexpr float ahead = 0.3f;  // how far ahead on its way a tail looks

// Hangs a copy of an effect on an object, at the object's own place, as large as the
// effect was made.
Ref<Transform> Hang(const Ref<engine::Template>& effect, const Ref<engine::SceneObject>& on) {
  Ref<Transform> place = engine::copy(effect, on)->transform();
  place->setLocalPosition({});
  place->setLocalScale(Vec3::one);
  return place;
}

}  // namespace

void RewardFlight::BurstOut(const std::string& baoPath, const std::string& tailPath,
                            float hideIconTime) {
  LUA_METHOD(BurstOut, baoPath, tailPath, hideIconTime);
  // The children are counted now, before the burst and the tails are hung below the same
  // transform, so that the timer hides only the icon's own parts.
  auto hideParts = [this, parts = transform()->childCount()] {
    for (int i = 0; i < std::min(parts, transform()->childCount()); ++i) {
      EngineObjectExtensions::SetUIActive(transform()->child(i), false);
    }
  };
  TimerSystem::Instance()->DelaySeconds(hideIconTime, {this, hideParts});
  burst_.LoadUnpaced(baoPath, this, &RewardFlight::OnBurst);
  SendTails(tailPath);
}

void RewardFlight::End() {
  LUA_METHOD(End);
  // Marked as over first, because destroying the object leads back here through onDestroy.
  if (std::exchange(isOver_, true)) return;
  burst_.Release();
  tail_.Release();
  GameUtility::UseHighFrameRate(false, false);
  engine::destroy(object());
  engine::guarded("the end of a flight", finishCb);
}

// Covers an object that is destroyed from outside in mid-flight: the frame rate is given back and
// whoever waits is still told.
void RewardFlight::onDestroy() {
  LUA_METHOD(onDestroy);
  End();
}

bool RewardFlight::OnBurst(const Ref<engine::Template>& burst) {
  LUA_METHOD(OnBurst, burst);
  if (burst) {
    Hang(burst, object());
  } else {
    GameUtility::UseHighFrameRate(false, false);
  }
  return static_cast<bool>(burst);
}

void RewardFlight::SendTails(const std::string& tailPath) {
  LUA_METHOD(SendTails, tailPath);
  tail_.LoadUnpaced(tailPath, this, &RewardFlight::OnTail);
}

bool RewardFlight::OnTail(const Ref<engine::Template>& tail) {
  LUA_METHOD(OnTail, tail);
  // Without a tail nothing would ever arrive, so the flight has to end here for finishCb to be
  // called.
  if (!tail) End();
  if (!tail) return false;
  Vec3 start = transform()->position(), half = (to - start) * 0.5f;
  // Bends the way to one side by turning half of it. From (0, 0) to (200, 0) with 30 degrees, the
  // control points are about (87, 50) and (87, -50).
  auto aside = [&](float angle) { return from + CoinFlyEffect::Rotate(half, {0, 0, 1}, angle); };
  SendTail(tail, aside(ctrlAngle), tailDelayTime, {this, &RewardFlight::ArriveTail});
  if (isThreefold) SendTail(tail, start, 0, {this, &RewardFlight::ArriveTail});
  // This tail has the longest delay and the same flying time as the others, so it arrives last and
  // may end the flight. With a delay of 0.2 and a flight of 0.75 seconds, that is after 1.15
  // seconds.
  SendTail(tail, aside(-ctrlAngle), 2 * tailDelayTime, {this, &RewardFlight::ArriveLast});
  return true;
}

void RewardFlight::SendTail(const Ref<engine::Template>& tail, Vec3 control, float delay,
                            const Delegate<void()>& arrived) {
  LUA_METHOD(SendTail, tail, control, delay, arrived);
  Vec3 start = transform()->position();
  std::vector<Vec3> way;
  // Begins at 1 because the tail already stands at the start; the tenth point is the target
  // itself.
  for (int i = 1; i <= pieces; ++i) {
    way.push_back(Bezier::EvaluateCubic(start, control, to, to, static_cast<float>(i) / pieces));
  }
  Ref<Transform> flying = Hang(tail, object());
  // A control point at the start makes the curve a straight line, on which the tail has no bend to
  // look along.
  bool isCurved = control != start;
  Ref<engine::Tween> flight = isCurved ? engine::moveLookingAhead(flying, way, tailMoveTime, ahead)
                                       : engine::moveAlong(flying, way, tailMoveTime);
  flight->delay(delay)->onComplete(arrived);
}

// Runs for each tail but the last, which reports through finishCb instead; a threefold flight
// therefore calls tailCb twice.
void RewardFlight::ArriveTail() {
  LUA_METHOD(ArriveTail);
  engine::guarded("a tail's arrival", tailCb);
  AudioManager::Instance()->PlayUISound(arriveSoundPath);
}

void RewardFlight::ArriveLast() {
  LUA_METHOD(ArriveLast);
  End();
  AudioManager::Instance()->PlayUISound(arriveSoundPath);
}

LUA_EXPOSE(RewardFlight);

}  // namespace client
