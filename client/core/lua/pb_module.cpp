/*
 * Converts between Lua tables and protobuf messages whose types become known only at run time. The
 * three Lua functions share one upvalue, the holder of a descriptor pool and a message factory:
 * load fills the pool, and encode and decode fail for a type that isn't in it. Encoding walks the
 * fields of the type, takes each value from the top of the Lua stack into a dynamic message by
 * reflection, and serializes that. Decoding parses the bytes first and then builds tables by the
 * same walk. Both recurse into nested messages and report failures as Lua errors.
 */
#include "client/core/lua/pb_module.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>

#include <cfloat>
#include <climits>
#include <cmath>
#include <lua.hpp>
#include <map>
#include <memory>
#include <new>
#include <set>
#include <string>

#include "client/core/lua/machine.h"
#include "client/core/lua/table_keys.h"

namespace client::lua {
namespace pb {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::FileDescriptor;
using google::protobuf::FileDescriptorProto;
using google::protobuf::Message;
using google::protobuf::Reflection;

// How deep messages may be nested: as deep as protobuf itself reads.
constexpr int maxDepth = 100;

// The message types that one Lua state has loaded.
struct Types {
  google::protobuf::DescriptorPool pool;
  // Stands after the pool so that it is destroyed before it: its prototypes refer to descriptors
  // that the pool owns.
  google::protobuf::DynamicMessageFactory factory;
  std::map<std::string, std::string> files;  // contents of descriptor files, by name
  std::set<std::string> unknownFields;       // unknown fields that tables had, each told once
};

using TypesHolder = std::unique_ptr<Types>;

// Reads upvalue 1 of the C function that Lua is running, so this and its callers work only below
// functions that were registered with the holder.
Types& types(lua_State* L) {
  const auto& holder = *static_cast<TypesHolder*>(lua_touserdata(L, lua_upvalueindex(1)));
  if (!holder) luaL_error(L, "pb: the Lua state is closing");
  return *holder;
}

// Frees the message types and leaves an empty holder, since finalizers that run later may still
// call the module.
int freeTypes(lua_State* L) {
  static_cast<TypesHolder*>(lua_touserdata(L, 1))->reset();
  return 0;
}

// Reads a message from the bytes at an index of the stack; false when they are damaged.
bool parse(lua_State* L, int index, Message& message) {
  luaL_checktype(L, index, LUA_TSTRING);
  size_t size = 0;
  const char* bytes = lua_tolstring(L, index, &size);
  // The size is checked before the cast, as protobuf takes an int. Partial parsing accepts a
  // message that lacks required fields, so such bytes still decode.
  return size <= INT_MAX && message.ParsePartialFromArray(bytes, static_cast<int>(size));
}

// An empty message of the type that the first argument names.
std::unique_ptr<Message> newMessage(lua_State* L) {
  luaL_checktype(L, 1, LUA_TSTRING);
  const char* name = lua_tostring(L, 1);
  const Descriptor* type = types(L).pool.FindMessageTypeByName(name);
  if (!type) luaL_error(L, "pb: unknown message type '%s'", name);
  // The factory keeps the prototype, while the caller owns the new message. That message uses the
  // factory's data and must be gone before the Types are.
  return std::unique_ptr<Message>(types(L).factory.GetPrototype(type)->New());
}

// Loading of message types

class Problems : public google::protobuf::DescriptorPool::ErrorCollector {
 public:
  std::string text;

