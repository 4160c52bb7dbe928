#pragma once

namespace client {

// What the rules have chosen, locked or forbidden while a player was there goes with him. Who keeps such a thing
// tells in its own source file what forgets it:
//   const PlayerLeaves bans("bans of fingers", [] { UInput::Instance()->LiftBans(); });
class PlayerLeaves {
 public:
  PlayerLeaves(const char* what, void (*forget)());
  // The login calls all of them. One that fails costs only itself.
  static void Tell();
};

}  // namespace client
