/*
 * Keeps the effects of the client alive frame by frame. Hubs and effects sit in two lists, each
 * element paired with a record from a record set, while models come from a pool keyed by path.
 * Spawning takes a record, builds the object and lists it; Retrieve undoes this and gives the
 * record back. Tick makes waiting copies, starts waiting models, ticks hubs and then effects, and
 * runs the jobs over their records. Between Start and Destroy `jobs_` is set, and the other
 * methods read its absence as the end of the module.
 */
#include "client/presentation/effects/effect_mngr.h"

#include "client/assets/asset_system.h"
#include "client/battle/soldiers/effects/effect_jobs_light.h"
#include "client/battle/soldiers/effects/p_city_effect_hub.h"
#include "client/battle/soldiers/effects/p_effect_laser.h"
#include "client/battle/soldiers/effects/p_effect_last.h"
#include "client/battle/soldiers/effects/p_effect_level.h"
#include "client/battle/soldiers/effects/p_effect_missile.h"
#include "client/battle/soldiers/effects/p_effect_tile.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/run_here.h"
#include "client/presentation/effects/effect_actor.h"
#include "client/presentation/sound/effect_audio_manager.h"
#include "client/scene/camera_messages.h"
#include "engine/base/describe.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Time;
using Parallal::PCityEffectHub;
using Parallal::PEffect;
using Parallal::PEffectHub;

namespace {

constexpr size_t instancesInFrame = 10;
constexpr size_t startsInFrame = 20;
constexpr double secondsBetweenTights = 5;

bool IsLowAsset() { return Vorn::Res::AssetSystem::ResQuality == ResDefine::Low; }

// Takes an element out of its list. False when it isn't there, as after the module's end.
template <class List, class T>
bool TakeOut(const Ref<List>& list, const Ref<T>& element) {
  // An element is taken out only if the slot at its index holds this very element. The Retrieve
  // methods rely on this: a second call for the same element stops here, so no record is given
  // back twice.
  if (!list || list->Item(element->index()) != element) return false;
  list->Remove(element);
  return true;
}

// Full means 32767 elements, the largest int16_t. The spawn methods ask this before they take a
// record, so a refusal leaves nothing to give back.
template <class List>
bool IsFull(const Ref<List>& list) {
  return list->Count() == std::numeric_limits<int16_t>::max();
}

// Gives no records back one by one; Destroy clears the whole record sets right after it.
template <class List>
void DestroyAll(const Ref<List>& list) {
  list->ForEach([](auto& element) { element.Destroy(); });
  list->Clear();
}

}  // namespace

void EffectMngr::Start() {
  LUA_METHOD(Start);
  Destroy();  // ends what an earlier start has left
  rootTrans_ = engine::createKept("EffectRoot")->transform();
  hubDataSet_ = New<HubDataPtrArray>(128);
  eftDataSet_ = New<EffectDataPtrArray>(512);
  hubInstList_ = New<FastList<PEffectHub>>(128);
  eftInstList_ = New<FastList<PEffect>>(512);
  actorList_ = New<FastList<EffectActor>>(512);
  actorPool_ = New<ActorPoolKeyManager<std::string>>(64);
  jobs_ = New<EffectJobsLight>();
  lastSpawns_.clear();
  ReadRules();
  curEffectLevel_ = -1;  // no level yet, so that the rules are asked for the first one
  // Low assets begin at level 1 and all others at 0. The setter also fills the count and the pause
  // that belong to the level.
  CurEffectLevel(IsLowAsset() ? 1 : 0);
  // Only Default_HD begins with quality 0, the best. Every other asset quality begins with 2.
  curEffectQuality_ = Vorn::Res::AssetSystem::ResQuality == ResDefine::Default_HD ? 0 : 2;
  EventManager::Instance()->AddListener(EEventType::LodChange, {this, &EffectMngr::OnLodChange});
}

// Without the table both delegates stay as they are. On a first start they are then empty, and the
// count keeps its default of 10 and the pause its -1.
void EffectMngr::ReadRules() {
  LUA_METHOD(ReadRules);
  auto quality = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig");
  if (!quality) return;
  getEffectCountByLevel_ = quality.Get<Delegate<int(int)>>("GetEffectCountByLevel");
  getWorldEffectSpawnFreq_ = quality.Get<Delegate<float(int)>>("GetWorldEffectTotalFreq");
}

