/*
 * Holds one resource and the copy made of it. Load passes the resource to its callback, which is
 * expected to call Stand to place the copy; Destroy removes the copy and releases the resource. A
 * piece counts as loading until a copy stands or the resource proves missing.
 */
#include "client/city/wall/wall_piece.h"

#include "engine/scene/scene.h"

namespace client {

using engine::Template;
using engine::Transform;

WallPiece::WallPiece(const std::string& path) : path(path) { LUA_CONSTRUCTOR(WallPiece, path); }

void WallPiece::Load(const Delegate<void(Ref<Template>)>& arrived) {
  LUA_METHOD(Load, arrived);
  isMissing_ = path.empty();  // the rules don't know the model
  if (isMissing_) return arrived(none);
  asset_.LoadUnpaced(path, this, [this, arrived](const Ref<Template>& source) {
    // Set before the callback runs, because the callback may lead to IsLoading, as LoadFinish
    // does.
    isMissing_ = !source;
    arrived(source);
    return true;
  });
}

bool WallPiece::IsLoading() const {
  LUA_METHOD(IsLoading);
  return !copy && !isMissing_;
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
  if (copy) engine::destroy(copy->object());
  copy = none;
  asset_.Release();
}

}  // namespace client
