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
  // Frames at the target frame rate until somebody quits. With a step given, every frame lasts that
  // many seconds on all clocks and follows at once, as soon as what loads is there. `afterFrame` gets
  // the seconds of work in each.
  static void run(double step = 0, const std::function<void(double work)>& afterFrame = {});
  // Exactly one frame.
  static void step(double seconds);

  // Quit callbacks, then the end of all objects (kept ones last), then the end of the services.
  // Asked for inside a frame, it follows when the frame is over.
  static void quit();
  // True from the first quit callback on. Objects made after it never wake.
  static bool quitting();

  // Tells all components that the application goes to the background, or comes back: at once, since no
  // frame may follow, or after the frame that runs.
  static void pause(bool paused);
  // Tells the device's listeners that the system runs short of memory.
  static void lowMemory();

  // From any thread: calls the function between two frames.
  static void betweenFrames(std::function<void()> function);

  // From any thread. Between two frames the text reaches the component that listens for this method
  // on an active object of that name; nobody hears it when there is none.
  static void sendText(const std::string& object, const std::string& method,
                       const std::string& text);
  static void listen(const Ref<Component>& listener, const std::string& method,
                     Callback<void(const std::string& text)> handler);

  // A service that keeps something from frame to frame names here, once, what empties it. It is
  // called at every end of the engine, the latest first.
  static void atEnd(std::function<void()> reset);
  // The record of such a service, which goes back to its defaults:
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
