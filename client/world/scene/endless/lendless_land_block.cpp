/*
 * Holds the state of one square and turns touches on it into drags, drops and taps. Its view
 * learns of changes by message: StateChange makes it read the state again, DragValid carries
 * whether a drop fits and where the legion is. A touch begins by noting the ground under the
 * finger, drags the legion once the finger has left that spot, and ends in a tap, an exchange or
 * the legion's return. The army itself is moved through BigWorldManager, and the selection goes
 * through EndlessLandManager, which calls back into ChangeSelect.
 */
#include "client/world/scene/endless/lendless_land_block.h"

#include <cmath>

#include "client/core/lua_event_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "client/world/scene/touched_ground.h"

namespace client {

using engine::Vec3;
using EndlessMsg = GameDefine::EndlessMsg;
using EndlessState = GameDefine::EndlessState;

namespace {

// Half the edge of a block. The view's collider is 5 by 5 to match, so the two must change
// together.
constexpr float halfSize = 2.5f;
constexpr float stillDistance = 0.1f;  // a finger that has moved no further holds still

}  // namespace

void LEndlessLandBlock::Init(int uid, int posIndex, Vec3 pos, bool isSelf) {
  LUA_METHOD(Init, uid, posIndex, pos, isSelf);
  ID(uid);
  posIndex_ = posIndex;
  isSelf_ = isSelf;
  // The height is dropped: a pos of {10, 3, 20} gives a block at {10, 0, 20}.
  originPos_ = {pos.x, 0, pos.z};
  SetCurPosition(originPos_, false);
}

void LEndlessLandBlock::Disable() {
  LUA_METHOD(Disable);
  LActor::Disable();
  posIndex_ = 0;
  // Leaves a pooled block without legion, selection or hiding. isSelf_ and originPos_ keep their
  // old values until the next Init.
  Reset();
}
void LEndlessLandBlock::Reset() {
  LUA_METHOD(Reset);
  legionUid_ = 0;
  isSelected_ = isHidden_ = false;
}

int64_t LEndlessLandBlock::LegionId() const { LUA_GET(LegionId, legionUid_); }
void LEndlessLandBlock::SetLegionId(int64_t legionUid) {
  LUA_METHOD(SetLegionId, legionUid);
  legionUid_ = legionUid;
  // The view reads the block while it handles this message, so the id must be stored before.
  TellView(EndlessMsg::StateChange, {});
}

void LEndlessLandBlock::ChangeSelect(bool select) {
  LUA_METHOD(ChangeSelect, select);
  isSelected_ = select;
  TellView(EndlessMsg::StateChange, {});
  // Brings the legion home from wherever a drag has left it.
  if (!select && legionUid_ > 0) ReturnLegion();
}

void LEndlessLandBlock::SetVisible(bool visible) {
  LUA_METHOD(SetVisible, visible);
  isHidden_ = !visible;
  TellView(EndlessMsg::StateChange, {});
}

bool LEndlessLandBlock::CheckPointInBounds(Vec3 pos) const {
  LUA_METHOD(CheckPointInBounds, pos);
  // The edges count as inside and the height is ignored. For a block at x 10, x from 7.5 to 12.5
  // fits.
  return isSelf_ && std::abs(pos.x - originPos_.x) <= halfSize &&
         std::abs(pos.z - originPos_.z) <= halfSize;
}

void LEndlessLandBlock::TellView(EndlessMsg message, const Args& values) {
  LUA_METHOD(TellView, message, values);
  SendMessage(static_cast<int>(message), values);
}
void LEndlessLandBlock::MoveArmy(Vec3 pos) const {
  LUA_METHOD(MoveArmy, pos);
  BigWorldManager::Instance()->SetEndlessArmyPos(legionUid_, pos);
}
void LEndlessLandBlock::ReturnLegion() {
  LUA_METHOD(ReturnLegion);
  // The order is the one the view reads: whether a drop fits, then the point. Giving the block's
  // own place makes the view hide its add marker and put the select marker back.
  TellView(EndlessMsg::DragValid, {true, originPos_});
  MoveArmy(originPos_);
}

// Fingers on a block

bool LEndlessLandBlock::OnTouchBegin() {
  LUA_METHOD(OnTouchBegin);
  lastDragingPos_ = TouchedGround();
  return false;
}

bool LEndlessLandBlock::OnTouchDrag(float deltaTime) {
  LUA_METHOD(OnTouchDrag, deltaTime);
  Vec3 finger = TouchedGround();
  // Measured from where the touch began, as lastDragingPos_ isn't moved on during the drag. A
  // finger that comes back to within 0.1 of its start therefore leaves the legion at the last
  // point it was sent to.
  if (engine::distance(finger, lastDragingPos_) <= stillDistance) return true;
  if (!isSelf_ || UInput::Instance()->curTouchCount != 1) return false;
  Ref<EndlessLandManager> land = EndlessLandManager::Instance();
  // Comes before the test for a legion, so dragging on an own empty block selects it too and ends
  // an earlier selection.
  land->ChangeBlockSelect(ID());
  if (legionUid_ == 0) return false;
  if (finger == Vec3()) return true;  // the finger points beside the ground
  if (!isSelected_) ChangeSelect(true);
  // The land is asked, not this block alone, so the drop shows as valid over any own block.
  TellView(EndlessMsg::DragValid, {land->CheckPointInBounds(finger), finger});
  MoveArmy(finger);
  return true;
}

// For an own block, letting go over itself is a tap, over another own block an exchange, and
// anywhere else the legion goes home. An empty block that isn't tapped moves nothing.
void LEndlessLandBlock::OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                                   Vec3 clickPoint) {
  LUA_METHOD(OnTouchEnd, rayType, rayActor, clickPoint);
  if (!isSelf_ || !IsEnable()) return;
  auto target = rayType == WorldRayTarget::EndlessActor ? refCast<LEndlessLandBlock>(rayActor)
                                                        : Ref<LEndlessLandBlock>();
  if (target == Ref(this)) return Tapped();
  // The flag is cleared here without telling the manager, which still holds this uid as selected.
  // The next drag sets the flag again through ChangeBlockSelect.
  if (!target) isSelected_ = false;
  if (legionUid_ == 0) return;
  if (!target || !target->IsSelf()) return ReturnLegion();
  // Source first, then target: a drop from index 2 onto index 5 tells the rules 2, 5, once the
  // legions have been exchanged.
  Args places{posIndex_, target->PosIndex()};
  // Must be off before the exchange, because SetLegionId redraws the view, which would otherwise
  // still take this block for selected.
  isSelected_ = false;
  EndlessLandManager::Instance()->ExchangeBlockLegion(ID(), target->ID());
  TellRules(LuaEventKey::OnChangeEndlessBlockLegion, places);
}

