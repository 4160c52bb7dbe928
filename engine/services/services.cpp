#include "engine/services/services.h"

#include "engine/frame/loop.h"
#include "engine/services/analytics_stand_in.h"
#include "engine/services/chat_stand_in.h"
#include "engine/services/crash_reports_stand_in.h"
#include "engine/services/notifications_stand_in.h"
#include "engine/services/social_network_stand_in.h"

namespace engine {

Services::Services()
    : crashReports(New<CrashReportsStandIn>()),
      analytics(New<AnalyticsStandIn>()),
      notifications(New<NotificationsStandIn>()),
      chat(New<ChatStandIn>()),
      socialNetwork(New<SocialNetworkStandIn>()) {}

Services& services() {
  static auto* one = [] {
    // Runs only at the engine's end, when `one` is ready. It fills the same object anew, so
    // references to it stay valid.
    Loop::atEnd([] { services() = Services(); });
    return new Services;
  }();
  return *one;
}

}  // namespace engine
