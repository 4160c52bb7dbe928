#pragma once
#include <vector>

#include "engine/base/describe.h"
#include "engine/scene/transform.h"
#include "engine/ui/canvas_element.h"

namespace engine {

using Axis = Transform::Axis;
BOOST_DESCRIBE_ENUM(Axis, Horizontal, Vertical)

// Where something stands when it has more room than it needs.
enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
BOOST_DESCRIBE_ENUM(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom,
                    BottomRight)

// Components play several roles in layout. First, from the lowest objects up to the root, they
// say how much room they want. Then, from above down, each gets its place. All widths are done
// before all heights.

// Knows how large its rectangle should be. A size below 0 says nothing. Of several elements on one
// object the highest priority counts, and of equal ones the largest size.
class LayoutElement {
 public:
  virtual ~LayoutElement() = default;
  virtual void calculateWidths() {}
  virtual void calculateHeights() {}
  virtual float minWidth() const { return -1; }
  virtual float preferredWidth() const { return -1; }
  virtual float flexibleWidth() const { return -1; }  // share of the room that is left over
  virtual float minHeight() const { return -1; }
  virtual float preferredHeight() const { return -1; }
  virtual float flexibleHeight() const { return -1; }
  virtual int layoutPriority() const { return 0; }
  // Whether the group around the element passes it over.
  virtual bool ignoresLayout() const { return false; }
};

// Sets sizes and places of rectangles.
class LayoutController {
 public:
  virtual ~LayoutController() = default;
  virtual void layOutHorizontally() = 0;
  virtual void layOutVertically() = 0;
};
class GroupController : public LayoutController {};  // sets the places of its children
class SelfController : public LayoutController {};  // sets its own size, before its group places it

// The size that the elements of a rectangle ask for; 0 when there are none.
float minSize(const Ref<Transform>& place, Axis axis);
// The preferred size, but at least the minimum.
float preferredSize(const Ref<Transform>& place, Axis axis);
float flexibleSize(const Ref<Transform>& place, Axis axis);

// Asks for the layout of a rectangle to be worked out anew, with the groups above it.
void markForLayout(Transform& place);
void markForLayout(const Ref<Transform>& place);
// All rectangles that were marked for layout since the last call, each once, by id.
std::vector<Ref<Transform>> takeLayoutMarks();
// Works out the layout from this rectangle down, at once.
void rebuildNow(const Ref<Transform>& place);

// How far a group's children stay from its edges, in whole units.
struct Padding {
  int left = 0, right = 0, top = 0, bottom = 0;

