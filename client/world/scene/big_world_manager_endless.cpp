/*
 * Passes orders for the blocks of the endless land on to EndlessLandManager. A block is addressed
 * by the uid it was spawned with, and its position index plays no part in the later orders.
 */
#include "client/battle/armies/arm_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/endless/endless_land_manager.h"

namespace client {

// Both uid and posIndex are int, so swapping them compiles; the later calls need the uid.
Ref<LEndlessLandBlock> BigWorldManager::SpawnEndlessBlock(int uid, int posIndex, engine::Vec3 pos,
                                                          bool isSelf) {
  LUA_METHOD(SpawnEndlessBlock, uid, posIndex, pos, isSelf);
  return EndlessLandManager::Instance()->SpawnEndlessBlock(uid, posIndex, pos, isSelf);
}
void BigWorldManager::DelEndlessBlock(int uid) {
  LUA_METHOD(DelEndlessBlock, uid);
  EndlessLandManager::Instance()->DeleteEndlessBlock(uid);
}
void BigWorldManager::ResetEndlessBlock() {
  LUA_METHOD(ResetEndlessBlock);
  EndlessLandManager::Instance()->ResetAllBlocks();
}

// The block comes first as an int, the legion second as an int64_t. Swapped, they could still
// compile, and a large legion uid would be cut to an int.
void BigWorldManager::SetEndlessBlockLegionByUid(int uid, int64_t legionUid) {
  LUA_METHOD(SetEndlessBlockLegionByUid, uid, legionUid);
  EndlessLandManager::Instance()->SetLegionByUid(uid, legionUid);
}
void BigWorldManager::ChangeBlockSelect(int uid) {
  LUA_METHOD(ChangeBlockSelect, uid);
  EndlessLandManager::Instance()->ChangeBlockSelect(uid);
}
void BigWorldManager::CheckLegionNumMax(bool max) {
  LUA_METHOD(CheckLegionNumMax, max);
  EndlessLandManager::Instance()->SetLegionNumMax(max);
}
void BigWorldManager::SetEndlessBlockVisible(bool visible, bool onlyEnemy) {
  LUA_METHOD(SetEndlessBlockVisible, visible, onlyEnemy);
  EndlessLandManager::Instance()->SetBlockVisible(visible, onlyEnemy);
}

void BigWorldManager::SetEndlessArmyPos(int64_t uid, engine::Vec3 pos) {
  LUA_METHOD(SetEndlessArmyPos, uid, pos);
  if (Ref<LArm> army = ArmManager::Instance()->GetArmy(uid)) army->SetCurPosition(pos, false);
}

}  // namespace client