 private:
  // The pool calls this for each problem it finds in a file, so one Lua error can list them all,
  // each on a line of its own.
  void AddError(const std::string&, const std::string& element, const Message*, ErrorLocation,
                const std::string& message) override {
    text += "\n  " + element + ": " + message;
  }
};

// Adds one file to the pool. The same name with the same bytes is passed over, so modules may load
// sets that share files; the same name with other bytes is an error.
void loadFile(lua_State* L, const FileDescriptorProto& file) {
  Types& known = types(L);
  const std::string content = file.SerializePartialAsString();
  if (auto found = known.files.find(file.name()); found != known.files.end()) {
    if (found->second == content) return;
    luaL_error(L, "pb.load: '%s' is already loaded with other content", file.name().c_str());
  }
  Problems problems;
  // Imports are looked up in the pool as it stands now, so a file must come after those it
  // imports.
  if (!known.pool.BuildFileCollectingErrors(file, &problems)) {
    luaL_error(L, "pb.load: '%s' can't be used:%s", file.name().c_str(), problems.text.c_str());
  }
  // Noted only after the pool has accepted the file, so a refused one isn't taken for loaded at
  // the next try.
  known.files[file.name()] = content;
}

int load(lua_State* L) {
  google::protobuf::FileDescriptorSet set;
  if (!parse(L, 1, set)) return luaL_error(L, "pb.load: the descriptor set is damaged");
  // Files are added one by one. When the third fails, the first two stay loaded, and a later load
  // of the same set passes over them.
  for (const FileDescriptorProto& file : set.file()) loadFile(L, file);
  return 0;
}

// Encoding of Lua tables as messages

template <class T>
using Setter = void (Reflection::*)(Message*, const FieldDescriptor*, T) const;

// Fills one message, with the messages nested in it, from the table on top of the stack. Each
// method relies on finding its value at index -1, so whatever a step pushes must be popped before
// the next one.
class Encoder {
 public:
  explicit Encoder(lua_State* L) : L_(L) {}

  // Fills the message from the table on top of the stack. Fields that the type lacks are only told.
  void fill(Message& message) {
    // Asked for at each level of nesting, since the outer levels keep their tables and values on
    // the stack during the recursion.
    luaL_checkstack(L_, 8, "pb.encode");
    const Descriptor* type = message.GetDescriptor();
    for (int i = 0; i < type->field_count(); ++i) {
      const FieldDescriptor* field = type->field(i);
      pushField(L_, -1, std::string_view(field->name()));
      // Nil means that the field stays unset. False, 0 and an empty text are values and get
      // stored.
      if (!lua_isnil(L_, -1)) fillField(message, field);
      lua_pop(L_, 1);
    }
    tellUnknownFields(*type);
  }

 private:
  // Tells of fields that the message type lacks, each once: most are misspelt.
  void tellUnknownFields(const Descriptor& type) {
    for (lua_pushnil(L_); lua_next(L_, -2); lua_pop(L_, 1)) {
      // Also protects the traversal: lua_tostring would turn a number key into a text in place,
      // and lua_next would then lose its way.
      if (lua_type(L_, -2) != LUA_TSTRING) continue;
      const std::string field = lua_tostring(L_, -2);
      if (type.FindFieldByName(field)) continue;
      // The insertion fails for a name that is already in the set, which keeps a table encoded
      // many times from repeating the message.
      if (!types(L_).unknownFields.insert(type.full_name() + "." + field).second) continue;
      tell(L_, callerOf(L_) + "pb.encode: " + type.full_name() + " has no field '" + field + "'");
    }
  }

  // The functions below read the value on top of the stack, and leave it there.

  void fillField(Message& message, const FieldDescriptor* field) {
    // Must come before the test for repeated fields, because protobuf counts a map as repeated
    // too.
    if (field->is_map()) return fillMap(message, field);
    if (field->is_repeated()) return fillList(message, field);
    // Leaves out the hidden oneof that protobuf makes for a proto3 optional field. Fields are
    // filled in the order of the type, so with two members set, the error names the later one.
    const auto* choice = field->real_containing_oneof();
    if (choice && message.GetReflection()->HasOneof(message, choice)) {
      fail(field, "another member of '" + choice->name() + "' is set too");
    }
    put(message, field);
  }

  void fillList(Message& message, const FieldDescriptor* field) {
    if (!lua_istable(L_, -1)) failKind(field, "a table");
    // The raw length ignores metamethods. A gap within it isn't skipped: in {1, nil, 3}, the
    // second element reaches put as nil and raises an error.
    const lua_Integer length = lua_rawlen(L_, -1);
    for (lua_Integer i = 1; i <= length; ++i) {
      lua_rawgeti(L_, -1, i);
      put(message, field);
      lua_pop(L_, 1);
    }
  }

  void fillMap(Message& message, const FieldDescriptor* field) {
    if (!lua_istable(L_, -1)) failKind(field, "a table");
    const Descriptor* entryType = field->message_type();
    for (const TableKey& key : sortedKeys(L_, -1)) {
      // A map is a repeated field of small entry messages, each with a key and a value field, so
      // put can fill both like ordinary single fields.
      Message* entry = message.GetReflection()->AddMessage(&message, field);
      pushKey(L_, key);
      put(*entry, entryType->map_key());
      lua_pop(L_, 1);
      // The key has been popped, so the map's table is on top again, where -1 finds it.
      pushField(L_, -1, key);
      put(*entry, entryType->map_value());
      lua_pop(L_, 1);
    }
  }

