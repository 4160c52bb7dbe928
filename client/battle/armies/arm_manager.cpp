/*
 * Keeps each army of the world map as a pair under one uid: an LArm with its data and an RArm that
 * shows it. Spwan takes both from pools, joins and registers them and queues the view, and
 * ProcessDelaySpawn later starts a limited number of queued views. Orders find the pair by uid and
 * go to one of its halves. DeleteArm only notes the uid; InnerDeleteArm then takes the pair apart
 * and gives it back to the pools. LateUpdate holds this together: it deletes first, starts new
 * views next, and then hands on the changes of scale, level and view that were flagged since the
 * last frame.
 */
#include "client/battle/armies/arm_manager.h"

#include <numeric>
#include <tuple>

#include "client/battle/armies/actor_select_effect_manager.h"
#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arrival.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/rarm_kinds.h"
#include "client/battle/soldiers/tracks/track_manager.h"
#include "client/castles/guide_manager.h"
#include "client/core/game_define.h"
#include "client/core/held_news.h"
#include "client/core/logger.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/scene/lod/detail_camera.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/base/log.h"
#include "engine/base/turn.h"
#include "engine/scene/scene.h"

namespace client {

LUA_EXPOSE(ArmType);
LUA_EXPOSE(Format);

using engine::Vec2;
using engine::Vec3;
using Msg = GameDefine::ArmMsg;

namespace {

constexpr int idleArmies = 20, idleViews = 50;  // how many unused armies and views the pools keep
constexpr int newSoldiersInAFrame = 8;          // how many armies may exchange all their soldiers

}  // namespace

// formatID and allCount belong together: entry i of one is the formation whose men entry i of the
// other counts. SpwanArm fills this struct by position, so the order of the fields matters.
struct ArmManager::Men {
  std::vector<int> formatID, allCount;
  int lostCount = 0;
  int formatGroupId = 0;
  std::vector<int> heroID;
  int weaponID = -1;
  std::vector<int> roleIds, roleTypes, roleCounts;
};

// The pools have to exist before the first army is made, since Spwan, GetNewArm and GetRarmGroup
// use them without a check.
void ArmManager::Made() {
  LUA_METHOD(Made);
  lArmPool_ = New<ObjectPoolManager<LArm>>(idleArmies);
  armPool_ = New<ActorPoolKeyManager<ArmType>>(idleViews);
  armGroupPool_ = New<ObjectPoolManager<RArmGroup>>(idleArmies);
}

void ArmManager::Start() {
  LUA_METHOD(Start);
  // Without this return a second visit would make another root and register the listeners again.
  if (root_) return;  // the last visit to the world never ended
  root_ = engine::createKept("RArm")->transform();
  constexpr int ofCities = 2, ofWorld = 1;  // the armies' places among those who find actors
  BigWorldInputManager::Instance()->RegisterEventModule(Ref(this), ofCities, ofWorld);
  TrackManager::Instance()->Start();
  // Footprints get the soldiers' scale, which is still that of the last visit.
  TrackManager::Instance()->ChangeGlobalScale(soldierScale);
  EventManager::Instance()->AddListener(EEventType::BEFOREUNLOADSCENE,
                                        {this, &ArmManager::UnLoadSceneClearArmy});
  EventManager::Instance()->AddListener(EEventType::GameQualityChangeEvent,
                                        {this, &ArmManager::OnGameQualityChange});
}

// With another quality all soldiers leave other footprints, or none.
void ArmManager::OnGameQualityChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnGameQualityChange, msg);
  TrackManager::Instance()->OnGameQualityChange();
  ForEach(_aliveRArm, [&msg](RArm& view) {
    for (const Ref<RArmGroup>& group : *view.GetArmGroup()) group->OnGameQualityChange(msg);
  });
}

