/*
 * Runs the people of one castle's city by uid and passes orders on to their CityRole. The shared
 * WorkerManager makes and deletes them, while cityRoles_ notes which belong to this city; an order
 * for a uid without a living person does nothing. Ways come from a CityFindPath that only the
 * player's own city has, and elsewhere the methods that need one answer false, -1 or an empty
 * list. InitPathsData must come before OnBuildingChange, which draws the banned cells anew and
 * sends walkers round new buildings.
 */
#include "client/castles/city_worker_manager.h"

#include <algorithm>

#include "client/castles/skin_mesh_city_role.h"
#include "client/castles/worker_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/core/logger.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

CityWorkerManager::CityWorkerManager(int64_t castleId, const Ref<engine::Transform>& cityRoot,
                                     bool isMySelf,
                                     const Ref<CityBuildingBuilder::Table>& buildings)
    : castleId(castleId), cityRoot(cityRoot), isMySelfCity(isMySelf) {
  LUA_CONSTRUCTOR(CityWorkerManager, castleId, cityRoot, isMySelf, buildings);
  if (!isMySelf) return;
  findPathSys_ = New<CityFindPath>();
  // Given at once, because the path finder reads this table in each update and each search.
  findPathSys_->Initialized(buildings);
}

// Ground of the city

void CityWorkerManager::InitPathsData(int cityLength) {
  LUA_METHOD(InitPathsData, cityLength);
  // The city's corners are cut to the new length only at the next OnBuildingChange.
  if (findPathSys_) findPathSys_->InitPathsData(cityLength);
}
// Who walks a free way goes round a building that now stands in it, even from its doorstep. Others
// walked through buildings already, and go on.
void CityWorkerManager::OnBuildingChange() {
  LUA_METHOD(OnBuildingChange);
  if (!findPathSys_) return;
  // Gathered before the update, because only the old bans tell whose way was free until now.
  std::vector<Ref<CityRole>> walkers;
  for (const auto& [uid, resident] : cityRoles_) {
    Ref<CityRole> role = resident;
    if (role && role->bMoving && HasFreeWay(role)) walkers.push_back(role);
  }
  findPathSys_->UpdateUsedNodeArena();
  for (const Ref<CityRole>& role : walkers) {
    if (role->movingPaths.empty() || HasFreeWay(role)) continue;  // a last step is still taken
    Vec3 goal = role->movingPaths.back();
    // When the goal itself is now banned, no free way can end there, and he keeps the way he has.
    if (!findPathSys_->IsFree(role->ToBuildIndex(goal))) continue;
    Vec2 here = role->GetTargetPos();
    // While he walks, curIndex is the cell he is heading for. If a new building covers it, the
    // search starts from the cell he is in now.
    int from = findPathSys_->IsFree(role->curIndex) ? role->curIndex
                                                    : role->ToBuildIndex({here.x, 0, here.y});
    std::vector<Vec3> way = findPathSys_->FindingPath(from, role->ToBuildIndex(goal), -1);
    if (way.size() < 2) continue;  // the rules may know none
    // The search ends in the middle of a cell. This brings back the exact goal with the offset it
    // already had, which is why no offset is passed below.
    way.back() = goal;
    // Hands the old callback on, so whoever sent him still hears of his arrival.
    role->excuteMoveAction(way, role->moveFinishCb, Vec3());
  }
}
// Looks at the cell he is heading for and at all points after it. On the last segment there are no
// such points, and that one cell decides.
bool CityWorkerManager::HasFreeWay(const Ref<CityRole>& role) const {
  LUA_METHOD(HasFreeWay, role);
  return findPathSys_->IsFree(role->curIndex) &&
         std::ranges::all_of(role->movingPaths, [&](const Vec3& point) {
           return findPathSys_->IsFree(role->ToBuildIndex(point));
         });
}
std::vector<Vec3> CityWorkerManager::GetPathList(int begin, int end) const {
  LUA_METHOD(GetPathList, begin, end);
  // The -1 names no building, so none is lifted for the search.
  return findPathSys_ ? findPathSys_->FindingPath(begin, end, -1) : std::vector<Vec3>();
}
void CityWorkerManager::DebugPath(int begin, int end) const {
  LUA_METHOD(DebugPath, begin, end);
  GetPathList(begin, end);
}
int CityWorkerManager::GetRandomWalkIndex() const {
  LUA_METHOD(GetRandomWalkIndex);
  // The same -1 comes back for an empty city, so a caller has to test the cell before sending
  // anyone there.
  return findPathSys_ ? findPathSys_->GetRandomWalkIndex() : -1;
}

// The city's people live until the rules delete them, but not in the next city that gets this root.
void CityWorkerManager::Disable() {
  LUA_METHOD(Disable);
  // From here on nobody is sent anywhere: workerMoveAction answers false, and OnBuildingChange
  // returns at once.
  findPathSys_ = none;
  auto buildings = BuildingManager::InstanceIfAlive();
  // The building manager may already be gone; the people are then left without a parent.
  Ref<engine::Transform> idle = buildings ? buildings->IdleRoot() : none;
  for (const auto& [uid, resident] : cityRoles_) {
    Ref<CityRole> role = resident;
    // Moves only the objects. The entries in cityRoles_ stay, so DeleteCityRole still reaches
    // these people.
    if (role && role->target()) role->target()->setParent(idle, false);
  }
}

