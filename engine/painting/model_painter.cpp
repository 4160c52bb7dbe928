/*
 * Projects meshes, lines and particles into the pixels of a sheet and fills them there as
 * triangles. The view has to be set before anything is drawn, because seen_ and eye_ decide where
 * points land and which side of a triangle faces the viewer; the sun must be set before the models
 * that it lights. Points pass through see() and toPoint(), then drawTriangle() cuts them at the
 * near plane and hands them to Sheet::fill(). Shadows take a path of their own: drawShadow() marks
 * pixels with Sheet::shade(), and these turn dark once Sheet::darken() runs.
 */
#include "engine/painting/model_painter.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/motion/emitter.h"
#include "engine/painting/surface_look.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

constexpr float faintest = 0.02f;
constexpr float flat = 0.05f;  // models that are no higher than this have no shadow

// No surface is more than opaque. What has a higher alpha are numbers for a shader, which isn't
// played.
bool isColor(const Color& atVertex) { return atVertex.a <= 1; }

// A solid model that is drawn over others, such as a selected house, still has its shadow.
bool isSolid(const Material& material, const SurfaceLook& look) {
  if (material.queue() < firstTransparent) return true;
  const Ref<Shader> shader = material.shader();
  return look.paint.color.a >= 1 && shader && shader->queue < firstTransparent;
}

}  // namespace

// The area is read from sheet_, as the parameter is empty after the move. This works because the
// class declares sheet_ before area_.
ModelPainter::ModelPainter(std::shared_ptr<Sheet> sheet)
    : sheet_(std::move(sheet)),
      area_{0, 0, static_cast<float>(sheet_->size.x), static_cast<float>(sheet_->size.y)} {
  sheet_->setArea(area_);
}

ModelPainter::ModelPainter(std::shared_ptr<Sheet> sheet, const Rect& area)
    : sheet_(std::move(sheet)), area_(area) {
  sheet_->setArea(area_);
}

void ModelPainter::setView(const Mat4& view, const Mat4& projection) {
  // The sheet keeps the matrix too, so that a model textured with this sheet can find where the
  // camera saw its points.
  seen_ = sheet_->seenFrom = projection * view;
  eye_ = transformPoint(inverse(view), {});
  // This element is 0 in a perspective matrix and 1 in an orthographic one. toPoint() chooses by
  // it how to measure nearness.
  inPerspective_ = projection.at(3, 3) == 0;
}

// Takes over direction and colour of the sun. At night a little light is left.
void ModelPainter::setSun(const Light& sun) {
  toSun_ = -sun.transform()->forward();
  // The colour stays halfway to white: at intensity 0 each channel is still 0.5, and intensities
  // above 1 count as 1.
  light_ = lerp(Color::white, sun.color * std::min(sun.intensity, 1.f), 0.5f);
  light_.a = 1;  // the light makes nothing transparent
  // drawShadow() divides by toSun_.y, so it must not run when the sun is at the horizon or below.
  // The limit also keeps a low sun from casting very long shadows.
  hasShadows_ = sun.shadows != Light::Shadows::None && toSun_.y > 0.2f;
}

// Colours are cleared within the sheet's current area, but depth on the whole sheet, also outside
// area_.
void ModelPainter::clear(bool depth, bool colors, const Color& color) {
  if (colors) sheet_->clear(color);
  if (depth) sheet_->clearDepth();
}

void ModelPainter::draw(const Renderer& renderer, const Material& material) {
  ShaderValues own;
  renderer.getBlock(own);
  const Transform& place = renderer.place();
  if (auto* still = dynamic_cast<const MeshRenderer*>(&renderer)) {
    // The mesh of a world text is left out here, as InterfacePainter paints such texts itself.
    bool isText = renderer.holder().get<WorldText>() != none;
    if (still->mesh && !isText) draw(*still->mesh, place.localToWorld(), material, own);
  } else if (auto* skinned = dynamic_cast<const SkinnedRenderer*>(&renderer)) {
    if (skinned->mesh) draw(*skinned->mesh, place.localToWorld(), material, own);
  } else if (auto* line = dynamic_cast<const LineRenderer*>(&renderer)) {
    std::vector<Vec3> points;
    for (const Vec3& point : line->points) points.push_back(place.toWorld(point));
    drawLine(points, line->width, SurfaceLook(material, own, *sheet_).paint);
  } else {
    drawParticles(renderer, SurfaceLook(material, own, *sheet_).paint);
  }
}

