#pragma once
#include <initializer_list>
#include <memory>
#include <type_traits>

#include "client/core/lua/type.h"

struct lua_State;

// How calls cross between C++ and Lua. Methods of the same form share one small caller; the values
// are read and pushed by common functions.
namespace client::lua {

// A Lua value that C++ keeps. It may be dropped on any thread; Lua gets it back at the next
// housekeeping.
class Kept;
using Handle = std::shared_ptr<const Kept>;

// How a parameter passes between C++ and Lua.
struct Parameter {
  const Type* type = nullptr;
  enum Way : uint8_t { In, Reference, Out } way = In;
  bool inWord = false;  // a call from C++ passes the value itself, else its address
};

struct Signature {
  const Type* result;
  const Parameter* parameters;
  size_t count;
  bool onlyIn;  // the call has no by-reference parameters that bring something back
};

// An argument of a replaced method's call: a small value, or the address of any other.
struct Word {
  const void* bits;
};
// How a parameter of a method crosses: a small one as a copy, so that the method can keep it in
// registers.
template <class A>
using Passed = std::conditional_t<std::is_trivially_copyable_v<A> && sizeof(A) <= 16, A, A&>;
template <class A, class T>
[[gnu::always_inline]] inline Word word(T&& value) {
  if constexpr (std::is_scalar_v<A>) {
    Word word{nullptr};
    __builtin_memcpy(&word, &value, sizeof value);
    return word;
  } else {
    return {&value};
  }
}
using Words = std::initializer_list<Word>;

// A call from Lua while it runs.
class Call {
 public:
  lua_State* lua;
  const Signature& signature;
  const void* target;  // the pointer to the function or method, or the callback
  engine::Object* self;
  int first;  // the place on Lua's stack at which the arguments begin
  bool startsRoutine = false;
  const struct Method* replaced =
      nullptr;  // the method whose own body is wanted, not its replacement

  // Answers the replaced method's own body, and lets the next call pass the replacement.
  void (*ownBody())();
  // Throws, for methods whose types have no form in Lua.
  [[noreturn]] void refuse();
  // Reads the arguments from Lua into variables, one for each parameter.
  void read(void* const* places);
  // Pushes the result, then the values of by-reference parameters. Answers how many these are.
  int finish(const void* result, void* const* places);
};

// The variable into which an argument from Lua is read.
template <class A>
struct SlotOf {
  using type = A;
  static constexpr Parameter::Way way = Parameter::In;
};
template <class A>
struct SlotOf<A&> {
  using type = A;
  static constexpr Parameter::Way way = Parameter::Reference;
};
template <class A>
struct SlotOf<const A&> : SlotOf<A> {};
template <class A>
struct SlotOf<const A> : SlotOf<A> {};
template <class A>
struct SlotOf<A&&> : SlotOf<A> {};
template <class A>
struct SlotOf<Out<A>> {
  using type = A;
  static constexpr Parameter::Way way = Parameter::Out;
};
template <class A>
using Slot = typename SlotOf<A>::type;

// What methods with the same parameters and result share.
template <class R, class... A>
struct Form {
  using Result = R;
  static constexpr Parameter parameters[] = {
      {&typeOf<Slot<A>>, SlotOf<A>::way, std::is_scalar_v<A>}..., {}};
  static constexpr Signature signature{&typeOf<std::remove_cvref_t<R>>, parameters, sizeof...(A),
                                       ((SlotOf<A>::way == Parameter::In) && ...)};

  // Whether Lua can call the method. One that takes or answers something without a form in Lua is
  // only the client's.
  static constexpr bool crosses = ((typeOf<Slot<A>>.kind != Kind::Unknown) && ... &&
                                   (typeOf<std::remove_cvref_t<R>>.kind != Kind::Unknown));

  using Own = R (*)(engine::Object&, A...);

  template <class Target>
  static int call(Call& call) {
    if constexpr (crosses) {
      return enter<Target>(call, Slot<A>()...);
    } else {
      call.refuse();
    }
  }

