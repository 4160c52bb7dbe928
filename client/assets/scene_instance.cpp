#include "client/assets/scene_instance.h"

namespace client::Vorn::Res {

SceneInstance::SceneInstance(const Ref<engine::SceneOpening>& asyncOp) : _asyncOp(asyncOp) {
  LUA_CONSTRUCTOR(SceneInstance, asyncOp);
}

void SceneInstance::Activate() {
  LUA_METHOD(Activate);
  _asyncOp->allowActivation = true;
}

}  // namespace client::Vorn::Res
