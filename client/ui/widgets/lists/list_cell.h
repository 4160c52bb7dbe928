#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform.h"

namespace client::Vorn::UI {

// The axis along which a list lies.
BOOST_DEFINE_ENUM_CLASS(ScrollDirection, Vertical, Horizontal)

// How the cells of all lists talk to the rules. The binding function gets a new cell and answers a
// Lua table for it; the cell calls functions of that table.
using CallLua_trans_obj = Delegate<Value(Ref<engine::Transform> i)>;
using CallLua_t = Delegate<void(LuaTable table)>;
using CallLua_t_i = Delegate<void(LuaTable table, int f)>;

// A cell of any list. Each function of its Lua table may be missing, and one that fails ends only
// its own call.
class ListCell : public engine::Component {
 public:
  // Lets the rules bind a new cell to its Lua table; called once.
  void ToBindLuaTable(const CallLua_trans_obj& bind);
  void UpdateContent(int item);  // shows an item, given by the number that the rules know

  int dataIndex = -1;  // the item that the cell shows, from 0
  BOOST_DESCRIBE_CLASS(ListCell, (engine::Component), (), (), (madeAs_))

 protected:
  void onDestroy() override;
  template <class Call, class... Item>
  void Tell(const Call& call, Item... item) const {
    if (call) engine::guarded("cell", [&] { call(table_, item...); });
  }

  int told_ = 0;  // the item's number as the rules know it
  CallLua_t_i change_, select_;
  CallLua_t receive_, tweenEnd_, destroy_;

 private:
  friend void RemoveCopiedCells(const Ref<engine::Transform>& place);

  int madeAs_ = 0;  // the cell's id when it was bound: a copy has another one
  LuaTable table_;
};

// Removes cells that came along when somebody copied a whole list: they show items of the original,
// and the copy knows nothing of them. Called before a list makes its first cells.
void RemoveCopiedCells(const Ref<engine::Transform>& place);

// Whether the upper left corner of a cell shows inside the view.
bool IsCellSeen(const Ref<engine::Transform>& cell, const Ref<engine::Transform>& view);

// Makes a new cell below an object, and lets `bind` introduce it to the rules. None when the
// original has no such component, or when the rules have closed the screen.
template <class T, class Bind>
Ref<T> MakeCell(const Ref<engine::SceneObject>& original, const Ref<engine::SceneObject>& place,
                Bind bind) {
  if (original && place && place->transform()->isChildOf(original->transform())) {
    engine::Log::errorOnce("A list can't stand in its own cell, " + original->name());
    return none;  // each copy would hold all former ones
  }
  Ref<engine::SceneObject> made = engine::copy(original, place);
  Ref<T> cell = made ? made->get<T>() : none;
  if (!cell) {
    destroyNow(made);
    return none;
  }
  try {
    bind(cell);
  } catch (const std::exception&) {
    destroyNow(made);
    throw;
  }
  return cell;
}

// Find cells of a list: the one that shows an item, and the last item whose cell is in view.
template <class T>
Ref<engine::Transform> CellOf(const std::vector<Weak<T>>& cells, int item) {
  for (const Ref<T> cell : cells) {
    if (cell && cell->dataIndex == item) return cell->transform();
  }
  return none;
}
template <class T>
int LastSeen(const std::vector<Weak<T>>& cells, const Ref<engine::Transform>& view) {
  int last = 0;
  for (const Ref<T> cell : cells) {
    if (cell && cell->dataIndex > last && IsCellSeen(cell->transform(), view))
      last = cell->dataIndex;
  }
  return last;
}

}  // namespace client::Vorn::UI
