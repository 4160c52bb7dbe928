#pragma once
#include <cairo/cairo.h>

#include "engine/painting/sheet.h"

namespace engine {

// The same pixels for cairo, as long as the sheet lives. Whoever gets it destroys it.
cairo_surface_t* surfaceOf(const Sheet& sheet);

// All of one sheet over another one, which may be smaller or larger.
void copy(const Sheet& from, Sheet& to);

}  // namespace engine
