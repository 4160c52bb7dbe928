#pragma once

namespace client {

// Forgets a player's choices when he leaves: what the rules have chosen, locked or forbidden while
// he was there. Whoever keeps such a thing names, in its own source file, a function that forgets
// it:
//   const PlayerLeaves bans("bans of fingers", [] { UInput::Instance()->LiftBans(); });
class PlayerLeaves {
 public:
  PlayerLeaves(const char* what, void (*forget)());
  // Calls all the functions that forget a player's choices; the login does this. A function that
  // fails stops no other one.
  static void Tell();
};

}  // namespace client
