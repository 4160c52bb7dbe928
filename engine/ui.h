#pragma once
#include "engine/transform.h"

namespace engine {

// Tests that the game can put into the user interface. An empty one lets everything through.
using UiTest = bool (*)(const Ref<Transform>& place);

// Whether a layout group places this child.
inline UiTest CheckUiLayoutActive = nullptr;
// Whether pointers reach the graphics of this canvas.
inline UiTest CheckCanvasGaycastActive = nullptr;

}  // namespace engine
