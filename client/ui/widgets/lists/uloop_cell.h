#pragma once
#include "client/ui/widgets/lists/cell_calls.h"

namespace client::Vorn::UI {

// One cell of a ULoopScrollRectBase, which shows one item after another.
class ULoopCell : public engine::Component {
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
  CellRules rules;
  BOOST_DESCRIBE_CLASS(ULoopCell, (engine::Component), (), (), (rules))

 protected:
  void onDestroy() override;

 private:
  int dataIndex_ = 0;
};

}  // namespace client::Vorn::UI