 private:
  template <class Target>
  static int enter(Call& call, Slot<A>&&... slots) {
    void* places[] = {&slots..., nullptr};
    call.read(places);
    const Target& target = *static_cast<const Target*>(call.target);
    auto run = [&]() -> R {
      if constexpr (std::is_member_function_pointer_v<Target>) {
        if (call.replaced) {
          return reinterpret_cast<Own>(call.ownBody())(*call.self, static_cast<A&&>(slots)...);
        }
        return (call.self->*target)(static_cast<A&&>(slots)...);
      } else {
        if (call.replaced) call.ownBody();
        return target(static_cast<A&&>(slots)...);
      }
    };
    if constexpr (std::is_void_v<R>) {
      run();
      return call.finish(nullptr, places);
    } else {
      const std::remove_cvref_t<R> result = run();
      return call.finish(&result, places);
    }
  }
};

// Callbacks that cross between C++ and Lua

// A callback's body that is a Lua function.
struct LuaTarget {
  explicit LuaTarget(Handle function) : function(std::move(function)) {}
  virtual ~LuaTarget() = default;
  Handle function;
};
bool isAlive(const Handle& function);
bool isSame(const Handle& a, const Handle& b);
const void* identityOf(const Handle& function);
// Calls a kept Lua function. `result` holds the neutral value before.
void callKept(const Handle& function, const Signature& signature, Words arguments, void* result);

template <class Signature>
struct LuaFunction;
template <class R, class... A>
struct LuaFunction<R(A...)> final : engine::CallbackBody<R(A...)>, LuaTarget {
  using LuaTarget::LuaTarget;
  bool alive() const override { return isAlive(function); }
  bool same(const engine::CallbackTarget& other) const override {
    auto* that = dynamic_cast<const LuaTarget*>(&other);
    return that && isSame(function, that->function);
  }
  const void* identity() const override { return identityOf(function); }
  R call(A... arguments) const override {
    if constexpr (std::is_void_v<R>) {
      callKept(function, Form<R, A...>::signature, {word<A>(arguments)...}, nullptr);
    } else {
      R result{};
      callKept(function, Form<R, A...>::signature, {word<A>(arguments)...}, &result);
      return result;
    }
  }
};

struct CallbackOperations {
  using Body = engine::Ref<engine::CallbackTarget>;
  const Signature* signature;
  Body (*body)(const void* callback);
  void (*set)(void* callback, const Body& body);
  void (*setFunction)(void* callback, Handle function);
  int (*call)(Call&);  // `target` of the call is the callback's body
};

template <class R, class... A>
struct TypeOf<engine::Callback<R(A...)>> {
  using C = engine::Callback<R(A...)>;
  static CallbackOperations::Body body(const void* callback) {
    return static_cast<const C*>(callback)->body();
  }
  static void set(void* callback, const CallbackOperations::Body& body) {
    *static_cast<C*>(callback) = C(engine::Ref(static_cast<typename C::Body*>(body.get())));
  }
  static void setFunction(void* callback, Handle function) {
    engine::Ref<typename C::Body> body;
    if (function) body = engine::New<LuaFunction<R(A...)>>(std::move(function));
    *static_cast<C*>(callback) = C(std::move(body));
  }
  static int call(Call& call) {
    C callback;
    set(&callback, *static_cast<const CallbackOperations::Body*>(call.target));
    call.target = &callback;
    return Form<R, A...>::template call<C>(call);
  }
  static constexpr CallbackOperations operations{&Form<R, A...>::signature, &body, &set,
                                                 &setFunction, &call};
  static constexpr Type make() {
    Type type = basic<C>(Kind::Callback);
    type.operations = &operations;
    return type;
  }
};

struct ListenerOperations {
  const Type* callback;
  // Adds a callback to an event, or removes its equal. `fill` makes the callback.
  void (*withFresh)(void* list, bool add, void* context,
                    void (*fill)(void* context, const Type& type, void* callback));
  void (*dropFunctions)(void* list);  // drops the list's Lua functions
};
template <class... A>
struct TypeOf<engine::CallbackList<void(A...)>> {
  using L = engine::CallbackList<void(A...)>;
  using C = engine::Callback<void(A...)>;
  static void withFresh(void* list, bool add, void* context,
                        void (*fill)(void*, const Type&, void*)) {
    C callback;
    fill(context, typeOf<C>, &callback);
    add ? static_cast<L*>(list)->add(callback) : static_cast<L*>(list)->remove(callback);
  }
  static void dropFunctions(void* list) {
    static_cast<L*>(list)->removeIf(
        [](const C& callback) { return dynamic_cast<const LuaTarget*>(callback.body().get()); });
  }
  static constexpr ListenerOperations operations{&typeOf<C>, &withFresh, &dropFunctions};
  static constexpr Type make() {
    Type type = basic<L>(Kind::Listeners);
    type.operations = &operations;
    return type;
  }
};

}  // namespace client::lua