  // Sets a single field, or appends to a repeated one.
  void put(Message& message, const FieldDescriptor* field) {
    const Reflection* to = message.GetReflection();
    const bool add = field->is_repeated();
    // Picks the setter or the appender and casts the value to the type that this one takes. Range
    // checks must come before, since the cast itself reports nothing.
    auto store = [&]<class T>(Setter<T> set, Setter<T> append, auto value) {
      (to->*(add ? append : set))(&message, field, static_cast<T>(std::move(value)));
    };
    switch (field->cpp_type()) {
      case FieldDescriptor::CPPTYPE_INT32:
        return store(&Reflection::SetInt32, &Reflection::AddInt32,
                     integer(field, INT32_MIN, INT32_MAX));
      case FieldDescriptor::CPPTYPE_UINT32:
        return store(&Reflection::SetUInt32, &Reflection::AddUInt32, integer(field, 0, UINT32_MAX));
      case FieldDescriptor::CPPTYPE_INT64:
        return store(&Reflection::SetInt64, &Reflection::AddInt64,
                     integer(field, INT64_MIN, INT64_MAX));
      case FieldDescriptor::CPPTYPE_UINT64:  // numbers from 2^63 up are negative in Lua
        // The cast in store wraps negative numbers: -1 is stored as 18446744073709551615, and
        // decoding gives -1 again.
        return store(&Reflection::SetUInt64, &Reflection::AddUInt64,
                     integer(field, INT64_MIN, INT64_MAX));
      // Enums are given by number; a text with the name of a value fails in integer.
      case FieldDescriptor::CPPTYPE_ENUM:
        return store(&Reflection::SetEnumValue, &Reflection::AddEnumValue,
                     integer(field, INT32_MIN, INT32_MAX));
      case FieldDescriptor::CPPTYPE_DOUBLE:
        return store(&Reflection::SetDouble, &Reflection::AddDouble, number(field));
      case FieldDescriptor::CPPTYPE_FLOAT: {
        const double wide = number(field);
        // Refuses finite numbers that a float can't hold, such as 1e39. Infinity and NaN have a
        // float form and pass.
        if (std::isfinite(wide) && std::abs(wide) > FLT_MAX) fail(field, "number out of range");
        return store(&Reflection::SetFloat, &Reflection::AddFloat, wide);
      }
      case FieldDescriptor::CPPTYPE_BOOL:
        if (!lua_isboolean(L_, -1)) failKind(field, "a boolean");
        return store(&Reflection::SetBool, &Reflection::AddBool, lua_toboolean(L_, -1));
      case FieldDescriptor::CPPTYPE_STRING:
        return store(&Reflection::SetString, &Reflection::AddString, text(field));
      case FieldDescriptor::CPPTYPE_MESSAGE: {
        if (!lua_istable(L_, -1)) failKind(field, "a table");
        // The outermost message has depth 1, so 100 levels pass and the 101st fails. A table that
        // contains itself ends here too, instead of recursing until the C++ stack is full.
        if (depth_ == maxDepth) fail(field, "tables are nested too deeply, or contain themselves");
        ++depth_;
        fill(*(add ? to->AddMessage(&message, field) : to->MutableMessage(&message, field)));
        --depth_;
      }
    }
  }

  int64_t integer(const FieldDescriptor* field, int64_t least, int64_t most) const {
    // Checked by type because lua_tointegerx would also take a text such as "5".
    if (lua_type(L_, -1) != LUA_TNUMBER) failKind(field, "an integer");
    int whole = 0;
    const int64_t value = lua_tointegerx(L_, -1, &whole);
    // A float with a whole value passes, so 3.0 gives 3, while 3.5 and 2^63 fail here.
    if (!whole) fail(field, "number is not a 64-bit integer");
    if (value < least || value > most) fail(field, "number out of range");
    return value;
  }

  double number(const FieldDescriptor* field) const {
    if (lua_type(L_, -1) != LUA_TNUMBER) failKind(field, "a number");
    return lua_tonumber(L_, -1);
  }