Ref<RArm> ArmManager::GetNewArm(ArmType type) {
  LUA_METHOD(GetNewArm, type);
  // The empty reference that is passed in carries nothing but its type. From it the template knows
  // which class of view the pool has to fill in, while `type` is the key under which the pool
  // keeps it.
  auto spawn = [&]<class View>(Ref<View> view) -> Ref<RArm> {
    armPool_->Spwan(type, view);
    return view;
  };
  switch (type) {
    case ArmType::HUMEN: return spawn(Ref<RPlayerArm>());
    case ArmType::NEWCITYHUMEN: return spawn(Ref<RCityNewPlayerArm>());
    case ArmType::NEWHUMEN: return spawn(Ref<RNewPlayerArm>());
    case ArmType::ENDLESSHUMEN: return spawn(Ref<REndlessArm>());
    case ArmType::MONSTER: return spawn(Ref<RMonsterArm>());
    case ArmType::Gather: return spawn(Ref<RGatherArm>());
    // This also catches ArmType::End and numbers from the rules that aren't a kind at all. Spwan
    // then refuses the army.
    default: return none;
  }
}

// Makes an army. If one of the same uid is about to go, it goes at once: the new one
// may have another place and other men.
Ref<LArm> ArmManager::Spwan(int64_t uid, Vec3 pos, ArmType type, bool isMySelf, Vec2 dir,
                            bool isStealth, const Men& men) {
  // erase answers 1 only if the uid was waiting to go, so an army that simply lives on isn't
  // touched here.
  if (deleteHash_.erase(uid) > 0) {
    InnerDeleteArm(uid);
    HeldNews::TellNow();  // the rules hear that it has gone before the new one stands there
  }
  if (Ref<LArm> known = GetArmy(uid)) {
    // Asking again for the same army is normal and stays silent. A doubt is told only when the
    // kind or the owner differs, and even then the known army is returned as it is.
    if (known->AType != type || known->IsMyself != isMySelf)
      TellDoubt("Army " + std::to_string(uid) + " is there already, so no other one comes");
    return known;
  }
  // The view comes before the army's data, so an unknown kind is refused before an LArm has been
  // taken from its pool.
  Ref<RArm> view = GetNewArm(type);
  if (!view) {
    TellSlip("There is no such kind of army: " + engine::enumName(type));
    Refuse(uid);
    return none;
  }
  MapConfigManager::Instance()->CheckPlace("Army " + std::to_string(uid), pos);
  if (dir == Vec2()) TellDoubt("An army whose direction is 0 looks nowhere until it marches");
  Ref<LArm> army;
  bool isNew = lArmPool_->Spwan(army);
  // A newly made army runs Start, one that comes back from the pool runs Enable. Both get their
  // data afterwards in the same way.
  isNew ? army->Start() : army->Enable();
  army->InitData();
  army->SetInitData(uid, isMySelf, type, BigWorldManager::Instance()->GetType(uid));
  army->SetArmData(men.formatID, men.allCount, men.lostCount, men.formatGroupId);
  army->SetSoldierTypeData(men.roleIds, men.roleTypes, men.roleCounts, men.heroID);
  army->SetWeaponID(men.weaponID);
  army->SetStealth(isStealth);
  // LateUpdate hands out the scale only when it changes, so a new army has to be given the present
  // one here.
  army->SetCurScale(soldierScale);
  (isMySelf ? _aliveMyLArm : _aliveLArm)[uid] = army;
  // Both halves are registered before the calls below, which may lead to the rules: these can then
  // find the army by its uid.
  _aliveRArm[uid] = view;

  view->LogicActor(army);
  view->Measure();
  army->InitArmPos(pos);
  army->SetCurDir({dir.x, 0, dir.y}, false);
  view->Parent = root_;
  if (view->Target()) view->Target()->setParent(root_, false);
  // The view isn't started here. It waits for ProcessDelaySpawn, so that many new armies are
  // spread over several frames.
  delayRArms_[uid] = view;
  Arrive(uid, true);
  view->InitData();  // the rules hear of the army, and may delete it at once
  // Looked up again instead of returning `army`: if the rules have deleted it in the meantime, the
  // caller gets none and not an army that is back in the pool.
  return GetArmy(uid);
}