void EffectMngr::OnLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnLodChange, message);
  if (auto change = refCast<LodIdChange>(message)) worldLOD = change->lodId;
}

// The jobs end first, because they work on the records and effects that are cleared next. The
// early return makes a second call harmless, which Start needs as it calls this each time.
void EffectMngr::Destroy() {
  LUA_METHOD(Destroy);
  if (!jobs_) return;  // the module never started
  jobs_->Destroy();
  DestroyAll(eftInstList_);
  DestroyAll(hubInstList_);
  eftDataSet_->Clear();
  hubDataSet_->Clear();
  // The root is held weakly, so it may have gone before the module ends.
  if (rootTrans_) engine::destroy(rootTrans_->object());
  Ref(actorPool_)->Destroy();
  lastSpawns_.clear();
  waitInstQueue_.clear();
  waitStartQueue_.clear();
  jobs_ = none;
  eftInstList_ = none;
  hubInstList_ = none;
  eftDataSet_ = none;
  hubDataSet_ = none;
  actorPool_ = none;
}

void EffectMngr::OnDestroy() {
  LUA_METHOD(OnDestroy);
  Destroy();
}

// Frames of the effects' manager

void EffectMngr::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Copies come before starts, and both come before the effects' own ticks. What an effect pushes
  // into either queue during TickEffects therefore waits for the next frame.
  TickInstQueue();
  TickStartQueue();
  TickEffects(deltaTime);
  if (!jobs_) return;  // somebody has just ended the module
  TightLists();
  // Once in 5 seconds the pool is given a cut-off in game time that lies MAX_EFFECT_LIFE_TIME
  // back.
  if (deadlines_.isOver(deltaTime))
    actorPool_->CheckDeadLineElement(Time::now() - GameDefine::MAX_EFFECT_LIFE_TIME);
  TickSound(deltaTime);
}

void EffectMngr::TickInstQueue() {
  LUA_METHOD(TickInstQueue);
  // The budget is fixed before the loop, so 25 waiting copies take three frames with 10, 10 and 5,
  // and a copy pushed during the loop doesn't raise it. Skipped entries use it up as well.
  size_t left = std::min(instancesInFrame, waitInstQueue_.size());
  for (; left > 0 && !waitInstQueue_.empty(); --left) {
    // The entry leaves the queue before anything is called, so one that fails is not tried again
    // and can't block those behind it.
    InstUnit unit = std::move(waitInstQueue_.front());
    waitInstQueue_.pop_front();
    // Skips actors that have gone, as nobody would ever take the copy away.
    if (!unit.actor || unit.actor->IsDestroyed() || unit.actor->isValid()) continue;
    // PushInstQueue lets no empty prefab in, so one found empty here was lost while it waited.
    if (!unit.prefab) {
      Logger::LogError("EffectMngr.TickInstQueue unit.prefab is null");
      continue;
    }
    engine::guarded("EffectMngr", [&] {
      Ref<engine::SceneObject> instance = engine::copy(unit.prefab);
      instance->setName(unit.prefab->name());
      unit.actor->OnInstance(instance);
    });
  }
}

void EffectMngr::TickStartQueue() {
  LUA_METHOD(TickStartQueue);
  // Unlike with the copies, only actors that really get their Start count towards the 20. Stale
  // entries are dropped for free.
  for (size_t left = startsInFrame; left > 0 && !waitStartQueue_.empty();) {
    Ref<EffectActor> actor = std::move(waitStartQueue_.front());
    waitStartQueue_.pop_front();
    // The exchange clears the flag with the first entry, so an actor pushed twice starts once and
    // its second entry is dropped. An actor given back while waiting is no longer IsInUse and
    // doesn't start.
    if (!actor || !std::exchange(actor->waitsForStart, false) || !actor->IsInUse) continue;
    engine::guarded("EffectMngr", [&] { actor->Start(); });
    --left;
  }
}