// People

void CityWorkerManager::SpawnCityRole(int64_t uid, int confid, const std::string& skinrole,
                                      int buildingIndex, int model_id, int speed, Vec3 scale,
                                      float offsetY, Vec2 indexOffset, float angleY) {
  LUA_METHOD(SpawnCityRole, uid, confid, skinrole, buildingIndex, model_id, speed, scale, offsetY,
             indexOffset, angleY);
  if (!cityRoot) return;  // the city has gone
  Ref<WorkerManager> workers = WorkerManager::Instance();
  // The root may belong to another castle since, and the person with this uid to another city.
  if (!GetCityRole(uid)) workers->DeleteCityRole(uid, false);
  Ref<CityRole> role = workers->SpawnCityRole(uid, confid, skinrole, cityRoot, buildingIndex,
                                              model_id, speed, scale, offsetY, indexOffset, angleY);
  // Takes the place of any entry that an earlier person with this uid left behind.
  cityRoles_[uid] = role;
}

void CityWorkerManager::DeleteCityRole(int64_t uid) {
  LUA_METHOD(DeleteCityRole, uid);
  // Asks the shared manager only while this city's own person lives, since the uid may by now
  // belong to somebody in another city. The entry is erased in either case.
  if (GetCityRole(uid)) WorkerManager::Instance()->DeleteCityRole(uid, false);
  cityRoles_.erase(uid);
}

// Answers none for an unknown uid as well as for an entry whose person is gone, so callers need
// only one test.
Ref<CityRole> CityWorkerManager::GetCityRole(int64_t uid) const {
  LUA_METHOD(GetCityRole, uid);
  const LifeOf<CityRole>* found = cityRoles_.find(uid);
  return found ? *found : none;
}

void CityWorkerManager::SetWorkerActive(int64_t uid, bool visible) {
  LUA_METHOD(SetWorkerActive, uid, visible);
  if (Ref<CityRole> role = GetCityRole(uid)) role->SetActive(visible);
}
void CityWorkerManager::SetWorkerQueue(int64_t uid, bool up) {
  LUA_METHOD(SetWorkerQueue, uid, up);
  if (Ref<CityRole> role = GetCityRole(uid)) role->SetRenderQueue(up);
}

// Where people are

int CityWorkerManager::GetRoleCurIndex(int64_t uid) const {
  LUA_METHOD(GetRoleCurIndex, uid);
  Ref<CityRole> role = GetCityRole(uid);
  // For a walker this is the cell he is heading for, not the one he is in.
  return role ? role->curIndex : -1;
}

// The place counts within the city, and curPos.y holds its z. True says only that the person
// exists: without an object to read, the place is zero. False means that there is no such person.
bool CityWorkerManager::GetWorkerPos(int64_t uid, Out<Vec2> curPos) const {
  LUA_METHOD(GetWorkerPos, uid, curPos);
  Ref<CityRole> role = GetCityRole(uid);
  curPos = role ? role->GetTargetPos() : Vec2();
  return static_cast<bool>(role);
}
// Reads the place off the person's object, since the castle may have carried that along.
bool CityWorkerManager::GetWorkerWorldPos(int64_t uid, Out<Vec3> curPos) const {
  LUA_METHOD(GetWorkerWorldPos, uid, curPos);
  Ref<CityRole> role = GetCityRole(uid);
  Ref<engine::Transform> place = role ? role->target() : none;
  curPos = place ? place->position() : Vec3();
  return static_cast<bool>(role);
}

// Where people go

bool CityWorkerManager::workerMoveAction(int64_t uid, int endIndex,
                                         const Delegate<void()>& finishCb, Vec3 offsetVe3,
                                         int64_t ingoreBuildUid) {
  LUA_METHOD(workerMoveAction, uid, endIndex, finishCb, offsetVe3, ingoreBuildUid);
  Ref<CityRole> role = GetCityRole(uid);
  // The callback isn't called here, so a caller who waits for it has to heed the false.
  if (!role || !findPathSys_) return false;
  // Starts from curIndex, the cell ahead of a walker, so that the new way joins on to the step he
  // is taking.
  std::vector<Vec3> way = findPathSys_->FindingPath(role->curIndex, endIndex, ingoreBuildUid);
  if (finishCb && way.size() == 1) {  // only a way finder of the rules answers a single point
    Logger::LogError("path == 1");
    finishCb();
    return false;
  }
  role->excuteMoveAction(way, finishCb, offsetVe3);
  return true;
}

void CityWorkerManager::ImmediateMoveFinish(int64_t uid) {
  LUA_METHOD(ImmediateMoveFinish, uid);
  // This also moves curIndex to the way's end, so the next order starts from there.
  if (Ref<CityRole> role = GetCityRole(uid)) role->excuteFinishMoveAction();
}
void CityWorkerManager::ResumeMove(int64_t uid) {
  LUA_METHOD(ResumeMove, uid);
  if (Ref<CityRole> role = GetCityRole(uid)) role->ResumeMove();
}

