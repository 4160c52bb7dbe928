#pragma once
#include <string>
#include <vector>

#include "client/scene/actor.h"
#include "engine/math/math.h"

namespace client {

// A rectangle of the ground with what stands on it.
class Block : public Object {
 public:
  explicit Block(const std::string& tag);

  bool Contains(engine::Vec2 point) const;  // the upper edges belong to the next block
  void ChangeCenter(engine::Vec2 center);
  // Takes over another block's place and actors; its own are dropped.
  void ChangeCenter(const Ref<Block>& block);
  void ChangeSize(engine::Vec2 size);  // the block's lower left corner stays

  void Tick(float deltaTime);
  void Destroy();  // destroys the actors

  engine::Rect BlockReck;
  std::vector<Ref<Actor>> Actors;
  float Height = 0;
  std::string Tag;
  BOOST_DESCRIBE_CLASS(Block, (Object), (BlockReck, Actors, Height, Tag), (), ())
};

}  // namespace client
