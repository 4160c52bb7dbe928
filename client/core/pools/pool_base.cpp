/*
 * Holds the registry of pools through weak references, so that being listed keeps no pool alive.
 * The constructor enters a pool and `Destroy` takes it out; in between, `CollectHalf` and
 * `CollectFull` reach it through its virtual `Collect`.
 */
#include "client/core/pools/pool_base.h"

#include "client/core/collections/uhelper.h"
#include "client/core/pools/pool_element.h"

namespace client {

PoolBase::PoolBase() {
  LUA_CONSTRUCTOR(PoolBase);
  AppendInst(Ref<PoolBase>(this));
}

void PoolBase::Tick(float deltaTime) { LUA_METHOD(Tick, deltaTime); }

void PoolBase::Collect(bool all) { LUA_METHOD(Collect, all); }

void PoolBase::Destroy() {
  LUA_METHOD(Destroy);
  creatIndex_ = 0;
  RemoveInst(Ref<PoolBase>(this));
}

void PoolBase::Dispose() {
  LUA_METHOD(Dispose);
  Destroy();
}

void PoolBase::CollectHalf() {
  LUA_STATIC(PoolBase, CollectHalf);
  UHelper::ForEach(poolList_, [](const Ref<PoolBase>& pool) {
    // A pool freed without `Destroy` stays listed as none until the next pool registers.
    if (pool) pool->Collect(false);
  });
}

void PoolBase::CollectFull() {
  LUA_STATIC(PoolBase, CollectFull);
  UHelper::ForEach(poolList_, [](const Ref<PoolBase>& pool) {
    if (pool) pool->Collect(true);
  });
}

void PoolBase::AppendInst(const Ref<PoolBase>& pool) {
  LUA_STATIC(PoolBase, AppendInst, pool);
  poolList_.remove(none);  // drops pools that went without a `Destroy`
  poolList_.push_back(pool);
}

void PoolBase::RemoveInst(const Ref<PoolBase>& pool) {
  LUA_STATIC(PoolBase, RemoveInst, pool);
  poolList_.remove(pool);
}

// A base of 50 gives 50 for factor 1, and -50 for factor -1: less than the size of any list, so
// `CallablePool::Close` then destroys each element it takes back.
int PoolBase::unUseMaxLength() const { LUA_GET(unUseMaxLength, unUseMaxBase_ * capacity_factor); }

LUA_DESCRIBE(IPoolElement);
LUA_DESCRIBE(PoolBase);

}  // namespace client
