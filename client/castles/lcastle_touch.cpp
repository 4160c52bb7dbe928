// Fingers on a castle: taps, troops that are dragged out of it, and the castle that is
// carried elsewhere.
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/larm.h"
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/touched_ground.h"

namespace client {

using engine::Vec3;
using Msg = GameDefine::MapMsg;

namespace {

// At the screen's edge the camera moves along.
void ScrollAtEdge(float deltaTime) {
  // Exactly one finger moves the camera, so a gesture with two fingers doesn't scroll as well.
  Ref<UInput> fingers = UInput::Instance();
  if (fingers->curTouchCount != 1 || !fingers->CheckDragScreenEdge()) return;
  BigWorldInputManager::Instance()->MoveCamraToDir(deltaTime);
}

}  // namespace

// Starts a press. Whether troops may be dragged is asked once here and holds for the gesture until
// EndDrag clears it. The highlight sent with true is taken back later by OnTouchDrag, OnTouchEnd,
// EndDrag or ResetState.
bool LCastle::OnTouchBegin() {
  LUA_METHOD(OnTouchBegin);
  isPressed_ = true;
  dragsTroops_ = false;
  pressCamCenter_ = GameUtility::ScreenCenterToTerrainPos();
  // The first step of a carried castle is measured from here, so the castle keeps its distance to
  // the finger and doesn't jump below it.
  lastDragingPos_ = TouchedGround();
  troops_.Begin(CastleId);
  canDragTroops_ = ArmManager::Instance()->GetIsCanDrag(CastleId, false);
  if (!isPlacing_ && canDragTroops_) Tell(Msg::SELECT_SELF_Long, {true});
  return false;
}

// Decides what a long press means. On one's own castle the troops are now in hand; on another
// castle whose troops could be dragged the press ends. If neither holds, nothing changes and
// letting go can still count as a tap.
void LCastle::TimeCheckShowLongTouch(bool isShow) {
  LUA_METHOD(TimeCheckShowLongTouch, isShow);
  if (!isPressed_) return;  // the press has ended already
  if (!isShow) {
    isPressed_ = false;
  } else if (IsSelf) {
    dragsTroops_ = true;
    Tell(Msg::Set_CanDelete, {false});
  } else if (canDragTroops_) {
    isPressed_ = dragsTroops_ = false;
  }
}

// Answers whether the castle takes the drag for itself: true while it is carried or its troops are
// dragged, false when the finger moved before the long press was reached.
bool LCastle::OnTouchDrag(float deltaTime) {
  LUA_METHOD(OnTouchDrag, deltaTime);
  if (isPlacing_ || !canDragTroops_) {
    isPressed_ = false;
    if (isPlacing_) DragToPlace(deltaTime);
    return isPlacing_;
  }
  if (!dragsTroops_) {
    // The exchange lets the first drag step alone withdraw the highlight; later steps find the
    // press already ended.
    if (std::exchange(isPressed_, false)) Tell(Msg::SELECT_SELF_Long, {false});
    return false;
  }
  DragTroops(deltaTime);
  return true;
}

void LCastle::DragTroops(float deltaTime) {
  LUA_METHOD(DragTroops, deltaTime);
  // A second finger calls the drag off. The rules hear of it first, then ResetState clears the
  // flags and the target.
  if (UInput::Instance()->curTouchCount > 1) {
    TellRules(LuaEventKey::CancelDragLegion, {CastleId});
    return ResetState();
  }
  ScrollAtEdge(deltaTime);
  troops_.TellOfLongDrag(deltaTime);
  if (!dragsTroops_) return;  // the rules have called the troops back
  TroopTarget::Pointed pointed;
  if (!CheckSelectTarget(pointed.army, pointed.castle)) ClearLastSelect();
  // Over its own castle the finger has no goal yet, so nothing is chosen or told.
  if (pointed.castle == Ref(this)) return;
  const Ref<LArm>& army = pointed.army;
  // The flag is true for an army that is neither one's own nor gathering. A castle without an army
  // gives false.
  if (pointed) troops_.Choose(pointed, army && army->AType != ArmType::Gather && !army->IsMyself);
  troops_.Tell();
}

bool LCastle::CheckSelectTarget(Out<Ref<LArm>> army, Out<Ref<LCastle>> castle) {
  LUA_METHOD(CheckSelectTarget, army, castle);
  return troops_.Look(army, castle);
}
void LCastle::ClearLastSelect() {
  LUA_METHOD(ClearLastSelect);
  troops_.Leave();
}

void LCastle::OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor, Vec3 clickPoint) {
  LUA_METHOD(OnTouchEnd, rayType, rayActor, clickPoint);
  pointsAtFog_ = false;
  if (!isPressed_) return;
  if (dragsTroops_) return ReleaseTroops(rayType, rayActor, clickPoint);
  isPressed_ = false;
  // The map may glide on under a finger that taps, or follow an army.
  bool isTap = rayType != WorldRayTarget::None && !UInput::Instance()->HasDragged();
  Args who{CastleType, IsSelf, CastleId};
  Tell(Msg::SELECT_SELF_Long, {false});
  if (isTap) TellRules(LuaEventKey::ClickCastle, who);
}

