#pragma once
#include <atomic>
#include <initializer_list>
#include <type_traits>

#include "client/core/lua/signature.h"
#include "client/core/lua/value.h"

// The line that opens a method of a client class. It shows the method to Lua and lets Lua replace
// it. It names all parameters in order. Without a replacement it costs a load and a branch.
//
//   LUA_METHOD(Name, a, b)            a method; Lua writes obj:Name(a, b)
//   LUA_STATIC(Class, Name, a)        a static method; Client.Class.Name(a)
//   LUA_CONSTRUCTOR(Class, a)         a constructor; Client.Class(a)
//   LUA_GET(Name), LUA_SET(Name, v)   the methods `T Name() const` and `void Name(T v)` of a property
//   LUA_GET(Name, value)              the whole body of one that only answers a value
//   LUA_STATIC_GET, LUA_STATIC_SET    the same, static, with the class first
//   LUA_METHOD_N(2, Name, a)          the second overload of a name; also LUA_STATIC_N and so on. Lua's
//                                     arguments choose, or Lua does: obj["Name#2"](obj, a)
//   LUA_ROUTINE(Name, a)              a method that is a coroutine; Lua starts it on the object
//   LUA_EXTENSION(Class, Name, o, a)  a static method that serves objects of another type: o:Name(a)
//
// At file scope, for classes and methods that have no line of their own:
//   LUA_EXPOSE(engine::Transform, setParent, childCount)
//   LUA_VALUE(engine::Vec3)           a plain record whose Lua tables get its operators
#define LUA_METHOD(Name, ...) LUA_METHOD_N(1, Name, __VA_ARGS__)
#define LUA_METHOD_N(Number, Name, ...) LUA_INSTANCE_LINE(Method, Number, Name, __VA_ARGS__)
#define LUA_GET(Name, ...) LUA_INSTANCE_LINE(Get, 1, Name) __VA_OPT__(; return __VA_ARGS__)
#define LUA_SET(Name, value) LUA_INSTANCE_LINE(Set, 1, Name, value)
#define LUA_STATIC(Class, Name, ...) LUA_STATIC_N(1, Class, Name, __VA_ARGS__)
#define LUA_STATIC_N(Number, Class, Name, ...) \
  LUA_STATIC_LINE(Static, Number, Class, Name, __VA_ARGS__)
#define LUA_STATIC_GET(Class, Name, ...) \
  LUA_STATIC_LINE(StaticGet, 1, Class, Name, ) __VA_OPT__(; return __VA_ARGS__)
#define LUA_STATIC_SET(Class, Name, value) LUA_STATIC_LINE(StaticSet, 1, Class, Name, value)
#define LUA_EXTENSION(Class, Name, ...) LUA_EXTENSION_N(1, Class, Name, __VA_ARGS__)
#define LUA_EXTENSION_N(Number, Class, Name, ...) \
  LUA_STATIC_LINE(Extension, Number, Class, Name, __VA_ARGS__)
#define LUA_CONSTRUCTOR(Class, ...) LUA_CONSTRUCTOR_N(1, Class, __VA_ARGS__)

#define LUA_INSTANCE_LINE(Sort, Number, Name, ...)                                             \
  LUA_STANDS_IN(Name);                                                                         \
  using LuaSelf = std::remove_reference_t<decltype(*this)>;                                    \
  LUA_LINE(Sort, Number, #Name, LuaSelf,                                                       \
           (::client::lua::Pick<LuaSelf LUA_EACH(LUA_TYPE, __VA_ARGS__)>::of(&LuaSelf::Name)), \
           LUA_OWN_BODY(Name, __VA_ARGS__))                                                    \
  if (LuaRecord::isReplaced()) [[unlikely]] {                                                  \
    if (::client::lua::mayEnter(LuaRecord::record, this))                                      \
      return LuaRecord::replaced(this, {LUA_EACH(LUA_WORD, __VA_ARGS__)});                     \
  }                                                                                            \
  static_cast<void>(0)

#define LUA_STATIC_LINE(Sort, Number, Class, Name, ...)                                   \
  LUA_STANDS_IN(Name);                                                                    \
  LUA_LINE(Sort, Number, #Name, Class,                                                    \
           (::client::lua::Pick<void LUA_EACH(LUA_TYPE, __VA_ARGS__)>::of(&Class::Name))) \
  if (LuaRecord::isReplaced()) [[unlikely]] {                                             \
    if (::client::lua::mayEnter(LuaRecord::record, nullptr))                              \
      return LuaRecord::replaced(nullptr, {LUA_EACH(LUA_WORD, __VA_ARGS__)});             \
  }                                                                                       \
  static_cast<void>(0)

