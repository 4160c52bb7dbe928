#pragma once
#include "client/core/module_manager.h"

namespace client {

// Runs a module until the present scene ends (BigWorldManager::RunHere). Some modules are needed in
// any scene, though only some scenes run them: such a module calls this when it is asked for
// something that takes several frames.
void RunHere(IModuel& module);

}  // namespace client
