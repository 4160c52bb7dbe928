#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client::UI::StaticBindComponent {

// The root component of every panel.
class UIPrefabManifest : public engine::Component {
 public:
  int PanelId = 0;
  BOOST_DESCRIBE_CLASS(UIPrefabManifest, (engine::Component), (PanelId), (), ())
};

}  // namespace client::UI::StaticBindComponent
