/*
 * Records that the service was started, and signs nobody in.
 */
#pragma once
#include "engine/services/recorder.h"
#include "engine/services/social_network.h"

namespace engine {

class SocialNetworkStandIn : public SocialNetwork, public Recorder {
 public:
  void start() override { record("start"); }
};

}  // namespace engine
