#pragma once
#include <initializer_list>
#include <memory>
#include <stdexcept>

#include "client/core/lua/signature.h"

namespace client {

// Thrown for a value of another kind than was asked for, or an index past the end.
struct WrongKind : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A class as a value, such as an argument that names a kind of component.
class ClassRef {
 public:
  ClassRef() = default;
  template <class T>
  static ClassRef Of() {
    return ClassRef(&lua::classOf<T>);
  }
  explicit ClassRef(lua::Class* cls) : class_(cls) {}

  // The class's name as Lua writes it below `Client`, with dots.
  std::string Name() const { return class_ ? class_->name() : ""; }
  lua::Class* Class() const { return class_; }
  // Whether an object is of this class or one below it.
  bool Fits(engine::Object& object) const;
  explicit operator bool() const { return class_; }
  bool operator==(const ClassRef&) const = default;
  friend bool operator==(const ClassRef& a, engine::None) { return !a; }

 private:
  lua::Class* class_ = nullptr;
};

// A Lua table that C++ shares with the Lua state. It is empty by default, and once the state is
// gone.
class LuaTable {
 public:
  LuaTable() = default;
  LuaTable(engine::None) {}
  explicit LuaTable(lua::Handle handle) : handle_(std::move(handle)) {}

  // Reads a field of the table. A missing field reads as the neutral value, a field of another kind
  // throws.
  template <class T>
  T Get(const Value& key) const;
  void Set(const Value& key, const Value& value) const;
  int Length() const;

  // Reads the whole table as a record, list or map.
  template <class T>
  T As() const;

  explicit operator bool() const;
  bool operator==(const LuaTable& other) const;
  friend bool operator==(const LuaTable& a, engine::None) { return !a; }
  const lua::Handle& Handle() const { return handle_; }

  void ReadAll(const lua::Type& type, void* to) const;

 private:
  void Read(const Value& key, const lua::Type& type, void* to) const;

  lua::Handle handle_;
};

// One value of a mixed list: none, a bool, a number of any width, text, bytes, an enum, a vector or
// other record, an object, a list, a map, a Lua table or a delegate. It remembers its exact type.
class Value {
 public:
  Value() = default;
  Value(engine::None) {}
  Value(std::nullptr_t) {}
  Value(const char* text) : Value(std::string(text)) {}
  Value(std::string_view text) : Value(std::string(text)) {}
  Value(std::string text);
  Value(engine::Bytes bytes);
  Value(LuaTable table);
  template <class T>
  Value(const engine::Ref<T>& object) {
    if (object) SetObject(engine::Ref<engine::Object>::of(object.object(), object.object()));
  }
  template <class T>
  Value(const engine::Weak<T>& object) : Value(object.lock()) {}
  template <class T>
  Value(const std::optional<T>& value) {
    if (value) *this = Value(*value);
  }
  // Holds any other type that can cross to Lua.
  template <class T>
    requires(lua::typeOf<T>.kind != lua::Kind::Unknown && !std::is_pointer_v<T>)
  Value(const T& value) {
    if constexpr (lua::typeOf<T>.plain) {
      type_ = &lua::typeOf<T>;
      std::memcpy(room_, &value, sizeof(T));
    } else {
      SetBoxed(lua::typeOf<T>, std::make_shared<T>(value));
    }
  }
  Value(const Value& other);
  Value(Value&& other) noexcept;
  Value& operator=(Value other) noexcept;
  ~Value() {
    if (type_ && !type_->plain) Drop();
  }

  bool IsNone() const;
  // Whether the value is exactly of this type; an object may be of a derived class.
  template <class T>
  bool Is() const {
    if constexpr (lua::typeOf<T>.kind == lua::Kind::Object) {
      return type_ && type_->kind == lua::Kind::Object &&
             engine::refCast<typename T::Target>(In<engine::Ref<engine::Object>>());
    } else {
      return type_ == &lua::typeOf<T>;
    }
  }
  // Reads the value as a T: converts between number kinds, and Lua tables into records, lists and
  // maps. None gives the neutral value. Throws WrongKind for anything else.
  template <class T>
  T As() const {
    if constexpr (std::is_same_v<T, Value>) {
      return *this;
    } else if constexpr (lua::typeOf<T>.kind == lua::Kind::Object ||
                         lua::typeOf<T>.kind == lua::Kind::Watched) {
      return AsRef<typename T::Target>();
    } else {
      if (type_ == &lua::typeOf<T>) return *static_cast<const T*>(data());
      T result{};
      if (!IsNone()) Read(lua::typeOf<T>, &result);
      return result;
    }
  }

