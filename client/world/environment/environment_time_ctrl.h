#pragma once
#include "client/assets/held_asset.h"
#include "client/world/environment/et_param.h"
#include "engine/scene/component.h"

namespace client {

// Brings the light of the day with its scene.
class EnvironmentTimeCtrl : public engine::Component {
 public:
  EnvironmentTimeCtrl();

  Ref<client::ETParam> ETParam;
  BOOST_DESCRIBE_CLASS(EnvironmentTimeCtrl, (engine::Component), (ETParam), (), ())

 protected:
  void onEnable() override;
  void onDestroy() override;

 private:
  HeldAsset asset_;
  bool hasAsked_ = false;  // the light was asked for, even if there was none to load
};

}  // namespace client
