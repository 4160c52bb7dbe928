/*
 * Copies rows from the Lua rules into `rows`, keyed by their first number; kinds already there
 * keep theirs, and no answer adds nothing.
 */
#include "client/battle/armies/arena_rows.h"

#include "client/core/lua_manager.h"

namespace client {

void AskArenas(const std::string& function, ArenaRows& rows) {
  using Answer = std::vector<std::vector<int>>;
  const Answer answer = LuaManager::Instance()->Ask<Answer>(function).value_or(Answer());
  for (const std::vector<int>& row : answer) {
    if (!row.empty()) rows.try_emplace(row[0], row);
  }
}

}  // namespace client
