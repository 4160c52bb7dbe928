/*
 * Data only: a CityAnimShow record holds a list of CityItem entries, and neither class has
 * behaviour of its own.
 */
#pragma once
#include "client/battle/soldiers/effects/role_action.h"
#include "engine/assets/asset.h"

namespace client {

// How a kind of city fires. Only the rules read these records.
class CityItem : public Object {
 public:
  int AnimID = 0;
  std::string cityName;
  int lowAttackLod = 0, heightAttackLod = 0;
  std::string rotationName, rotationAx;
  int beforeAnim = 0, attackAnim = 0;
  Ref<RoleAction> roleAnim;
  float roleAnimAllTime = 0;
  int afterAnim = 0;
  // Reflection sees only the members listed here, so a new field has to be added to this list as
  // well as declared above.
  BOOST_DESCRIBE_CLASS(CityItem, (Object),
                       (AnimID, cityName, lowAttackLod, heightAttackLod, rotationName, rotationAx,
                        beforeAnim, attackAnim, roleAnim, roleAnimAllTime, afterAnim),
                       (), ())
};

class CityAnimShow : public engine::Record {
 public:
  std::vector<Ref<CityItem>> cityItem;
  BOOST_DESCRIBE_CLASS(CityAnimShow, (engine::Record), (cityItem), (), ())
};

}  // namespace client
