#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "client/scene/actor_data.h"
#include "engine/assets/template.h"

namespace client {

// The layers into which the map's tools sort what stands there. The client reads none of this.
struct DemoData : ActorData {
  Ref<engine::Template> DemoPrefab;  // template that is shown in the actor's place
};
BOOST_DESCRIBE_STRUCT(DemoData, (ActorData), (DemoPrefab))

struct LayerActors {
  std::vector<ActorData> ActorDatas, Actro960Datas;
  std::vector<DemoData> DemoDatas;
  std::string Name;
};
BOOST_DESCRIBE_STRUCT(LayerActors, (), (ActorDatas, Actro960Datas, DemoDatas, Name))

// What stands on one block, layer by layer.
class MapLayer : public engine::Record {
 public:
  std::vector<LayerActors> MapActors;
  int MapNum = 0;
  BOOST_DESCRIBE_CLASS(MapLayer, (engine::Record), (MapActors, MapNum), (), ())
};

// The layers of the whole map.
class LayerDefine : public engine::Record {
 public:
  BOOST_DESCRIBE_CLASS(LayerDefine, (engine::Record), (), (), (_layerNames, _layerOrder))

 private:
  std::vector<std::string> _layerNames;
  std::vector<int> _layerOrder;
};

}  // namespace client
