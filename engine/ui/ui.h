#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {

// Tests that the game can put into the user interface. An empty one lets everything through.
using UiTest = bool (*)(const Ref<Transform>& place);

// Whether a layout group places this child.
inline UiTest CheckUiLayoutActive = nullptr;
// Whether pointers reach the graphics of this canvas.
inline UiTest CheckCanvasGaycastActive = nullptr;

// Whatever of the user interface is drawn or rebuilt. It keeps a mark for each hidden object above it
// and shows only without any: the depth counts the steps up, from 0 for its own object.
class CanvasElement {
 public:
  virtual ~CanvasElement() = default;
  virtual void EraseElement(int depth) = 0;
  virtual void ResetElement(int depth) = 0;  // -1 clears all marks
  // Whether nothing above hides it; always true for drawing.
  virtual bool ElementValid(bool render) const = 0;
};

// Draws its subtree's graphics, on a plane of its own.
class Canvas : public Component {
 public:
  bool ownSorting = false;  // among all canvases, not below the one above
  int sortingOrder = 0;     // higher ones cover lower ones
  Weak<Camera> camera;      // which shows it; none: it lies on the screen, in pixels
  BOOST_DESCRIBE_CLASS(Canvas, (Component), (ownSorting, sortingOrder, camera), (), ())

 protected:
  void onEnable() override;
  void onDisable() override;
};
// All that run.
std::vector<Ref<Canvas>> canvasesFrontFirst();

// Something visible.
class Graphic : public Component, public CanvasElement {
 public:
  void EraseElement(int depth) override;
  void ResetElement(int depth) override;
  bool ElementValid(bool render) const override;
  CanvasElement* canvasElement() override { return this; }

  // Left out of drawing, though its object is active.
  bool culled() const { return hiddenAt_ != 0; }
  // Pointers can hit it.
  bool pointerTarget = true;
  BOOST_DESCRIBE_CLASS(Graphic, (Component), (pointerTarget), (), ())

 private:
  uint32_t hiddenAt_ = 0;  // a bit for each depth
};

// Places its children.
class LayoutGroup : public Component {
 public:
  // Those that take part, in child order.
  std::vector<Ref<Transform>> laidOut() const;
  BOOST_DESCRIBE_CLASS(LayoutGroup, (Component), (), (), ())
};

// The elements on active objects from here down, with their depth below this place.
void forEachCanvasElement(const Ref<Transform>& place,
                          const std::function<void(CanvasElement& element, int depth)>& visit);

// The graphics of a canvas that pointers can hit: none while the canvas is hidden. Those of a canvas
// inside it are that one's own.
std::vector<Ref<Graphic>> pointerTargets(const Ref<Canvas>& canvas);

// Whether a point of the screen lies in a rectangle, seen through a camera or on the screen itself.
bool containsScreenPoint(const Ref<Transform>& rectangle, const Vec2& point,
                         const Ref<Camera>& camera = none);

// Asks for the layout of a rectangle to be worked out anew.
void markForLayout(const Ref<Transform>& place);
// What is marked since the last call, each once, by id.
std::vector<Ref<Transform>> takeLayoutMarks();

}  // namespace engine
