#include "client/core/pools/pool_base.h"

#include "client/ui/panels/uhelper.h"

namespace client {

PoolBase::PoolBase() {
  LUA_CONSTRUCTOR(PoolBase);
  AppendInst(Ref<PoolBase>(this));
}

void PoolBase::Tick(float deltaTime) { LUA_METHOD(Tick, deltaTime); }

void PoolBase::Collect(bool all) { LUA_METHOD(Collect, all); }

void PoolBase::Destroy() {
  LUA_METHOD(Destroy);
  _creatIndex = 0;
  RemoveInst(Ref<PoolBase>(this));
}

void PoolBase::Dispose() {
  LUA_METHOD(Dispose);
  Destroy();
}

void PoolBase::CollectHalf() {
  LUA_STATIC(PoolBase, CollectHalf);
  UHelper::ForEach(_poolList, [](const Ref<PoolBase>& pool) {
    if (pool) pool->Collect(false);
  });
}

void PoolBase::CollectFull() {
  LUA_STATIC(PoolBase, CollectFull);
  UHelper::ForEach(_poolList, [](const Ref<PoolBase>& pool) {
    if (pool) pool->Collect(true);
  });
}

void PoolBase::AppendInst(const Ref<PoolBase>& pool) {
  LUA_STATIC(PoolBase, AppendInst, pool);
  _poolList.remove(none);  // pools that went without a Destroy
  _poolList.push_back(pool);
}

void PoolBase::RemoveInst(const Ref<PoolBase>& pool) {
  LUA_STATIC(PoolBase, RemoveInst, pool);
  _poolList.remove(pool);
}

int PoolBase::unUseMaxLength() const {
  LUA_GET(unUseMaxLength);
  return _unUseMaxBase * capacity_factor;
}

}  // namespace client