Ref<LArm> ArmManager::SpwanArm(int64_t uid, Vec3 pos, ArmType type, int formatGroupId, int allCount,
                               int lostSoldier, bool isMySelf, Vec2 dir, bool isStealth,
                               const std::vector<int>& heroData, int weaponID,
                               const std::vector<int>& roleIds, const std::vector<int>& roleTypes,
                               const std::vector<int>& roleCounts) {
  LUA_METHOD(SpwanArm, uid, pos, type, formatGroupId, allCount, lostSoldier, isMySelf, dir,
             isStealth, heroData, weaponID, roleIds, roleTypes, roleCounts);
  auto group = ArmConfigManager::Instance()->GetStandGroup(formatGroupId);
  // With 10 men in a group of 3 formations the shares are {4, 3, 3}. If the group is unknown,
  // there are no formations and the total stands as the single count.
  return Spwan(uid, pos, type, isMySelf, dir, isStealth,
               {group ? group->formatDataID : std::vector<int>(),
                group ? ShareMen(group->ID, allCount) : std::vector{allCount}, lostSoldier,
                formatGroupId, heroData, weaponID, roleIds, roleTypes, roleCounts});
}

Ref<LArm> ArmManager::SpwanArmByForamt(int64_t uid, Vec3 pos, ArmType type, int formatGroupId,
                                       int allCount, int lostSoldier, bool isMySelf, Vec2 dir,
                                       bool isStealth) {
  LUA_METHOD(SpwanArmByForamt, uid, pos, type, formatGroupId, allCount, lostSoldier, isMySelf, dir,
             isStealth);
  // This way of making an army names no heroes, roles or weapon, so these keep the defaults of
  // Men. The lists of formations and counts stay empty too if the group is unknown or its id is
  // below 1.
  Men men;
  men.lostCount = lostSoldier;
  men.formatGroupId = formatGroupId;
  auto group =
      formatGroupId < 1 ? std::nullopt : ArmConfigManager::Instance()->GetStandGroup(formatGroupId);
  if (group) {
    men.formatID = group->formatDataID;
    men.allCount = ShareMen(formatGroupId, allCount);
  }
  if (lostSoldier > allCount) TellDoubt("More men are lost than the army has");
  return Spwan(uid, pos, type, isMySelf, dir, isStealth, men);
}

// The men of each formation: equal shares, rounded up.
std::vector<int> ArmManager::GetCountArrayByFormat(int formatGroupId, int allCount) const {
  LUA_METHOD(GetCountArrayByFormat, formatGroupId, allCount);
  auto group = ArmConfigManager::Instance()->GetStandGroup(formatGroupId);
  // An unknown group gives a list of allCount zeros. Without std::max a negative count would turn
  // into a huge size.
  if (!group) return std::vector<int>(std::max(0, allCount));
  int formations = static_cast<int>(group->formatDataID.size());
  // Has to come before the division below, which would divide by zero.
  if (formations == 0) {
    engine::Log::warning("while 跳出异常");
    return {};
  }
  // 10 men in 3 formations leave a remainder of 1, so each formation gets 3 + 1 = 4.
  bool isOdd = allCount % formations > 0;
  return std::vector<int>(formations, allCount / formations + (isOdd ? 1 : 0));
}

// When equal shares are more men than there are, the last formations have one less.
std::vector<int> ArmManager::ShareMen(int formatGroupId, int allCount) const {
  LUA_METHOD(ShareMen, formatGroupId, allCount);
  std::vector<int> men = GetCountArrayByFormat(formatGroupId, allCount);
  int tooMany = std::accumulate(men.begin(), men.end(), 0) - allCount;
  // Rounding up adds fewer men than there are formations, so one walk from the end is enough. For
  // 10 men in 3 formations {4, 4, 4} has 2 too many, and the last two lose one each: {4, 3, 3}.
  for (size_t i = men.size(); i > 0 && tooMany > 0; --tooMany) --men[--i];
  return men;
}

