/*
 * Lets a building of an attacked castle fire back at an army. PlayAnim starts a wait in which
 * TickFightCity looks for the firing node every 0.3 seconds, until CheckToPlayAnim finds it and
 * starts the attack. From then on a tick turns the nodes, moves the emitter along with the firing
 * node, picks a soldier if none is held and reports his place. A node that is lost, or new node
 * names, lead back to the wait. The uids and the build data have to be set before a search can
 * succeed.
 */
#include "client/battle/soldiers/effects/p_city_effect_hub.h"

#include <tuple>

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/buildings/rcity_building.h"
#include "client/city/layout/city_building_builder.h"
#include "engine/frame/time.h"
#include "engine/scene/scene_object.h"

namespace client::Parallal {

using engine::Transform;
using engine::Vec3;

namespace {

constexpr float search = 0.3f;  // seconds between two searches for the firing node
constexpr float cycle = 3;      // seconds between two volleys

// Walks depth first and tests a node before its children, the starting node included. Without
// `isAll` the loops stop at the first hit, so `found` has to be empty at the start.
void Collect(const Ref<Transform>& from, const std::string& name, bool isAll,
             std::vector<Ref<Transform>>& found) {
  if (from->object()->name() == name) found.push_back(from);
  for (int i = 0; i < from->childCount() && (isAll || found.empty()); ++i) {
    Collect(from->child(i), name, isAll, found);
  }
}

}  // namespace

PCityEffectHub::PCityEffectHub(const Ref<HubDataPtr>& dataptr) : PEffectHub(dataptr) {
  LUA_CONSTRUCTOR(PCityEffectHub, dataptr);
}

void PCityEffectHub::InitEnmyUid(int64_t uid, int64_t enmyUid, int64_t haveObjUid) {
  LUA_METHOD(InitEnmyUid, uid, enmyUid, haveObjUid);
  uid_ = uid;
  enmyUid_ = enmyUid;
  haveObjUid_ = haveObjUid;
  InitArmId(uid);
}
void PCityEffectHub::InitBuildPlayData(const BuildFightData& data) {
  LUA_METHOD(InitBuildPlayData, data);
  auto nodes = [](const BuildFightData& one) {
    return std::tie(one.hangName, one.turnName, one.turnAxis);
  };
  // Compared before the assignment, because the tied values refer to `buildData_` itself. Only
  // another node name or axis calls for a new search; other new values leave the running fire
  // alone. The first data never count as a change.
  bool hasOthers = buildData_ && nodes(*buildData_) != nodes(data);
  buildData_ = data;
  if (hasOthers && playStage == PlayStage::Playing) SearchAnew();
}
void PCityEffectHub::ChangeMainEnemy(int64_t uid) {
  LUA_METHOD(ChangeMainEnemy, uid);
  if (uid == enmyUid_) return;
  // The soldier belongs to the former army, so he is let go before the uid changes. The next tick
  // while playing picks one from the new army.
  DetachSoldier();
  enmyUid_ = uid;
}

// What the building does in each frame.

void PCityEffectHub::PlayAnim() {
  LUA_METHOD(PlayAnim);
  playStage = PlayStage::WaitFindObj;
  nextSearch_ = 0;  // the first search comes at once
}

void PCityEffectHub::TickFightCity() {
  LUA_METHOD(TickFightCity);
  ++findTick_;
  float now = engine::Time::now();
  if (playStage == PlayStage::WaitFindObj && now >= nextSearch_) {
    // The next search is set before this one runs, so a failed search at 10.0 is repeated from
    // 10.3 on and not in the next frame.
    nextSearch_ = now + search;
    findTick_ = 0;
    return CheckToPlayAnim();
  }
  if (playStage != PlayStage::Playing) return;
  // Has to come before the lines below, which read the node's position without a test of their
  // own.
  if (!HasNode()) return SearchAnew();
  InitDir();
  parentAgent_->position(hangTrans_->position());
  if (!enmyObj_) FindEnmySolider();
  SetEnumPos();  // aims at nobody when all soldiers have gone
}

void PCityEffectHub::CheckToPlayAnim() {
  LUA_METHOD(CheckToPlayAnim);
  FindHang();
  // Without a node the stage stays as it is, and a later tick searches again.
  if (playStage != PlayStage::WaitFindObj || !hangTrans_) return;
  SetEnumPos();  // when the building has a new node, the enemy has to be told anew
  ChangeAnim(AnimType::Attack, cycle, 0, 1, 1);
  playStage = PlayStage::Playing;
}

// Nodes of the castle's model: the one that fires, and those that turn.

void PCityEffectHub::FindHang() {
  LUA_METHOD(FindHang);
  if (hangTrans_ || !buildData_) return;
  // An empty name stands for the castle's main building, which is found through its building data
  // and not by a node name.
  if (buildData_->hangName.empty()) {
    SetHangTran(MainBuilding());
  } else {
    auto found = GetTrans(none, buildData_->hangName, false);
    if (!found.empty()) SetHangTran(found[0]);
  }
  if (!hangTrans_ || buildData_->turnName.empty()) return;
  turnTrans_.clear();
  for (const auto& node : GetTrans(hangTrans_, buildData_->turnName, true)) {
    // The rotation is kept before InitDir first turns the node, so that LoseNode can put it back.
    turnTrans_.push_back({node, node->localRotation()});
  }
  // Taken from the first node but used for the whole list: TurnX and TurnZ give the other nodes
  // its two remaining angles too.
  if (!turnTrans_.empty()) initQua_ = engine::toEuler(turnTrans_[0].rest);
}

// Whether the firing node still belongs to this fight. Its castle may have gone, while
// the model serves another one.
bool PCityEffectHub::HasNode() const {
  LUA_METHOD(HasNode);
  auto stands = [this](int64_t castle) {
    Ref<RCastle> shown = CastleManager::Instance()->GetRCastle(castle);
    return shown && shown->Target() && hangTrans_->isChildOf(shown->Target());
  };
  // The node is tested first, since `stands` uses it. Both castles are asked because a named node
  // comes from the model of `uid_`, while the main building is looked up by `haveObjUid_`.
  return hangTrans_ && (stands(uid_) || stands(haveObjUid_));
}

void PCityEffectHub::LoseNode() {
  LUA_METHOD(LoseNode);
  hangTrans_ = none;
  // The list is emptied as it is read, so a second call turns nothing back. The model may serve
  // another castle later and should not keep the pose of this fight. Nodes that have gone
  // meanwhile are skipped.
  for (const TurnNode& turned : std::exchange(turnTrans_, {})) {
    if (turned.node) turned.node->setLocalRotation(turned.rest);
  }
}

void PCityEffectHub::SearchAnew() {
  LUA_METHOD(SearchAnew);
  // The nodes go back to rest before they are forgotten. PlayAnim comes last, as it sets the
  // waiting stage and makes the next search due at once.
  LoseNode();
  CloseAnim();
  PlayAnim();
}

Ref<LCityBuilding> PCityEffectHub::Keep() const {
  LUA_METHOD(Keep);
  Ref<LCastle> castle = CastleManager::Instance()->GetLCastle(haveObjUid_);
  Ref<CityBuildingBuilder> city = castle ? castle->GetCityBuilder() : none;
  return city ? city->mainBuilding() : none;
}
bool PCityEffectHub::LacksKeep() const {
  LUA_METHOD(LacksKeep);
  bool isThere = static_cast<bool>(CastleManager::Instance()->GetLCastle(haveObjUid_));
  // A castle that is not known yields false, as does a building with a named node: neither shows
  // that the main building is missing.
  return isThere && buildData_ && buildData_->hangName.empty() && !Keep();
}

Ref<Transform> PCityEffectHub::MainBuilding() const {
  LUA_METHOD(MainBuilding);
  Ref<LCityBuilding> building = Keep();
  // Any missing link on the way from the data to the shown model gives none, which FindHang takes
  // as not found yet.
  if (!building) return none;
  Ref<RCityBuilding> shown = BuildingManager::Instance()->GetRBuilding(building->uniqueId);
  Ref<RBuildingView> view = shown ? shown->GetCurrBuild() : none;
  Ref<engine::SceneObject> root = view ? view->GetRoot() : none;
  return root ? root->transform() : none;
}

std::vector<Ref<Transform>> PCityEffectHub::GetTrans(const Ref<Transform>& root,
                                                     const std::string& name, bool isAll) const {
  LUA_METHOD(GetTrans, root, name, isAll);
  std::vector<Ref<Transform>> found;
  Ref<RCastle> castle = CastleManager::Instance()->GetRCastle(uid_);
  if (!castle) return found;
  Ref<Transform> from = root ? Ref<Transform>(hangTrans_) : castle->Target();
  if (from) Collect(from, name, isAll, found);
  return found;
}

void PCityEffectHub::SetHangTran(const Ref<Transform>& node) {
  LUA_METHOD(SetHangTran, node);
  if (!node) return;
  hangTrans_ = node;
  // The whole placement is copied once, before the emitter is attached to it. Later ticks refresh
  // the position alone, so the rotation and scale stay those of this moment.
  parentAgent_->position(node->position());
  parentAgent_->rotation(node->rotation());
  parentAgent_->localScale(node->localScale());
  InitTrans(parentAgent_, 1);
}

// Turns the nodes to the enemy. About x and z they turn by the side on which the army
// stands, seen from the castle.
void PCityEffectHub::InitDir() {
  LUA_METHOD(InitDir);
  Ref<RCastle> castle = CastleManager::Instance()->GetRCastle(uid_);
  Vec3 army = ArmManager::Instance()->GetArmPos(enmyUid_);
  // A position of exactly zero is taken as no army, and the nodes then keep their latest rotation.
  if (!castle || !buildData_ || army == Vec3()) return;
  Vec3 way = army - castle->transAgent->position();
  float off = angle(way, castle->transAgent->forward());
  // The angle gets its sign from the side. An army 30 degrees to the right gives 30, so TurnX sets
  // 150 and TurnZ sets 300; 30 degrees to the left gives -30, hence 210 and 240.
  if (dot(way, castle->transAgent->right()) < 0) off = -off;
  for (const TurnNode& turned : turnTrans_) {
    Ref<Transform> node = turned.node;
    if (!node) continue;
    if (buildData_->turnAxis == "x") TurnX(node, off);
    if (buildData_->turnAxis == "y") TurnY(node, army);
    if (buildData_->turnAxis == "z") TurnZ(node, off);
  }
}
void PCityEffectHub::TurnX(const Ref<Transform>& node, float off) const {
  LUA_METHOD(TurnX, node, off);
  node->setLocalEulerAngles({180 - off, initQua_.y, initQua_.z});
}
void PCityEffectHub::TurnY(const Ref<Transform>& node, Vec3 army) const {
  LUA_METHOD(TurnY, node, army);
  // Measured from the node itself, not from the castle. The height is dropped below, so the node
  // turns level even if the army stands lower.
  Vec3 ahead = army - node->position();
  node->setForward({ahead.x, 0, ahead.z});
}
void PCityEffectHub::TurnZ(const Ref<Transform>& node, float off) const {
  LUA_METHOD(TurnZ, node, off);
  node->setLocalEulerAngles({initQua_.x, initQua_.y, 270 + off});
}

// The enemy at which the building fires.

void PCityEffectHub::FindEnmySolider() {
  LUA_METHOD(FindEnmySolider);
  if (enmyObj_) return;
  Ref<RArm> army = ArmManager::Instance()->GetRArmy(enmyUid_);
  if (!army) return;
  // A random group is asked first, and the groups are gone through from 0 only if it has nobody to
  // offer. If none has, `enmyObj_` stays empty and the next tick tries again.
  Ref<Soldier> enemy = army->IsCanMakeEnmy(army->GetTargetRandomGroupId());
  for (int i = 0, groups = static_cast<int>(army->GetArmGroup()->size()); !enemy && i < groups;
       ++i) {
    enemy = army->IsCanMakeEnmy(i);  // the soldiers of the random group have fallen
  }
  if (!enemy || !enemy->IsEnable()) return;  // a soldier out of use never tells that he is lost
  enmyObj_ = enemy;
  Ref<PCityEffectHub> self(this);
  // Registered for both events, his loss and his change of place; DetachSoldier has to take back
  // the same pair.
  enmyObj_->ResignDisAbleAndChangeAction(self, self);
  SetEnumPos();
}

void PCityEffectHub::SetEnumPos() {
  LUA_METHOD(SetEnumPos);
  Vec3 place = enmyObj_ ? GetEnmyPos() : ArmManager::Instance()->GetArmPos(uid_);
  OnEnmyChange(enmyUid_, false, place, 0, 0);
}

Vec3 PCityEffectHub::GetEnmyPos() const {
  LUA_METHOD(GetEnmyPos);
  return enmyObj_ ? enmyObj_->GetPosition() : Vec3();
}

void PCityEffectHub::TargetDisAble() {
  LUA_METHOD(TargetDisAble);
  LoseTarget();
  // With no soldier held, the next tick while playing looks for another one.
  enmyObj_ = none;
}
void PCityEffectHub::TargetPosChange(Vec3 pos) {
  LUA_METHOD(TargetPosChange, pos);
  // While a soldier is held, SetEnumPos reads his position in the ticks, so a reported one is not
  // needed.
  if (!enmyObj_) OnEnmyChange(enmyUid_, false, pos, 0, 0);
}

void PCityEffectHub::DetachSoldier() {
  LUA_METHOD(DetachSoldier);
  // Emptied before the listener is removed, so a call that comes back here finds no soldier and
  // returns.
  Ref<Soldier> soldier = std::exchange(enmyObj_, none);
  if (!soldier) return;
  Ref<PCityEffectHub> self(this);
  soldier->UnResignDisAbleAndChangeAction(self, self);
}

// The end of the building's fire.

void PCityEffectHub::Disable() {
  LUA_METHOD(Disable);
  PEffectHub::Disable();
  ClearData();
}
void PCityEffectHub::Destroy() {
  LUA_METHOD(Destroy);
  PEffectHub::Destroy();
  ClearData();
}

// May run twice, as when Disable is followed by Destroy: the soldier and the nodes are then gone
// already. Afterwards the stage keeps the ticks from searching or firing, and the build data have
// to be set again before PlayAnim can lead to a node.
void PCityEffectHub::ClearData() {
  LUA_METHOD(ClearData);
  DetachSoldier();
  LoseNode();
  playStage = PlayStage::Stop;
  buildData_.reset();
}

}  // namespace client::Parallal
