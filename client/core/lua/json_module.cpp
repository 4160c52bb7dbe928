#include "client/core/lua/json_module.h"

#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <cmath>
#include <lua.hpp>
#include <string>
#include <vector>

#include "client/core/lua/table_keys.h"
#include "engine/base/json.h"

namespace client::lua {
namespace {

constexpr size_t maxDepth = 200;

// The metatable that marks arrays, which all functions of the module share.
constexpr int arrayMark = lua_upvalueindex(1);

bool isMarkedArray(lua_State* L, int table) {
  if (!lua_getmetatable(L, table)) return false;
  const bool marked = lua_rawequal(L, -1, arrayMark);
  lua_pop(L, 1);
  return marked;
}

// Whether the keys of a table are exactly 1 to n.
bool isSequence(lua_State* L, int table) {
  table = lua_absindex(L, table);
  const lua_Integer length = lua_rawlen(L, table);
  lua_Integer keys = 0;
  for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) {
    const lua_Integer key = lua_isinteger(L, -2) ? lua_tointeger(L, -2) : 0;
    if (key < 1 || key > length) {
      lua_pop(L, 2);
      return false;
    }
    ++keys;
  }
  return keys == length;
}

// Whether a text is valid UTF-8. The JSON writer's own check reads past a text that ends within a
// character.
bool isUtf8(std::string_view text) {
  struct Nowhere {
    void Put(char) {}
  } nowhere;
  rapidjson::MemoryStream in(text.data(), text.size());
  while (in.Tell() < text.size()) {
    if (!rapidjson::UTF8<>::Validate(in, nowhere)) return false;
  }
  return true;
}

class Encoder {
 public:
  explicit Encoder(lua_State* L) : L_(L) {}

  // Writes the value on top of the stack, and leaves it there.
  void write() {
    switch (lua_type(L_, -1)) {
      case LUA_TNIL: writer_.Null(); return;
      case LUA_TBOOLEAN: writer_.Bool(lua_toboolean(L_, -1)); return;
      case LUA_TNUMBER: return writeNumber();
      case LUA_TSTRING: return writeText();
      case LUA_TTABLE: return writeTable();
      case LUA_TLIGHTUSERDATA:
        if (lua_touserdata(L_, -1)) break;
        writer_.Null();
        return;
    }
    fail(std::string("can't write a ") + luaL_typename(L_, -1));
  }

  void pushText() const { lua_pushlstring(L_, text_.GetString(), text_.GetSize()); }

 private:
  struct Level {
    const void* table;
    TableKey key;  // the key of the value that is being written
  };

  void writeNumber() {
    if (lua_isinteger(L_, -1)) {
      writer_.Int64(lua_tointeger(L_, -1));
      return;
    }
    const double number = lua_tonumber(L_, -1);
    if (!std::isfinite(number)) fail("can't write a number that is infinite or not a number");
    writer_.Double(number);
  }

  void writeText() {
    size_t size = 0;
    const char* text = lua_tolstring(L_, -1, &size);
    if (!isUtf8({text, size})) fail("text is not UTF-8");
    writer_.String(text, size);
  }

  void writeTable() {
    const void* table = lua_topointer(L_, -1);
    const auto isThis = [table](const Level& level) { return level.table == table; };
    if (std::any_of(open_.begin(), open_.end(), isThis)) fail("a table contains itself");
    if (open_.size() == maxDepth) fail("tables are nested too deeply");
    luaL_checkstack(L_, 8, "rapidjson.encode");

    const bool marked = isMarkedArray(L_, -1);
    const bool sequence = isSequence(L_, -1);
    if (marked && !sequence) fail("an array has gaps or keys that are no index");
    open_.push_back({table, {}});
    if (marked || (sequence && lua_rawlen(L_, -1) > 0)) {
      writeArray();
    } else {
      writeObject();
    }
    open_.pop_back();
  }

  void writeArray() {
    writer_.StartArray();
    const lua_Integer length = lua_rawlen(L_, -1);
    for (lua_Integer i = 1; i <= length; ++i) writeField(i);
    writer_.EndArray();
  }

  void writeObject() {
    writer_.StartObject();
    for (const TableKey& key : sortedKeys(L_, -1)) {
      writeKey(key);
      writeField(key);
    }
    writer_.EndObject();
  }

  void writeKey(const TableKey& key) {
    if (auto number = std::get_if<long long>(&key)) {
      writer_.Key(std::to_string(*number).c_str());
    } else if (auto text = std::get_if<std::string_view>(&key)) {
      if (!isUtf8(*text)) fail("a key is not UTF-8");
      writer_.Key(text->data(), text->size());
    } else {
      fail("a key is neither integer nor text");
    }
  }

  void writeField(const TableKey& key) {
    open_.back().key = key;
    pushField(L_, -1, key);
    write();
    lua_pop(L_, 1);
  }

  void fail(const std::string& what) const {
    std::string place;
    for (const Level& level : open_) {
      if (auto number = std::get_if<long long>(&level.key)) {
        place += '[' + std::to_string(*number) + ']';
      } else if (auto text = std::get_if<std::string_view>(&level.key)) {
        place.append(place.empty() ? "" : ".").append(*text);
      }
    }
    if (!place.empty()) place = " (at " + place + ')';
    luaL_error(L_, "rapidjson.encode: %s%s", what.c_str(), place.c_str());
  }

