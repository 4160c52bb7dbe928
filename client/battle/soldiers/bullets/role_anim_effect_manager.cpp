/*
 * Drives emitters and bullets frame by frame, and counts and pools the bullets. Tick moves the
 * emitters, which move their own bullets, then the bullets that have lost their emitter, and then
 * lets waiting models begin to play. GetSkillShowItem takes a bullet from the pool of its kind and
 * path or makes one, and ReceiveSkillShowItem puts it back. Both keep IsInUse, liveBulletC_ and
 * the flying counts in step, so bullets have to come and go through them.
 */
#include "client/battle/soldiers/bullets/role_anim_effect_manager.h"

#include "client/battle/soldiers/bullets/role_effect_laser_bullet.h"
#include "client/battle/soldiers/bullets/role_effect_level_bullet.h"
#include "client/battle/soldiers/bullets/role_effect_missile_bullet.h"
#include "client/battle/soldiers/bullets/role_effect_para_bullet.h"
#include "client/battle/soldiers/bullets/role_effect_tile_bullet.h"
#include "client/castles/city_anim_effect.h"
#include "client/core/manager_bodies.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

constexpr double secondsBetweenTights = 5;

}  // namespace

void RoleAnimEffectManager::Made() {
  LUA_METHOD(Made);
  // RoleEffectBase::OnLoaded uses this root without a check, so it has to exist before the first
  // model arrives.
  skillRoot_ = engine::createKept("RoleAnimEffectRoot")->transform();
}

void RoleAnimEffectManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  liveEffectC_->ForEach([=](RoleAnimEffect& effect) { effect.Tick(deltaTime); });
  TickLocked(deltaTime);
  ProessShowQueue();
  TryTightArray();
}

// Bullets that have lost their emitter finish alone. Those that would never end go at once.
void RoleAnimEffectManager::TickLocked(float deltaTime) {
  LUA_METHOD(TickLocked, deltaTime);
  liveBulletC_->ForEach([=](RoleEffectBase& bullet) {
    if (!bullet.IsLocked()) return;
    // Asked twice: a bullet that still waits or has no end goes without a tick, and one that ends
    // in this tick goes in the same frame.
    if (!bullet.IsIdleOrEndless()) bullet.Tick(deltaTime);
    if (bullet.IsIdleOrEndless()) bullet.Receive();
  });
}

void RoleAnimEffectManager::Update() {
  LUA_METHOD(Update);
  liveEffectC_->ForEach([](RoleAnimEffect& effect) { effect.Update(); });
  liveBulletC_->ForEach([](RoleEffectBase& bullet) { bullet.Update(); });
}

void RoleAnimEffectManager::Destroy() {
  LUA_METHOD(Destroy);
  liveEffectC_->ForEach([this](RoleAnimEffect& effect) {
    // Giving the emitter back ends its bullets and returns them to their pools, where the last
    // loop destroys them.
    DeleteEffectC(Ref(&effect));
    effect.Destroy();
  });
  // Bullets without an emitter are still live here. A destroyed bullet leaves the live list but
  // doesn't enter a pool.
  liveBulletC_->ForEach([](RoleEffectBase& bullet) { bullet.Destroy(); });
  for (auto& kind : bullets_) {
    // The map is moved out first, so nothing that a bullet does as it goes can change it under the
    // loop.
    for (auto& [path, bullets] : std::exchange(kind, {})) {
      for (const Ref<RoleEffectBase>& bullet : bullets.idle) bullet->Destroy();
    }
  }
  showQueue_.clear();
  if (skillRoot_) engine::destroy(skillRoot_->object());
}

// Emitters, which fire the bullets.

Ref<RoleAnimEffect> RoleAnimEffectManager::SpwanEffectC() {
  LUA_METHOD(SpwanEffectC);
  auto effect = New<RoleAnimEffect>();
  ResignEffectC(effect);
  return effect;
}
Ref<CityAnimEffect> RoleAnimEffectManager::SpwanCityEffectC() {
  LUA_METHOD(SpwanCityEffectC);
  auto effect = New<CityAnimEffect>();
  ResignEffectC(effect);
  return effect;
}

void RoleAnimEffectManager::ResignEffectC(const Ref<RoleAnimEffect>& effect) {
  LUA_METHOD(ResignEffectC, effect);
  // IsInUse mirrors membership in liveEffectC_, so a second call can't list an emitter twice.
  if (effect->IsInUse) return;
  effect->IsInUse = true;
  liveEffectC_->Add(effect);
}
void RoleAnimEffectManager::DeleteEffectC(const Ref<RoleAnimEffect>& effect) {
  LUA_METHOD(DeleteEffectC, effect);
  if (!effect->IsInUse) return;
  // Cleared before the bullets end, so that AddEndEffect refuses any hit effect they would still
  // add.
  effect->IsInUse = false;
  liveEffectC_->Remove(effect);
  effect->TryForceClearEffect(true);  // nobody would move the emitter's bullets any more
}

// Bullets and their pools.

