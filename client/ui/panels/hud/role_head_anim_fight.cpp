// The part of RoleHeadAnim that moves the head icon.
#include "client/battle/armies/fight_manager.h"
#include "client/core/engine_object_extensions.h"
#include "client/ui/panels/hud/hud_manager.h"
#include "client/ui/panels/hud/role_head_anim.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Quat;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float wayInAFrame = 0.07f;  // the share of the head's way that it goes in a frame
constexpr int framesBetweenSidesteps = 20;

Vec2 Turned(Vec2 dir, int degrees) {
  Vec3 turned =
      engine::angleAxis(static_cast<float>(degrees), Vec3::forward) * Vec3{dir.x, dir.y, 0};
  return {turned.x, turned.y};
}

// The plate's position counts from its own parent, while the head's counts from the plate. A head
// without a parent gets the origin.
Vec3 PlateOf(const Transform& head) {
  Ref<Transform> plate = head.parent();
  return plate ? plate->localPosition() : Vec3();
}

}  // namespace

void RoleHeadAnim::ToFight(int64_t myId, bool isTween, bool isArm) {
  LUA_METHOD(ToFight, myId, isTween, isArm);
  isFindOther_ = false;
  myId_ = myId;
  isArm_ = isArm;
  isFight_ = true;
  isTweenStart_ = isTween;
  // Starts at 10 of the 20 frames, so the first look at other heads comes after half the usual
  // wait.
  tickSpace_ = framesBetweenSidesteps / 2;
  HudManager::Instance()->ResignAnim(Ref<RoleHeadAnim>(this), avoidLevel_);
  ChangeSkillIconPos();
}

void RoleHeadAnim::FightEnd() {
  LUA_METHOD(FightEnd);
  ReceiveAnim();
  isFight_ = isFindOther_ = false;
  // Keeps update calling MoveHead, which now glides towards RestPos until the head is close
  // enough.
  isMoveBack_ = true;
  HudManager::Instance()->UnResignAnim(id());
}

void RoleHeadAnim::Receive() {
  LUA_METHOD(Receive);
  ReceiveAnim();
  // With both movement flags off, update goes on to lay the head to rest, and with isMonster_ off
  // it uses the place of players' heads.
  isFight_ = isMoveBack_ = isTapArmy_ = isMonster_ = false;
}

void RoleHeadAnim::ToUserInitPos() {
  LUA_METHOD(ToUserInitPos);
  Rest(false);
}

void RoleHeadAnim::ToMonsterInitPos() {
  LUA_METHOD(ToMonsterInitPos);
  Rest(true);
}

Vec3 RoleHeadAnim::RestPos() const {
  LUA_METHOD(RestPos);
  return isMonster_ ? Vec3() : initPos_;
}

void RoleHeadAnim::Rest(bool isMonster) {
  LUA_METHOD(Rest, isMonster);
  isFight_ = isMoveBack_ = false;
  isMonster_ = isMonster;
  SetHeadPos(RestPos());
  // The line's end counts from the plate's parent, so the plate's position is added: a rest place
  // of (0, -10) on a plate at (0, 30) gives (0, 20).
  if (Ref<Transform> head = headTrans) DrawLine(RestPos() + PlateOf(*head), Quat::identity);
}

// Draws the line from the plate to the head.
void RoleHeadAnim::DrawLine(Vec3 to, Quat rotation) {
  LUA_METHOD(DrawLine, to, rotation);
  Ref<Transform> line = lineTrans;
  if (!line) return;
  EngineObjectExtensions::MoveUI(line, to, true);
  line->setRotation(rotation);
  // Must follow the move, since the length is read from the line's new position.
  RushLineSize();
}

void RoleHeadAnim::RushLineSize() {
  LUA_METHOD(RushLineSize);
  constexpr float heightForLength = 0.6f;
  Ref<Transform> line = lineTrans;
  if (!line) return;
  const Vec3 to = line->localPosition();
  // The width stays and the height follows the distance from the origin: a line at (30, 40) is 50
  // away and gets a height of 30.
  line->setSizeDelta({line->sizeDelta().x, length(Vec2{to.x, to.y}) * heightForLength});
}

void RoleHeadAnim::SetHeadPos(Vec3 pos) {
  LUA_METHOD(SetHeadPos, pos);
  for (const Ref<Transform>& one : {headTrans.lock(), headTransFollow1.lock()}) {
    if (one) EngineObjectExtensions::MoveUI(one, pos, true);
  }
}

