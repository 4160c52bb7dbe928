#pragma once
#include <atomic>
#include <boost/describe/class.hpp>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <utility>

#include "engine/base/error.h"

namespace engine {

class Object;
template <class T>
class Ref;
template <class T>
class Weak;
template <class T, class... Arguments>
Ref<T> New(Arguments&&... arguments);

namespace detail {
inline constinit thread_local bool isMainThread = false;
}
inline bool onMainThread() { return detail::isMainThread; }

// The empty reference. References that are empty or whose object is destroyed equal it.
struct None {
  explicit constexpr None(int) {}
};
inline constexpr None none{0};

namespace detail {

// The meeting point of an object and those who watch it. It outlives the object.
struct WeakCell {
  std::atomic<int> watchers{1};  // watching references; the object itself counts as one
  std::atomic_flag busy = ATOMIC_FLAG_INIT;
  Object* object = nullptr;
};

void dropCell(WeakCell* cell);

// Takes the live object behind a cell, with one reference counted, or answers nothing.
Object* claim(WeakCell* cell);
Object* claimOnWorker(WeakCell* cell);

[[noreturn]] void throwNoObject();

}  // namespace detail

// Base of everything that is shared, pooled or handed to Lua. Made with New, kept by Ref, watched
// by Weak. Counts are safe on any thread. The main thread, which holds nearly all references,
// counts its own without atomic steps. Objects end there only: a Ref that may be the last and goes
// on a worker is kept for sweepWorkerLeftovers().
class Object {
 public:
  Object() = default;
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object();

  // Called once by New when the whole object stands. Construction steps that subclasses override
  // belong here: a constructor reaches only its own class.
  virtual void Made() {}

  // True once the object was destroyed: all references to it read as none from then on.
  bool gone() const { return gone_.load(std::memory_order_relaxed); }

  // True while the destructors run: nobody may be handed this object any more.
  bool ending() const { return shared_.load(std::memory_order_relaxed) == 0; }

  // Whether a single Ref is all that knows the object, so that changing it surprises nobody. For
  // the main thread only.
  bool isHeldOnce() const;

  // A layer that keeps handles of its own on objects (Lua) sets this mark. It hears when the object
  // is destroyed, and lets go of it then; else when its memory goes.
  void markHeldOutside() { heldOutside_ = true; }
  bool heldOutside() const { return heldOutside_; }
  static void (*onGone)(Object* object);
  static void (*onEnd)(Object* object);
  BOOST_DESCRIBE_CLASS(Object, (), (), (), ())

 protected:
  void markGone();

 private:
  template <class T>
  friend class Ref;
  template <class T>
  friend class Weak;
  friend Object* detail::claim(detail::WeakCell* cell);
  friend Object* detail::claimOnWorker(detail::WeakCell* cell);
  friend void sweepWorkerLeftovers();

  // Counting references is inlined by force: the compiler finds these functions too long for how
  // often they are used, and a call costs more than they do.
  [[gnu::always_inline]] void addRef() {
    if (onMainThread() && own_ > 0) {
      ++own_;
    } else {
      addFirstOrShared();
    }
  }
  [[gnu::always_inline]] void release() {
    if (onMainThread() && own_ > 1) {
      --own_;
    } else {
      releaseLastOrShared();
    }
  }
  void addFirstOrShared();
  void releaseLastOrShared();
  detail::WeakCell* cell();

  // An object starts with one count, which New adopts, so that a constructor may hand
  // the object on.
  std::atomic<int> shared_{1};        // references of workers, and one for all of the main thread
  int own_ = onMainThread() ? 1 : 0;  // references that the main thread holds
  std::atomic<detail::WeakCell*> cell_{nullptr};
  std::atomic<bool> gone_{false};
  bool heldOutside_ = false;
};

// Lets go of what workers left to the main thread. The frame calls it when all callers
// have returned.
void sweepWorkerLeftovers();

// Keeps an object that may be running one of its methods, uncounted, until the frame's callers have
// returned and call dropKeptForFrame().
void keepForFrame(Ref<Object> object);
void dropKeptForFrame();

namespace detail {

// The object behind a cell, when it is still alive. Only for the main thread: objects end there, so
// none can end during the call.
inline Object* liveObject(const WeakCell* cell) {
  Object* object = cell->object;
  return object && !object->gone() && !object->ending() ? object : nullptr;
}

inline Object* claim(WeakCell* cell) {
  if (!onMainThread()) return claimOnWorker(cell);
  Object* object = liveObject(cell);
  if (object) object->addRef();
  return object;
}

// Finds the object that implements an interface. Interfaces don't derive from Object, so
// this casts across.
template <class T>
Object* objectOf(T* pointer) {
  if constexpr (std::derived_from<T, Object>) {
    return pointer;
  } else {
    return dynamic_cast<Object*>(pointer);
  }
}

}  // namespace detail

// A counted reference. A destroyed object reads as none through it, though its memory stays.
// T may be an interface outside Object, and needs no definition where a Ref is only kept.
template <class T>
class Ref {
 public:
  using Target = T;

