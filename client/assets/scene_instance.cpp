/*
 * Holds back the activation of a scene that is being opened until Activate permits it.
 */
#include "client/assets/scene_instance.h"

namespace client::Vorn::Res {

SceneInstance::SceneInstance(const Ref<engine::SceneOpening>& asyncOp) : asyncOp_(asyncOp) {
  LUA_CONSTRUCTOR(SceneInstance, asyncOp);
}

void SceneInstance::Activate() {
  LUA_METHOD(Activate);
  asyncOp_->allowActivation = true;
}

}  // namespace client::Vorn::Res
