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
  using Shown = Delegate<void(Ref<engine::SceneObject> copy)>;

  // How it hangs below its holder.
  struct Shape {
    engine::Vec3 place, scale = engine::Vec3::one;
    BOOST_DESCRIBE_CLASS(Shape, (), (place, scale), (), ())
  };
  // The holder of what hangs there already, or still loads; it shows in this shape from now on.
  Ref<engine::SceneObject> ShowAgain(const std::string& key, const Shape& shape);
  // It may still close; then HidePutAway ends it, unless it was to show again meanwhile.
  Ref<engine::SceneObject> PutAway(const std::string& key);
  void HidePutAway(const std::string& key);
  // Below the parent, unturned, as soon as it has loaded. One that is missing leaves nothing.
  void Hang(const std::string& key, const std::string& path, const Ref<engine::Transform>& parent,
            const Shape& shape, const Shown& shown);
  void MoveTo(engine::Vec3 place);  // all of them, and those to come
  void Drop();

  // Effects begin to play where they were hung, unless they were put away meanwhile.
  static void BeginEffect(const Ref<engine::SceneObject>& copy);
  static void PlayEffect(const Ref<engine::SceneObject>& holder);
  void StopEffect(const std::string& key);
  BOOST_DESCRIBE_CLASS(HungAssets, (Object), (), (), ())

 private:
  struct Hanging {
    Weak<engine::SceneObject> holder;
    Weak<engine::Transform> copy;  // as soon as it has loaded
    HeldAsset asset;
    Shape shape;
    bool isPutAway = false;

    void Fit() const;
  };
  Hanging* Find(const std::string& key);
  std::map<std::string, Hanging> all_;
  engine::Vec3 place_;
};

}  // namespace client
