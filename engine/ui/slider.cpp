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

// Lays a rectangle over the part of its parent's between two shares of the way.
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

}  // namespace

std::string Slider::slip() const {
  if (min_ > max_) return "its min lies beyond its max";
  const float stored = RailControl::value();  // 0 where none is stored
  return stored != 0 && (stored < min_ || stored > max_) ? "its value isn't from its min to its max"
                                                         : "";
}

// What sliders and scrollbars do

Ref<Transform> RailControl::rail() const { return handle ? handle->parent() : none; }

void RailControl::set(float value, bool tell) {
  value = allowed(value);
  if (value == value_) return;
  value_ = value;
  show();
  if (tell) changes_.tell(onChanged, value);
}

void RailControl::afterRead() {
  value_ = allowed(value_);
  Selectable::afterRead();
}

void RailControl::show() {
  const float from = clamp01(share()) * (1 - size_);
  span(handle, from, from + size_, growth);
}

// A finger that comes down on the handle keeps hold of the same point. Beside the handle, the value
// jumps to the finger.
void RailControl::onPointerDown(PointerEvent& event) {
  Selectable::onPointerDown(event);
  if (event.button != 0 || !answers() || !rail()) return;
  grip_ = 0;
  const bool isOn = handle && containsScreenPoint(handle, event.pressedAt, event.camera);
  if (!isOn) return follow(event);
  const float middle = clamp01(share()) * (1 - size_) + size_ / 2;
  grip_ = shareAt(rail(), event, growth).value_or(middle) - middle;
}

void RailControl::onDrag(PointerEvent& event) {
  if (event.button == 0 && answers() && rail()) follow(event);
}

void RailControl::follow(const PointerEvent& event) {
  std::optional<float> at = shareAt(rail(), event, growth);
  if (!at || size_ >= 1) return;
  const float to = clamp01((*at - grip_ - size_ / 2) / (1 - size_));
  // A finger that only moves across the rail changes nothing, whatever rounding says.
  if (std::abs(to - share()) > 1e-6f) setShare(to);
}

// Sliders

float Slider::allowed(float value) const {
  const float low = std::ceil(min_), high = std::floor(max_);
  if (whole_ && low <= high) return std::clamp(std::round(value), low, high);
  return std::max(min_, std::min(value, max_));
}

float Slider::share() const { return clamp01(divide(RailControl::value() - min_, max_ - min_)); }

Ref<Transform> Slider::rail() const {
  Ref<Transform> place = handle ? handle->parent() : fill ? fill->parent() : none;
  return place ? place : transform();
}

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

// Brings the value within new limits. Other limits leave a value alone that they allow.
void Slider::stayWithin() {
  const float now = RailControl::value();
  if (allowed(now) != now) RailControl::set(now, true);
}

void Slider::show() {
  RailControl::show();
  Ref<Image> picture = fill ? fill->object()->get<Image>() : none;
  if (picture && picture->type() == Image::Type::Filled) {
    picture->setFillAmount(share());  // a filled image keeps its place
  } else {
    span(fill, 0, share(), growth);
  }
}

// Scrollbars

void Scrollbar::setSize(float size) {
  size_ = clamp01(size);
  show();
}

float Scrollbar::allowed(float value) const {
  return steps > 1 ? std::round(value * (steps - 1)) / (steps - 1) : value;
}

}  // namespace engine
