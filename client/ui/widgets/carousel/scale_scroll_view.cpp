/*
 * Fills the carousel with the numbers 1 to count and couples it to a scroller. The scroller's
 * value callback moves the cells, while SetPos only starts a glide there.
 */
#include "client/ui/widgets/carousel/scale_scroll_view.h"

#include <numeric>

#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::SceneObject;

void ScaleScrollView::InitWithData(int count, const CallLua_trans_obj& createCall,
                                   const Ref<SceneObject>& cellObj) {
  LUA_METHOD(InitWithData, count, createCall, cellObj);
  // A negative count gives an empty carousel.
  std::vector<int> items(std::max(count, 0));
  std::iota(items.begin(), items.end(), 1);
  createCellLuaCall_ = createCall;
  cellPrefab = cellObj;
  RemoveCopiedCells(cellContainer);
  // The scroller needs the count before the cells are laid out, because a selected cell may make
  // the rules call SetPos.
  scroller->SetTotalCount(static_cast<int>(items.size()));
  UpdateContents(items);
}

void ScaleScrollView::SetPos(float pos) {
  LUA_METHOD(SetPos, pos);
  scroller->ScrollTo(pos, 0.2f, Ease::OutCubic, none);
}

Ref<SceneObject> ScaleScrollView::CellPrefab() const { LUA_GET(CellPrefab, cellPrefab); }

void ScaleScrollView::Initialize() {
  LUA_METHOD(Initialize);
  FancyScrollView::Initialize();
  // Without this listener the scroller's position stays where it is.
  scroller->OnValueChanged({this, [this](float position) { UpdatePosition(position); }});
}

REGISTER_TYPE(ScaleScrollView);

}  // namespace client::Vorn::UI
