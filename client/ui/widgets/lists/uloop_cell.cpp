#include "client/ui/widgets/lists/uloop_cell.h"

#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/own_scale.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

void ULoopCell::Init(const CallLua_trans_obj& bindLuaTable) {
  LUA_METHOD(Init, bindLuaTable);
  ToBindLuaTable(bindLuaTable);
}

void ULoopCell::Rush(int index) {
  LUA_METHOD(Rush, index);
  dataIndex = index;
  EngineObjectExtensions::SetUIActive(object(), true);
  UpdateContent(index + 1);
  if (Ref<engine::SceneObject> cell = object()) cell->setName(std::to_string(index));
}

void ULoopCell::Reveive() {
  LUA_METHOD(Reveive);
  EngineObjectExtensions::SetUIActive(object(), false);
  Tell(receive_);
}

void ULoopCell::SetParent(const Ref<engine::Transform>& parent) {
  LUA_METHOD(SetParent, parent);
  // The cell keeps its place within its parent, not in the world: so it stays hidden also in a
  // panel that is scaled to nothing.
  transform()->setParent(parent, false);
  EngineObjectExtensions::ChangeParent(transform(), parent);  // the list may be hidden meanwhile
  SetOwnScale(*transform(), engine::Vec3::one);
}

void ULoopCell::TweenEnd() {
  LUA_METHOD(TweenEnd);
  Tell(tweenEnd_);
}

Ref<engine::Transform> ULoopCell::RectTrans() const { LUA_GET(RectTrans, transform()); }
int ULoopCell::DataIndex() const { LUA_GET(DataIndex, dataIndex); }

REGISTER_TYPE(ULoopCell);

}  // namespace client::Vorn::UI
