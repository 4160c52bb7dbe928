#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// Names a place on a model, where weapons and effects are put.
class UnitBindPoint : public engine::Component {
 public:
  std::string key;
  BOOST_DESCRIBE_CLASS(UnitBindPoint, (engine::Component), (key), (), ())
};

// Stands on a model and knows its named places.
class UnitBindManager : public engine::Component {
 public:
  // The place of that name, or the model itself when it has none.
  Ref<engine::Transform> GetBindPointByKey(const Ref<ChaState>& chaState, const std::string& key);

  std::vector<Weak<UnitBindPoint>> bindPoints;
  BOOST_DESCRIBE_CLASS(UnitBindManager, (engine::Component), (bindPoints), (), ())

 private:
  Ref<engine::Transform> Find(const std::string& key) const;  // looks among the known places only
};

}  // namespace client::Vorn::ShootingGame