// Adds the master's remaining way behind the servant's own. If the servant still has A to reach
// and the master is heading for B and then C, the servant's points become A, B, C. A servant who
// stands isn't set going by this, and one whose master stands is stopped.
void CityWorkerManager::TrackMaster(int64_t uid, int64_t masterId) {
  LUA_METHOD(TrackMaster, uid, masterId);
  Ref<CityRole> role = GetCityRole(uid), master = GetCityRole(masterId);
  // A person as his own master would have a vector insert a range of itself, which the standard
  // library doesn't allow.
  if (!role || !master || role == master) return;
  if (!master->AppendMasterPathToServant(role->movingPaths)) role->StopMove();
}

// Turns a person. The angle counts within the city, as when he was spawned.
void CityWorkerManager::UpdateRoleAngle(int64_t uid, Vec3 angle) {
  LUA_METHOD(UpdateRoleAngle, uid, angle);
  if (Ref<CityRole> role = GetCityRole(uid)) role->Face(engine::fromEuler(angle));
}
void CityWorkerManager::UpdateRoleToUid(int64_t uid, int64_t targetUid) {
  LUA_METHOD(UpdateRoleToUid, uid, targetUid);
  Vec3 from, to;
  // Both places are read in the world, so they compare even when the two objects have different
  // parents. The test also ensures that the lookup below finds the person.
  if (!GetWorkerWorldPos(uid, from) || !GetWorkerWorldPos(targetUid, to)) return;
  GetCityRole(uid)->SetRotation(engine::lookRotation(to - from));
}

// What people do

void CityWorkerManager::PlayIdle(int64_t uid) {
  LUA_METHOD(PlayIdle, uid);
  Ref<CityRole> role = GetCityRole(uid);
  if (!role) return;
  role->PlayIdle();
  // Keeps the rest of the way, so that ResumeMove can send him on.
  role->StopMove();
}
void CityWorkerManager::PlayIdleA(int64_t uid, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayIdleA, uid, finishCb);
  Ref<CityRole> role = GetCityRole(uid);
  if (!role) return;
  role->PlayIdleA(finishCb);
  // The end of the clip doesn't set him going again; that takes ResumeMove or a new way.
  role->StopMove();
}
void CityWorkerManager::PlayAttack(int64_t uid) {
  LUA_METHOD(PlayAttack, uid);
  Ref<CityRole> role = GetCityRole(uid);
  if (!role) return;
  role->PlayAttack();
  role->StopMove();
}

// Asks for the clip only; workerMoveAction or ResumeMove is what sends him on his way.
void CityWorkerManager::PlayWalk(int64_t uid) {
  LUA_METHOD(PlayWalk, uid);
  if (Ref<CityRole> role = GetCityRole(uid)) role->PlayWalk();
}
// No StopMove follows here or after the clips below, unlike the idle and attack clips above. Who
// has to stand still for one must be stopped by other means.
void CityWorkerManager::PlayRunEnd(int64_t uid, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayRunEnd, uid, finishCb);
  if (Ref<CityRole> role = GetCityRole(uid)) role->PlayRunEnd(finishCb);
}
void CityWorkerManager::PlayRunStart(int64_t uid, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayRunStart, uid, finishCb);
  if (Ref<CityRole> role = GetCityRole(uid)) role->PlayRunStart(finishCb);
}
// The person stays listed after this clip, until DeleteCityRole takes him out.
void CityWorkerManager::PlayDeath(int64_t uid, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayDeath, uid, finishCb);
  if (Ref<CityRole> role = GetCityRole(uid)) role->PlayDeath(finishCb);
}
// The drill clips are those that CityRole calls training, and the callback goes along unchanged.
void CityWorkerManager::PlayDrill(int64_t uid, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayDrill, uid, finishCb);
  if (Ref<CityRole> role = GetCityRole(uid)) role->PlayTraining(finishCb);
}
void CityWorkerManager::PlayDrillA(int64_t uid, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayDrillA, uid, finishCb);
  if (Ref<CityRole> role = GetCityRole(uid)) role->PlayTrainingA(finishCb);
}

void CityWorkerManager::PlayMeshSkillIndex(int64_t uid, int index,
                                           const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayMeshSkillIndex, uid, index, finishCb);
  // Only a SkinMeshCityRole has numbered skills. For other people the cast gives none, the order
  // is dropped, and finishCb isn't called.
  auto role = refCast<SkinMeshCityRole>(GetCityRole(uid));
  if (role) role->PlaySkillIndex(index, finishCb);
}
void CityWorkerManager::PlayMotionAnimIndex(int64_t uid, int index,
                                            const Delegate<void()>& finishCb,
                                            const Delegate<void()>& preparePlayCb) {
  LUA_METHOD(PlayMotionAnimIndex, uid, index, finishCb, preparePlayCb);
  // The same cast as for skills, and when it gives none, neither of the two callbacks is called.
  auto role = refCast<SkinMeshCityRole>(GetCityRole(uid));
  if (role) role->PlayAnimIndex(index, finishCb, preparePlayCb, true);
}

}  // namespace client