void ArmManager::UpdateArm(int64_t uid, const std::vector<int>& formatID,
                           const std::vector<int>& allCount, int lostCount, int formatGroupId,
                           const std::vector<int>& heroID, int weaponID,
                           const std::vector<int>& roleIds, const std::vector<int>& roleTypes,
                           const std::vector<int>& roleCounts) {
  LUA_METHOD(UpdateArm, uid, formatID, allCount, lostCount, formatGroupId, heroID, weaponID,
             roleIds, roleTypes, roleCounts);
  Ref<LArm> army = Ordered(uid);
  if (!army) return;
  // Copies the values, so that the state before the setters can be compared with the one after
  // them.
  auto men = [&army] {
    return std::tuple(army->formatID, army->allIDCount, army->formatGroupId, army->heroID,
                      army->weaponID, army->dynamicSoldierData);
  };
  auto former = men();
  // Has to be asked before SetArmData overwrites the former losses. If 30 men were lost and now 20
  // are, some stand again, which a mere update of losses wouldn't show. The view needs no check,
  // because Spwan and InnerDeleteArm add and remove both halves together.
  bool standUp = lostCount < army->lostSoldierCount || GetRArmy(uid)->HaveAllFallen();
  army->SetSoldierTypeData(roleIds, roleTypes, roleCounts, heroID);
  army->SetArmData(formatID, allCount, lostCount, formatGroupId);
  army->SetWeaponID(weaponID);
  // When the server only repeats whom the army has, at most some more have fallen.
  bool areTheSame = men() == former && !standUp;
  // UPDATE_BLOOD is enough when the composition is the same and nobody stands up again; otherwise
  // the whole data counts as new.
  army->SendMessage(static_cast<int>(areTheSame ? Msg::UPDATE_BLOOD : Msg::UPDATEARMDATA), {false});
}

Ref<LArm> ArmManager::Ordered(int64_t uid) const {
  LUA_METHOD(Ordered, uid);
  // An army that was here and has gone is no reason for a doubt, since orders may come late. The
  // answer is none in both cases, so callers have to check it.
  if (!HasBeenThere(uid, true)) TellDoubt("There is no army of this uid");
  return GetArmy(uid);
}
Ref<RArm> ArmManager::OrderedView(int64_t uid) const {
  LUA_METHOD(OrderedView, uid);
  Ref<RArm> view = GetRArmy(uid);
  // Called for its doubt alone; the answer isn't needed.
  if (!view) Ordered(uid);
  return view;
}

void ArmManager::MoveArmy(int64_t uid, const std::vector<Vec2>& points, float speed,
                          double beginTime, double totalTime) {
  LUA_METHOD(MoveArmy, uid, points, speed, beginTime, totalTime);
  if (Ref<LArm> army = Ordered(uid)) army->Move(points, speed, beginTime, totalTime);
}
void ArmManager::StopArmy(int64_t uid, Vec2 point, float speed) {
  LUA_METHOD(StopArmy, uid, point, speed);
  // A halt is a march with a single point and no times.
  if (Ref<LArm> army = Ordered(uid)) army->Move({point}, speed, 0, 0);
}
void ArmManager::ArmyJumpToPos(int64_t uid, Vec2 point) {
  LUA_METHOD(ArmyJumpToPos, uid, point);
  if (Ref<LArm> army = Ordered(uid)) army->ArmyJumpToPos(point);
}
void ArmManager::UpdateArmyBlood(int64_t uid, int blood) {
  LUA_METHOD(UpdateArmyBlood, uid, blood);
  // The rules may hear of losses all over the world, also of armies that aren't here.
  if (Ref<LArm> army = GetArmy(uid)) army->UpdateBlood(blood);
}

void ArmManager::ChangeToDeathStatue(int64_t uid, const std::string& foramtid,
                                     const std::vector<int>& roleIds,
                                     const std::vector<int>& roleTypes,
                                     const std::vector<int>& roleCounts,
                                     const std::vector<int>& heroID) {
  LUA_METHOD(ChangeToDeathStatue, uid, foramtid, roleIds, roleTypes, roleCounts, heroID);
  Ref<LArm> army = Ordered(uid);
  if (!army) return;
  // A fallen army isn't laid out a second time; the repeated order leaves just a warning.
  if (army->isDeath)
    return engine::Log::warning("军团已经死亡 uid=" + std::to_string(uid) +
                                " (the army has fallen already)");
  army->SetSoldierTypeData(roleIds, roleTypes, roleCounts, heroID);
  auto group = ArmConfigManager::Instance()->GetDeathStandGroup(foramtid);
  // Without a formation for the fallen the army doesn't get SetDeath, so a later order can still
  // do it.
  if (!group) return;
  // The total serves twice below: it is shared among the new formations and also given as the
  // losses, so all men count as fallen. 10 men in 3 formations become {4, 3, 3} with 10 lost.
  int all = army->allSoldierCount;
  army->SetArmData(group->formatDataID, ShareMen(group->ID, all), all, group->ID);
  army->SetDeath();
}

