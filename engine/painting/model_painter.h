#pragma once
#include <memory>

#include "engine/graphics/light.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/sheet.h"

namespace engine {

struct SurfaceLook;

// Paints models as a camera sees them: as flat triangles in the colours of their materials, which
// stand for what shaders would do.
class ModelPainter {
 public:
  static constexpr Color sky{0.55f, 0.65f, 0.75f, 1};

  explicit ModelPainter(std::shared_ptr<Sheet> sheet);  // paints on all of the sheet
  ModelPainter(std::shared_ptr<Sheet> sheet, const Rect& area);

  void setView(const Mat4& view, const Mat4& projection);
  void setSun(const Light& sun);  // without a sun there are no shadows
  void clear(bool depth, bool colors, const Color& color);
  // Paints what a renderer draws. A model that bones would move stands as it was built.
  void draw(const Renderer& renderer, const Material& material);
  void draw(const Mesh& mesh, const Mat4& place, const Material& material,
            const ShaderValues& own = {});
  // Paints what a material draws over all of the sheet: a picture that it copies into an area of
  // an atlas. All else that does so are effects.
  void drawScreen(const Material& material);

  Sheet& sheet() const { return *sheet_; }

 private:
  struct Point {
    Vec4 seen;  // the point as the camera projects it
    Vec2 uv;
    Sheet::Corner corner;  // only set for points beyond the near plane
  };
  Point see(const Vec3& place, const Vec2& uv = {}) const;
  Point toPoint(const Vec4& seen, const Vec2& uv) const;

  void drawLine(const std::vector<Vec3>& points, float width, const Sheet::Paint& paint);
  void drawParticles(const Renderer& renderer, const Sheet::Paint& paint);
  void drawTriangle(const Point& a, const Point& b, const Point& c, const Sheet::Paint& paint);
  // Paints a triangle's shadow on the ground, which is at height 0. Shadow maps aren't played, so
  // it doesn't matter which objects cast shadows into them.
  void drawShadow(const Vec3& a, const Vec3& b, const Vec3& c);
  Color lit(const Color& color, const Vec3& a, const Vec3& b, const Vec3& c) const;
  Color marked(const Color& color, const SurfaceLook& look, const Vec3& a, const Vec3& b,
               const Vec3& c) const;

  const std::shared_ptr<Sheet> sheet_;
  const Rect area_;  // the painted part of the sheet in pixels
  Mat4 seen_;        // takes places in the world to what the camera sees
  Vec3 eye_;
  Vec3 toSun_ = normalized(Vec3(0.4f, 1, -0.6f));
  Color light_ = Color::white;
  bool hasShadows_ = false;
  bool inPerspective_ = true;
};

}  // namespace engine
