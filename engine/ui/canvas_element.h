#pragma once
#include <vector>

#include "engine/scene/component.h"

namespace engine {

// Tests that the game can put into the user interface. Without a test everything passes.
using UiTest = bool (*)(const Ref<Transform>& place);

// The game's test whether a layout group places this child.
inline UiTest CheckUiLayoutActive = nullptr;
// The game's test whether pointers reach the graphics of this canvas.
inline UiTest CheckCanvasGaycastActive = nullptr;

// The parts of a frame's layout step, in order.
enum class CanvasStage { BeforeLayout, Layout, AfterLayout, BeforeDrawing, Drawing };

// Whatever of the user interface is drawn or rebuilt. An element keeps a mark for each hidden
// object above it, and shows only without any mark. The depth of a mark counts the steps up, from 0
// for the element's own object.
class CanvasElement {
 public:
  virtual ~CanvasElement() = default;
  virtual void EraseElement(int depth) = 0;
  virtual void ResetElement(int depth) = 0;  // a depth of -1 clears all marks
  // Whether nothing above hides the element; always true for drawing.
  virtual bool ElementValid(bool render) const = 0;

  // Called for elements that are registered with CanvasUpdates, in the stages of layout or in
  // those of drawing.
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

// Does the layout of the user interface once a frame. What is marked while this runs waits for
// the next frame.
class CanvasUpdates {
 public:
  // Registers a component that is a canvas element. Each stage calls it once, if it still runs
  // then. A hidden element is left out of layout: it registers again when it shows.
  static void registerForLayout(Component& element);
  static void registerForDrawing(Component& element);

  static bool layoutRuns();
  static bool drawingRuns();

  // Does the layout and rebuilds what is marked. The frame loop calls this.
  static void step();

 private:
  friend void updateAllCanvases();
  struct State;
  static State& state();
  static void run();
  template <class Visitor>
  static void visit(const std::vector<Ref<Component>>& elements, Visitor visitor);
};

// Does the layout and rebuilds what is marked at once. Does nothing while that happens already.
void updateAllCanvases();

}  // namespace engine
