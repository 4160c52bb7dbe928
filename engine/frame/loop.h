#pragma once
#include <functional>
#include <string>

#include "engine/base/callback.h"
#include "engine/base/log.h"
#include "engine/scene/component.h"

namespace engine {

// Runs the frames and ends the engine.
class Loop {
 public:
  // Runs frames at the target frame rate until somebody quits. With a step given, every frame lasts
  // that many seconds on all clocks and follows at once, as soon as what loads is there.
  // `afterFrame` gets the seconds of work in each frame.
  static void run(double step = 0, const std::function<void(double work)>& afterFrame = {});
  // Runs exactly one frame, which lasts so many seconds.
  static void step(double seconds);

  // Ends the engine: first the quit callbacks, then all objects (kept ones last), then the
  // services. When asked for inside a frame, this follows after the frame.
  static void quit();
  // True from the first quit callback on. Objects made from then on never wake.
  static bool quitting();

  // Tells all components that the application goes to the background, or comes back. They hear it
  // at once, since no frame may follow, or after the frame that runs.
  static void pause(bool paused);
  // Tells the device's listeners that the system runs short of memory.
  static void lowMemory();

  // Calls a function on the main thread between two frames. Any thread may ask for it.
  static void betweenFrames(std::function<void()> function);

  // Sends a text from any thread to a component. Between two frames it reaches the one that listens
  // for this method on an active object of that name; nobody hears it when there is none.
  static void sendText(const std::string& object, const std::string& method,
                       const std::string& text);
  static void listen(const Ref<Component>& listener, const std::string& method,
                     Callback<void(const std::string& text)> handler);

  // A service that keeps something from frame to frame names here, once, a function that empties
  // it. All these functions are called at every end of the engine, the latest first.
  static void atEnd(std::function<void()> reset);
  // Makes a record that a service keeps from frame to frame, and that goes back to its defaults at
  // every end of the engine:
  //   static Slots& slots = Loop::untilEnd<Slots>();
  template <class T>
  static T& untilEnd() {
    auto* record = new T;  // never torn down: workers may use it while the process ends
    atEnd([record] { *record = T(); });
    return *record;
  }

 private:
  friend class TestEngine;
  static void restart();
};

}  // namespace engine