void ArmManager::PlayAllSoldierDeath(int64_t uid) {
  LUA_METHOD(PlayAllSoldierDeath, uid);
  if (Ref<RArm> view = OrderedView(uid)) view->PlayAllSoldierDeath();
}
void ArmManager::DeleteArmSoldier(int64_t uid) {
  LUA_METHOD(DeleteArmSoldier, uid);
  // Asks GetRArmy and not OrderedView, so an unknown uid passes without a doubt.
  if (Ref<RArm> view = GetRArmy(uid)) view->DeleteSoldiers(-1);
}
void ArmManager::SetArmLayer(int64_t uid, int layer) {
  LUA_METHOD(SetArmLayer, uid, layer);
  if (Ref<RArm> view = OrderedView(uid)) view->SetObjLayer(layer);
}

void ArmManager::DeleteArm(int64_t uid) {
  LUA_METHOD(DeleteArm, uid);
  // Until LateUpdate, GetArmy still finds the army while IsThere already denies it. As this is a
  // set, repeated orders count once.
  deleteHash_.insert(uid);
  FightManager::Instance()->DeleteFight(uid);
}
void ArmManager::DeleteArmAtOnce(int64_t uid) {
  LUA_METHOD(DeleteArmAtOnce, uid);
  // Takes back an earlier DeleteArm, so that the uid isn't handled again in LateUpdate.
  deleteHash_.erase(uid);
  InnerDeleteArm(uid);
  if (auto fights = FightManager::InstanceIfAlive()) fights->DeleteFight(uid);
}
void ArmManager::DeletaAllArm() {
  LUA_METHOD(DeletaAllArm);
  ForArmies([this](LArm& army) { DeleteArm(army.ArmId); });
}

void ArmManager::InnerDeleteArm(int64_t uid) {
  LUA_METHOD(InnerDeleteArm, uid);
  // Comes before the check for the army and before the view goes back to its pool. Otherwise
  // ProcessDelaySpawn could start a view that no longer belongs to this army.
  delayRArms_.erase(uid);
  Ref<LArm> army = GetArmy(uid);
  // Makes a repeated deletion harmless.
  if (!army) return;
  // This reference keeps the view at hand after the maps have let go of it.
  Ref<RArm> view = GetRArmy(uid);
  // The uid is in one of these two maps; erasing it from both saves asking whose army it is.
  _aliveMyLArm.erase(uid);
  _aliveLArm.erase(uid);
  _aliveRArm.erase(uid);
  if (auto effects = ActorSelectEffectManager::InstanceIfAlive()) {
    effects->ReceiveFrom(uid, view->Target());
  }
  army->ChangeState(-1);
  view->Disable();
  // ClearHandlers runs while the view is tied to its army. Only then is the tie cut, so a view in
  // the pool doesn't hold on to an army that is used for another uid.
  view->LogicActor(army);
  view->ClearHandlers();
  view->LogicActor(none);
  army->Disable();
  // Read before the army goes back to the pool, where its data no longer belongs to this uid. For
  // the same reason the view is closed first: its pool needs the army's kind as the key.
  bool isOwn = army->IsMyself;
  armPool_->Close(army->AType, view);
  lArmPool_->Close(army);
  if (isOwn) {
    // The rules hear of it last, when a lookup of the uid already finds nothing.
    TellRules(LuaEventKey::TapHeroArmy, {uid, false});
  }
}

void ArmManager::ProcessDelayDelete() {
  LUA_METHOD(ProcessDelayDelete);
  // The set is emptied before the work starts. If a deletion makes the rules delete further
  // armies, their uids go into the new set and wait for the next round, and this loop isn't
  // disturbed.
  for (int64_t uid : std::exchange(deleteHash_, {})) InnerDeleteArm(uid);
}
void ArmManager::UnLoadSceneClearArmy(const Ref<IMessage>& msg) {
  LUA_METHOD(UnLoadSceneClearArmy, msg);
  ProcessDelayDelete();
}

