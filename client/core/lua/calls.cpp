// Calls from the client into Lua: replaced methods, and functions that the client keeps.
#include "client/core/held_news.h"
#include "client/core/lua/classes.h"
#include "client/core/lua/directory.h"
#include "client/core/lua/doubts.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/stack.h"
#include "engine/base/log.h"
#include "engine/base/turn.h"

namespace client::lua {
namespace {

// What Lua has put in place of a method. Each function is for the objects of one class, and of the
// classes below it that have no function of their own.
struct Replacement {
  Machine* machine;
  std::vector<std::pair<const Class*, Handle>> functions;
  std::string lastFailure;

  // The function for an object's class; none when Lua has replaced the method for other classes
  // only.
  Handle For(const engine::Object* self) const {
    if (!self) return functions.front().second;
    for (const Ancestor& ancestor : detailsOf(classOfObject(*self)).ancestors) {
      for (const auto& [cls, function] : functions) {
        if (cls == ancestor.cls) return function;
      }
    }
    return nullptr;
  }
};

Replacement* replacementOf(const Method& method) {
  return static_cast<Replacement*>(method.replacement.load());
}

// Throws for a method that Lua can't replace, since a function of Lua couldn't take its arguments
// or answer its result.
void checkReplaceable(const Method& method) {
  const Signature& signature = *method.signature;
  const Type* strange = signature.result->kind == Kind::Unknown ? signature.result : nullptr;
  for (size_t i = 0; i < signature.count; ++i) {
    if (signature.parameters[i].type->kind == Kind::Unknown) strange = signature.parameters[i].type;
  }
  if (strange) {
    throw WrongKind(fullName(method) + " can't be replaced, as Lua has no form for its " +
                    strange->name());
  }
  if (!method.asksLua)
    throw WrongKind(fullName(method) + " belongs to the engine and can't be replaced");
}

// A call of a function that the rules have put in place of a method.
struct Attempt {
  enum Way { Elsewhere, InOwnBody, PastOwnBody };

  Attempt(const Method& method, const engine::Object* self) : method(method), self(self) {
    latest_ = this;
  }
  ~Attempt() { latest_ = outer; }
  // The innermost call of a method's replacement that is under way for this object.
  static Attempt* of(const Method& method, const engine::Object* self) {
    Attempt* one = latest_;
    while (one && (&one->method != &method || one->self != self)) one = one->outer;
    return one;
  }

  const Method& method;
  const engine::Object* self;
  Attempt* outer = latest_;
  Way way = Elsewhere;
  Handle ownAnswer;  // a function that answers again what the method's own body has answered

