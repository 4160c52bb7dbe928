/*
 * Asks Lua for the numbers of a buff's level and keeps run buffs in step with their stack: DoStart
 * and UpdateStack both go through the virtual ReloadBuff, which hands the stack to LoadConfig as
 * the level.
 */
#include "client/shooter/content/buffs/run_buff.h"

#include "client/core/lua_manager.h"
#include "engine/base/log.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(RunModifier);

std::optional<Args> AskLevel(const std::string& buff, int level, size_t count) {
  std::string function = "ShootRogueBuffConfig.GetShootRoguelikeBuff" + buff + "Config";
  auto answer = LuaManager::Instance()->CallLuaFunc(function, {level});
  // No answer counts as zero numbers given.
  size_t given = answer ? answer->size() : 0;
  if (given >= count) return answer;
  engine::Log::error(function + "(" + std::to_string(level) + ") has " + std::to_string(given) +
                     " of " + std::to_string(count) + " numbers");
  return std::nullopt;
}

void RunBuff::DoStart() {
  LUA_METHOD(DoStart);
  ReloadBuff();
}
void RunBuff::UpdateStack(int add) {
  LUA_METHOD(UpdateStack, add);
  // With a stack of 4, an add of 3 and a maxStack of 5, the level becomes 5.
  stack = std::min(stack + add, buffInfo.maxStack);
  ReloadBuff();
}
void RunBuff::ReloadBuff() {
  LUA_METHOD(ReloadBuff);
  LoadConfig(stack);
}

}  // namespace client::Vorn::ShootingGame
