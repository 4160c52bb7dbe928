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

  // Destroy idle elements of all live pools: half the limit of each, or all.
  static void CollectHalf();
  static void CollectFull();

  static void AppendInst(const Ref<PoolBase>& pool);
  static void RemoveInst(const Ref<PoolBase>& pool);

  // How many idle elements a pool keeps; 0 or less on devices with little memory.
  int unUseMaxLength() const;

  // How many idle elements pools keep on this device, by its memory: the full limit for 1, none for
  // 0 and -1.
  static inline int capacity_factor = 1;
  BOOST_DESCRIBE_CLASS(PoolBase, (Object, ITickAble), (capacity_factor), (), ())

 protected:
  int unUseMaxBase_ = 50;
  uint64_t creatIndex_ = 0;  // the id that the next new element gets

 private:
  static inline std::list<Weak<PoolBase>> poolList_;
};

LUA_DESCRIBED(PoolBase);

}  // namespace client
