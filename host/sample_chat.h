#pragma once

namespace host {

// Puts in a chat service for one player. Whatever he sends comes back as if player 7 had said it, and is kept
// for who asks later.
void startSampleChat();

}  // namespace host
