/*
 * Makes, reuses and ends soldiers, and spreads the loading of their models over frames.
 * SpwanSoldier takes a soldier from the pool under a key of role and class and, with `loadAsy`,
 * puts him in waiting_. TickLoads lets those soldiers load first, then the ones that wait in the
 * role counters of bodies_. DeleteSoldier gives a soldier back to the pool under the same key.
 * Start comes before soldiers are made, since it creates the root they hang from and reads the
 * rules. Destroy empties the counters before the pool.
 */
#include "client/battle/soldiers/soldier_manager.h"

#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/soldiers/actors/fort_soldier.h"
#include "client/battle/soldiers/actors/soldier_counter.h"
#include "client/battle/soldiers/actors/turning_soldier.h"
#include "client/battle/soldiers/actors/turret_soldier.h"
#include "client/core/lua_data_interface.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/presentation/effects/effect_mngr.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

using engine::Transform;

constexpr int idleSoldiers = 5000;  // pooled soldiers of one role and class
constexpr int lodBlocks = 3;
constexpr int soldiersOfFormation = 100;
constexpr float tenth = 0.1f;
constexpr int takeAll = 10;  // more than all models, so that none is left

Ref<Transform> MakeRoot(const char* name) { return engine::createKept(name)->transform(); }

using Pool = ActorPoolKeyManager<int64_t>;
// The class a soldier is made of. The value goes into the pool key, so it must stay below the 8
// that KeyOf leaves for it.
enum class Kind { Body, Fly, HalfBody, Engin, Fort, Effect };

// Several types share Kind::Body, so infantry and hero soldiers of one role come from the same
// pool entry. A number that no case names ends as Kind::Effect.
Kind KindOf(int soldierType) {
  switch (static_cast<SoldierType>(soldierType)) {
    case SoldierType::Infantry:
    case SoldierType::Hero:
    case SoldierType::BigBattleInfantry:
    case SoldierType::BigBattleAircraft:
    case SoldierType::BigBattleArmor:
    case SoldierType::BigBattleTruck:
    case SoldierType::Zombie: return Kind::Body;
    case SoldierType::Aircraft: return Kind::Fly;
    case SoldierType::Armor: return Kind::HalfBody;
    case SoldierType::Truck: return Kind::Engin;
    case SoldierType::MonsterCamp: return Kind::Fort;
    default: return Kind::Effect;
  }
}

// Role 12 as Kind::Fly gives 12 * 8 + 1 = 97, and no other pair of role and kind gives 97. The
// 64-bit factor keeps the product from overflowing an int.
int64_t KeyOf(int roleId, Kind kind) {
  constexpr int64_t kinds = 8;
  return roleId * kinds + static_cast<int>(kind);
}

template <class T>
bool Spawn(Pool& pool, int64_t key, Ref<Soldier>& soldier) {
  Ref<T> made;
  bool isNew = pool.Spwan(key, made);
  soldier = made;
  return isNew;
}

// The kind must be the one that is in the key, or a key would hold soldiers of different classes.
bool Spawn(Pool& pool, int64_t key, Kind kind, Ref<Soldier>& soldier) {
  switch (kind) {
    case Kind::Body: return Spawn<BodySoldier>(pool, key, soldier);
    case Kind::Fly: return Spawn<FlySoldier>(pool, key, soldier);
    case Kind::HalfBody: return Spawn<HalfBodySoldier>(pool, key, soldier);
    case Kind::Engin: return Spawn<EnginSoldier>(pool, key, soldier);
    case Kind::Fort: return Spawn<FortSoldier>(pool, key, soldier);
    default: return Spawn<EffectSoldier>(pool, key, soldier);
  }
}

}  // namespace

SoldierManager::SoldierManager()
    : _lodBlocks(New<LiveList<Ref<SoldierLodBlock>>>()), soldierPool_(New<Pool>(idleSoldiers)) {
  LUA_CONSTRUCTOR(SoldierManager);
  for (int i = 0; i < lodBlocks; ++i) _lodBlocks->push_back(none);
}
SoldierManager::~SoldierManager() = default;

void SoldierManager::Start() {
  LUA_METHOD(Start);
  if (!root_) root_ = MakeRoot("SoldierRoot");
  if (!_cachedSoldierBody) _cachedSoldierBody = MakeRoot("SoldierBodyCachedRoot");
  ReadRules();
  EventManager::Instance()->AddListener(EEventType::GameQualityChangeEvent,
                                        {this, &SoldierManager::OnGameQualityChange});
}

// With another quality the rules may want more soldiers to be seen, or fewer.
void SoldierManager::OnGameQualityChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnGameQualityChange, msg);
  for (auto& [role, bodies] : bodies_) bodies->Limit(LimitOf(role));
}

