#pragma once
#include <vector>

#include "client/ui/widgets/carousel/cell.h"
#include "client/ui/widgets/lists/cell_passes.h"

namespace client::Vorn::UI {

class NullContext : public Object {
 public:
  BOOST_DESCRIBE_CLASS(NullContext, (Object), (), (), ())
};

// A row of cells around a position, which counts in items. Places in the view go from 0 to 1.
class FancyScrollView : public engine::Component {
 public:
  float cellInterval = 0.2f;  // the distance between two cells, as a share of the view
  float scrollOffset = 0.5f;  // the place in the view of the item at the position
  bool loop = false;          // after the last item comes the first one again
  Weak<engine::Transform> cellContainer;
  BOOST_DESCRIBE_CLASS(FancyScrollView, (engine::Component),
                       (cellInterval, scrollOffset, loop, cellContainer), (), ())

 protected:
  virtual Ref<engine::SceneObject> CellPrefab() const = 0;
  virtual void Initialize();  // called once, before the first cells are made
  virtual void UpdateContents(const std::vector<int>& itemsSource);
  virtual void Relayout();
  virtual void Refresh();  // tells all cells their items, also cells that keep theirs
  virtual void UpdatePosition(float position);

  std::vector<int> itemsSource_;
  CallLua_trans_obj createCellLuaCall_;

 private:
  void UpdatePosition(float position, bool forceRefresh);
  static int CircularIndex(int i, int size);
  void ResizePool(int needed);
  void UpdateCells(float firstPosition, int firstIndex, bool forceRefresh);
  void UpdateCell(Cell& cell, int index, float position, bool forceRefresh);

  std::vector<Weak<Cell>> pool_;  // item i has the cell i modulo the size of the pool
  bool initialized_ = false;
  float currentPosition_ = 0;
  CellPasses passes_;
};

}  // namespace client::Vorn::UI
