#pragma once
#include <array>

#include "engine/graphics/camera.h"
#include "engine/painting/sheet.h"

typedef struct _cairo cairo_t;

namespace engine {

class Canvas;
class Graphic;
class Image;
class PictureText;
class TextView;
class WorldText;
struct UiVertex;

// Paints texts and the user interface over what is on a sheet: as shapes in their colours, or with
// the pixels of pictures where these are known.
class InterfacePainter {
 public:
  // Paints what this camera shows; without one, what lies on the screen itself.
  InterfacePainter(Sheet& sheet, const Ref<Camera>& camera);
  ~InterfacePainter();
  InterfacePainter(const InterfacePainter&) = delete;

  void drawAll();

 private:
  bool shows(const SceneObject& object) const;
  // Measures all that follows in the space of this object. False when the object lies
  // behind the camera.
  bool enter(const Transform& place);

  void drawWorldTexts();
  void drawTree(const SceneObject& object, float alpha);
  void draw(Graphic& graphic, const Color& tint);
  void drawParticles(const Graphic& graphic, const Color& tint);
  void drawShape(Graphic& graphic, const Color& tint);
  bool reachesAcross(const Rect& area) const;
  void addRounded(const Rect& area);  // adds a rectangle with round corners to the path
  void drawPicture(Graphic& graphic, const Sheet& picture, const Color& tint);
  void drawTriangle(const Sheet& picture, const std::array<Vec2, 3>& places,
                    const std::array<Vec2, 3>& texels);
  void drawText(TextView& text, const Color& tint);
  void drawNumbers(PictureText& text, const Color& tint);
  void drawWorldText(const WorldText& text);
  // Colours at the corners of an area: lower left, upper left, upper right, lower right.
  using Ink = std::array<Color, 4>;
  void write(const Vec2& at, float size, const Ink& ink, const std::string& text);
  void clipToRectangle(const Transform& place);
  void setInk(const std::array<Vec2, 4>& corners, const Ink& ink);
  void setColor(const Color& color);

  const Ref<Camera> camera_;
  cairo_t* cairo_;
  float width_, height_;  // size of the sheet in pixels
};

}  // namespace engine
