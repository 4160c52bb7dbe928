#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client::Vorn::UI {

// The blurred picture behind a panel. Nothing takes one yet.
class UScreenBlur : public engine::Component {
 public:
  void manualReset(const Delegate<void()>& finishCb);
  void ReleaseCapture();
  BOOST_DESCRIBE_CLASS(UScreenBlur, (engine::Component), (), (), ())
};

}  // namespace client::Vorn::UI
