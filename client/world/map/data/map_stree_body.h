#pragma once
#include "client/core/object.h"
#include "client/scene/actor_data.h"

namespace client {

class MapTreeActor;

// One thing that stands on a block of the world map, whether it is shown or not.
class MapSTreeBody : public Object {
 public:
  uint32_t GUIDHash = 0;        // its identity among all that can be in view
  bool QuadTreeIgnore = false;  // no view finds it: something else stands on its tile
  bool isUnUse = false;         // it went back to the pool
  ActorData AData;
  engine::Vec2 Position;  // in the world; it and the tile are set when the body is handed out
  int TileId = 0;
  Ref<MapTreeActor> MTActor;  // what shows it now
  Delegate<bool(Ref<MapSTreeBody>)> SpawnQueueCallBack;

  static constexpr std::string_view notStored[] = {"QuadTreeIgnore", "isUnUse", "MTActor"};
  BOOST_DESCRIBE_CLASS(MapSTreeBody, (Object),
                       (GUIDHash, QuadTreeIgnore, isUnUse, AData, Position, TileId, MTActor,
                        SpawnQueueCallBack),
                       (), ())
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
