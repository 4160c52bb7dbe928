/*
 * Drives a single animation actor that marks a place: Show moves it there and plays it, or starts
 * it with the prefab while its resources aren't ready.
 */
#include "client/world/fog/fog_sel_container.h"

namespace client {

FogSelContainer::FogSelContainer(const std::string& name) {
  LUA_CONSTRUCTOR(FogSelContainer, name);
}

void FogSelContainer::Show(engine::Vec2 world2DPos) {
  LUA_METHOD(Show, world2DPos);
  engine::Vec3 place{world2DPos.x, Height, world2DPos.y};
  acitveFogAnim_->SetPosition(place + PositionOffset, false);
  acitveFogAnim_->SetLocalScale(Scale);
  if (acitveFogAnim_->IsResReady()) return acitveFogAnim_->Play();
  // The path is handed over only here, so changing it has no effect while the resources stay
  // ready.
  acitveFogAnim_->PrefabPath = PrefabPath;
  acitveFogAnim_->Start();
}

void FogSelContainer::Hide() {
  LUA_METHOD(Hide);
  acitveFogAnim_->Disable();
  OnAnimDone();
}

void FogSelContainer::Destroy() {
  LUA_METHOD(Destroy);
  PrefabPath.clear();
  acitveFogAnim_->Destroy();
}

}  // namespace client
