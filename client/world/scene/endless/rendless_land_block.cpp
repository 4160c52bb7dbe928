/*
 * Draws one block as a model with three markers, and gives it a collider that the finger's ray can
 * hit. Enable places the object and asks for the model, and TakeModel finds the markers in it;
 * until then ShowState has no transform_ and does nothing. Afterwards messages from the logic
 * block drive the view: StateChange chooses the marker anew, DragValid colours the ruler and moves
 * the select marker. valid_ remembers which colour was asked for last, so that repeated drag
 * messages don't set it again.
 */
#include "client/world/scene/endless/rendless_land_block.h"

#include "client/core/game_utility/game_utility.h"
#include "client/ui/panels/ui_helper.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;
using engine::Vec3;
using EndlessState = GameDefine::EndlessState;

namespace {

void Show(const Weak<Transform>& marker, bool visible) {
  // A marker is empty when the model has no such child or is gone.
  if (marker) marker->object()->setActive(visible);
}

}  // namespace

void REndlessLandBlock::Made() {
  LUA_METHOD(Made);
  RActor::Made();
  Target(engine::createObject("EndlessBlock")->transform());
}

void REndlessLandBlock::Enable() {
  LUA_METHOD(Enable);
  if (IsEnable()) return;
  // A failed cast keeps the earlier block.
  if (auto block = refCast<LEndlessLandBlock>(LogicActor())) block_ = block;
  RActor::Enable();
  Ref<Transform> target = Target();
  if (!block_ || !target) return;
  // Scale and place are set after the parent, so that they hold under the new one.
  target->setParent(Parent);
  target->setLocalScale(Vec3::one);
  target->setPosition(block_->OriginPos());
  // Added once and then kept, since a pooled view comes through Enable again with every use.
  if (!boxCollider_) boxCollider_ = target->object()->add<engine::BoxCollider>();
  boxCollider_->trigger = true;
  // Reaches 2.5 to each side, like halfSize in the logic block. If they differed, the ray and
  // CheckPointInBounds would disagree about the block's edge.
  boxCollider_->size = {5, 0.1f, 5};
  boxCollider_->center = {};
  boxCollider_->setEnabled(true);
  model_.Wear("models/prefabs/endlessblock", target, this, &REndlessLandBlock::TakeModel);
  // Serves a model that is there already. While transform_ is empty this does nothing, and
  // TakeModel draws the state later.
  ShowState();
}

void REndlessLandBlock::Disable() {
  LUA_METHOD(Disable);
  RActor::Disable();
  // The next ChangeSelectValid(true) then counts as a change and paints the ruler green.
  valid_ = false;
}

void REndlessLandBlock::Destroy() {
  LUA_METHOD(Destroy);
  RActor::Destroy();
  model_.TakeOff();
  block_ = none;
}

void REndlessLandBlock::TakeModel() {
  LUA_METHOD(TakeModel);
  model_.Model()->setName("endlessblock");
  transform_ = model_.Model()->transform();
  transform_->setLocalScale(Vec3::one * 0.8f);
  transform_->setLocalPosition({});
  GameUtility::SetAllLayer(Target()->object(), engine::Layers::number(GameDefine::EndlessLayer));
  addTrans_ = UIHelper::FindChild("gfx_common_gz_03", transform_);
  hadTrans_ = UIHelper::FindChild("gfx_common_gz_02", transform_);
  selectTrans_ = UIHelper::FindChild("gfx_common_gz_01", transform_);
  if (Ref<Transform> ruler = UIHelper::FindChild("fx_common_gz_01", selectTrans_)) {
    ruler_ = ruler->object()->get<engine::MeshRenderer>();
    valid_ = false;  // the ruler has no colour yet
  }
  // If the model comes while the view is disabled, the drawing is left to Enable.
  if (IsEnable()) ShowState();
}

bool REndlessLandBlock::HasOwnLegion() const {
  LUA_METHOD(HasOwnLegion);
  return block_ && block_->IsSelf() && block_->LegionId() > 0;
}

void REndlessLandBlock::ShowState() {
  LUA_METHOD(ShowState);
  if (!transform_ || !block_) return;
  EndlessState state = block_->State();
  SetVisible(state != EndlessState::Hide);
  // The markers stay as they were while hidden; the next StateChange that shows the block sets
  // them.
  if (state == EndlessState::Hide) return;
  bool isSelected = state == EndlessState::Select && HasOwnLegion();
  bool isEmpty = block_->IsSelf() && !HasOwnLegion();
  // Exactly one marker comes on. An own empty block shows the add marker while more legions are
  // allowed, a selected own block with a legion shows the select marker, and the rest show the
  // taken one. So an own empty block shows as taken once the limit is reached, and another
  // player's block always does.
  bool canTake = isEmpty && !EndlessLandManager::Instance()->LegionMax();
  Show(addTrans_, canTake);
  Show(hadTrans_, !canTake && !isSelected);
  Show(selectTrans_, isSelected);
  if (!isSelected) return;
  // A drag may have left the marker under the finger.
  if (selectTrans_) selectTrans_->setPosition(block_->OriginPos());
  ChangeSelectValid(true);
}

void REndlessLandBlock::ChangeSelectValid(bool valid) {
  LUA_METHOD(ChangeSelectValid, valid);
  if (valid == valid_) return;
  valid_ = valid;
  if (!ruler_ || !HasOwnLegion()) return;
  ruler_->setValue("_Color", valid ? greenRulerColor : redRulerColor);
}

void REndlessLandBlock::Reset() {
  LUA_METHOD(Reset);
  ChangeSelectValid(false);
}

void REndlessLandBlock::OnReceiveMsg(int message, const Args& ps) {
  LUA_METHOD(OnReceiveMsg, message, ps);
  if (message == static_cast<int>(GameDefine::EndlessMsg::StateChange)) return ShowState();
  if (message != static_cast<int>(GameDefine::EndlessMsg::DragValid)) return;
  ChangeSelectValid(ps.Get<bool>(0));
  ShowDrag(ps.Get<Vec3>(1));
}

void REndlessLandBlock::ShowDrag(Vec3 point) {
  LUA_METHOD(ShowDrag, point);
  if (!transform_ || !block_ || block_->LegionId() <= 0) return;
  // The add marker marks the place the legion has left. The exact comparison works because
  // ReturnLegion sends originPos_ itself.
  Show(addTrans_, point != block_->OriginPos());
  if (selectTrans_) selectTrans_->setPosition(point);
}

}  // namespace client