  bool operator==(const Padding&) const = default;
};
BOOST_DESCRIBE_STRUCT(Padding, (), (left, right, top, bottom))

// Base of what places the children of its object.
class LayoutGroup : public Component,
                    public LayoutElement,
                    public GroupController,
                    public ResizeHandler {
 public:
  // The children that take part in the layout, in child order.
  std::vector<Ref<Transform>> laidOut() const;

  const Padding& padding() const { return padding_; }
  void setPadding(const Padding& padding) { change(padding_, padding); }
  Align align() const { return align_; }
  void setAlign(Align align) { change(align_, align); }

  void calculateWidths() override;  // also finds out which children take part in the layout
  void calculateHeights() override {}
  float minWidth() const override { return wanted_[0].min; }
  float preferredWidth() const override { return wanted_[0].preferred; }
  float flexibleWidth() const override { return wanted_[0].flexible; }
  float minHeight() const override { return wanted_[1].min; }
  float preferredHeight() const override { return wanted_[1].preferred; }
  float flexibleHeight() const override { return wanted_[1].flexible; }
  void layOutHorizontally() override {}
  void layOutVertically() override {}
  void onResize() override;
  void afterRead() { markForLayout(transform()); }
  BOOST_DESCRIBE_CLASS(LayoutGroup, (Component), (), (), (padding_, align_))

 protected:
  struct Wanted {
    float min = -1, preferred = -1, flexible = -1;
  };

  void onEnable() override { markForLayout(transform()); }
  void onDisable() override;

  // A copy, since whoever gets a new size may lay out the group anew.
  std::vector<Ref<Transform>> children() const { return children_; }
  int count() const { return static_cast<int>(children_.size()); }
  void want(Axis axis, const Wanted& wanted) { wanted_[static_cast<int>(axis)] = wanted; }
  float paddingBefore(Axis axis) const;  // free room on the left or above
  float paddingAlong(Axis axis) const;   // free room on both sides together
  float alignOn(Axis axis) const;  // place of the children: 0 left or above, 1 at the other end
  float sizeOn(Axis axis) const;   // size of the group's own rectangle
  // Places a child this far from the left or upper edge.
  void putChild(const Ref<Transform>& child, Axis axis, float at, float size);

  template <class T>
  void change(T& field, const std::type_identity_t<T>& value) {
    if (field == value) return;
    field = value;
    markForLayout(transform());
  }

 private:
  Padding padding_;
  Align align_ = Align::TopLeft;
  std::vector<Ref<Transform>> children_;
  Wanted wanted_[2];
};

// Places children in one row or column.
class LineGroup : public LayoutGroup {
 public:
  float spacing() const { return spacing_; }
  void setSpacing(float spacing) { change(spacing_, spacing); }
  // Whether the group gives children the size that they ask for, and whether they share the room
  // that is left over.
  void setControls(bool width, bool height);
  void setExpands(bool width, bool height);

  void calculateWidths() override;
  void calculateHeights() override { calculate(Axis::Vertical); }
  void layOutHorizontally() override { layOut(Axis::Horizontal); }
  void layOutVertically() override { layOut(Axis::Vertical); }
  BOOST_DESCRIBE_CLASS(LineGroup, (LayoutGroup), (), (),
                       (spacing_, controlsWidth_, controlsHeight_, expandsWidth_, expandsHeight_))

 protected:
  explicit LineGroup(Axis along) : along_(along) {}

 private:
  Wanted childWants(const Ref<Transform>& child, Axis axis) const;
  bool controls(Axis axis) const {
    return axis == Axis::Horizontal ? controlsWidth_ : controlsHeight_;
  }
  void calculate(Axis axis);
  void layOut(Axis axis);
  void layOutAlong(Axis axis);
  void layOutAcross(Axis axis);
  void put(const Ref<Transform>& child, Axis axis, float at, float room);

  Axis along_;
  float spacing_ = 0;
  bool controlsWidth_ = false, controlsHeight_ = false;
  bool expandsWidth_ = true, expandsHeight_ = true;
};
class HorizontalGroup : public LineGroup {
 public:
  HorizontalGroup() : LineGroup(Axis::Horizontal) {}
  BOOST_DESCRIBE_CLASS(HorizontalGroup, (LineGroup), (), (), ())
};
class VerticalGroup : public LineGroup {
 public:
  VerticalGroup() : LineGroup(Axis::Vertical) {}
  BOOST_DESCRIBE_CLASS(VerticalGroup, (LineGroup), (), (), ())
};

// Places children in cells of one size.
class GridGroup : public LayoutGroup {
 public:
  enum class Constraint { Flexible, FixedColumns, FixedRows };
  BOOST_DESCRIBE_NESTED_ENUM(Constraint, Flexible, FixedColumns, FixedRows)
  enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight };
  BOOST_DESCRIBE_NESTED_ENUM(Corner, UpperLeft, UpperRight, LowerLeft, LowerRight)

  Vec2 cellSize() const { return cellSize_; }
  void setCellSize(const Vec2& size) { change(cellSize_, size); }
  Vec2 spacing() const { return spacing_; }
  void setSpacing(const Vec2& spacing) { change(spacing_, spacing); }
  Constraint constraint() const { return constraint_; }
  void setConstraint(Constraint constraint) { change(constraint_, constraint); }
  int constraintCount() const { return constraintCount_ > 1 ? constraintCount_ : 1; }
  void setConstraintCount(int count) { change(constraintCount_, count); }
  Axis startAxis() const { return startAxis_; }  // whether rows are filled first, or columns
  void setStartAxis(Axis axis) { change(startAxis_, axis); }

