#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// Names a place on a model, for weapons and effects.
class UnitBindPoint : public engine::Component {
 public:
  std::string key;
  BOOST_DESCRIBE_CLASS(UnitBindPoint, (engine::Component), (key), (), ())
};

// Stands on the model and knows these places.
class UnitBindManager : public engine::Component {
 public:
  // The model itself for an unknown one.
  Ref<engine::Transform> GetBindPointByKey(const Ref<ChaState>& chaState, const std::string& key);

  std::vector<Weak<UnitBindPoint>> bindPoints;
  BOOST_DESCRIBE_CLASS(UnitBindManager, (engine::Component), (bindPoints), (), ())

 private:
  Ref<engine::Transform> Find(const std::string& key) const;  // among those known
};

}  // namespace client::Vorn::ShootingGame