void EffectMngr::TickEffects(float deltaTime) {
  LUA_METHOD(TickEffects, deltaTime);
  if (!jobs_) return;
  Ref<EffectJobsLight> jobs = jobs_;  // kept, since any effect may end the module
  Ref<FastList<PEffect>> effects = eftInstList_;
  // Hubs go first, so an effect spawned during a hub's tick is already listed and gets its own
  // first tick in the same frame.
  hubInstList_->ForEach([=](PEffectHub& hub) { hub.Tick(deltaTime); });
  effects->ForEach([=](PEffect& effect) { effect.Tick(deltaTime); });
  // After an end of the module the record sets are none and must not reach StartJob.
  if (!jobs_) return;
  jobs->StartJob(hubDataSet_, eftDataSet_, deltaTime);
  jobs->AfterJob(effects);
}

// Measured in real time, so slowed or halted game time doesn't put it off.
void EffectMngr::TightLists() {
  LUA_METHOD(TightLists);
  double now = Time::realNow();
  if (now - lastTight_ <= secondsBetweenTights) return;
  lastTight_ = now;
  hubInstList_->Tight();
  eftInstList_->Tight();
}

// Opens a new window for PlaySound once more than `soundTimeSpace` has passed. With 0.1 and frames
// of 0.04 seconds the sum goes 0.04, 0.08, 0.12, so the third frame sets the count back to 0.
void EffectMngr::TickSound(float deltaTime) {
  LUA_METHOD(TickSound, deltaTime);
  currSoundTime_ += deltaTime;
  if (currSoundTime_ <= soundTimeSpace) return;
  currSoundTime_ = engine::lateness(currSoundTime_, soundTimeSpace);
  currSoundCount_ = 0;
}

void EffectMngr::Update() {
  LUA_METHOD(Update);
  if (actorList_) actorList_->ForEach([](EffectActor& actor) { actor.Update(); });
}

// Emitters and effects, with their records.

template <class Hub>
Ref<Hub> EffectMngr::NewHub() {
  RunHere(*this);
  Ref<HubDataPtr> record = IsFull(hubInstList_) ? none : SpawnHubDataPtr();
  if (!record) return none;
  Ref<Hub> hub;
  auto make = [&] {
    hub = New<Hub>(record);
    hub->Enable();
  };
  if (engine::guarded("EffectMngr", make)) {
    hubInstList_->Add(hub);
    return hub;
  }
  hubDataSet_->RestorDataPtr(record);
  return none;
}

Ref<PEffectHub> EffectMngr::SpawnEffectHub() {
  LUA_METHOD(SpawnEffectHub);
  return NewHub<PEffectHub>();
}
Ref<PCityEffectHub> EffectMngr::SpawnCityHub() {
  LUA_METHOD(SpawnCityHub);
  return NewHub<PCityEffectHub>();
}
// Hands out a bare record without a hub. Whoever calls this directly gives it back through the
// Retrieve for records.
Ref<HubDataPtr> EffectMngr::SpawnHubDataPtr() {
  LUA_METHOD(SpawnHubDataPtr);
  RunHere(*this);
  return refCast<HubDataPtr>(hubDataSet_->SpawnDataPtr());
}

// Unlike NewHub, this doesn't enable what it makes. An unknown kind and a failing constructor both
// leave `effect` empty, and both return the record.
Ref<PEffect> EffectMngr::SpawnEffect(BulletType type) {
  LUA_METHOD(SpawnEffect, type);
  RunHere(*this);
  if (IsFull(eftInstList_)) return none;
  auto dataptr = refCast<EffectDataPtr>(eftDataSet_->SpawnDataPtr());
  if (!dataptr) return none;
  Ref<PEffect> effect;
  engine::guarded("EffectMngr", [&] { effect = MakeEffect(type, dataptr); });
  if (effect) {
    eftInstList_->Add(effect);
  } else {
    eftDataSet_->RestorDataPtr(dataptr);
  }
  return effect;
}

// Only constructs. Listing the effect, and returning the record when none comes back, is left to
// the caller, as in SpawnEffect.
Ref<PEffect> EffectMngr::MakeEffect(BulletType type, const Ref<EffectDataPtr>& dataptr) {
  LUA_METHOD(MakeEffect, type, dataptr);
  switch (type) {
    case BulletType::showEffect: return New<Parallal::PEffectShow>(dataptr);
    case BulletType::levelBullet: return New<Parallal::PEffectLevel>(dataptr);
    case BulletType::missileBullet: return New<Parallal::PEffectMissile>(dataptr);
    case BulletType::laserBullet: return New<Parallal::PEffectLaser>(dataptr);
    case BulletType::tailBullet: return New<Parallal::PEffectTile>(dataptr);
    case BulletType::lastingEffect: return New<Parallal::PEffectLast>(dataptr);
    default: Logger::LogWarning("Not define type : {0}", {engine::enumName(type)}); return none;
  }
}