void ArmManager::ProcessDelaySpawn() {
  LUA_METHOD(ProcessDelaySpawn);
  int left = GameDefine::ProcessArmCountOneFrame;
  for (const auto& [uid, waiting] : delayRArms_) {
    // With a limit of 5, five views are started and the sixth ends the loop. It keeps its place in
    // the queue for the next frame.
    if (left-- == 0) return;
    // A reference of its own, because `waiting` belongs to the entry that is erased next.
    Ref<RArm> view = waiting;
    // Erased before the work, so a view that fails in Start isn't tried again in each frame.
    delayRArms_.erase(uid);
    engine::guarded("ArmManager", [&] {
      view->Start();
      // Stealth is set before Show, so the army's first picture has it already.
      if (view->_lArm()->isStealth()) view->SetStealth();
      CreatCheckPlaceFort(view->_lArm());
      view->Show();
    });
  }
}

void ArmManager::DestroyAllArm() {
  LUA_METHOD(DestroyAllArm);
  ForArmies([this](LArm& army) {
    // The soldiers have to go while the view can still be found; the next line takes it out of the
    // maps.
    GetRArmy(army.ArmId)->DeleteSoldiers(-1);
    DeleteArmAtOnce(army.ArmId);
  });
  // The pools go last, since the loop above still gives armies and views back to them.
  lArmPool_->Destroy();
  armPool_->Destroy();
  delayRArms_.clear();
  simpleModeFun_ = none;
}

bool ArmManager::IsThere(int64_t uid) const {
  LUA_METHOD(IsThere, uid);
  return GetArmy(uid) && !deleteHash_.contains(uid);
}
Ref<LArm> ArmManager::GetArmy(int64_t uid) const {
  LUA_METHOD(GetArmy, uid);
  const Ref<LArm>* found = _aliveMyLArm.find(uid);
  if (!found) found = _aliveLArm.find(uid);
  return found ? *found : none;
}
Ref<RArm> ArmManager::GetRArmy(int64_t uid) const {
  LUA_METHOD(GetRArmy, uid);
  const Ref<RArm>* found = _aliveRArm.find(uid);
  return found ? *found : none;
}
Vec3 ArmManager::GetArmPos(int64_t uid) const {
  LUA_METHOD(GetArmPos, uid);
  Ref<LArm> army = GetArmy(uid);
  return army ? army->GetCurPosition() : Vec3();
}
OrderedMap<int64_t, Ref<LArm>> ArmManager::GetAllLarm() const {
  LUA_METHOD(GetAllLarm);
  // A copy, so callers may delete armies while they walk through it.
  OrderedMap<int64_t, Ref<LArm>> all = _aliveMyLArm;
  for (const auto& [uid, army] : _aliveLArm) all[uid] = army;
  return all;
}
bool ArmManager::IsArmShowHud(int64_t uid) const {
  LUA_METHOD(IsArmShowHud, uid);
  Ref<LArm> army = GetArmy(uid);
  return army && army->isShowArmHUD;
}
Ref<engine::Transform> ArmManager::GetArmRoot() const {
  LUA_METHOD(GetArmRoot);
  return root_;
}

Ref<RArmGroup> ArmManager::GetRarmGroup() {
  LUA_METHOD(GetRarmGroup);
  Ref<RArmGroup> group;
  // The group is lent: ReceiveRarmGroup takes it back into the same pool.
  armGroupPool_->Spwan(group);
  return group;
}
void ArmManager::ReceiveRarmGroup(const Ref<RArmGroup>& group) {
  LUA_METHOD(ReceiveRarmGroup, group);
  armGroupPool_->Close(group);
}

bool ArmManager::IsShowAudio() const {
  LUA_METHOD(IsShowAudio);
  return isWorldStage && !GuideManager::Instance()->IsNewGuideAnimation();
}
bool ArmManager::IsBuildStage() const {
  LUA_METHOD(IsBuildStage);
  return !isWorldStage;
}