void ModelPainter::draw(const Mesh& mesh, const Mat4& place, const Material& material,
                        const ShaderValues& own) {
  const SurfaceLook look(material, own, *sheet_);
  if (look.paint.color.a < faintest) return;
  // A texture that a camera has drawn is laid where that camera saw it, and has its colours and
  // light already.
  const bool isProjected = look.pixels && look.pixels->seenFrom != Mat4{};
  const Mat4 posed = place * bakedPose(material, own);
  std::vector<Vec3> places;
  std::vector<Point> points;
  places.reserve(mesh.vertices.size());
  points.reserve(mesh.vertices.size());
  for (size_t i = 0; i < mesh.vertices.size(); ++i) {
    Vec3 at = transformPoint(posed, mesh.vertices[i]);
    // Lowers what is higher than look.risen before anything is measured, so that shadow, light and
    // facing follow the lowered shape.
    at.y = std::min(at.y, look.risen);
    Vec2 uv = i < mesh.uv.size() ? Vec2{mesh.uv[i].x, mesh.uv[i].y} : Vec2{};
    uv = {uv.x * look.texturePlace.x + look.texturePlace.z,
          uv.y * look.texturePlace.y + look.texturePlace.w};
    if (isProjected) {
      Vec3 seen = transformPoint(look.pixels->seenFrom, at);
      // Projected places run from -1 to 1 and uv from 0 to 1, so that 0 becomes 0.5.
      uv = {(seen.x + 1) / 2, (seen.y + 1) / 2};
    }
    places.push_back(at);
    points.push_back(see(at, uv));
  }
  auto [lowest, highest] = std::ranges::minmax_element(places, {}, &Vec3::y);
  // Without vertices both iterators point at the end, so places.empty() has to be tested before
  // they are read.
  const bool hasShadow =
      hasShadows_ && isSolid(material, look) && !places.empty() && highest->y - lowest->y > flat;
  for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    auto a = static_cast<size_t>(mesh.triangles[i]), b = static_cast<size_t>(mesh.triangles[i + 1]),
         c = static_cast<size_t>(mesh.triangles[i + 2]);
    // The cast has made a negative index huge, so this drops it just like one past the last
    // vertex.
    if (std::max({a, b, c}) >= points.size()) continue;
    const Vec3 front = cross(places[b] - places[a], places[c] - places[a]);
    if (look.hidesBacks && dot(front, eye_ - places[a]) < 0) continue;
    Sheet::Paint paint = look.paint;
    if (isProjected) {
      paint.color = Color::white;
    } else {
      // The colour of the first corner counts for the whole triangle, since a triangle has one
      // flat paint.
      const bool isTinted = a < mesh.colors.size() && isColor(mesh.colors[a]);
      if (isTinted) paint.color = paint.color * mesh.colors[a];
      paint.color = lit(paint.color, places[a], places[b], places[c]);
    }
    paint.color = marked(paint.color, look, places[a], places[b], places[c]);
    if (hasShadow) drawShadow(places[a], places[b], places[c]);
    drawTriangle(points[a], points[b], points[c], paint);
  }
}