// Disable runs even for a hub that is no longer listed; the steps after TakeOut run once.
void EffectMngr::Retrieve(const Ref<PEffectHub>& hub) {
  LUA_METHOD(Retrieve, hub);
  hub->Disable();
  if (!TakeOut(hubInstList_, hub)) return;
  hubDataSet_->RestorDataPtr(hub->dataptr);
  hub->Destroy();
}
void EffectMngr::Retrieve(const Ref<PEffect>& effect) {
  LUA_METHOD_N(2, Retrieve, effect);
  effect->Disable();
  if (!TakeOut(eftInstList_, effect)) return;
  eftDataSet_->RestorDataPtr(effect->dataptr);
  effect->Destroy();
}
void EffectMngr::Retrieve(const Ref<HubDataPtr>& dataptr) {
  LUA_METHOD_N(3, Retrieve, dataptr);
  if (hubDataSet_) hubDataSet_->RestorDataPtr(dataptr);
}

// Models of effects.

Ref<EffectActor> EffectMngr::SpawnEffectActor(const std::string& effectResPath) {
  LUA_METHOD(SpawnEffectActor, effectResPath);
  if (effectResPath.empty()) return none;
  RunHere(*this);
  if (float pause = CurWorldEffectFreq(); pause != -1) {
    float now = Time::now(), &last = lastSpawns_[effectResPath];
    // A refused request leaves `last` alone, so asking again and again doesn't prolong the wait.
    if (now - last < pause) return none;
    // Example: pause 0.2, last 10.0, and a frame of 0.5 ending at 10.5. The first call sets last
    // to 10.2, a second in the same frame passes and sets 10.4, and a third is refused as only 0.1
    // has passed. The lower bound of one frame keeps a long quiet time from being saved up for a
    // burst.
    last = std::max(last + pause, now - Time::delta());  // long frames show as many as short ones
  }
  Ref<EffectActor> actor;
  actorPool_->Spwan(effectResPath, actor);
  actor->LoadRes(effectResPath);  // does nothing when the model is loaded already
  // Listing the actor is what lets Update reach it until it is given back.
  actorList_->Add(actor);
  return actor;
}

// The actor must exist, since its flag is set at once. TickStartQueue ignores queue entries whose
// flag is not set.
void EffectMngr::PushStartQueue(const Ref<EffectActor>& actor) {
  LUA_METHOD(PushStartQueue, actor);
  actor->waitsForStart = true;
  waitStartQueue_.push_back(actor);
}

void EffectMngr::Retrieve(const Ref<EffectActor>& actor) {
  LUA_METHOD_N(4, Retrieve, actor);
  // The pool gets the actor even after a failure.
  engine::guarded("EffectMngr", [&] { actor->Disable(); });
  actor->ResetLook();
  // The path is the pool's key, so the actor must still carry the one it was spawned with. The
  // list outlives Destroy but the pool doesn't, hence the second test.
  if (TakeOut(actorList_, actor) && actorPool_) actorPool_->Close(actor->resPath(), actor);
}

// A missing prefab is reported at once and nothing is queued. A missing actor with a good prefab
// is queued, and TickInstQueue skips it.
void EffectMngr::PushInstQueue(const Ref<ResActor>& actor, const Ref<engine::Template>& prefab) {
  LUA_METHOD(PushInstQueue, actor, prefab);
  RunHere(*this);
  if (prefab) {
    waitInstQueue_.push_back({actor, prefab});
  } else if (actor) {
    Vorn::Res::AssetSystem::TellMissing(
        actor->resPath(),
        "EffectMngr.PushInstQueue prefab is null, actor.resPath:" + actor->resPath());
  } else {
    Logger::LogError("EffectMngr.PushInstQueue prefab is null, actor is null");
  }
}

void EffectMngr::CloseAllUnusedEffects() {
  LUA_METHOD(CloseAllUnusedEffects);
  if (actorPool_) actorPool_->CloseAllUnused();
}