void LEndlessLandBlock::Tapped() {
  LUA_METHOD(Tapped);
  bool isEmpty = legionUid_ == 0;
  // Gathered before ChangeBlockSelect tells the rules of the selection, so the click reports the
  // block as it was when tapped, even if a handler changes it.
  Args told{posIndex_, isEmpty};
  if (!isEmpty) {
    ChangeSelect(true);
    // A drag can end over the block it began on and counts as a tap then, so the legion is put
    // back in the middle.
    ReturnLegion();
  }
  // A finger that drags nothing moves the map with it, and is still over the block: only its way on
  // the screen tells a swipe.
  bool isSwipe = isEmpty && UInput::Instance()->HasDragged();
  // A tap on an empty block ends the selection instead of taking it, and so does a swipe.
  EndlessLandManager::Instance()->ChangeBlockSelect(isEmpty ? 0 : ID());
  if (isSwipe) return;
  TellRules(LuaEventKey::OnClickEndlessBlock, told);
}

// What the block's view reads

EndlessState LEndlessLandBlock::State() const {
  LUA_GET(State);
  // Hiding wins over selection. The selection is kept meanwhile and shows again with the block.
  if (isHidden_) return EndlessState::Hide;
  return isSelected_ ? EndlessState::Select : EndlessState::Normal;
}
bool LEndlessLandBlock::IsSelf() const { LUA_GET(IsSelf, isSelf_); }
int LEndlessLandBlock::PosIndex() const { LUA_GET(PosIndex, posIndex_); }
Vec3 LEndlessLandBlock::OriginPos() const { LUA_GET(OriginPos, originPos_); }

}  // namespace client