// Ends a drag of troops. Back on the castle they came from, the drop isn't told, so letting go
// there calls the march off.
void LCastle::ReleaseTroops(WorldRayTarget rayType, const Ref<LActor>& rayActor, Vec3 clickPoint) {
  LUA_METHOD(ReleaseTroops, rayType, rayActor, clickPoint);
  bool isBack = rayActor == Ref(this);
  isPressed_ = isBack;
  EndDrag();
  TellRules(LuaEventKey::ReleaseSelfLegion, {CastleId});
  if (isBack) return;  // the last target stays highlighted
  troops_.TellDrop(rayType, rayActor, clickPoint);
  // A castle that the finger has only just reached is unmarked, too.
  if (auto goal = refCast<LCastle>(rayActor)) goal->Tell(Msg::SELECT_CASTLE, {false, CastleId});
  ClearLastSelect();
}

// Ends whatever the fingers were doing. A drag is ended with both of its messages, a mere press
// takes back the highlight it had set, and without either just the target is left.
void LCastle::ResetState() {
  LUA_METHOD(ResetState);
  pointsAtFog_ = false;
  bool wasPressed = std::exchange(isPressed_, false);
  if (dragsTroops_) {
    EndDrag();
  } else if (wasPressed && canDragTroops_) {
    Tell(Msg::SELECT_SELF_Long, {false});
  }
  troops_.Leave();
}

void LCastle::EndDrag() {
  LUA_METHOD(EndDrag);
  // Cleared before the messages go out, so a ResetState that follows finds no drag and sends
  // neither of them again.
  canDragTroops_ = dragsTroops_ = false;
  Tell(Msg::Set_CanDelete, {true});
  Tell(Msg::SELECT_SELF_Long, {false});
}

bool LCastle::CheckPlace() {
  LUA_METHOD(CheckPlace);
  // Fog decides first; the arena is checked just when the finger isn't over fog. The result is
  // kept, because UpdatePlacingVaild compares it with the next one.
  return bPlacingVaild = !pointsAtFog_ && CastleManager::Instance()->CheckVaildArena(Ref(this));
}

void LCastle::TellPlacing() {
  LUA_METHOD(TellPlacing);
  Tell(Msg::COLLISIONVAILD, {bPlacingVaild});
  TellRules(LuaEventKey::CASTLEOVERLARP, {CastleId, bPlacingVaild});
}

bool LCastle::bPlacing() const { LUA_GET(bPlacing, isPlacing_); }
void LCastle::bPlacing(bool isPlacing) {
  LUA_SET(bPlacing, isPlacing);
  // A wish that changes nothing stops here, so OnCarry hears one call for each start and each end.
  if (std::exchange(isPlacing_, isPlacing) == isPlacing) return;
  if (isPlacing) {
    SetCastleVisible(true);  // the castle may come from beyond the view
  } else {
    Tell(Msg::SHOWPLACECOLLIDER, {false});
  }
  CastleManager::Instance()->OnCarry(Ref(this));
}

// May be called again while the castle is being placed: bPlacing then returns at once, but the
// ground is shown anew.
void LCastle::PlaceCastle() {
  LUA_METHOD(PlaceCastle);
  bPlacing(true);
  Tell(Msg::SHOWPLACECOLLIDER, {true});
}

// Tells the state even if it is the same as before. RCastle calls this when the ground has just
// appeared and has no colour for the state yet.
void LCastle::RefreshPlaceCastle() {
  LUA_METHOD(RefreshPlaceCastle);
  CheckPlace();
  TellPlacing();
}

// Unlike RefreshPlaceCastle this tells changes alone, so a drag doesn't send the same state with
// each step.
void LCastle::UpdatePlacingVaild() {
  LUA_METHOD(UpdatePlacingVaild);
  if (!isPlacing_) return;
  bool before = bPlacingVaild;
  if (CheckPlace() != before) TellPlacing();
}

// Over fog, and while the finger points beside the ground, the castle stays where it is.
void LCastle::DragToPlace(float deltaTime) {
  LUA_METHOD(DragToPlace, deltaTime);
  Vec3 finger = TouchedGround();
  // Vec3() stands for a finger beside the ground.
  if (finger == Vec3()) return;
  pointsAtFog_ =
      CastleManager::Instance()->CheckCastleColliderIsInFog({finger.x, finger.z}, collisionSize);
  // Over fog lastDragingPos_ isn't touched. When the finger comes out again, the castle makes up
  // the whole way at once and keeps its distance to it.
  if (!pointsAtFog_) {
    ScrollAtEdge(deltaTime);
    // The ground is asked for again, since scrolling may have moved the camera and the same finger
    // then points elsewhere. If x was 10 and is now 13, a castle at 40 goes to 43.
    Vec3 last = std::exchange(lastDragingPos_, TouchedGround());
    if (last != Vec3()) SetCurPosition(WorldPlace() + (lastDragingPos_ - last), false);
  }
  // Needed over fog as well: the castle hasn't moved, but pointsAtFog_ makes its place a bad one.
  UpdatePlacingVaild();
}

}  // namespace client
