// A soldier's model: lent by the manager, and given back.
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/actors/soldier_counter.h"
#include "client/battle/soldiers/anim/anim_queue_manager.h"
#include "client/core/logger.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;
using Vorn::Anim::AnimQueueManager;

bool Soldier::IsResReady() const {
  LUA_METHOD(IsResReady);
  return haveRoleObj_;
}
bool Soldier::CheckReady() const {
  LUA_METHOD(CheckReady);
  return haveRoleObj_;
}
bool Soldier::NeedLoadRes() const {
  LUA_METHOD(NeedLoadRes);
  return IsInUse && !IsDestroyed() && !CheckReady();
}

void Soldier::LoadRes(bool force) {
  LUA_METHOD(LoadRes, force);
  if (ID() < 0 || IsDestroyed() || !IsEnable()) return;
  SoldierManager::Instance()->LoadModel(Ref<Soldier>(this));
}

void Soldier::__SetResLoadedHandler(const Delegate<void()>& callBack) {
  LUA_METHOD(__SetResLoadedHandler, callBack);
  onLoaded_ = callBack;
  if (target()) callBack();
}
void Soldier::RunLoadedHandler() {
  LUA_METHOD(RunLoadedHandler);
  engine::guarded("Soldier", [&] { std::exchange(onLoaded_, none)(); });
}

bool Soldier::BindModel(const Ref<Transform>& model, bool ok, const Ref<SoldierCounter>& counter,
                        bool immediate) {
  LUA_METHOD(BindModel, model, ok, counter, immediate);
  if (immediate) counter->increase();
  loader = none;
  if (!ok) {
    RunLoadedHandler();
    return false;
  }
  if (roleController_) {
    SetPosition(transAgent->position(), false);
    SoldierManager::Instance()->DeleteSoldierBodyOnly(ID(), model->object());
    Logger::LogError("重复加载 [{0}]  {1}", {modelUID, ID()});
    return false;
  }
  engine::guarded("Soldier",
                  [&] { SoldierManager::Instance()->AddSoldierRefrence(Ref<Soldier>(this)); });
  if (haveRoleObj_) UnBindModel(true);  // a destroyed model, or one just brought by the rules
  TakeOn(model, counter);
  if (IsEnable()) {
    AnimQueueManager::Instance()->Release(roleController_->id());
    LifeOf<Soldier> life = Ref<Soldier>(this);
    RunLoadedHandler();
    if (!life) return true;  // the handler has ended the soldier
    LoadEndPlayAnim();
    SetPosition(transAgent->position(), false);
  } else {
    onLoaded_ = none;
  }
  __OnAfterInstance();
  return true;
}

// Takes on a model. A new model is put below an object of its own, which it keeps when
// it changes hands.
void Soldier::TakeOn(const Ref<Transform>& model, const Ref<SoldierCounter>& counter) {
  LUA_METHOD(TakeOn, model, counter);
  bool isNew = static_cast<bool>(model->object()->get<BakeRoleController>());
  if (!isNew) target(model);
  Ref<Transform> role = isNew ? model : model->child(0);
  roleTran_ = role;
  SetBody(role, isNew, false);
  modelUID = counter->MakeModelLoadrID();
  roleController_->SetModelUid(modelUID);
  isMyself ? counter->AddSelf(modelUID, Ref<Soldier>(this))
           : counter->AddOther(modelUID, Ref<Soldier>(this));
}

Ref<BakeRoleController> Soldier::SetBody(const Ref<Transform>& role, bool resetParent,
                                         bool resetRenderQueue) {
  LUA_METHOD(SetBody, role, resetParent, resetRenderQueue);
  if (resetParent) target(engine::createObject("Soldier")->transform());
  target()->setParent(SoldierManager::Instance()->_cachedSoldierBody);
  transAgent->SyncTRS(target(), true);
  RoleActor::SetBody(role, resetParent, true);
  if (roleController_) roleController_->SetMySelf(isMyself);
  SetLocalScale(transAgent->localScale());
  return roleController_;
}

void Soldier::__OnAfterInstance() {
  LUA_METHOD(__OnAfterInstance);
  if (!IsEnable()) UnBindModel(true);  // the soldier was disabled while his model was on its way
}

void Soldier::UnBindModel(bool all) {
  LUA_METHOD(UnBindModel, all);
  auto soldiers = SoldierManager::InstanceIfAlive();
  if (soldiers) {
    soldiers->CancelSpwanSoldier(Ref<Soldier>(this));
    soldiers->CancelLoadModel(Ref<Soldier>(this), true);
  }
  // The soldier forgets his model first, since whoever hears of the end may end him once more.
  bool hadModel = haveRoleObj_;
  int uid = modelUID;
  Ref<Transform> holder = target();
  Ref<BakeRoleController> role = roleController_;
  ClearRef();
  if (!hadModel || !soldiers) return;
  engine::guarded("Soldier", [&] { soldiers->RemoveSoldierRefrence(uid); });
  // Commands that wait for this model were meant for this soldier.
  auto queue = AnimQueueManager::InstanceIfAlive();
  if (queue && role) queue->Release(role->id());
  soldiers->DeleteSoldierBody(ID(), uid, holder ? holder->object() : none);
}

void Soldier::ClearRef() {
  LUA_METHOD(ClearRef);
  RoleActor::ClearRef();
  target(none);
}

void Soldier::AutoRecovery() {
  LUA_METHOD(AutoRecovery);
  if (roleController_) roleController_->OnCollect();
  Disable();
}
int Soldier::GetModelUID() const {
  LUA_METHOD(GetModelUID);
  return modelUID;
}

}  // namespace client