Ref<engine::Transform> EffectMngr::rootTrans() const { LUA_GET(rootTrans, rootTrans_); }
Ref<engine::Transform> EffectMngr::GetRoot() const {
  LUA_METHOD(GetRoot);
  return rootTrans_;
}

void EffectMngr::PlaySound(const std::string& path, bool isLoop, float delay, engine::Vec3 pos) {
  LUA_METHOD(PlaySound, path, isLoop, delay, pos);
  RunHere(*this);
  // The test is `>`, so with `soundMaxCount` 2 the counts 0, 1 and 2 pass: three sounds begin in a
  // window and the fourth is dropped, not delayed.
  if (currSoundCount_ > soundMaxCount) return;
  EffectAudioManager::Instance()->SpwanEffectAudio(AudioGroup::War, path, isLoop, delay, pos);
  ++currSoundCount_;
}

// How many effects there are, and how good they look.

int EffectMngr::CurEffectLevel() const { LUA_GET(CurEffectLevel, curEffectLevel_); }
void EffectMngr::CurEffectLevel(int value) {
  LUA_SET(CurEffectLevel, value);
  // With low assets level 3 becomes 1, while 0 stays 0.
  if (IsLowAsset() && value > 0) value = 1;
  if (value == curEffectLevel_) return;
  engine::guarded("EffectMngr", [&] {  // when the rule fails it is asked again at the next call
    // The level is stored last, after both rules have answered, so a failure leaves the old level
    // in place and the early return above doesn't catch the next try.
    int count = getEffectCountByLevel_ ? getEffectCountByLevel_(value) : curEffectLvCount_;
    if (getWorldEffectSpawnFreq_) curWorldEffectFreq_ = getWorldEffectSpawnFreq_(value);
    curEffectLvCount_ = count;
    curEffectLevel_ = value;
  });
}

int EffectMngr::CurEffectQuality() const { LUA_GET(CurEffectQuality, curEffectQuality_); }
void EffectMngr::CurEffectQuality(int value) {
  LUA_SET(CurEffectQuality, value);
  curEffectQuality_ = IsLowAsset() ? 2 : value;
}
// The two scales run in opposite directions: 0 becomes 2 and 2 becomes 0.
int EffectMngr::TelmEffectQuality() const { LUA_GET(TelmEffectQuality, 2 - curEffectQuality_); }

int EffectMngr::GetEffectAnimCountByEffectLv() const {
  LUA_METHOD(GetEffectAnimCountByEffectLv);
  return curEffectLvCountLock_ != -1 ? curEffectLvCountLock_ : curEffectLvCount_;
}
// A lock outranks the role. Otherwise the rule is asked anew at each call with the role's own
// level, and the general count stands in if there is no rule or it fails.
int EffectMngr::GetEffectAnimCountByEffectLv(int roleID) const {
  LUA_METHOD_N(2, GetEffectAnimCountByEffectLv, roleID);
  int count = GetEffectAnimCountByEffectLv();
  if (!getEffectCountByLevel_ || curEffectLvCountLock_ != -1) return count;
  engine::guarded("EffectMngr", [&] {  // the attack goes on even if the rule fails
    count = getEffectCountByLevel_(SoldierManager::Instance()->GetCurrEffectLOD(roleID));
  });
  return count;
}
float EffectMngr::CurWorldEffectFreq() const {
  LUA_GET(CurWorldEffectFreq);
  return curWorldEffectFreqLock_ != -1 ? curWorldEffectFreqLock_ : curWorldEffectFreq_;
}

// Each value locks by itself: (5, -1) fixes the count at 5 and leaves the pause to the level. A
// pause of 0 is a real lock and lets every request through.
void EffectMngr::LockEffectLv(int count, float freq) {
  LUA_METHOD(LockEffectLv, count, freq);
  curEffectLvCountLock_ = count;
  curWorldEffectFreqLock_ = freq;
}
// Level changes made during a lock were still stored, so their count and pause apply at once.
void EffectMngr::CancelLockEffectLv() {
  LUA_METHOD(CancelLockEffectLv);
  curEffectLvCountLock_ = -1;
  curWorldEffectFreqLock_ = -1;
}

}  // namespace client

template class client::ManagerBase<client::EffectMngr>;
template class client::ModuleManager<client::EffectMngr>;
