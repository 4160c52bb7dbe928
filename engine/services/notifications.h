#pragma once
#include <cstdint>
#include <string>

#include "engine/base/object.h"

namespace engine {

// How the device presents the notifications of one kind. The enums have the platform's numbers.
struct NotificationChannel {
  enum class Importance { None = 0, Low = 2, Default = 3, High = 4 };
  enum class LockScreen { Secret = -1, Private = 0, Public = 1 };

  std::string id, name, description;
  Importance importance = Importance::Default;
  bool bypassesDoNotDisturb = false;
  bool showsBadge = false;
  bool lights = false;
  bool vibrates = false;
  LockScreen lockScreen = LockScreen::Private;
};

struct Notification {
  enum class Style { None = 0, BigText = 2 };

  std::string title, text;
  std::string smallIcon, largeIcon;  // names of pictures in the application package
  Style style = Style::None;
  int64_t fireTime = 0;        // seconds from 1970 to the moment at which the notification shows
  int64_t repeatInterval = 0;  // seconds until the notification comes again; 0 shows it once
};

// Notifications that the device shows while the game isn't in front.
class Notifications : public Object {
 public:
  virtual void registerChannel(const NotificationChannel& channel) = 0;
  virtual void schedule(const Notification& notification, const std::string& channelId) = 0;
  // Removes all notifications, whether scheduled or shown already.
  virtual void cancelAll() = 0;
};

}  // namespace engine
