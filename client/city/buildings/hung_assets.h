#pragma once
#include <map>
#include <string>

#include "client/assets/held_asset.h"
#include "engine/scene/transform.h"

namespace client {

// Effects, scaffolds and the like that hang on a building or a wall. Each has a holder of its own,
// named after its path. What is put away stays in its holder, to be shown again.
class HungAssets : public Object {
 public:
  using Begins = Delegate<void(Ref<engine::SceneObject> copy)>;

  // How an asset hangs below its holder.
  struct Shape {
    engine::Vec3 place, scale = engine::Vec3::one;
    BOOST_DESCRIBE_CLASS(Shape, (), (place, scale), (), ())
  };
  // Shows an asset below a parent, unturned, as soon as it has loaded. One that is there already
  // takes the new shape. The callback hears each time. A missing asset leaves nothing.
  void Show(const std::string& key, const std::string& path, const Ref<engine::Transform>& parent,
            const Shape& shape, const Begins& begins);
  // Marks an asset as put away, and answers its holder. Its closing action may still play; then
  // HidePutAway hides it, unless it was to show again meanwhile.
  Ref<engine::SceneObject> PutAway(const std::string& key);
  void HidePutAway(const std::string& key);
  void MoveTo(engine::Vec3 place);  // moves all holders, and those to come
  // Moves each holder to another model, below the object that is named like its present parent.
  // Without such an object the holder goes.
  void MoveInto(const Ref<engine::Transform>& model);
  void Drop();

  static void PlayEffect(const Ref<engine::SceneObject>& copy);
  void StopEffect(const std::string& key);
  BOOST_DESCRIBE_CLASS(HungAssets, (Object), (), (), ())

 private:
  struct Hanging {
    Weak<engine::SceneObject> holder;
    Weak<engine::Transform> copy;  // copy of the asset, as soon as it has loaded
    HeldAsset asset;
    Shape shape;
    Begins begins;  // latest callback, which may change while the asset loads
    bool isPutAway = false;

    void Begin() const;
  };
  Hanging* Find(const std::string& key);
  std::map<std::string, Hanging> all_;
  engine::Vec3 place_;
};

}  // namespace client