  Ref() = default;
  Ref(None) {}
  Ref(std::nullptr_t) {}
  explicit Ref(T* pointer)
      : pointer_(pointer), object_(pointer ? detail::objectOf(pointer) : nullptr) {
    if (object_) object_->addRef();
  }
  Ref(const Ref& other) : pointer_(other.pointer_), object_(other.object_) {
    if (object_) object_->addRef();
  }
  Ref(Ref&& other) noexcept
      : pointer_(std::exchange(other.pointer_, nullptr)),
        object_(std::exchange(other.object_, nullptr)) {}
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(const Ref<U>& other) : pointer_(other.pointer_), object_(other.object_) {
    if (object_) object_->addRef();
  }
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(Ref<U>&& other) noexcept
      : pointer_(std::exchange(other.pointer_, nullptr)),
        object_(std::exchange(other.object_, nullptr)) {}
  [[gnu::always_inline]] ~Ref() {
    if (object_) object_->release();
  }
  Ref& operator=(Ref other) noexcept {
    std::swap(pointer_, other.pointer_);
    std::swap(object_, other.object_);
    return *this;
  }

  [[gnu::always_inline]] explicit operator bool() const { return object_ && !object_->gone(); }
  T* get() const { return *this ? pointer_ : nullptr; }
  [[gnu::always_inline]] T* operator->() const { return &**this; }
  [[gnu::always_inline]] T& operator*() const {
    if (!*this) [[unlikely]]
      detail::throwNoObject();
    return *pointer_;
  }

  // The object even when it is destroyed: for teardown and for layers that keep handles.
  T* evenIfGone() const { return pointer_; }

  // Makes a Ref without a cast, for layers that know both the interface and its object. T may be a
  // class that is only declared.
  static Ref of(T* pointer, Object* object) {
    if (object) object->addRef();
    return Ref(pointer, object, Adopt{});
  }

  template <class U>
  friend bool operator==(const Ref& a, const Ref<U>& b) {
    return a.object() == b.object();
  }
  friend bool operator==(const Ref& a, None) { return !a; }

  Object* object() const { return *this ? object_ : nullptr; }

  // Hands the counted reference to somebody who keeps it without a Ref; `take` makes a
  // Ref of it again.
  Object* giveAway() { return std::exchange(object_, nullptr); }
  static Ref take(T* counted) { return Ref(counted, counted, Adopt{}); }

 private:
  template <class U>
  friend class Ref;
  template <class U>
  friend class Weak;
  template <class U, class... Arguments>
  friend Ref<U> New(Arguments&&... arguments);

  struct Adopt {};
  Ref(T* pointer, Object* object, Adopt) : pointer_(pointer), object_(object) {}

  T* pointer_ = nullptr;
  Object* object_ = nullptr;
};

// A reference that only watches an object. A call through it keeps the object alive until
// the call returns.
template <class T>
class Weak {
 public:
  using Target = T;

  Weak() = default;
  Weak(None) {}
  Weak(std::nullptr_t) {}
  explicit Weak(T* pointer) : pointer_(pointer) {
    Object* object = pointer ? detail::objectOf(pointer) : nullptr;
    if (object) watch(object->cell());
  }
  template <class U>
    requires std::convertible_to<U*, T*>
  Weak(const Ref<U>& other) : pointer_(other.pointer_) {
    if (other.object_) watch(other.object_->cell());
  }
  Weak(const Weak& other) : pointer_(other.pointer_) { watch(other.cell_); }
  template <class U>
    requires std::convertible_to<U*, T*>
  Weak(const Weak<U>& other) : pointer_(other.pointer_) {
    watch(other.cell_);
  }
  Weak(Weak&& other) noexcept
      : pointer_(std::exchange(other.pointer_, nullptr)),
        cell_(std::exchange(other.cell_, nullptr)) {}
  ~Weak() {
    if (cell_) detail::dropCell(cell_);
  }
  Weak& operator=(Weak other) noexcept {
    std::swap(pointer_, other.pointer_);
    std::swap(cell_, other.cell_);
    return *this;
  }

  // A counted reference to the watched object, or none when it is gone.
  Ref<T> lock() const {
    Object* object = cell_ ? detail::claim(cell_) : nullptr;
    return object ? Ref<T>(pointer_, object, typename Ref<T>::Adopt{}) : Ref<T>();
  }
  operator Ref<T>() const { return lock(); }
  explicit operator bool() const {
    if (!cell_) return false;
    return onMainThread() ? detail::liveObject(cell_) != nullptr : static_cast<bool>(lock());
  }
  Ref<T> operator->() const { return lock(); }
  // Equal for all references that watch one object, even when the object is gone.
  const void* identity() const { return cell_; }

  friend bool operator==(const Weak& a, const Weak& b) { return a.lock() == b.lock(); }
  template <class U>
  friend bool operator==(const Weak& a, const Ref<U>& b) {
    return a.lock() == b;
  }
  friend bool operator==(const Weak& a, None) { return !a; }

 private:
  template <class U>
  friend class Weak;

  void watch(detail::WeakCell* cell) {
    cell_ = cell;
    if (cell) cell->watchers.fetch_add(1, std::memory_order_relaxed);
  }

  T* pointer_ = nullptr;
  detail::WeakCell* cell_ = nullptr;
};

template <class T, class... Arguments>
Ref<T> New(Arguments&&... arguments) {
  T* pointer = new T(std::forward<Arguments>(arguments)...);
  Ref<T> made(pointer, static_cast<Object*>(pointer), typename Ref<T>::Adopt{});
  pointer->Made();
  return made;
}

// Casts a reference to another class: none when the object is not of that class.
template <class T, class U>
Ref<T> refCast(const Ref<U>& from) {
  return Ref<T>(dynamic_cast<T*>(from.get()));
}
template <class T, class U>
Ref<T> refCast(const Weak<U>& from) {
  return refCast<T>(from.lock());
}

}  // namespace engine
