#pragma once
#include "client/core/object.h"
#include "engine/device/bridge.h"

namespace client {

// The battery. Charge and current come from the device's battery service, voltage and
// temperature from its last notice before the first question. Without such a device all are 0.
class Power {
 public:
  static float electricity();  // milliamperes that flow now
  static int temperature();    // tenths of a degree Celsius

  static float voltage();  // the battery's voltage in volts
  static void voltage(float value);
  static int capacity();  // milliampere-hours of a full battery
  static void capacity(int value);

  // Turns a current into milliamperes. Devices tell currents in microamperes or in
  // milliamperes, of which only the latter are below 10,000.
  static float ToMA(float value);
  BOOST_DESCRIBE_CLASS(Power, (), (), (), ())

 private:
  struct Battery {
    Ref<engine::JavaObject> manager, receive;
    float voltage = 0;
    int capacity = 0;

    Battery();
    int Property(int number) const;
    int Noticed(const char* name, int otherwise) const;
  };
  static Battery& TheBattery();
};

}  // namespace client
