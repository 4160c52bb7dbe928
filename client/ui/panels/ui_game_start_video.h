#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// The screen of the opening video. Nothing can play one yet, so it is over as soon as it starts.
class UIGameStartVideo : public engine::Component {
 public:
  bool VideoEnd = false;
  BOOST_DESCRIBE_CLASS(UIGameStartVideo, (engine::Component), (VideoEnd), (), ())

 protected:
  void start() override;
};

}  // namespace client
