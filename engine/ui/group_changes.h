#pragma once

namespace engine {

// A canvas group that is switched off or on tells none of the controls below it. So some of them are asked in
// each frame whether they still answer, and show it.
void showGroupChanges();

}  // namespace engine
