/*
 * Wraps a sheet's pixels in a cairo surface without copying them, and scales one sheet onto
 * another through two such surfaces.
 */
#include "engine/painting/cairo_sheet.h"

namespace engine {

cairo_surface_t* surfaceOf(const Sheet& sheet) {
  auto* pixels = reinterpret_cast<unsigned char*>(const_cast<Sheet&>(sheet).pixels());
  constexpr int pixelBytes = sizeof(Sheet::Pixel);
  return cairo_image_surface_create_for_data(pixels, CAIRO_FORMAT_ARGB32, sheet.size.x,
                                             sheet.size.y, sheet.size.x * pixelBytes);
}

void copy(const Sheet& from, Sheet& to) {
  cairo_surface_t *source = surfaceOf(from), *target = surfaceOf(to);
  cairo_t* cairo = cairo_create(target);
  auto part = [](int a, int b) { return static_cast<double>(a) / b; };
  // From 100 to 200 pixels wide the scale is 2, so the source just fills the target.
  cairo_scale(cairo, part(to.size.x, from.size.x), part(to.size.y, from.size.y));
  cairo_set_source_surface(cairo, source, 0, 0);
  cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_BILINEAR);
  // Keeps the filter from mixing transparency into the edges.
  cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD);
  // Replaces the target's pixels, alpha included, instead of blending with them.
  cairo_set_operator(cairo, CAIRO_OPERATOR_SOURCE);
  cairo_paint(cairo);
  cairo_destroy(cairo);
  cairo_surface_destroy(source);
  cairo_surface_destroy(target);
}

}  // namespace engine