void ModelPainter::drawScreen(const Material& material) {
  static const ShaderName picture = "_CopyTexture", place = "_AreaRect";
  const auto texture = material.get<Ref<Texture>>(picture);
  if (!texture) return;
  const Vec4 part = material.get<Vec4>(place);  // left, right, bottom, top, each from 0 to 1
  const auto width = static_cast<float>(sheet_->size.x),
             height = static_cast<float>(sheet_->size.y);
  // With part = (0, 0.5, 0.5, 1) on a sheet of 1000 by 400 pixels, the spots run from (0, 200) to
  // (500, 400).
  auto corner = [&](float x, float y) {
    return Sheet::Corner{
        .spot = {lerp(part.x, part.y, x) * width, lerp(part.z, part.w, y) * height}, .uv = {x, y}};
  };
  const auto low = corner(0, 0), left = corner(0, 1), high = corner(1, 1), right = corner(1, 0);
  const Vec2 size = high.spot - low.spot;
  const auto pixels = pixelsOf(texture);
  // Sheet::clear() fills the current area, so narrowing that first spares the other pictures in
  // the atlas.
  sheet_->setArea({low.spot.x, low.spot.y, size.x, size.y});
  sheet_->clear(pixels ? Color::clear : tinted(texture->name(), Color::white));
  if (pixels) {
    const Sheet::Paint paint{.texture = pixels.get(), .showsThrough = true};
    sheet_->fill(low, left, high, paint);
    sheet_->fill(low, high, right, paint);
  }
  // Without this, models drawn later would be cut off at the edges of the atlas part.
  sheet_->setArea(area_);
}

// The colour of a triangle in the light. When it turns away from the sun, it lies in the blue
// light of the sky.
Color ModelPainter::lit(const Color& color, const Vec3& a, const Vec3& b, const Vec3& c) const {
  constexpr Color shade{0.6f, 0.66f, 0.76f, 1}, sunlight{1.06f, 1.02f, 0.93f, 1};
  const Vec3 across = cross(b - a, c - a), normal = normalized(across);
  // Makes the normal point towards the viewer.
  const float turned = dot(across, eye_ - a) < 0 ? -1.f : 1.f;
  // Sunlight is full from a cosine of about 0.87, some 30 degrees off the sun. At 0 and below, the
  // plain shade is left.
  return color * light_ * lerp(shade, sunlight, clamp01(turned * dot(normal, toSun_) * 1.15f));
}

// The colour with the light that marks the model. That is strongest where a surface turns away from
// the viewer, and seen on all of them, as models have few.
Color ModelPainter::marked(const Color& color, const SurfaceLook& look, const Vec3& a,
                           const Vec3& b, const Vec3& c) const {
  constexpr float least = 0.35f, most = 0.9f;
  if (look.rim.a <= 0) return color;
  const float facing = std::abs(dot(normalized(cross(b - a, c - a)), normalized(eye_ - a)));
  // With a rim alpha of 0.5, a triangle seen edge on takes 0.45 of the rim colour, one seen head
  // on 0.175.
  Color result = lerp(color, look.rim, lerp(most, least, facing) * clamp01(look.rim.a));
  result.a = color.a;
  return result;
}

void ModelPainter::drawShadow(const Vec3& a, const Vec3& b, const Vec3& c) {
  if (std::max({a.y, b.y, c.y}) < flat) return;
  auto onGround = [&](const Vec3& place) {
    // Follows the sunlight down to height 0. With toSun_ at (0.6, 0.8, 0), a corner at height 4
    // moves by 5 and lands 3 to the side. Corners below the ground stay where they are.
    return see(place - toSun_ * (std::max(place.y, 0.f) / toSun_.y));
  };
  const Point points[]{onGround(a), onGround(b), onGround(c)};
  auto isBefore = [](const Point& point) { return point.seen.z + point.seen.w > 0; };
  // Shadows aren't cut at the near plane: with one corner before it, the triangle casts none.
  if (!std::ranges::all_of(points, isBefore)) return;
  sheet_->shade(points[0].corner, points[1].corner, points[2].corner);
}

