/*
 * Keeps the blocks of the endless land as pairs, a logic block and its view under one uid, and
 * passes on to them what the rules and the finger's ray ask for. Spawning takes both halves from
 * pools and binds the view to its logic block; later calls look the uid up in blocks_ and mostly
 * change the logic half, which tells its view by message. The selected block is remembered by uid,
 * not by reference, so each use looks it up again and copes with finding none. Made has to run
 * before the first spawn, because the views hang under the root it creates.
 */
#include "client/world/scene/endless/endless_land_manager.h"

#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Vec3;

void EndlessLandManager::Made() {
  LUA_METHOD(Made);
  root_ = engine::createObject("REndless")->transform();
}

Ref<LEndlessLandBlock> EndlessLandManager::SpawnEndlessBlock(int uid, int posIndex, Vec3 pos,
                                                             bool isSelf) {
  LUA_METHOD(SpawnEndlessBlock, uid, posIndex, pos, isSelf);
  if (Ref<LEndlessLandBlock> known = blocks_.Find(uid)) return known;
  // The selected block was an earlier one with this uid.
  if (uid == curSelectBlockUid_) curSelectBlockUid_ = 0;
  Ref<LEndlessLandBlock> block;
  bool isNew = blocks_.logicPool->Spwan(block);
  block->Init(uid, posIndex, pos, isSelf);
  // Init comes first, so that uid, place and owner are set whichever call follows. Start is for a
  // block the pool has just made, Enable for one that is used again.
  isNew ? block->Start() : block->Enable();

  Ref<REndlessLandBlock> view;
  isNew = blocks_.renderPool->Spwan(0, view);
  // The view's Enable takes its block from LogicActor and its parent from Parent, so both must be
  // set before it is woken.
  view->LogicActor(block);
  view->Parent = root_;
  isNew ? view->Start() : view->Enable();
  blocks_.Add(uid, block, view);
  return block;
}

void EndlessLandManager::DeleteEndlessBlock(int uid) {
  LUA_METHOD(DeleteEndlessBlock, uid);
  blocks_.Delete(uid);
}

bool EndlessLandManager::CheckInEndless() const {
  LUA_METHOD(CheckInEndless);
  return !blocks_.alive.empty();
}

// Legions

void EndlessLandManager::SetLegionByUid(int uid, int64_t legionUid) {
  LUA_METHOD(SetLegionByUid, uid, legionUid);
  if (Ref<LEndlessLandBlock> block = blocks_.Find(uid)) block->SetLegionId(legionUid);
}

// Swaps the legions of two blocks, either of which may be empty: with legion 7 on the first and 0
// on the second, the first ends with 0 and the second with 7. Nothing changes unless both uids are
// found.
void EndlessLandManager::ExchangeBlockLegion(int uid1, int uid2) {
  LUA_METHOD(ExchangeBlockLegion, uid1, uid2);
  Ref<LEndlessLandBlock> first = blocks_.Find(uid1), second = blocks_.Find(uid2);
  if (!first || !second) return;
  int64_t legion = first->LegionId();
  first->SetLegionId(second->LegionId());
  second->SetLegionId(legion);
  // Runs after both ids are swapped, so that each army is sent to the block it now belongs to.
  for (const auto& block : {first, second}) {
    BigWorldManager::Instance()->SetEndlessArmyPos(block->LegionId(), block->OriginPos());
  }
  ChangeBlockSelect(uid2);
}

bool EndlessLandManager::LegionMax() const { LUA_GET(LegionMax, legionMax_); }
void EndlessLandManager::SetLegionNumMax(bool max) {
  LUA_METHOD(SetLegionNumMax, max);
  // The new value is stored before the loop, since the views ask LegionMax while they draw. An
  // unchanged value redraws nothing.
  if (std::exchange(legionMax_, max) == max) return;
  for (const auto& [uid, block] : blocks_.alive) block.render->ShowState();
}

// Blocks of the endless land

void EndlessLandManager::ChangeBlockSelect(int uid) {
  LUA_METHOD(ChangeBlockSelect, uid);
  Ref<LEndlessLandBlock> before = blocks_.Find(curSelectBlockUid_);
  if (uid == curSelectBlockUid_) {
    if (before) before->ChangeSelect(true);  // a finger may have ended the selection
    return;
  }
  curSelectBlockUid_ = uid;
  // Losing the selection also sends the block's legion, if it has one, back to its own place.
  if (before) before->ChangeSelect(false);
  Ref<LEndlessLandBlock> selected = uid == 0 ? none : blocks_.Find(uid);
  // The rules get false alone when no block is selected or the uid isn't found, otherwise true and
  // the block's index. Selecting the block with index 3 tells them true, 3.
  Args values{static_cast<bool>(selected)};
  if (selected) {
    selected->ChangeSelect(true);
    values.push_back(selected->PosIndex());
  }
  TellRules(LuaEventKey::OnSelectEndlessBlockLegion, values);
}

void EndlessLandManager::SetBlockVisible(bool visible, bool onlyHideEnemy) {
  LUA_METHOD(SetBlockVisible, visible, onlyHideEnemy);
  for (const auto& [uid, block] : blocks_.alive) {
    // With onlyHideEnemy set, own blocks are passed over when showing as well as when hiding.
    if (!onlyHideEnemy || !block.logic->IsSelf()) block.logic->SetVisible(visible);
  }
}

void EndlessLandManager::ResetAllBlocks() {
  LUA_METHOD(ResetAllBlocks);
  // Set directly rather than through ChangeBlockSelect, so the rules hear of no new selection and
  // no army is moved.
  curSelectBlockUid_ = 0;
  for (const auto& [uid, block] : blocks_.alive) {
    // The logic half goes first: once its legion is gone, the view's Reset just clears its flag
    // and doesn't paint the ruler red.
    block.logic->Reset();
    block.render->Reset();
  }
}

bool EndlessLandManager::CheckPointInBounds(Vec3 pos) const {
  LUA_METHOD(CheckPointInBounds, pos);
  for (const auto& [uid, block] : blocks_.alive) {
    if (block.logic->CheckPointInBounds(pos)) return true;
  }
  return false;
}

// Blocks under a finger

bool EndlessLandManager::OnCast(const Ref<SceneObject>& go, Out<Ref<LActor>> castObj) {
  LUA_METHOD(OnCast, go, castObj);
  auto block = blocks_.Hit(go);
  // The logic half is handed out, as it is the one that handles touches. A miss empties castObj,
  // so no earlier actor is left in it.
  castObj = block ? block->logic : none;
  return block.has_value();
}

bool EndlessLandManager::OnCastArrar(const std::vector<Ref<SceneObject>>& go,
                                     std::vector<Ref<LActor>>& outActorList, Out<int> index,
                                     Vec3 worldPos, bool bRayCastAll) {
  LUA_METHOD(OnCastArrar, go, outActorList, index, worldPos, bRayCastAll);
  index = -1;
  return false;
}

void EndlessLandManager::Destroy() {
  LUA_METHOD(Destroy);
  // The root is held weakly and may be gone already, hence the check.
  if (root_) engine::destroy(root_->object());
  blocks_.Destroy();
}

}  // namespace client

// These explicit instantiations put the code of both base templates for this class into this
// translation unit.
template class client::ManagerBase<client::EndlessLandManager>;
template class client::ModuleManager<client::EndlessLandManager>;
