#pragma once
#include <optional>
#include <vector>

#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"

namespace engine {

class Tween;

// Draws all graphics below its object, on a plane of its own. On the screen the topmost canvas
// covers all of it, with a unit for each pixel unless a CanvasScaler beside it says otherwise.
class Canvas : public Component {
 public:
  Canvas() { join(Pass::Update); }

  enum class Mode { Screen, Camera, World };
  BOOST_DESCRIBE_NESTED_ENUM(Mode, Screen, Camera, World)

  // The nearest running canvas, from this object up.
  static Ref<Canvas> above(const Ref<SceneObject>& object);
  // The topmost canvas above this one, maybe itself. It decides on mode, camera and scale.
  Ref<Canvas> root() const;
  // The camera through which fingers see the canvas; none when it lies on the screen itself.
  Ref<Camera> eventCamera() const;

  // Lays the canvas over so many pixels from the screen's lower left corner on, with `factor`
  // pixels to a unit. The canvas gets its own place back when it hangs on another object.
  void cover(const Vec2& pixels, float factor);
  void uncover();

  bool ownSorting = false;  // sorted among all canvases, not below the one above
  int sortingOrder = 0;     // canvases with a higher order cover lower ones
  Weak<Camera> camera;      // shows the canvas; without one it lies on the screen, in pixels
  Mode mode = Mode::Screen;
  int display = 0;
  float scaleFactor = 1;      // pixels of the screen for each unit of the canvas
  float pixelsPerUnit = 100;  // a sprite's pixels for each unit, when it is drawn in its own size
  bool wholePixels = false;   // keeps edges of graphics between pixels
  BOOST_DESCRIBE_CLASS(Canvas, (Component),
                       (ownSorting, sortingOrder, camera, mode, display, scaleFactor, pixelsPerUnit,
                        wholePixels),
                       (), ())

 protected:
  void onEnable() override;
  void onDisable() override;
  void update() override;

 private:
  struct Place {
    Vec2 position, size;
    Vec3 scale;
  };
  std::optional<Place> own_;  // the canvas's own place, while it covers the screen
  Vec2 covered_;
  float factor_ = 0;
};
// All canvases that are sorted on their own, the front one first.
std::vector<Ref<Canvas>> canvasesFrontFirst();

// Rules for all of the user interface from its object down: how transparent it is, and
// whether it answers.
class CanvasGroup : public Component, public PointerFilter {
 public:
  CanvasGroup() { join(Pass::Update); }

  // How much of an object's own alpha is left by all groups above it.
  static float alphaOver(const SceneObject& object);
  static bool interactable(const SceneObject& object);

  bool letsThrough(const Vec2&) const override { return blocksPointers || !running(); }

  float alpha = 1;
  bool active = true;          // whether controls in the group answer
  bool blocksPointers = true;  // whether pointers stop at the group, or pass through it
  static constexpr Limit limits[] = {{"alpha", 0, 1}};
  BOOST_DESCRIBE_CLASS(CanvasGroup, (Component), (alpha, active, blocksPointers), (), ())

 protected:
  void onEnable() override { tellControls(active); }
  void onDisable() override { tellControls(true); }
  void update() override { tellControls(active); }

 private:
  void tellControls(bool active);

  bool told_ = true;  // whether the controls in the group show that they answer
};
// Fades a group. The group is the tween's owner (engine/motion/tween.h).
Ref<Tween> fadeTo(const Ref<CanvasGroup>& what, float alpha, float duration);

// The window of a list: what lies below its object and outside its rectangle is hidden, and
// fingers pass it.
class ClipArea : public Component {
 public:
  // Whether areas above an object hide it at this point. A canvas that is sorted on its own lies
  // over the areas above it.
  static bool hides(const Vec2& position, const SceneObject& object, const Ref<Camera>& camera);
  BOOST_DESCRIBE_CLASS(ClipArea, (Component), (), (), ())
};

// Fits a canvas that was designed for one size to every screen.
class CanvasScaler : public Component {
 public:
  CanvasScaler() { join(Pass::Update); }

  // How large a design becomes on a screen of other proportions: the factors that fit its width and
  // its height differ, and this chooses between them.
  enum class Fit { Between, Smaller, Larger };
  BOOST_DESCRIBE_NESTED_ENUM(Fit, Between, Smaller, Larger)

  // Fits the canvas to the present size of the screen at once.
  virtual void fit();

  // Whether the canvas follows the screen; else one unit is `scale` pixels.
  bool followsScreen = true;
  float scale = 1;
  Vec2 designSize{1920, 1080};
  Fit fitting = Fit::Between;
  float match = 0;            // with Fit::Between, 0 keeps the width of the design, 1 its height
  float pixelsPerUnit = 100;  // a sprite's pixels for each unit, which the canvas takes over
  BOOST_DESCRIBE_CLASS(CanvasScaler, (Component),
                       (followsScreen, scale, designSize, fitting, match, pixelsPerUnit), (), ())

 protected:
  // The size in pixels of the part of the screen that the canvas has.
  virtual Vec2 screenOf(const Ref<Canvas>& canvas) const;
  void onEnable() override { fit(); }
  void update() override { fit(); }

 private:
  float factorFor(const Vec2& screen) const;
};

}  // namespace engine
