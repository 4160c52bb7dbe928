/*
 * Plans the game's notifications through the engine's notification service. Start registers the
 * channel that PushMsg then uses, so it has to run first. A repeated message gets a clock time and
 * a daily interval, a single one a delay from now.
 */
#include "client/shell/sdk/push_android.h"

#include <ctime>

#include "engine/frame/time.h"
#include "engine/services/services.h"

namespace client {
namespace {

// Registering and scheduling must use the same id, since newer Android versions don't show a
// notification whose channel is unknown.
constexpr const char* channelId = "1001";
constexpr int64_t day = 24 * 60 * 60;

// The next time that the device's clock shows this full hour. An hour that has begun is over.
int64_t NextTime(int hour) {
  std::time_t now = engine::Time::calendarNow();
  std::tm clock{};
  localtime_r(&now, &clock);
  // At 14:30, hour 14 gives tomorrow at 14:00 and hour 20 gives today at 20:00. On the 31st the
  // day becomes 32, which mktime carries into the next month.
  if (clock.tm_hour >= hour) ++clock.tm_mday;
  clock.tm_hour = hour;
  clock.tm_min = clock.tm_sec = 0;
  // Lets mktime work out whether summer time holds at the new time, which may differ from now.
  clock.tm_isdst = -1;
  return std::mktime(&clock);
}

}  // namespace

void PushAndroid::Start() {
  LUA_METHOD(Start);
  engine::services().notifications->registerChannel({.id = channelId,
                                                     .name = "Notification",
                                                     .description = "game notification",
                                                     .showsBadge = true,
                                                     .vibrates = true});
}

void PushAndroid::ClearAllPushMsg() {
  LUA_METHOD(ClearAllPushMsg);
  engine::services().notifications->cancelAll();
}

void PushAndroid::PushMsg(const std::string& title, const std::string& content, int time,
                          bool repeat) {
  LUA_METHOD(PushMsg, title, content, time, repeat);
  engine::Notification notification{.title = title,
                                    .text = content,
                                    .smallIcon = "ic_notification",
                                    .largeIcon = "ic_notification_big",
                                    .style = engine::Notification::Style::BigText};
  if (repeat) {
    notification.fireTime = NextTime(time);
    notification.repeatInterval = day;
  } else {
    notification.fireTime = engine::Time::calendarNow() + time;
  }
  engine::services().notifications->schedule(notification, channelId);
}

}  // namespace client
