#pragma once
#include "client/ui/widgets/lists/list_cell.h"

namespace client::Vorn::UI {

// One cell of a UScrollViewReuse. Its edges are measured in the content, from the anchors.
class UReuseCell : public ListCell {
 public:
  float Width() const;
  void Width(float value);
  float Height() const;
  void Height(float value);
  // The cell's edges. Setting one puts the cell to 0 on the other axis.
  float Left() const;
  void Left(float value);
  float Right() const;
  void Right(float value);
  float Top() const;
  void Top(float value);
  float Bottom() const;
  void Bottom(float value);
  // Set the cell's distances to its anchors.
  void SetOffsetHorizontal(float left, float right);
  void SetOffsetVertical(float top, float bottom);
  void SetAnchors(engine::Vec2 min, engine::Vec2 max);
  void SetScale(float scale);  // scales the cell, from 0 to 1
  void setSibIndex(int index);

  BOOST_DESCRIBE_CLASS(UReuseCell, (ListCell), (), (), ())
};

}  // namespace client::Vorn::UI
