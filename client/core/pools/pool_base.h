#pragma once
#include <list>

#include "client/core/object.h"
#include "client/core/tick_able.h"

namespace client {

// What all pools share: a place in the registry of live pools, and a limit for idle elements.
class PoolBase : public Object, public ITickAble {
 public:
  PoolBase();

  void Tick(float deltaTime) override;
  // Destroys idle elements: all of them, or as many as half the limit, the longest idle first.
  virtual void Collect(bool all);
  virtual void Destroy();
  virtual void Dispose();

  // The same for every live pool.
  static void CollectHalf();
  static void CollectFull();

  static void AppendInst(const Ref<PoolBase>& pool);
  static void RemoveInst(const Ref<PoolBase>& pool);

  // How many idle elements a pool keeps; 0 or less on devices with little memory.
  int unUseMaxLength() const;

  // By the device's memory: 1, 0 or -1.
  static inline int capacity_factor = 1;
  BOOST_DESCRIBE_CLASS(PoolBase, (Object, ITickAble), (capacity_factor), (), ())

 protected:
  int unUseMaxBase_ = 50;
  uint64_t creatIndex_ = 0;  // the id of the next new element

 private:
  static inline std::list<Weak<PoolBase>> poolList_;
};

LUA_DESCRIBED(PoolBase);

}  // namespace client
