// What fingers do with armies, and the ground that armies keep free of castles.
#include <algorithm>

#include "client/battle/armies/arena_rows.h"
#include "client/battle/armies/arm_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"

namespace client {

using engine::SceneObject;
using engine::Vec3;
using Msg = GameDefine::ArmMsg;

// Asks the Lua function IsCanDrag, which is looked up at the first call and then kept. Its yes
// counts only if the army or castle still exists afterwards.
bool ArmManager::GetIsCanDrag(int64_t uid, bool isArm) {
  LUA_METHOD(GetIsCanDrag, uid, isArm);
  using Ask = Delegate<bool(int64_t, bool)>;
  if (!isCanDrag_) isCanDrag_ = LuaManager::Instance()->GetLuaGlobalTable<Ask>("IsCanDrag");
  bool canDrag = false;  // stays false when the rule fails, so that the finger's drag still ends
  engine::guarded("ArmManager", [&] { canDrag = isCanDrag_(uid, isArm); });
  // The rules may also answer by taking away whom they are asked about.
  bool isThere = isArm ? IsThere(uid) : !!CastleManager::Instance()->GetLCastle(uid);
  return canDrag && isThere;
}

bool ArmManager::OnCast(const Ref<SceneObject>& go, Out<Ref<LActor>> army) {
  LUA_METHOD(OnCast, go, army);
  // Cleared first, so that after a miss the caller doesn't go on with an army from an earlier
  // cast.
  army = none;
  for (const auto& [uid, view] : _aliveRArm) {
    if (!go || !view->Target() || view->Target()->object() != go) continue;
    army = view->_lArm();
    return true;
  }
  return false;
}

bool ArmManager::OnCastByPos(Vec3 worldPos, Out<Ref<LActor>> army) const {
  LUA_METHOD(OnCastByPos, worldPos, army);
  army = none;
  for (const auto& [uid, view] : _aliveRArm) {
    // Readiness is tested first, so a view whose resources are still loading isn't asked about the
    // position.
    if (!view->IsResReady() || !view->OnCastByPos(worldPos)) continue;
    army = view->_lArm();
    return true;
  }
  return false;
}

// When a finger hits several armies it means the player's own, else another player's, else any.
bool ArmManager::OnCastArrar(const std::vector<Ref<SceneObject>>& go,
                             std::vector<Ref<LActor>>& outActorList, Out<int> index, Vec3 worldPos,
                             bool bRayCastAll) {
  LUA_METHOD(OnCastArrar, go, outActorList, index, worldPos, bRayCastAll);
  index = -1;
  std::vector<Ref<LArm>> hit;
  for (size_t i = 0; i < go.size(); ++i) {
    Ref<LActor> actor;
    if (!OnCast(go[i], actor)) continue;
    hit.push_back(refCast<LArm>(actor));
    // Sorting loses the order of `go`, so each army notes which entry hit it. `index` is read from
    // this note at the end.
    hit.back()->castIndex = static_cast<int>(i);
  }
  Ref<LActor> weapon;
  // The position counts only if no object was hit at all. Objects that belong to no army don't
  // lead to this second try.
  if (go.empty() && OnCastByPos(worldPos, weapon)) hit.push_back(refCast<LArm>(weapon));
  if (hit.empty()) return false;
  std::ranges::sort(hit, {}, [](const Ref<LArm>& army) {
    // False sorts before true, hence the negated tests. The player's own army comes before another
    // player's even if its ArmId is higher, and ArmId settles ties, so the same hits give the same
    // choice.
    return std::tuple(!army->IsMyself, army->AType != ArmType::HUMEN, army->ArmId);
  });
  if (!bRayCastAll) hit.resize(1);
  // Adds to the list, so what the caller already has in it stays.
  outActorList.insert(outActorList.end(), hit.begin(), hit.end());
  *index = hit[0]->castIndex;
  return true;
}

void ArmManager::EnterArmyCollisionModel(bool enter) {
  LUA_METHOD(EnterArmyCollisionModel, enter);
  // The flag is kept for armies that come later, which CreatCheckPlaceFort tells about it.
  bPlaceFortressModel = enter;
  ForArmies(
      [enter](LArm& army) { army.SendMessage(static_cast<int>(Msg::SHOWARENACOLLIDER), {enter}); });
}

// An army that comes while the player looks for a castle's place shows the ground that
// it keeps free.
void ArmManager::CreatCheckPlaceFort(const Ref<LArm>& army) const {
  LUA_METHOD(CreatCheckPlaceFort, army);
  if (bPlaceFortressModel) army->SendMessage(static_cast<int>(Msg::SHOWARENACOLLIDER), {true});
}

void ArmManager::CacheCastleArenaConf() {
  LUA_METHOD(CacheCastleArenaConf);
  AskArenas("GetPlaceMonsterArenaConfig", arenas_);
}

std::tuple<bool, int, std::string> ArmManager::GetPlaceArmArena(int castleType, int tabId) {
  LUA_METHOD(GetPlaceArmArena, castleType, tabId);
  // The table is fetched at the first need. While it stays empty, each call asks for it again.
  if (arenas_.empty()) CacheCastleArenaConf();
  auto row = arenas_.find(castleType);
  // The size comes from the row's second value, so a shorter row counts like a missing one: size 0
  // and no path.
  if (row == arenas_.end() || row->second.size() < 2) return {true, 0, ""};
  return {true, row->second[1] * arenaStep, GameDefine::CASTLEARENA_PATH};
}

bool ArmManager::CheckIntersectWithCastle(Vec3 castlePos, float castleSize) {
  LUA_METHOD(CheckIntersectWithCastle, castlePos, castleSize);
  bool isFree = true;
  ForArmies([&](LArm& army) {
    // The loop doesn't stop at the first army in the way, because the call also tells each army
    // whether it is free of the castle.
    if (!CheckIntersectWithCastle(Ref(&army), castlePos, castleSize)) isFree = false;
  });
  return isFree;
}

bool ArmManager::CheckIntersectWithCastle(const Ref<LArm>& army, Vec3 castlePos, float castleSize) {
  LUA_METHOD_N(2, CheckIntersectWithCastle, army, castlePos, castleSize);
  // An army of size 0 blocks no castle and gets no message.
  if (army->collisionSize == 0) return true;
  // Half of both sizes together is the least distance between the centres. Sizes 4 and 6 give 5,
  // and a distance of exactly 5 is still free. Comparing squares spares the root.
  float reach = (army->collisionSize + castleSize) * 0.5f;
  bool isFree = GameUtility::SqrDistance(castlePos, army->GetCurPosition()) >= reach * reach;
  army->SendMessage(static_cast<int>(Msg::COLLISIONVAILD), {isFree});
  return isFree;
}

}  // namespace client
