// The part of UText in which texts and their rectangles take each other's size.
#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/utext.h"
#include "engine/scene/fast_cast.h"

namespace client::Vorn::UI {

using engine::Axis;

namespace {
constexpr float slack = 0.01f;  // tolerance for the last digits of a sum

// The first component of an object that takes this part in a layout; null while it is off.
template <class Role>
Role* RoleOf(const engine::SceneObject& object) {
  for (const Ref<engine::Component>& component : object.components()) {
    Role* role = component ? engine::fastCast<Role>(*component) : nullptr;
    // The first match decides, even when it is off: an enabled one further down the list is not
    // tried.
    if (role) return component->enabled() ? role : nullptr;
  }
  return nullptr;
}
}  // namespace

// Fitting the rectangle to the text

UText::FitMode UText::horizontalFit() const { LUA_GET(horizontalFit, m_HorizontalFit); }
void UText::horizontalFit(FitMode mode) {
  LUA_SET(horizontalFit, mode);
  if (m_HorizontalFit == mode) return;
  m_HorizontalFit = mode;
  FitSelf();
}
UText::FitMode UText::verticalFit() const { LUA_GET(verticalFit, m_VerticalFit); }
void UText::verticalFit(FitMode mode) {
  LUA_SET(verticalFit, mode);
  if (m_VerticalFit == mode) return;
  m_VerticalFit = mode;
  FitSelf();
}

void UText::layOutHorizontally() {
  LUA_METHOD(layOutHorizontally);
  bool hasOtherLetters = fontSize() != fittedSize_ || font() != fittedFont_;
  if (std::exchange(isLayoutSizeDirty_, false) || hasOtherLetters) FitSelf();
}

// Nothing is left to do here, as FitSelf fits both axes during the horizontal pass.
void UText::layOutVertically() { LUA_METHOD(layOutVertically); }

void UText::FitSelf() {
  LUA_METHOD(FitSelf);
  isLayoutSizeDirty_ = !running();  // the text has no size yet
  if (isLayoutSizeDirty_) return;
  fittedSize_ = fontSize();
  fittedFont_ = font();
  // The width goes first, because the height of wrapped words depends on it.
  FitSelf(Axis::Horizontal, m_HorizontalFit);
  FitSelf(Axis::Vertical, m_VerticalFit);
  fittedWidth_ = transform()->rect().width;
  // Sizing may have called onResize, which still compares with the old fittedWidth_ and can mark
  // the text again; that mark is dropped here.
  isLayoutSizeDirty_ = false;
}

void UText::FitSelf(Axis axis, FitMode mode) {
  LUA_METHOD_N(2, FitSelf, axis, mode);
  if (mode == FitMode::Unconstrained) return;
  Ref<engine::Transform> place = transform();
  place->setSize(axis, mode == FitMode::MinSize ? engine::minSize(place, axis)
                                                : engine::preferredSize(place, axis));
  LayOutParent(axis);
}

// Lays out the object above the text, whose turn in the running layout may be over.
void UText::LayOutParent(Axis axis) {
  LUA_METHOD(LayOutParent, axis);
  Ref<engine::SceneObject> parent = object()->parent();
  if (!parent) return;
  const bool wide = axis == Axis::Horizontal;
  if (auto* element = RoleOf<engine::LayoutElement>(*parent)) {
    wide ? element->calculateWidths() : element->calculateHeights();
  }
  if (auto* controller = RoleOf<engine::LayoutController>(*parent)) {
    wide ? controller->layOutHorizontally() : controller->layOutVertically();
  }
}

// Fitting the text to its rectangle

void UText::BeginScaleFit() {
  LUA_METHOD(BeginScaleFit);
  // The fit's scale would shrink children too, so a text that has some keeps its automatic size.
  if (scaleFits_ || !autoSize() || transform()->childCount() > 0) return;
  scaleFits_ = true;
  autoPivot_ = transform()->pivot();
  autoAlign_ = horizontalAlign();
  autoWraps_ = wraps();
  autoFontSize_ = maxFontSize();
  setFontSize(autoFontSize_);
  setAutoSize(false);
  setOverflow(engine::TextOverflow::Overflow);
  if (!text().empty()) UpdateAutoSize();
}

// Layouts go by the text as it was authored, not as it was fitted to its room.
float UText::preferredHeight() const {
  LUA_METHOD(preferredHeight);
  // A line shrunk to fit has its wrapping off and would report the height of one line, so the
  // wrapped height at full size is measured instead.
  if (!scaleFits_ || !autoWraps_ || wraps()) return TextView::preferredHeight();
  return engine::measureText(ownText(), autoFontSize_, transform()->rect().width + slack, markup())
      .y;
}

void UText::onResize() {
  LUA_METHOD(onResize);
  const bool isWidthGiven = m_HorizontalFit == FitMode::Unconstrained;
  if (isWidthGiven && transform()->rect().width != fittedWidth_) isLayoutSizeDirty_ = true;
  TextView::onResize();
  UpdateAutoSize();
}

// Tries up to three ways in turn: wrapped lines at full size, automatic size with several smaller
// lines, and one line shrunk by its scale. A text authored without wrapping goes straight to the
// last.
void UText::UpdateAutoSize() {
  LUA_METHOD(UpdateAutoSize);
  if (!scaleFits_) return;
  engine::Vec2 room = transform()->rect().size();
  if (!(room.x > 0 && room.y > 0)) return;
  // An earlier call may have ended in RevertScaleFit, which turns automatic size on.
  setFontSize(autoFontSize_);
  setAutoSize(false);

  constexpr float endless = std::numeric_limits<float>::infinity();
  const std::string& words = ownText();
  float width = engine::measureText(words, autoFontSize_, endless, markup()).x;
  if (autoWraps_) {
    // Words 180 wide at size 20 in a room of 100 by 50 need 2 lines, and 2 have room. Without the
    // slack, a width of 200.001 would ask for a third line.
    float lines = std::ceil((width - slack) / room.x);
    float linesWithRoom = std::floor(engine::divide(room.y, autoFontSize_));
    float height = engine::measureText(words, autoFontSize_, room.x + slack, markup()).y;
    if (linesWithRoom >= lines && height <= room.y + slack) {
      setWraps(true);
      setMargins({});
      SetFitScale(1);
      setHorizontalAlign(autoAlign_);
      return;
    }
    bool hasSmallLines = std::floor(engine::divide(room.y, minFontSize())) > 1;
    // Take a room of 100 by 30 and sizes from 10 to 20. Words 180 wide would be 90 at the least
    // size, so they go on one line at a scale of about 0.56; words 250 wide would still be 125,
    // and are left to automatic size.
    if (hasSmallLines && width * engine::divide(minFontSize(), autoFontSize_) > room.x) {
      return RevertScaleFit();
    }
  }
  FitOneLine(width, room.x);
}

void UText::FitOneLine(float width, float room) {
  LUA_METHOD(FitOneLine, width, room);
  setWraps(false);
  setMargins({});
  float scale = std::clamp(engine::divide(room, width, scaleMax), scaleMin, scaleMax);
  bool shrinks = scale < 1;
  // Words 125 wide in a room of 100 get a scale of 0.8. Centred, they spill evenly over both
  // sides, so that after shrinking around the middle they just fill the room.
  SetPivot(shrinks ? engine::Vec2{0.5f, 0.5f} : autoPivot_);
  setHorizontalAlign(shrinks ? engine::HorizontalAlign::Center : autoAlign_);
  SetFitScale(scale);
}

// Leaves scaleFits_ as it is, so that after a fallback the next UpdateAutoSize tries the scale
// again.
void UText::RevertScaleFit() {
  LUA_METHOD(RevertScaleFit);
  SetFitScale(1);
  setAutoSize(true);
  SetPivot(autoPivot_);
  setHorizontalAlign(autoAlign_);
  setFontSize(autoFontSize_);
  setWraps(autoWraps_);
  setMargins({});
}

float UText::FitScale() const {
  LUA_METHOD(FitScale);
  return fitScale_;
}
void UText::SetFitScale(float scale) {
  LUA_METHOD(SetFitScale, scale);
  fitScale_ = scale;
  SetOwnScale(ownScale_);
}
void UText::SetOwnScale(const engine::Vec3& scale) {
  LUA_METHOD(SetOwnScale, scale);
  ownScale_ = scale;
  // An own scale of 2 and a fit of 0.8 give 1.6. Stored apart, either can change without losing
  // the other.
  transform()->setLocalScale(scale * fitScale_);
}

void UText::SetPivot(engine::Vec2 pivot) {
  LUA_METHOD(SetPivot, pivot);
  if (transform()->pivot() == pivot) return;
  // The scale is one during the move, so that the rectangle is held in place by its full size and
  // not its shrunk one.
  engine::Vec3 scale = transform()->localScale();
  transform()->setLocalScale(engine::Vec3::one);
  EngineObjectExtensions::SetPivot(transform(), pivot);
  transform()->setLocalScale(scale);
}

}  // namespace client::Vorn::UI