  // Equal values have the same type and the same content: an int never equals an int64_t.
  friend bool operator==(const Value& a, const Value& b) { return a.Same(b); }

  // The functions below serve the Lua binding.
  const lua::Type* type() const { return type_; }
  const void* data() const;
  static Value OfLua(lua::Handle function);
  static Value OfPlain(const lua::Type& type, const void* value);

 private:
  using Box = std::shared_ptr<const void>;

  template <class T>
  engine::Ref<T> AsRef() const {
    if (type_ && type_->kind == lua::Kind::Table) {
      engine::Ref<T> record;
      Read(lua::typeOf<engine::Ref<T>>, &record);
      return record;
    }
    engine::Ref<engine::Object> object = AsObject(typeid(T));
    engine::Ref<T> result = engine::refCast<T>(object);
    if (object && !result) throw WrongObject(*object, typeid(T));
    return result;
  }
  engine::Ref<engine::Object> AsObject(const std::type_info& wanted) const;
  static WrongKind WrongObject(const engine::Object& object, const std::type_info& wanted);
  void SetObject(engine::Ref<engine::Object> object);
  void SetBoxed(const lua::Type& type, Box box);
  void Drop();
  bool Same(const Value& other) const;
  void Read(const lua::Type& type, void* to) const;
  template <class T>
  T& In() {
    return *std::launder(reinterpret_cast<T*>(room_));
  }
  template <class T>
  const T& In() const {
    return *std::launder(reinterpret_cast<const T*>(room_));
  }

  const lua::Type* type_ = nullptr;
  alignas(8) std::byte room_[32];
};

// A list of mixed values with its own length, as messages, events and calls into Lua carry it. Up
// to eight values need no memory of their own.
class Args {
 public:
  Args() = default;
  Args(std::initializer_list<Value> values);
  explicit Args(size_t count);

  size_t size() const { return size_; }
  bool empty() const { return size_ == 0; }
  Value* begin() { return size_ > few ? many_.data() : few_; }
  Value* end() { return begin() + size_; }
  const Value* begin() const { return const_cast<Args*>(this)->begin(); }
  const Value* end() const { return begin() + size_; }
  // The value at an index. Throws past the end.
  Value& operator[](size_t index);
  const Value& operator[](size_t index) const { return const_cast<Args&>(*this)[index]; }
  void push_back(Value value);

  // Reads the value at an index, converting between number kinds. Throws for a wrong kind and past
  // the end.
  template <class T>
  T Get(size_t index) const {
    return (*this)[index].As<T>();
  }

  friend bool operator==(const Args& a, const Args& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end());
  }

 private:
  static constexpr size_t few = 8;

  size_t size_ = 0;
  Value few_[few];
  std::vector<Value> many_;  // all values, once they are more than `few`
};

// All further arguments of a call from Lua, as a method's last parameter.
struct Rest : Args {
  using Args::Args;
};

// A parameter that only carries a result out. C++ passes the variable that takes the result; Lua
// leaves the parameter out and gets one more result.
template <class T>
class Out {
 public:
  Out(T& target) : target_(&target) {}
  const Out& operator=(T value) const {
    *target_ = std::move(value);
    return *this;
  }
  Out(const Out&) = default;
  Out& operator=(const Out&) = delete;
  T& operator*() const { return *target_; }
  T* operator->() const { return target_; }

 private:
  T* target_;
};

template <class T>
T LuaTable::Get(const Value& key) const {
  T result{};
  Read(key, lua::typeOf<T>, &result);
  return result;
}
template <class T>
T LuaTable::As() const {
  T result{};
  ReadAll(lua::typeOf<T>, &result);
  return result;
}

}  // namespace client
