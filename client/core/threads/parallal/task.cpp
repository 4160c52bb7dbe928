/*
 * Gives both steps an empty body, so a subclass overrides only what it needs.
 */
#include "client/core/threads/parallal/task.h"

namespace client::Parallal {

Task::Task() { LUA_CONSTRUCTOR(Task); }

void Task::Execute() { LUA_METHOD(Execute); }

void Task::OnFinish() { LUA_METHOD(OnFinish); }

}  // namespace client::Parallal