// Without the table, or with fewer than three numbers, the recovery values stay as they were. An
// answer of {5, 8, 3} gives a recovery factor of 0.5, a minimum of 8 and a check factor of 0.3.
void SoldierManager::ReadRules() {
  LUA_METHOD(ReadRules);
  Ref<LuaManager> rules = LuaManager::Instance();
  if (auto quality = rules->GetLuaGlobalTable<LuaTable>("QualityConfig")) {
    getSordierMaxCount_ = quality.Get<GetSordierMaxCount>("GetSordierMaxCount");
    const char* ofRecovery = "GetSoldierRecoverMaxCount";
    const std::vector<int> recovery = LuaDataInterface::AnswerOf(
        ofRecovery, [&] { return quality.Get<GetSoldierRecoverMaxCount>(ofRecovery)(); });
    const size_t numbers = recovery.size();
    if (numbers > 0 && numbers < 3) TellDoubt(std::string(ofRecovery) + " must answer 3 numbers");
    if (numbers >= 3) {
      immediateRecoverFactor_ = static_cast<float>(recovery[0]) * tenth;
      checkRecoverMinCount_ = recovery[1];
      checkRecoverFactorCount_ = static_cast<float>(recovery[2]) * tenth;
    }
  }
  isOpenReceive_ = rules->CallLuaBoolFunc("IsOpenSoldierReceive");
}

void SoldierManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  TickLoads();
  TickEffectLevel();
}

void SoldierManager::TickLoads() {
  LUA_METHOD(TickLoads);
  // One budget for both loops: soldiers in waiting_ go first, and the roles share what is left, in
  // the order of bodies_.
  int left = SpwanCountEveryFrame;
  auto load = [&left](const Ref<Soldier>& soldier) {
    if (soldier->IsDestroyed() || soldier->CheckReady()) return;
    // Counted before the attempt, so a load that fails uses up its turn, too.
    --left;
    engine::guarded("SoldierManager", [&] { soldier->LoadRes(false); });
  };
  while (Ref<Soldier> soldier = left > 0 ? waiting_.Take() : none) load(soldier);
  for (auto& [role, bodies] : bodies_) {
    while (Ref<Soldier> soldier = left > 0 ? bodies->TakeWaiting() : none) load(soldier);
  }
}

// The fuller the map is, the fewer effects show, and the plainer they are.
void SoldierManager::TickEffectLevel() {
  LUA_METHOD(TickEffectLevel);
  constexpr int worst = 2;
  int level = 0;
  for (auto& [role, bodies] : bodies_) {
    bodies->CalcEffectLod(0);
    level = std::max(level, bodies->EffectLOD);
  }
  Ref<EffectMngr> effects = EffectMngr::Instance();
  // Quality follows one step behind the level: 0 gives level 0 and quality 0, 1 gives 1 and 0, 2
  // gives 2 and 1, and 3 or more gives 2 and 2.
  effects->CurEffectLevel(std::min(level, worst));
  effects->CurEffectQuality(std::clamp(level - 1, 0, worst));
}

void SoldierManager::Destroy() {
  LUA_METHOD(Destroy);
  baseRenderQueue_ = 0;
  for (auto& [role, bodies] : bodies_) {
    bodies->RemoveAll();
    bodies->Clear();
  }
  bodies_.clear();
  waiting_.Clear();
  soldierPool_->Destroy();
  renderQueues_.clear();
  for (const auto& root : {root_, _cachedSoldierBody}) {
    if (root) engine::destroy(root->object());
  }
  root_ = none;
}

// Soldiers: how they are made and ended.

bool SoldierManager::SpwanSoldier(int roleId, int soldierType, int64_t armID, bool ismyself,
                                  Out<Ref<Soldier>> soldier, bool loadAsy) {
  LUA_METHOD(SpwanSoldier, roleId, soldierType, armID, ismyself, soldier, loadAsy);
  // Called only to fill paths_; an unknown role doesn't stop the soldier from being made.
  GetRolePath(roleId);
  Kind kind = KindOf(soldierType);
  int64_t key = KeyOf(roleId, kind);
  Ref<Soldier> spawned;
  bool isNew = Spawn(*soldierPool_, key, kind, spawned);
  // A reused soldier is renewed before he gets his new ID, army and owner, and Start comes after
  // these, so it finds them set.
  if (!isNew) spawned->Renew();
  spawned->poolKey_ = key;
  spawned->ID(roleId);
  spawned->SetUid(armID);
  spawned->isMyself = ismyself;
  spawned->Start();
  spawned->SetParent(root_);
  // Without `loadAsy` he isn't queued here, and the caller has to call LoadRes, as PreLodSoldier
  // does.
  if (loadAsy) AddSpwanSoldier(spawned);
  *soldier = spawned;
  return isNew;
}

void SoldierManager::AddSpwanSoldier(const Ref<Soldier>& soldier) {
  LUA_METHOD(AddSpwanSoldier, soldier);
  if (soldier->NeedLoadRes()) waiting_.Add(soldier);
}
// He may wait in waiting_ or in his role's counter, so both are told.
void SoldierManager::CancelSpwanSoldier(const Ref<Soldier>& soldier) {
  LUA_METHOD(CancelSpwanSoldier, soldier);
  waiting_.Remove(*soldier);
  if (auto counter = CounterOf(soldier->ID())) counter->StopWaiting(soldier);
}

