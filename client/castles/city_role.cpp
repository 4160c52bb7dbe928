/*
 * Lets a person in the city walk along points, play clips, and be shown or hidden. A walk begins
 * in excuteMoveAction, and Tick then carries him on, with HeadFor setting the goal cell and pace
 * of a segment and Stride the part of it covered in a tick. Two flags gate the walk: bMoving,
 * which StopMove and ResumeMove switch, and bTick, which stays off for a way given to a hidden
 * person. Visibility and drawing order may be set before the model is there, since
 * __OnAfterInstance applies them again.
 */
#include "client/castles/city_role.h"

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/slips.h"
#include "client/core/text/text_format.h"
#include "client/core/timers/timer_system.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "client/render/quality/game_quality.h"
#include "client/render/renderers/render_entity.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float step = GameDefine::CITY_PER_GRIDE_LENGTH;
constexpr float half = GameDefine::CITY_PER_GRIDE_HALF_LENGTH;
// Far off the city's ground; Disable puts a person's object here.
constexpr Vec3 parked{-10000, 0, -10000};

}  // namespace

// What shows of a person in the city

void CityRole::SetActive(bool visible) {
  LUA_METHOD(SetActive, visible);
  curVisible = visible;
  SetWorkerActive();
}
void CityRole::SetWorkerActive() {
  LUA_METHOD(SetWorkerActive);
  Show(curVisible);
}

void CityRole::SetRenderQueue(bool upQueue) {
  LUA_METHOD(SetRenderQueue, upQueue);
  // An unchanged state needs no work. Without a model there are no parts to change, and the flag
  // alone remembers the wish.
  if (std::exchange(isOverBuildings_, upQueue) == upQueue) return;
  for (const Ref<RenderEntity>& part : roleRenders) part->ChangeRenderQueue(upQueue);
}

void CityRole::__OnAfterInstance() {
  LUA_METHOD(__OnAfterInstance);
  constexpr int overBuildings = 1750;  // place in the order of drawing
  Ref<engine::Transform> model = roleTran_;
  model->setLocalPosition({0, modelOffsetY, 0});
  // Drops the entities of an earlier model before the renderers of the new one are wrapped.
  roleRenders.clear();
  for (const auto& renderer : target()->object()->allInChildren<engine::Renderer>(true)) {
    roleRenders.push_back(New<RenderEntity>(renderer, overBuildings));
    roleRenders.back()->ChangeRenderShadowPass(true);
  }
  // Resets the flag first, or SetRenderQueue would see no change and return before it reached the
  // new parts.
  if (std::exchange(isOverBuildings_, false)) SetRenderQueue(true);
  SetWorkerActive();
  SetLocalScale(modelScale);
  SetBakeShadow();
  WalkingRole::__OnAfterInstance();
}

// Runs for each new model and after each change of quality, and does nothing while there is no
// controller.
void CityRole::SetBakeShadow() {
  LUA_METHOD(SetBakeShadow);
  if (!roleController_) return;
  bool isBest = GameQuality::Instance()->CurQualityLv() > QualityLevel::High;
  roleController_->SetCustomBakeShadow(isBest);
}
void CityRole::OnQualityChange(const Ref<IMessage>& iMsg) {
  LUA_METHOD(OnQualityChange, iMsg);
  SetBakeShadow();
}

// Walks through the city

void CityRole::excuteMoveAction(const std::vector<Vec3>& paths, const Delegate<void()>& finishCb,
                                Vec3 offset) {
  LUA_METHOD(excuteMoveAction, paths, finishCb, offset);
  if (speed <= 0) TellDoubt("Nobody gets anywhere with a speed of " + ToText(speed));
  std::vector<Vec3> way = paths;
  if (!way.empty()) way.back() += offset * step;
  // GetTargetPos packs x and z into a Vec2, so its y is the z of the ground.
  Vec3 here{GetTargetPos().x, 0, GetTargetPos().y};
  auto isWithin = [&](float cells, Vec3 place) { return distance(here, place) < cells * step; };
  constexpr float there = 0.01f, nearby = 1.5f;
  // He is between two points, and the new way starts at the one he is heading for, as happens when
  // it was sought from curIndex. He finishes that step, and the way's first point is left out
  // because he is going there anyway.
  if (!isWithin(there, nextMovingPosition) && way.size() > 1 && way[0] == nextMovingPosition) {
    // The person goes on from the way's second point.
    movingPaths.assign(way.begin() + 1, way.end());
    moveFinishCb = finishCb;
    bMoving = true;
  } else {
    // The way begins in the middle of a cell, while the person may stand beside it.
    if (way.size() > 1 && isWithin(nearby, way[0]) && !isWithin(there, way[0])) way[0] = here;
    BeginMoving(way, finishCb);
  }
  // A hidden person takes the way but doesn't advance on it.
  bTick = curVisible;
}