Vec3 ArmManager::GetPosWithId(int standId) const {
  LUA_METHOD(GetPosWithId, standId);
  constexpr float first = -5.5f, step = 0.1f;
  constexpr int columns = 111;
  // Ids count along x first, 111 to a row, and the grid lies around zero from -5.5 to 5.5. Id 0 is
  // the corner (-5.5, -5.5), id 112 is column 1 of row 1 and so (-5.4, -5.4), and id 6160 is the
  // middle.
  return {first + step * (standId % columns), 0, first + step * (standId / columns)};
}

void ArmManager::DebugShowArmyDetail(const std::string& uid) const {
  LUA_METHOD(DebugShowArmyDetail, uid);
  if (Ref<RArm> view = GetRArmy(std::strtoll(uid.c_str(), nullptr, 10))) view->DebugArmyLog();
}

void ArmManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Armies go before their views, so that the views follow this frame's data and not the last
  // one's.
  ForArmies([=](LArm& army) { army.Tick(deltaTime); });
  ForEach(_aliveRArm, [=](RArm& view) { view.Tick(deltaTime); });
  TrackManager::Instance()->Tick(deltaTime);
}

void ArmManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  // Deletions come first, so no frame's limit of new views is spent on an army that is about to
  // go.
  ProcessDelayDelete();
  ProcessDelaySpawn();
  if (std::optional<NearHeight> near = HeightFromNear()) ScaleFarModels(near->share);
  // Changes that come up during this frame's work are left for the next frame.
  bool hasNewScale = std::exchange(hasNewScale_, false);
  bool hasNewLevel = std::exchange(hasNewLevel_, false);
  bool hasNewView = std::exchange(hasNewView_, false);
  bool isShowAudio = IsShowAudio();
  // When battles begin or cease to be heard, all views are marked to show again.
  if (std::exchange(isShowAudio_, isShowAudio) != isShowAudio) ShowAnew();
  ForArmies([&](LArm& army) {
    engine::OwnTurn turn;  // the rules hear of each army before the next one, which they may delete
    // Scale and level come before Look, which thus works with the new values.
    if (hasNewScale) army.SetCurScale(soldierScale);
    if (hasNewLevel) army.TransformLodChangeCallBack();
    if (hasNewView) army.LookAgain();
    army.Look();
  });
  int turns = newSoldiersInAFrame;
  ForEach(_aliveRArm, [&](RArm& view) {
    // A view without old soldiers shows at once and uses up no turn, because turns is counted down
    // only if HasOldSoldiers holds. With 10 views that have to exchange theirs, 8 do it now and
    // the other 2 stay marked.
    if (view.IsToShow() && (!view.HasOldSoldiers() || turns-- > 0)) view.Show();
    if (!view.HasMoved()) return;
    // No time passes in this Tick; it brings a moved view up to its new place before the picture.
    view.Tick(0);
    view.Update();
  });
}

void ArmManager::ShowAnew() {
  LUA_METHOD(ShowAnew);
  // This just marks the views. LateUpdate shows them, within its limit for exchanges.
  ForEach(_aliveRArm, [](RArm& view) { view.ShowInNextFrame(); });
}

void ArmManager::Update() {
  LUA_METHOD(Update);
  ForEach(_aliveRArm, [](RArm& view) { view.Update(); });
  TrackManager::Instance()->Update();
}

void ArmManager::Destroy() {
  LUA_METHOD(Destroy);
  // The subscriptions go first, so that no change of band reaches a manager whose armies are being
  // taken apart.
  ForgetLevels();
  DestroyAllArm();
  deleteHash_.clear();
  // Comes after the armies, whose views may still give back groups through ReceiveRarmGroup.
  armGroupPool_->Destroy();
  if (root_) engine::destroy(root_->object());
  if (auto tracks = TrackManager::InstanceIfAlive()) tracks->Destroy();
}

}  // namespace client

// Builds the members of both base templates for this class here, where manager_bodies.h is
// included.
template class client::ManagerBase<client::ArmManager>;
template class client::ModuleManager<client::ArmManager>;
