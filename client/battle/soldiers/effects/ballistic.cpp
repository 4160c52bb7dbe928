/*
 * Works out the next place of an effect from plain data and leaves its inputs unchanged. CalcTrans
 * picks a move by bullet type, and the move returns the fields that it has worked out. What has to
 * last between frames, such as a missile's speed and turn rate, comes back in the result, so the
 * caller must carry it into the next call.
 */
#include "client/battle/soldiers/effects/ballistic.h"

#include "client/battle/soldiers/bullets/homing.h"
#include "engine/frame/frame_rate.h"

namespace client {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr float snapDistance = 0.95f;  // nearer missiles face their target at once

Vec3 FollowSoldierPos(const HubData& hub, const AffectData& effect) {
  Vec3 offset = effect.initPos * hub.effectScale;
  if (hub.isReDir == 0) return transformPoint(hub.soldierMat, offset);
  const auto& m = hub.soldierMat.m;
  // Elements 12 to 14 are the translation of the matrix. The soldier's own rotation is left out,
  // and hub.angle about the vertical axis takes its place.
  return Vec3{m[12], m[13], m[14]} + engine::angleAxis(hub.angle, Vec3::up) * offset;
}

// The near edge of the target.
Vec3 CalcEndPos(const HubData& hub, const AffectData& effect) {
  Vec3 end = hub.enmyPos - normalized(hub.enmyPos - effect.position) * hub.enmyRadius;
  // End points near the ground are raised to 0.5; those below -0.1 stay where they are.
  if (end.y >= -0.1f && end.y < 0.5f) end.y = 0.5f;
  return end;
}

// How much of its way an effect has behind it that arrives at the time `end`. 1 for an effect
// without a way.
float Progress(const AffectData& effect, float end) {
  float time = end - effect.startTime;  // rounding may make this time negative
  // Started at 2 and arriving at 4, an effect is halfway at time 3.
  return time > 0 ? (effect.currTime - effect.startTime) / time : 1;
}

float SqrDistance(const Vec3& a, const Vec3& b) { return dot(a - b, a - b); }

AffectRetData FollowSelf(const HubData& hub, const AffectData& effect) {
  return {.position = FollowSoldierPos(hub, effect),
          .rotation = hub.soldierRot * engine::fromEuler(effect.initDir),
          .localScale = Vec3::one * (effect.initScale * hub.effectScale)};
}

// Both ends come from the effect, not from the hub, so a moving enemy doesn't bend this flight.
AffectRetData LineMove(const AffectData& effect) {
  Vec3 place = lerp(effect.startPos, effect.endPos, Progress(effect, effect.endTime));
  return {.position = place, .sqrDist = SqrDistance(effect.endPos, place)};
}

AffectRetData MissileMove(float deltaTime, const HubData& hub, const AffectData& effect) {
  const AffectData::Missile& missile = effect.missileData;
  Vec3 toTarget = hub.enmyPos - effect.position;
  Vec3 direction = normalized(toTarget), heading = effect.rotation * Vec3::forward;
  // Measured before the move, whereas LineMove and TailMove measure from the new place.
  float sqrDist = dot(toTarget, toTarget);
  // The returned turn rate builds on this one, so a missile that has come near keeps the high rate
  // if the result is carried on.
  float rate = sqrDist < snapDistance * snapDistance ? Homing::atOnce : missile.rotationRat;
  float off = angle(heading, direction);
  bool turnsFast = effect.currTime - effect.startTime > missile.turnTime;

  AffectRetData ret{.endPos = hub.enmyPos};
  float frames = engine::tunedFrames(deltaTime);
  // The gain of speed already counts in this frame's move, but the gain of the turn rate only in
  // the next frame, as the turn below uses `rate`.
  ret.speed = missile.speed + (off < Homing::ahead ? missile.acceleratedVeocity * frames : 0);
  ret.rotationRat = rate + (turnsFast ? missile.turnAddSpeed2 : missile.turnAddSpeed1) * frames;
  // The share of the angle to turn in this frame: 30 degrees off at 90 degrees per second and 0.1
  // seconds gives 9 degrees, a share of 0.3.
  ret.rotation =
      engine::lookRotation(slerp(heading, direction, engine::divide(deltaTime * rate, off, 1)));
  ret.position = effect.position + ret.rotation * Vec3::forward * (ret.speed * deltaTime);
  // A target at the world's origin counts as reached.
  float sqrEnd = dot(hub.enmyPos, hub.enmyPos);
  // A target at (0.2, 0, 0) reports 0.04, however far away the missile is.
  ret.sqrDist = sqrEnd >= 0.1f ? sqrDist : sqrEnd;
  return ret;
}

// The model's forward axis points from the enemy back to the shooter, and its z scale is the
// length: a beam 8 units long gets (1, 1, 8).
AffectRetData LaserMove(const HubData& hub, const AffectData& effect) {
  Vec3 end = CalcEndPos(hub, effect);
  return {.position = FollowSoldierPos(hub, effect),
          .rotation = engine::lookRotation(effect.position - end),
          .localScale = {1, 1, distance(effect.position, end)},
          .endPos = end};
}

// The end point is worked out anew in each call, so the head bends after a moving enemy. With an
// end time of 3 and a fading time of 0.2 it arrives at 2.8.
AffectRetData TailMove(const HubData& hub, const AffectData& effect) {
  Vec3 end = CalcEndPos(hub, effect);
  float arrival = effect.endTime - effect.tileData.showTime;
  Vec3 place = lerp(effect.startPos, end, Progress(effect, arrival));
  return {.position = place,
          .rotation = engine::lookRotation(effect.position - end),
          .localScale = Vec3::one * (effect.initScale * hub.effectScale),
          .endPos = end,
          .sqrDist = SqrDistance(effect.endPos, place)};
}

}  // namespace

AffectRetData Ballistic::CalcTrans(float deltaTime, const HubData& hub, const AffectData& effect) {
  switch (effect.type) {
    case BulletType::showEffect:
    case BulletType::lastingEffect: return FollowSelf(hub, effect);
    case BulletType::levelBullet: return LineMove(effect);
    case BulletType::missileBullet: return MissileMove(deltaTime, hub, effect);
    case BulletType::laserBullet: return LaserMove(hub, effect);
    case BulletType::tailBullet: return TailMove(hub, effect);
    default: return {.rotation = Quat::identity};
  }
}

}  // namespace client