void CityRole::HeadFor(Vec3 from, Vec3 to) {
  LUA_METHOD(HeadFor, from, to);
  constexpr float diagonal = 0.7f;
  WalkingRole::HeadFor(from, to);
  // A diagonal segment is about 1.41 times as long as a straight one, so 0.7 evens out the pace:
  // at speed 2 he covers 1.4 diagonals in a second, which is about 1.98 cells.
  diagonalSpeed = from.x == to.x || from.z == to.z ? 1 : diagonal;
  // Set as he starts the segment, not when he arrives, so a way sought from curIndex begins at the
  // point ahead of him.
  curIndex = ToBuildIndex(to);
}

// The part of a segment that a person walks in this time. Each segment counts as one step, however
// long it is.
float CityRole::Stride(float deltaTime) const {
  LUA_METHOD(Stride, deltaTime);
  // At speed 2 and 0.1 seconds this is 0.2 of a straight segment, or 0.14 of a diagonal one.
  return diagonalSpeed * speed * deltaTime;
}

// Leaves the remaining points and the callback in place, so that ResumeMove can carry on with
// them.
void CityRole::StopMove() {
  LUA_METHOD(StopMove);
  bMoving = false;
}
void CityRole::ResumeMove() {
  LUA_METHOD(ResumeMove);
  bMoving = true;
}

void CityRole::excuteFinishMoveAction() {
  LUA_METHOD(excuteFinishMoveAction);
  if (!movingPaths.empty()) curIndex = ToBuildIndex(movingPaths.back());
  // With no points left he is on the last segment, which ends at nextMovingPosition. The copy
  // keeps the point valid even if the list changes while StandAt runs.
  StandAt(movingPaths.empty() ? nextMovingPosition : Vec3(movingPaths.back()));
  bTick = false;
}

bool CityRole::AppendMasterPathToServant(std::vector<Vec3>& servantPaths) const {
  LUA_METHOD(AppendMasterPathToServant, servantPaths);
  if (!bMoving) return false;
  // The point the master is heading for comes first, as movingPaths holds only those after it.
  servantPaths.push_back(nextMovingPosition);
  servantPaths.insert(servantPaths.end(), movingPaths.begin(), movingPaths.end());
  return true;
}

Vec2 CityRole::GetTargetPos() const {
  LUA_METHOD(GetTargetPos);
  Vec3 place = target() ? target()->localPosition() : Vec3();
  return {place.x, place.z};
}

// The cell nearest to a place, also from outside: people walk beside the ground on which buildings
// may stand, too.
int CityRole::ToBuildIndex(Vec3 buildPosition) const {
  LUA_METHOD(ToBuildIndex, buildPosition);
  constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
  // Cells are measured from their corner, so half a cell is taken off before rounding: the middle
  // of column 7 gives 7, and so does a point 0.4 cells beside it.
  Vec2 cell =
      GameUtility::ConvertCityPositionToBuildPos({buildPosition.x - half, buildPosition.z - half});
  auto nearest = [](float at) {
    return std::clamp(engine::toInt(engine::roundEven(at)), 0, side - 1);
  };
  return nearest(cell.y) * side + nearest(cell.x);
}

// Clips of a person

void CityRole::PlayIdle() {
  LUA_METHOD(PlayIdle);
  EndWait();
  // Plays one or the other, while PlayWalk and PlayAttack call both the controller and the base
  // class.
  roleController_ ? roleController_->Idle(false, false) : RoleActor::PlayIdle();
}
void CityRole::PlayIdleA(const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayIdleA, finishCb);
  // The lambda is the call to make on the model. The run clips go the same way, while death and
  // training are asked for by type alone.
  PerformBy(AnimType::IdleA, finishCb, [](auto& model) { model.IdleA(true, true); });
}

