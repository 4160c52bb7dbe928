/*
 * Keeps a group of interface rectangles over one followed thing in the world. Setup stores the uid
 * and kind, the rectangles with their offsets and, if wanted, a text for the distance. While the
 * group is visible, Tick brings the shared anchor midVe1 up to date, projects anchor plus offset
 * through the current HudView and writes the result to the rectangles. The kind has to be set
 * before rectangles are added, because it decides whether an offset is taken as the anchor itself.
 */
#include "client/ui/panels/hud/update_hud_screen_pos_group.h"

#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/core/logger.h"
#include "client/ui/panels/hud/hud_manager.h"
#include "client/ui/widgets/own_scale.h"
#include "client/ui/widgets/utext.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/marks/mark_manager.h"

namespace client {

using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

// An unknown uid gives Vec3(), which FindAnchor takes as "no place found".
Vec3 PlaceOfMark(int64_t uid) {
  auto marks = MarkManager::Instance()->_aliveRMarks();
  const Ref<RMark>* mark = marks.find(uid);
  return mark ? (*mark)->LogicActor()->GetCurPosition() : Vec3();
}

}  // namespace

LUA_EXPOSE(UpdateHUDScreenPosGroup::HudType);
LUA_EXPOSE(UpdateHUDScreenPosGroup::PosType);

// Setting the uid that the group already has keeps the last anchor.
void UpdateHUDScreenPosGroup::SetUidAndType(int64_t uid, int type) {
  LUA_METHOD(SetUidAndType, uid, type);
  // What the group follows from here on may still load, and have no place yet.
  if (std::exchange(uid_, uid) != uid) midVe1 = {};
  hudType_ = static_cast<HudType>(type);
}

void UpdateHUDScreenPosGroup::AddTrackPos(int posType, const std::vector<Ref<Transform>>& rect,
                                          Vec3 offect) {
  LUA_METHOD(AddTrackPos, posType, rect, offect);
  // The place moves into the anchor and leaves a zero offset behind, or else Tick would add it
  // twice. Each further call replaces the anchor for the whole group.
  if (hudType_ == HudType::followPos) midVe1 = std::exchange(offect, {});
  // The rectangles are held weakly, so the group doesn't keep them alive.
  rectList_.push_back({{rect.begin(), rect.end()}, offect, static_cast<PosType>(posType)});
}

void UpdateHUDScreenPosGroup::SetDistence(const Ref<Vorn::UI::UText>& text, Vec3 start) {
  LUA_METHOD(SetDistence, text, start);
  distenceText_ = text;
  startPos_ = start;
}

void UpdateHUDScreenPosGroup::SetHUDVisible(bool visible) {
  LUA_METHOD(SetHUDVisible, visible);
  bUpdate_ = visible;
  // The flag must be set first, since Tick returns at once without it.
  if (visible) Tick(0);
}

void UpdateHUDScreenPosGroup::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!bUpdate_ || rectList_.empty()) return;
  const std::optional<HudView> view = HudManager::Instance()->CurView();
  if (!view) return;
  FindAnchor();
  const std::vector<Weak<Transform>>& firsts = rectList_.front().rect;
  // The first rectangle of the first entry is the reference for every localPos entry.
  Ref<Transform> first = firsts.empty() ? none : firsts.front().lock();
  for (Parm& entry : rectList_) {
    Vec2 place = view->Place(midVe1 + entry.offect);
    bool lacksFirst = entry.posType == PosType::localPos && !first;
    // Without that reference a localPos entry counts as one missing, however many rectangles it
    // has.
    int missing = lacksFirst;
    for (Ref<Transform> rect : entry.rect) {
      if (lacksFirst) break;
      if (!rect) {
        ++missing;
      } else if (entry.posType == PosType::anchPos) {
        rect->setAnchoredPosition(place);
        SetOwnScale(*rect, Vec3::one * view->scale);
      } else if (entry.posType == PosType::localPos) {
        // The reference was moved earlier in this same pass, so the difference is up to date: a
        // place of (500, 300) with the reference at (480, 260) gives (20, 40).
        Vec2 local = place - first->anchoredPosition();
        EngineObjectExtensions::MoveUI(rect, {local.x, local.y, 0}, true);
      }
    }
    // Logs only what is newly missing: if the count goes from 1 to 3, two errors are written, and
    // none in the next frame.
    for (; entry.missing < missing; ++entry.missing) Logger::LogError("null select empty");
  }
  RushEmptyDistence(midVe1);
}

// Finds the place of the followed thing. Plates of a thing that has gone stay where it was last, as
// do those over the ground that a finger has left.
void UpdateHUDScreenPosGroup::FindAnchor() {
  LUA_METHOD(FindAnchor);
  Ref<BigWorldManager> world = BigWorldManager::Instance();
  Vec3 found;
  switch (hudType_) {
    case HudType::arm: found = world->GetArmyClientWorldPos(uid_); break;
    case HudType::castle: found = world->GetCastleWoldPos(uid_); break;
    case HudType::mark:
      found = world->GetMarkBandPos(uid_);
      if (found == Vec3()) found = PlaceOfMark(uid_);  // the mark's sign still loads
      break;
    case HudType::selectEmpty: found = world->GetTouchWorldPos(); break;
    case HudType::buff:
    case HudType::followPos: break;
  }
  // Kinds without a lookup get here with an empty `found`, which leaves the anchor alone.
  if (found != Vec3()) midVe1 = found;
}

void UpdateHUDScreenPosGroup::RushEmptyDistence(Vec3 position) {
  LUA_METHOD(RushEmptyDistence, position);
  Ref<Vorn::UI::UText> text = distenceText_;
  if (!text) return;
  // Rounds up, so a distance of 12.3 shows as "13km". It is measured to the anchor, without the
  // offsets of the rectangles.
  text->setText(std::to_string(engine::toInt(std::ceil(distance(startPos_, position)))) + "km");
}

// The uid and the anchor survive, but the group must be made visible again before it moves.
void UpdateHUDScreenPosGroup::Clear() {
  LUA_METHOD(Clear);
  rectList_.clear();
  bUpdate_ = false;
  distenceText_ = none;
}

void UpdateHUDScreenPosGroup::Destroy() {
  LUA_METHOD(Destroy);
  Clear();
}

}  // namespace client