// Ends a soldier. He leaves his army's groups first, also when the rules end only him,
// since he may belong to another army at once.
void SoldierManager::DeleteSoldier(const Ref<Soldier>& soldier) {
  LUA_METHOD(DeleteSoldier, soldier);
  auto armies = ArmManager::InstanceIfAlive();
  Ref<RArm> army = armies ? armies->GetRArmy(soldier->parentUid_) : none;
  if (army) {
    for (Ref<RArmGroup> group : *army->GetArmGroup()) group->GetSoldier()->remove(soldier);
  }
  soldier->Disable();
  // A soldier who is no longer in use isn't closed a second time. poolKey_ was set when he was
  // spawned and must not change in between.
  if (soldier->IsInUse) soldierPool_->Close(soldier->poolKey_, soldier);
}

void SoldierManager::DeleteAllSoldier() {
  LUA_METHOD(DeleteAllSoldier);
  float factor = std::exchange(immediateRecoverFactor_, takeAll);
  ImmediateRecover();  // also takes back the player's own models
  ImmediateRecover();  // drops the player's own models, too
  immediateRecoverFactor_ = factor;
  // The new pool is in place before the old one is destroyed, so code that runs during Destroy
  // finds the empty one.
  std::exchange(soldierPool_, New<Pool>(idleSoldiers))->Destroy();
}

void SoldierManager::PreLodSoldier(int formatID) {
  LUA_METHOD(PreLodSoldier, formatID);
  Ref<ArmConfigManager> armies = ArmConfigManager::Instance();
  auto group = armies->GetStandGroup(formatID);
  if (!group) return;
  int formations = static_cast<int>(group->formatDataID.size());
  // All soldiers are held until the end. If each were deleted at once, the next of his role could
  // be the same one out of the pool, and a role with 20 places might load one model instead of 20.
  std::vector<Ref<Soldier>> soldiers;
  for (int id : group->formatDataID) {
    auto formation = armies->GetFormatData(id, formations, soldiersOfFormation);
    if (!formation) continue;
    for (const PositionNewParam& place : formation->PositionLod) {
      const PositionData& data = place.soldierData;
      Ref<Soldier>& soldier = soldiers.emplace_back();
      SpwanSoldier(data.RoleId, data.TypeId, 1, false, soldier, false);
      soldier->PlayIdle();
      soldier->LoadRes(false);
    }
  }
  // These soldiers were only made to load their models, which now wait for others.
  for (const Ref<Soldier>& soldier : soldiers) DeleteSoldier(soldier);
}

// What is known of roles and their animations.

const SoliderPath* SoldierManager::GetRolePath(int id) {
  auto found = paths_.find(id);
  if (found != paths_.end()) return &found->second;
  auto path =
      LuaDataInterface::CallGlobalLuaFunction<std::optional<SoliderPath>>("GetRoleResPath", {id});
  return path ? &(paths_[id] = *path) : nullptr;
}
std::string SoldierManager::GetSoldierPath(int id) {
  LUA_METHOD(GetSoldierPath, id);
  const SoliderPath* path = GetRolePath(id);
  return path ? path->path : "";
}

// Each role gets the next number when it is first asked for and keeps it until Destroy, so no two
// roles share a queue.
int SoldierManager::GetCurrSoldierRenderQueue(int roleID) {
  LUA_METHOD(GetCurrSoldierRenderQueue, roleID);
  auto [queue, isNew] = renderQueues_.try_emplace(roleID, 0);
  if (isNew) queue->second = ++baseRenderQueue_;
  return queue->second;
}

bool SoldierManager::IsDreathAnimType(AnimType animType) const {
  LUA_METHOD(IsDreathAnimType, animType);
  return animType == AnimType::Death || animType == AnimType::DownDeath ||
         animType == AnimType::BendDeath;
}
bool SoldierManager::IsIdleAnimType(AnimType animType) const {
  LUA_METHOD(IsIdleAnimType, animType);
  return animType == AnimType::Idle || animType == AnimType::IdleA || animType == AnimType::IdleB;
}
bool SoldierManager::IsAttackAnimType(AnimType animType) const {
  LUA_METHOD(IsAttackAnimType, animType);
  return animType == AnimType::Attack || animType == AnimType::AttackUp ||
         animType == AnimType::FollowAttackUp;
}

Ref<Transform> SoldierManager::_root() const { LUA_GET(_root, root_); }
int SoldierManager::_totalShow() const {
  LUA_GET(_totalShow);
  int total = 0;
  for (const auto& [role, bodies] : bodies_) total += bodies->ShownCount();
  return total;
}

}  // namespace client

template class client::ManagerBase<client::SoldierManager>;
template class client::ModuleManager<client::SoldierManager>;
