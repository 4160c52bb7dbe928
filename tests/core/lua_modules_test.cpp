/*
 * Checks the JSON and protobuf modules that Lua scripts load, by running small Lua chunks in a
 * fresh state and comparing what they return as text. A chunk goes through run, which turns its
 * result or its error message into one string, so successes and failures are checked alike. Binary
 * input goes in through setGlobal. The protobuf tests build file descriptors in C++, serialize
 * them into a set and hand that to pb.load; this must come before messages are encoded or decoded,
 * and a file must come after the ones it imports.
 */
#include <google/protobuf/descriptor.pb.h>
#include <gtest/gtest.h>

#include <lua.hpp>
#include <memory>
#include <string>

#include "client/core/lua/json_module.h"
#include "client/core/lua/pb_module.h"

namespace {

using google::protobuf::DescriptorProto;
using google::protobuf::FieldDescriptorProto;
using google::protobuf::FileDescriptorProto;
using google::protobuf::FileDescriptorSet;

// A Lua state that can require both modules; they also stand in the globals `json` and `pb`.
class LuaModules : public testing::Test {
 protected:
  // require looks into the registry's _PRELOAD table before it searches for files, so openers that
  // stand there are found under these names without a module on disk.
  LuaModules() {
    luaL_openlibs(L);
    luaL_getsubtable(L, LUA_REGISTRYINDEX, "_PRELOAD");
    lua_pushcfunction(L, client::lua::openJsonModule);
    lua_setfield(L, -2, "rapidjson");
    lua_pushcfunction(L, client::lua::openPbModule);
    lua_setfield(L, -2, "pb");
    lua_pop(L, 1);
    run("json = require 'rapidjson'  pb = require 'pb'");
  }

  // What the chunk returns as text, or "error: " and the message.
  std::string run(const std::string& chunk) {
    // A chunk that doesn't compile leaves its message on the stack, and || then skips the call.
    // One result is asked for, so a chunk that returns nothing gives "nil". c_str() is read up to
    // the first zero byte, which is why zero bytes inside chunks are written as Lua escapes.
    const bool failed = luaL_loadstring(L, chunk.c_str()) || lua_pcall(L, 0, 1, 0);
    size_t size = 0;
    // The returned text belongs to a string on the Lua stack, so it must be copied before the
    // stack is cleared. The length keeps zero bytes in the result.
    const char* text = luaL_tolstring(L, -1, &size);
    std::string result(text, size);
    lua_settop(L, 0);
    return failed ? "error: " + result : result;
  }

  void setGlobal(const char* name, const std::string& bytes) {
    // The length is passed along because serialized messages may contain zero bytes.
    lua_pushlstring(L, bytes.data(), bytes.size());
    lua_setglobal(L, name);
  }

