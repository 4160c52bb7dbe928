#include "client/shell/device/power.h"

#include <cmath>
#include <optional>

#include "client/shell/device/java_fact.h"
#include "engine/frame/loop.h"
#include "engine/math/math.h"

namespace client {
namespace {

using engine::Bridge;
using JavaRef = Ref<engine::JavaObject>;

// Numbers of the battery service's properties.
constexpr int chargeCounter = 1, currentNow = 2, percentLeft = 4;

}  // namespace

Power::Battery::Battery() {
  JavaRef activity = Bridge::activity();
  if (!activity) return;
  manager = JavaFact(
      [&] { return Bridge::ask<JavaRef>(activity, "getSystemService", {"batterymanager"}); });
  capacity =
      engine::toInt(engine::divide(ToMA(Property(chargeCounter)), Property(percentLeft) / 100.0f));

  // Registering without a listener hands out the last notice.
  receive = JavaFact([&] {
    auto filter = Bridge::callStatic("android.content.IntentFilter", "new",
                                     {"android.intent.action.BATTERY_CHANGED"});
    return Bridge::ask<JavaRef>(activity, "registerReceiver", {{}, filter});
  });
  voltage = Noticed("voltage", 0) / 1000.0f;
}

int Power::Battery::Property(int number) const {
  if (!manager) return 0;
  return JavaFact([&] { return Bridge::ask<int>(manager, "getIntProperty", {number}); });
}

int Power::Battery::Noticed(const char* name, int otherwise) const {
  if (!receive) return 0;
  return JavaFact([&] { return Bridge::ask<int>(receive, "getIntExtra", {name, otherwise}); });
}

Power::Battery& Power::TheBattery() {
  static auto& battery = engine::Loop::untilEnd<std::optional<Battery>>();
  return battery ? *battery : battery.emplace();
}

float Power::electricity() {
  LUA_STATIC_GET(Power, electricity);
  return ToMA(TheBattery().Property(currentNow));
}

int Power::temperature() {
  LUA_STATIC_GET(Power, temperature);
  return TheBattery().Noticed("temperature", -1);
}

float Power::voltage() { LUA_STATIC_GET(Power, voltage, TheBattery().voltage); }

void Power::voltage(float value) {
  LUA_STATIC_SET(Power, voltage, value);
  TheBattery().voltage = value;
}

int Power::capacity() { LUA_STATIC_GET(Power, capacity, TheBattery().capacity); }

void Power::capacity(int value) {
  LUA_STATIC_SET(Power, capacity, value);
  TheBattery().capacity = value;
}

// The size of a current, since one that leaves the battery is negative on many devices.
float Power::ToMA(float value) {
  LUA_STATIC(Power, ToMA, value);
  return std::abs(value) < 10000 ? value : value / 1000;
}

}  // namespace client