 private:
  static inline thread_local Attempt* latest_ = nullptr;
};

int answerAgain(lua_State* L) {
  int count = 0;
  while (!lua_isnone(L, lua_upvalueindex(count + 1))) lua_pushvalue(L, lua_upvalueindex(++count));
  return count;
}

int callOwnBody(lua_State* L) {
  auto& method = *static_cast<const Method*>(lua_touserdata(L, lua_upvalueindex(1)));
  return answerLua(
      L, [&] { return fullName(method); },
      [&] {
        const Box* box = firstArgument(method) == 2 ? boxAt(L, 1) : nullptr;
        Attempt* attempt = Attempt::of(method, box ? box->object.object() : nullptr);
        if (attempt) attempt->way = Attempt::InOwnBody;
        const int count = runMethod(L, method, firstArgument(method), true);
        if (!attempt) return count;
        attempt->way = Attempt::PastOwnBody;
        if (count == 0) return 0;
        luaL_checkstack(L, count + 1, "answers");
        for (int i = 0; i < count; ++i) lua_pushvalue(L, -count);
        lua_pushcclosure(L, &answerAgain, count);
        attempt->ownAnswer = Machine::of(L).keep(L);
        return count;
      });
}

// Pushes a function that calls the method's own body; nil for constructors, which begin something
// new.
void pushOwnBody(lua_State* L, const Method& method) {
  if (method.sort == Sort::Constructor) return lua_pushnil(L);
  lua_pushlightuserdata(L, const_cast<Method*>(&method));
  lua_pushcclosure(L, &callOwnBody, 1);
}

// The author of a function that should answer a number, and doesn't answer at all, has hardly meant
// that. A nil may stand for what he doesn't know.
void doubtSilence(lua_State* L, int count, const Type& type, const auto& nameOf) {
  if (count > 0) return;
  auto isNumber = [](const Type& one) { return countsAsZero(one) && one.kind != Kind::Record; };
  const bool isWanted =
      countsAsZero(type) || (type.kind == Kind::Optional && isNumber(*type.element));
  if (!isWanted) return;
  const std::string name = nameOf();
  NameRead(name).doubt();
  tellOnce(L, name + " answers nothing, where a number was expected");
}

// Calls the function below the arguments on the stack, and takes what it answers. `name` tells which
// function it is.
void callAndTake(Running& running, int count, const Signature& signature, Words arguments,
                 void* result, const auto& name) {
  const Type& type = *signature.result;
  // Most functions answer nothing, a number or a text, which takes no more than this.
  if (signature.onlyIn && type.kind <= Kind::Bytes) {
    count = running.call(count, result ? LUA_MULTRET : 0);
    if (count > 0) read(running.L, running.base, type, result);
    return doubtSilence(running.L, count, type, name);
  }
  count = running.call(count);
  // Reading tables may call metamethods, which are Lua code that can fail.
  running.protect(
      count, [&](lua_State* L, int base) { takeResults(L, base, signature, arguments, result); });
  doubtSilence(running.L, count, type, name);
}

}  // namespace

int replace(lua_State* L) {
  return answerLua(
      L, [] { return std::string("Client.Replace"); },
      [&] {
        lua_settop(L, 3);
        Class* cls = classAt(L, 1);
        if (!cls) throw WrongKind(kindAt(L, 1) + " where a class was expected");
        const std::string name = lua_type(L, 2) == LUA_TSTRING ? lua_tostring(L, 2) : "";
        Method* method = findBody(*cls, name);
        if (!method) throw WrongKind(cls->name() + " has no method '" + name + "'");
        if (!lua_isnil(L, 3) && !lua_isfunction(L, 3)) {
          throw WrongKind(kindAt(L, 3) + " where a function was expected");
        }
        Machine& machine = Machine::of(L);
        const Replacement* present = replacementOf(*method);
        // False for a replacement by rules that are about to go.
        bool isOwn = present && present->machine == &machine;
        dropReplacement(*method, isOwn ? cls : nullptr);
        if (lua_isnil(L, 3)) {
          if (!isOwn) tellRoadOnce(L, "The method has its own body already: is the function nil?");
          return 0;
        }
        checkReplaceable(*method);
        Handle function = machine.keep(L);
        if (!function) return 0;  // the Lua state is closing
        --machine.functions;      // the function is counted as a replacement
        if (!method->replacement) {
          method->replacement = new Replacement{&machine, {}, {}};
          machine.replaced.push_back(method);
        }
        replacementOf(*method)->functions.emplace_back(cls, std::move(function));
        pushOwnBody(L, *method);
        return 1;
      });
}

void dropReplacement(Method& method, const Class* cls) {
  Replacement* present = replacementOf(method);
  if (!present) return;
  present->machine->functions += static_cast<int>(std::erase_if(
      present->functions, [&](const auto& entry) { return !cls || entry.first == cls; }));
  if (!present->functions.empty()) return;
  method.replacement = nullptr;
  std::erase(present->machine->replaced, &method);
  delete present;
}

void (*Call::ownBody())() {
  if (replaced->replacement) ownBodyWanted = replaced;
  return replaced->ownBody;
}

// Calls the function on top of the stack in place of the method.
static void callInPlace(Running& running, const Method& method, const engine::Object* self,
                        Words arguments, void* result) {
  const HeldNews::Answer answer;
  int count = 0;
  if (self) {
    pushObject(running.L, const_cast<engine::Object*>(self));
    ++count;
  }
  count += pushArguments(running.L, *method.signature, arguments);
  if (method.sort == Sort::Constructor || method.sort == Sort::Routine) {
    running.call(count, 0);
  } else {
    callAndTake(running, count, *method.signature, arguments, result,
                [&] { return "The function in place of " + fullName(method); });
  }
}

// Calls what the rules have put in place of a method. When their function fails, the method does
// what it would do without them, and only once. So a failure costs nobody else anything, wherever
// many methods are called in a row.
void callReplacement(const Method& method, const engine::Object* self, Words arguments,
                     void* result) {
  const Replacement& replacement = *replacementOf(method);
  Running running(*replacement.machine);
  Handle ownAnswer;
  if (const Handle function = replacement.For(self)) {
    // A replacement that calls itself without end fails as a whole. So does that of a constructor,
    // as an object can't do without it.
    const bool isFinal = method.sort == Sort::Constructor || Attempt::of(method, self);
    Attempt attempt(method, self);
    try {
      function->push(running.L);
      return callInPlace(running, method, self, arguments, result);
    } catch (const std::exception& failure) {
      if (isFinal || attempt.way == Attempt::InOwnBody) throw;
      // A failure is logged again only when its text changes, since many calls may fail alike in
      // each frame. The function may have taken the replacement back meanwhile.
      Replacement* present = replacementOf(method);
      const std::string text = failure.what();
      if (!present || std::exchange(present->lastFailure, text) != text)
        engine::Log::exception(fullName(method), failure);
      ownAnswer = attempt.ownAnswer;
      if (attempt.way == Attempt::PastOwnBody && !ownAnswer)
        return;  // the method's own body has run, and answers nothing
    }
    lua_settop(running.L, running.base - 1);
  }
  ownAnswer ? ownAnswer->push(running.L) : pushOwnBody(running.L, method);
  callInPlace(running, method, self, arguments, result);
}

// Lua functions that client objects keep

void dropFunctions(engine::Object& object) {
  // Without another holder of the object, no Lua function can mention it.
  if (!object.heldOutside()) return;
  for (const Ancestor& ancestor : detailsOf(classOfObject(object)).ancestors) {
    char* part = reinterpret_cast<char*>(&object) + ancestor.offset;
    for (const Field& field : detailsOf(*ancestor.cls).callbacks) {
      if (field.type->kind == Kind::Listeners) {
        field.type->with<ListenerOperations>().dropFunctions(field.in(part));
        continue;
      }
      auto& operations = field.type->with<CallbackOperations>();
      const CallbackOperations::Body body = operations.body(field.in(part));
      if (dynamic_cast<const LuaTarget*>(body.get())) operations.set(field.in(part), nullptr);
    }
  }
}

bool isAlive(const Handle& function) { return function && function->machine(); }

bool isSame(const Handle& a, const Handle& b) {
  if (a == b) return true;
  if (!isAlive(a) || !isAlive(b) || a->machine() != b->machine() || !engine::onMainThread()) {
    return false;
  }
  lua_State* L = a->machine()->current;
  luaL_checkstack(L, 4, "functions");
  a->push(L);
  b->push(L);
  bool same = lua_rawequal(L, -1, -2);
  lua_pop(L, 2);
  return same;
}

const void* identityOf(const Handle& function) {
  if (!isAlive(function) || !engine::onMainThread()) return function.get();
  lua_State* L = function->machine()->current;
  luaL_checkstack(L, 3, "functions");
  function->push(L);
  const void* identity = lua_topointer(L, -1);
  lua_pop(L, 1);
  return identity;
}

void guard(const engine::CallbackTarget* listener) {
  lua_State* L = listener || !isLuaThread ? nullptr : Machine::busy();
  if (L) tellOnce(L, callerOf(L) + "nil is no listener, so nobody hears this");
  auto* rules = dynamic_cast<const LuaTarget*>(listener);
  if (rules && rules->function) rules->function->isGuarded = true;
}

// Where a function of the rules is written.
static std::string placeOf(lua_State* L, const Kept& function) {
  lua_Debug place;
  luaL_checkstack(L, 1, "place of a function");
  function.push(L);
  lua_getinfo(L, ">S", &place);
  return "The function at " + std::string(place.short_src) + ":" +
         std::to_string(place.linedefined);
}

// Which function of the rules a kept one answers for: GetLuaValue hears the name of another one first.
static std::string askedOf(lua_State* L, const Kept& function, const Signature& signature,
                           Words arguments) {
  const bool isNamed = signature.count > 0 && signature.parameters[0].type->kind == Kind::Text;
  return isNamed ? *static_cast<const std::string*>(arguments.begin()->bits) : placeOf(L, function);
}

void callKept(const Handle& function, const Signature& signature, Words arguments, void* result) {
  // A function that answers nothing is called to act, so it knows what has happened before. All
  // others are only asked.
  if (isAlive(function) && signature.result->kind == Kind::Nothing) HeldNews::TellNow();
  Machine* machine = function ? function->machine() : nullptr;
  if (!machine) return;
  const bool isGuarded = function->isGuarded;
  try {
    Running running(*machine);
    const HeldNews::Answer answer;
    function->push(running.L);
    int count = pushArguments(running.L, signature, arguments);
    try {
      callAndTake(running, count, signature, arguments, result,
                  [&] { return askedOf(running.L, *function, signature, arguments); });
    } catch (const WrongKind& failure) {
      throw WrongKind(placeOf(running.L, *function) + " answers " + failure.what());
    }
  } catch (const std::exception& failure) {
    if (!isGuarded) throw;
    engine::Log::exception("a listener", failure);
  }
}

}  // namespace client::lua
