#include "client/ui/widgets/carousel/cell.h"

#include "client/core/engine_object_extensions.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

int Cell::AnimatorHash::Scroll() {
  static const int hash = engine::Animator::hash("scroll");
  return hash;
}

void Cell::ToBindLuaTable(const CallLua_trans_obj& bind) {
  LUA_METHOD(ToBindLuaTable, bind);
  origin.Made(*this);
  cellTable_ = BindCell(bind, transform());
  if (!cellTable_) return;
  cellChangeCall_ = cellTable_.Get<CallLua_t_i>("ChangeCell");
  funDestory_ = cellTable_.Get<CallLua_t>("OnCellDestory");
  cellSelectCall_ = cellTable_.Get<CallLua_t_i>("SelectCell");
}

void Cell::UpdateContent(int itemData) {
  LUA_METHOD(UpdateContent, itemData);
  currIndex_ = itemData;
  TellCell(cellChangeCall_, cellTable_, itemData);
}

void Cell::UpdatePosition(float position) {
  LUA_METHOD(UpdatePosition, position);
  currentPosition_ = position;
  Ref<engine::Animator> pose = animator;
  if (pose && pose->running()) {
    pose->play(AnimatorHash::Scroll(), position);
    pose->setSpeed(0);
  }
  if (position > 0.499 && position < 0.511) TellCell(cellSelectCall_, cellTable_, currIndex_);
}

bool Cell::IsVisible() const {
  LUA_GET(IsVisible);
  return object()->active();
}
void Cell::SetVisible(bool visible) {
  LUA_METHOD(SetVisible, visible);
  if (!visible) currentPosition_ = 0;  // or it would come back with its last item in the middle
  EngineObjectExtensions::SetUIActiveByDefault(object(), visible);
}

void Cell::onEnable() {
  LUA_METHOD(onEnable);
  UpdatePosition(currentPosition_);
}
void Cell::onDestroy() {
  LUA_METHOD(onDestroy);
  TellCell(funDestory_, cellTable_);
}

REGISTER_TYPE(Cell);

}  // namespace client::Vorn::UI
