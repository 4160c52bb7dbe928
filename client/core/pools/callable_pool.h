#pragma once
#include <algorithm>
#include <cmath>
#include <vector>

#include "client/core/pools/pool_base.h"
#include "client/core/pools/pool_element.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client {

// Recycles elements: knows those in use, and keeps idle ones up to its limit. An element is always
// in one of the two lists, never in both.
template <class T>
class CallablePool : public PoolBase {
 public:
  // `unUseMax` is the limit of idle elements before the device's capacity factor.
  explicit CallablePool(int unUseMax) {
    LUA_CONSTRUCTOR(CallablePool, unUseMax);
    unUseMaxBase_ = unUseMax;
  }

  // Takes an element back. Its owner must let go of it.
  void Close(const Ref<T>& element) {
    LUA_METHOD(Close, element);
    T& idle = *element;
    if (!idle.IsInUse) {
      engine::Log::warning("传入已经回收的对象，以后做处理");
      return;
    }
    idle.IsInUse = false;
    ++idle.Life;
    if (idle.DeadLine != IPoolElement::NeverExpires) idle.DeadLine = engine::Time::now();
    if (static_cast<int>(unUsePool_.size()) <= this->unUseMaxLength()) {
      PoolPush(TakeOut(element));
      lua::dropFunctions(idle);
    } else {
      const Ref<T> last = TakeOut(element);
      last->Destroy();
      lua::dropFunctions(*last);
    }
  }

  // Destroys the idle elements that were handed back at this game time or before.
  void CheckDeadLineElement(float time) {
    LUA_METHOD(CheckDeadLineElement, time);
    auto first = unUsePool_.begin();
    auto end = std::stable_partition(first, unUsePool_.end(), [&](const Ref<T>& element) {
      return element->DeadLine != IPoolElement::NeverExpires && element->DeadLine <= time;
    });
    DestroyIdle(static_cast<int>(end - first));
  }

  void CloseAllUnused() {
    LUA_METHOD(CloseAllUnused);
    Collect(true);
  }

  void Collect(bool all) override {
    LUA_METHOD(Collect, all);
    int idle = static_cast<int>(unUsePool_.size());
    int half = static_cast<int>(std::ceil(this->unUseMaxLength() * 0.5));
    DestroyIdle(all ? idle : half);
  }

  bool HasIdle() const {
    LUA_METHOD(HasIdle);
    return !unUsePool_.empty();
  }
  // Whether this pool handed the element out.
  bool IsUsing(const Ref<T>& element) const {
    LUA_METHOD(IsUsing, element);
    size_t place = element->usingPlace_;
    return place < usingPool_.size() && usingPool_[place] == element;
  }

  // Takes over an element that was made elsewhere and is in use.
  Ref<T> CacheInstance(const Ref<T>& element) {
    LUA_METHOD(CacheInstance, element);
    element->PoolId = creatIndex_++;
    Use(element);
    return element;
  }

  // Forgets an element that stays in use, and answers it; none when no element has this id.
  Ref<T> RemoveInstance(uint64_t id) {
    LUA_METHOD(RemoveInstance, id);
    for (const Ref<T>& element : usingPool_) {
      if (element->PoolId == id) return TakeOut(element);
    }
    return none;
  }

  // Takes an element off the list of those in use, if it is there. The last one of the list moves
  // to its place.
  Ref<T> TakeOut(const Ref<T>& element) {
    LUA_METHOD(TakeOut, element);
    if (!IsUsing(element)) return element;
    const size_t place = element->usingPlace_;
    Ref<T> taken = std::move(usingPool_.back());
    usingPool_.pop_back();
    if (place < usingPool_.size()) {
      taken->usingPlace_ = place;
      std::swap(taken, usingPool_[place]);
    }
    return taken;
  }

  // Puts an element at the end of the idle list, from where the next one is taken.
  void PoolPush(Ref<T> element) {
    LUA_METHOD(PoolPush, element);
    unUsePool_.push_back(std::move(element));
  }
  Ref<T> PoolPop() {
    LUA_METHOD(PoolPop);
    if (unUsePool_.empty()) return none;
    Ref<T> element = std::move(unUsePool_.back());
    unUsePool_.pop_back();
    return element;
  }

  void Destroy() override {
    LUA_METHOD(Destroy);
    for (const Ref<T>& element : std::exchange(usingPool_, {})) {
      element->IsInUse = false;
      PoolPush(element);
    }
    DestroyIdle(static_cast<int>(unUsePool_.size()));
    PoolBase::Destroy();
  }
  BOOST_DESCRIBE_CLASS(CallablePool, (PoolBase), (), (), ())

 protected:
  static constexpr uint64_t LastId = INT64_MAX;

  // Hands out the element that came back last, or a new E. True when it is new.
  template <class E>
  bool SpwanAs(Ref<E>& element) {
    if (creatIndex_ == LastId) Renumber();
    element = unUsePool_.empty() ? none : refCast<E>(unUsePool_.back());
    if (element) {
      Use(PoolPop());
      return false;
    }
    element = New<E>();
    CacheInstance(element);
    return true;
  }

 private:
  void Use(Ref<T> element) {
    LUA_METHOD(Use, element);
    T& used = *element;
    used.IsInUse = true;
    used.usingPlace_ = usingPool_.size();
    usingPool_.push_back(std::move(element));
  }

  // Destroys the elements that have been idle longest. They leave the list first, since what they
  // do at their end may reach this pool.
  void DestroyIdle(int count) {
    LUA_METHOD(DestroyIdle, count);
    auto first = unUsePool_.begin();
    count = std::clamp(count, 0, static_cast<int>(unUsePool_.size()));
    std::vector<Ref<T>> elements(first, first + count);
    unUsePool_.erase(first, first + count);
    for (const Ref<T>& element : elements) {
      engine::guarded("CallablePool", [&] { element->Destroy(); });
      lua::dropFunctions(*element);
    }
  }

  // Gives all elements new ids from 0 on, idle ones too, so that no id is given twice.
  void Renumber() {
    LUA_METHOD(Renumber);
    creatIndex_ = 0;
    for (const Ref<T>& element : usingPool_) element->PoolId = creatIndex_++;
    for (const Ref<T>& element : unUsePool_) element->PoolId = creatIndex_++;
  }

  std::vector<Ref<T>> usingPool_;  // each element knows its place in this list
  std::vector<Ref<T>> unUsePool_;  // the element that has been idle longest comes first
};

}  // namespace client
