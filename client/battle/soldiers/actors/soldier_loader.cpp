/*
 * Brings one model to one soldier. LoadRes copies the counter's origin when there is one, and
 * otherwise loads the asset and goes on in __LoadRes. Either way, and also on failure, the result
 * passes through OnBindHolder, which binds it to the soldier or gives it back to the manager, and
 * then returns the loader to its counter. SetCounter and SetHolder have to be called before
 * LoadRes, which uses the counter and the model's ID.
 */
#include "client/assets/asset_system.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/actors/soldier_counter.h"
#include "client/core/lua/doubts.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;

namespace {

// Whether a model has what plays clips: on its root, or below it when the model brings
// an object of its own.
bool PlaysClips(const Ref<Transform>& body) {
  if (body->object()->get<BakeRoleController>()) return true;
  return body->childCount() > 0 && body->child(0)->object()->get<BakeRoleController>();
}

}  // namespace

SoldierManager::SoldierLoader::SoldierLoader() { LUA_CONSTRUCTOR(SoldierLoader); }

void SoldierManager::SoldierLoader::SetCounter(const Ref<SoldierCounter>& soldierCounter) {
  LUA_METHOD(SetCounter, soldierCounter);
  counter_ = soldierCounter;
}
void SoldierManager::SoldierLoader::SetHolder(const Ref<Soldier>& soldier) {
  LUA_METHOD(SetHolder, soldier);
  holder_ = soldier;
  modelID = soldier->ID();
  // Soldier and loader now point at each other. OnBindHolder compares this link, so a soldier who
  // has since dropped this loader or taken another doesn't get its model.
  soldier->loader = Ref<SoldierLoader>(this);
}
void SoldierManager::SoldierLoader::LoadRes() {
  LUA_METHOD(LoadRes);
  Ref<SoldierCounter> counter = counter_;
  // The asset is already held, so a copy is made at once and nothing is loaded.
  if (counter->assetRefCount > 0) {
    Ref<Transform> body = MakeBody(counter->Origin());
    return OnBindHolder(body, static_cast<bool>(body), true);
  }
  std::string path = SoldierManager::Instance()->GetSoldierPath(modelID);
  if (path.empty()) {
    if (!lua::NameRead::isDoubted("GlobalConfig.GetRoleResPath"))
      engine::Log::errorOnce("role " + std::to_string(modelID) + " has no path to its model");
    return OnBindHolder(none, false, true);
  }
  asset.Load(path, this, &SoldierLoader::__LoadRes);
}

bool SoldierManager::SoldierLoader::__LoadRes(Ref<engine::Entity> obj) {
  LUA_METHOD(__LoadRes, obj);
  Ref<Transform> body = MakeBody(obj);
  // Counted before OnBindHolder, which puts this loader back into the counter's queue. A model
  // that couldn't be made isn't counted, and the result is then false.
  bool isFirst = body && counter_->CountRef(Ref(this), obj);
  if (!body) asset.Release();  // the asset is released here, since the counter awaits its download
  OnBindHolder(body, static_cast<bool>(body), true);
  return isFirst;
}

// Copies the loaded model. None when the asset is no model of a soldier.
Ref<Transform> SoldierManager::SoldierLoader::MakeBody(const Ref<engine::Entity>& origin) {
  LUA_METHOD(MakeBody, origin);
  Ref<engine::SceneObject> body = engine::copy(refCast<engine::Template>(origin));
  if (body && PlaysClips(body->transform())) {
    // The copy brings the pose stored in the asset; it is reset so that the soldier's own place,
    // turn and size decide.
    body->transform()->setLocalPosition({});
    body->transform()->setLocalRotation(engine::Quat::identity);
    body->transform()->setLocalScale(engine::Vec3::one);
    return body->transform();
  }
  const std::string name = "the model of soldier " + std::to_string(modelID);
  const std::string path = SoldierManager::Instance()->GetSoldierPath(modelID);
  // Three failures are told apart: no asset came, the asset gave no copy, or the copy has nothing
  // that plays clips.
  if (!origin) {
    Vorn::Res::AssetSystem::TellMissing(path, name + " is missing: " + path);
  } else {
    engine::Log::errorOnce(name + (body ? " plays no clips: " : " is no model: ") + path);
  }
  // Only a copy without clips is left here; in the other two cases body is empty.
  engine::destroy(body);
  return none;
}

void SoldierManager::SoldierLoader::OnBindHolder(const Ref<Transform>& target, bool ok,
                                                 bool isLoading) {
  LUA_METHOD(OnBindHolder, target, ok, isLoading);
  Ref<SoldierManager> soldiers = SoldierManager::Instance();
  Ref<SoldierCounter> counter = counter_;
  if (!ok) counter->decrease();
  Ref<Soldier> holder = std::exchange(holder_, none);
  // The holder may have been cleared by Destroy, or may have changed loaders while the asset was
  // on its way.
  if (holder && holder->loader == Ref(this)) {
    engine::guarded("Soldier", [&] { holder->BindModel(target, ok, counter, false); });
    // The soldier stays without a model, and is left with the counter to wait for one under this
    // path.
    if (!ok) counter->AwaitModel(soldiers->GetSoldierPath(modelID), holder);
  } else if (ok) {
    // Nobody wants the finished model any more, so it goes to the manager. After a failure there
    // is none to give.
    soldiers->DeleteSoldierBodyOnly(modelID, target->object());
  }
  // Comes last, since a queued loader may be given to another soldier; holder_ is empty by now.
  counter->EnqueueLoader(Ref<SoldierLoader>(this));
}

void SoldierManager::SoldierLoader::Destroy() {
  LUA_METHOD(Destroy);
  // Should a result still arrive, OnBindHolder finds no holder and binds nothing.
  holder_ = none;
  asset.Release();
}

}  // namespace client
