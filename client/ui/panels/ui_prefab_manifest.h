#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client::UI::StaticBindComponent {

// The root component of every panel.
class UIPrefabManifest : public engine::Component {
 public:
  // All tweens of a group, to their ends or back. Who asks hears when the first one is there.
  void PlayUITweenByGroup(int group, const Delegate<void()>& finishCb, bool forward);
  void ImmediateFinishTweenByGroup(int group, bool forward);

  int PanelId = 0;
  BOOST_DESCRIBE_CLASS(UIPrefabManifest, (engine::Component), (PanelId), (), ())
};

}  // namespace client::UI::StaticBindComponent
