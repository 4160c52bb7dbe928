#include "client/core/lua/value.h"

#include "client/core/lua/convert.h"
#include "client/core/lua/directory.h"

namespace client {

using engine::Object;
using engine::Ref;
using lua::Kind;
using lua::Type;
using lua::typeOf;

bool ClassRef::Fits(Object& object) const {
  lua::refreshDirectory();  // no Lua state may have started yet
  return class_ && lua::castObject(object, lua::classOfObject(object), *class_);
}

Value::Value(std::string text) : type_(&typeOf<std::string>) {
  new (room_) std::string(std::move(text));
}
Value::Value(engine::Bytes bytes) : type_(&typeOf<engine::Bytes>) {
  new (room_) engine::Bytes(std::move(bytes));
}
Value::Value(LuaTable table) {
  if (!table) return;
  type_ = &typeOf<LuaTable>;
  new (room_) LuaTable(std::move(table));
}

Value Value::OfLua(lua::Handle function) {
  static constexpr Type type = lua::basic<lua::Handle>(Kind::Function);
  Value value;
  value.type_ = &type;
  new (value.room_) lua::Handle(std::move(function));
  return value;
}

Value Value::OfPlain(const Type& type, const void* data) {
  Value value;
  value.type_ = &type;
  std::memcpy(value.room_, data, type.size);
  return value;
}

// Tells the type that a Value holds inside itself, when that isn't a plain value. Large contents
// lie in a shared box.
template <class F>
static void visitContent(const Type& type, F&& f) {
  switch (type.kind) {
    case Kind::Text: return f(std::type_identity<std::string>());
    case Kind::Bytes: return f(std::type_identity<engine::Bytes>());
    case Kind::Table: return f(std::type_identity<LuaTable>());
    case Kind::Object: return f(std::type_identity<Ref<Object>>());
    case Kind::Function: return f(std::type_identity<lua::Handle>());
    default: return f(std::type_identity<std::shared_ptr<const void>>());
  }
}

Value::Value(const Value& other) : type_(other.type_) {
  if (!type_) return;
  if (type_->plain) {
    std::memcpy(room_, other.room_, sizeof room_);
    return;
  }
  visitContent(*type_, [&]<class T>(std::type_identity<T>) { new (room_) T(other.In<T>()); });
}
Value::Value(Value&& other) noexcept : type_(other.type_) {
  if (!type_) return;
  if (type_->plain) {
    std::memcpy(room_, other.room_, sizeof room_);
    return;
  }
  visitContent(*type_, [&]<class T>(std::type_identity<T>) {
    new (room_) T(std::move(other.In<T>()));
    other.In<T>().~T();
  });
  other.type_ = nullptr;
}
Value& Value::operator=(Value other) noexcept {
  if (type_ && !type_->plain) Drop();
  new (this) Value(std::move(other));
  return *this;
}
void Value::Drop() {
  visitContent(*type_, [&]<class T>(std::type_identity<T>) { In<T>().~T(); });
  type_ = nullptr;
}
void Value::SetObject(Ref<Object> object) {
  type_ = &typeOf<Ref<Object>>;
  new (room_) Ref<Object>(std::move(object));
}
void Value::SetBoxed(const Type& type, Box box) {
  type_ = &type;
  new (room_) Box(std::move(box));
}

const void* Value::data() const {
  if (!type_ || type_->plain) return room_;
  switch (type_->kind) {
    case Kind::Text:
    case Kind::Bytes:
    case Kind::Table:
    case Kind::Object:
    case Kind::Function: return room_;
    default: return In<Box>().get();
  }
}

bool Value::IsNone() const {
  if (!type_) return true;
  if (type_->kind == Kind::Object) return !In<Ref<Object>>();
  if (type_->kind == Kind::Table) return !In<LuaTable>();
  return false;
}

bool Value::Same(const Value& other) const {
  if (IsNone() || other.IsNone()) return IsNone() && other.IsNone();
  return type_ == other.type_ && lua::equal(*type_, data(), other.data());
}

void Value::Read(const Type& type, void* to) const { lua::convert(*type_, data(), type, to); }

Ref<Object> Value::AsObject(const std::type_info& wanted) const {
  if (IsNone()) return engine::none;
  if (type_->kind == Kind::Object) return In<Ref<Object>>();
  throw WrongKind("a " + type_->name() + " where a " + lua::nameInLua(engine::typeName(wanted)) +
                  " was expected");
}
WrongKind Value::WrongObject(const Object& object, const std::type_info& wanted) {
  return WrongKind("a " + lua::nameInLua(engine::typeName(typeid(object))) + " where a " +
                   lua::nameInLua(engine::typeName(wanted)) + " was expected");
}

Args::Args(std::initializer_list<Value> values) : Args(values.size()) {
  // The room for a few values holds nothing yet, so it can be copied over.
  std::uninitialized_copy(values.begin(), values.end(), begin());
}
Args::Args(size_t count) : size_(count) {
  if (count > few) many_.resize(count);
}

Value& Args::operator[](size_t index) {
  if (index >= size_) {
    throw WrongKind("Value " + std::to_string(index) + " of " + std::to_string(size_));
  }
  return begin()[index];
}

void Args::push_back(Value value) {
  if (size_ == few) many_.assign(std::move_iterator(few_), std::move_iterator(few_ + few));
  if (size_ >= few) {
    many_.push_back(std::move(value));
  } else {
    few_[size_] = std::move(value);
  }
  ++size_;
}

}  // namespace client
