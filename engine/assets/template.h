#pragma once
#include <optional>

#include "engine/assets/asset.h"
#include "engine/math/math.h"

namespace engine {

class SceneObject;

// A tree of objects as it is written by hand. Everything may be left out:
//
//   {"class": "Template", "name": "Gate", "layer": "City", "transform": {"position": {"y": 2}},
//    "components": [{"class": "Door", "enabled": false, "speed": 3, "handle": "Wing/Handle"}],
//    "children": [{"name": "Wing", "children": [{"name": "Handle"}]}]}
//
// A reference to an object or component of the same tree is the path below the tree's root, "." for
// the root itself; any other name is that of an asset: its path below `Works/Resources` of the
// content, or below the `resources` of the application's package, without the ending.
struct StoredRect {
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  // The position leads from the anchors to the pivot; the size is added to the distance
  // of the anchors.
  Vec2 position, size{100, 100};
};
BOOST_DESCRIBE_STRUCT(StoredRect, (), (anchorMin, anchorMax, pivot, position, size))

struct StoredTransform {
  // Relative to the parent object; angles in degrees.
  Vec3 position = {}, rotation = {}, scale = Vec3::one;
  std::optional<StoredRect> rect;  // makes the object a rectangle of the user interface
};
BOOST_DESCRIBE_STRUCT(StoredTransform, (), (position, rotation, scale, rect))

struct StoredObject {
  std::string name;
  bool active = true, isStatic = false;
  std::string layer, tag;
  StoredTransform transform;
  std::vector<const JsonValue*> components;
  std::vector<StoredObject> children;
};
BOOST_DESCRIBE_STRUCT(StoredObject, (),
                      (name, active, isStatic, layer, tag, transform, components, children))

// An object tree that is stored to make copies of it.
class Template final : public Asset {
 public:
  // Builds a copy of the tree below a parent, named as stored. Its objects sleep until `wakeTree`
  // (engine/scene/scene.h).
  Ref<SceneObject> build(const Ref<SceneObject>& parent = none) const;
  BOOST_DESCRIBE_CLASS(Template, (Asset), (), (), ())

 private:
  void read(JsonDocument file) override;

  JsonDocument file_;  // kept, since the stored components point into the file's JSON
  StoredObject root_;
};

// The root objects of a scene. Its file is found by name in every open bundle, and below "scenes"
// in the built-in resources:
//   {"class": "SceneFile", "objects": [{"name": "Camera"}, {"name": "Ground"}]}
class SceneFile final : public Asset {
 public:
  // Builds the stored root objects in the active scene. They sleep until they are woken.
  std::vector<Ref<SceneObject>> build() const;
  BOOST_DESCRIBE_CLASS(SceneFile, (Asset), (), (), ())

 private:
  void read(JsonDocument file) override;

  JsonDocument file_;
  std::vector<StoredObject> objects_;
};

}  // namespace engine