  // Members are initialized in the order of their declaration, so state_ must stand before L,
  // which reads it.
  std::unique_ptr<lua_State, decltype(&lua_close)> state_{luaL_newstate(), lua_close};
  lua_State* L = state_.get();
};

struct Case {
  const char* chunk;
  const char* result;  // expected result; for a failure a part of the message
};

TEST_F(LuaModules, JsonWritesValues) {
  // A table is written as an array if its keys are just 1 to n. A gap, as in {1, nil, 3}, or a
  // text key beside the numbers makes it an object. Integer keys then come first, in order of
  // number: 2 stands before 10, though "10" would sort first as text. An empty table is an object
  // unless json.array marks it.
  const Case cases[] = {
      {"{}", "{}"},
      {"json.array({})", "[]"},
      {"{1, 2.0, 'x', true, json.null}", R"([1,2.0,"x",true,null])"},
      {"{[2] = 'b', [10] = 'c', z = 1, a = {}}", R"({"2":"b","10":"c","a":{},"z":1})"},
      {"{1, 2, n = 2}", R"({"1":1,"2":2,"n":2})"},
      {"{1, nil, 3}", R"({"1":1,"3":3})"},
      {"math.mininteger", "-9223372036854775808"},
      {"0.1", "0.1"},
      {"'\\0\"\\n\u00e9'", "\"\\u0000\\\"\\n\u00e9\""},
      {"nil", "null"},
  };
  for (const auto& [value, text] : cases) {
    EXPECT_EQ(run(std::string("return json.encode(") + value + ")"), text) << value;
  }
}

TEST_F(LuaModules, JsonReadsWhatItWrote) {
  // These come back unchanged only if decoding keeps [] apart from {}, null at its place in an
  // array, and integers apart from floats. 9223372036854775807 is the largest Lua integer; a
  // detour through a double would round it.
  const char* texts[] = {
      R"({"a":[],"b":{},"c":[[1],[2.5,null]],"d":9223372036854775807})",
      R"([{"id":-1,"t":"\u0000x"},false])",
      "1.0",
      "null",
  };
  for (const char* text : texts) {
    setGlobal("text", text);
    EXPECT_EQ(run("return json.encode(json.decode(text))"), text);
  }
  EXPECT_EQ(run("return math.type(json.decode('[12]')[1])"), "integer");
  // 2^64 - 1 doesn't fit into a signed 64-bit integer, so it is read as a float. The text is that
  // float rounded to 14 digits, of which the last is a dropped zero.
  EXPECT_EQ(run("return json.decode('18446744073709551615')"), "1.844674407371e+19");
  EXPECT_EQ(run("return json.decode('0.' .. ('0'):rep(100))"), "0.0");
  // The text ends in half a character.
  EXPECT_EQ(run(R"(return json.decode('["a\\ud83d"]')[1])"), "a\uFFFD");
}

TEST_F(LuaModules, JsonNamesWhatIsWrong) {
  // The encoder names the path to the bad value: a[2].b is field b in the second element of a.
  // Syntax errors in decoding give a byte offset: '[1, 2' has five bytes, so offset 5 is its end.
  // In the case with the zero byte, Lua takes the three digits 000 as one escape, so the text is
  // 1, a zero byte and 2.
  const Case cases[] = {
      {"json.encode({a = {1, {b = print}}})", "can't write a function (at a[2].b)"},
      {"json.encode({x = 0/0})", "not a number (at x)"},
      {"json.encode(-math.huge)", "infinite"},
      {"json.encode({[1.5] = 1})", "a key is neither integer nor text"},
      {"json.encode({s = '\\xff'})", "text is not UTF-8 (at s)"},
      {"json.encode('cut off \\xf0')", "text is not UTF-8"},
      {"json.encode(json.array({1, x = 2}))", "an array has gaps"},
      {"(function() local t = {} t.me = {t} return json.encode(t) end)()", "contains itself"},
      {"(function() local t = {} for i = 1, 1000 do t = {t} end return json.encode(t) end)()",
       "nested too deeply"},
      {"json.decode(('['):rep(100000))", "Nested too deeply"},
      {"json.decode('[1, 2')", "(at offset 5)"},
      {"json.decode('')", "empty"},
      {"json.decode('[9e308]')", "too big"},
      {"json.decode('1 2')", "(at offset 2)"},
      {"json.decode('1\\0002')", "Zero byte"},
      {"json.decode('\"\\xff\"')", "Invalid encoding"},
      {"json.decode({})", "string expected"},
  };
  for (const auto& [call, message] : cases) {
    // The prefix is checked apart from the message, so a call that succeeds and returns a similar
    // text doesn't pass.
    const std::string result = run(std::string("return ") + call);
    EXPECT_TRUE(result.starts_with("error: ")) << call;
    EXPECT_NE(result.find(message), std::string::npos) << call << " gave " << result;
  }
}

// Only a table that contains itself is refused. Here t is complete before it comes up again, so it
// is simply written a second time.
TEST_F(LuaModules, JsonTableMayStandTwice) {
  EXPECT_EQ(run("local t = {1} return json.encode({t, t})"), "[[1],[1]]");
}

// The new field is already counted when its number is set, so fields are numbered from 1 in the
// order of the calls. Moving a call changes the wire format, and with it the byte strings that the
// tests spell out.
FieldDescriptorProto* addField(DescriptorProto* message, const std::string& name,
                               FieldDescriptorProto::Type type, const std::string& typeName = "") {
  auto* field = message->add_field();
  field->set_name(name);
  field->set_number(message->field_size());
  field->set_type(type);
  field->set_label(FieldDescriptorProto::LABEL_OPTIONAL);
  if (!typeName.empty()) field->set_type_name(typeName);
  return field;
}

FileDescriptorProto newFile(const std::string& name) {
  FileDescriptorProto file;
  file.set_name(name);
  file.set_package("game");
  file.set_syntax("proto3");
  return file;
}

FileDescriptorProto itemFile() {
  auto file = newFile("item.proto");
  auto* item = file.add_message_type();
  item->set_name("Item");
  // id has an explicit json_name, the same that protobuf derives by itself, while inner leaves it
  // out. Loading the file twice thus covers both forms.
  addField(item, "id", FieldDescriptorProto::TYPE_INT64)->set_json_name("id");
  // Item refers to itself, which lets tests nest messages as deeply as they like. The leading dot
  // marks the type name as fully qualified.
  addField(item, "inner", FieldDescriptorProto::TYPE_MESSAGE, ".game.Item");
  return file;
}

// On the wire a map is a repeated message with the key as field 1 and the value as field 2, so key
// must be added first. Protobuf demands that the entry is named after the field, as in counts and
// CountsEntry. The type name below is fixed to game.Player, so message must be that type.
void addMap(DescriptorProto* message, const std::string& name, const std::string& entryName,
            FieldDescriptorProto::Type key, FieldDescriptorProto::Type value,
            const std::string& valueType = "") {
  auto* entry = message->add_nested_type();
  entry->set_name(entryName);
  entry->mutable_options()->set_map_entry(true);
  addField(entry, "key", key);
  addField(entry, "value", value, valueType);
  addField(message, name, FieldDescriptorProto::TYPE_MESSAGE, ".game.Player." + entryName)
      ->set_label(FieldDescriptorProto::LABEL_REPEATED);
}

FileDescriptorProto playerFile() {
  auto file = newFile("player.proto");
  file.add_dependency("item.proto");

  auto* color = file.add_enum_type();
  color->set_name("Color");
  for (const char* name : {"RED", "GREEN"}) {
    auto* value = color->add_value();
    value->set_name(name);
    // The value is already counted here, so RED gets 0 and GREEN gets 1. Proto3 demands that the
    // first value is 0.
    value->set_number(color->value_size() - 1);
  }

  auto* player = file.add_message_type();
  player->set_name("Player");
  // The order gives the numbers that appear in raw bytes below: uid is 1, name is 7, counts is 13
  // and gear is 14.
  addField(player, "uid", FieldDescriptorProto::TYPE_UINT64);
  addField(player, "level", FieldDescriptorProto::TYPE_INT32);
  addField(player, "flags", FieldDescriptorProto::TYPE_FIXED32);
  addField(player, "speed", FieldDescriptorProto::TYPE_FLOAT);
  addField(player, "wealth", FieldDescriptorProto::TYPE_DOUBLE);
  addField(player, "online", FieldDescriptorProto::TYPE_BOOL);
  addField(player, "name", FieldDescriptorProto::TYPE_STRING);
  addField(player, "raw", FieldDescriptorProto::TYPE_BYTES);
  addField(player, "color", FieldDescriptorProto::TYPE_ENUM, ".game.Color");
  addField(player, "weapon", FieldDescriptorProto::TYPE_MESSAGE, ".game.Item");
  addField(player, "scores", FieldDescriptorProto::TYPE_SINT32)
      ->set_label(FieldDescriptorProto::LABEL_REPEATED);
  addField(player, "bag", FieldDescriptorProto::TYPE_MESSAGE, ".game.Item")
      ->set_label(FieldDescriptorProto::LABEL_REPEATED);
  addMap(player, "counts", "CountsEntry", FieldDescriptorProto::TYPE_INT64,
         FieldDescriptorProto::TYPE_STRING);
  addMap(player, "gear", "GearEntry", FieldDescriptorProto::TYPE_STRING,
         FieldDescriptorProto::TYPE_MESSAGE, ".game.Item");
  // city and enemy both point to this declaration by index 0, so a message can hold only one of
  // them.
  player->add_oneof_decl()->set_name("target");
  addField(player, "city", FieldDescriptorProto::TYPE_INT32)->set_oneof_index(0);
  addField(player, "enemy", FieldDescriptorProto::TYPE_STRING)->set_oneof_index(0);
  return file;
}

// The files keep their order in the set. List a file after its imports, as with item.proto before
// player.proto.
std::string setOf(std::initializer_list<FileDescriptorProto> files) {
  FileDescriptorSet set;
  for (const auto& file : files) *set.add_file() = file;
  return set.SerializeAsString();
}

class PbModule : public LuaModules {
 protected:
  PbModule() {
    setGlobal("types", setOf({itemFile(), playerFile()}));
    // ASSERT_EQ returns from the function it stands in, which a constructor doesn't allow. The
    // result is therefore kept, and SetUp checks it; if it fails there, the test body is skipped.
    loaded_ = run("pb.load(types)");
  }
  void SetUp() override { ASSERT_EQ(loaded_, "nil"); }

