#include "engine/painting/interface_painter.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <ranges>

#include "engine/graphics/renderer.h"
#include "engine/motion/emitter.h"
#include "engine/painting/cairo_sheet.h"
#include "engine/painting/surface_look.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/text_flow.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_particles.h"

#ifdef __has_feature  // clang's way to tell
#if __has_feature(address_sanitizer)
#define __SANITIZE_ADDRESS__
#endif
#endif
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

namespace engine {
namespace {

constexpr float leastAlpha = 0.02f;
// Height of letters above the lower edge of a line, in font sizes.
constexpr float baseline = 0.25f;

std::string toUtf8(char32_t code) {
  if (code < 0x80) return {static_cast<char>(code)};
  int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;  // how many bytes follow the first one
  std::string text{static_cast<char>((0xff00 >> (more + 1) & 0xff) | code >> 6 * more)};
  while (more-- > 0) text += static_cast<char>(0x80 | (code >> 6 * more & 0x3f));
  return text;
}

// The matrix that takes the first triangle to the second one.
cairo_matrix_t between(const std::array<Vec2, 3>& from, const std::array<Vec2, 3>& to) {
  auto matrix = [](const std::array<Vec2, 3>& corners) {
    Vec2 x = corners[1] - corners[0], y = corners[2] - corners[0];
    return cairo_matrix_t{x.x, x.y, y.x, y.y, corners[0].x, corners[0].y};
  };
  cairo_matrix_t back = matrix(from), there = matrix(to), result;
  if (cairo_matrix_invert(&back) != CAIRO_STATUS_SUCCESS) return there;
  cairo_matrix_multiply(&result, &back, &there);
  return result;
}

// Adds a part of a shape to the path. All parts go the same way round, since others would cancel
// each other where they overlap. One that crosses itself is two.
void addPart(cairo_t* cairo, const std::array<Vec2, 4>& corners) {
  const auto& [a, b, c, d] = corners;
  auto area = [](Vec2 from, Vec2 left, Vec2 right) {
    left = left - from;
    right = right - from;
    return left.x * right.y - left.y * right.x;
  };
  const float one = area(a, b, c), other = area(c, d, a);
  if (one * other < 0) {
    addPart(cairo, {a, b, c, a});
    return addPart(cairo, {c, d, a, c});
  }
  cairo_new_sub_path(cairo);
  for (const Vec2& corner : one + other < 0 ? std::array{d, c, b, a} : corners) {
    cairo_line_to(cairo, corner.x, corner.y);
  }
  cairo_close_path(cairo);
}

// The mesh as a rectangle, if it is an upright one in its own space.
std::optional<Rect> rectangleOf(const VertexHelper& mesh) {
  if (mesh.vertexCount() != 4) return {};
  const Vec3 low = mesh.vertices()[0].position, high = mesh.vertices()[2].position;
  for (const UiVertex& corner : mesh.vertices()) {
    const Vec3& at = corner.position;
    if ((at.x != low.x && at.x != high.x) || (at.y != low.y && at.y != high.y)) return {};
  }
  return Rect{std::min(low.x, high.x), std::min(low.y, high.y), std::abs(high.x - low.x),
              std::abs(high.y - low.y)};
}

// What a corner looks like on a picture without pixels.
Color lookOf(const UiVertex& corner, const std::string& picture, const Color& tint) {
  const Color color = tinted(picture, tint * toColor(corner.color));
  return corner.uv[1] == UiVertex::gray ? withoutHue(color) : color;
}

// The name of the picture that fills the letters of a text; empty when there is none.
std::string faceOf(const TextView& text) {
  static const ShaderName name = "_FaceTex";
  const Ref<Material> material = text.material();
  const Ref<Texture> face = material ? material->get<Ref<Texture>>(name) : none;
  return face ? face->name() : "";
}

void chooseFont(cairo_t* cairo) {
#ifdef __SANITIZE_ADDRESS__
  __lsan::ScopedDisabler known;  // the font library keeps some memory for ever
#endif
  cairo_select_font_face(cairo, "WenQuanYi Micro Hei Mono", CAIRO_FONT_SLANT_NORMAL,
                         CAIRO_FONT_WEIGHT_NORMAL);
  cairo_font_extents_t size;
  cairo_font_extents(cairo, &size);  // asks for the size only to load the font
}

}  // namespace

InterfacePainter::InterfacePainter(Sheet& sheet, const Ref<Camera>& camera)
    : camera_(camera),
      width_(static_cast<float>(sheet.size.x)),
      height_(static_cast<float>(sheet.size.y)) {
  cairo_surface_t* surface = surfaceOf(sheet);
  cairo_ = cairo_create(surface);
  cairo_surface_destroy(surface);  // the cairo context keeps the surface
  chooseFont(cairo_);
}

InterfacePainter::~InterfacePainter() { cairo_destroy(cairo_); }

void InterfacePainter::drawAll() {
  if (camera_) drawWorldTexts();
  for (const Ref<Canvas>& canvas : std::views::reverse(canvasesFrontFirst())) {
    if (canvas->eventCamera() != camera_) continue;
    const SceneObject& object = *canvas->object();
    Ref<SceneObject> above = object.parent();
    drawTree(object, above ? CanvasGroup::alphaOver(*above) : 1);
  }
}

bool InterfacePainter::shows(const SceneObject& object) const {
  return !camera_ || camera_->layers & 1 << object.layer();
}

bool InterfacePainter::enter(const Transform& place) {
  auto onSheet = [&](const Vec3& point) {
    Vec3 at = place.toWorld(point);
    return camera_ ? camera_->worldToScreen(at) : at;
  };
  // Measured over the whole length of the rectangle, since small steps on the screen
  // are hardly exact.
  Vec2 size = place.rect().size();
  float width = std::max(size.x, 1.f), height = std::max(size.y, 1.f);
  Vec3 origin = onSheet({}), x = onSheet({width, 0, 0}), y = onSheet({0, height, 0});
  if (camera_ && std::min({origin.z, x.z, y.z}) < 0) return false;
  Vec3 right = (x - origin) / width, up = (y - origin) / height;
  cairo_matrix_t matrix{right.x, -right.y, up.x, -up.y, origin.x, height_ - origin.y};
  cairo_matrix_t test = matrix;
  // Seen from the side, the object has no width.
  if (cairo_matrix_invert(&test) != CAIRO_STATUS_SUCCESS) return false;
  cairo_set_matrix(cairo_, &matrix);
  return true;
}

void InterfacePainter::drawWorldTexts() {
  for (const Ref<Renderer>& renderer : Renderer::all()) {
    auto text = renderer->holder().get<WorldText>();
    if (!text || !shows(renderer->holder()) || !enter(renderer->place())) continue;
    drawWorldText(*text);
  }
}

void InterfacePainter::drawTree(const SceneObject& object, float alpha) {
  if (!object.active()) return;
  auto group = object.get<CanvasGroup>();
  if (group && group->running()) alpha *= group->alpha;
  if (alpha < leastAlpha) return;
  cairo_save(cairo_);
  for (const Ref<Graphic>& graphic : object.all<Graphic>()) {
    Color tint = graphic->tint();
    tint.a *= graphic->alpha() * alpha;
    bool isSeen = graphic->running() && !graphic->culled() && tint.a >= leastAlpha;
    if (!isSeen || !shows(object)) continue;
    if (!isWithinDepth(object.transform()->position(), camera_)) continue;
    if (dynamic_cast<UiParticles*>(graphic.get())) {
      drawParticles(*graphic, tint);
    } else if (enter(*object.transform())) {
      draw(*graphic, tint);
    }
  }
  auto window = object.get<ClipArea>();
  if (window && window->running()) clipToRectangle(*object.transform());
  for (const Ref<SceneObject>& child : object.children()) {
    auto canvas = child->get<Canvas>();
    if (!canvas || (canvas->running() && !canvas->ownSorting)) drawTree(*child, alpha);
  }
  cairo_restore(cairo_);
}

void InterfacePainter::draw(Graphic& graphic, const Color& tint) {
  if (auto* text = dynamic_cast<TextView*>(&graphic)) return drawText(*text, tint);
  if (auto* numbers = dynamic_cast<PictureText*>(&graphic)) return drawNumbers(*numbers, tint);
  if (graphic.mesh().vertexCount() == 0) return;
  if (auto pixels = pixelsOf(graphic.mainTexture())) return drawPicture(graphic, *pixels, tint);
  drawShape(graphic, tint);
}

// Particles fly in any direction, so they are discs on the canvas, whichever way their emitter looks.
void InterfacePainter::drawParticles(const Graphic& graphic, const Color& tint) {
  const Ref<Transform> canvas = graphic.canvas()->transform();
  if (!enter(*canvas)) return;
  for (const Ref<Emitter>& emitter : graphic.object()->allInChildren<Emitter>()) {
    const bool isLocal = emitter->space == Emitter::Space::Local;
    std::vector<Particle> particles(static_cast<size_t>(emitter->count()));
    emitter->read(particles);
    for (const Particle& one : particles) {
      const Vec3 place = isLocal ? emitter->transform()->toWorld(one.position) : one.position;
      const Vec3 center = canvas->toLocal(place);
      cairo_new_path(cairo_);
      cairo_arc(cairo_, center.x, center.y, one.size / 2, 0, 360 * degreesToRadians);
      setColor(one.color * tint);
      cairo_fill(cairo_);
    }
  }
}

void InterfacePainter::drawShape(Graphic& graphic, const Color& tint) {
  const VertexHelper& mesh = graphic.mesh();
  auto* image = dynamic_cast<Image*>(&graphic);
  std::string picture;
  if (image && image->shownSprite()) picture = image->shownSprite()->name();
  if (picture.empty() && graphic.mainTexture()) picture = graphic.mainTexture()->name();
  // What no camera has drawn into is black, such as the picture of a video.
  const bool isEmpty = picture.empty() && refCast<RenderTexture>(graphic.mainTexture());
  const Color ground = isEmpty ? Color{0, 0, 0, tint.a} : tint;
  auto lookAt = [&](size_t number) { return lookOf(mesh.vertices()[number], picture, ground); };
  Color color = lookAt(0);
  auto fill = [&] {
    setColor(color);
    cairo_fill(cairo_);
  };
  cairo_new_path(cairo_);
  std::optional<Rect> rectangle = rectangleOf(mesh);
  auto isOfThatColor = [&](const UiVertex& corner) {
    return lookOf(corner, picture, ground) == color;
  };
  const bool isPlain = rectangle && std::ranges::all_of(mesh.vertices(), isOfThatColor);
  if (isPlain && !reachesAcross(*rectangle)) {
    addRounded(*rectangle);
    return fill();
  }
  const std::vector<int>& order = mesh.indices();
  for (size_t i = 0, count = 3; i + 2 < order.size(); i += count) {
    // Two triangles that make a quad are filled as one, so that no line shows between them.
    const bool isQuad =
        i + 5 < order.size() && order[i + 3] == order[i + 2] && order[i + 5] == order[i];
    count = isQuad ? 6 : 3;
    const std::array numbers{order[i], order[i + 1], order[i + 2], order[isQuad ? i + 4 : i]};
    std::array<Vec2, 4> corners;
    Ink ink;
    for (size_t j = 0; j < 4; ++j) {
      const auto number = static_cast<size_t>(numbers[j]);
      const Vec3& place = mesh.vertices()[number].position;
      corners[j] = {place.x, place.y};
      ink[j] = lookAt(number);
    }
    const bool isOfOneColor =
        std::ranges::all_of(ink, [&](const Color& one) { return one == ink[0]; });
    // Parts of one colour are filled together, so that no gap shows between them.
    if (!isOfOneColor || ink[0] != color) fill();
    if (isOfOneColor) color = ink[0];
    addPart(cairo_, corners);
    if (isOfOneColor) continue;
    setInk(corners, ink);
    cairo_fill(cairo_);
  }
  fill();
}

// Whether an area reaches from one edge of the sheet to the other. Such areas get no round corners.
bool InterfacePainter::reachesAcross(const Rect& area) const {
  double width = area.width, height = area.height;
  cairo_user_to_device_distance(cairo_, &width, &height);
  return std::abs(width) > width_ - 1 || std::abs(height) > height_ - 1;
}

void InterfacePainter::addRounded(const Rect& area) {
  // The largest radius of corners in pixels, and a quarter of a turn.
  constexpr double most = 20, quarter = 90 * degreesToRadians;
  double x = most, y = 0;
  cairo_device_to_user_distance(cairo_, &x, &y);
  const double radius = std::min<double>(std::hypot(x, y), std::min(area.width, area.height) / 5);
  const double left = area.x + radius, right = area.right() - radius;
  const double below = area.y + radius, above = area.top() - radius;
  cairo_arc(cairo_, left, below, radius, 2 * quarter, 3 * quarter);
  cairo_arc(cairo_, right, below, radius, 3 * quarter, 4 * quarter);
  cairo_arc(cairo_, right, above, radius, 0, quarter);
  cairo_arc(cairo_, left, above, radius, quarter, 2 * quarter);
  cairo_close_path(cairo_);
}

void InterfacePainter::drawPicture(Graphic& graphic, const Sheet& picture, const Color& tint) {
  const VertexHelper& mesh = graphic.mesh();
  auto width = static_cast<float>(picture.size.x), height = static_cast<float>(picture.size.y);
  const bool isGray = mesh.vertices()[0].uv[1] == UiVertex::gray;
  std::array<Color, 3> before{Color::white, Color::white, Color::white};
  std::optional<Sheet> changed;
  if (isGray) changed.emplace(picture.recolored({}, before, true));
  for (size_t i = 0; i + 2 < mesh.indices().size(); i += 3) {
    std::array<Vec2, 3> places, uv, texels;
    std::array<Color, 3> ink;
    for (size_t j = 0; j < 3; ++j) {
      const UiVertex& corner = mesh.vertices()[static_cast<size_t>(mesh.indices()[i + j])];
      places[j] = {corner.position.x, corner.position.y};
      uv[j] = corner.uv[0];
      texels[j] = {uv[j].x * width, (1 - uv[j].y) * height};
      ink[j] = tint * toColor(corner.color);
    }
    // Most pictures have one colour, which is worked out once.
    if (ink != before || ink[0] != ink[1] || ink[0] != ink[2])
      changed.emplace(picture.recolored(uv, ink, isGray));
    before = ink;
    drawTriangle(changed ? *changed : picture, places, texels);
  }
}

// Fills a triangle with a part of a picture.
void InterfacePainter::drawTriangle(const Sheet& picture, const std::array<Vec2, 3>& places,
                                    const std::array<Vec2, 3>& texels) {
  cairo_surface_t* surface = surfaceOf(picture);
  cairo_pattern_t* pattern = cairo_pattern_create_for_surface(surface);
  constexpr cairo_extend_t beyond[] = {CAIRO_EXTEND_REPEAT, CAIRO_EXTEND_PAD, CAIRO_EXTEND_REFLECT};
  cairo_pattern_set_extend(pattern, beyond[static_cast<int>(picture.wrap)]);
  cairo_matrix_t toTexels = between(places, texels);
  cairo_pattern_set_matrix(pattern, &toTexels);
  cairo_save(cairo_);
  cairo_set_antialias(cairo_, CAIRO_ANTIALIAS_NONE);  // leaves no gap between triangles
  cairo_new_path(cairo_);
  for (const Vec2& place : places) cairo_line_to(cairo_, place.x, place.y);
  cairo_clip(cairo_);
  cairo_set_source(cairo_, pattern);
  cairo_paint(cairo_);
  cairo_restore(cairo_);
  cairo_pattern_destroy(pattern);
  cairo_surface_destroy(surface);
}

void InterfacePainter::drawText(TextView& text, const Color& tint) {
  const float size = text.drawnFontSize();
  const std::string face = faceOf(text);
  const std::optional<Rect> caret = text.caret();
  const std::vector<UiVertex>& corners = text.mesh().vertices();
  size_t next = caret ? 4 : 0;  // the first corner of the next letter
  for (const TextCharacter& letter : text.characters()) {
    if (isBlank(letter.code)) continue;
    Ink ink;
    for (Color& color : ink) {
      const Color32& own = next < corners.size() ? corners[next].color : letter.color;
      color = tinted(face, tint * toColor(own));
      ++next;
    }
    write({letter.place.x, letter.place.y + baseline * size}, size, ink, toUtf8(letter.code));
  }
  if (!caret) return;
  cairo_rectangle(cairo_, caret->x, caret->y, caret->width, caret->height);
  setColor(tint * text.color());
  cairo_fill(cairo_);
}

// Writes each character where the text has placed its picture.
void InterfacePainter::drawNumbers(PictureText& text, const Color& tint) {
  const std::vector<UiVertex>& corners = text.mesh().vertices();
  const std::string all = text.text();
  const float size = text.fontSize();
  TextReader letter(all, false, [](std::string_view) {});
  for (size_t next = 0; next + 4 <= corners.size() && letter.read();) {
    if (letter.code() == '\n') continue;
    Ink ink;
    for (size_t i = 0; i < 4; ++i) ink[i] = tint * toColor(corners[next + i].color);
    const Vec3& low = corners[next].position;
    if (!isBlank(letter.code()))
      write({low.x, low.y + baseline * size}, size, ink, toUtf8(letter.code()));
    next += 4;
  }
}

void InterfacePainter::drawWorldText(const WorldText& text) {
  const float size = text.fontSize, height = size * lineHeight;
  constexpr Ink white{Color::white, Color::white, Color::white, Color::white};
  float at = text.size().y / 2;
  flow(text.text, true, noLimit, [&](const TextLine& line) {
    std::string letters;
    const auto part = std::string_view(text.text).substr(line.begin, line.end - line.begin);
    TextReader letter(part, true, [](std::string_view) {});
    while (letter.read()) letters += toUtf8(letter.code());
    at -= height;
    const float width = static_cast<float>(line.width) * size / 2;
    write({-width / 2, at + baseline * size}, size, white, letters);
  });
}

void InterfacePainter::write(const Vec2& at, float size, const Ink& ink, const std::string& text) {
  cairo_matrix_t upright{size, 0, 0, -size, 0, 0};
  cairo_set_font_matrix(cairo_, &upright);
  // Texts are stretched to the width that was measured for them, since this machine may
  // have another font.
  cairo_text_extents_t drawn;
  cairo_text_extents(cairo_, text.c_str(), &drawn);
  const float room = measureText(text, size, std::numeric_limits<float>::infinity(), false).x;
  if (room > 0 && drawn.x_advance > 0) upright.xx *= room / drawn.x_advance;
  cairo_set_font_matrix(cairo_, &upright);
  auto show = [&](float lower) {
    cairo_move_to(cairo_, at.x + lower, at.y - lower);
    cairo_show_text(cairo_, text.c_str());
  };
  // A dark edge makes bright text legible over anything.
  if (std::ranges::any_of(ink, [](const Color& color) { return color.g > 0.5f; })) {
    setColor({0, 0, 0, ink[0].a * 0.6f});
    show(size * 0.06f);
  }
  const float margin = size / 4;  // for what sticks out of the letter's place
  const Vec2 low{at.x - margin, at.y - baseline * size - margin};
  const Vec2 high = low + Vec2{room, size} + Vec2{margin, margin} * 2;
  setInk({low, {low.x, high.y}, high, {high.x, low.y}}, ink);
  show(0);
}

void InterfacePainter::clipToRectangle(const Transform& place) {
  if (!enter(place)) return;
  Rect rect = place.rect();
  cairo_new_path(cairo_);
  cairo_rectangle(cairo_, rect.x, rect.y, rect.width, rect.height);
  cairo_clip(cairo_);
}

// Lets the colours of the corners flow into each other within the area, and leaves out all beyond it.
void InterfacePainter::setInk(const std::array<Vec2, 4>& corners, const Ink& ink) {
  if (std::ranges::all_of(ink, [&](const Color& color) { return color == ink[0]; })) {
    return setColor(ink[0]);
  }
  cairo_pattern_t* pattern = cairo_pattern_create_mesh();
  cairo_mesh_pattern_begin_patch(pattern);
  cairo_mesh_pattern_move_to(pattern, corners[0].x, corners[0].y);
  for (size_t i = 1; i < 4; ++i) cairo_mesh_pattern_line_to(pattern, corners[i].x, corners[i].y);
  for (unsigned i = 0; i < 4; ++i) {
    const Color& color = ink[i];
    cairo_mesh_pattern_set_corner_color_rgba(pattern, i, color.r, color.g, color.b, color.a);
  }
  cairo_mesh_pattern_end_patch(pattern);
  cairo_set_source(cairo_, pattern);
  cairo_pattern_destroy(pattern);
}

void InterfacePainter::setColor(const Color& color) {
  cairo_set_source_rgba(cairo_, color.r, color.g, color.b, color.a);
}

}  // namespace engine
