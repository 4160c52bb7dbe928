#pragma once
#include <map>
#include <unordered_map>
#include <vector>

#include "client/scene/lod/lod_change_behaviour.h"
#include "engine/assets/asset.h"

namespace client {

// Which of its models a map object shows.
enum class LodResChangeLODLV { Defualt, LODLV1, LODLV2 };
BOOST_DESCRIBE_ENUM(LodResChangeLODLV, Defualt, LODLV1, LODLV2)

// From height point `Id` on.
struct LodResChangeHP {
  int Id = 0;
  LodResChangeLODLV LodLv = LodResChangeLODLV::Defualt;
};
BOOST_DESCRIBE_STRUCT(LodResChangeHP, (), (Id, LodLv))

// One kind of objects that stand on the world map.
class MapActorInfo : public Object {
 public:
  std::string ATypeName;                             // the kind's own name
  std::string PrefabName;                            // its model's
  int Id = -1;                                       // -1: its place in the list
  std::vector<Ref<LodChangeBehaviour>> LCBehaviour;  // one for each band
  std::vector<LodResChangeHP> LodResChangeHPDatas;
  BOOST_DESCRIBE_CLASS(MapActorInfo, (Object),
                       (ATypeName, PrefabName, Id, LCBehaviour, LodResChangeHPDatas), (), ())
};

// All kinds of objects on the world map.
class MapActor : public engine::Record {
 public:
  // By the kind's own name, or by its id.
  Ref<MapActorInfo> GetMapActorInfo(const std::string& name) const;
  Ref<MapActorInfo> GetMapActorInfoById(int id) const;
  // The kind's model from each height point on; empty when it has one for all.
  std::map<int, LodResChangeLODLV> GetMapActorLodResLv(int mapActorId) const;

  std::vector<Ref<MapActorInfo>> MapActorInfos;
  BOOST_DESCRIBE_CLASS(MapActor, (engine::Record), (MapActorInfos), (), ())
};

}  // namespace client
