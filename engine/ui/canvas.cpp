/*
 * Fits canvases to the screen, sorts them front first and works out how groups and clip areas
 * above an object affect it. Canvas::update covers the screen for a topmost canvas in screen mode
 * that has neither camera nor scaler, while CanvasScaler::fit does so with a factor of its own;
 * both end in Canvas::cover. That keeps the canvas's own placement until uncover restores it. The
 * lookups climb from an object through its parents and see only running components.
 */
#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/base/record.h"
#include "engine/device/device.h"
#include "engine/motion/tween.h"
#include "engine/scene/fast_cast.h"
#include "engine/scene/rectangles.h"
#include "engine/scene/running.h"
#include "engine/scene/transform.h"
#include "engine/ui/selectable.h"
#include "engine/ui/ui.h"

namespace engine {

REGISTER_TYPE(Canvas);
REGISTER_TYPE(CanvasGroup);
REGISTER_TYPE(ClipArea);
REGISTER_TYPE(CanvasScaler);

namespace {

// A plain tween for the alpha of groups, since hundreds of them fade at once when the camera rises.
class Fade final : public Tween {
 public:
  Fade(const Ref<CanvasGroup>& group, float alpha, float duration)
      : Tween(duration), group_(group), to_(alpha) {}

 protected:
  void begin() override { from_ = group_->alpha; }
  // At the end it sets the target itself, so rounding can't leave the alpha a little off.
  void show(float way) override { group_->alpha = way == 1 ? to_ : lerpUnclamped(from_, to_, way); }

