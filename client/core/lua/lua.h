#pragma once

// The line that opens a method of a client class. It shows the method to Lua and lets Lua replace
// it. For now it does neither.
namespace client::lua {
template <class... T>
void unused(const T&...) {}
}  // namespace client::lua

#define LUA_METHOD(Name, ...) ::client::lua::unused(__VA_ARGS__)
#define LUA_METHOD_N(Number, Name, ...) ::client::lua::unused(__VA_ARGS__)
#define LUA_STATIC(Class, Name, ...) ::client::lua::unused(__VA_ARGS__)
#define LUA_STATIC_N(Number, Class, Name, ...) ::client::lua::unused(__VA_ARGS__)
#define LUA_CONSTRUCTOR(Class, ...) ::client::lua::unused(__VA_ARGS__)
#define LUA_CONSTRUCTOR_N(Number, Class, ...) ::client::lua::unused(__VA_ARGS__)
#define LUA_GET(Name) ::client::lua::unused()
#define LUA_SET(Name, value) ::client::lua::unused(value)
#define LUA_STATIC_GET(Class, Name) ::client::lua::unused()
#define LUA_STATIC_SET(Class, Name, value) ::client::lua::unused(value)
#define LUA_ROUTINE(Name, ...) ::client::lua::unused(__VA_ARGS__)
#define LUA_EXTENSION(Class, Name, ...) ::client::lua::unused(__VA_ARGS__)
