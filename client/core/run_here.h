#pragma once
#include "client/core/module_manager.h"

namespace client {

// For modules that any place may need, though only some lead them: whoever is asked for something that takes
// frames calls this, and runs from then on. It ends with the present scene (BigWorldManager::RunHere).
void RunHere(IModuel& module);

}  // namespace client
