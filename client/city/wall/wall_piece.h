#pragma once
#include <string>

#include "client/assets/held_asset.h"
#include "engine/assets/template.h"
#include "engine/math/math.h"
#include "engine/scene/transform.h"

namespace client {

// A resource that belongs to a city's wall, and the one copy of it that stands there. Given up while it
// loads, it never arrives.
class WallPiece : public Object {
 public:
  explicit WallPiece(const std::string& path);

  // With none when it is missing, and then once more if it is downloaded. May call before it returns.
  void Load(const Delegate<void(Ref<engine::Template>)>& arrived);
  bool IsLoading() const;
  // Below the parent, unturned. Its scale there is the template's own.
  Ref<engine::Transform> Stand(const Ref<engine::Template>& source,
                               const Ref<engine::Transform>& parent, engine::Vec3 place);
  void Destroy();  // with its copy

  std::string path;
  Weak<engine::Transform> copy;
  BOOST_DESCRIBE_CLASS(WallPiece, (Object), (path, copy), (), ())

 private:
  HeldAsset asset_;
  bool isMissing_ = false;
};

}  // namespace client
