#pragma once
#include "client/scene/lactor.h"

namespace client {

class CityBuildingBuilder;

// A castle of the world map, as the rules drive it. So far it only knows its city.
class LCastle : public LActor {
 public:
  LCastle();

  Ref<CityBuildingBuilder> GetCityBuilder() const;
  BOOST_DESCRIBE_CLASS(LCastle, (LActor), (), (), ())

 private:
  Ref<CityBuildingBuilder> cityBuilder_;
};

}  // namespace client
