#pragma once
#include <functional>
#include <vector>

#include "client/core/object.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform.h"

namespace client::Vorn::UI {

// How the cells of all lists talk to the rules. The binding function gets a new cell and answers its
// table; the cell calls functions of that table.
using CallLua_trans_obj = Delegate<Value(Ref<engine::Transform> i)>;
using CallLua_t = Delegate<void(LuaTable table)>;
using CallLua_t_i = Delegate<void(LuaTable table, int f)>;

// The table of a cell, and the functions that the rules have put there. Any may be missing. One that fails costs this
// one call, and the list goes on.
struct CellRules {
  // Once, for a new cell.
  void Bind(const CallLua_trans_obj& bind, const engine::Component& cell);
  void Change(int item) const { Tell(change_, item); }
  void Select(int item) const { Tell(select_, item); }
  void Receive() const { Tell(receive_); }
  void TweenEnd() const { Tell(tweenEnd_); }
  void Destroy() const { Tell(destroy_); }

  // Tells a cell that its list has made from one that came along when somebody copied the whole list. The copy
  // of the list knows nothing of that one, which shows an item of the original.
  bool IsCopied(const engine::Component& cell) const {
    return madeAs_ != 0 && madeAs_ != cell.id();
  }
  BOOST_DESCRIBE_CLASS(CellRules, (), (), (), (madeAs_))

 private:
  template <class Call, class... Item>
  void Tell(const Call& call, Item... item) const {
    if (call) engine::guarded("cell", [&] { call(table_, item...); });
  }

  int madeAs_ = 0;  // its id then, which copies take over
  LuaTable table_;
  CallLua_t_i change_, select_;
  CallLua_t receive_, tweenEnd_, destroy_;
};

// Whether the upper left corner of a cell shows inside the view.
bool IsCellSeen(const Ref<engine::Transform>& cell, const Ref<engine::Transform>& view);

// A new cell below a place, which `bind` introduces to the rules. None when the original has no such component, or
// when the rules have closed the screen.
template <class T, class Bind>
Ref<T> MakeCell(const Ref<engine::SceneObject>& original, const Ref<engine::SceneObject>& place,
                Bind bind) {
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

// Among the cells of a list, of which `item` tells what each shows: the one with this item, and the last item whose
// cell is in view.
template <class T, class Item>
Ref<engine::Transform> CellOf(const std::vector<Weak<T>>& cells, Item item, int index) {
  for (const Ref<T> cell : cells) {
    if (cell && std::invoke(item, *cell) == index) return cell->transform();
  }
  return none;
}
template <class T, class Item>
int LastSeen(const std::vector<Weak<T>>& cells, Item item, const Ref<engine::Transform>& view) {
  int last = 0;
  for (const Ref<T> cell : cells) {
    const int shown = cell ? std::invoke(item, *cell) : 0;
    if (shown > last && IsCellSeen(cell->transform(), view)) last = shown;
  }
  return last;
}

// Before a list makes its first cells.
template <class T>
void RemoveCopiedCells(const Ref<engine::Transform>& place) {
  if (!place) return;
  for (const auto& child : place->object()->children()) {
    Ref<T> cell = child->template get<T>();
    if (cell && cell->rules.IsCopied(*cell)) destroyNow(child);
  }
}

}  // namespace client::Vorn::UI
