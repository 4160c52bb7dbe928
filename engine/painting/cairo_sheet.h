#pragma once
#include <cairo/cairo.h>

#include "engine/painting/sheet.h"

namespace engine {

// Lets cairo paint on the pixels of a sheet, as long as the sheet lives. Whoever gets the
// surface destroys it.
cairo_surface_t* surfaceOf(const Sheet& sheet);

// Copies all of one sheet over another one, which may be smaller or larger.
void copy(const Sheet& from, Sheet& to);

}  // namespace engine
