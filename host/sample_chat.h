#pragma once

namespace host {

// Puts in a chat service of one player's own: everything that he asks for goes well, and player 7
// says after him what he sends.
void startSampleChat();

}  // namespace host
