#pragma once
#include <map>
#include <string>

#include "client/assets/held_asset.h"
#include "engine/scene/transform.h"

namespace client {

// Effects, scaffolds and the like that hang on a building or a wall. Each has a holder of its own, named after
// its path. What is put away stays there, to be shown again.
class HungAssets : public Object {
 public:
  using Begins = Delegate<void(Ref<engine::SceneObject> copy)>;

  // How it hangs below its holder.
  struct Shape {
    engine::Vec3 place, scale = engine::Vec3::one;
    BOOST_DESCRIBE_CLASS(Shape, (), (place, scale), (), ())
  };
  // Below the parent, unturned, as soon as it has loaded; else it is there already, and shows in this shape from now
  // on. The callback hears each time. One that is missing leaves nothing.
  void Show(const std::string& key, const std::string& path, const Ref<engine::Transform>& parent,
            const Shape& shape, const Begins& begins);
  // It may still close; then HidePutAway ends it, unless it was to show again meanwhile. Answers its holder.
  Ref<engine::SceneObject> PutAway(const std::string& key);
  void HidePutAway(const std::string& key);
  void MoveTo(engine::Vec3 place);  // all of them, and those to come
  // Each below the object there that is named like the one from which it hangs. Without such an object it goes.
  void MoveInto(const Ref<engine::Transform>& model);
  void Drop();

  static void PlayEffect(const Ref<engine::SceneObject>& copy);
  void StopEffect(const std::string& key);
  BOOST_DESCRIBE_CLASS(HungAssets, (Object), (), (), ())

 private:
  struct Hanging {
    Weak<engine::SceneObject> holder;
    Weak<engine::Transform> copy;  // as soon as it has loaded
    HeldAsset asset;
    Shape shape;
    Begins begins;  // as it was asked for last, which may be while it loads
    bool isPutAway = false;

    void Begin() const;
  };
  Hanging* Find(const std::string& key);
  std::map<std::string, Hanging> all_;
  engine::Vec3 place_;
};

}  // namespace client