  // The text for a field. A number may stand for its text, but not for bytes.
  std::string text(const FieldDescriptor* field) const {
    const bool isText = field->type() == FieldDescriptor::TYPE_STRING;
    // The number 12 gives "12" for a string field and an error for a bytes field.
    if (lua_type(L_, -1) != LUA_TSTRING && !(isText && lua_isnumber(L_, -1))) {
      failKind(field, "a string");
    }
    lua_pushvalue(L_, -1);  // a copy, since reading turns a number into a text where it stands
    size_t size = 0;
    const char* start = lua_tolstring(L_, -1, &size);
    // Built with the length, so zero bytes inside the text are kept.
    std::string value(start, size);
    lua_pop(L_, 1);

    // Receivers refuse a whole message for one text that isn't UTF-8.
    const bool mustBeUtf8 = isText && field->file()->syntax() == FileDescriptor::SYNTAX_PROTO3;
    // Bytes fields and the texts of proto2 files pass unchecked.
    if (mustBeUtf8 && !google::protobuf::internal::IsStructurallyValidUTF8(value)) {
      fail(field, "text is not UTF-8");
    }
    return value;
  }

  void failKind(const FieldDescriptor* field, const std::string& wanted) const {
    fail(field, wanted + " expected, got " + luaL_typename(L_, -1));
  }

  // Never returns, since luaL_error leaves the running C function. The checks above rely on this
  // and go on as if they had passed.
  void fail(const FieldDescriptor* field, const std::string& what) const {
    luaL_error(L_, "pb.encode: %s: %s", field->full_name().c_str(), what.c_str());
  }

