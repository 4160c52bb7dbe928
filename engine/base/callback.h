#pragma once
#include <functional>
#include <typeinfo>
#include <vector>

#include "engine/base/object.h"

namespace engine {

// What a callback calls. Other layers derive their own kinds (a Lua function) from CallbackBody.
class CallbackTarget : public Object {
 public:
  // False once the owner of the callback is gone.
  virtual bool alive() const { return true; }
  virtual bool same(const CallbackTarget&) const { return false; }
  // Tables find callbacks by this identity. Equal callbacks share it; different ones may
  // share it, too.
  virtual const void* identity() const { return this; }
};

template <class Signature>
class CallbackBody;
template <class R, class... A>
class CallbackBody<R(A...)> : public CallbackTarget {
 public:
  // Does nothing, and answers the neutral value of the result, once the owner is gone.
  virtual R call(A... arguments) const = 0;
};

template <class Signature>
class Callback;

// A call kept for later: empty, a free function, an owner with a method, or a callable with or
// without an owner. The owner is watched, not kept. Calling an empty callback, or one whose owner
// is gone, does nothing and answers the neutral value of its result.
template <class R, class... A>
class Callback<R(A...)> {
 public:
  using Body = CallbackBody<R(A...)>;

  Callback() = default;
  Callback(None) {}
  Callback(std::nullptr_t) {}
  Callback(R (*function)(A...)) {
    if (function) body_ = New<Function>(function);
  }
  template <class F>
    requires(!std::derived_from<F, Callback> && std::is_invocable_r_v<R, F&, A...>)
  Callback(F callable) : body_(New<Callable<F>>(std::move(callable))) {}
  template <class Owner, class Class>
    requires std::derived_from<Owner, Class>
  Callback(Owner* owner, R (Class::*method)(A...))
      : body_(New<Method<Class, R (Class::*)(A...)>>(Weak<Class>(owner), method)) {}
  template <class Owner, class Class>
    requires std::derived_from<Owner, Class>
  Callback(Owner* owner, R (Class::*method)(A...) const)
      : body_(New<Method<Class, R (Class::*)(A...) const>>(Weak<Class>(owner), method)) {}
  template <class Owner, class F>
    requires std::is_invocable_r_v<R, F&, A...>
  Callback(Owner* owner, F callable)
      : body_(New<OwnedCallable<Owner, F>>(Weak<Owner>(owner), std::move(callable))) {}
  template <class Owner, class Target>
  Callback(const Ref<Owner>& owner, Target target) : Callback(owner.get(), std::move(target)) {}
  explicit Callback(Ref<Body> body) : body_(std::move(body)) {}

  R operator()(A... arguments) const {
    // Kept in a variable, because the call may replace or clear this very callback.
    const Ref<Body> body = body_;
    return body ? body->call(static_cast<A&&>(arguments)...) : R();
  }

  // Whether calling the callback would reach anybody.
  explicit operator bool() const { return body_ && body_->alive(); }
  const Ref<Body>& body() const { return body_; }

  friend bool operator==(const Callback& a, const Callback& b) {
    return a.body_ == b.body_ || (a.body_ && b.body_ && a.body_->same(*b.body_));
  }
  friend bool operator==(const Callback& a, None) { return !a; }

 private:
  struct Function final : Body {
    explicit Function(R (*function)(A...)) : function(function) {}
    R call(A... arguments) const override { return function(static_cast<A&&>(arguments)...); }
    bool same(const CallbackTarget& other) const override {
      auto* that = dynamic_cast<const Function*>(&other);
      return that && that->function == function;
    }
    const void* identity() const override { return reinterpret_cast<const void*>(function); }
    R (*function)(A...);
  };
  template <class F>
  struct Callable final : Body {
    explicit Callable(F callable) : callable(std::move(callable)) {}
    R call(A... arguments) const override {
      return static_cast<R>(std::invoke(callable, static_cast<A&&>(arguments)...));
    }
    mutable F callable;
  };
  template <class Class, class M>
  struct Method final : Body {
    Method(Weak<Class> owner, M method) : owner(std::move(owner)), method(method) {}
    bool alive() const override { return static_cast<bool>(owner); }
    R call(A... arguments) const override {
      const Ref<Class> target = owner.lock();
      return target ? ((*target).*method)(static_cast<A&&>(arguments)...) : R();
    }
    bool same(const CallbackTarget& other) const override {
      auto* that = dynamic_cast<const Method*>(&other);
      return that && that->method == method && that->owner == owner;
    }
    const void* identity() const override { return owner.identity(); }
    Weak<Class> owner;
    M method;
  };
  template <class Owner, class F>
  struct OwnedCallable final : Body {
    OwnedCallable(Weak<Owner> owner, F callable)
        : owner(std::move(owner)), callable(std::move(callable)) {}
    bool alive() const override { return static_cast<bool>(owner); }
    R call(A... arguments) const override {
      const Ref<Owner> keep = owner.lock();
      return keep ? static_cast<R>(std::invoke(callable, static_cast<A&&>(arguments)...)) : R();
    }
    Weak<Owner> owner;
    mutable F callable;
  };

  Ref<Body> body_;
};

// Callbacks called together, in the order they were added. One removed while the list runs is not
// called any more; one added meanwhile is called from the next time on.
template <class Signature>
class CallbackList;
template <class... A>
class CallbackList<void(A...)> {
 public:
  using Item = Callback<void(A...)>;

  void add(Item callback) {
    if (!callback) return;
    // Before the list takes more memory, callbacks whose owners have gone are thrown out.
    if (running_ == 0 && items_.size() == items_.capacity()) dropEmpty();
    items_.push_back(std::move(callback));
  }
  // Removes a callback: of several equal ones the one that was added last.
  void remove(const Item& callback) {
    for (size_t i = items_.size(); i-- > 0;) {
      if (items_[i] != none && items_[i] == callback) {
        items_[i] = none;
        if (running_ == 0) dropEmpty();
        return;
      }
    }
  }
  void clear() {
    removeIf([](const Item&) { return true; });
  }
  template <class Test>
  void removeIf(Test test) {
    for (Item& item : items_) {
      if (test(item)) item = none;
    }
    if (running_ == 0) dropEmpty();
  }
  bool empty() const {
    for (const Item& item : items_) {
      if (item) return false;
    }
    return true;
  }

  void operator()(A... arguments) {
    struct Running {
      explicit Running(CallbackList& list) : list(list) { ++list.running_; }
      ~Running() {
        if (--list.running_ == 0) list.dropEmpty();
      }
      CallbackList& list;
    } running(*this);
    for (size_t i = 0, count = items_.size(); i < count; ++i) {
      Item item = items_[i];
      item(arguments...);
    }
  }

 private:
  void dropEmpty() {
    std::erase_if(items_, [](const Item& item) { return !item; });
  }

  std::vector<Item> items_;
  int running_ = 0;
};

}  // namespace engine