  void calculateWidths() override;
  void calculateHeights() override;
  void layOutHorizontally() override;
  void layOutVertically() override;
  static constexpr Limit limits[] = {{"cellSize_", aboveZero}, {"constraintCount_", 1}};
  BOOST_DESCRIBE_CLASS(GridGroup, (LayoutGroup), (), (),
                       (cellSize_, spacing_, constraint_, constraintCount_, startCorner_,
                        startAxis_))

 private:
  int fitting(Axis axis) const;  // the number of cells that have room side by side
  int linesOf(int cells) const;
  Vec2i cells() const;  // how many columns and rows there are
  Vec2 room(const Vec2i& cells) const;

  Vec2 cellSize_{100, 100}, spacing_;
  Constraint constraint_ = Constraint::Flexible;
  int constraintCount_ = 2;
  Corner startCorner_ = Corner::UpperLeft;
  Axis startAxis_ = Axis::Horizontal;
};

// Sizes for layout that are set by hand. They replace those that the other elements of the
// object ask for.
class LayoutSizes : public Component, public LayoutElement {
 public:
  struct Sizes {
    float minWidth = -1, preferredWidth = -1, flexibleWidth = -1;
    float minHeight = -1, preferredHeight = -1, flexibleHeight = -1;

    bool operator==(const Sizes&) const = default;
  };
  const Sizes& sizes() const { return sizes_; }
  void setSizes(const Sizes& sizes);
  void setIgnoresLayout(bool ignores);

  float minWidth() const override { return sizes_.minWidth; }
  float preferredWidth() const override { return sizes_.preferredWidth; }
  float flexibleWidth() const override { return sizes_.flexibleWidth; }
  float minHeight() const override { return sizes_.minHeight; }
  float preferredHeight() const override { return sizes_.preferredHeight; }
  float flexibleHeight() const override { return sizes_.flexibleHeight; }
  int layoutPriority() const override { return priority; }
  bool ignoresLayout() const override { return ignores_; }

  int priority = 1;
  void afterRead() { markForLayout(transform()); }
  BOOST_DESCRIBE_CLASS(LayoutSizes, (Component), (priority), (), (sizes_, ignores_))

 protected:
  void onEnable() override { markForLayout(transform()); }
  void onDisable() override { markForLayout(transform()); }

 private:
  Sizes sizes_;
  bool ignores_ = false;
};
BOOST_DESCRIBE_STRUCT(LayoutSizes::Sizes, (),
                      (minWidth, preferredWidth, flexibleWidth, minHeight, preferredHeight,
                       flexibleHeight))

// Gives its object's rectangle the size that the elements there ask for.
class ContentFitter : public Component, public SelfController {
 public:
  enum class Fit { Free, Min, Preferred };
  BOOST_DESCRIBE_NESTED_ENUM(Fit, Free, Min, Preferred)

  Fit horizontal() const { return horizontal_; }
  Fit vertical() const { return vertical_; }
  void setFit(Fit horizontal, Fit vertical);

  void layOutHorizontally() override { fit(Axis::Horizontal, horizontal_); }
  void layOutVertically() override { fit(Axis::Vertical, vertical_); }
  void afterRead() { markForLayout(transform()); }
  BOOST_DESCRIBE_CLASS(ContentFitter, (Component), (), (), (horizontal_, vertical_))

 protected:
  void onEnable() override { markForLayout(transform()); }
  void onDisable() override { markForLayout(transform()); }

 private:
  void fit(Axis axis, Fit fit);

  Fit horizontal_ = Fit::Free, vertical_ = Fit::Free;
};

}  // namespace engine
