#pragma once
#include <string>

#include "client/core/pools/pool_element.h"
#include "client/scene/worn.h"
#include "engine/scene/transform.h"

namespace client {

// The name of an area, written on the ground.
class MapArea : public IPoolElement {
 public:
  // Sets the name of the area, and its place in world x and z.
  void SetData(const Ref<engine::Transform>& labelRoot, const std::string& text,
               engine::Vec2 place);
  void Start();  // loads the name's model
  void Enable();
  void SetVisible(bool show);  // shows nothing until the model is there
  void Destroy() override;

  std::string name;
  Weak<engine::Transform> root;
  engine::Vec2 position;
  BOOST_DESCRIBE_CLASS(MapArea, (IPoolElement), (name, root, position), (), ())

 private:
  void TakeModel();

  Worn model_;
  Weak<engine::Transform> label_;
  int originLayer_ = 0;
};

}  // namespace client
