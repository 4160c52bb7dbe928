#pragma once
#include <optional>
#include <vector>

#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"

namespace engine {

class Tween;

// Draws its subtree's graphics, on a plane of its own. On the screen the topmost one covers all of it, with a
// unit for each pixel unless a CanvasScaler beside it says otherwise.
class Canvas : public Component {
 public:
  Canvas() { join(Pass::Update); }

  enum class Mode { Screen, Camera, World };
  BOOST_DESCRIBE_NESTED_ENUM(Mode, Screen, Camera, World)

  // The nearest running one, from this object up.
  static Ref<Canvas> above(const Ref<SceneObject>& object);
  // The topmost one, which decides on mode, camera and scale; maybe itself.
  Ref<Canvas> root() const;
  // Through which pointers see it: none on the screen itself.
  Ref<Camera> eventCamera() const;

  // Lays it over so many pixels from the screen's lower left corner on, each unit `factor` of them. It gets
  // its own place back when it hangs on another object.
  void cover(const Vec2& pixels, float factor);
  void uncover();

  bool ownSorting = false;  // among all canvases, not below the one above
  int sortingOrder = 0;     // higher ones cover lower ones
  Weak<Camera> camera;      // which shows it; none: it lies on the screen, in pixels
  Mode mode = Mode::Screen;
  int display = 0;
  float scaleFactor = 1;      // pixels for each unit
  float pixelsPerUnit = 100;  // of a sprite that is drawn as large as it is
  bool wholePixels = false;   // edges of graphics lie between pixels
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
  std::optional<Place> own_;  // while it covers the screen
  Vec2 covered_;
  float factor_ = 0;
};
// Those that are sorted among all.
std::vector<Ref<Canvas>> canvasesFrontFirst();

// Rules for everything from its object down.
class CanvasGroup : public Component, public PointerFilter {
 public:
  CanvasGroup() { join(Pass::Update); }

  // What is left of an object's own alpha by all groups above it.
  static float alphaOver(const SceneObject& object);
  static bool interactable(const SceneObject& object);

  bool letsThrough(const Vec2&) const override { return blocksPointers || !running(); }

  float alpha = 1;
  bool active = true;          // controls below it answer
  bool blocksPointers = true;  // else they pass it
  BOOST_DESCRIBE_CLASS(CanvasGroup, (Component), (alpha, active, blocksPointers), (), ())

 protected:
  void onEnable() override { tellControls(active); }
  void onDisable() override { tellControls(true); }
  void update() override { tellControls(active); }

 private:
  void tellControls(bool active);

  bool told_ = true;  // what the controls below it show
};
// The group is the owner (engine/motion/tween.h).
Ref<Tween> fadeTo(const Ref<CanvasGroup>& what, float alpha, float duration);

// What lies below its object and outside its rectangle is hidden, and fingers pass it: a list's window.
class ClipArea : public Component {
 public:
  // A canvas that is sorted on its own lies over the areas above it.
  static bool hides(const Vec2& position, const SceneObject& object, const Ref<Camera>& camera);
  BOOST_DESCRIBE_CLASS(ClipArea, (Component), (), (), ())
};

// Fits a canvas of one size to every screen.
class CanvasScaler : public Component {
 public:
  CanvasScaler() { join(Pass::Update); }

  // How large the design becomes, of the factors that would fit its width and its height.
  enum class Fit { Between, Smaller, Larger };
  BOOST_DESCRIBE_NESTED_ENUM(Fit, Between, Smaller, Larger)

  // Takes over the size of the screen at once.
  virtual void fit();

  bool followsScreen = true;  // else one unit is `scale` pixels
  float scale = 1;
  Vec2 designSize{1920, 1080};
  Fit fitting = Fit::Between;
  float match = 0;            // between: 0 keeps the width of the design, 1 its height
  float pixelsPerUnit = 100;  // of its canvas
  BOOST_DESCRIBE_CLASS(CanvasScaler, (Component),
                       (followsScreen, scale, designSize, fitting, match, pixelsPerUnit), (), ())

 protected:
  // How much of the screen the canvas has, in pixels.
  virtual Vec2 screenOf(const Ref<Canvas>& canvas) const;
  void onEnable() override { fit(); }
  void update() override { fit(); }

 private:
  float factorFor(const Vec2& screen) const;
};

}  // namespace engine