  lua_State* L_;
  rapidjson::StringBuffer text_;
  engine::JsonWriter writer_{text_};
  std::vector<Level> open_;
};

// Takes the JSON reader's events and builds the value on the Lua stack: the open tables, outermost
// first, each object followed by the key that waits for its value.
class Decoder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Decoder> {
 public:
  explicit Decoder(lua_State* L) : L_(L) {}

  const char* problem = nullptr;  // why the decoder has stopped the reader

  bool Null() {
    lua_pushlightuserdata(L_, nullptr);
    return store();
  }
  bool Bool(bool value) {
    lua_pushboolean(L_, value);
    return store();
  }
  // Stores a number as Lua's own source text does: an integer that doesn't fit becomes a float. The
  // reader's exact conversion isn't used, since it makes large numbers of long zeros.
  bool RawNumber(const char* text, rapidjson::SizeType, bool) {
    lua_stringtonumber(L_, text);
    return std::isfinite(lua_tonumber(L_, -1)) ? store() : stop("Number too big.");
  }
  bool String(const char* text, rapidjson::SizeType size, bool) {
    lua_pushlstring(L_, text, size);
    return store();
  }

  bool StartObject() { return open(inObject); }
  bool Key(const char* text, rapidjson::SizeType size, bool) {
    lua_pushlstring(L_, text, size);
    return true;
  }
  bool EndObject(rapidjson::SizeType) { return close(); }

  bool StartArray() { return open(0); }
  bool EndArray(rapidjson::SizeType) {
    lua_pushvalue(L_, arrayMark);
    lua_setmetatable(L_, -2);
    return close();
  }

 private:
  static constexpr lua_Integer inObject = -1;

  bool open(lua_Integer length) {
    if (lengths_.size() == maxDepth) return stop("Nested too deeply.");
    luaL_checkstack(L_, 8, "rapidjson.decode");
    lua_newtable(L_);
    lengths_.push_back(length);
    return true;
  }

  bool close() {
    lengths_.pop_back();
    return store();
  }

  // Moves the finished value on top of the stack into the table that it belongs to.
  bool store() {
    if (lengths_.empty()) return true;
    if (lengths_.back() == inObject) {
      lua_rawset(L_, -3);
    } else {
      lua_rawseti(L_, -2, ++lengths_.back());
    }
    return true;
  }

  bool stop(const char* why) {
    problem = why;
    return false;
  }

  lua_State* L_;
  std::vector<lua_Integer> lengths_;  // lengths of the open arrays so far, `inObject` for objects
};

int encode(lua_State* L) {
  luaL_checkany(L, 1);
  lua_settop(L, 1);
  Encoder encoder(L);
  encoder.write();
  encoder.pushText();
  return 1;
}

int decode(lua_State* L) {
  luaL_checktype(L, 1, LUA_TSTRING);
  size_t size = 0;
  const char* text = lua_tolstring(L, 1, &size);
  const auto mended = engine::mendHalfCharacters({text, size});
  if (mended) text = mended->data();  // the mended text is as long as before

  rapidjson::MemoryStream stream(text, size);
  rapidjson::Reader reader;
  Decoder decoder(L);
  constexpr auto flags =
      rapidjson::kParseValidateEncodingFlag | rapidjson::kParseNumbersAsStringsFlag;
  const auto result = reader.Parse<flags>(stream, decoder);

  const char* problem = nullptr;
  size_t offset = result.Offset();
  if (result.Code() == rapidjson::kParseErrorTermination) {
    problem = decoder.problem;
  } else if (result.IsError()) {
    problem = rapidjson::GetParseError_En(result.Code());
  } else if (stream.Tell() != size) {  // the reader takes a zero byte for the end of the text
    problem = "Zero byte after the value.";
    offset = stream.Tell();
  }
  if (!problem) return 1;
  return luaL_error(L, "rapidjson.decode: %s (at offset %I)", problem,
                    static_cast<LUAI_UACINT>(offset));
}

int array(lua_State* L) {
  luaL_checktype(L, 1, LUA_TTABLE);
  lua_settop(L, 1);
  if (isMarkedArray(L, 1)) return 1;
  if (lua_getmetatable(L, 1)) {
    return luaL_error(L, "rapidjson.array: the table has a metatable of its own");
  }
  lua_pushvalue(L, arrayMark);
  lua_setmetatable(L, 1);
  return 1;
}

}  // namespace

int openJsonModule(lua_State* L) {
  const luaL_Reg functions[] = {
      {"encode", encode}, {"decode", decode}, {"array", array}, {nullptr, nullptr}};
  luaL_newlibtable(L, functions);
  lua_newtable(L);  // the metatable that marks arrays
  luaL_setfuncs(L, functions, 1);
  lua_pushlightuserdata(L, nullptr);
  lua_setfield(L, -2, "null");
  return 1;
}

}  // namespace client::lua
