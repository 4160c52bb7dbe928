#pragma once
#include <string>

#include "client/assets/held_asset.h"
#include "engine/assets/template.h"
#include "engine/math/math.h"
#include "engine/scene/transform.h"

namespace client {

// A resource that belongs to a city's wall, and the one copy of it that stands there. Given up
// while it loads, it never arrives.
class WallPiece : public Object {
 public:
  explicit WallPiece(const std::string& path);

  // Calls with the loaded resource, or with none when it is missing, and then once more if it is
  // downloaded. The call may come before this returns.
  void Load(const Delegate<void(Ref<engine::Template>)>& arrived);
  bool IsLoading() const;
  // Puts a copy below the parent, unturned and with the template's own scale.
  Ref<engine::Transform> Stand(const Ref<engine::Template>& source,
                               const Ref<engine::Transform>& parent, engine::Vec3 place);
  void Destroy();  // destroys the copy, too

  std::string path;
  Weak<engine::Transform> copy;
  BOOST_DESCRIBE_CLASS(WallPiece, (Object), (path, copy), (), ())

 private:
  HeldAsset asset_;
  bool isMissing_ = false;
};

}  // namespace client
