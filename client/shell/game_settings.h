#pragma once

namespace client {

// How the client uses the screen. It only knows landscape.
class GameSettings {
 public:
  // The longer and the shorter side in pixels, however the device reports them.
  static int GetScreenWidth();
  static int GetScreenHeight();
};

}  // namespace client
