#pragma once
#include "client/render/shadows/per_object_shadow_helper.h"

namespace host {

// Gives its object and what stands below it a sharp shadow of their own. The rules can't ask for one, so
// scenes of the sample hold this component.
class OwnShadow final : public engine::Component {
 public:
  OwnShadow() { join(engine::Pass::Update); }
  BOOST_DESCRIBE_CLASS(OwnShadow, (engine::Component), (), (), ())

 protected:
  void update() override;
  void onDisable() override;

 private:
  engine::Weak<client::PerObjectShadowHelper> shadows_;
  int id_ = 0;  // number of the object's shadow; 0 until there is room for it
};

}  // namespace host
