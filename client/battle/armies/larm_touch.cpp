// The player drags an army onto ground, armies and castles.
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/larm.h"
#include "client/castles/guide_manager.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_input_manager.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client {

using Msg = GameDefine::ArmMsg;

bool LArm::OnTouchBegin() {
  LUA_METHOD(OnTouchBegin);
  if (isDeath) return false;
  BeginDrag();
  if (IsMyself) Tell(Msg::Tap_SELF, {true});
  return true;
}

void LArm::JumpTouchBegin() {
  LUA_METHOD(JumpTouchBegin);
  if (isDeath || !ArmManager::Instance()->GetIsCanDrag(ArmId, true)) return;
  BeginDrag();
  Tell(Msg::Tap_SELF, {true});
}

void LArm::BeginDrag() {
  LUA_METHOD(BeginDrag);
  isPressed_ = true;
  lastTold_ = 0;
  target_.Begin(ArmId);
}

bool LArm::OnTouchDrag(float deltaTime) {
  LUA_METHOD(OnTouchDrag, deltaTime);
  constexpr int pause = 1;  // the rules hear of the drag in every second short frame only
  if (!IsMyself || !isPressed_ || isDeath) return false;
  Ref<UInput> fingers = UInput::Instance();
  if (fingers->TouchCountChage() && fingers->curTouchCount > 1) {
    TellRules(LuaEventKey::CancelDragLegion, {ArmId});
    ResetState();
    return true;
  }
  Ref<GuideManager> guide = GuideManager::Instance();
  bool isAtEdge = false;
  if (guide->NewGuideFinish()) {
    isAtEdge = fingers->curTouchCount == 1 && fingers->CheckDragScreenEdge();
    if (isAtEdge) BigWorldInputManager::Instance()->MoveCamraToDir(deltaTime);
    target_.TellOfLongDrag(deltaTime);
    if (!isPressed_) return true;  // the rules have taken the army from the finger
  }
  TroopTarget::Pointed pointed;
  if (!CheckSelectTarget(pointed.army, pointed.castle)) ClearLastClick();
  const Ref<LArm>& army = pointed.army;
  if (pointed) {
    target_.Choose(pointed, army && army->AType != ArmType::Gather && army != Ref(this));
  }
  if (!ArmManager::Instance()->GetIsCanDrag(ArmId, true)) return false;
  int frame = engine::Time::frame();
  const bool isShort = engine::Time::unscaledDelta() < engine::tunedFrame;
  if (isShort && !isAtEdge && frame - lastTold_ <= pause) return true;
  lastTold_ = frame;
  target_.Tell(!guide->IsNewGuideAnimation());
  return true;
}

bool LArm::CheckSelectTarget(Out<Ref<LArm>> army, Out<Ref<LCastle>> castle) {
  LUA_METHOD(CheckSelectTarget, army, castle);
  return target_.Look(army, castle);
}
void LArm::ClearLastClick() {
  LUA_METHOD(ClearLastClick);
  target_.Leave();
}

void LArm::OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                      engine::Vec3 clickPoint) {
  LUA_METHOD(OnTouchEnd, rayType, rayActor, clickPoint);
  if (!isPressed_) return;
  bool canDrag = ArmManager::Instance()->GetIsCanDrag(ArmId, true);
  if (!std::exchange(isPressed_, false)) return;  // the rules have taken the army away instead
  // A finger that can't drag the army moves the map instead, and so stays on the army.
  bool isSwipe = !(IsMyself && canDrag) && target_.IsFarFromBeginning();
  if (rayActor == Ref(this)) {
    if (!isSwipe) Tell(Msg::SELECT_SELF);
  } else if (canDrag && !isDeath) {  // the army may have fallen during the drag
    target_.TellDrop(rayType, rayActor, clickPoint);
  }
  if (IsMyself) TellRules(LuaEventKey::ReleaseSelfLegion, {ArmId});
  ClearLastClick();
}

void LArm::ResetState() {
  LUA_METHOD(ResetState);
  isPressed_ = false;
  target_.Leave();
}

}  // namespace client
