#pragma once

namespace host {

// Puts in a chat service for one player: he can log in and join rooms, and player 7 says after him
// what he sends as text. All other questions stay without an answer.
void startSampleChat();

}  // namespace host
