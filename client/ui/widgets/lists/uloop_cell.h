#pragma once
#include "client/ui/widgets/lists/list_cell.h"

namespace client::Vorn::UI {

// One cell of a ULoopScrollRectBase. It shows one item after another.
class ULoopCell : public ListCell {
 public:
  // Lets the rules bind a new cell to its Lua table; called once.
  void Init(const CallLua_trans_obj& bindLuaTable);
  // Shows an item, counted from 0.
  void Rush(int index);
  // Hides the cell, which is put away, and tells the rules.
  void Reveive();
  void SetParent(const Ref<engine::Transform>& parent);
  // Tells the rules that the cell has come into view.
  void TweenEnd();

  Ref<engine::Transform> RectTrans() const;
  int DataIndex() const;
  BOOST_DESCRIBE_CLASS(ULoopCell, (ListCell), (), (), ())
};

}  // namespace client::Vorn::UI
