#pragma once
#include <vector>

#include "engine/scene/component.h"

namespace engine {

// Tests that the game can put into the user interface. An empty one lets everything through.
using UiTest = bool (*)(const Ref<Transform>& place);

// Whether a layout group places this child.
inline UiTest CheckUiLayoutActive = nullptr;
// Whether pointers reach the graphics of this canvas.
inline UiTest CheckCanvasGaycastActive = nullptr;

// The parts of a frame's layout step, in order.
enum class CanvasStage { BeforeLayout, Layout, AfterLayout, BeforeDrawing, Drawing };

// Whatever of the user interface is drawn or rebuilt. It keeps a mark for each hidden object above it
// and shows only without any: the depth counts the steps up, from 0 for its own object.
class CanvasElement {
 public:
  virtual ~CanvasElement() = default;
  virtual void EraseElement(int depth) = 0;
  virtual void ResetElement(int depth) = 0;  // -1 clears all marks
  // Whether nothing above hides it; always true for drawing.
  virtual bool ElementValid(bool render) const = 0;

  // For those that CanvasUpdates knows: the stages of layout, or those of drawing.
  virtual void rebuild(CanvasStage) {}

 private:
  friend class CanvasUpdates;
  bool awaitsLayout_ = false, awaitsDrawing_ = false;
};

// Components that want to hear when their rectangle has another size derive from this.
class ResizeHandler {
 public:
  virtual ~ResizeHandler() = default;
  virtual void onResize() = 0;
};

// The layout step of a frame. A mark that is set while it runs counts for the next one.
class CanvasUpdates {
 public:
  // The component is a canvas element. It gets each call once, if it still runs then. The layout of a
  // hidden one is left out: it registers again when it shows.
  static void registerForLayout(Component& element);
  static void registerForDrawing(Component& element);

  static bool layoutRuns();
  static bool drawingRuns();

  // For the frame loop.
  static void step();

 private:
  friend void updateAllCanvases();
  struct State;
  static State& state();
  static void run();
  template <class Visitor>
  static void visit(const std::vector<Ref<Component>>& elements, Visitor visitor);
};

// Everything that is marked, at once. Nothing while that happens already.
void updateAllCanvases();

}  // namespace engine
