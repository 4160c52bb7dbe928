/*
 * Lays out children in rows, columns and grids, and lets a rectangle's size be set by hand or
 * follow its content. A group first takes stock in calculateWidths, which also collects its
 * children; the later steps for both axes read that stored list, so they depend on it having run.
 * The calculating steps leave the wanted sizes in the base class through want(), and a row or
 * column reads them back when it shares out its real size. Heights come after widths, since a
 * flexible grid needs its final width to know its rows. Setters place nothing themselves but mark
 * the rectangle for a later layout.
 */
#include <algorithm>
#include <cmath>

#include "engine/base/record.h"
#include "engine/scene/fast_cast.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"

namespace engine {

REGISTER_TYPE(LayoutGroup);
REGISTER_TYPE(HorizontalGroup);
REGISTER_TYPE(VerticalGroup);
REGISTER_TYPE(GridGroup);
REGISTER_TYPE(LayoutSizes);
REGISTER_TYPE(ContentFitter);

namespace {

float on(const Vec2& vector, Axis axis) { return axis == Axis::Horizontal ? vector.x : vector.y; }

// One enabled element that says yes is enough to take the object out of its group. Elements that
// are switched off have no say.
bool isIgnored(const SceneObject& object) {
  const auto& components = object.components();
  for (size_t i = 1; i < components.size(); ++i) {
    Component& component = *components[i].evenIfGone();
    LayoutElement* element = component.enabled() ? fastCast<LayoutElement>(component) : nullptr;
    if (element && element->ignoresLayout()) return true;
  }
  return false;
}

}  // namespace

// What all layout groups do

std::vector<Ref<Transform>> LayoutGroup::laidOut() const {
  std::vector<Ref<Transform>> children;
  for (const Ref<SceneObject>& child : object()->children()) {
    if (!child->active() || isIgnored(*child)) continue;
    Ref<Transform> place = child->transform();
    if (!place->isRect()) continue;
    // CheckUiLayoutActive may be unset, and then each active rectangle that isn't ignored takes
    // part.
    if (!CheckUiLayoutActive || CheckUiLayoutActive(place)) children.push_back(place);
  }
  return children;
}

// The list stays as it is until the next width pass, so a child that is added in between gets no
// place before then.
void LayoutGroup::calculateWidths() { children_ = laidOut(); }

void LayoutGroup::onResize() {
  // While layout runs, a new size comes from the layout itself, and a mark here would ask for yet
  // another round.
  if (!CanvasUpdates::layoutRuns()) markForLayout(transform());
}

void LayoutGroup::onDisable() {
  children_.clear();
  markForLayout(transform());
}

float LayoutGroup::paddingBefore(Axis axis) const {
  return static_cast<float>(axis == Axis::Horizontal ? padding_.left : padding_.top);
}

float LayoutGroup::paddingAlong(Axis axis) const {
  return axis == Axis::Horizontal ? static_cast<float>(padding_.left) + padding_.right
                                  : static_cast<float>(padding_.top) + padding_.bottom;
}

// Align lists its values row by row, three to a row, so the remainder gives the column and the
// quotient the row. BottomLeft is 6: 6 % 3 = 0 gives 0 across, and 6 / 3 = 2 gives 1 down.
float LayoutGroup::alignOn(Axis axis) const {
  int place = static_cast<int>(align_);
  return (axis == Axis::Horizontal ? place % 3 : place / 3) * 0.5f;
}

float LayoutGroup::sizeOn(Axis axis) const { return on(transform()->rect().size(), axis); }

void LayoutGroup::putChild(const Ref<Transform>& child, Axis axis, float at, float size) {
  child->setInset(axis == Axis::Horizontal ? Transform::Edge::Left : Transform::Edge::Top, at,
                  size);
}

// Rows and columns of children

void LineGroup::setControls(bool width, bool height) {
  change(controlsWidth_, width);
  change(controlsHeight_, height);
}

void LineGroup::setExpands(bool width, bool height) {
  change(expandsWidth_, width);
  change(expandsHeight_, height);
}

void LineGroup::calculateWidths() {
  LayoutGroup::calculateWidths();
  calculate(Axis::Horizontal);
}

LayoutGroup::Wanted LineGroup::childWants(const Ref<Transform>& child, Axis axis) const {
  Wanted wants;
  if (controls(axis)) {
    wants = {minSize(child, axis), preferredSize(child, axis), flexibleSize(child, axis)};
  } else {
    // A child whose size the group doesn't set counts with its present size, as minimum and
    // preferred size alike, so it can't be squeezed.
    float size = on(child->rect().size(), axis);
    wants = {size, size, 0};
  }
  bool expands = axis == Axis::Horizontal ? expandsWidth_ : expandsHeight_;
  // Expanding gives each child at least one share of the spare room, even if it asks for none. A
  // child that isn't controlled gets the wider room but keeps its size within it, see put().
  if (expands) wants.flexible = std::max(wants.flexible, 1.0f);
  return wants;
}

// Along the line the children's wishes add up; across it the largest one counts. Two children that
// prefer 30 and 50, with spacing 10 and padding 5 on each side, make 80 + 10 + 10 = 100 along the
// line. If they prefer the same sizes across, that makes 50 + 10 = 60.
void LineGroup::calculate(Axis axis) {
  Wanted all{0, 0, 0};
  for (const Ref<Transform>& child : children()) {
    Wanted wants = childWants(child, axis);
    if (axis == along_) {
      all = {all.min + wants.min, all.preferred + wants.preferred, all.flexible + wants.flexible};
    } else {
      all = {std::max(all.min, wants.min), std::max(all.preferred, wants.preferred),
             std::max(all.flexible, wants.flexible)};
    }
  }
  float around = paddingAlong(axis);
  if (axis == along_ && count() > 0) around += spacing_ * (count() - 1);
  all.min += around;
  all.preferred = std::max(all.preferred + around, all.min);
  want(axis, all);
}

void LineGroup::layOut(Axis axis) { axis == along_ ? layOutAlong(axis) : layOutAcross(axis); }

// Places a child in the room that it gets. When the group doesn't set its size, it stands there as
// the group is aligned.
void LineGroup::put(const Ref<Transform>& child, Axis axis, float at, float room) {
  if (controls(axis)) return putChild(child, axis, at, room);
  float size = on(child->rect().size(), axis);
  putChild(child, axis, at + (room - size) * alignOn(axis), size);
}

void LineGroup::layOutAcross(Axis axis) {
  float size = sizeOn(axis), inside = size - paddingAlong(axis);
  for (const Ref<Transform>& child : children()) {
    Wanted wants = childWants(child, axis);
    // A child that is flexible fills the inside, another gets its preferred size at most. The
    // minimum wins over both, so a child may stick out of a group that is too small. With 180
    // inside, a preferred size of 120 and centering, the child starts 30 after the padding.
    float room = std::max(wants.min, std::min(inside, wants.flexible > 0 ? size : wants.preferred));
    put(child, axis, paddingBefore(axis) + (inside - room) * alignOn(axis), room);
  }
}

// Relies on the sizes that calculate() stored for this axis; they include padding and spacing, so
// they compare directly with the group's own size. Room above the preferred size goes to the
// children by their flexible shares, or, when there are none, shifts the whole line by the
// alignment. With size 260, preferred 200 and flexible 3 in all, each share is 20.
void LineGroup::layOutAlong(Axis axis) {
  bool isRow = axis == Axis::Horizontal;
  float min = isRow ? minWidth() : minHeight();
  float preferred = isRow ? preferredWidth() : preferredHeight();
  float flexible = isRow ? flexibleWidth() : flexibleHeight();
  float size = sizeOn(axis), at = paddingBefore(axis), share = 0;
  if (size > preferred) {
    if (flexible > 0) share = (size - preferred) / flexible;
    if (flexible <= 0) at += (size - preferred) * alignOn(axis);
  }
  // Between minimum and preferred size all children grow by the same fraction: a minimum of 100, a
  // preferred size of 200 and a size of 150 give 0.5. Below the minimum they keep their minimum
  // and run past the end.
  float way = clamp01(divide(size - min, preferred - min));
  for (const Ref<Transform>& child : children()) {
    Wanted wants = childWants(child, axis);
    float room = lerp(wants.min, wants.preferred, way) + wants.flexible * share;
    put(child, axis, at, room);
    at += room + spacing_;
  }
}

// Grids of children

Vec2 GridGroup::room(const Vec2i& cells) const {
  // There is one gap fewer than cells: three cells of 100 with spacing 10 take 320. For 0 cells
  // the result is minus the spacing, so callers that pass 0 for one axis must use only the other.
  return {cells.x * (cellSize_.x + spacing_.x) - spacing_.x,
          cells.y * (cellSize_.y + spacing_.y) - spacing_.y};
}

int GridGroup::fitting(Axis axis) const {
  float step = on(cellSize_ + spacing_, axis);
  // Cells that take up no room have no limit to their number, so all go into one line. This also
  // keeps the division below from a zero step.
  if (step <= 0) return std::max(count(), 1);
  // One spacing is added because the last cell needs no gap after it: 320 inside with steps of 110
  // gives 330 / 110 = 3 cells, not 2. The small addition below keeps rounding errors from losing a
  // cell that just fits.
  float inside = sizeOn(axis) - paddingAlong(axis) + on(spacing_, axis);
  return std::max(1, toInt(std::floor((inside + 0.001f) / step)));
}

// Rounds up, so 7 children in lines of 3 need 3 lines. The divisor must not be 0;
// constraintCount() and fitting() both return at least 1.
int GridGroup::linesOf(int cells) const { return count() / cells + (count() % cells > 0); }

Vec2i GridGroup::cells() const {
  int fixed = constraintCount();
  if (constraint_ == Constraint::FixedColumns) return {fixed, linesOf(fixed)};
  if (constraint_ == Constraint::FixedRows) return {linesOf(fixed), fixed};
  return {fitting(Axis::Horizontal), fitting(Axis::Vertical)};
}

void GridGroup::calculateWidths() {
  LayoutGroup::calculateWidths();
  // The width isn't settled yet, so a flexible grid asks for one column at least and prefers a
  // shape near a square: 10 children prefer 4 columns.
  int least = 1, best = std::max(1, toInt(std::ceil(std::sqrt(static_cast<float>(count())))));
  if (constraint_ != Constraint::Flexible) least = best = cells().x;
  float around = paddingAlong(Axis::Horizontal);
  want(Axis::Horizontal, {around + room({least, 0}).x, around + room({best, 0}).x, -1});
}

void GridGroup::calculateHeights() {
  bool flexible = constraint_ == Constraint::Flexible;
  int rows = flexible ? linesOf(fitting(Axis::Horizontal)) : cells().y;
  float height = paddingAlong(Axis::Vertical) + room({0, rows}).y;
  want(Axis::Vertical, {height, height, -1});
}

// Only sets the sizes of the cells, since their places depend on both axes.
void GridGroup::layOutHorizontally() {
  for (const Ref<Transform>& child : children()) {
    // A child that already has the right size keeps its place, instead of being moved to the edge
    // until the vertical pass.
    if (child->rect().size() == cellSize_) continue;
    putChild(child, Axis::Horizontal, 0, cellSize_.x);
    putChild(child, Axis::Vertical, 0, cellSize_.y);
  }
}

void GridGroup::layOutVertically() {
  Vec2i all = cells();
  bool byRows = startAxis_ == Axis::Horizontal;
  int inLine = std::max(1, byRows ? all.x : all.y);
  // Lines that have no room stand beyond the last one, wherever the group is aligned.
  int longest = std::clamp(count(), 1, inLine);
  // For a flexible grid cells() tells what fits, not what is used. Alignment goes by the used
  // block: 7 children with room for 3 columns and 5 rows use 3 by 3.
  int lines = std::min(linesOf(inLine), std::max(1, byRows ? all.y : all.x));
  Vec2i used = byRows ? Vec2i{longest, lines} : Vec2i{lines, longest};
  Vec2 needed = room(used), step = cellSize_ + spacing_;
  auto begin = [&](Axis axis) {
    float left = sizeOn(axis) - paddingAlong(axis) - on(needed, axis);
    return paddingBefore(axis) + left * alignOn(axis);
  };
  Vec2 start{begin(Axis::Horizontal), begin(Axis::Vertical)};
  int corner = static_cast<int>(startCorner_);
  for (int i = 0; const Ref<Transform>& child : children()) {
    Vec2i cell = byRows ? Vec2i{i % inLine, i / inLine} : Vec2i{i / inLine, i % inLine};
    // Corner values are odd on the right and 2 or more below, so each axis is mirrored on its own.
    // In a block of 3 columns, column 0 becomes column 2.
    if (corner % 2 == 1) cell.x = used.x - 1 - cell.x;
    if (corner / 2 == 1) cell.y = used.y - 1 - cell.y;
    putChild(child, Axis::Horizontal, start.x + step.x * cell.x, cellSize_.x);
    putChild(child, Axis::Vertical, start.y + step.y * cell.y, cellSize_.y);
    ++i;
  }
}

// Sizes that are set by hand, or by the content

void LayoutSizes::setSizes(const Sizes& sizes) {
  if (sizes_ == sizes) return;
  sizes_ = sizes;
  markForLayout(transform());
}

void LayoutSizes::setIgnoresLayout(bool ignores) {
  // The exchange returns the old value, so only a real change asks for layout.
  if (std::exchange(ignores_, ignores) != ignores) markForLayout(transform());
}

void ContentFitter::setFit(Fit horizontal, Fit vertical) {
  horizontal_ = horizontal;
  vertical_ = vertical;
  markForLayout(transform());
}

void ContentFitter::fit(Axis axis, Fit fit) {
  if (fit == Fit::Free) return;
  Ref<Transform> place = transform();
  // The size is asked of the elements on this same object, so a group here must have calculated
  // this axis before.
  place->setSize(axis, fit == Fit::Min ? minSize(place, axis) : preferredSize(place, axis));
}

}  // namespace engine
