#pragma once
#include <vector>

#include "engine/services/notifications.h"

namespace engine {

// A stand-in for the device's notifications, which keeps what is scheduled and shows nothing.
class NotificationsStandIn : public Notifications {
 public:
  void registerChannel(const NotificationChannel& channel) override { channels.push_back(channel); }
  void schedule(const Notification& notification, const std::string& channelId) override {
    waiting.push_back({notification, channelId});
  }
  void cancelAll() override { waiting.clear(); }

  struct Waiting {
    Notification notification;
    std::string channelId;
  };
  std::vector<Waiting> waiting;
  std::vector<NotificationChannel> channels;
};

}  // namespace engine
