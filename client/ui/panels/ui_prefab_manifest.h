#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client::UI::StaticBindComponent {

// The root component of every panel.
class UIPrefabManifest : public engine::Component {
 public:
  BOOST_DESCRIBE_CLASS(UIPrefabManifest, (engine::Component), (), (), ())
};

}  // namespace client::UI::StaticBindComponent