void ModelPainter::drawLine(const std::vector<Vec3>& points, float width,
                            const Sheet::Paint& paint) {
  for (size_t i = 0; i + 1 < points.size(); ++i) {
    Vec3 a = points[i], b = points[i + 1];
    // At right angles to both the segment and the line of sight, so the band turns its flat side
    // to the camera.
    Vec3 side = normalized(cross(b - a, eye_ - a)) * (width / 2);
    drawTriangle(see(a - side), see(a + side), see(b + side), paint);
    drawTriangle(see(a - side), see(b + side), see(b - side), paint);
  }
}

// Paints each particle as a disc that faces the camera, and fades towards its rim.
void ModelPainter::drawParticles(const Renderer& renderer, const Sheet::Paint& paint) {
  auto emitter = renderer.holder().get<Emitter>();
  if (!emitter) return;
  std::vector<Particle> particles(static_cast<size_t>(emitter->count()));
  emitter->read(particles);
  for (const Particle& particle : particles) {
    bool isLocal = emitter->space == Emitter::Space::Local;
    Vec3 center = isLocal ? renderer.place().toWorld(particle.position) : particle.position;
    Vec3 right = normalized(cross(eye_ - center, Vec3::up)) * (particle.size / 2);
    Vec3 up = normalized(cross(right, eye_ - center)) * (particle.size / 2);
    Sheet::Paint own = paint;
    own.color = own.color * particle.color;
    // Alpha of each of the disc's three layers.
    own.color.a = 1 - std::cbrt(1 - clamp01(own.color.a));
    for (float part : {1.f, 0.8f, 0.55f}) {
      auto rim = [&](int i) {
        constexpr float corners = 10;
        float angle = static_cast<float>(i) * 360 / corners * degreesToRadians;
        return see(center + (right * std::cos(angle) + up * std::sin(angle)) * part);
      };
      for (int i = 1; i < 9; ++i) drawTriangle(rim(0), rim(i), rim(i + 1), own);
    }
  }
}

void ModelPainter::drawTriangle(const Point& a, const Point& b, const Point& c,
                                const Sheet::Paint& paint) {
  auto depth = [](const Point& point) { return point.seen.z + point.seen.w; };
  if (std::min({depth(a), depth(b), depth(c)}) > 0) {
    return sheet_->fill(a.corner, b.corner, c.corner, paint);
  }
  // The part of a triangle that lies before the near plane is cut off.
  const std::array corners{&a, &b, &c};
  // Cutting one corner off a triangle leaves four corners, cutting off two leaves three. When all
  // lie before the plane, count stays 0 and nothing is filled.
  std::array<Sheet::Corner, 4> left;
  size_t count = 0;
  for (size_t i = 0; i < 3; ++i) {
    const Point &from = *corners[i], &to = *corners[(i + 1) % 3];
    if (depth(from) > 0) left[count++] = from.corner;
    if ((depth(from) > 0) == (depth(to) > 0)) continue;
    // The share of the edge up to the plane: from depth 3 to depth -1 it is 3/4. The cut is made
    // before the division by w, where places and uv still change evenly along an edge.
    float way = depth(from) / (depth(from) - depth(to));
    left[count++] = toPoint(lerp(from.seen, to.seen, way), lerp(from.uv, to.uv, way)).corner;
  }
  for (size_t i = 1; i + 1 < count; ++i) sheet_->fill(left[0], left[i], left[i + 1], paint);
}

ModelPainter::Point ModelPainter::see(const Vec3& place, const Vec2& uv) const {
  return toPoint(seen_ * Vec4{place.x, place.y, place.z, 1}, uv);
}

ModelPainter::Point ModelPainter::toPoint(const Vec4& seen, const Vec2& uv) const {
  float scale = 1 / seen.w;
  Vec2 spot(area_.x + (seen.x * scale + 1) * area_.width / 2,
            area_.y + (seen.y * scale + 1) * area_.height / 2);
  // Greater means nearer in both cases. In perspective 1 / w is used because it changes evenly
  // across the sheet, which Slope relies on.
  float nearness = inPerspective_ ? scale : 1 - seen.z;
  return {seen, uv, {spot, nearness, inPerspective_ ? scale : 1, uv}};
}

}  // namespace engine
