#pragma once
#include "engine/services/analytics.h"
#include "engine/services/chat.h"
#include "engine/services/crash_reports.h"
#include "engine/services/notifications.h"
#include "engine/services/social_network.h"

namespace engine {

// The outside services that the game speaks to. The host derives each real one from its interface
// and puts it here before the game starts. Until then a stand-in records what the service is asked
// for. Every end of the engine brings the stand-ins back.
struct Services {
  Services();

  Ref<CrashReports> crashReports;
  Ref<Analytics> analytics;
  Ref<Notifications> notifications;
  Ref<Chat> chat;
  Ref<SocialNetwork> socialNetwork;
};

Services& services();

}  // namespace engine
