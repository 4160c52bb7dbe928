/*
 * Follows a drag of troops up to the drop, keeps the highlight on the army or castle under the
 * finger and passes on to the rules what happens. Begin must come first, since the later steps use
 * the troops and the starting point that it stores. Look finds what lies under the finger, Choose
 * makes it the target, and Tell reports that target or, without one, the ground. TellDrop goes by
 * its own arguments and not by the target.
 */
#include "client/battle/armies/troop_target.h"

#include "client/battle/armies/larm.h"
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/city/buildings/lbuilding.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/held_news.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/touched_ground.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr int looksForOne = 3;  // only every third step of a drag casts a ray
constexpr float longDrag = 1;   // seconds after which a drag is long
// How far from its beginning a drag counts as gone away, on the screen.
constexpr float farFromBeginning = 50;

Vec2 OnGround(Vec3 place) { return {place.x, place.z}; }

void Highlight(const Ref<LArm>& army, const Args& how) {
  army->SendMessage(static_cast<int>(GameDefine::ArmMsg::SELECT_TARGET), how);
}
void Highlight(const Ref<LCastle>& castle, bool on, int64_t troops) {
  castle->SendMessage(static_cast<int>(GameDefine::MapMsg::SELECT_CASTLE), {on, troops});
}

// The castle under the finger, or the one to which the building under it belongs.
Ref<LCastle> CastleOf(const Ref<LActor>& actor) {
  // The castle itself is tried first, so that only a building needs the lookup by cityUid.
  if (auto castle = refCast<LCastle>(actor)) return castle;
  auto building = refCast<LBuilding>(actor);
  return building ? CastleManager::Instance()->GetLCastle(building->cityUid) : none;
}

}  // namespace

void TroopTarget::Begin(int64_t troops) {
  troops_ = troops;
  beganAt_ = UInput::Instance()->TapPosition();
  seconds_ = 0;
  toldOfLongDrag_ = false;
}

bool TroopTarget::IsFarFromBeginning() const {
  return engine::distance(UInput::Instance()->TapPosition(), beganAt_) > farFromBeginning;
}

bool TroopTarget::Look(Out<Ref<LArm>> army, Out<Ref<LCastle>> castle) {
  army = none;
  castle = none;
  // The count goes up before the test, so calls 3, 6 and 9 cast a ray. The true in between comes
  // with neither army nor castle. Handed to Choose, such an empty answer would end the highlight.
  if (++looks_ % looksForOne != 0) return true;
  std::vector<Ref<LActor>> all;
  Ref<LActor> hit = BigWorldInputManager::Instance()->RayWorldGameActor(
      CameraManager::Instance()->GetCurCamera(), UInput::Instance()->TapPosition(), false, all);
  army = refCast<LArm>(hit);
  castle = refCast<LCastle>(hit);
  return *army || *castle;
}

void TroopTarget::Choose(const Pointed& pointed, bool canBeTarget) {
  if (!pointed) return Leave();
  // A target that stays the same is left alone, or its highlight would go off and on again with
  // each look.
  if (pointed.army ? pointed.army == army_ : pointed.castle == castle_) return;
  Leave();
  if (pointed.castle) {
    castle_ = pointed.castle;
    // The old target has already lost its highlight by now, even if the new one is an army that
    // can't be a target.
    Highlight(pointed.castle, true, troops_);
  } else if (canBeTarget) {
    army_ = pointed.army;
    Highlight(pointed.army, {true, troops_});
    TellRules(LuaEventKey::SwitchEmptyTag, {false});
  }
}

void TroopTarget::Tell(bool castlesCount) const {
  Ref<LCastle> castle = castle_;
  Ref<LArm> army = army_;
  if (castle && castlesCount) {
    TellRules(LuaEventKey::DragLegionToPos,
              {troops_, OnGround(castle->WorldPlace()), castle->CastleId});
  } else if (army) {
    TellRules(LuaEventKey::DragLegionToPos,
              {troops_, OnGround(army->GetCurPosition()), army->ArmId});
  } else {
    TellRules(LuaEventKey::DragLegionToPos,
              {troops_, GameUtility::ConverWorldToServerPos(TouchedGround())});
  }
  // A highlighted castle holds the empty tag back even when castlesCount is false and the drag was
  // reported as pointing at the ground.
  TellRules(LuaEventKey::SwitchEmptyTag, {!castle && !army && IsFarFromBeginning(), troops_});
}

void TroopTarget::TellOfLongDrag(float deltaTime) {
  if (toldOfLongDrag_ || UInput::Instance()->TapPosition() == beganAt_) return;
  // Time adds up only while the finger is away from its exact starting point. Coming back pauses
  // the count but doesn't reset it.
  seconds_ += deltaTime;
  if (seconds_ < longDrag) return;
  toldOfLongDrag_ = true;
  TellRulesInTexts(LuaEventKey::ShowLongDragLegionTips);
  HeldNews::TellNow();  // the rules may call the troops back
}

void TroopTarget::TellDrop(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                           Vec3 clickPoint) const {
  if (rayType == WorldRayTarget::Terrian) {
    TellRules(LuaEventKey::ReleaseOnTerrain, {troops_, OnGround(clickPoint)});
  }
  if (rayType != WorldRayTarget::WorldActor) return;
  if (auto army = refCast<LArm>(rayActor)) {
    return TellRules(LuaEventKey::ReleaseOnArmy, {troops_, army->ArmId});
  }
  Ref<LCastle> castle = CastleOf(rayActor);
  // Troops dropped on the castle they come from stay there, and the rules hear nothing.
  if (!castle || castle->CastleId == troops_) return;
  if (castle->bTransfer()) {
    TellRules("showHintTip", {"bantotransfercastle"});
  } else {
    TellRules(LuaEventKey::ReleaseOnCastle, {troops_, castle->CastleId});
  }
}

void TroopTarget::Leave() {
  // The target is forgotten first, since whoever hears of its end may choose another one.
  Ref<LCastle> castle = std::exchange(castle_, none);
  Ref<LArm> army = std::exchange(army_, none);
  if (castle) Highlight(castle, false, troops_);
  if (army) Highlight(army, {false});
}

}  // namespace client