  lua_State* L_;
  // The level of the message being filled, counted from 1.
  int depth_ = 1;
};

int encode(lua_State* L) {
  const auto message = newMessage(L);
  luaL_checktype(L, 2, LUA_TTABLE);
  // Drops extra arguments, so that the table is on top, where fill expects it.
  lua_settop(L, 2);
  Encoder(L).fill(*message);

  const char* type = lua_tostring(L, 1);
  // Parts of the message may lack required fields until everything is filled, so this is checked
  // once at the end, and the error can name them all.
  if (!message->IsInitialized()) {
    const std::string missing = message->InitializationErrorString();
    return luaL_error(L, "pb.encode: %s: required but missing: %s", type, missing.c_str());
  }
  std::string bytes;
  // Protobuf can't serialize a message of 2 GiB or more.
  if (!message->SerializeToString(&bytes)) {
    return luaL_error(L, "pb.encode: %s: the message is too large", type);
  }
  lua_pushlstring(L, bytes.data(), bytes.size());
  return 1;
}

// Decoding of messages to Lua tables

void pushMessage(lua_State* L, const Message& message);

// Pushes the value of a single field, or the one at `index` (from 0) of a repeated field.
void pushValue(lua_State* L, const Message& message, const FieldDescriptor* field, int index = 0) {
  const Reflection* from = message.GetReflection();
  const bool many = field->is_repeated();
  // Picks the getter for a single or a repeated field; for a single one the index is ignored.
  auto read = [&]<class T>(T (Reflection::*one)(const Message&, const FieldDescriptor*) const,
                           T (Reflection::*of)(const Message&, const FieldDescriptor*, int) const) {
    return many ? (from->*of)(message, field, index) : (from->*one)(message, field);
  };
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return lua_pushinteger(L, read(&Reflection::GetInt32, &Reflection::GetRepeatedInt32));
    case FieldDescriptor::CPPTYPE_UINT32:
      return lua_pushinteger(L, read(&Reflection::GetUInt32, &Reflection::GetRepeatedUInt32));
    case FieldDescriptor::CPPTYPE_INT64:
      return lua_pushinteger(L, read(&Reflection::GetInt64, &Reflection::GetRepeatedInt64));
    // Values from 2^63 up come out negative, the reverse of what put accepts.
    case FieldDescriptor::CPPTYPE_UINT64:
      return lua_pushinteger(L, static_cast<lua_Integer>(
                                    read(&Reflection::GetUInt64, &Reflection::GetRepeatedUInt64)));
    case FieldDescriptor::CPPTYPE_ENUM:
      return lua_pushinteger(L, read(&Reflection::GetEnumValue, &Reflection::GetRepeatedEnumValue));
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return lua_pushnumber(L, read(&Reflection::GetDouble, &Reflection::GetRepeatedDouble));
    case FieldDescriptor::CPPTYPE_FLOAT:
      return lua_pushnumber(L, read(&Reflection::GetFloat, &Reflection::GetRepeatedFloat));
    case FieldDescriptor::CPPTYPE_BOOL:
      return lua_pushboolean(L, read(&Reflection::GetBool, &Reflection::GetRepeatedBool));
    case FieldDescriptor::CPPTYPE_STRING: {
      const std::string value = read(&Reflection::GetString, &Reflection::GetRepeatedString);
      lua_pushlstring(L, value.data(), value.size());
      return;
    }
    // Recurses without counting the depth, as protobuf's parser has already refused bytes that are
    // nested too deeply.
    case FieldDescriptor::CPPTYPE_MESSAGE:
      return pushMessage(L, many ? from->GetRepeatedMessage(message, field, index)
                                 : from->GetMessage(message, field));
  }
}

// Protobuf counts from 0 and Lua from 1. An empty field gives an empty table, not nil.
void pushList(lua_State* L, const Message& message, const FieldDescriptor* field) {
  const int size = message.GetReflection()->FieldSize(message, field);
  lua_createtable(L, size, 0);
  for (int i = 0; i < size; ++i) {
    pushValue(L, message, field, i);
    lua_rawseti(L, -2, i + 1);
  }
}

void pushMap(lua_State* L, const Message& message, const FieldDescriptor* field) {
  const Reflection* from = message.GetReflection();
  const int size = from->FieldSize(message, field);
  lua_createtable(L, 0, size);
  for (int i = 0; i < size; ++i) {
    const Message& entry = from->GetRepeatedMessage(message, field, i);
    pushValue(L, entry, field->message_type()->map_key());
    // A value that the entry lacks reads as its default, for a message type a table of defaults.
    // So nil never drops a key from the result.
    pushValue(L, entry, field->message_type()->map_value());
    lua_rawset(L, -3);
  }
}

// Only messages and members of a real oneof can be nil. An unset proto3 optional scalar isn't
// among them: an int32 reads as 0, the same as one set to 0.
bool readsAsNil(const Message& message, const FieldDescriptor* field) {
  const bool mayBeNil =
      field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE || field->real_containing_oneof();
  return mayBeNil && !message.GetReflection()->HasField(message, field);
}

void pushMessage(lua_State* L, const Message& message) {
  luaL_checkstack(L, 8, "pb.decode");
  const Descriptor* type = message.GetDescriptor();
  lua_createtable(L, 0, type->field_count());
  for (int i = 0; i < type->field_count(); ++i) {
    const FieldDescriptor* field = type->field(i);
    if (field->is_map()) {
      pushMap(L, message, field);
    } else if (field->is_repeated()) {
      pushList(L, message, field);
    } else if (readsAsNil(message, field)) {
      // Nothing was pushed for this field, so lua_setfield below must be skipped, or it would take
      // the table itself for the value.
      continue;
    } else {
      pushValue(L, message, field);
    }
    lua_setfield(L, -2, field->name().c_str());
  }
}

// The second argument must be a string, which parse checks. Missing required fields raise no error
// here, unlike in encode.
int decode(lua_State* L) {
  const auto message = newMessage(L);
  if (!parse(L, 2, *message)) {
    return luaL_error(L, "pb.decode: the bytes are no sound '%s'", lua_tostring(L, 1));
  }
  pushMessage(L, *message);
  return 1;
}

}  // namespace

// Each call makes a new module table with message types of its own, so types loaded through one
// are unknown to another.
int open(lua_State* L) {
  const luaL_Reg functions[] = {
      {"load", load}, {"encode", encode}, {"decode", decode}, {nullptr, nullptr}};
  luaL_newlibtable(L, functions);

  // The holder starts empty and gets its finalizer before the types are made. A Lua error in
  // between thus leaves nothing unfreed.
  auto* holder = new (lua_newuserdata(L, sizeof(TypesHolder))) TypesHolder;
  lua_createtable(L, 0, 1);
  lua_pushcfunction(L, freeTypes);
  lua_setfield(L, -2, "__gc");
  lua_setmetatable(L, -2);
  *holder = std::make_unique<Types>();

  // Pops the holder and makes it the upvalue of all three functions, which keeps it alive as long
  // as one of them is. The module table is left on top.
  luaL_setfuncs(L, functions, 1);
  return 1;
}

}  // namespace pb

int openPbModule(lua_State* L) { return pb::open(L); }

}  // namespace client::lua
