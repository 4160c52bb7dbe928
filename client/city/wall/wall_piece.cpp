#include "client/city/wall/wall_piece.h"

#include "client/assets/asset_reference.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Template;
using engine::Transform;
using Vorn::Res::AssetReference;

WallPiece::WallPiece(const std::string& path) : path(path) { LUA_CONSTRUCTOR(WallPiece, path); }

void WallPiece::Load(const Delegate<void(Ref<Template>)>& arrived) {
  LUA_METHOD(Load, arrived);
  arrived_ = arrived;
  asset_ = New<AssetReference>(path, AssetReference::Callback(this, &WallPiece::OnLoaded));
  Ref(asset_)->LoadAssetAsync();
}

void WallPiece::OnLoaded(Ref<Vorn::Res::AssetOperationHandle> handle) {
  LUA_METHOD(OnLoaded, handle);
  if (!asset_) return;
  auto arrived = std::exchange(arrived_, none);
  arrived(refCast<Template>(handle->AssetObject()));
}

Ref<Transform> WallPiece::Stand(const Ref<Template>& source, const Ref<Transform>& parent,
                                engine::Vec3 place) {
  LUA_METHOD(Stand, source, parent, place);
  Ref<Transform> made = engine::copy(source, parent->object())->transform();
  made->setLocalPosition(place);
  made->setLocalRotation(engine::Quat::identity);
  copy = made;
  return made;
}

void WallPiece::Destroy() {
  LUA_METHOD(Destroy);
  arrived_ = none;
  if (copy) engine::destroy(copy->object());
  copy = none;
  if (Ref<AssetReference> asset = std::exchange(asset_, none)) asset->Release();
}

}  // namespace client