// Moves the head, in each frame of a fight and of the way back.
void RoleHeadAnim::MoveHead() {
  LUA_METHOD(MoveHead);
  Ref<Transform> head = headTrans;
  if (!head) return;
  endPos_ = GetEndDir();
  // Needs the new endPos_, whose sign chooses the side of the skill icons.
  if (isFindOther_) ChangeSkillIconPos();

  const Vec3 plate = PlateOf(*head), place = head->localPosition();
  const Vec3 before{place.x, place.y, 0};
  Vec3 target{endPos_.x, endPos_.y, 0};
  if (isFight_) {
    // In a fight endPos_ counts from the plate's parent, but the head is placed relative to the
    // plate. With endPos_ (230, 0) and a plate at (0, 40) the target is (230, -40). On the way
    // back endPos_ is already relative to the plate.
    target -= Vec3{plate.x, plate.y, 0};
  } else {
    constexpr float isThere = 0.2f;
    isMoveBack_ = distance(target, before) >= isThere;
  }
  bool jumps = isFight_ && isFindOther_ && !isTweenStart_;
  // The jump happens once, in the first frame in which the enemy's direction is known. After it
  // the head glides after its target.
  if (jumps) isTweenStart_ = true;
  Vec3 now =
      jumps ? target : lerp(before, target, engine::approach(wayInAFrame, engine::Time::delta()));
  SetHeadPos(now);

  Vec3 way = now + plate;
  float turn = engine::angle(Vec3::right, way);
  // The angle has no sign, so the side of the horizontal axis gives it. A way straight up yields
  // 90 + 270 = 360, no turn at all; straight down yields -90 + 270 = 180.
  DrawLine(way, engine::angleAxis((way.y > 0 ? turn : -turn) + 180 + 90, Vec3::forward));
}

Vec2 RoleHeadAnim::GetEndDir() {
  LUA_METHOD(GetEndDir);
  if (!isFight_) return {RestPos().x, RestPos().y};
  Vec2 dir;
  isFindOther_ = FightManager::Instance()->GetFrightSceneDir(myId_, dir);
  tickSpace_ += engine::tunedFrames(engine::Time::delta());
  // Time is counted as frames at 30 a second, so a look comes after a little more than 20 / 30,
  // about 0.67 seconds, at whatever rate the game draws.
  if (tickSpace_ > framesBetweenSidesteps) {
    tickSpace_ = 0;
    // May change moveAngle_, which the return below already uses in this frame.
    CheckMovePos(dir);
  }
  return Turned(dir, moveAngle_) * static_cast<float>(fightLength);
}

// Turns the head aside, a little more to each side in turn, until no other head is in the way.
void RoleHeadAnim::CheckMovePos(Vec2 dir) {
  LUA_METHOD(CheckMovePos, dir);
  constexpr int step = 10, most = 140;
  auto isFree = [&](int angle) {
    // Stored before the test, so the angle that ends the search is the one that stays.
    moveAngle_ = angle;
    return !HudManager::Instance()->CheckMove(Ref<RoleHeadAnim>(this),
                                              DirToWorldPostion(Turned(dir, angle)));
  };
  // The straight direction is tried first, so the head returns to it once nothing is in the way.
  if (isFree(0)) return;
  // Tries 10, -10, 20, -20 and so on. If every direction is taken, the head stays at the last one
  // tried, -140 degrees.
  for (int angle = step; angle <= most; angle += step) {
    if (isFree(angle) || isFree(-angle)) return;
  }
}

Vec3 RoleHeadAnim::DirToWorldPostion(Vec2 dir) const {
  LUA_METHOD(DirToWorldPostion, dir);
  Ref<Transform> head = headTrans, plate = head ? head->parent() : none;
  if (!plate) return {};
  dir = dir * static_cast<float>(fightLength);
  // The same change from the plate's parent to the plate as in MoveHead, then on to the world,
  // where heads are compared.
  return plate->toWorld(Vec3{dir.x, dir.y, 0} - plate->localPosition());
}

void RoleHeadAnim::SetIsTapArmy(bool isTap) {
  LUA_METHOD(SetIsTapArmy, isTap);
  isTapArmy_ = isTap;
  ChangeSkillIconPos();
}

void RoleHeadAnim::ChangeSkillIconPos() {
  LUA_METHOD(ChangeSkillIconPos);
  // Zero counts as right. An endPos_.x of -230 gives place 1, or 2 for a tapped army; if the list
  // has no such entry, the icons stay where they are.
  size_t side = endPos_.x >= 0 ? 0 : isTapArmy_ ? 2 : 1;
  Ref<Transform> icons = skillTrans;
  if (!icons || side >= skillTransPos.size()) return;
  icons->setAnchoredPosition({skillTransPos[side].x, skillTransPos[side].y});
}

Vec3 RoleHeadAnim::GetHeadPos() const {
  LUA_METHOD(GetHeadPos);
  Ref<Transform> head = headTrans;
  return head ? head->position() : Vec3();
}

int RoleHeadAnim::GetAvoidLevel() const {
  LUA_METHOD(GetAvoidLevel);
  return avoidLevel_;
}

bool RoleHeadAnim::IsCheckToMove(Vec3 pos, int moveLevel) const {
  LUA_METHOD(IsCheckToMove, pos, moveLevel);
  constexpr float tooNear = 0.5f;  // the distance at which heads are too near, squared
  Vec3 way = pos - GetHeadPos();
  // Only an icon with a lower level holds its place, so two heads never both give way to each
  // other. The squared limit of 0.5 is a distance of about 0.71: at 0.6 (0.36) the other head must
  // move, at 0.8 (0.64) it needn't.
  return headTrans && avoidLevel_ < moveLevel && dot(way, way) < tooNear;
}

}  // namespace client
