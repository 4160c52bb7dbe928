#pragma once
#include <optional>
#include <unordered_map>
#include <vector>

#include "client/core/object.h"
#include "engine/assets/asset.h"

namespace client {

// What the shadows do in a band.
BOOST_DEFINE_ENUM_CLASS(ShadowOp, VISIBLE, CLOSE, UPDATE, REALTIME)

// A band of camera heights.
struct LodData {
  float Min = 0, Max = 0;
  int Id = 0;  // the band's place in the list
  ShadowOp ShadowOpVal = ShadowOp::VISIBLE;

  std::string slip() const { return Min < Max ? "" : "its Max isn't above its Min"; }
};
BOOST_DESCRIBE_STRUCT(LodData, (), (Min, Max, Id, ShadowOpVal))

// A height at which kinds of map objects change their model.
struct LodResLodData {
  int Id = 0;  // the point's place in the list
  float HeightPoint = 0;
};
BOOST_DESCRIBE_STRUCT(LodResLodData, (), (Id, HeightPoint))

// The levels of detail of a world map. Both lists are ordered by height.
class MapLod : public engine::Record {
 public:
  void InitRunTimeData();  // to be called once the record is loaded
  // The height point with this id, or none.
  std::optional<LodResLodData> GetLodResLData(int id) const;

  std::vector<LodData> LodDatas;
  std::vector<LodResLodData> LodResChangeHeight;
  BOOST_DESCRIBE_CLASS(MapLod, (engine::Record), (LodDatas, LodResChangeHeight), (), ())

 private:
  std::unordered_map<int, LodResLodData> heightPoints_;
  bool isBuilt_ = false;
};

}  // namespace client