void CityRole::PlayWalk() {
  LUA_METHOD(PlayWalk);
  EndWait();
  if (roleController_) roleController_->Walk(false);
  // Names RoleActor outright: a virtual call would land in CityRole::PlaySlowWalk, which calls
  // back here without end.
  RoleActor::PlaySlowWalk();
}
void CityRole::PlaySlowWalk() {
  LUA_METHOD(PlaySlowWalk);
  CityRole::PlayWalk();
}
void CityRole::PlayAttack() {
  LUA_METHOD(PlayAttack);
  EndWait();
  RoleActor::PlayAttack();
  if (roleController_) roleController_->Attack();
}

void CityRole::PlayRunEnd(const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayRunEnd, finishCb);
  PerformBy(AnimType::RunEnd, finishCb, [](auto& model) { model.PlayRunEnd(); });
}
void CityRole::PlayRunStart(const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayRunStart, finishCb);
  PerformBy(AnimType::RunStart, finishCb, [](auto& model) { model.PlayRunStart(); });
}

void CityRole::PlayDeath(const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayDeath, finishCb);
  Perform(AnimType::Death, finishCb);
}
void CityRole::PlayTraining(const Delegate<void()>& finishCb) {
  LUA_METHOD_N(2, PlayTraining, finishCb);
  Perform(AnimType::training, finishCb);
}
void CityRole::PlayTrainingA(const Delegate<void()>& finishCb) {
  LUA_METHOD_N(2, PlayTrainingA, finishCb);
  Perform(AnimType::TrainingA, finishCb);
}

// The base class doesn't know the clips that only people have.
void CityRole::LoadEndPlayAnim() {
  LUA_METHOD(LoadEndPlayAnim);
  constexpr AnimType ofPeople[] = {AnimType::IdleA, AnimType::RunEnd, AnimType::RunStart,
                                   AnimType::training, AnimType::TrainingA};
  if (std::ranges::find(ofPeople, lastPlayType_) == std::end(ofPeople)) {
    return WalkingRole::LoadEndPlayAnim();
  }
  // Passes a copy, so that the callback stays intact even if clipOver_ is replaced while the clip
  // starts.
  Perform(lastPlayType_, Delegate<void()>(clipOver_));
  // Cleared so that the clip isn't taken as still waiting for a model.
  lastPlayType_ = AnimType::None;
}

// Begin and end of a person's stay

void CityRole::Enable() {
  LUA_METHOD(Enable);
  WalkingRole::Enable();
  // Reads curIndex and indexOffset, so both must be set before Enable. An offset of 0 puts him in
  // the middle of the cell, once half is added below.
  Vec2 corner = GameUtility::ConvertBuildIndexToCityPosition(curIndex) + indexOffset * step;
  Place(CityRootTrans, "role_" + std::to_string(confId), {corner.x + half, 0, corner.y + half},
        modelAngleY, modelScale);
  SetUid(CityRootTrans ? CityRootTrans->object()->id() : -1);
  // Disable takes this listener out again and has to name the same object and method for it.
  EventManager::Instance()->AddListener(EEventType::GameQualityChangeEvent,
                                        {this, &CityRole::OnQualityChange});
}

void CityRole::Disable() {
  LUA_METHOD(Disable);
  // Returns the parts to their usual drawing order before the base class's Disable runs.
  SetRenderQueue(false);
  WalkingRole::Disable();
  // Left hidden and still, so that the old state doesn't carry over to a later stay.
  curVisible = bTick = false;
  if (target()) SetPosition(parked, false);
  // The event manager may already be gone when people are disabled.
  if (auto events = EventManager::InstanceIfAlive()) {
    events->RemoveListener(EEventType::GameQualityChangeEvent, {this, &CityRole::OnQualityChange});
  }
}

void CityRole::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  RoleActor::Tick(deltaTime);
  TellWithoutClip();
  // The base class's Tick runs for people who stand, too; only the walk needs both flags.
  if (bMoving && bTick) MovingToNextPos(deltaTime);
}

}  // namespace client
