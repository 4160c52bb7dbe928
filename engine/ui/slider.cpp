#include "engine/ui/slider.h"

#include <cmath>

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(Slider);
REGISTER_TYPE(Scrollbar);

namespace {

bool isUpright(Growth growth) { return growth == Growth::Up || growth == Growth::Down; }
bool isReversed(Growth growth) { return growth == Growth::Left || growth == Growth::Down; }

// How far along a rectangle the finger is, from 0 to 1; nothing when the rectangle has no length.
std::optional<float> shareAt(const Ref<Transform>& rail, const PointerEvent& event, Growth growth) {
  std::optional<Vec2> local = screenToLocal(rail, event.position, event.camera);
  if (!local) return std::nullopt;
  Rect rect = rail->rect();
  bool upright = isUpright(growth);
  float length = upright ? rect.height : rect.width;
  if (length <= 0) return std::nullopt;
  float share = (upright ? local->y - rect.y : local->x - rect.x) / length;
  return isReversed(growth) ? 1 - share : share;
}

Ref<Transform> railOf(const Weak<Transform>& part) {
  Ref<Transform> place = part;
  return place ? place->parent() : none;
}

// Takes the part of its parent's rectangle between two shares of the way.
void span(const Weak<Transform>& part, float from, float to, Growth growth) {
  Ref<Transform> place = part;
  if (!place || !place->isRect()) return;
  if (isReversed(growth)) {
    std::swap(from, to);
    from = 1 - from;
    to = 1 - to;
  }
  bool upright = isUpright(growth);
  place->setAnchorMin(upright ? Vec2{0, from} : Vec2{from, 0});
  place->setAnchorMax(upright ? Vec2{1, to} : Vec2{to, 1});
}

// A finger that moves across the rail moves nothing, whatever rounding says.
bool isElsewhere(float share, float before) { return std::abs(clamp01(share) - before) > 1e-6f; }

// Whether the finger came down on the handle. It then keeps hold of the same point.
bool isOn(const Weak<Transform>& handle, const PointerEvent& event) {
  return handle && containsScreenPoint(handle, event.pressedAt, event.camera);
}

}  // namespace

// Slider

float Slider::allowed(float value) const {
  value = std::max(min_, std::min(value, max_));
  return whole_ ? std::round(value) : value;
}

float Slider::share() const { return clamp01(divide(value_ - min_, max_ - min_)); }

void Slider::setLimits(float min, float max) {
  min_ = min;
  max_ = max;
  stayWithin();
  show();
}

void Slider::setWhole(bool whole) {
  whole_ = whole;
  stayWithin();
}

// Other limits leave a value alone that they allow, and wherever it is going.
void Slider::stayWithin() {
  if (allowed(value_) != value_) Slider::set(value_, true);
}

void Slider::set(float value, bool tell) {
  value = allowed(value);
  if (value == value_) return;
  value_ = value;
  show();
  if (tell) changes_.tell(onChanged, value);
}

void Slider::afterRead() {
  Selectable::afterRead();
  value_ = allowed(value_);
  show();
}

void Slider::onEnable() {
  Selectable::onEnable();
  show();
}

void Slider::show() {
  Ref<Image> picture = fill ? fill->object()->get<Image>() : none;
  if (picture && picture->type() == Image::Type::Filled) {
    picture->setFillAmount(share());  // and keeps its place
  } else {
    span(fill, 0, share(), growth);
  }
  span(handle, share(), share(), growth);
}

void Slider::onPointerDown(PointerEvent& event) {
  Selectable::onPointerDown(event);
  if (event.button != 0 || !answers()) return;
  grip_ = 0;
  Ref<Transform> rail = railOf(handle);
  if (rail && isOn(handle, event)) {
    grip_ = shareAt(rail, event, growth).value_or(share()) - share();
  } else {
    follow(event);
  }
}

void Slider::onDrag(PointerEvent& event) {
  if (event.button == 0 && answers()) follow(event);
}

void Slider::follow(const PointerEvent& event) {
  Ref<Transform> rail = railOf(handle);
  if (!rail) rail = railOf(fill);
  std::optional<float> at = shareAt(rail ? rail : transform(), event, growth);
  if (at && isElsewhere(*at - grip_, share())) setShare(clamp01(*at - grip_));
}

// Scrollbar

void Scrollbar::setSize(float size) {
  size_ = clamp01(size);
  show();
}

void Scrollbar::set(float value, bool tell) {
  if (steps > 1) value = std::round(value * (steps - 1)) / (steps - 1);
  // What it shows may lie beyond its end for a while.
  if (value == value_) return;
  value_ = value;
  show();
  if (tell) changes_.tell(onChanged, value);
}

void Scrollbar::afterRead() {
  Selectable::afterRead();
  show();
}

void Scrollbar::onEnable() {
  Selectable::onEnable();
  show();
}

void Scrollbar::show() {
  float from = clamp01(value_) * (1 - size_);
  span(handle, from, from + size_, growth);
}

void Scrollbar::onPointerDown(PointerEvent& event) {
  Selectable::onPointerDown(event);
  Ref<Transform> rail = railOf(handle);
  if (event.button != 0 || !answers() || !rail) return;
  grip_ = 0;
  if (!isOn(handle, event)) return follow(event);
  float center = clamp01(value_) * (1 - size_) + size_ / 2;
  grip_ = shareAt(rail, event, growth).value_or(center) - center;
}

void Scrollbar::onDrag(PointerEvent& event) {
  if (event.button == 0 && answers()) follow(event);
}

void Scrollbar::follow(const PointerEvent& event) {
  Ref<Transform> rail = railOf(handle);
  std::optional<float> at = rail ? shareAt(rail, event, growth) : std::nullopt;
  if (!at || size_ >= 1) return;
  float to = (*at - grip_ - size_ / 2) / (1 - size_);
  if (isElsewhere(to, value_)) setValue(clamp01(to));
}

}  // namespace engine