bool RoleAnimEffectManager::CheckIdle(BulletType type, const std::string& path) const {
  LUA_METHOD(CheckIdle, type, path);
  // With the defaults, 1000 live bullets still admit one more and 1001 don't, while 20 flying
  // bullets of one kind and path admit none.
  if (liveBulletC_->Count() > totalEffectMaxSize) return false;
  const auto& kind = bullets_.at(static_cast<size_t>(type));
  auto bullets = kind.find(path);
  return bullets == kind.end() || bullets->second.flying < effectMaxSize;
}

Ref<RoleEffectBase> RoleAnimEffectManager::GetSkillShowItem(BulletType type,
                                                            const std::string& path,
                                                            Out<bool> success) {
  LUA_METHOD(GetSkillShowItem, type, path, success);
  success = false;
  // Comes before the kind serves as an index and before MakeClassicBullet, which may answer none.
  if (type < BulletType::showEffect || type >= BulletType::lastingEffect) return none;
  if (!CheckIdle(type, path)) return none;
  auto& idle = bullets_[static_cast<size_t>(type)][path].idle;
  Ref<RoleEffectBase> bullet;
  if (idle.empty()) {
    bullet = MakeClassicBullet(type);
    // A pooled bullet was filed under this path and keeps the model it has loaded, so only a new
    // one needs the path.
    bullet->objPath = path;
  } else {
    // Bullets return at the back, so the one that has rested longest flies first.
    bullet = idle.front();
    idle.pop_front();
  }
  bullet->IsInUse = true;
  liveBulletC_->Add(bullet);
  IncreaseEffect(type, path);
  success = true;
  return bullet;
}

void RoleAnimEffectManager::ReceiveSkillShowItem(const Ref<RoleEffectBase>& bullet) {
  LUA_METHOD(ReceiveSkillShowItem, bullet);
  // Destroy calls Receive on idle bullets too. Without this check they would be counted down a
  // second time.
  if (!bullet->IsInUse) return;
  bullet->IsInUse = false;
  liveBulletC_->Remove(bullet);
  const BulletType type = bullet->showType();
  const std::string path = bullet->GetAseetName();
  DecreaseEffect(type, path);
  if (!bullet->IsDestroyed()) bullets_[static_cast<size_t>(type)][path].idle.push_back(bullet);
}

void RoleAnimEffectManager::IncreaseEffect(BulletType type, const std::string& path) {
  LUA_METHOD(IncreaseEffect, type, path);
  ++bullets_.at(static_cast<size_t>(type))[path].flying;
}
void RoleAnimEffectManager::DecreaseEffect(BulletType type, const std::string& path) {
  LUA_METHOD(DecreaseEffect, type, path);
  int& flying = bullets_.at(static_cast<size_t>(type))[path].flying;
  // A count below zero would let CheckIdle admit more than effectMaxSize bullets.
  flying = std::max(0, flying - 1);
}

Ref<RoleEffectBase> RoleAnimEffectManager::MakeClassicBullet(BulletType type) const {
  LUA_METHOD(MakeClassicBullet, type);
  switch (type) {
    case BulletType::showEffect: return New<RoleEffectShowItem>();
    case BulletType::levelBullet: return New<RoleEffectLevelBullet>();
    case BulletType::paraBullet: return New<RoleEffectParaBullet>();
    case BulletType::missileBullet: return New<RoleEffectMissileBullet>();
    case BulletType::laserBullet: return New<RoleEffectLaserBullet>();
    case BulletType::tailBullet: return New<RoleEffectTileBullet>();
    default: return none;
  }
}

void RoleAnimEffectManager::AppendShow(const Ref<RoleEffectBase>& bullet) {
  LUA_METHOD(AppendShow, bullet);
  showQueue_.push_back(bullet);
}

void RoleAnimEffectManager::ProessShowQueue() {
  LUA_METHOD(ProessShowQueue);
  // Spreads the cost of starting models: 50 waiting ones take three frames, with 20, 20 and 10.
  // Each leaves the queue before it is shown, so one that fails isn't tried again.
  for (int i = 0; i < MAX_START_PREFRAME && !showQueue_.empty(); ++i) {
    Ref<RoleEffectBase> bullet = std::move(showQueue_.front());
    showQueue_.pop_front();
    engine::guarded("RoleAnimEffectManager", [&] { bullet->SmartShow(); });
  }
}

void RoleAnimEffectManager::TryTightArray() {
  LUA_METHOD(TryTightArray);
  double now = engine::Time::realNow();
  // Real time, so the pause doesn't depend on the deltaTime that callers pass to Tick.
  if (now - lastTight_ <= secondsBetweenTights) return;
  lastTight_ = now;
  liveEffectC_->Tight();
  liveBulletC_->Tight();
}

Ref<engine::Transform> RoleAnimEffectManager::GetRoot() const {
  LUA_METHOD(GetRoot);
  return skillRoot_;
}

}  // namespace client

// The bodies of these base templates come from manager_bodies.h, so they are instantiated here for
// this manager.
template class client::ManagerBase<client::RoleAnimEffectManager>;
template class client::ModuleManager<client::RoleAnimEffectManager>;
