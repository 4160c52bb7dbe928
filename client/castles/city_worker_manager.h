#pragma once
#include "client/city/layout/city_building_builder.h"

namespace client {

// Leads the people of one player's city. There are none yet.
class CityWorkerManager : public Object {
 public:
  CityWorkerManager(int64_t castleId, const Ref<engine::Transform>& cityRoot, bool isMySelf,
                    const Ref<CityBuildingBuilder::Table>& buildings);

  void InitPathsData(int cityLength);
  void OnBuildingChange();
  std::vector<engine::Vec3> GetPathList(int begin,
                                        int end) const;  // in the city; empty without ways
  void Disable();
  BOOST_DESCRIBE_CLASS(CityWorkerManager, (Object), (), (), ())
};

}  // namespace client
