// Where a castle may stand.
#include "client/battle/armies/arena_rows.h"
#include "client/battle/armies/arm_manager.h"
#include "client/castles/castle_kinds.h"
#include "client/castles/castle_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"
#include "client/core/slips.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/territory/territory_manager.h"

namespace client {

using engine::Vec2;
using engine::Vec3;
using Msg = GameDefine::MapMsg;

namespace {

// CheckPlacing passes this with size 0, so a castle counts as in the way only if half its own size
// reaches this far out.
constexpr Vec3 nowhere{-99999, 0, -99999};

// Sizes are full widths, so two grounds meet when the distance is below half their sum: sizes 4
// and 6 need 5, and exactly 5 is still free.
bool Overlaps(const LCastle& castle, Vec3 place, float size) {
  float reach = (size + castle.collisionSize) * 0.5f;
  Vec3 way = place - castle.WorldPlace();
  if (castle.castleCirclePlaceArena) return engine::length(way) < reach;
  if (castle.rootTrans)
    way = inverse(castle.rootTrans->rotation()) * way;  // square ground turns with its castle
  // Each axis is tested alone, so corners count: with a reach of 5, an offset of 4 on both axes
  // overlaps here, though its length of about 5.7 would clear a round ground.
  return std::abs(way.x) < reach && std::abs(way.z) < reach;
}

}  // namespace

void CastleManager::CacheCastleArenaConf() {
  LUA_METHOD(CacheCastleArenaConf);
  AskArenas("GetPlaceCastleArenaConfig", arenas_);
  for (const auto& [kind, row] : arenas_) {
    // Short rows are reported but stay in the map, so each reader checks the length before it
    // takes a number.
    if (row.size() < 3)
      TellDoubt("GetPlaceCastleArenaConfig needs three numbers for castles of the kind " +
                std::to_string(kind));
  }
}

// The answer is whether the ground is round, its size and its model. A cached row wins and is
// always round; only kinds without a usable row are asked for by tabId, and those are square.
std::tuple<bool, int, std::string> CastleManager::GetPlaceCastleArena(int castleType, int tabId) {
  LUA_METHOD(GetPlaceCastleArena, castleType, tabId);
  if (arenas_.empty()) CacheCastleArenaConf();
  auto row = arenas_.find(castleType);
  if (row != arenas_.end() && row->second.size() >= 2) {
    return {true, row->second[1] * arenaStep, GameDefine::CASTLEARENA_PATH};
  }
  auto ground =
      LuaManager::Instance()->Ask<LuaTable>("GetCityLocationCollision", {castleType, tabId});
  if (!ground || ground->Length() != 2) {
    if (CastleKinds::KeepsGround(castleType))
      TellDoubt("No rule tells the ground of castles of the kind " + std::to_string(castleType));
    // Size 0 with no model stands for no ground. Doubt is told only for kinds that should keep
    // some.
    return {true, 0, ""};
  }
  return {false, ground->Get<int>(1) * arenaStep, ground->Get<std::string>(2)};
}

int CastleManager::GetPlacingCastleArena(int castleType) {
  LUA_METHOD(GetPlacingCastleArena, castleType);
  if (arenas_.empty()) CacheCastleArenaConf();
  auto row = arenas_.find(castleType);
  // Unlike the size above, this third number is answered as it stands, without arenaStep.
  return row != arenas_.end() && row->second.size() >= 3 ? row->second[2] : 0;
}

void CastleManager::OnCarry(const Ref<LCastle>& castle) {
  LUA_METHOD(OnCarry, castle);
  // The end of a carry leaves carried_ set, because CheckPlacing needs it to notice the end and
  // clear the marks on the others.
  if (castle->bPlacing()) carried_ = castle;
  LookAtPlaces();
}

// Checks the place of the carried castle again: while the player looks at it, armies march on and
// land changes its owner. A castle whose own ground hasn't come yet waits for that. When the castle
// stands, or has gone, nobody is in its way any more.
void CastleManager::CheckPlacing() {
  LUA_METHOD(CheckPlacing);
  if (!carried_) return;
  if (!carried_->bPlacing()) {
    // The call is made for the messages it sends, and its answer is dropped. Emptying carried_ in
    // the same step makes this happen once for each carry.
    IsFreeOfOthers(std::exchange(carried_, none), nowhere, 0);
  } else if (carried_->collisionSize > 0) {
    carried_->UpdatePlacingVaild();
  }
}

bool CastleManager::CheckVaildArena(const Ref<LCastle>& placing) {
  LUA_METHOD(CheckVaildArena, placing);
  Vec3 place = placing->WorldPlace();
  float size = placing->collisionSize;
  Vec2 onGround{place.x, place.z};
  // IsFreeOfOthers must stay first in this chain: it also tells the other castles whether they are
  // in the way, and a failed test before it would skip that.
  bool isFree = IsFreeOfOthers(placing, place, size) &&
                !MapManager::Instance()->IsInBlock(onGround, size * 0.5f) &&
                !CheckCastleColliderIsInFog(onGround, size);
  if (!CastleKinds::NeedsLand(placing->CastleType)) return isFree;
  // For kinds that need land the territory has the last word. It is asked even when the place is
  // already taken, and learns that through isFree.
  return TerritoryManager::Instance()->IsWorldPosValid(placing->CastleType == CastleKinds::newCity,
                                                       place, size, isFree);
}

bool CastleManager::IsFreeOfOthers(const Ref<LCastle>& placing, Vec3 place, float size) const {
  LUA_METHOD(IsFreeOfOthers, placing, place, size);
  // A true answer is taken as no army being in the way, despite the method's name.
  bool isFree = ArmManager::Instance()->CheckIntersectWithCastle(place, size);
  for (const auto& [uid, other] : castles_.alive) {
    if (other.logic == placing || other.logic->collisionSize == 0) continue;
    bool isInTheWay = Overlaps(*other.logic, place, size);
    other.logic->SendMessage(static_cast<int>(Msg::COLLISIONVAILD), {!isInTheWay});
    // The loop goes on after the first hit, since every other castle with ground has to hear its
    // own result.
    if (isInTheWay) isFree = false;
  }
  return isFree;
}

bool CastleManager::CheckCastleColliderIsInFog(Vec2 center, float size) const {
  LUA_METHOD(CheckCastleColliderIsInFog, center, size);
  Ref<BigworldFogManager> fog = BigworldFogManager::Instance();
  float half = size / 2;
  // Samples the centre and the middle of each side; one fogged point is enough. Size 4 at (10, 10)
  // tests (10, 10), (8, 10), (12, 10), (10, 12) and (10, 8).
  for (Vec2 way : {Vec2(), Vec2(-half, 0), Vec2(half, 0), Vec2(0, half), Vec2(0, -half)}) {
    if (fog->CheckOccFogAtWorldPos(center + way)) return true;
  }
  return false;
}

}  // namespace client