#define LUA_CONSTRUCTOR_N(Number, Class, ...)                                            \
  static_assert(__is_same(decltype(*this), Class&), "The Lua line names another class"); \
  LUA_LINE(Constructor, Number, "new", Class,                                            \
           (&::client::lua::construct<Class LUA_EACH(LUA_TYPE, __VA_ARGS__)>))           \
  if (LuaRecord::isReplaced()) [[unlikely]] {                                            \
    if (::client::lua::mayEnter(LuaRecord::record, this)) {                              \
      LuaRecord::replacedBody(this, {LUA_EACH(LUA_WORD, __VA_ARGS__)});                  \
      return;                                                                            \
    }                                                                                    \
  }                                                                                      \
  static_cast<void>(0)

#define LUA_ROUTINE(Name, ...)                                                                 \
  LUA_STANDS_IN(Name);                                                                         \
  using LuaSelf = std::remove_reference_t<decltype(*this)>;                                    \
  LUA_LINE(Routine, 1, #Name, LuaSelf,                                                         \
           (::client::lua::Pick<LuaSelf LUA_EACH(LUA_TYPE, __VA_ARGS__)>::of(&LuaSelf::Name))) \
  if (LuaRecord::isReplaced()) [[unlikely]] {                                                  \
    if (::client::lua::mayEnter(LuaRecord::record, this)) {                                    \
      LuaRecord::replacedBody(this, {LUA_EACH(LUA_WORD, __VA_ARGS__)});                        \
      co_return;                                                                               \
    }                                                                                          \
  }                                                                                            \
  static_cast<void>(0)

// Calls this class's own body of a method, also for an object whose class overrides it.
#define LUA_OWN_BODY(Name, ...)                                                               \
  static decltype(auto) luaOwn(::engine::Object& self LUA_EACH(LUA_PARAMETER, __VA_ARGS__)) { \
    return static_cast<LuaSelf&>(self).LuaSelf::Name(__VA_ARGS__);                            \
  }
#define LUA_PARAMETER(a) , decltype(a) a

