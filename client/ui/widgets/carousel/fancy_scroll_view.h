#pragma once
#include <vector>

#include "client/ui/widgets/carousel/cell.h"
#include "client/ui/widgets/lists/cell_passes.h"

namespace client::Vorn::UI {

class NullContext : public Object {
 public:
  BOOST_DESCRIBE_CLASS(NullContext, (Object), (), (), ())
};

// A row of cells around a position, which counts in items. The view spans 0 to 1.
class FancyScrollView : public engine::Component {
 public:
  float cellInterval = 0.2f;  // between two cells
  float scrollOffset = 0.5f;  // where the item at the position stands
  bool loop = false;          // after the last item comes the first one
  Weak<engine::Transform> cellContainer;
  BOOST_DESCRIBE_CLASS(FancyScrollView, (engine::Component),
                       (cellInterval, scrollOffset, loop, cellContainer), (), ())

 protected:
  virtual Ref<engine::SceneObject> CellPrefab() const = 0;
  virtual void Initialize();  // once, before the first cells
  virtual void UpdateContents(const std::vector<int>& itemsSource);
  virtual void Relayout();
  virtual void Refresh();  // also tells cells that keep their item
  virtual void UpdatePosition(float position);

  std::vector<int> itemsSource_;
  CallLua_trans_obj createCellLuaCall_;

 private:
  void UpdatePosition(float position, bool forceRefresh);
  static int CircularIndex(int i, int size);
  void ResizePool(int needed);
  void UpdateCells(float firstPosition, int firstIndex, bool forceRefresh);
  void UpdateCell(Cell& cell, int index, float position, bool forceRefresh);

  std::vector<Weak<Cell>> pool_;  // item i has cell i modulo its size
  bool initialized_ = false;
  float currentPosition_ = 0;
  CellPasses passes_;
};

}  // namespace client::Vorn::UI