 private:
  Weak<CanvasGroup> group_;
  float from_ = 0, to_;
};

Vec2 screenSize() {
  Vec2i pixels = device().screen;
  return {static_cast<float>(pixels.x), static_cast<float>(pixels.y)};
}

template <class T>
T* runningOn(const SceneObject& object) {
  const auto& components = object.components();
  // Starts at 1, so the first component of an object is not considered.
  for (size_t i = 1; i < components.size(); ++i) {
    Component& component = *components[i].evenIfGone();
    if (!component.running()) continue;
    if (T* fits = fastCast<T>(component)) return fits;
  }
  return nullptr;
}

}  // namespace

Ref<Canvas> Canvas::above(const Ref<SceneObject>& object) {
  for (Ref<SceneObject> at = object; at; at = at->parent()) {
    if (Canvas* canvas = runningOn<Canvas>(*at)) return Ref<Canvas>(canvas);
  }
  return none;
}

// Climbs from the parent each time, since a search from the canvas's own object would find the
// same canvas again. With no running canvas above, the answer is this one.
Ref<Canvas> Canvas::root() const {
  Ref<Canvas> top(const_cast<Canvas*>(this));
  while (Ref<Canvas> next = above(top->object()->parent())) top = next;
  return top;
}

Ref<Camera> Canvas::eventCamera() const { return camera ? camera.lock() : root()->camera.lock(); }

void Canvas::onEnable() {
  transform()->makeRect();
  ++detail::treeVersion;
  Running<Canvas>::join(*this);
  update();
}

void Canvas::onDisable() {
  ++detail::treeVersion;
  Running<Canvas>::leave(*this);
}

void Canvas::update() {
  bool isScaled = mode != Mode::Screen || camera || object()->get<CanvasScaler>();
  if (!isScaled && root().get() == this) cover(screenSize(), 1);
}

void Canvas::cover(const Vec2& pixels, float factor) {
  if (own_ && pixels == covered_ && factor == factor_) return;
  Ref<Transform> place = transform();
  // Saved only on the first cover; later ones would save the fitted values instead of the canvas's
  // own.
  if (!own_) own_ = {place->anchoredPosition(), place->sizeDelta(), place->localScale()};
  covered_ = pixels;
  scaleFactor = factor_ = factor;
  place->setLocalScale({factor, factor, factor});
  Vec2 pivot = scaled(pixels, place->pivot());
  place->setPosition({pivot.x, pivot.y, place->position().z});
  // The scale enlarges the size again, so it is divided out: 1920 pixels at factor 2 need a width
  // of 960.
  place->setSize(Axis::Horizontal, pixels.x / factor);
  place->setSize(Axis::Vertical, pixels.y / factor);
}

void Canvas::uncover() {
  if (!own_) return;
  Ref<Transform> place = transform();
  place->setLocalScale(own_->scale);
  place->setSizeDelta(own_->size);
  place->setAnchoredPosition(own_->position);
  own_.reset();
}

void detail::parentChanged(Transform& place) {
  childrenChanged(place);  // the new parent may have no layout for it
  // Under a new parent the canvas may no longer be topmost, so it gets its own placement back. If
  // it still is, the next cover saves and fits anew.
  if (Ref<Canvas> canvas = place.object()->get<Canvas>()) canvas->uncover();
}

std::vector<Ref<Canvas>> canvasesFrontFirst() {
  std::vector<Ref<Canvas>> canvases = Running<Canvas>::all();
  std::erase_if(canvases, [](const Ref<Canvas>& canvas) {
    return !canvas->ownSorting && canvas->root() != canvas;
  });
  // The reversal survives because the sort is stable: A, B, C with orders 0, 5, 0 turn to C, B, A
  // and then to B, C, A.
  std::ranges::reverse(canvases);  // of canvases with equal order the later one is in front
  std::ranges::stable_sort(canvases, std::greater(),
                           [](const Ref<Canvas>& canvas) { return canvas->sortingOrder; });
  return canvases;
}

float CanvasGroup::alphaOver(const SceneObject& object) {
  float alpha = 1;
  for (const SceneObject* at = &object; at; at = at->parent().get()) {
    // Alphas multiply: a group at 0.5 inside another at 0.5 gives 0.25.
    if (CanvasGroup* group = runningOn<CanvasGroup>(*at)) alpha *= group->alpha;
  }
  return alpha;
}

bool CanvasGroup::interactable(const SceneObject& object) {
  for (const SceneObject* at = &object; at; at = at->parent().get()) {
    CanvasGroup* group = runningOn<CanvasGroup>(*at);
    if (group && !group->active) return false;
  }
  return true;
}

void CanvasGroup::tellControls(bool active) {
  // Tells the controls only when the state differs from the one told last.
  if (std::exchange(told_, active) == active) return;
  for (const auto& control : object()->allInChildren<Selectable>()) control->showState(false);
}

Ref<Tween> fadeTo(const Ref<CanvasGroup>& what, float alpha, float duration) {
  return detail::launch(New<Fade>(what, alpha, duration))->owner(what);
}

bool ClipArea::hides(const Vec2& position, const SceneObject& object, const Ref<Camera>& camera) {
  for (const SceneObject* at = &object; at; at = at->parent().get()) {
    if (runningOn<ClipArea>(*at) && !containsScreenPoint(at->transform(), position, camera))
      return true;
    // Looked at after the clip area, so one on the same object as the canvas still clips, while
    // those further up don't.
    const Canvas* canvas = runningOn<Canvas>(*at);
    if (canvas && canvas->ownSorting) return false;
  }
  return false;
}

Vec2 CanvasScaler::screenOf(const Ref<Canvas>&) const { return screenSize(); }

float CanvasScaler::factorFor(const Vec2& screen) const {
  if (!followsScreen) return scale;
  // For a design of 1000 by 500 on a screen of 2000 by 2000 these are 2 and 4. Smaller then gives
  // 2, Larger 4, and Between at a match of 0.5 about 2.83.
  float wide = divide(screen.x, designSize.x, 1), high = divide(screen.y, designSize.y, 1);
  switch (fitting) {
    case Fit::Between: return std::pow(wide, 1 - match) * std::pow(high, match);
    case Fit::Smaller: return std::min(wide, high);
    case Fit::Larger: return std::max(wide, high);
  }
  // Zero makes fit leave the canvas as it is.
  return 0;  // stored settings may hold any number
}

void CanvasScaler::fit() {
  Ref<Canvas> canvas = object()->get<Canvas>();
  if (!canvas || canvas->root() != canvas) return;  // the topmost canvas has scaled all
  canvas->pixelsPerUnit = pixelsPerUnit;
  Vec2 screen = screenOf(canvas);
  float factor = factorFor(screen);
  if (factor > 0) canvas->cover(screen, factor);
}

}  // namespace engine
