#pragma once
#include "client/ui/widgets/lists/list_cell.h"

namespace client::Vorn::UI {

// One cell of a ULoopScrollRectBase, which shows one item after another.
class ULoopCell : public ListCell {
 public:
  // Once, for a new cell.
  void Init(const CallLua_trans_obj& bindLuaTable);
  // Shows an item, counted from 0.
  void Rush(int index);
  // Put away.
  void Reveive();
  void SetParent(const Ref<engine::Transform>& parent);
  // Its own way into view has ended.
  void TweenEnd();

  Ref<engine::Transform> RectTrans() const;
  int DataIndex() const;
  BOOST_DESCRIBE_CLASS(ULoopCell, (ListCell), (), (), ())
};

}  // namespace client::Vorn::UI