  std::string loaded_;
};

// uid = -1 travels as 2^64 - 1 and comes back as -1, since Lua integers are signed. raw is
// compared in Lua and then removed, because JSON refuses the byte 0xff. An empty enemy survives,
// since a member of a oneof records that it was set. The absent inner of an empty Item stays
// absent, while its id reads as 0.
TEST_F(PbModule, RoundTripKeepsEveryKind) {
  // The result is compared as JSON, whose order is steady.
  EXPECT_EQ(run(R"(
    local bytes = pb.encode("game.Player", {
      uid = -1, level = -5, flags = 0xffffffff, speed = 1.5, wealth = 0.1, online = true,
      name = 77, raw = "\0\xff", color = 1, weapon = { id = 1 << 62, inner = {} },
      scores = { 3, -4 }, bag = { { id = 1 }, {} }, counts = { [5] = "five", [-6] = "six" },
      gear = { head = { id = 9 }, hand = {} }, enemy = "", unknown = print,
    })
    local player = pb.decode("game.Player", bytes)
    assert(player.raw == "\0\xff")
    player.raw = nil
    return json.encode(player))"),
            R"({"bag":[{"id":1},{"id":0}],"color":1,"counts":{"-6":"six","5":"five"},)"
            R"("enemy":"","flags":4294967295,"gear":{"hand":{"id":0},"head":{"id":9}},)"
            R"("level":-5,"name":"77","online":true,"scores":[3,-4],"speed":1.5,"uid":-1,)"
            R"("wealth":0.1,"weapon":{"id":4611686018427387904,"inner":{"id":0}}})");
}

// The bytes a0 06 hold 32 + 6 * 128 = 800, which is field 100 with wire type 0, and 07 is its
// value. 72 is 14 * 8 + 2, so gear follows with three bytes that hold just the key "k". Scalars
// read as their defaults and repeated fields as empty tables, but weapon and the oneof members
// stay absent.
TEST_F(PbModule, MissingFieldsReadAsDefaultsAndUnknownOnesAreSkipped) {
  // Field 100, a varint, is known to nobody; field 14 is a map entry with a key and no value.
  EXPECT_EQ(run(R"(return json.encode(pb.decode("game.Player", "\xa0\x06\x07\x72\x03\x0a\x01k")))"),
            R"({"bag":{},"color":0,"counts":{},"flags":0,"gear":{"k":{"id":0}},"level":0,)"
            R"("name":"","online":false,"raw":"","scores":{},"speed":0.0,"uid":0,"wealth":0.0})");
}

// The chunk replaces the global print to collect what the module reports, and cuts off what stands
// before "pb". A second report would add a second line to the joined text.
TEST_F(PbModule, TellsOnceOfAFieldThatTheTypeLacks) {
  EXPECT_EQ(run(R"(
    local told = {}
    function print(line) table.insert(told, line:match("pb.*")) end
    for _ = 1, 2 do pb.encode("game.Player", { weapon = { idd = 1 } }) end
    return table.concat(told, "\n"))"),
            "pb.encode: game.Item has no field 'idd'");
}

TEST_F(PbModule, MapsAreWrittenInSteadyOrder) {
  // Each entry starts with 6a, which is 13 * 8 + 2, and the length 05; then come 08 with the key
  // and 12 01 with the one-letter value. The expected literal is split because a and b are hex
  // digits, which C++ would take into the escape before them.
  EXPECT_EQ(run(R"(return pb.encode("game.Player", { counts = { [2] = "b", [1] = "a" } }))"),
            "\x6a\x05\x08\x01\x12\x01"
            "a\x6a\x05\x08\x02\x12\x01"
            "b");
}

TEST_F(PbModule, NamesWhatIsWrong) {
  // 1 << 31 is 2147483648, one more than an int32 holds. The bytes 3a 05 announce five bytes for
  // field 7, but only two follow. An error inside a nested message names the innermost type, so a
  // bad id in bag is reported as game.Item.id.
  const Case cases[] = {
      {"pb.encode('game.Nobody', {})", "unknown message type 'game.Nobody'"},
      {"pb.encode('game.Player', { level = {} })", "game.Player.level: an integer expected"},
      {"pb.encode('game.Player', { level = '5' })", "game.Player.level: an integer expected"},
      {"pb.encode('game.Player', { level = 1 << 31 })", "game.Player.level: number out of range"},
      {"pb.encode('game.Player', { flags = -1 })", "game.Player.flags: number out of range"},
      {"pb.encode('game.Player', { uid = 1.5 })", "game.Player.uid: number is not"},
      {"pb.encode('game.Player', { speed = 1e300 })", "game.Player.speed: number out of range"},
      {"pb.encode('game.Player', { online = 1 })", "game.Player.online: a boolean expected"},
      {"pb.encode('game.Player', { name = '\\xff' })", "game.Player.name: text is not UTF-8"},
      {"pb.encode('game.Player', { raw = 5 })", "game.Player.raw: a string expected"},
      {"pb.encode('game.Player', { weapon = 5 })", "game.Player.weapon: a table expected"},
      {"pb.encode('game.Player', { bag = { { id = 'x' } } })", "game.Item.id: an integer"},
      {"pb.encode('game.Player', { scores = 5 })", "game.Player.scores: a table expected"},
      {"pb.encode('game.Player', { counts = { x = 'y' } })", "game.Player.CountsEntry.key: an int"},
      {"pb.encode('game.Player', { city = 1, enemy = 'x' })", "game.Player.enemy: another member"},
      {"(function() local t = {} t.inner = t return pb.encode('game.Item', t) end)()",
       "game.Item.inner: tables are nested too deeply"},
      {"pb.decode('game.Player', '\\x3a\\x05ab')", "no sound 'game.Player'"},
      {"pb.load('\\x3a\\x05ab')", "damaged"},
  };
  for (const auto& [call, message] : cases) {
    const std::string result = run(std::string("return ") + call);
    EXPECT_TRUE(result.starts_with("error: ")) << call;
    EXPECT_NE(result.find(message), std::string::npos) << call << " gave " << result;
  }
}

// The loop wraps the item once more until encoding fails, and deepest keeps the last bytes that
// worked. Decoding them must succeed, so the encoder's depth limit may not exceed the decoder's.
TEST_F(PbModule, DeepestTableThatIsWrittenCanBeRead) {
  EXPECT_EQ(run(R"(
    local item, deepest = {}
    while true do
      local fine, bytes = pcall(pb.encode, "game.Item", item)
      if not fine then break end
      item, deepest = { inner = item }, bytes
    end
    return pb.decode("game.Item", deepest).inner.id)"),
            "0");
}

// The changed set has the same file name as item.proto but another message name. Loading equal
// content again is accepted; other content under a known name is refused. The player set also
// loads after its first failure, so a failed load leaves nothing behind that blocks it.
TEST_F(LuaModules, PbLoadsSetsThatBuildOnEachOther) {
  setGlobal("item", setOf({itemFile()}));
  setGlobal("player", setOf({playerFile()}));
  auto changed = itemFile();
  changed.mutable_message_type(0)->set_name("Thing");
  setGlobal("changed", setOf({changed}));

  EXPECT_NE(run("pb.load(player)").find("\"item.proto\" has not been loaded"), std::string::npos);
  EXPECT_EQ(run("pb.load(item) pb.load(player) pb.load(item)"), "nil");
  EXPECT_EQ(run("return pb.decode('game.Player', '').level"), "0");
  EXPECT_NE(run("pb.load(changed)").find("already loaded with other content"), std::string::npos);
}

// Lua runs finalizers in the reverse order in which objects were marked for them. keep is marked
// before the pb module opens, so its finalizer runs after those of the module. A call at that
// point must raise an error that speaks of closing, not use state that is gone.
TEST(PbModuleAtTheEnd, FinalizersMayStillCallIt) {
  lua_State* L = luaL_newstate();
  luaL_openlibs(L);
  lua_pushcfunction(L, [](lua_State* L) {  // the oldest object, which Lua finalizes last
    lua_getglobal(L, "pb");
    lua_getfield(L, -1, "decode");
    lua_pushliteral(L, "game.Item");
    lua_pushliteral(L, "");
    // The error is caught here so that its message can be checked inside the finalizer.
    EXPECT_NE(lua_pcall(L, 2, 0, 0), LUA_OK);
    EXPECT_NE(std::string(lua_tostring(L, -1)).find("closing"), std::string::npos);
    return 0;
  });
  lua_setglobal(L, "atEnd");
  // The metatable must hold __gc when setmetatable is called, or Lua doesn't mark the object for
  // finalization. That is why atEnd is set first.
  ASSERT_EQ(luaL_dostring(L, "keep = setmetatable({}, { __gc = atEnd })"), LUA_OK);
  client::lua::openPbModule(L);
  lua_setglobal(L, "pb");
  lua_close(L);
}

}  // namespace
