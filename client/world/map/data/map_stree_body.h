#pragma once
#include <memory>
#include <vector>

#include "client/core/object.h"
#include "client/scene/actor_data.h"

namespace client {

class MapTreeActor;

// Which bodies of a block no view finds. Views read the marks of thousands, so these lie
// close together.
struct IgnoredBodies {
  std::vector<uint8_t> marks;
  int count = 0;
};

// One thing that stands on a block of the world map, whether it is shown or not.
class MapSTreeBody : public Object {
 public:
  // No view finds the body while this is set: something else stands on its tile.
  bool QuadTreeIgnore() const;
  void QuadTreeIgnore(bool ignore);

  uint32_t GUIDHash = 0;  // the body's identity among all that can be in view
  bool isUnUse = false;   // the body went back to the pool
  ActorData AData;
  // Place in the world; this and the tile are set when the body is handed out.
  engine::Vec2 Position;
  int TileId = 0;
  Ref<MapTreeActor> MTActor;  // the actor that shows the body now
  Delegate<bool(Ref<MapSTreeBody>)> SpawnQueueCallBack;

  static constexpr std::string_view notStored[] = {"isUnUse", "MTActor"};
  BOOST_DESCRIBE_CLASS(MapSTreeBody, (Object),
                       (GUIDHash, isUnUse, AData, Position, TileId, MTActor, SpawnQueueCallBack),
                       (), ())

 private:
  friend class MapQuadTree;

  std::shared_ptr<IgnoredBodies> ignored_;  // marks of the body's block
  size_t place_ = 0;
  bool quadTreeIgnore_ = false;
};

// Bodies for blocks that share their scenery with others.
class MapSTreeBodyPool {
 public:
  static void Init();
  static Ref<MapSTreeBody> GetMapSTreeBody();
  static void PoolQuadTreeBody(const Ref<MapSTreeBody>& body);
  BOOST_DESCRIBE_CLASS(MapSTreeBodyPool, (), (), (), ())
};

}  // namespace client