// Fails to compile when the line names another method than the one it stands in: a pasted line
// would let a replacement take the place of the wrong method.
#define LUA_STANDS_IN(Name) \
  static_assert(__builtin_strcmp(__func__, #Name) == 0, "The Lua line names another method")

// The record of a method. A local type names the method, so that the record can be a static member
// of a template: g++ doesn't link function-local statics of in-class virtual methods and
// constructors.
#define LUA_LINE(theSort, theNumber, theName, Class, method, ...)                             \
  struct LuaLine {                                                                            \
    static constexpr const char* luaName() { return theName; }                                \
    static constexpr auto luaPointer() { return method; }                                     \
    enum { luaNumber = theNumber, luaSort = static_cast<int>(::client::lua::Sort::theSort) }; \
    enum { luaAsks = true };                                                                  \
    __VA_ARGS__                                                                               \
  };                                                                                          \
  using LuaRecord = ::client::lua::Line<LuaLine, Class>;

#define LUA_EXPOSE(Class, ...) LUA_EXPOSE_AT(__COUNTER__, Class, __VA_ARGS__)
#define LUA_EXPOSE_AT(Count, Class, ...) LUA_EXPOSE_AS(Count, Class, __VA_ARGS__)
#define LUA_EXPOSE_AS(Count, Class, ...)                      \
  [[maybe_unused]] static const bool luaExposed##Count = [] { \
    using LuaSelf = Class;                                    \
    LUA_EACH(LUA_EXPOSE_METHOD, __VA_ARGS__)                  \
    return ::client::lua::expose<LuaSelf>();                  \
  }();
#define LUA_EXPOSE_METHOD(method)                                                                  \
  {                                                                                                \
    struct LuaLine {                                                                               \
      static constexpr const char* luaName() { return #method; }                                   \
      static constexpr auto luaPointer() {                                                         \
        return ::client::lua::seenFromObject(&LuaSelf::method);                                    \
      }                                                                                            \
      enum { luaNumber = 1, luaSort = static_cast<int>(::client::lua::sortOf(&LuaSelf::method)) }; \
      enum { luaAsks = false };                                                                    \
    };                                                                                             \
    ::client::lua::Line<LuaLine, LuaSelf>::show();                                                 \
  }

#define LUA_VALUE(Type) LUA_VALUE_AT(__COUNTER__, Type)
#define LUA_VALUE_AT(Count, Type) LUA_VALUE_AS(Count, Type)
#define LUA_VALUE_AS(Count, Type)                                         \
  [[maybe_unused]] static const bool luaValue##Count = [] {               \
    static constexpr auto operators = ::client::lua::operatorsOf<Type>(); \
    return ::client::lua::expose<Type>(&operators);                       \
  }()

// Stands below a class that many sources mention. Only the source file with LUA_DESCRIBE compiles
// what Lua knows of the class's bases and fields, so all others are built faster.
#define LUA_DESCRIBED(Type) \
  extern template void ::client::lua::describeFields<Type>(::client::lua::Class&)
#define LUA_DESCRIBE(Type) template void ::client::lua::describeFields<Type>(::client::lua::Class&)

#define LUA_TYPE(a) , decltype(a)
#define LUA_WORD(a) \
  ::client::lua::word<decltype(a)>(static_cast<::client::lua::Passed<decltype(a)>>(a)),

// LUA_EACH(M, a, b) is M(a) M(b).
#define LUA_EACH(M, ...) __VA_OPT__(LUA_EACH_1(M, __VA_ARGS__))
#define LUA_EACH_1(M, a, ...) M(a) __VA_OPT__(LUA_EACH_2(M, __VA_ARGS__))
#define LUA_EACH_2(M, a, ...) M(a) __VA_OPT__(LUA_EACH_3(M, __VA_ARGS__))
#define LUA_EACH_3(M, a, ...) M(a) __VA_OPT__(LUA_EACH_4(M, __VA_ARGS__))
#define LUA_EACH_4(M, a, ...) M(a) __VA_OPT__(LUA_EACH_5(M, __VA_ARGS__))
#define LUA_EACH_5(M, a, ...) M(a) __VA_OPT__(LUA_EACH_6(M, __VA_ARGS__))
#define LUA_EACH_6(M, a, ...) M(a) __VA_OPT__(LUA_EACH_7(M, __VA_ARGS__))
#define LUA_EACH_7(M, a, ...) M(a) __VA_OPT__(LUA_EACH_8(M, __VA_ARGS__))
#define LUA_EACH_8(M, a, ...) M(a) __VA_OPT__(LUA_EACH_9(M, __VA_ARGS__))
#define LUA_EACH_9(M, a, ...) M(a) __VA_OPT__(LUA_EACH_10(M, __VA_ARGS__))
#define LUA_EACH_10(M, a, ...) M(a) __VA_OPT__(LUA_EACH_11(M, __VA_ARGS__))
#define LUA_EACH_11(M, a, ...) M(a) __VA_OPT__(LUA_EACH_12(M, __VA_ARGS__))
#define LUA_EACH_12(M, a, ...) M(a) __VA_OPT__(LUA_EACH_13(M, __VA_ARGS__))
#define LUA_EACH_13(M, a, ...) M(a) __VA_OPT__(LUA_EACH_14(M, __VA_ARGS__))
#define LUA_EACH_14(M, a, ...) M(a) __VA_OPT__(LUA_EACH_15(M, __VA_ARGS__))
#define LUA_EACH_15(M, a, ...) M(a) __VA_OPT__(LUA_EACH_16(M, __VA_ARGS__))
#define LUA_EACH_16(M, a, ...) M(a) __VA_OPT__(LUA_EACH_17(M, __VA_ARGS__))
#define LUA_EACH_17(M, a, ...) M(a) __VA_OPT__(LUA_EACH_18(M, __VA_ARGS__))
#define LUA_EACH_18(M, a, ...) M(a) __VA_OPT__(LUA_EACH_19(M, __VA_ARGS__))
#define LUA_EACH_19(M, a, ...) M(a) __VA_OPT__(LUA_EACH_20(M, __VA_ARGS__))
#define LUA_EACH_20(M, a) M(a)

namespace client::lua {

enum class Sort : uint8_t {
  Method,
  Get,
  Set,
  Static,
  StaticGet,
  StaticSet,
  Extension,
  Constructor,
  Routine
};

// All that Lua knows of one method. `replacement` is what Lua has put in its place.
struct Method {
  std::atomic<void*> replacement;
  Method* next;
  const char* name;
  Sort sort;
  uint8_t number;
  Class* cls;
  void (*describeClass)(Class&);
  const Signature* signature;
  int (*call)(Call&);
  const void* target;           // the address of the pointer to the method
  bool asksLua = false;         // the method has a line that looks for a replacement
  void (*ownBody)() = nullptr;  // the body as a `Form::Own`, for methods of objects
};
template <class Pointer>
struct MethodOf : Method {
  Pointer pointer;
};

// Whether a replacement may run now: on Lua's thread, and not for an object on its way out, nor
// where the rules have asked for the method's own body. No call stands here, so that a method
// without a replacement saves no register for it.
inline constinit thread_local bool isLuaThread = false;
inline constinit thread_local const Method* ownBodyWanted = nullptr;
inline bool mayEnter(const Method& method, const engine::Object* self) {
  if (ownBodyWanted == &method) {
    ownBodyWanted = nullptr;
    return false;
  }
  return isLuaThread && !(self && self->ending());
}
[[gnu::cold]] void callReplacement(const Method& method, const engine::Object* self,
                                   Words arguments, void* result);

template <class R>
[[gnu::cold, gnu::noinline]] R replacedCall(const Method& method, const engine::Object* self,
                                            Words arguments) {
  static_assert(!std::is_reference_v<R> && !std::is_pointer_v<R>,
                "A method with a Lua line returns by value or as a Ref: a replacement has nothing "
                "for a reference or pointer to point at");
  if constexpr (std::is_void_v<R>) {
    callReplacement(method, self, arguments, nullptr);
  } else {
    R result{};
    callReplacement(method, self, arguments, &result);
    return result;
  }
}

// Picks the overload of a method that takes exactly these parameters, and answers it as a method of
// Object.
template <class Self, class... A>
struct Pick {
  template <class R>
  static constexpr auto of(R (Self::*method)(A...)) {
    return static_cast<R (engine::Object::*)(A...)>(method);
  }
};
template <class Self, class... A>
struct Pick<const Self, A...> {
  template <class R>
  static constexpr auto of(R (Self::*method)(A...) const) {
    return static_cast<R (engine::Object::*)(A...) const>(method);
  }
};
template <class... A>
struct Pick<void, A...> {
  template <class R>
  static constexpr auto of(R (*function)(A...)) {
    return function;
  }
};

// Turns a pointer to a method into one to a method of Object, for methods that have no Lua line of
// their own.
template <class Self, class R, class... A>
constexpr auto seenFromObject(R (Self::*method)(A...)) {
  return static_cast<R (engine::Object::*)(A...)>(method);
}
template <class Self, class R, class... A>
constexpr auto seenFromObject(R (Self::*method)(A...) const) {
  return static_cast<R (engine::Object::*)(A...) const>(method);
}
template <class R, class... A>
constexpr auto seenFromObject(R (*function)(A...)) {
  return function;
}
template <class Pointer>
constexpr Sort sortOf(Pointer) {
  return std::is_member_pointer_v<Pointer> ? Sort::Method : Sort::Static;
}

template <class Pointer>
struct FormOf;
template <class R, class... A>
struct FormOf<R (engine::Object::*)(A...)> : Form<R, A...> {};
template <class R, class... A>
struct FormOf<R (engine::Object::*)(A...) const> : Form<R, A...> {};
template <class R, class... A>
struct FormOf<R (*)(A...)> : Form<R, A...> {};

template <class C, class... A>
engine::Ref<engine::Object> construct(A... arguments) {
  if constexpr (std::is_constructible_v<C, A...>) {
    return engine::New<C>(static_cast<A&&>(arguments)...);
  } else {
    throw engine::Error("only the client makes these objects");
  }
}

void join(Method& method);

// Empties an object's described callbacks where Lua has put a function. For objects that end
// without being destroyed, such as pooled ones: the function may mention the object, and neither
// would ever be freed.
void dropFunctions(engine::Object& object);

// The largest size of a value type, in bytes.
inline constexpr size_t largestValue = 64;

// The operators that Lua's tables of a value type have; null where C++ has no such operator.
struct Operators {
  void (*add)(const void* a, const void* b, void* sum);
  void (*subtract)(const void* a, const void* b, void* difference);
  void (*multiply)(const void* a, const void* b, void* product);
  void (*scale)(const void* a, float factor, void* product);
  void (*turn)(const void* a, const engine::Vec3& vector, engine::Vec3& turned);
  bool (*equal)(const void* a, const void* b);
};
template <class T>
constexpr Operators operatorsOf() {
  static_assert(std::is_trivially_copyable_v<T> && sizeof(T) <= largestValue);
  Operators all{};
  if constexpr (requires(T a) {
                  { a + a } -> std::same_as<T>;
                }) {
    all.add = [](const void* a, const void* b, void* sum) {
      *static_cast<T*>(sum) = *static_cast<const T*>(a) + *static_cast<const T*>(b);
    };
  }
  if constexpr (requires(T a) {
                  { a - a } -> std::same_as<T>;
                }) {
    all.subtract = [](const void* a, const void* b, void* difference) {
      *static_cast<T*>(difference) = *static_cast<const T*>(a) - *static_cast<const T*>(b);
    };
  }
  if constexpr (requires(T a) {
                  { a* a } -> std::same_as<T>;
                }) {
    all.multiply = [](const void* a, const void* b, void* product) {
      *static_cast<T*>(product) = *static_cast<const T*>(a) * *static_cast<const T*>(b);
    };
  }
  if constexpr (requires(T a) {
                  { a * 1.0f } -> std::same_as<T>;
                }) {
    all.scale = [](const void* a, float factor, void* product) {
      *static_cast<T*>(product) = *static_cast<const T*>(a) * factor;
    };
  }
  if constexpr (requires(T a, engine::Vec3 v) {
                  { a* v } -> std::same_as<engine::Vec3>;
                } && !std::is_same_v<T, engine::Vec3>) {
    all.turn = [](const void* a, const engine::Vec3& vector, engine::Vec3& turned) {
      turned = *static_cast<const T*>(a) * vector;
    };
  }
  if constexpr (requires(T a) {
                  { a == a } -> std::same_as<bool>;
                }) {
    all.equal = [](const void* a, const void* b) {
      return *static_cast<const T*>(a) == *static_cast<const T*>(b);
    };
  }
  return all;
}

// A class, record or enum that Lua shall reach though no method's line mentions it.
struct Exposed {
  const Type* type;  // the type of a record or enum
  Class* cls;
  void (*describe)(Class&);
  // The operators of a value type, whose tables carry them in a metatable.
  const Operators* operators;
  Exposed* next = nullptr;
};
void join(Exposed& exposed);
template <class T>
bool expose(const Operators* operators = nullptr) {
  static Exposed exposed{&typeOf<T>, &classOf<T>, nullptr, operators};
  if constexpr (!std::is_enum_v<T>) exposed.describe = &describeFields<T>;
  join(exposed);
  return true;
}

template <class Name, class C>
struct Line {
  using Pointer = decltype(Name::luaPointer());
  using Form = FormOf<Pointer>;

  static void show() { static_cast<void>(&joined); }
  static bool isReplaced() {
    show();
    return record.replacement.load(std::memory_order_relaxed);
  }
  static constexpr auto replaced(const engine::Object* self, Words arguments) {
    return replacedCall<typename Form::Result>(record, self, arguments);
  }
  static constexpr auto replacedBody(const engine::Object* self, Words arguments) {
    return replacedCall<void>(record, self, arguments);
  }

  static inline constinit MethodOf<Pointer> record{{{},
                                                    {},
                                                    Name::luaName(),
                                                    static_cast<Sort>(Name::luaSort),
                                                    Name::luaNumber,
                                                    &classOf<std::remove_const_t<C>>,
                                                    &describeFields<std::remove_const_t<C>>,
                                                    &Form::signature,
                                                    &Form::template call<Pointer>,
                                                    nullptr,
                                                    Name::luaAsks,
                                                    nullptr},
                                                   nullptr};
  static inline const struct Joined {
    Joined() {
      record.pointer = Name::luaPointer();  // g++ can't do this cast while compiling
      record.target = &record.pointer;
      if constexpr (requires { &Name::luaOwn; }) {
        record.ownBody = reinterpret_cast<void (*)()>(&Name::luaOwn);
      }
      join(record);
    }
  } joined;
};

}  // namespace client::lua

LUA_DESCRIBED(engine::Object);
LUA_DESCRIBED(engine::Vec2);
LUA_DESCRIBED(engine::Vec3);
LUA_DESCRIBED(engine::Quat);
LUA_DESCRIBED(engine::Color);
