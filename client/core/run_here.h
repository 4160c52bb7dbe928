#pragma once
#include "client/core/module_manager.h"

namespace client {

// For modules that any place may need, though only some lead them. One that is asked for something that takes
// frames calls this, and runs from then on, until the present scene ends (BigWorldManager::RunHere).
void RunHere(IModuel& module);

}  // namespace client
